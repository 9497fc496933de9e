/*
 * Turns a JSON text into a compact tree and answers lookups and conversions on it. Parse hands the
 * text to a shared Document, where rapidjson decodes it in place and reports what it finds to the
 * Reader, which builds the arrays of children from the inside out in the document's buffer. Names
 * and texts in the tree are views into that one string, so it must neither move nor change once it
 * is parsed. Handles share ownership of the document and point at a single value, and a number
 * stays text until a getter converts it.
 */
#include "engine/json/Json.h"

#include <charconv>
#include <memory_resource>

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wdeprecated-declarations"
#include <rapidjson/reader.h>
#pragma GCC diagnostic pop

namespace {

// The parser calls itself for nested values, so this limit bounds the stack. 100 levels pass; the
// 101st makes Start return false, which ends the parse and leaves an empty handle.
constexpr size_t deepestNesting = 100;

/// Numbers are read the same in every locale: blanks around them and a plus sign are fine, anything else is not.
template <class Number>
Number NumberIn(std::string_view text) {
    const auto isBlank = [](char c) { return c == ' ' || (c >= '\t' && c <= '\r'); };
    while (!text.empty() && isBlank(text.front())) text.remove_prefix(1);
    while (!text.empty() && isBlank(text.back())) text.remove_suffix(1);
    // from_chars knows a minus sign but no plus, so one plus is dropped here. "+5" gives 5, while
    // "+-5" keeps its plus and ends up as 0.
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);

    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // Catches text that is no number, numbers too large for the type, and leftovers: "12.5" read
    // as an int stops at the point and gives 0.
    if (error != std::errc() || end != text.data() + text.size()) return 0;
    if constexpr (std::is_floating_point_v<Number>) {
        // from_chars also accepts "inf" and "nan".
        if (!std::isfinite(number)) return 0;
    }
    return number;
}

}  // namespace

struct Json::Value {
    enum class Kind : uint8_t { Object, List, Text, Literal };

    std::string_view name;
    union {
        const char* text;
        const Value* children;
    };
    uint32_t size;
    Kind kind;

    bool HasChildren() const { return kind == Kind::Object || kind == Kind::List; }
};

/// Texts are decoded in place, and the children of a value stand side by side, so a document is three allocations or
/// so.
struct Json::Document {
    // `text` must be declared before `memory`, whose size is counted from it. In {"a":[1,2]} three
    // signs stand for the three values below the root; the extra one keeps the size above zero, as
    // the resource demands, even for a text without signs.
    explicit Document(std::string source) : text(std::move(source)), memory(sizeof(Value) * (MostValues(text) + 1)) {}
    /// One of these signs stands before each value. Signs within texts are counted, too, so there may be fewer values.
    static size_t MostValues(std::string_view text) {
        return size_t(std::ranges::count_if(text, [](char c) { return c == ',' || c == '[' || c == '{'; }));
    }

    std::string text;
    std::pmr::monotonic_buffer_resource memory;
    Value root{};
};

/// Gathers the values of all open lists and objects on one stack; each moves to its final place when its list is
/// closed.
struct Json::Reader : rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Json::Reader> {
    using Kind = Value::Kind;

    explicit Reader(Document& document) : document(document) { open.reserve(document.text.size() / 16 + 16); }

    bool Null() { return Scalar("null", 4, Kind::Literal); }
    bool Bool(bool truth) { return truth ? Scalar("true", 4, Kind::Literal) : Scalar("false", 5, Kind::Literal); }
    bool RawNumber(const char* text, unsigned size, bool) { return Scalar(text, size, Kind::Literal); }
    bool String(const char* text, unsigned size, bool) { return Scalar(text, size, Kind::Text); }
    bool Key(const char* text, unsigned size, bool) {
        name = {text, size};
        return true;
    }
    bool StartObject() { return Start(Kind::Object); }
    bool StartArray() { return Start(Kind::List); }
    bool EndObject(unsigned size) { return End(size); }
    bool EndArray(unsigned size) { return End(size); }

    Value& Push(Kind kind) {
        Value& value = open.emplace_back();
        // Taking the name also clears it, so that the elements of a list don't inherit the name of
        // the member that holds the list.
        value.name = std::exchange(name, {});
        value.kind = kind;
        return value;
    }
    bool Scalar(const char* text, unsigned size, Kind kind) {
        Value& value = Push(kind);
        value.text = text;
        value.size = size;
        // Outside of a list or object this is false and stops the parser, so a lone number or text
        // is no document.
        return depth > 0;
    }
    bool Start(Kind kind) {
        Push(kind);
        return ++depth <= deepestNesting;
    }
    bool End(unsigned size) {
        // Lists that lie deeper are closed already and have shrunk to one value each, so the last
        // `size` values are exactly the direct children. Below them lies the value that Start
        // pushed, which is at the back once they are erased.
        const auto first = open.end() - size;
        auto* children = static_cast<Value*>(document.memory.allocate(size * sizeof(Value), alignof(Value)));
        std::uninitialized_copy(first, open.end(), children);
        open.erase(first, open.end());
        open.back().children = children;
        open.back().size = size;
        --depth;
        return true;
    }

    Document& document;
    std::vector<Value> open;
    std::string_view name;
    size_t depth = 0;
};

Json Json::Parse(std::string text) {
    const auto document = std::make_shared<Document>(std::move(text));
    Reader reader(*document);
    // Decoding overwrites the string, and the values point into it; that is why the text is moved
    // into the document before the parse and not after.
    rapidjson::InsituStringStream stream(document->text.data());
    constexpr unsigned flags = rapidjson::kParseInsituFlag | rapidjson::kParseNumbersAsStringsFlag;
    Json root;
    if (rapidjson::Reader().Parse<flags>(stream, reader)) {
        document->root = reader.open.front();
        // Shares ownership of the whole document but points at the root. At makes the handles of
        // inner values in the same way.
        root.value = std::shared_ptr<const Value>(document, &document->root);
    }
    return root;
}

/// Of several members with the same name the last one counts.
const Json::Value* Json::Find(std::string_view name) const {
    if (!IsObject()) return nullptr;
    // Goes backwards from the end, so {"a":1,"a":2} gives 2 for "a". The cost grows with the
    // number of members.
    for (const Value* member = value->children + value->size; member != value->children;) {
        if ((--member)->name == name) return member;
    }
    return nullptr;
}

Json Json::At(const Value* other) const {
    Json json;
    if (other) json.value = std::shared_ptr<const Value>(value, other);
    return json;
}

bool Json::Has(std::string_view name) const { return Find(name) != nullptr; }
Json Json::operator[](std::string_view name) const { return At(Find(name)); }
Json Json::operator[](size_t position) const {
    return At(IsList() && position < value->size ? value->children + position : nullptr);
}

size_t Json::Size() const { return value && value->HasChildren() ? value->size : 0; }
Json::Iterator Json::begin() const { return Iterator(Size() ? At(value->children) : Json()); }
// Points behind the last child and serves for comparison alone. Without children both ends are
// empty handles, which are equal, so a loop doesn't start.
Json::Iterator Json::end() const { return Iterator(Size() ? At(value->children + value->size) : Json()); }
Json::Iterator& Json::Iterator::operator++() {
    // The address must be taken before the pointer is moved from in the next line. Moving hands on
    // the ownership without counting it up and down.
    const Value* next = current.value.get() + 1;
    current.value = std::shared_ptr<const Value>(std::move(current.value), next);
    return *this;
}

bool Json::IsObject() const { return value && value->kind == Value::Kind::Object; }
bool Json::IsList() const { return value && value->kind == Value::Kind::List; }
bool Json::IsText() const { return value && value->kind == Value::Kind::Text; }
std::string_view Json::Name() const { return value ? value->name : std::string_view(); }

std::string_view Json::RawText() const {
    return value && !value->HasChildren() ? std::string_view(value->text, value->size) : std::string_view();
}

int Json::Int() const { return NumberIn<int>(RawText()); }
int64_t Json::Long() const { return NumberIn<int64_t>(RawText()); }
float Json::Float() const { return NumberIn<float>(RawText()); }
double Json::Double() const { return NumberIn<double>(RawText()); }

bool Json::Bool() const {
    const std::string_view text = RawText();
    // Setting the bit 0x20 turns a capital letter into its small one: 'F' is 0x46 and becomes
    // 0x66.
    const auto equals = [](char c, char lower) { return (c | 0x20) == lower; };
    return !text.empty() && !std::ranges::equal(text, std::string_view("false"), equals);
}

std::string Json::Text() const {
    std::string text(RawText());
    std::erase(text, '"');
    return text;
}

std::vector<int> Json::Ints() const {
    std::vector<int> numbers;
    if (IsList()) {
        for (const Json& element : *this) numbers.push_back(element.Int());
        return numbers;
    }
    std::string_view rest = RawText();
    while (!rest.empty()) {
        // Without a further comma the rest is the last number. "3,,5" gives 3, 0, 5, and "4,"
        // gives just 4, since nothing is left behind the comma.
        const size_t comma = std::min(rest.find(','), rest.size());
        numbers.push_back(NumberIn<int>(rest.substr(0, comma)));
        rest.remove_prefix(std::min(comma + 1, rest.size()));
    }
    return numbers;
}
