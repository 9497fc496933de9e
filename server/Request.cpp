/*
 * Splits the text of a form into decoded fields, which own their strings, so the text needn't
 * outlive the constructor. Int reads through Ints and Ints through Text, so missing fields end up
 * as 0 or an empty list.
 */
#include "server/Request.h"

#include <charconv>

namespace {

std::string Decoded(std::string_view text) {
    std::string decoded;
    for (size_t n = 0; n < text.size(); ++n) {
        unsigned char byte = 0;
        // Both characters must be hex digits: "%41" becomes "A", while "%4G" or a "%" at the end
        // stays as it is.
        if (text[n] == '%' && n + 2 < text.size() &&
            std::from_chars(&text[n + 1], &text[n + 3], byte, 16).ptr == &text[n + 3]) {
            decoded += char(byte);
            n += 2;
        } else {
            decoded += text[n] == '+' ? ' ' : text[n];
        }
    }
    return decoded;
}

}  // namespace

Form::Form(std::string_view text) {
    while (!text.empty()) {
        const std::string_view field = text.substr(0, text.find('&'));
        text.remove_prefix(std::min(text.size(), field.size() + 1));
        // Fields are split before they are decoded, so an encoded "&" or "=" remains part of its
        // value.
        const size_t equals = std::min(field.find('='), field.size());
        fields.emplace_back(Decoded(field.substr(0, equals)),
                            equals < field.size() ? Decoded(field.substr(equals + 1)) : "");
    }
}

const std::string& Form::Text(std::string_view name) const {
    static const std::string none;
    // If a name occurs twice, the first field counts.
    const auto found = std::ranges::find(fields, name, &std::pair<std::string, std::string>::first);
    return found == fields.end() ? none : found->second;
}

int Form::Int(std::string_view name) const {
    const std::vector<int> numbers = Ints(name);
    // A list such as "3,4" isn't a single number and gives 0.
    return numbers.size() == 1 ? numbers[0] : 0;
}

std::vector<int> Form::Ints(std::string_view name) const {
    std::vector<int> numbers;
    std::string_view rest = Text(name);
    while (!rest.empty()) {
        const std::string_view word = rest.substr(0, rest.find(','));
        rest.remove_prefix(std::min(rest.size(), word.size() + 1));
        int number = 0;
        const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
        // No sensible number is larger, and with this limit calculations can't overflow.
        constexpr int largest = 1'000'000'000;
        const bool sound =
            error == std::errc() && end == word.data() + word.size() && std::abs(int64_t(number)) <= largest;
        // A bad entry still takes its place: "3,x,5" gives 3, 0, 5. A comma at the end adds
        // nothing.
        numbers.push_back(sound ? number : 0);
    }
    return numbers;
}
