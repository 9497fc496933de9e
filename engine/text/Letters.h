/// Letters as numbers: UTF-8, capitals, and what a line may break between.
#pragma once

#include "engine/Common.h"

/// Broken bytes become U+FFFD.
std::u32string ReadLetters(std::string_view text);
std::string WriteLetters(std::u32string_view letters);
/// In units of UTF-16, as servers count them: two for rare ones.
size_t CountLetters(std::string_view text);
/// In Latin letters that take as long to read: one of Chinese, Japanese or Korean says as much as two.
size_t CountToRead(std::string_view text);

/// Capitals of Latin, Greek and Cyrillic letters, the same on every machine. Turkish has its own capital i.
void AppendCapital(std::u32string& to, char32_t letter, bool turkish = false);
std::string UpperCase(std::string_view text);
/// An unseen sign before a name from elsewhere, whose i gets no dot in Turkish capitals: LINDT, not LİNDT.
constexpr char32_t nameSign = U'\u2060';

bool IsBlank(char32_t letter);  // a line may break here; not at a space that holds its neighbours together
bool IsArabic(char32_t letter);
bool IsSign(char32_t letter);  // Chinese or Japanese: a line may break between two of them …
bool IsKatakana(char32_t letter);
bool IsCloser(char32_t letter);  // … but not before these
bool IsOpener(char32_t letter);  // … nor behind these
