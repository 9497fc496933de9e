/*
 * Fills values into text patterns and, as a separate pass, turns finished or unfilled texts into
 * Arabic writing. FormatText walks the pattern once, copies what lies between the places and hands
 * each value with its shape to Shaped, which builds on Plain or Digits and puts in the decimal and
 * thousands signs from figureSigns. Filled-in values are not searched for places again.
 */
#include "game/core/Format.h"

#include <charconv>

#include "engine/core/Log.h"
#include "game/core/FigureSigns.h"

namespace {

std::string Digits(double number, size_t decimals) {
    const double scale = std::pow(10.0, double(decimals));
    std::array<char, 400> text;
    // Rounding first sends halves away from zero: 2.5 without decimals becomes 3, where to_chars
    // alone would write 2.
    const auto [end, error] = std::to_chars(text.data(), text.data() + text.size(), std::round(number * scale) / scale,
                                            std::chars_format::fixed, int(decimals));
    return {text.data(), error == std::errc() ? end : text.data()};
}

std::string Plain(const FormatValue& value) {
    if (const auto* text = std::get_if<std::string>(&value)) return *text;
    if (const auto* number = std::get_if<int64_t>(&value)) return std::to_string(*number);
    if (const auto* number = std::get_if<uint64_t>(&value)) return std::to_string(*number);
    // Without a precision to_chars writes the shortest text that reads back as the same double, at
    // most 24 characters.
    std::array<char, 32> text;
    return {text.data(), std::to_chars(text.data(), text.data() + text.size(), std::get<double>(value)).ptr};
}

void InsertBeforeDigits(std::string& number, size_t count, char sign) {
    // The sign stays in front: -5 as D3 becomes -005.
    number.insert(size_t(number.starts_with('-')), count, sign);
}

/// D3: at least three digits. n0: thousands apart. 0.0, 0.# and 0.: so many decimals, # only when it isn't 0.
std::string Shaped(const FormatValue& value, std::string_view shape) {
    std::string text = Plain(value);
    if (shape.empty() || std::holds_alternative<std::string>(value)) return text;
    const double number = std::visit(
        [](const auto& v) -> double {
            // Strings have returned above, but the visitor must compile for them too.
            if constexpr (std::is_arithmetic_v<std::decay_t<decltype(v)>>)
                return double(v);
            else
                return 0;
        },
        value);

    int count = 0;
    // A shape without a number after its letter leaves the count at 0.
    std::from_chars(shape.data() + 1, shape.data() + shape.size(), count);
    if (shape[0] == 'D') {
        const size_t digits = text.size() - text.starts_with('-');
        if (digits < size_t(count)) InsertBeforeDigits(text, size_t(count) - digits, '0');
    } else if (shape[0] == 'n' || shape[0] == 'N') {
        // Integers keep their exact digits under n0, since a double can't hold all of them beyond
        // 2^53.
        if (std::holds_alternative<double>(value) || count > 0) text = Digits(number, size_t(count));
        const size_t first = text.starts_with('-');
        const size_t point = std::min(text.find('.'), text.size());
        if (point < text.size()) text.replace(point, 1, figureSigns.decimal);
        // Runs from the right, so that the places still to come don't shift: 1234567 gets its
        // signs at 4 and then at 1. Starting from first keeps a sign from landing right behind a
        // minus.
        for (size_t at = point; at > first + 3;) text.insert(at -= 3, figureSigns.thousands);
    } else if (shape[0] == '0') {
        const std::string_view decimals = shape.substr(std::min(shape.find('.') + 1, shape.size()));
        text = Digits(number, shape.find('.') == shape.npos ? 0 : decimals.size());
        // Under 0.0# the number 1.5 is first 1.50 and loses one zero; under 0.# the number 2 goes
        // from 2.0 to 2. and then loses the point below. The trimming looks for a plain point, so
        // the local sign comes last.
        for (auto sign = decimals.rbegin(); sign != decimals.rend() && *sign == '#' && text.back() == '0'; ++sign)
            text.pop_back();
        if (text.back() == '.') text.pop_back();
        if (const size_t point = text.find('.'); point < text.size()) text.replace(point, 1, figureSigns.decimal);
    }
    return text;
}

}  // namespace

std::string FormatText(std::string_view pattern, std::span<const FormatValue> values) {
    std::string text;
    while (!pattern.empty()) {
        const size_t open = std::min(pattern.find('{'), pattern.size());
        text += pattern.substr(0, open);
        pattern.remove_prefix(open);
        if (pattern.empty()) break;

        // A brace that is never closed takes the rest of the pattern as its place.
        const size_t close = std::min(pattern.find('}'), pattern.size() - 1);
        const std::string_view place = pattern.substr(0, close + 1);
        // Starting out of range makes a place without a number fail the test below, as from_chars
        // then leaves the position untouched.
        size_t position = values.size();
        const char* after = std::from_chars(place.data() + 1, place.data() + close, position).ptr;
        if (position < values.size() && (*after == ':' || *after == '}')) {
            // The shape still has its colon here: for {1:D2} it is ":D2", and the next line cuts
            // that to "D2".
            const std::string_view shape(after, size_t(place.data() + close - after));
            text += Shaped(values[position], shape.substr(std::min<size_t>(1, shape.size())));
        } else {
            Log::Error("nothing for ", place, " in \"", text, pattern, "\"");
            text += place;
        }
        pattern.remove_prefix(place.size());
    }
    return text;
}

std::string ArabicText(std::string_view text) {
    std::string result;
    // The character that ends the mark being copied, or 0 outside marks. A mark that never ends
    // leaves the rest of the text unchanged.
    char closing = 0;
    for (size_t at = 0; at < text.size(); at++) {
        const char c = text[at];
        if (closing) {
            if (c == closing) closing = 0;
        } else if (c == '<' || c == '{') {
            closing = c == '<' ? '>' : '}';
        } else if (c >= '0' && c <= '9') {
            result += {'\xD9', char('\xA0' + c - '0')};  // U+0660 to U+0669
            continue;
        } else if (const auto next = at + 1 < text.size() ? uint8_t(text[at + 1]) : 0;
                   c == '\xD9' && next >= 0x8B && next <= 0x92) {  // U+064B to U+0652
            // Skips the second byte of the vowel mark, and the loop skips the first. 0xD9 can't be
            // a later byte of a UTF-8 character, so no other letter is cut.
            at++;
            continue;
        }
        result += c;
    }
    return result;
}
