/*
 * Reads JSON through Json handles and writes it through JsonBuilder, comparing both with fixed
 * expectations. The reading tests parse a literal, reach a value by name, index or loop, and check
 * its conversions; a value that isn't there must read as zero, false or empty text instead of
 * failing. The builder test also sends its output back through the parser. The tests share no
 * state, so their order is free.
 */
#include "engine/json/Json.h"

#include <gtest/gtest.h>

#include "engine/json/JsonBuilder.h"

TEST(Json, ConvertsEveryKindOfValue) {
    struct Case {
        const char* written;
        // Whole numbers that don't fit or aren't written as such give 0: 5.0 and 1e3 are read by
        // Double alone, and 3000000000 is too big here but fits in the 64 bits of Long.
        int whole;
        int64_t big;
        double real;
        // Follows the text, not the number: 0 and null are true, while "False", empty text, lists
        // and objects are false.
        bool truth;
        const char* text;
    };
    const Case cases[] = {
        {"null", 0, 0, 0, true, "null"},
        {"true", 0, 0, 0, true, "true"},
        {R"("False")", 0, 0, 0, false, "False"},
        {"0", 0, 0, 0, true, "0"},
        {"1", 1, 1, 1, true, "1"},
        {"2.5", 0, 0, 2.5, true, "2.5"},
        {"5.0", 0, 0, 5, true, "5.0"},
        {"1e3", 0, 0, 1000, true, "1e3"},
        {R"("12")", 12, 12, 12, true, "12"},
        {R"(" +7 ")", 7, 7, 7, true, " +7 "},
        {R"("+-7")", 0, 0, 0, true, "+-7"},
        {"-3", -3, -3, -3, true, "-3"},
        {"3000000000", 0, 3000000000, 3e9, true, "3000000000"},
        {"99999999999999999999", 0, 0, 1e20, true, "99999999999999999999"},
        {R"("nan")", 0, 0, 0, true, "nan"},
        {R"("a\"b\u00e9")", 0, 0, 0, true, "abé"},
        {R"("")", 0, 0, 0, false, ""},
        {"[1]", 0, 0, 0, false, ""},
        {R"({"x":1})", 0, 0, 0, false, ""},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.written);
        // Parse takes only objects and lists as documents, so a bare value has to be wrapped to be
        // read at all.
        const Json root = Json::Parse(std::string("{\"before\":1,\"value\":") + c.written + ",\"after\":2}");
        ASSERT_TRUE(root);
        EXPECT_TRUE(root.Has("value"));
        const Json value = root["value"];
        EXPECT_EQ(value.Int(), c.whole);
        EXPECT_EQ(value.Long(), c.big);
        EXPECT_EQ(value.Double(), c.real);
        EXPECT_EQ(value.Float(), static_cast<float>(c.real));
        EXPECT_EQ(value.Bool(), c.truth);
        EXPECT_EQ(value.Text(), c.text);
    }
}

TEST(Json, WhatIsMissingReadsAsNothing) {
    const Json root = Json::Parse(R"({"list":[1,2],"one":1,"none":null})");
    // A lookup on nothing gives nothing again, so chains such as ["one"]["deeper"][0] need no
    // check between their steps.
    for (const Json& missing : {root["nope"], root["list"][2], root["list"][-1], root["one"]["deeper"][0],
                                root["none"][0], root[0], root["list"]["name"], Json()}) {
        EXPECT_FALSE(missing);
        EXPECT_EQ(missing.Int(), 0);
        EXPECT_FALSE(missing.Bool());
        EXPECT_EQ(missing.Text(), "");
        EXPECT_EQ(missing.Size(), 0u);
        for (const Json& child : missing) ADD_FAILURE() << child.Text();
    }
    EXPECT_EQ(root["one"].Size(), 0u);
}

TEST(Json, ChildrenComeInOrderAndTheLastOfANameCounts) {
    const Json root = Json::Parse(R"( {"b":1,"a":{"x":[5,6]},"c":"3","c":4} )");
    std::string names;
    for (const Json& member : root) names += member.Name();
    // The loop shows both members called c, while the lookup by name takes the later one.
    EXPECT_EQ(names, "bacc");
    EXPECT_EQ(root["c"].Int(), 4);
    EXPECT_EQ(root["a"]["x"][1].Int(), 6);
}

TEST(Json, OutlivesTheHandleOfItsDocument) {
    Json row;
    {
        const Json root = Json::Parse(R"([[1,"a text that is too long to be stored inside a small string"],[2]])");
        for (const Json& each : root) {
            if (each[0].Int() == 1) row = each;
        }
    }
    // The handle alone must keep the text alive here, as root ended with the block above.
    EXPECT_EQ(row[1].Text().substr(0, 6), "a text");
}

TEST(Json, OnlyWholeObjectsAndListsAreDocuments) {
    // Besides being unclosed, this would exhaust the stack of a parser that goes one call deeper
    // for each bracket without a limit.
    const std::string deep(100000, '[');
    for (const std::string& text : {std::string(), std::string(" "), std::string("1"), std::string("\"text\""),
                                    std::string("null"), std::string("{"), std::string("{} x"), std::string("[1,]"),
                                    std::string("{'a':1}"), std::string("<html>"), deep}) {
        EXPECT_FALSE(Json::Parse(text)) << text.substr(0, 20);
    }
    EXPECT_TRUE(Json::Parse("[]"));
    EXPECT_TRUE(Json::Parse(" {} "));
}

TEST(Json, ReadsRowsMembersAndLists) {
    enum class Mood { Calm, Angry };
    // The nines differ from what is expected, so a target that ReadRow leaves alone shows up; rest
    // has no cell and must become 0.
    int id = 9, rest = 9;
    std::string name;
    Mood mood = Mood::Calm;
    float share = 9;
    Json::Parse(R"([7,"skipped","Ann",1,0.5])").ReadRow(id, std::ignore, name, mood, share, rest);
    EXPECT_EQ(id, 7);
    EXPECT_EQ(name, "Ann");
    EXPECT_EQ(mood, Mood::Angry);
    EXPECT_EQ(share, 0.5f);
    EXPECT_EQ(rest, 0);

    const Json root = Json::Parse(R"({"max":20,"main":"3, x,,5","list":[1,"2"],"empty":""})");
    EXPECT_TRUE(root.ReadMember("max", id));
    EXPECT_FALSE(root.ReadMember("min", id));
    EXPECT_EQ(id, 20);
    // Pieces that are no number keep their place as 0: "3, x,,5" gives four entries, though empty
    // text gives none.
    EXPECT_EQ(root["main"].Ints(), (std::vector{3, 0, 0, 5}));
    EXPECT_EQ(root["list"].Ints(), (std::vector{1, 2}));
    EXPECT_TRUE(root["empty"].Ints().empty());
}

TEST(JsonBuilder, WritesBothForms) {
    JsonBuilder legend;
    legend["ID"] = 102;
    legend["STAT"]["SKILL"] = int64_t(3000000000);
    legend["STAT"]["REB"] = 12.5f;
    legend["RECORD"] = {1, 2};
    legend["NAME"] = "Ann \"A\"\n\x01 é";
    legend["DONE"] = true;
    // Assigning again replaces the value but keeps the member's first place in the order.
    legend["ID"] = 103;
    EXPECT_EQ(legend.Text(), R"({"ID":103,"STAT":{"SKILL":3000000000,"REB":12.5},"RECORD":[1,2],)"
                             R"("NAME":"Ann \"A\"\n\u0001 é","DONE":true})");
    EXPECT_EQ(legend.QuotedText(),
              R"({"ID":"103", "STAT":{"SKILL":"3000000000", "REB":"12.5"}, "RECORD":[ "1", "2" ], )"
              R"("NAME":"Ann \"A\"\n\u0001 é", "DONE":"true"})");
    EXPECT_EQ(JsonBuilder(Json::Parse(legend.Text())).Text(), legend.Text());
    EXPECT_EQ(JsonBuilder().Text(), "{}");
    EXPECT_EQ(JsonBuilder(std::vector<std::string>()).Text(), "[]");
}
