#pragma once

#include <stdlib.h>

#include <filesystem>
#include <stdexcept>

/// An empty folder that nobody else uses. It goes, with all that is in it, at the end of its scope.
class TemporaryFolder : public std::filesystem::path {
public:
    TemporaryFolder() : TemporaryFolder(std::filesystem::temp_directory_path()) {}
    explicit TemporaryFolder(const path& place) : path(Make(place)) {}
    ~TemporaryFolder() {
        std::error_code unheard;
        std::filesystem::remove_all(*this, unheard);
    }
    TemporaryFolder(const TemporaryFolder&) = delete;

private:
    static std::string Make(const path& place) {
        std::string name = place / "rimward-XXXXXX";
        if (!mkdtemp(name.data())) throw std::runtime_error("no folder " + name);
        return name;
    }
};
