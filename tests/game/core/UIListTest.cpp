/*
 * Checks that a list which has been filled ignores a second request, and that its grid runs from
 * left to right and then downwards. The layout is supplied by the test itself.
 */
#include "game/core/UIList.h"

#include "tests/game/core/Played.h"

namespace {

// Writes each node's index into its text; indexes start at 1, so the seventh reads 7.
class Shirts : public ku::UIList {
    void OnInstantiateNode(int index, Object& node) override { node.GetBelow<Text>()->Set(std::to_string(index)); }

    NAMES(Shirts)
};

}  // namespace

TEST_F(Played, AListOfEqualThingsIsMadeOnce) {
    // Other paths still go to the fixture's files.
    Screens::Shared().kit = std::make_unique<Kit>([](const std::string& path) {
        return path.ends_with("/Shirts.xml")
                   ? std::optional<std::string>(R"(<Box><Grid name="content" cell="190 200" pad="34">
              <Box name="prefab" template="yes"><Text sample="0"/></Box>
            </Grid></Box>)")
                   : Read(path);
    });
    Screens::Open("Shirts");
    auto* list = Find<Shirts>();
    ASSERT_TRUE(list);
    list->MakeList(7);
    list->MakeList(3);
    Wait(0.1);

    const std::vector<Text*> texts = list->object().AllBelow<Text>(false);
    ASSERT_EQ(texts.size(), 7u);
    EXPECT_EQ(texts[6]->Get(), "7");
    EXPECT_GT(texts[1]->Middle().x, texts[0]->Middle().x);
    // The y axis points up, so a lower row has the smaller y.
    EXPECT_LT(texts[6]->Middle().y, texts[0]->Middle().y);
}
