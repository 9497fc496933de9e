/// Scenes: what is on the stage. Each is a file `assets/scenes/NAME.xml`; `assets/scenes/order.txt` numbers them.
///
///     <Scene>
///       <Object name="Court" position="0 0 4" turn="0 90 0" scale="1.7" active="no">
///         <Camera view="56" target="Ball"/>        a component from the register of names, with its fields
///       </Object>
///       <Piece file="arena" name="Hall"/>          a piece of another file
///       <Screen file="Title"/>                     other modules teach further elements
///     </Scene>
///
/// A field that refers to something names an object of the same file, or a path such as "Hall/LeftHoop/rim" from one,
/// which leads into pieces as well. Mistakes in a file are logged with file and line, and the rest of the scene is
/// built nevertheless.
#pragma once

#include "engine/core/Object.h"

/// A scene that loads in the background. It takes over when everything is ready and `allowed` is on.
struct SceneLoading {
    float progress = 0;   // up to 0.9 before the scene takes over
    bool allowed = true;  // to take over
    bool done = false;
};

/// Reads files for scenes: text or nothing. The services set it to the game's resources.
using ReadFile = std::function<std::optional<std::string>(const std::string& path)>;

struct Scenes {
    static constexpr int Surviving = -1;

    /// Replaces all scenes, or adds one. That happens at the beginning of the next frame, so the caller's objects live
    /// until then.
    static void Load(const std::string& name);
    static void Load(int number);
    static void Add(const std::string& name);
    static std::shared_ptr<SceneLoading> LoadInBackground(const std::string& name, bool allowed = true);
    static void Unload(const std::string& name);
    /// Another scene is about to replace all of them.
    static bool AreEnding();

    static int Count();
    static const std::string& Active();
    static int ActiveId();

    // ---- Setting up
    static void SetReader(ReadFile reader);
    /// A scene made by code instead of a file.
    static void Define(const std::string& name, std::function<void()> build);
    /// Teaches a further element of scene files, besides objects and components. `build` gets its attributes and the
    /// object in which it stands.
    using Attributes = std::map<std::string, std::string>;
    static void Teach(const std::string& element, std::function<void(Object* parent, const Attributes&)> build);
    /// A piece of scene that can be built again and again: the element of that name in `assets/scenes/FILE.xml`.
    static std::shared_ptr<const Blueprint> Piece(const std::string& file, const std::string& name);
    /// Builds a piece that its caller can't do without: throws when the file lacks it.
    static Object* Build(const std::string& file, const std::string& name, Object* parent = nullptr);
};

/// A property asset: tuning values that code reads and a file fills, `assets/properties/PATH.xml`. All callers share
/// it. None when there is no file; the next call tries again.
Named* FindProperties(const std::string& path);
template <class T>
T* Properties(const std::string& path) {
    return dynamic_cast<T*>(FindProperties(path));
}
