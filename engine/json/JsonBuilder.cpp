/*
 * Builds a JSON tree by assignment and writes it out as text. Constructors, operator[] and Add
 * settle the kind of a node, and Write goes down the tree by that kind: the text counts for texts
 * and literals, the children for objects and lists. Numbers turn into digits when a node is made,
 * whereas names and texts are escaped when they are written.
 */
#include "engine/json/JsonBuilder.h"

#include <charconv>

namespace {

template <class Number>
std::string Digits(Number number) {
    // Without a precision to_chars gives the shortest digits that read back as the same number, so
    // 0.1f becomes "0.1". The lowest int64_t takes 20 characters.
    std::array<char, 32> digits;
    return {digits.data(), std::to_chars(digits.data(), digits.data() + digits.size(), number).ptr};
}

void WriteQuoted(std::string& out, std::string_view text) {
    out += '"';
    for (const char c : text) {
        if (c == '"' || c == '\\') {
            out += '\\';
            out += c;
        } else if (c == '\n') {
            out += "\\n";
        } else if (static_cast<unsigned char>(c) < 0x20) {
            constexpr std::string_view hex = "0123456789abcdef";
            out += "\\u00";
            out += hex[c >> 4];
            out += hex[c & 15];
        } else {
            out += c;
        }
    }
    out += '"';
}

}  // namespace

std::string JsonBuilder::NumberText(int64_t number) { return Digits(number); }
std::string JsonBuilder::NumberText(uint64_t number) { return Digits(number); }
std::string JsonBuilder::NumberText(float number) { return std::isfinite(number) ? Digits(number) : "0"; }
std::string JsonBuilder::NumberText(double number) { return std::isfinite(number) ? Digits(number) : "0"; }

JsonBuilder::JsonBuilder(std::initializer_list<JsonBuilder> elements) : kind(Kind::List) {
    for (const JsonBuilder& element : elements) Add(element);
}

JsonBuilder::JsonBuilder(const Json& source) {
    if (source.IsObject() || source.IsList()) {
        kind = source.IsList() ? Kind::List : Kind::Object;
        // Each child goes through this constructor again, so the copy is complete and needs no
        // document.
        for (const Json& child : source) children.push_back({std::string(child.Name()), child});
    } else if (source) {
        kind = source.IsText() ? Kind::Text : Kind::Literal;
        text = source.RawText();
    }
}

JsonBuilder& JsonBuilder::operator[](std::string_view name) {
    kind = Kind::Object;
    for (Child& child : children) {
        if (child.name == name) return child.value;
    }
    return children.emplace_back(Child{std::string(name), {}}).value;
}

JsonBuilder& JsonBuilder::Add(JsonBuilder element) {
    kind = Kind::List;
    return children.emplace_back(Child{{}, std::move(element)}).value;
}

std::string JsonBuilder::Text() const {
    std::string out;
    Write(out, false);
    return out;
}

std::string JsonBuilder::QuotedText() const {
    std::string out;
    Write(out, true);
    return out;
}

void JsonBuilder::Write(std::string& out, bool quoted) const {
    // {"a":[1,true]} comes out as {"a":[ "1", "true" ]} when quoted, and unchanged otherwise.
    if (kind == Kind::Text || (kind == Kind::Literal && quoted)) return WriteQuoted(out, text);
    if (kind == Kind::Literal) {
        out += text;
        return;
    }
    const bool isList = kind == Kind::List;
    out += isList ? (quoted ? "[ " : "[") : "{";
    for (const Child& child : children) {
        if (&child != &children.front()) out += quoted ? ", " : ",";
        if (!isList) {
            WriteQuoted(out, child.name);
            out += ':';
        }
        child.value.Write(out, quoted);
    }
    out += isList ? (quoted ? " ]" : "]") : "}";
}
