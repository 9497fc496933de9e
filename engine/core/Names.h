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
#include <bit>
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

template <class T>
struct IsRef : std::false_type {};
template <class T>
struct IsRef<Ref<T>> : std::true_type {
    using Type = T;
};
template <class T>
struct IsRef<Maybe<T>> : IsRef<Ref<T>> {};
template <class T>
inline constexpr bool isMaybe = false;
template <class T>
inline constexpr bool isMaybe<Maybe<T>> = true;

std::string_view KindOf(const Value& value);
[[noreturn]] void Refuse(const Value& value);
double NumberIn(const Value& value);
/// Reads numbers with blanks between them. Throws WrongValue unless there are exactly as many as `numbers` holds.
void NumbersIn(const Value& value, std::span<float> numbers);
Ref<Object> ObjectIn(const Value& value);
Named* NamedIn(const Value& value, bool (*is)(const Named&));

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
    } else if constexpr (std::is_base_of_v<Ref<Object>, T>) {
        return ObjectIn(value);
    } else if constexpr (IsRef<T>::value) {
        using To = typename IsRef<T>::Type;
        return dynamic_cast<To*>(NamedIn(value, [](const Named& n) { return dynamic_cast<const To*>(&n) != nullptr; }));
    } else {
        if (auto* any = std::get_if<std::any>(&value))
            if (auto* exact = std::any_cast<T>(any)) return *exact;
        if constexpr (std::is_same_v<T, glm::vec2> || std::is_same_v<T, glm::vec3>) {
            T numbers;
            NumbersIn(value, std::span(&numbers.x, sizeof(T) / sizeof(float)));
            return numbers;
        }
    }
    Refuse(value);
}

/// What fields of one type do with values.
struct FieldType {
    void (*set)(void* field, const Value& value);  // lists grow by one
    bool list = false;                             // several elements may fill it
    bool reference = false;                        // refers to an object or component
    bool needed = false;                           // a screen's file must fill it
};

/// Something that a class lists: a field to be filled or an operation to be called. Nearly every source sees hundreds
/// of them, so they are data, with code only for each type of field and each kind of operation.
struct Name {
    /// A pointer to a member, whatever its type: of a field the first half is its offset.
    using Member = std::array<std::intptr_t, 2>;

    std::string_view name;
    const FieldType* field = nullptr;                                      // none for operations
    void (*call)(Named&, const Member&, const Value& argument) = nullptr;  // none for fields
    bool takesValue = false;                                               // an operation with an argument
    void* (*listed)(Named&) = nullptr;                                     // the object as the class that lists it
    Member member = {};

    void Set(Named& object, const Value& value) const { field->set(Place(object), value); }
    void Call(Named& object, const Value& argument) const { call(object, member, argument); }

private:
    void* Place(Named& object) const { return static_cast<char*>(listed(object)) + member[0]; }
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
/// All names to which the object answers.
const std::unordered_map<std::string_view, const Name*>& NamesOf(const Named& object);

namespace names {

void Add(std::string_view name, const std::type_info& type, std::vector<Name> (*names)(), decltype(Class::make) make,
         decltype(Class::is) is);

template <class T>
inline constexpr FieldType fieldType{[](void* field, const Value& value) { *static_cast<T*>(field) = As<T>(value); },
                                     false, IsRef<T>::value, IsRef<T>::value && !isMaybe<T>};
template <class T>
inline constexpr FieldType fieldType<std::vector<T>>{
    [](void* field, const Value& value) { static_cast<std::vector<T>*>(field)->push_back(As<T>(value)); }, true,
    IsRef<T>::value};

template <class T>
void* Listed(Named& object) {
    return &dynamic_cast<T&>(object);
}

template <class T, class Field>
Name Describe(std::string_view name, Field T::*field) requires(!std::is_function_v<Field>) {
    return {
        .name = name, .field = &fieldType<Field>, .listed = Listed<T>, .member = {std::bit_cast<std::intptr_t>(field)}};
}

template <class T, class Result, class... Arguments>
Name Describe(std::string_view name, Result (T::*operation)(Arguments...)) {
    static_assert(sizeof...(Arguments) <= 1, "an operation reached by name has one argument at the most");
    return {.name = name,
            .call =
                [](Named& object, const Name::Member& member, [[maybe_unused]] const Value& value) {
                    auto operation = std::bit_cast<Result (T::*)(Arguments...)>(member);
                    (dynamic_cast<T&>(object).*operation)(As<std::decay_t<Arguments>>(value)...);
                },
            .takesValue = sizeof...(Arguments) == 1,
            .member = std::bit_cast<Name::Member>(operation)};
}

/// Enters a class into the register when the program starts.
template <class T>
struct Listing {
    explicit Listing(std::string_view name) {
        Named* (*make)() = nullptr;
        if constexpr (std::is_default_constructible_v<T>) make = []() -> Named* { return new T; };
        Add(name, typeid(T), T::template ListOfNames<T>, make,
            [](const Named& object) { return dynamic_cast<const T*>(&object) != nullptr; });
    }
    static const Listing listing;
};
template <class T>
const Listing<T> Listing<T>::listing{T::nameOfClass};

constexpr std::string_view FolderOf(std::string_view file) { return file.substr(0, file.rfind('/')); }

/// Most sources see the lists of hundreds of classes, and compiling them takes as long as all the rest. So a class is
/// only entered by the sources of its own folder.
template <class T, bool isOwnFolder>
constexpr bool Enter() {
    if constexpr (isOwnFolder) static_cast<void>(&Listing<T>::listing);
    return true;
}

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
#define NAMES_ENTRY(member) names::Describe(#member, &Listed::member),

#define NAMES(Type, ...)                                   \
    friend struct names::Listing<Type>;                    \
    static constexpr std::string_view nameOfClass = #Type; \
    template <class Listed>                                \
    static std::vector<Name> ListOfNames() {               \
        return {NAMES_EACH(NAMES_ENTRY, __VA_ARGS__)};     \
    }                                                      \
    static_assert(names::Enter<Type, names::FolderOf(__FILE__) == names::FolderOf(__BASE_FILE__)>());
