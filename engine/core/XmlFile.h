/// An XML file that can tell where each of its elements stands.
#pragma once

#include <pugixml.hpp>

#include "engine/Common.h"

/// Something in a file that makes no sense. Its text begins with FILE:LINE.
struct FileError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

class XmlFile {
public:
    XmlFile(std::string name, std::string text);

    /// Reads the file again after `Close`.
    void Open();
    /// Drops all nodes. The file can still tell where they stood, and takes a tenth of the memory.
    void Close() { document.reset(); }

    const std::string& Name() const { return name; }
    pugi::xml_node Root() const { return document.document_element(); }
    int Lines() const { return LineAt(ptrdiff_t(text.size())); }
    /// FILE:LINE
    std::string Place(pugi::xml_node node) const { return Place(node.offset_debug()); }
    std::string Place(ptrdiff_t offset) const { return name + ":" + std::to_string(LineAt(offset)); }

private:
    int LineAt(ptrdiff_t offset) const { return 1 + int(std::count(text.begin(), text.begin() + offset, '\n')); }

    std::string name, text;
    pugi::xml_document document;
};
