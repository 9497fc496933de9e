/// Texts with places for values, as translators write them: "{0} of {1}", "{0:D2}:{1:D2}", "{0:n0}", "{0:0.0}".
#pragma once

#include "engine/Common.h"

/// What can stand in a text.
using FormatValue = std::variant<int64_t, uint64_t, double, std::string>;

/// A place without a value stays as it is and is logged.
std::string FormatText(std::string_view pattern, std::span<const FormatValue> values);

template <class... Values>
std::array<FormatValue, sizeof...(Values)> FormatValues(const Values&... values) {
    const auto wrap = []<class T>(const T& value) -> FormatValue {
        if constexpr (std::is_floating_point_v<T>)
            return double(value);
        else if constexpr (std::is_unsigned_v<T>)
            return uint64_t(value);
        else if constexpr (std::is_convertible_v<T, int64_t>)
            return int64_t(value);
        else
            return std::string(value);
    };
    return {wrap(values)...};
}

template <class... Values>
std::string Format(std::string_view pattern, const Values&... values) {
    return FormatText(pattern, FormatValues(values...));
}

/// The same text as Arabic readers write it: with their digits and without vowel marks. Marks such as <size=45> and
/// places for values stay as they are.
std::string ArabicText(std::string_view text);
