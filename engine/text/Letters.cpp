/*
 * Turns UTF-8 into code points and back, makes capitals and sorts letters into the classes by
 * which lines break. ReadLetters decodes for UpperCase and CountToRead, while CountLetters looks
 * at the bytes alone. Nothing here keeps any state, and capitals come from fixed ranges instead of
 * the machine's locale.
 */
#include "engine/text/Letters.h"

std::u32string ReadLetters(std::string_view text) {
    std::u32string letters;
    letters.reserve(text.size());
    for (size_t i = 0; i < text.size();) {
        unsigned char first = text[i++];
        // The first byte tells how many follow: 0xE2 two, 0xF0 three. 0x80 to 0xC1 can't begin a
        // letter and give -1; 0xF8 and above are refused by the test of sound.
        int more = first < 0x80 ? 0 : first >= 0xF0 && first < 0xF8 ? 3 : first >= 0xE0 ? 2 : first >= 0xC2 ? 1 : -1;
        char32_t letter = more <= 0 ? first : first & (0x3F >> more);
        bool sound = more >= 0 && first < 0xF8;
        for (int k = 0; sound && k < more; ++k) {
            // A byte that doesn't continue the letter stays unread and begins the next one: 0xE2
            // followed by A gives U+FFFD and A.
            sound = i < text.size() && (text[i] & 0xC0) == 0x80;
            if (sound) letter = letter << 6 | (text[i++] & 0x3F);
        }
        bool surrogate = letter >= 0xD800 && letter < 0xE000;
        letters += sound && !surrogate && letter < 0x110000 ? letter : U'\uFFFD';
    }
    return letters;
}

std::string WriteLetters(std::u32string_view letters) {
    std::string text;
    text.reserve(letters.size());
    for (char32_t c : letters) {
        if (c < 0x80) {
            text += char(c);
            continue;
        }
        if (c >= 0x10000) text += char(0xF0 | c >> 18);
        if (c >= 0x800) text += char(c >= 0x10000 ? 0x80 | (c >> 12 & 0x3F) : 0xE0 | c >> 12);
        text += char(c >= 0x800 ? 0x80 | (c >> 6 & 0x3F) : 0xC0 | c >> 6);
        text += char(0x80 | (c & 0x3F));
    }
    return text;
}

size_t CountLetters(std::string_view text) {
    size_t count = 0;
    // A first byte of 0xF0 or more begins a letter beyond U+FFFF, which UTF-16 writes as two
    // units.
    for (const unsigned char byte : text) count += (byte & 0xC0) == 0x80 ? 0 : byte >= 0xF0 ? 2 : 1;
    return count;
}

size_t CountToRead(std::string_view text) {
    constexpr char32_t firstOfThem = 0x2E80;
    size_t count = 0;
    for (const char32_t letter : ReadLetters(text)) count += letter < firstOfThem ? 1 : 2;
    return count;
}

void AppendCapital(std::u32string& to, char32_t c, bool turkish) {
    auto between = [c](char32_t first, char32_t last) { return c >= first && c <= last; };
    // The order of the tests matters. ı (0x131) has to come before the range from 0x100, where
    // clearing the lowest bit would make it İ, and ς before the Greek range, where 32 less is no
    // letter. Where capitals are even, ā (0x101) becomes 0x100.
    if (c == 'i' && turkish)
        to += U'İ';
    else if (between('a', 'z') || (between(0xE0, 0xFE) && c != 0xF7))
        to += c - 32;
    else if (c < 0xDF)
        to += c;
    else if (c == U'ß')
        to += U"SS";
    else if (c == U'ÿ')
        to += U'Ÿ';
    else if (c == U'ı')
        to += U'I';
    else if (c == U'ſ')
        to += U'S';
    else if (between(0x139, 0x148) || between(0x179, 0x17E))
        to += c % 2 ? c : c - 1;  // here capitals have the odd numbers
    else if (between(0x100, 0x177) && c != 0x138)
        to += c & ~1u;
    else if (between(0x218, 0x21B) || between(0x1E00, 0x1E95) || between(0x1EA0, 0x1EFF))
        to += c & ~1u;
    else if (c == U'ς')
        to += U'Σ';
    else if (between(0x3B1, 0x3C9))
        to += c - 32;
    else if (between(0x430, 0x44F))
        to += c - 32;
    else if (between(0x450, 0x45F))
        to += c - 80;
    else if (between(0x460, 0x4BF) && !between(0x482, 0x489))
        to += c & ~1u;
    else
        to += c;
}

std::string UpperCase(std::string_view text) {
    std::u32string capitals;
    for (char32_t letter : ReadLetters(text)) AppendCapital(capitals, letter);
    return WriteLetters(capitals);
}

bool IsBlank(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000 || (c >= 0x2000 && c <= 0x200A && c != 0x2007); }
// Begins at 0x590, so Hebrew counts too: what matters is that the letters run from right to left.
bool IsArabic(char32_t c) {
    return (c >= 0x590 && c <= 0x8FF) || (c >= 0xFB1D && c <= 0xFDFF) || (c >= 0xFE70 && c <= 0xFEFE);
}
// Korean syllables lie outside, so Korean breaks at its blanks.
bool IsSign(char32_t c) { return (c > 0x3000 && c <= 0x9FFF) || (c >= 0xFF00 && c <= 0xFFEF); }
bool IsKatakana(char32_t c) { return (c > 0x30A0 && c < 0x30FB) || c == U'ー'; }
bool IsCloser(char32_t c) {
    return std::u32string_view(U"、。，．：；！？）］｝〉》」』】〕・·ー々ぁぃぅぇぉっゃゅょァィゥェォッャュョ％")
               .find(c) != std::u32string_view::npos;
}
bool IsOpener(char32_t c) { return std::u32string_view(U"（［｛〈《「『【〔").find(c) != std::u32string_view::npos; }
