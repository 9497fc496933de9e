/*
 * Lays out recorded screens and compares the elements seen with rectangles stored on disk. A file
 * in the rects folder is one case: its name tells the screen, language and page size, and its
 * lines follow the order in which EachSeen visits the elements. Kit and texts are kept across the
 * cases, with the texts loaded once per language.
 */
#include <gtest/gtest.h>

#include "engine/layout/Kit.h"
#include "engine/layout/Texts.h"

// The exact rectangles of thirteen screens in several languages and sizes. Screens that change get new ones by
// tools/layout: `build/layout --rects`.

namespace {

std::optional<std::string> ReadFile(const std::string& path) {
    std::ifstream file(std::string(SOURCE_DIR "/") + path, std::ios::binary);
    if (!file) return {};
    return std::string(std::istreambuf_iterator<char>(file), {});
}

struct Case {
    std::string screen{}, language{};
    float width = 0, height = 0;
    std::filesystem::path path{};
};

std::vector<Case> Cases() {
    std::vector<Case> cases;
    for (auto& entry : std::filesystem::directory_iterator(SOURCE_DIR "/tests/engine/layout/rects")) {
        std::string name = entry.path().stem();
        // With the hyphens turned into blanks the name can be read word by word, so a screen's own
        // name must contain neither. The character between width and height goes into times.
        std::replace(name.begin(), name.end(), '-', ' ');
        std::istringstream words(name);
        Case one{.path = entry.path()};
        char times;
        words >> one.screen >> one.language >> one.width >> times >> one.height;
        cases.push_back(one);
    }
    return cases;
}

}  // namespace

TEST(Arrange, GivesEveryElementItsExactRectangle) {
    Kit kit(ReadFile);
    std::map<std::string, Texts> texts;
    // With an empty folder the loop below would check nothing and still pass.
    ASSERT_GE(Cases().size(), 30u);
    for (const Case& one : Cases()) {
        SCOPED_TRACE(one.path.stem());
        auto known = texts.find(one.language);
        if (known == texts.end())
            known = texts.emplace(one.language, *ReadFile("assets/texts/" + one.language + ".tsv")).first;
        Typesetter type(one.language);
        LayoutTree tree =
            kit.Screen(one.screen, {one.language, [&](std::string_view key) { return known->second.Find(key); }, ""});
        float scale;
        Page page = Page::Of(one.width, one.height, scale);
        // These margins must match those used when the files were written. A page of 1080 by 2400
        // has a ratio of 2.2 and gets them, one of 1080 by 1920 with 1.8 doesn't.
        if (one.height / one.width > 2) page.above = 72, page.below = 40;
        page.rightToLeft = one.language == "AR";
        Arrange(*tree.root, page, type);

        bool wrong = false;  // one fault moves all that follow
        std::ifstream file(one.path);
        std::string line;
        // The first line holds no element and is skipped.
        std::getline(file, line);
        EachSeen(*tree.root, [&](const LayoutNode& node, const CanvasRect& rect) {
            if (wrong) return;
            // Set before the checks, because a failing ASSERT only leaves this lambda and not the
            // walk. It then stays true and the remaining elements are passed over.
            wrong = true;
            std::getline(file, line);
            // The numbers come after two quoted words: the first search finds the gap between
            // them, the second the end of the latter. At the end of the file neither is found.
            size_t name = line.find("\", \""), numbers = line.find("\", ", name + 4);
            ASSERT_NE(numbers, std::string::npos) << "one element too many";
            std::replace(line.begin(), line.end(), ',', ' ');
            std::istringstream values(line.substr(numbers + 2));
            float x, y, width, height, size = 0;
            size_t lines = 0;
            values >> x >> y >> width >> height;
            auto told = line + " became " + std::to_string(rect.x) + " " + std::to_string(rect.y) + " " +
                        std::to_string(rect.width) + " " + std::to_string(rect.height);
            ASSERT_NEAR(rect.x, x, 0.1) << told;
            ASSERT_NEAR(rect.y, y, 0.1) << told;
            ASSERT_NEAR(rect.width, width, 0.1) << told;
            ASSERT_NEAR(rect.height, height, 0.1) << told;
            // A text isn't done yet: the flag stays up until its letter size and line count have
            // passed too.
            wrong = node.kind == LayoutNode::Text;
            if (!wrong) return;
            values >> size >> lines;
            ASSERT_NEAR(node.text.Size() * rect.scale, size, 0.1) << told;
            ASSERT_EQ(node.text.LineCount(), lines) << told;
            wrong = false;
        });
    }
}
