/*
 * Parses a text that stays in memory, so that Open can build the nodes anew after Close; failures
 * name their line.
 */
#include "engine/core/XmlFile.h"

XmlFile::XmlFile(std::string fileName, std::string content) : name(std::move(fileName)), text(std::move(content)) {
    Open();
}

void XmlFile::Open() {
    if (Root()) return;
    pugi::xml_parse_result result =
        document.load_buffer(text.data(), text.size(), pugi::parse_default, pugi::encoding_utf8);
    if (!result) throw FileError(Place(result.offset) + ": no XML: " + result.description());
}
