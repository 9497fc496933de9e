/// JSON in the making: `reply["asset"]["money"] = 500; rows.Add({id, level});`. Members keep the order in which they
/// were first set. A member to which nothing is assigned is an empty object.
#pragma once

#include <concepts>
#include <initializer_list>
#include <list>
#include <ranges>

#include "engine/Common.h"
#include "engine/json/Json.h"

class JsonBuilder {
public:
    JsonBuilder() = default;
    JsonBuilder(const char* text) : JsonBuilder(std::string(text)) {}
    JsonBuilder(std::string_view text) : JsonBuilder(std::string(text)) {}
    JsonBuilder(std::string text) : kind(Kind::Text), text(std::move(text)) {}
    JsonBuilder(bool truth) : kind(Kind::Literal), text(truth ? "true" : "false") {}
    template <class Number>
    requires std::is_arithmetic_v<Number> || std::is_enum_v<Number> JsonBuilder(Number number);
    /// A list; mind that braces around a single value make a list of one.
    JsonBuilder(std::initializer_list<JsonBuilder> elements);
    /// A list, or an object if it is a map.
    template <std::ranges::input_range Range>
    requires(!std::convertible_to<Range, std::string_view>) JsonBuilder(const Range& elements);
    /// A copy of what was read elsewhere.
    JsonBuilder(const Json& source);

    /// The member of that name, made if need be.
    JsonBuilder& operator[](std::string_view name);
    /// Appends to a list.
    JsonBuilder& Add(JsonBuilder element);

    /// The shortest form, for a server's replies.
    std::string Text() const;
    /// The form of the client's own saves: every value is a quoted text.
    std::string QuotedText() const;

private:
    enum class Kind : uint8_t { Object, List, Text, Literal };
    struct Child;

    static std::string NumberText(int64_t number);
    static std::string NumberText(uint64_t number);
    static std::string NumberText(float number);
    static std::string NumberText(double number);
    void Write(std::string& out, bool quoted) const;

    Kind kind = Kind::Object;
    std::string text;
    std::list<Child> children;  // what operator[] and Add hand out stays where it is
};

struct JsonBuilder::Child {
    std::string name;
    JsonBuilder value;
};

template <class Number>
requires std::is_arithmetic_v<Number> || std::is_enum_v<Number> JsonBuilder::JsonBuilder(Number number)
    : kind(Kind::Literal) {
    if constexpr (std::is_floating_point_v<Number>) {
        text = NumberText(number);
    } else if constexpr (std::is_unsigned_v<Number>) {
        text = NumberText(static_cast<uint64_t>(number));
    } else {
        text = NumberText(static_cast<int64_t>(number));
    }
}

template <std::ranges::input_range Range>
requires(!std::convertible_to<Range, std::string_view>) JsonBuilder::JsonBuilder(const Range& elements) {
    if constexpr (requires { typename Range::mapped_type; }) {
        for (const auto& [name, value] : elements) children.push_back({name, value});
    } else {
        kind = Kind::List;
        for (const auto& element : elements) Add(element);
    }
}
