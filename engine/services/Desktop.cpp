#include "engine/services/Desktop.h"

#include <SDL.h>
#include <spawn.h>
#include <sys/wait.h>

#include "engine/core/Log.h"

namespace {

/// Starts a program with these very arguments; no shell ever reads them.
void Start(std::vector<std::string> arguments) {
    static std::vector<pid_t> started;
    std::erase_if(started, [](pid_t program) { return waitpid(program, nullptr, WNOHANG) != 0; });

    std::vector<char*> pointers;
    for (std::string& argument : arguments) pointers.push_back(argument.data());
    pointers.push_back(nullptr);
    pid_t program = 0;
    if (posix_spawnp(&program, pointers[0], nullptr, nullptr, pointers.data(), environ) == 0)
        started.push_back(program);
}

}  // namespace

void Desktop::CopyText(const std::string& text) { SDL_SetClipboardText(text.c_str()); }

std::string Desktop::CopiedText() {
    char* copied = SDL_GetClipboardText();
    std::string text = copied ? copied : "";
    SDL_free(copied);
    return text;
}

bool Desktop::OpenAddress(const std::string& address) {
    if (!address.starts_with("https://") && !address.starts_with("http://")) {
        Log::Error("not a web address: ", address);
        return false;
    }
    return SDL_OpenURL(address.c_str()) == 0;
}

void Desktop::Notify(const std::string& title, const std::string& text) {
    Start({"notify-send", "--app-name=Rimward", "--", title, text});
}

std::string Desktop::Language() {
    SDL_Locale* preferred = SDL_GetPreferredLocales();
    if (!preferred) return "";
    std::string language = preferred->language ? preferred->language : "";
    if (!language.empty() && preferred->country) language += std::string("-") + preferred->country;
    SDL_free(preferred);
    return language;
}

int Desktop::MemoryInMegabytes() { return SDL_GetSystemRAM(); }
