/// A number, a text or a flag in the preferences that is used like a variable. A flag is on when exactly 1 is stored.
#pragma once

#include "engine/services/Preferences.h"

template <class T>
class Stored {
public:
    explicit Stored(std::string name, T otherwise = {}) : name(std::move(name)), otherwise(otherwise) {}
    Stored(const Stored&) = default;

    operator T() const {
        if constexpr (std::is_same_v<T, bool>)
            return Preferences::Int(name, otherwise) == 1;
        else if constexpr (std::is_same_v<T, float>)
            return Preferences::Float(name, otherwise);
        else if constexpr (std::is_same_v<T, std::string>)
            return Preferences::Text(name, otherwise);
        else
            return Preferences::Int(name, otherwise);
    }
    Stored& operator=(T value) {
        constexpr bool asItIs = std::is_same_v<T, float> || std::is_same_v<T, std::string>;
        Preferences::Set(name, std::conditional_t<asItIs, T, int>(std::move(value)));
        return *this;
    }
    Stored& operator=(const Stored& other) { return *this = T(other); }
    Stored& operator+=(T more) { return *this = T(*this) + more; }

private:
    std::string name;
    T otherwise;
};

/// The names of all values that `BeginDay` resets.
inline std::vector<std::string>& NamesOfTheDay() {
    static std::vector<std::string> names;
    return names;
}

/// A value that is reset when a new league day begins. It must not stand inside a function: it would miss a reset that
/// comes before its first use.
template <class T>
class Daily : public Stored<T> {
public:
    explicit Daily(const std::string& name, T otherwise = {}) : Stored<T>(name, otherwise) {
        NamesOfTheDay().push_back(name);
    }
    using Stored<T>::operator=;
};

/// Resets each `Daily` to its default.
inline void BeginDay() {
    for (const std::string& name : NamesOfTheDay()) Preferences::Delete(name);
}
