/// Everything that screens call by name: colours, kinds of type, looks, templates, sample data and the screens
/// themselves. tools/layout/LAYOUT.md describes the files.
#pragma once

#include "engine/core/XmlFile.h"
#include "engine/layout/LayoutTree.h"

/// A kind of type. Its letters have one colour, or `fill` from top to bottom and a hard edge `under` them, and may have
/// an outline.
struct Style {
    Type type;
    Colour colour;
    std::vector<Look::Stop> fill;
    std::optional<Colour> under;
    Look::Line outline;
    float lean = 0;  // degrees
};

/// Says how a screen is drawn without the game behind it.
struct Preview {
    std::string language = "EN";
    std::function<const std::string*(std::string_view key)> text;  // TABLE.KEY in that language
    std::string show;  // another state: fields to show, "-NAME" to hide, with commas between
};

class Kit {
public:
    /// Reads kit.xml of that folder; the screens stand beside it.
    using Reader = std::function<std::optional<std::string>(const std::string& path)>;
    explicit Kit(Reader read, std::string folder = "assets/screens");

    /// The screen of that class as the game needs it: with the keys of its texts instead of the texts. Files are read
    /// once.
    const LayoutTree& Screen(const std::string& name);
    /// The element with its whole content. Most places of a screen are never opened, so their content is read only when
    /// it is needed.
    const LayoutNode& Whole(const LayoutNode& node);
    /// The screen filled with samples, together with whatever stands behind and before it.
    LayoutTree Screen(const std::string& name, const Preview& preview);

    const Style* FindStyle(std::string_view name) const { return Find(styles, name); }
    const Look* FindLook(std::string_view name) const { return Find(looks, name); }
    const Colour* FindColour(std::string_view name) const { return Find(colours, name); }

    template <class T>
    using Named = std::map<std::string, T, std::less<>>;
    const Named<Colour>& Colours() const { return colours; }

    /// Tells whether there is an icon, drawing or photograph of that name: previews ask what a sample stands for.
    std::function<bool(std::string_view)> hasPicture;
    /// A look or such a picture.
    bool HasPicture(std::string_view name) const;

    /// Values of a sample set by the names of their fields.
    using Row = Named<std::string>;

private:
    friend class ScreenReader;
    friend class PreviewFiller;

    template <class T>
    static const T* Find(const Named<T>& all, std::string_view name) {
        auto found = all.find(name);
        return found == all.end() ? nullptr : &found->second;
    }
    /// None when there is no such file.
    const XmlFile* Open(const std::string& path);
    void ReadLook(const XmlFile& file, pugi::xml_node node);
    void ReadSamples();

    Reader read;
    std::string folder;
    std::map<std::string, std::unique_ptr<XmlFile>> files;
    std::map<std::string, LayoutTree> screens;

    Named<Colour> colours;
    Named<Style> styles;
    Named<Look> looks;
    Named<pugi::xml_node> templates;
    Named<std::vector<Row>> samples;
    Named<Row> names;  // how players and clubs of the samples are called in other languages
};
