/*
 * Hands the clipboard, web addresses and questions about the system to SDL, and notifications,
 * reminders and mail to command-line programs. Start launches a program and returns at once, while
 * Do also waits for its result and blocks the caller. A reminder is a timer of the user's systemd
 * under one fixed name, by which an earlier one is found again, even from a former run of the
 * game.
 */
#include "engine/services/Desktop.h"

#include <SDL.h>
#include <spawn.h>
#include <sys/wait.h>

#include <thread>

#include "engine/core/Log.h"
#include "engine/services/Calendar.h"

namespace {

/// Starts a program with these very arguments; no shell ever reads them. 0 when there is no such program.
pid_t Start(std::vector<std::string> arguments) {
    static std::vector<pid_t> started;
    // waitpid gives 0 while a program runs, its number when it has ended and -1 when Do has
    // already collected it. Without this, ended ones would stay behind as zombies.
    std::erase_if(started, [](pid_t program) { return waitpid(program, nullptr, WNOHANG) != 0; });

    std::vector<char*> pointers;
    for (std::string& argument : arguments) pointers.push_back(argument.data());
    pointers.push_back(nullptr);
    pid_t program = 0;
    if (posix_spawnp(&program, pointers[0], nullptr, nullptr, pointers.data(), environ) != 0) return 0;
    started.push_back(program);
    return program;
}

/// Waits for it to succeed, a second at the most.
bool Do(std::vector<std::string> arguments) {
    const pid_t program = Start(std::move(arguments));
    int result = 0;
    // 200 tries of 5 milliseconds make the second. A program that takes longer isn't stopped; a
    // later Start collects it.
    for (int tries = 0; program && tries < 200; tries++) {
        if (waitpid(program, &result, WNOHANG) == program) return result == 0;
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    return false;
}

std::vector<std::string> Notification(const std::string& title, const std::string& text) {
    // After "--" a title that begins with a dash isn't read as an option.
    return {"notify-send", "--app-name=Rimward", "--", title, text};
}

constexpr const char *reminder = "--unit=rimward-reminder", *reminderTimer = "rimward-reminder.timer";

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

void Desktop::Notify(const std::string& title, const std::string& text) { Start(Notification(title, text)); }

void Desktop::NotifyAt(double moment, const std::string& title, const std::string& text) {
    // The name must be free before systemd-run can use it again. A moment already past is told at
    // once.
    CancelNotification();
    if (moment <= Calendar::Now()) return Notify(title, text);
    // The session's manager keeps such a timer in memory and forgets it when it has fired. It starts in the game's own
    // folder, so nothing comes when the game has been removed meanwhile.
    std::vector<std::string> timer = {"systemd-run",
                                      "--user",
                                      "--quiet",
                                      "--collect",
                                      "--same-dir",
                                      reminder,
                                      "--on-calendar=" + Calendar::Text(moment, Calendar::Zone::Local)};
    // What follows the options is the command that the timer runs.
    std::ranges::copy(Notification(title, text), std::back_inserter(timer));
    if (!Do(std::move(timer))) Log::Info("No reminder: this desktop has no timer for it.");
}

void Desktop::CancelNotification() {
    // The timer's file exists while it is pending, so without it there is nothing to stop and no
    // program is started.
    const char* session = std::getenv("XDG_RUNTIME_DIR");
    if (!session || !std::filesystem::exists(std::filesystem::path(session) / "systemd/transient" / reminderTimer))
        return;
    if (!Do({"systemctl", "--user", "--quiet", "stop", reminderTimer})) Log::Info("The reminder can't be taken back.");
}

bool Desktop::Share(const std::filesystem::path& picture, const std::string& subject, const std::string& text) {
    // True means that the program has started, not that a mail was sent.
    return Start({"xdg-email", "--utf8", "--subject", subject, "--body", text, "--attach", picture.string()}) != 0;
}

std::string Desktop::Language() {
    // The list begins with the most preferred language and is freed as one block.
    SDL_Locale* preferred = SDL_GetPreferredLocales();
    if (!preferred) return "";
    std::string language = preferred->language ? preferred->language : "";
    if (!language.empty() && preferred->country) language += std::string("-") + preferred->country;
    SDL_free(preferred);
    return language;
}

int Desktop::MemoryInMegabytes() { return SDL_GetSystemRAM(); }
