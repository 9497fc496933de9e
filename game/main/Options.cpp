/*
 * Turns the words of the command line into an Options record, or into a message and an exit code.
 * One table drives it all: Read looks each word up there and lets the entry's own function check
 * and store the value, and PrintHelp lists the same entries. The first word that doesn't fit ends
 * the reading.
 */
#include "game/main/Options.h"

#include <charconv>

namespace {

// One entry of the table. Its read function stores the value and returns whether it is acceptable;
// a switch gets an empty value and accepts it.
struct Option {
    const char* name;
    const char* value;  // none for a switch
    const char* help;
    bool (*read)(Options&, std::string_view value);
};

template <class Number>
bool ReadNumber(std::string_view text, Number& number) {
    // The whole text has to be a number that fits the type: "12a", an empty text or a number too
    // large is refused. Some digits may be stored even then, but Read drops the whole record.
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size();
}

// A new option needs only a line here to be both read and listed in the help.
const Option options[] = {
    {"--scene", "NAME", "begins with that scene, or shows that screen with sample data",
     [](Options& o, std::string_view v) { return o.scene = v, true; }},
    {"--state", "FIELDS", "of such a screen: fields to show, \"-NAME\" to hide, with commas between",
     [](Options& o, std::string_view v) { return o.state = v, true; }},
    {"--size", "1080x2400", "the window or picture in pixels",
     [](Options& o, std::string_view v) {
         // "1080x2400" is split at the first x, into 1080 and 2400. Each side must be a whole
         // number from 200 to 8192.
         size_t x = v.find('x');
         return x != v.npos && ReadNumber(v.substr(0, x), o.width) && ReadNumber(v.substr(x + 1), o.height) &&
                o.width >= 200 && o.height >= 200 && o.width <= 8192 && o.height <= 8192;
     }},
    {"--lang", "DE", "the language: EN KR FR JP CN CN_OLD DE ES PT RU TR IT AR",
     [](Options& o, std::string_view v) {
         // The spaces round each code make the search match whole words, so "CN" isn't found
         // inside "CN_OLD". A value with a space in it is refused first, or "KR FR" would pass as
         // one language. An empty one fails too, since no two spaces stand together.
         constexpr std::string_view known = " EN KR FR JP CN CN_OLD DE ES PT RU TR IT AR ";
         return o.language = v, v.find(' ') == v.npos && known.find(" " + o.language + " ") != known.npos;
     }},
    {"--play", "57", "the Match scene repeats that play of the book (12, s3, k1, all), with its ways and moments",
     [](Options& o, std::string_view v) { return o.play = v, true; }},
    {"--shot", "FILE", "draws without a display and saves the picture as PNG",
     [](Options& o, std::string_view v) { return o.shot = v, true; }},
    {"--after", "SECONDS", "how long the scene has run by then; 2 when not said",
     [](Options& o, std::string_view v) { return ReadNumber(v, o.after) && o.after >= 0; }},
    {"--film", "15", "of a match: saves all those seconds as strips of so many pictures each, with the ball close up",
     [](Options& o, std::string_view v) { return ReadNumber(v, o.film) && o.film > 0 && o.film <= 60; }},
    {"--simulate", "1000", "plays so many matches in figures only and prints what they come to",
     [](Options& o, std::string_view v) { return ReadNumber(v, o.simulate) && o.simulate > 0; }},
    {"--soak", "200", "plays so many matches on the court, out of sight, and tells what went wrong",
     [](Options& o, std::string_view v) { return ReadNumber(v, o.soak) && o.soak > 0; }},
    {"--seed", "7", "of these matches: the same ones again",
     [](Options& o, std::string_view v) { return ReadNumber(v, o.seed); }},
    {"--address", "URL", "plays on that club server instead of one of its own",
     [](Options& o, std::string_view v) { return o.address = v, v.starts_with("http"); }},
    {"--start-only", nullptr, "ends as soon as the first picture has been drawn, without a display",
     [](Options& o, std::string_view) { return o.startOnly = true; }},
    {"--fresh", nullptr, "plays as a new player, with a folder of its own",
     [](Options& o, std::string_view) { return o.fresh = true; }},
};

void PrintHelp() {
    std::printf("./play [options]\n\n");
    for (const Option& option : options)
        std::printf("  %-20s %s\n",
                    (std::string(option.name) + (option.value ? std::string(" ") + option.value : "")).c_str(),
                    option.help);
    // This one isn't in the table, so its line is written out.
    std::printf("  %-20s %s\n", "--server …", "runs the club server alone; its own --help tells more");
}

}  // namespace

// On success result is left alone; otherwise it holds the exit code, 0 after the help and 2 after
// a mistake. An option given twice keeps the later value.
std::optional<Options> Options::Read(int count, char** words, int& result) {
    Options asked;
    for (int i = 1; i < count; i++) {
        std::string_view word = words[i];
        // Looked at only where an option may stand: right after an option that wants a value, the
        // word is taken as that value.
        if (word == "--help" || word == "-h") {
            PrintHelp();
            result = 0;
            return {};
        }
        auto option =
            std::find_if(std::begin(options), std::end(options), [&](const Option& o) { return o.name == word; });
        // An option with a value moves on to the next word and gets null when there is none, as
        // with "--seed" at the very end. A switch or an unknown word gets an empty text and
        // doesn't move i, so the message below still names the right word.
        const char* value = option != std::end(options) && option->value ? ++i < count ? words[i] : nullptr : "";
        // The order matters: read may be called only once the option is found and its value isn't
        // null.
        if (option == std::end(options) || !value || !option->read(asked, value)) {
            if (option == std::end(options))
                std::fprintf(stderr, "There is no option %s; ./play --help lists them all.\n", words[i]);
            else
                std::fprintf(stderr, "%s wants %s: %s.\n", option->name, option->value, option->help);
            result = 2;
            return {};
        }
    }
    return asked;
}
