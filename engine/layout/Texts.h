/// The texts of one language as their translators keep them, for previews and checks: table, key and text in each line.
#pragma once

#include "engine/Common.h"

class Texts {
public:
    explicit Texts(std::string_view lines);
    /// The key is TABLE.KEY; null when there is no such text.
    const std::string* Find(std::string_view key) const;

private:
    std::map<std::string, std::string, std::less<>> texts;
};
