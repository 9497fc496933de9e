// Reads all screens as the game does, arranges them in all languages and on three screens, and names what is wrong with
// them, with file and line. Ends with 1 if anything is.
//
//     layout [SCREEN ...]

#include <atomic>
#include <iostream>
#include <mutex>
#include <thread>

#include "engine/layout/Attributes.h"
#include "engine/layout/Texts.h"
#include "tools/layout/Findings.h"

namespace {

// Paths start here, so the tool does not depend on the folder it is run from.
const std::filesystem::path root = SOURCE_DIR;
// Counted in line breaks: 120 pass, 121 are reported.
constexpr int longestFile = 120;

struct Screen {
    const char* name;
    float width, height;
};
constexpr Screen screenSizes[] = {{"1080x1920", 1080, 1920}, {"1080x2400", 1080, 2400}, {"1536x2048", 1536, 2048}};

/// Each file of texts is a language; files that are none have small names.
std::vector<std::string> AllLanguages() {
    std::vector<std::string> codes;
    for (auto& entry : std::filesystem::directory_iterator(root / "assets/texts"))
        if (std::string name = entry.path().stem(); entry.path().extension() == ".tsv" && std::isupper(name[0]))
            codes.push_back(name);
    // A directory is listed in no fixed order; sorting keeps the output the same from run to run.
    std::ranges::sort(codes);
    return codes;
}

std::optional<std::string> ReadFile(const std::string& path) {
    // Empty if the file cannot be opened; an empty file gives an empty string instead.
    std::ifstream file(root / path, std::ios::binary);
    if (!file) return {};
    return std::string(std::istreambuf_iterator<char>(file), {});
}

/// A tall phone has a notch and a system line.
Page PageFor(const Screen& screen, std::string_view language) {
    // Page::Of wants a place for the scale, which is not used here.
    float scale;
    Page page = Page::Of(screen.width, screen.height, scale);
    // Of the three sizes only 1080x2400 is tall enough, with 2400 / 1080 = 2.22; the others have
    // 1.78 and 1.33.
    if (screen.height / screen.width > 2) page.above = 72, page.below = 40;
    page.rightToLeft = language == "AR";
    return page;
}

/// Everything that is needed to show screens in one language; each thread has its own.
struct Workshop {
    // The file of texts must exist, since the result of ReadFile is used unchecked. AllLanguages
    // gives only codes whose file it has found.
    explicit Workshop(const std::string& language)
        : language(language), texts(*ReadFile("assets/texts/" + language + ".tsv")), type(language), kit(ReadFile) {
        kit.hasPicture = HasPicture;
    }
    LayoutTree Show(const std::string& screen, const std::string& state) {
        return kit.Screen(screen, {language, [this](std::string_view key) { return texts.Find(key); }, state});
    }

    /// What tools/pictures bakes, by the names that it gives, and large pictures by their path in assets.
    static bool HasPicture(std::string_view name) {
        // Filled once by the first thread that asks, while others wait, and only read after that.
        // A missing folder makes directory_iterator throw, so the baked folders must be there
        // before the tool runs.
        static const auto names = [] {
            std::set<std::string, std::less<>> found;
            auto add = [&](const char* folder, const std::string& before) {
                for (auto& entry : std::filesystem::directory_iterator(root / folder))
                    found.insert(before + entry.path().stem().string());
            };
            add("assets/pictures", "");
            add("assets/pictures/icons", "");
            add("assets/baked/thumbs", "");
            add("assets/baked/players", "emblems/");
            return found;
        }();
        return names.contains(name) ||
               (name.find('/') != std::string_view::npos && std::filesystem::exists(root / "assets" / name));
    }

    std::string language;
    Texts texts;
    Typesetter type;
    Kit kit;
};

// The place goes into the words and not into place, so Gather makes one line of a picture that is
// missing in several places and names the first of them.
void CheckPictures(const LayoutTree& tree, const Kit& kit, Findings& findings) {
    for (const LayoutTree::Element& element : tree.elements)
        if (const std::string& name = element.node.picture; !name.empty() && !kit.HasPicture(name))
            findings.push_back({"", "no picture \"" + name + "\" ({})", {element.binding->Place()}});
}

void Check(Workshop& workshop, const std::string& screen, Findings& findings) {
    auto arrange = [&](LayoutTree& tree, const Screen& size) {
        Page page = PageFor(size, workshop.language);
        Arrange(*tree.root, page, workshop.type);
        size_t before = findings.size();
        CheckGeometry(tree, page, findings);
        // Only what this arrangement added is marked. Findings about names and pictures keep no
        // language or size and are printed without brackets.
        for (size_t i = before; i < findings.size(); ++i) {
            findings[i].language = workshop.language;
            findings[i].size = size.name;
        }
    };
    try {
        // Names and pictures are checked in one language only, so that they are not reported again
        // for each of the others.
        if (workshop.language == "EN") CheckNames(screen, workshop.kit, findings);
        LayoutTree tree = workshop.Show(screen, "");
        if (workshop.language == "EN") CheckPictures(tree, workshop.kit, findings);
        for (const Screen& size : screenSizes) arrange(tree, size);
        // Every state gets a tree of its own, while the first tree stays alive because the loop
        // runs over its list of states.
        for (const std::string& state : tree.states) {
            LayoutTree other = workshop.Show(screen, state);
            for (const Screen& size : screenSizes) arrange(other, size);
        }
    } catch (const FileError& error) {
        // Ends the check of this screen but keeps what was found so far, and the next screens
        // still get their turn. With no language set, the same message from several languages
        // becomes one line.
        findings.push_back({"", error.what()});
    }
}

/// One line for what is wrong in several languages and sizes.
std::vector<std::string> Gather(const Findings& findings, size_t allLanguages) {
    struct Case {
        // Points into the findings passed to Gather, which must not change meanwhile.
        const Finding* first;
        std::vector<std::string> languages, sizes;
    };
    // The map sorts by key, so the order of first appearance is kept here.
    std::vector<std::string> order;
    std::map<std::string, Case> cases;
    auto add = [](std::vector<std::string>& list, const std::string& word) {
        if (!word.empty() && std::find(list.begin(), list.end(), word) == list.end()) list.push_back(word);
    };
    for (const Finding& finding : findings) {
        // The key has the text with its {} still open. "no room for {}" at one place is thus one
        // case in all languages, although the words differ, and the words of the first finding are
        // shown.
        std::string key = finding.place + (finding.place.empty() ? "" : ": ") + finding.text;
        auto [found, isNew] = cases.try_emplace(key, Case{&finding, {}, {}});
        if (isNew) order.push_back(key);
        add(found->second.languages, finding.language);
        add(found->second.sizes, finding.size);
    }
    std::vector<std::string> lines;
    for (std::string line : order) {
        const Case& one = cases[line];
        // Each word takes the first {} that is left: "{} lies on {}" with A and B becomes "A lies
        // on B". A text needs at least as many {} as words, or replace throws.
        for (const std::string& word : one.first->words) line.replace(line.find("{}"), 2, word);
        // Gives for example " (DE FR; 1080x1920 1536x2048)".
        if (!one.languages.empty()) {
            line += " (";
            if (one.languages.size() == allLanguages)
                line += "all languages";
            else
                for (auto& language : one.languages) line += (line.back() == '(' ? "" : " ") + language;
            line += ";";
            for (auto& size : one.sizes) line += " " + size;
            line += ")";
        }
        lines.push_back(line);
    }
    return lines;
}

std::vector<std::string> AllScreens() {
    std::vector<std::string> names;
    for (auto& entry : std::filesystem::directory_iterator(root / "assets/screens"))
        if (std::string name = entry.path().stem(); name != "kit" && name != "samples") names.push_back(name);
    std::sort(names.begin(), names.end());
    return names;
}

}  // namespace

int main(int count, char** words) {
    std::vector<std::string> screens(words + 1, words + count);
    if (screens.empty()) screens = AllScreens();

    const std::vector<std::string> languages = AllLanguages();
    // One list for each language, all made before the threads start. A thread writes only to the
    // list whose number it drew, so no lock is needed.
    std::vector<Findings> found(languages.size());
    std::atomic<size_t> next = 0;
    std::vector<std::thread> threads;
    for (unsigned i = 0; i < std::min<size_t>(std::thread::hardware_concurrency(), languages.size()); ++i)
        threads.emplace_back([&] {
            // next++ hands each number to one thread only, and a thread that is done early takes
            // the next language.
            for (size_t mine; (mine = next++) < languages.size();) {
                Workshop workshop(languages[mine]);
                for (const std::string& screen : screens) Check(workshop, screen, found[mine]);
            }
        });
    // The threads use local variables by reference, and found may be read only when all of them
    // have ended.
    for (std::thread& thread : threads) thread.join();

    Findings all;
    // Joined in the order of languages, so the output does not depend on which thread was faster.
    for (Findings& part : found) all.insert(all.end(), part.begin(), part.end());
    // Looks at the files themselves, once per screen and apart from languages; one that cannot be
    // read is passed over here.
    for (const std::string& screen : screens)
        if (auto text = ReadFile("assets/screens/" + screen + ".xml");
            text && std::count(text->begin(), text->end(), '\n') > longestFile)
            all.push_back(
                {screen + ".xml", "is longer than " + std::to_string(longestFile) + " lines; what does the kit lack?"});
    auto lines = Gather(all, languages.size());
    for (const std::string& line : lines) std::cout << line << "\n";
    if (lines.empty()) std::cout << "All screens are sound.\n";
    // True becomes exit code 1, so a calling script can tell that something was found.
    return !lines.empty();
}
