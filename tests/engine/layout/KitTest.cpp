/*
 * Builds screens from XML held in memory and checks the node trees that Kit makes of them and the
 * places Arrange gives to the nodes. MakeKit serves a map of files, so a test sees its own screens
 * beside a common default kit. The Kit tests examine error texts, looks, names and samples in the
 * unfolded tree; the Arrange tests lay a tree or copied nodes out on a Page and compare the
 * numbers.
 */
#include <gtest/gtest.h>

#include "engine/layout/Kit.h"

namespace {

/// A small kit and screens that stand only here.
Kit MakeKit(std::map<std::string, std::string> files) {
    files.try_emplace("kit.xml", R"(<Kit>
<Colours text="#FFFFFF" ball="#FF8A1F"/>
<Style name="name" font="Noto Sans" size="34"/><Style name="title" font="Bebas Neue" size="96" line="0.86" drop="0.09"/>
<Look name="panel" radius="36" fill="#000000 #FF0000@50 ball #FFFFFF"/><Look name="slim" like="panel" radius="round"/>
<Template name="Button" text="" icon=""><Row look="panel" press="OnClick"><Image picture="{icon}" if="{icon}"/><Text text="{text}"/><Slot/></Row></Template>
<Template name="Card"><Box class="PlayerCard"><Text name="txtName"/><Slot/></Box></Template>
<Template name="Loop"><Box><Loop/></Box></Template>
</Kit>)");
    return Kit([files = std::move(files)](const std::string& path) -> std::optional<std::string> {
        // Only the last part of the path is looked up, so the folder Kit asks in doesn't matter.
        auto found = files.find(std::filesystem::path(path).filename());
        if (found == files.end()) return {};
        return found->second;
    });
}

}  // namespace

TEST(Kit, RefusesWhatMakesNoSenseWithFileAndLine) {
    struct {
        // The complaint names the place of the fault, which may be in the kit and not in the
        // screen. Attributes that are no parameters of a template go on to its outermost element,
        // which is why Button's label is refused by Row.
        const char *file, *complaint;
    } cases[] = {
        {"<Box>\n<Bux/></Box>", "X.xml:2: no element \"Bux\""},
        {"<Box>\n\n<Box gap='4'/></Box>", "X.xml:3: Box knows no \"gap\""},
        {"<Box><Button label='a'/></Box>", "X.xml:1: Row knows no \"label\""},
        {"<Box width='wide'/>", "X.xml:1: width=\"wide\" makes no sense"},
        {"<Box pad='1 2 3'/>", "X.xml:1: pad=\"1 2 3\" makes no sense"},
        {"<Box at='top left'/>", "X.xml:1: at=\"top left\" makes no sense"},
        {"<Box look='glass'/>", "X.xml:1: no look \"glass\""},
        {"<Box><Grid gap='8'/></Box>", "X.xml:1: a Grid needs columns or a cell"},
        {"<Box colour='red'/>", "X.xml:1: no colour \"red\""},
        {"<Box>\n<Text style='huge 12'/></Box>", "X.xml:2: no style \"huge\""},
        {"<Text text='Play'/>", "X.xml:1: \"Play\" must be a key of the texts"},
        {"<Box><Text text='{name}'/></Box>", "X.xml:1: no parameter {name}"},
        {"<Box><Loop/></Box>", "kit.xml:7: Loop contains itself"},
        {"<Box>\n<X/></Box>", "X.xml:2: X contains itself"},
        {"<Box>\n<Row></Box>", "X.xml:2: no XML: Start-end tags mismatch"},
    };
    for (auto& one : cases) {
        Kit kit = MakeKit({{"X.xml", one.file}});
        try {
            kit.Screen("X");
            // Without this a screen that is wrongly accepted would pass, as nothing is thrown.
            ADD_FAILURE() << one.file << " was taken";
        } catch (const FileError& error) {
            EXPECT_STREQ(error.what(), one.complaint);
        }
    }
    // A fault in the kit itself is thrown while the Kit is made, before a screen is asked for.
    EXPECT_THROW(MakeKit({{"kit.xml", "<Kit><Look name='a' like='b'/></Kit>"}}), FileError);
}

TEST(Kit, ReadsLooks) {
    Kit kit = MakeKit({});
    // slim takes its fill from panel through like, and only replaces the radius.
    const Look& slim = *kit.FindLook("slim");
    EXPECT_TRUE(slim.round);
    ASSERT_EQ(slim.fill.size(), 4u);
    EXPECT_EQ(slim.fill[2].colour, *kit.FindColour("ball"));
    // The neighbours stand at 0.5, from @50, and at 1, the end of the fill, so the stop without a
    // place gets (0.5 + 1) / 2.
    EXPECT_FLOAT_EQ(slim.fill[2].at, 0.75f);  // halfway between its neighbours
}

TEST(Kit, UnfoldsTemplatesAndKnowsWhoOwnsTheirNames) {
    Kit kit = MakeKit({{"X.xml", R"(<Column name="frame">
  <Button name="btnUse" text="Common_Lang.USE" press="Popup.OnUse(2) OnSound" width="200"><Image name="icon{n}" picture="gem" count="2"/></Button>
  <Card name="cards[]"><Text name="txtPrice" text="3/5"/></Card>
  <Y name="other" template="yes"/>
  <Preview><Box/></Preview>
</Column>)"},
                       {"Y.xml", R"(<Box name="whole" class="Other"><Text name="txtOwn"/></Box>)"}});
    const LayoutNode& root = *kit.Screen("X").root;
    EXPECT_EQ(root.binding->type, "X");
    EXPECT_EQ(root.binding->ownFields[0].name, "frame");
    // Button, Card and Y. The Preview adds no child when the screen is asked for without samples.
    ASSERT_EQ(root.children.size(), 3u);

    const LayoutNode& button = *root.children[0];
    // width is no parameter of Button, so it lands on the template's Row.
    EXPECT_EQ(button.length[X].value, 200);
    ASSERT_EQ(button.binding->press.size(), 2u);  // its own stand in for the template's
    EXPECT_EQ(button.binding->press[0].operation.owner, "Popup");
    EXPECT_EQ(button.binding->press[0].argument, "2");
    ASSERT_EQ(button.children.size(), 3u);  // no icon, the text, and what was put in
    EXPECT_EQ(button.children[0]->binding->textKey, "Common_Lang.USE");
    // count="2" makes two images and {n} is their number from 1 on: the children are the text,
    // icon1 and icon2.
    EXPECT_EQ(button.children[2]->binding->fields[0].name, "icon2");

    const LayoutNode& card = *root.children[1];
    // The brackets in cards[] make the field a list.
    EXPECT_TRUE(card.binding->fields[0].list);
    // Counts how many templates outwards a name belongs: txtName is written in Card itself, so 0.
    EXPECT_EQ(card.children[0]->binding->outside, 0);
    EXPECT_EQ(card.children[1]->binding->outside, 1);  // the price belongs to X, though it lies in the card
    EXPECT_EQ(card.children[1]->text.text, "3/5");
    EXPECT_EQ(card.children[1]->binding->Place(), "X.xml:3");

    const LayoutNode& other = *root.children[2];
    // The class on the outermost element replaces the file's name as type. The name given where Y
    // is used and the one inside Y.xml are kept apart, as fields and ownFields.
    EXPECT_EQ(other.binding->type, "Other");
    EXPECT_EQ(other.binding->fields[0].name, "other");
    EXPECT_EQ(other.binding->ownFields[0].name, "whole");
    EXPECT_TRUE(other.binding->isTemplate);
    // An element marked as template starts hidden, for it only serves to be copied.
    EXPECT_FALSE(other.shown);
}

TEST(Kit, FillsPreviewsWithSamples) {
    Kit kit = MakeKit({{"samples.xml", R"(<Samples><Names language="AR" are="Vale=فيل"/>
<Set name="team"><P txtName="Vale" txtPoints="Main_Lang.POINTS|7" hurt="yes"/><P txtName="Reyes" hurt="no"/></Set></Samples>)"},
                       {"X.xml", R"(<Column>
  <Box template="yes" sample="team"><Text name="txtName"/><Text name="txtPoints"/><Box name="hurt"/></Box>
  <Preview states="-hurt"><Box/></Preview>
</Column>)"}});
    std::string points = "{0} points of {1}";
    LayoutTree tree = kit.Screen("X", {"AR", [&](std::string_view) { return &points; }, ""});
    ASSERT_EQ(tree.root->children.size(), 2u);  // the preview stands before the screen
    // The one template box is repeated for each P of the set, and the attributes of a P fill the
    // elements of the same name.
    ASSERT_EQ(tree.screen->children.size(), 2u);
    const LayoutNode &first = *tree.screen->children[0], &second = *tree.screen->children[1];
    EXPECT_EQ(first.children[0]->text.text, "فيل");
    // What follows the | fills {0}; {1} has no value and stays as written. The finder above gives
    // the same text for whatever key it gets.
    EXPECT_EQ(first.children[1]->text.text, "7 points of {1}");
    EXPECT_TRUE(first.children[2]->shown);
    EXPECT_EQ(second.children[0]->text.text, "Reyes");
    EXPECT_FALSE(second.children[2]->shown);
    ASSERT_EQ(tree.states.size(), 1u);
    // Passing back the state "-hurt", which the tree itself offered, hides the element although
    // Vale's sample says yes.
    LayoutTree other = kit.Screen("X", {"EN", [&](std::string_view) { return &points; }, tree.states[0]});
    EXPECT_FALSE(other.screen->children[0]->children[2]->shown);
}

/// Otherwise a popup's cross and button would be out of reach.
TEST(Arrange, ALongListLeavesItsPopupOnTheScreen) {
    Kit kit = MakeKit({{"X.xml", R"(<Box><Column at="center middle" width="900">
  <Box height="100"/><Scroll><Box height="5000"/></Scroll><Box height="100"/></Column></Box>)"}});
    Typesetter type;
    LayoutTree tree = kit.Screen("X", {"EN", [](std::string_view) { return nullptr; }, ""});
    const LayoutNode& popup = *tree.screen->children[0];
    Page page;
    Arrange(*tree.root, page, type);
    EXPECT_EQ(popup.y, 0);
    // The content would need 100 + 5000 + 100. The popup stops at the page's 1920 and the Scroll
    // alone gives way, keeping 1920 - 200 = 1720.
    EXPECT_EQ(popup.height, 1920);
    EXPECT_EQ(popup.children[1]->height, 1720);
}

TEST(Arrange, FollowsWhatCodeChanges) {
    Kit kit = MakeKit({{"X.xml", R"(<Row gap="10"><Box width="100"/><Box width="*"/><Box width="300"/></Row>)"}});
    Typesetter type;
    // Code keeps copies of the nodes and links them as it likes.
    std::vector<LayoutNode> nodes;
    for (auto& element : kit.Screen("X").elements) nodes.push_back(element.node);
    // Taken only after the loop, because push_back may move the nodes and leave earlier references
    // dangling.
    LayoutNode &row = nodes[0], &first = nodes[1], &middle = nodes[2], &last = nodes[3];
    row.children = {&last, &middle, &first};
    Page page;
    Arrange(row, page, type);
    // The order is now last, middle, first: 300 + 10 lie before middle, and 300 + 100 and two gaps
    // of 10 come off its width.
    EXPECT_EQ(middle.x, 310);
    EXPECT_EQ(middle.width, 1080 - 420);

    last.shown = false;
    Arrange(row, page, type);
    // A hidden node gives up its gap along with its width, so only 100 + 10 come off.
    EXPECT_EQ(middle.x, 0);
    EXPECT_EQ(middle.width, 1080 - 110);

    middle.placing = LayoutNode::Free;
    middle.x = 7;
    middle.length[X] = {Length::Units, 50};
    page.rightToLeft = true;
    Arrange(row, page, type);
    // A Free node keeps the x that code gave it and isn't mirrored, while first, now alone in the
    // row, moves to the right edge: 1080 - 100 = 980.
    EXPECT_EQ(middle.x, 7);
    EXPECT_EQ(middle.width, 50);
    EXPECT_EQ(first.x, 980);
}
