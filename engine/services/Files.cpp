/*
 * Reads resources from a list of folders and keeps the player's files in a folder of their own.
 * Both read through SDL, whereas writing uses system calls, since it must know when data has
 * reached the disk. The player folder is looked up at first use unless SetFolder named it before;
 * EnterFolder moves into a subfolder, so a second call nests inside the first.
 */
#include "engine/services/Files.h"

#include <fcntl.h>
#include <SDL.h>
#include <unistd.h>

#include "engine/core/Log.h"

namespace {

// Searched from the front, so an added folder overrides the earlier ones. The list starts with an
// entry and only grows, which back() below relies on.
std::vector<std::filesystem::path> resourceFolders = {"assets"};
std::filesystem::path playerFolder;

/// Through SDL, since a phone keeps the resources inside its package.
std::optional<std::string> ReadWhole(const std::filesystem::path& path) {
    SDL_RWops* file = SDL_RWFromFile(path.c_str(), "rb");
    if (!file) return std::nullopt;
    // SDL_RWsize is negative when it fails, which counts as empty here; resizing to what was read
    // cuts off bytes that didn't come.
    std::string content(static_cast<size_t>(std::max<Sint64>(SDL_RWsize(file), 0)), '\0');
    content.resize(SDL_RWread(file, content.data(), 1, content.size()));
    SDL_RWclose(file);
    return content;
}

bool WriteAndSync(const std::filesystem::path& path, std::string_view content) {
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0) return false;
    // write may take just a part: of 10000 bytes 4096 may go first, leaving 5904. A signal that
    // interrupts it is no failure.
    while (!content.empty()) {
        const ssize_t written = write(file, content.data(), content.size());
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) break;
        content.remove_prefix(static_cast<size_t>(written));
    }
    const bool whole = content.empty() && fsync(file) == 0;
    // close stands first so that it runs even after a failed write.
    return close(file) == 0 && whole;
}

/// A renaming is only safe from a power cut once its folder has reached the disk.
void SyncFolder(const std::filesystem::path& path) {
    const int folder = open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0) return;
    fsync(folder);
    close(folder);
}

}  // namespace

std::string Resources::Read(std::string_view path) {
    std::optional<std::string> content = ReadWhole(Path(path));
    if (!content) Log::Error("there is no resource ", path);
    if (content && content->empty()) Log::Error("the resource ", path, " is empty");
    return std::move(content).value_or("");
}

std::filesystem::path Resources::Path(std::string_view path) {
    std::error_code error;
    for (const std::filesystem::path& folder : resourceFolders) {
        if (std::filesystem::exists(folder / path, error)) return folder / path;
    }
    return resourceFolders.back() / path;
}

void Resources::AddFolder(std::filesystem::path folder) {
    resourceFolders.insert(resourceFolders.begin(), std::move(folder));
}

std::optional<std::string> PlayerFiles::Read(std::string_view name) { return ReadWhole(Path(name)); }

bool PlayerFiles::Write(std::string_view name, std::string_view content, std::string_view previous) {
    const std::filesystem::path path = Path(name), fresh = Path(std::string(name) + ".new");
    std::error_code error;
    // The new content must be on the disk before it takes the old name; until then the old file is
    // untouched.
    if (!WriteAndSync(fresh, content)) {
        Log::Error("can't write ", fresh.string(), ": ", std::strerror(errno));
        std::filesystem::remove(fresh, error);
        return false;
    }
    if (!previous.empty()) std::filesystem::rename(path, Path(previous), error);
    // Replaces an old file in one move. It also overwrites the error of the first renaming, which
    // is expected when there is no old file yet.
    std::filesystem::rename(fresh, path, error);
    if (error) Log::Error("can't replace ", path.string(), ": ", error.message());
    SyncFolder(path.parent_path());
    return !error;
}

void PlayerFiles::Delete(std::string_view name) {
    std::error_code error;
    std::filesystem::remove(Path(name), error);
}

std::filesystem::path PlayerFiles::Path(std::string_view name) {
    if (playerFolder.empty()) {
        // An empty one means the same as none. SDL would take it for the root of the disk.
        if (const char* data = std::getenv("XDG_DATA_HOME"); data && !*data) unsetenv("XDG_DATA_HOME");
        char* folder = SDL_GetPrefPath("", "rimward");
        playerFolder = folder ? folder : ".";
        SDL_free(folder);
    }
    return playerFolder / name;
}

void PlayerFiles::SetFolder(std::filesystem::path folder) {
    std::filesystem::create_directories(folder);
    playerFolder = std::move(folder);
}

void PlayerFiles::EnterFolder(std::string name) {
    // "a/b.c" becomes "a-b-c", so the name can't lead out of the player folder.
    std::ranges::replace_if(
        name, [](unsigned char letter) { return !std::isalnum(letter); }, '-');
    const std::filesystem::path folder = Path(name), fresh = Path(name + ".new");
    if (!std::filesystem::exists(folder)) {
        std::filesystem::remove_all(fresh);      // of a start that was broken off
        std::filesystem::copy(Path(""), fresh);  // only files
        // The folder gets its name when the copy is complete, so its existence shows that the
        // copying was finished.
        std::filesystem::rename(fresh, folder);
    }
    SetFolder(folder);
}
