/// The one register of names. Each class lists once what others may reach by name: fields, which scene and screen files
/// and property files fill, and operations, which buttons, clip events and messages call.
///
///     class PopupCondition : public PopUpController {
///         ...
///         NAMES(PopupCondition, txtCure, txtCare, ButtonUse, OnUse)
///     };
///
/// A class answers to its own names and to those of all listed classes that it derives from.
#pragma once

#include <any>
#include <typeindex>

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include "engine/core/Colour.h"
#include "engine/core/Ref.h"

class Object;

/// Whatever has names: components of scene objects and property assets.
class Named : public Living {};

/// What a file writes into a field, or a caller hands to an operation.
using Value = std::variant<std::monostate, bool, int, double, std::string, Colour, Ref<Object>, Ref<Named>, std::any>;

/// Thrown when a value doesn't suit the field or operation that it is meant for.
struct WrongValue : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// The Named of that class on the object, else on the first one below it, hidden ones included.
Named* FindNamed(Object& object, bool (*is)(const Named&));
Object* ObjectOf(Named& named);

template <class T>
struct IsRef : std::false_type {};
template <class T>
struct IsRef<Ref<T>> : std::true_type {
    using Type = T;
};
template <class T>
struct IsList : std::false_type {};
template <class T>
struct IsList<std::vector<T>> : std::true_type {
    using Type = T;
};

std::string_view KindOf(const Value& value);
double NumberIn(const Value& value);
/// Numbers with blanks between them; throws WrongValue when there are not just so many.
void NumbersIn(const Value& value, std::span<float> numbers);

/// A value as a C++ type; throws WrongValue when it can't be one.
template <class T>
T As(const Value& value) {
    if constexpr (std::is_same_v<T, Value>) {
        return value;
    } else if constexpr (std::is_same_v<T, bool>) {
        if (auto* flag = std::get_if<bool>(&value)) return *flag;
        return NumberIn(value) != 0;
    } else if constexpr (std::is_enum_v<T>) {
        return T(int(NumberIn(value)));
    } else if constexpr (std::is_arithmetic_v<T>) {
        return T(NumberIn(value));
    } else if constexpr (std::is_same_v<T, std::string>) {
        if (auto* text = std::get_if<std::string>(&value)) return *text;
    } else if constexpr (std::is_same_v<T, Colour>) {
        if (auto* colour = std::get_if<Colour>(&value)) return *colour;
        if (auto* text = std::get_if<std::string>(&value))
            if (auto colour = Colour::Read(*text)) return *colour;
    } else if constexpr (std::is_same_v<T, glm::vec2> || std::is_same_v<T, glm::vec3>) {
        if (std::holds_alternative<std::string>(value)) {
            T numbers;
            NumbersIn(value, std::span(&numbers.x, sizeof(T) / sizeof(float)));
            return numbers;
        }
    } else if constexpr (std::is_same_v<T, Ref<Object>>) {
        if (std::holds_alternative<std::monostate>(value)) return {};
        if (auto* object = std::get_if<Ref<Object>>(&value)) return *object;
        if (auto* named = std::get_if<Ref<Named>>(&value))
            return named->Get() ? Ref<Object>(ObjectOf(**named)) : Ref<Object>();
    } else if constexpr (IsRef<T>::value) {
        using To = typename IsRef<T>::Type;
        if (std::holds_alternative<std::monostate>(value)) return {};
        if (auto* named = std::get_if<Ref<Named>>(&value))
            if (auto* to = dynamic_cast<To*>(named->Get())) return to;
        if (auto* object = std::get_if<Ref<Object>>(&value); object && *object)
            if (auto* found =
                    FindNamed(**object, [](const Named& n) { return dynamic_cast<const To*>(&n) != nullptr; }))
                return dynamic_cast<To*>(found);
    }
    if (auto* any = std::get_if<std::any>(&value))
        if (auto* exact = std::any_cast<T>(any)) return *exact;
    throw WrongValue(std::string(KindOf(value)) + " doesn't fit here");
}

/// Something that a class lists: a field to be filled or an operation to be called.
struct Name {
    std::string_view name;
    std::function<void(Named&, const Value&)> set;   // for fields; lists grow by one
    std::function<Value(const Named&)> get;          // for fields that are values, not lists
    std::function<void(Named&, const Value&)> call;  // for operations
    bool list = false;                               // a field that several elements may fill
    bool takesValue = false;                         // an operation with an argument
    bool reference = false;                          // a field that refers to an object or component
};

/// A listed class.
struct Class {
    std::string_view name;
    std::type_index type;
    std::vector<Name> names;
    Named* (*make)();  // none for classes that can't be made by name
    bool (*is)(const Named&);

    static const Class* Find(std::string_view name);
    static const std::vector<const Class*>& All();
};

/// Finds a name of an object's class or of those it derives from, the nearest first; none when nobody lists it.
const Name* FindName(const Named& object, std::string_view name);

namespace names {

void Add(Class type);

template <class T, class Member>
Name Describe(std::string_view name, Member T::*field) requires(!std::is_function_v<Member>) {
    Name entry{.name = name, .set = {}, .get = {}, .call = {}};
    if constexpr (IsList<Member>::value) {
        entry.list = true;
        entry.reference = IsRef<typename IsList<Member>::Type>::value;
        entry.set = [field](Named& object, const Value& value) {
            (dynamic_cast<T&>(object).*field).push_back(As<typename IsList<Member>::Type>(value));
        };
    } else {
        entry.reference = IsRef<Member>::value;
        entry.set = [field](Named& object, const Value& value) { dynamic_cast<T&>(object).*field = As<Member>(value); };
        entry.get = [field](const Named& object) -> Value {
            const Member& member = dynamic_cast<const T&>(object).*field;
            if constexpr (std::is_same_v<Member, float> || std::is_same_v<Member, double>)
                return double(member);
            else if constexpr (std::is_enum_v<Member>)
                return int(member);
            else if constexpr (std::is_same_v<Member, Ref<Object>>)
                return member;
            else if constexpr (IsRef<Member>::value)
                return Ref<Named>(member.Get());
            else if constexpr (std::is_constructible_v<Value, Member>)
                return Value(member);
            else
                return std::any(member);
        };
    }
    return entry;
}

template <class T, class Result, class... Arguments>
Name DescribeOperation(std::string_view name, Result (T::*operation)(Arguments...)) {
    static_assert(sizeof...(Arguments) <= 1, "an operation reached by name has one argument at the most");
    Name entry{.name = name, .set = {}, .get = {}, .call = {}, .takesValue = sizeof...(Arguments) == 1};
    entry.call = [operation](Named& object, [[maybe_unused]] const Value& value) {
        (dynamic_cast<T&>(object).*operation)(As<std::decay_t<Arguments>>(value)...);
    };
    return entry;
}
template <class T, class Result, class... Arguments>
Name Describe(std::string_view name, Result (T::*operation)(Arguments...)) {
    return DescribeOperation(name, operation);
}

/// Enters a class into the register when the program starts.
template <class T>
struct Listing {
    explicit Listing(std::string_view name) {
        Class type{name, typeid(T), T::ListOfNames(), nullptr,
                   [](const Named& object) { return dynamic_cast<const T*>(&object) != nullptr; }};
        if constexpr (std::is_default_constructible_v<T>) type.make = []() -> Named* { return new T; };
        Add(std::move(type));
    }
};

}  // namespace names

// Applies `what` to each of up to 1,000 arguments.
#define NAMES_AGAIN ()
#define NAMES_EXPAND(...) NAMES_EXPAND3(NAMES_EXPAND3(NAMES_EXPAND3(NAMES_EXPAND3(__VA_ARGS__))))
#define NAMES_EXPAND3(...) NAMES_EXPAND2(NAMES_EXPAND2(NAMES_EXPAND2(NAMES_EXPAND2(__VA_ARGS__))))
#define NAMES_EXPAND2(...) NAMES_EXPAND1(NAMES_EXPAND1(NAMES_EXPAND1(NAMES_EXPAND1(__VA_ARGS__))))
#define NAMES_EXPAND1(...) NAMES_EXPAND0(NAMES_EXPAND0(NAMES_EXPAND0(NAMES_EXPAND0(__VA_ARGS__))))
#define NAMES_EXPAND0(...) __VA_ARGS__
#define NAMES_EACH(what, ...) __VA_OPT__(NAMES_EXPAND(NAMES_NEXT(what, __VA_ARGS__)))
#define NAMES_NEXT(what, first, ...) what(first) __VA_OPT__(NAMES_NEXT_AGAIN NAMES_AGAIN(what, __VA_ARGS__))
#define NAMES_NEXT_AGAIN() NAMES_NEXT
#define NAMES_ENTRY(member) list.push_back(names::Describe(#member, &Listed::member));

#define NAMES(Type, ...)                      \
    friend struct names::Listing<Type>;       \
    static std::vector<Name> ListOfNames() {  \
        using Listed [[maybe_unused]] = Type; \
        std::vector<Name> list;               \
        NAMES_EACH(NAMES_ENTRY, __VA_ARGS__)  \
        return list;                          \
    }                                         \
    inline static const names::Listing<Type> listing{#Type};
