/*
 * Parses tab-separated lines once, in the constructor, into a map that lookups then read; a
 * pointer handed out points into that map.
 */
#include "engine/layout/Texts.h"

Texts::Texts(std::string_view lines) {
    while (!lines.empty()) {
        std::string_view line = lines.substr(0, lines.find('\n'));
        lines.remove_prefix(std::min(line.size() + 1, lines.size()));
        size_t table = line.find('\t'), key = line.find('\t', table + 1);
        if (table == std::string_view::npos || key == std::string_view::npos) continue;
        // Menu, Play and Go between tabs become the key Menu.Play with the text Go; further
        // columns are dropped.
        std::string name(line.substr(0, key));
        name[table] = '.';
        std::string_view rest = line.substr(key + 1);
        rest = rest.substr(0, rest.find('\t'));
        std::string text;
        for (size_t at; (at = rest.find("\\n")) != std::string_view::npos; rest.remove_prefix(at + 2))
            text.append(rest.substr(0, at)) += '\n';
        text += rest;
        // Of two lines with the same key the first stays.
        texts.emplace(std::move(name), std::move(text));
    }
}

const std::string* Texts::Find(std::string_view key) const {
    auto found = texts.find(key);
    return found == texts.end() ? nullptr : &found->second;
}
