/// Plain structs of data files and saved clubs. Each lists its members once:
///
///     struct Gift {
///         int type = 0, param = 0, num = 0;
///         FIELDS(type, param, num)
///     };
///
/// From this list it is read and written by name, and laid out in the rows that clients read by position.
#pragma once

#include <charconv>

#include "engine/json/JsonBuilder.h"
#include "server/Moment.h"

#define FIELDS(...)                                         \
    static constexpr std::string_view names = #__VA_ARGS__; \
    auto Fields() { return std::tie(__VA_ARGS__); }         \
    auto Fields() const { return std::tie(__VA_ARGS__); }

template <class T>
concept HasFields = requires(T item) {
    item.Fields();
};

template <class T>
concept IsSequence = std::ranges::range<T> && !std::convertible_to<T, std::string_view>;

template <HasFields T, class Visit>
void EachField(T& item, Visit visit) {
    std::string_view names = std::remove_const_t<T>::names;
    const auto next = [&names] {
        const size_t end = std::min(names.find(','), names.size());
        const std::string_view name = names.substr(0, end);
        names.remove_prefix(std::min(names.size(), end + 2));
        return name;
    };
    std::apply([&](auto&... fields) { (visit(next(), fields), ...); }, item.Fields());
}

/// Visits every Moment in the item, however deep it lies.
template <class T, class Visit>
void EachMoment(T& item, Visit visit) {
    if constexpr (std::is_same_v<T, Moment>) {
        visit(item);
    } else if constexpr (HasFields<T>) {
        EachField(item, [&](std::string_view, auto& field) { EachMoment(field, visit); });
    } else if constexpr (IsSequence<T>) {
        for (auto& element : item) EachMoment(element, visit);
    } else if constexpr (requires { item.has_value(); }) {
        if (item) EachMoment(*item, visit);
    }
}

/// Members that the text lacks keep their values, so that a saved club survives new fields.
template <class T>
void ReadJson(const Json& json, T& item) {
    if constexpr (HasFields<T>) {
        EachField(item, [&](std::string_view name, auto& field) {
            if (const Json member = json[name]) ReadJson(member, field);
        });
    } else if constexpr (std::is_same_v<T, Moment>) {
        item = Moment::Read(json.RawText());
    } else if constexpr (std::is_same_v<T, std::string>) {
        item = json.RawText();
    } else if constexpr (std::is_same_v<T, bool>) {
        item = json.Bool();
    } else if constexpr (std::is_integral_v<T>) {
        item = T(json.Long());
    } else if constexpr (std::is_floating_point_v<T>) {
        item = T(json.Double());
    } else if constexpr (std::is_same_v<T, JsonBuilder>) {
        item = JsonBuilder(json);
    } else if constexpr (requires { item.emplace_back(); }) {
        item.clear();
        for (const Json& element : json) ReadJson(element, item.emplace_back());
    } else if constexpr (requires { item.emplace(); }) {
        ReadJson(json, item.emplace());
    } else {
        size_t position = 0;
        for (auto& element : item) ReadJson(json[position++], element);
    }
}

template <class T>
void AddJson(std::string& text, const T& item) {
    const auto separate = [&] {
        if (text.back() != '{' && text.back() != '[') text += ',';
    };
    if constexpr (HasFields<T>) {
        text += '{';
        EachField(item, [&](std::string_view name, const auto& field) {
            const auto add = [&](const auto& value) {
                separate();
                ((text += '"') += name) += "\":";
                AddJson(text, value);
            };
            if constexpr (requires { field.has_value(); }) {
                if (field) add(*field);
            } else {
                add(field);
            }
        });
        text += '}';
    } else if constexpr (std::is_same_v<T, Moment>) {
        text += '"' + item.Text() + '"';
    } else if constexpr (IsSequence<T>) {
        text += '[';
        for (const auto& element : item) {
            separate();
            AddJson(text, element);
        }
        text += ']';
    } else if constexpr (std::is_same_v<T, bool>) {
        text += item ? "true" : "false";
    } else if constexpr (std::is_integral_v<T>) {
        std::array<char, 24> digits;
        text.append(digits.data(), std::to_chars(digits.begin(), digits.end(), item).ptr);
    } else {
        text += JsonBuilder(item).Text();
    }
}

template <class T>
std::string JsonText(const T& item) {
    std::string text;
    AddJson(text, item);
    return text;
}

/// The same as a JsonBuilder, to which a reply can add more.
template <class T>
JsonBuilder WriteJson(const T& item) {
    return Json::Parse(JsonText(item));
}

template <class T>
void AddToRow(JsonBuilder& row, const T& part) {
    if constexpr (HasFields<T>) {
        EachField(part, [&](std::string_view, const auto& field) { AddToRow(row, field); });
    } else if constexpr (IsSequence<T>) {
        for (const auto& element : part) AddToRow(row, element);
    } else if constexpr (std::is_same_v<T, Moment>) {
        row.Add(part.Text());
    } else if constexpr (std::is_same_v<T, bool>) {
        row.Add(int(part));
    } else {
        row.Add(part);
    }
}

/// One flat list of everything that the parts hold, flags as 1 and 0.
template <class... Parts>
JsonBuilder Row(const Parts&... parts) {
    JsonBuilder row = std::vector<int>();
    (AddToRow(row, parts), ...);
    return row;
}

/// "1,2,3", as clients read short lists.
inline std::string Joined(std::span<const int> numbers) {
    std::string text;
    for (const int number : numbers) text += (text.empty() ? "" : ",") + std::to_string(number);
    return text;
}

/// Makes a row of each item, or of what `make` returns for it.
template <class Range, class Make>
JsonBuilder Rows(const Range& items, Make make) {
    std::vector<JsonBuilder> rows;
    for (const auto& item : items) rows.push_back(make(item));
    return rows;
}
template <class Range>
JsonBuilder Rows(const Range& items) {
    return Rows(items, [](const auto& item) { return Row(item); });
}
