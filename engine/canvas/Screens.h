/// Makes screens from their files: `assets/screens/NAME.xml`, in the look of the kit.
#pragma once

#include "engine/canvas/Element.h"
#include "engine/layout/Kit.h"

namespace Screens {

/// What all screens share. Set it up once, when the window stands.
struct Setup {
    std::unique_ptr<Kit> kit;
    std::unique_ptr<Typesetter> type;
    Pictures* pictures = nullptr;
    /// The words of a key, TABLE.KEY, in the player's language.
    std::function<std::string(const std::string& key)> words;
    float above = 0, below = 0;  // pixels that notch and system line take
    int width = 1080, height = 1920;
    std::map<std::string, LayoutTree> previews;  // the previews that were opened; they point into the kit
};
Setup& Shared();
bool RightToLeft();

/// Makes the screen of that class, with its class and fields filled. Below a parent it is arranged like any other
/// element; without one it is a canvas of its own. Mistakes in the file or the class are logged with file and line, and
/// the rest is built nevertheless.
Object* Open(const std::string& name, Object* parent = nullptr);
/// Reads a screen that will soon be opened, and the pictures that it shows at first.
void Fetch(const std::string& name);
/// Makes the screen as previews show it: filled with samples, and with whatever stands behind it. The classes of
/// screens would ask for a club, so they are left out unless the file says `awake="yes"`.
Object* OpenPreview(const std::string& name, const std::string& state = {});

/// Writes all texts that have a key anew, and mirrors the arrangement if the language runs from right to left.
void SetLanguage(const std::string& code);

/// Makes the screen for which a place or a Screen<T> stands, unless it is made already. False when its class can't be
/// made: then the place stays empty.
bool Make(Object& place);

}  // namespace Screens

/// For a class whose file names many other screens, each with its place: `<PopupCondition place="popupCondition"/>`.
/// These screens are made when they are first asked for or shown, and found by their class:
/// `Get<PopupCondition>().Open(player)`. Where several places have the same class, the place's name tells them apart.
/// Places inside screens that are already made are found as well.
class Places {
public:
    template <class T>
    T& Get(std::string_view name = {}) const {
        if (const Ref<Object> place = Place<T>(name)) Screens::Make(*place);
        return *Ref<T>(IfMade<T>(name));
    }
    /// None as long as nobody has asked for it.
    template <class T>
    T* IfMade(std::string_view name = {}) const {
        const Ref<Object> place = Place<T>(name);
        return place ? place->template Get<T>() : nullptr;
    }
    /// All screens made so far that derive from a common class.
    template <class Base>
    std::vector<Base*> AllMade() const {
        std::vector<Base*> made;
        for (const auto& [type, place] : places)
            if (Base* one = place ? place->template Get<Base>() : nullptr) made.push_back(one);
        return made;
    }
    /// It can be shown and hidden, made or not.
    template <class T>
    Ref<Object> Place(std::string_view name = {}) const {
        return FindPlace(&typeid(T), name);
    }
    Ref<Object> Place(std::string_view name) const { return FindPlace(nullptr, name); }
    void AddPlace(const std::string& type, Object& place);

private:
    Ref<Object> FindPlace(const std::type_info* type, std::string_view name) const;

    std::vector<std::pair<const Class*, Ref<Object>>> places;
};

/// A field for one screen inside another. It is made when it is first asked for or shown, and its class need only be
/// known where it is used.
///
///     Screen<class GuideMission> guideMission;        guideMission->Init();
template <class T>
class Screen {
public:
    Screen() = default;
    explicit Screen(const Ref<Object>& place) : place(place) {}

    /// None when the class or the place isn't there.
    template <class Base = T>
    Base* Get() const {
        if (place) Screens::Make(*place);
        return IfMade<Base>();
    }
    T* operator->() const { return Ref<T>(Get()).operator->(); }
    explicit operator bool() const { return Get(); }
    operator const Ref<Object>&() const { return place; }
    /// None as long as nobody has asked for it.
    template <class Base = T>
    Base* IfMade() const {
        return place ? place->template Get<Base>() : nullptr;
    }

    Ref<Object> place;  // it can be shown and hidden, made or not
};

template <class T>
struct IsScreen : std::false_type {};
template <class T>
struct IsScreen<Screen<T>> : std::true_type {};
/// Lets files fill such fields.
template <class T>
requires IsScreen<T>::value T As(const Value& value) { return T(As<Ref<Object>>(value)); }
