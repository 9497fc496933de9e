#include <gtest/gtest.h>

#include <iomanip>

#include "engine/layout/Attributes.h"
#include "engine/layout/Texts.h"

namespace {

const std::filesystem::path folder = SOURCE_DIR "/tests/engine/layout/sample";

std::optional<std::string> ReadFile(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) return {};
    return std::string(std::istreambuf_iterator<char>(file), {});
}

/// Where they lie on the canvas, in the order of drawing.
template <class Visit>
void EachSeen(const LayoutNode& node, const CanvasRect& inside, Visit&& visit) {
    CanvasRect rect{inside.x + node.x * inside.scale, inside.y + node.y * inside.scale, node.width * inside.scale,
                    node.height * inside.scale, inside.scale};
    visit(node, rect);
    rect.scale *= node.zoom;
    for (size_t i = 0; i < node.children.size(); i++)
        if (SeenInside(node, i)) EachSeen(*node.children[i], rect, visit);
}

/// One element a line: kind, name, place and size on the canvas; for texts also the size of their letters and the
/// number of lines.
std::string Rects(const std::string& language, float width, float height) {
    const Texts texts(*ReadFile(folder / (language + ".tsv")));
    Kit kit(ReadFile, folder);
    LayoutTree tree = kit.Screen("Sample", {language, [&](std::string_view key) { return texts.Find(key); }, ""});
    float scale;
    Page page = Page::Of(width, height, scale);
    if (height / width > 2) page.above = 72, page.below = 40;
    page.rightToLeft = language == "AR";
    Typesetter type(language);
    Arrange(*tree.root, page, type);

    std::ostringstream lines;
    lines << std::fixed << std::setprecision(1);
    EachSeen(*tree.root, {}, [&](const LayoutNode& node, const CanvasRect& rect) {
        const bool named = node.binding && !node.binding->fields.empty();
        lines << NameOf(node.kind) << ' ' << (named ? node.binding->fields[0].name : "-");
        for (float length : {rect.x, rect.y, rect.width, rect.height}) lines << ' ' << length + 0.f;
        if (node.kind == LayoutNode::Text)
            lines << ' ' << node.text.Size() * rect.scale << ' ' << node.text.LineCount();
        lines << '\n';
    });
    return lines.str();
}

}  // namespace

/// Screens change, their rules don't. After a change of the rules, WRITE_RECTS=1 writes the files anew: read what
/// has become of them.
TEST(Arrange, GivesEveryElementItsExactRectangle) {
    const std::tuple<const char*, float, float> pages[] = {{"EN", 1080, 1920}, {"DE", 1080, 2400}, {"AR", 1536, 2048}};
    for (const auto& [language, width, height] : pages) {
        const std::filesystem::path path = folder / (std::string(language) + ".rects");
        const std::string rects = Rects(language, width, height);
        if (std::getenv("WRITE_RECTS")) std::ofstream(path) << rects;
        EXPECT_EQ(rects, ReadFile(path).value_or("")) << path;
    }
}
