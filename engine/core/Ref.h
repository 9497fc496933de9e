/// References that know when their object is gone. Nearly every callback outlives its screen somewhere, so tweens,
/// routines and requests hold these and never raw pointers.
#pragma once

#include <typeinfo>

#include "engine/Common.h"

/// A number for each place in the table of living objects. It changes when the object there ends.
struct Lives {
    static uint32_t* generations;  // plain memory: static objects may be made before and end after everything else
};

/// The base of everything that may end before the references to it.
class Living {
public:
    Living(const Living&) = delete;
    Living& operator=(const Living&) = delete;
    virtual ~Living();

protected:
    Living();

private:
    template <class>
    friend class Ref;
    uint32_t life;
};

/// Thrown when an empty reference is followed; the error boundary round each callback catches it.
struct EmptyReference : std::runtime_error {
    explicit EmptyReference(const std::type_info& type);
};

/// A reference that is empty as soon as its object has been destroyed.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : to(object) {
        if (object) {
            life = static_cast<const Living*>(object)->life;
            generation = Lives::generations[life];
        }
    }
    template <class Other>
    requires std::is_convertible_v<Other*, T*> Ref(const Ref<Other>& other) : Ref(static_cast<T*>(other.Get())) {}

    T* Get() const { return to && Lives::generations[life] == generation ? to : nullptr; }
    explicit operator bool() const { return Get(); }
    T* operator->() const {
        T* object = Get();
        if (!object) throw EmptyReference(typeid(T));
        return object;
    }
    T& operator*() const { return *operator->(); }

    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

private:
    T* to = nullptr;
    uint32_t life = 0, generation = 0;
};

/// A field that a screen's file may leave out, so its users have to test it first. All other single references that a
/// class lists must be filled.
template <class T>
class Maybe : public Ref<T> {
public:
    using Ref<T>::Ref;
    Maybe(const Ref<T>& other) : Ref<T>(other) {}
};
