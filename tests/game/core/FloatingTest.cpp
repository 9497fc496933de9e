/*
 * Checks the pools of ObjectManager, the texts and pictures that float for a while, and the gems
 * that fly to their counter. SetUp shows the Gallery scene and keeps its manager in pools. Shown
 * looks through the whole world for floating widgets, so a test can show something, wait and count
 * what is left. Clock::scale speeds up game time, while Wait goes on counting real seconds.
 */
#include "game/core/Gallery.h"
#include "game/core/ObjectManager.h"
#include "game/core/Rewards.h"
#include "game/core/UIGood.h"
#include "tests/game/core/Played.h"

namespace {

class FloatingTest : public Played {
protected:
    void SetUp() override {
        Played::SetUp();
        Show("Gallery");
        pools = Find<ObjectManager>();
        ASSERT_TRUE(pools) << complaints;
    }
    /// What floats now.
    static std::vector<AniDownToUp*> Shown() {
        std::vector<AniDownToUp*> all;
        for (Object* root : World::roots)
            for (auto* widget : root->AllBelow<AniDownToUp>(false)) all.push_back(widget);
        return all;
    }
    static std::string Words() {
        std::string all;
        for (AniDownToUp* widget : Shown())
            for (Text* text : widget->object().AllBelow<Text>(false)) all += text->Get();
        return all;
    }

    Ref<ObjectManager> pools;
};

}  // namespace

// ---------------------------------------------------------------- Pools

TEST_F(FloatingTest, WhatHasWaitedLongestIsTakenFirst) {
    Object *a = pools->GetObject("ImageGem"), *b = pools->GetObject("ImageGem");
    ASSERT_TRUE(a && b);
    EXPECT_FALSE(a->Active());
    // Takes out what was made beforehand. New ones are made on demand, so it is the bound of 20
    // that ends the loop.
    while (pools->GetObject("ImageGem") && World::roots.size() < 20) {  // it never runs dry
    }
    pools->PushObject("ImageGem", a);
    pools->PushObject("ImageGem", b);
    pools->PushObject("ImageGem", a);  // twice, as somebody does who has forgotten it
    // The second return of a must not count: if a came a third time, two users would share one
    // object.
    EXPECT_EQ(pools->GetObject("ImageGem"), a);
    EXPECT_EQ(pools->GetObject("ImageGem"), b);
    EXPECT_NE(pools->GetObject("ImageGem"), a);

    EXPECT_FALSE(pools->GetObject("no such pool"));
    // A Ref turns empty when its object is destroyed, which is what happens to an object given to
    // an unknown pool.
    Ref<Object> homeless = a;
    pools->PushObject("no such pool", a);
    Wait(0.1);
    EXPECT_FALSE(homeless);
}

TEST_F(FloatingTest, ATimedReturnCountsOnlyForItsOwnUser) {
    Clock::scale = 2;
    // The last 1 is the delay: at a scale of 2 it is over after half a second, so Wait(0.6) is
    // enough. The 2 before nullptr is the time until the object goes back by itself.
    Ref<Object> item = pools->ActivateObject("FX_Heal", {1, 2, 3}, 2, nullptr, 1);
    EXPECT_FALSE(item->Active()) << "taken now, shown later";
    Wait(0.6);
    EXPECT_EQ(item->WorldPosition(), glm::vec3(1, 2, 3));
    EXPECT_TRUE(item->Active());

    item->SetScale(3);
    pools->PushObject("FX_Heal", item.Get());
    // The pool hands out in turn, so the item comes round again after those before it. With 0 it
    // isn't fetched back. Wait(2) makes 4 seconds of game time, past the first user's return,
    // which must no longer have an effect.
    while (pools->ActivateObject("FX_Heal", {}, 0) != item.Get()) {
    }
    EXPECT_EQ(item->Scale(), glm::vec3(1)) << "as it was made";
    Wait(2);
    EXPECT_TRUE(item->Active()) << "the second user still has it";
}

TEST_F(FloatingTest, PoolsOutliveTheirSceneButNotWhatIsOut) {
    Ref<Object> out = pools->GetObject("ImageGem");
    Show("Gallery");
    EXPECT_FALSE(out);
    EXPECT_EQ(Find<ObjectManager>(), pools.Get());
    int managers = 0;
    for (Object* root : World::roots) managers += int(root->AllBelow<ObjectManager>().size());
    EXPECT_EQ(managers, 1) << "the one that the scene brought along has gone";
    EXPECT_TRUE(pools->GetObject("ImageGem"));
}

// ---------------------------------------------------------------- Floating texts

TEST_F(FloatingTest, EachStaysAsLongAsItShould) {
    Object* panel = &Find<Gallery>()->object();
    const glm::vec3 place(500, 900, 0);
    const struct {
        std::function<void()> show;
        std::string words;
        double real, game;  // how long it stays: seconds by either clock
    } cases[] = {
        {[&] { UIGood::ShowScore(3, place, {}, panel); }, "+3", 0.75, 0},
        {[&] { UIGood::ShowStaminaUse(2, place, {}, panel); }, "-2", 2, 0},
        {[&] { UIGood::ShowText("+1.2K", place, {}); }, "+1.2K", 1, 0},
        {[&] { UIGood::ShowPoint(0, place); }, "0", 0, 0.75},
        {UIGood::ShowFever, "PERFECT!", 0, 1},
        {UIGood::ShowComingSoon, "Coming soon!", 0, 0.75},
        {[&] { UIGood::ShowMsg("hello"); }, "hello", 1.5, 0},
        {[&] {
             UIGood::ShowImage("gem", {}, {}, {90, 90});
         },
         "", 0, 1.75},
        {[&] {
             UIGood::ShowImageBlink("gem", place, {90, 90});
         },
         "", 0, 1.25},
    };
    for (auto& one : cases)
        for (float pace : {1.f, 3.f}) {
            Clock::scale = pace;
            one.show();
            const double lasts = one.real + one.game / pace;
            Wait(lasts - 0.06);
            EXPECT_EQ(Shown().size(), 1u) << one.words;
            EXPECT_EQ(Words(), one.words);
            Wait(0.12);
            EXPECT_EQ(Shown().size(), 0u) << one.words << " at pace " << pace;
        }
}

TEST_F(FloatingTest, AWidgetsLastUseLeavesNothingBehind) {
    while (pools->GetObject("AniDownToUp")) {  // one is left, which all have to share
        if (World::roots.size() > 40) break;
    }
    // Stays for 1 second, so after 1.1 its widget is free for ShowComingSoon, and PERFECT! must
    // not show up beside the new words.
    UIGood::ShowFever();
    Wait(1.1);
    UIGood::ShowComingSoon();
    Wait(0.1);
    EXPECT_EQ(Words(), "Coming soon!");
    Wait(1);
    UIGood::ShowMsg("again");
    Wait(0.1);
    ASSERT_EQ(Shown().size(), 1u);
    for (auto* text : Shown()[0]->object().AllBelow<Text>(false)) EXPECT_EQ(text->Alpha(), 1) << "it faded before";
}

TEST_F(FloatingTest, HangsWhereItIsPutOnAnyScreen) {
    Screens::Shared().width = 720, Screens::Shared().height = 1600;
    Object* panel = &Find<Gallery>()->object();
    // The canvases were laid out for the old size and have to be told of the new one.
    for (Canvas* canvas : panel->AllBelow<Canvas>()) canvas->Changed();
    Wait(0.1);
    UIGood::ShowScore(3, {200, 1000, 0}, {0, 30, 0}, panel);
    // Lays out the new text without letting time pass. Place and offset add up to 200 across and
    // 1000 + 30 = 1030 upright.
    Canvas::PlaceAll();
    ASSERT_EQ(Shown().size(), 1u);
    const auto* text = Shown()[0]->object().GetBelow<Text>(false);
    EXPECT_NEAR(text->Middle().x, 200, 2);
    EXPECT_NEAR(text->Middle().y, 1030, 12);
}

// ---------------------------------------------------------------- Rewards

TEST_F(FloatingTest, UpToFiveGemsFlyToTheirCounter) {
    // Asking for 0 still brings one gem, and 9 are cut to 5.
    for (auto [asked, come] : {std::pair(0, 1), {2, 2}, {9, 5}}) {
        int arrivals = 0, first = 0;
        // The flag is true for a single arrival, counted in first. The lambda refers to locals of
        // this round, so the flights have to end within the 1.3 seconds.
        Rewards::Fly("gem", {300, 300}, *Find<Gallery>()->toGem, asked, [&](bool is) { arrivals++, first += is; });
        Wait(1.3);
        EXPECT_EQ(arrivals, come);
        EXPECT_EQ(first, 1);
    }
}
