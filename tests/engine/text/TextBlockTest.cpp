/*
 * Checks how text is shaped, fitted into a box and turned into glyph quads, in several scripts and
 * languages. A Typesetter holds the language, the named colours and the sheet of drawn glyphs; a
 * TextBlock is shaped with it, then fitted to a width and height, and List finally appends one
 * quad for each visible glyph. Widths are mostly compared with other measured widths, so that few
 * tests depend on a font's exact figures. Where the order or identity of glyphs matters, colours
 * or places on the sheet tell them apart.
 */
#include <gtest/gtest.h>

#include "engine/text/Letters.h"
#include "engine/text/TextBlock.h"

namespace {

constexpr Type Title{Font::BebasNeue, 100, 0.86f, 0.09f}, Words{Font::NotoSans, 30, 1.35f, 0};

// Shapes the block but doesn't fit it: Width can be asked right away, while line counts, scale and
// quads need a Fit first.
TextBlock Make(Typesetter& typesetter, const std::string& text, Type type = Words, int most = 1) {
    TextBlock block;
    block.text = text;
    block.type = type;
    block.most = most;
    block.Shape(typesetter);
    return block;
}

TextBlock::Side Left = TextBlock::Side::Left;

/// The left edge of the glyph with that colour.
float PlaceOf(const std::vector<GlyphQuad>& quads, Colour colour) {
    for (const GlyphQuad& quad : quads)
        if (quad.colour == colour) return quad.x;
    // Any comparison with NAN is false, so a missing glyph fails the test that looks for it.
    return NAN;
}

}  // namespace

TEST(TextBlock, ShrinksThenBreaksThenCutsOff) {
    Typesetter typesetter;
    const char* sentence = "The next game decides the whole season";
    float whole = Make(typesetter, sentence).Width();
    // Words are 30 units high, so a scale of 0.8 is the floor of 24. At 0.93 of the width the
    // scale settles at 0.92, just below the exact fit. The fourth row gets two lines although its
    // most is 1, because a height of 90 has room for them; with a most of 3, a height of 200 still
    // gives no more than three.
    struct {
        const char* what;
        float width, height;
        int most;
        float scale;
        size_t lines;
        bool cut;
    } cases[] = {
        {"room enough", whole, 41, 1, 1, 1, false},
        {"a little smaller", whole * 0.93f, 41, 1, 0.92f, 1, false},
        {"never below 24 units", whole * 0.75f, 41, 1, 0.8f, 1, true},
        {"a second line at full size", whole * 0.6f, 90, 1, 1, 2, false},
        {"as many lines as allowed", whole * 0.4f, 200, 3, 1, 3, false},
        {"the last line cut off", whole * 0.2f, 70, 2, 0.8f, 2, true},
    };
    for (auto& one : cases) {
        TextBlock block = Make(typesetter, sentence, Words, one.most);
        // Make has shaped it already; doing so again must not change the result.
        block.Shape(typesetter);
        block.Fit(one.width, one.height);
        EXPECT_FLOAT_EQ(block.Scale(), one.scale) << one.what;
        EXPECT_EQ(block.LineCount(), one.lines) << one.what;
        EXPECT_EQ(block.IsCut(), one.cut) << one.what;
        EXPECT_LE(block.FittedWidth(), one.width + 0.5f) << one.what;
    }
}

TEST(TextBlock, AWordThatNoLineCanHoldBecomesSmall) {
    Typesetter typesetter;
    TextBlock name = Make(typesetter, "Nathaniel Asante-Clarke", Title, 2);
    name.Fit(250, 200);
    EXPECT_FALSE(name.IsCut());
    EXPECT_TRUE(name.IsCramped());
    // The same block can be fitted again to another box without being shaped anew. Here even the
    // smallest scale, 0.72, is too wide for the longest word, so it is cut.
    name.Fit(100, 200);
    EXPECT_TRUE(name.IsCut());
    EXPECT_FLOAT_EQ(name.Scale(), 0.72f);
}

TEST(TextBlock, BreaksJapaneseBetweenSignsButNotBeforeAFullStop) {
    Typesetter typesetter("JP");
    TextBlock block = Make(typesetter, "試合に勝つ。", Words, 9);
    // Two signs of 30 units each that must stay together, at a scale of 0.72, come to 43.2.
    EXPECT_NEAR(block.LeastWidth(), 0.72f * 30 * 2, 2);  // the full stop takes the last sign along
}

TEST(TextBlock, KeepsKatakanaWordsTogetherWhereTheyFit) {
    const struct {
        // The first text has eight signs: cut in the middle it would give 4 and 4, but the break
        // after the dot gives 3 and 5. The second has five and no such place, so a line of three
        // has to split the word.
        const char* text;
        float signs, longest;                 // that a line can hold, and that the longest one then has
    } cases[] = {{"チウ・ハンジョー", 6, 5},  // between his names, though the middle lies elsewhere
                 {"ハンジョー", 3, 3}};
    Typesetter typesetter("JP");
    for (const auto& one : cases) {
        TextBlock block = Make(typesetter, one.text, Words, 2);
        block.Fit(30 * one.signs, 200);
        EXPECT_EQ(block.LineCount(), 2u) << one.text;
        EXPECT_NEAR(block.FittedWidth(), 30 * one.longest, 2) << one.text;
    }
}

TEST(TextBlock, LeavesNoWordAloneOnTheLastLine) {
    Typesetter typesetter;
    const float word = Make(typesetter, "shot").Width();
    TextBlock block = Make(typesetter, "shot shot shot shot", Words, 3);
    // Three words would fit on the first line and leave one over. Two and two is asked for
    // instead, so the longer line stays below 2.4 words.
    block.Fit(word * 3.9f, 200);
    EXPECT_EQ(block.LineCount(), 2u);
    EXPECT_LT(block.FittedWidth(), word * 2.4f);
}

TEST(TextBlock, MarksColourAndSizeWithoutTakingRoom) {
    Typesetter typesetter;
    typesetter.colours["gain"] = {0, 1, 0, 1};
    // The tags add no width, while the lone < isn't the start of a tag and stays as text.
    EXPECT_FLOAT_EQ(Make(typesetter, "<color=#FF0000>Win</color> 3 < 4").Width(),
                    Make(typesetter, "Win 3 < 4").Width());
    // An absolute size: 60 is twice the 30 of Words, hence twice the width.
    EXPECT_NEAR(Make(typesetter, "<size=60>12</size>").Width(), 2 * Make(typesetter, "12").Width(), 0.01f);

    // Tags nest and may be written in capitals: the end of the inner colour brings back the red
    // around it, not the white of the whole block.
    TextBlock block = Make(typesetter, "a<color=#FF0000>b<COLOR=gain>c</color>b</color>a");
    block.Fit(500, 50);
    std::vector<GlyphQuad> quads;
    block.List(typesetter, 500, 50, Left, 1, {1, 1, 1, 1}, quads);
    ASSERT_EQ(quads.size(), 5u);
    Colour white, red{1, 0, 0, 1}, green{0, 1, 0, 1};
    Colour expected[] = {white, red, green, red, white};
    for (int i = 0; i < 5; ++i) EXPECT_EQ(quads[size_t(i)].colour, expected[i]) << i;
}

TEST(TextBlock, ReadsArabicFromTheRightAndItsFiguresFromTheLeft) {
    Typesetter typesetter("AR");
    // Each letter or figure to be found has a colour of its own. From left to right the quads must
    // show the last word, 1, 2 and then the first word: the line runs from the right, the number
    // inside it from the left.
    TextBlock block =
        Make(typesetter,
             "<color=#FF0000>ف</color>وز <color=#00FF00>1</color><color=#0000FF>2</color> <color=#FFFF00>م</color>رة");
    block.Fit(500, 50);
    std::vector<GlyphQuad> quads;
    block.List(typesetter, 500, 50, Left, 1, {1, 1, 1, 1}, quads);
    float first = PlaceOf(quads, {1, 0, 0, 1}), one = PlaceOf(quads, {0, 1, 0, 1}), two = PlaceOf(quads, {0, 0, 1, 1}),
          last = PlaceOf(quads, {1, 1, 0, 1});
    EXPECT_LT(last, one);
    EXPECT_LT(one, two);
    EXPECT_LT(two, first);
}

TEST(TextBlock, KeepsCountingFiguresInTheirPlaces) {
    Typesetter typesetter;
    for (Type type : {Title, Words})
        for (const char* figures : {"1,111", "7,407", "9,999"})
            EXPECT_FLOAT_EQ(Make(typesetter, figures, type).Width(), Make(typesetter, "0,000", type).Width())
                << figures;
}

TEST(TextBlock, GivesTurkishCapitalsTheirDotsButNotForeignNames) {
    Typesetter typesetter("TR");
    // A glyph that is drawn twice at the same size comes from the same place on the sheet, so
    // equal lists of places mean the same letters. This holds only while both texts share one
    // typesetter.
    const auto glyphs = [&](const char* text) {
        TextBlock block = Make(typesetter, text, Title);
        block.Fit(900, 200);
        std::vector<GlyphQuad> quads;
        block.List(typesetter, 900, 200, Left, 1, {}, quads);
        std::vector<std::pair<int, int>> places;
        for (const GlyphQuad& quad : quads) places.emplace_back(quad.left, quad.top);
        return places;
    };
    // The invisible U+2060 marks the word after it as foreign: its i becomes a plain I, while the
    // ending after the apostrophe gets the Turkish İ again. The mark itself leaves no quad.
    EXPECT_EQ(glyphs("iyi \u2060Lindt’in"), glyphs("İYİ LINDT’İN"));
    EXPECT_NE(glyphs("Lindt"), glyphs("LINDT"));
}

TEST(TextBlock, SetsWhatBebasNeueLacksInNotoSans) {
    Typesetter typesetter;
    EXPECT_FLOAT_EQ(Make(typesetter, "Sieg", Title).FullSize(), 100);
    // Type asks for 100, but signs taken from the other font are set at 82.
    EXPECT_FLOAT_EQ(Make(typesetter, "勝利", Title).FullSize(), 82);
}

TEST(Typesetter, KeepsItsWeightInEveryScript) {
    Typesetter typesetter;
    // Both lists follow the order of the letters below. The last letter, found in no font, falls
    // back on the first font of the same weight.
    const Font bold[] = {Font::NotoSans, Font::Arabic, Font::Signs, Font::NotoSans};
    const Font regular[] = {Font::Regular, Font::RegularArabic, Font::RegularSigns, Font::Regular};
    for (int i = 0; i < 4; ++i) {
        const char32_t letter = U"aف勝\U0010FFFF"[i];  // nobody has the last one
        EXPECT_EQ(typesetter.FontFor(letter), bold[i]) << i;
        EXPECT_EQ(typesetter.FontFor(letter, Font::Regular), regular[i]) << i;
    }
}

TEST(Typesetter, BeginsAFullSheetAnew) {
    Typesetter typesetter;
    TextBlock block = Make(typesetter, "MWQ", Title);
    block.Fit(900, 200);
    std::vector<GlyphQuad> quads;
    // Each new pixel scale needs its glyphs drawn afresh, which fills the sheet until it is
    // cleared. The limit of 20 stops the loop if that never happens.
    for (float pixels = 1; typesetter.sheet.cleared == 0; pixels += 0.1f) {
        ASSERT_LT(pixels, 20) << "the sheet never fills";
        quads.clear();
        block.List(typesetter, 900, 200, Left, pixels, {}, quads);
    }
    quads.clear();
    // Draws at the first scale again, whose glyphs may have been lost with the clearing, and so
    // must not point at old places.
    block.List(typesetter, 900, 200, Left, 1, {}, quads);
    ASSERT_EQ(quads.size(), 3u);
    for (const GlyphQuad& quad : quads) {  // each has its own ink, and nothing of its neighbours round it
        auto at = [&](int x, int y) { return typesetter.sheet.pixels[size_t(y * typesetter.sheet.width + x)]; };
        int ink = 0, round = 0;
        for (int y = quad.top; y < quad.top + quad.height; ++y) {
            for (int x = quad.left; x < quad.left + quad.width; ++x) ink = std::max<int>(ink, at(x, y));
            // Looks one pixel to the left and right of the glyph, so the sheet has to leave a
            // margin even at its own edge.
            round += at(quad.left - 1, y) + at(quad.left + quad.width, y);
        }
        EXPECT_EQ(ink, 255);
        EXPECT_EQ(round, 0);
    }
}

TEST(Letters, HaveTheSameCapitalsEverywhere) {
    EXPECT_EQ(UpperCase("Größe, être, łódź, žena, giriş, Победа ё, ÷ 5"),
              "GRÖSSE, ÊTRE, ŁÓDŹ, ŽENA, GIRIŞ, ПОБЕДА Ё, ÷ 5");
}

TEST(Letters, SurviveBrokenBytes) {
    EXPECT_EQ(ReadLetters("a\xC3"), U"a\uFFFD");
    // The two bytes that begin a sequence of three become a single U+FFFD, and the z that breaks
    // it off is kept.
    EXPECT_EQ(ReadLetters("\xE2\x82z\xFF"), U"\uFFFDz\uFFFD");
    EXPECT_EQ(WriteLetters(ReadLetters("aß…試\xF0\x9F\x8F\x80")), "aß…試\xF0\x9F\x8F\x80");
    // Eleven characters count as 14, so this isn't a plain count of letters.
    EXPECT_EQ(CountToRead("Los, ’ру試か단"), 14);
}
