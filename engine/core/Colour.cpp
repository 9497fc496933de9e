/*
 * Turns pairs of hex digits into parts from 0 to 1; without a fourth pair alpha stays 255, which
 * is opaque.
 */
#include "engine/core/Colour.h"

std::optional<Colour> Colour::Read(std::string_view text) {
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return {};
    uint32_t parts[4] = {0, 0, 0, 255};
    for (size_t i = 1; i < text.size(); i++) {
        char c = text[i];
        int digit = c >= '0' && c <= '9'   ? c - '0'
                    : c >= 'a' && c <= 'f' ? c - 'a' + 10
                    : c >= 'A' && c <= 'F' ? c - 'A' + 10
                                           : -1;
        if (digit < 0) return {};
        uint32_t& part = parts[(i - 1) / 2];
        // The high digit comes first: "8F" gives 8 * 16 = 128, then 128 + 15 = 143.
        part = i % 2 ? digit * 16 : part + digit;
    }
    return Colour{parts[0] / 255.f, parts[1] / 255.f, parts[2] / 255.f, parts[3] / 255.f};
}
