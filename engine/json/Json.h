/// Reads JSON that servers, tables and saves hold. A `Json` is a cheap handle on one value; it keeps its whole
/// document alive. Values are kept as the text they were written in and converted at each read, and reading never
/// fails: whatever is missing or of another kind reads as 0, false or "".
#pragma once

#include "engine/Common.h"

class Json {
public:
    /// Returns an empty handle unless the text is one object or one list.
    static Json Parse(std::string text);

    /// Whether there is a value at all, be it `null`.
    explicit operator bool() const { return value != nullptr; }
    bool Has(std::string_view name) const;
    Json operator[](std::string_view name) const;
    Json operator[](size_t position) const;

    /// Goes through the elements of a list or the members of an object, in the order of the document.
    class Iterator;
    size_t Size() const;
    Iterator begin() const;
    Iterator end() const;
    bool IsObject() const;
    bool IsList() const;
    bool IsText() const;
    /// The name of a member inside its object.
    std::string_view Name() const;

    /// Whole numbers, quoted or not; 0 for fractions and whatever does not fit.
    int Int() const;
    int64_t Long() const;
    float Float() const;
    double Double() const;
    /// True for everything that has a text, the number 0 and `null` included, except "false" in any letter case.
    bool Bool() const;
    /// Without any double quotes that stand in the text.
    std::string Text() const;
    /// The text as it is.
    std::string_view RawText() const;
    /// Whole numbers of a list, or of one text that separates them by commas; what is no number counts as 0.
    std::vector<int> Ints() const;

    /// Fills fields from the positions 0, 1, 2 ... of a list; `std::ignore` skips one.
    template <class... Fields>
    void ReadRow(Fields&... fields) const {
        size_t position = 0;
        ((*this)[position++].ReadInto(fields), ...);
    }
    /// Fills the field if there is a member of that name, else leaves it alone.
    template <class Field>
    bool ReadMember(std::string_view name, Field& field) const {
        const Json member = (*this)[name];
        if (member) member.ReadInto(field);
        return bool(member);
    }

private:
    friend class JsonBuilder;
    struct Value;
    struct Document;
    struct Reader;

    const Value* Find(std::string_view name) const;
    Json At(const Value* other) const;

    void ReadInto(int& field) const { field = Int(); }
    void ReadInto(int64_t& field) const { field = Long(); }
    void ReadInto(float& field) const { field = Float(); }
    void ReadInto(double& field) const { field = Double(); }
    void ReadInto(bool& field) const { field = Bool(); }
    void ReadInto(std::string& field) const { field = Text(); }
    void ReadInto(std::vector<int>& field) const { field = Ints(); }
    void ReadInto(decltype(std::ignore)&) const {}
    template <class Enum>
    requires std::is_enum_v<Enum>
    void ReadInto(Enum& field) const { field = static_cast<Enum>(Int()); }
    /// Types of the game's own read themselves.
    template <class Own>
    requires requires(Own& field, const Json& json) { field.ReadFrom(json); }
    void ReadInto(Own& field) const { field.ReadFrom(*this); }

    std::shared_ptr<const Value> value;
};

/// Serves `for (const Json& row : list)`.
class Json::Iterator {
public:
    const Json& operator*() const { return current; }
    const Json* operator->() const { return &current; }
    Iterator& operator++();
    bool operator==(const Iterator& other) const { return current.value == other.current.value; }

private:
    friend class Json;
    explicit Iterator(Json first) : current(std::move(first)) {}

    Json current;
};
