/*
 * Plays the minigame stages through the lobby's own buttons and cards, then checks what the screen
 * shows and what the server has kept. Found wins earlier stages by request, EnterMap waits for the
 * offered stage and Begin starts it; FindPairs and ClimbWell win, MissPairs and ClimbBadly lose.
 * ExpectMap then checks that the lobby is whole again, and ExpectAgreement that the records match
 * a fresh answer. The helpers read pages and records straight from Hub() and
 * Data::MinigameRenewal, so a stage has to be open before its cards or blocks are asked for.
 */
#include "engine/core/Loop.h"
#include "engine/services/Preferences.h"
#include "game/api/Minigame.h"
#include "game/core/kuJsonTable.h"
#include "game/match_screens/PlayPage.h"
#include "game/minigames/PageMinigame1.h"
#include "game/minigames/PageMinigame2.h"
#include "game/minigames/PageMiniGameMain.h"
#include "game/minigames/PopupMiniGameSelect.h"
#include "game/minigames/StageRun.h"
#include "game/records/Minigame.h"
#include "tests/play/PlayTest.h"

namespace {

namespace Data = VX::Data;
namespace Server = VX::Http::MinigameRenewal;

/// Stages on pages of the lobby. The fourth one is a card flip, the fifth a number hop.
class MinigameTest : public PlayTest {
protected:
    // Stages count from 1, as on the screen. Lists count from 0, which is why the tests tap
    // "buttonList" at cardFlip - 1 and Star subtracts one.
    static constexpr int cardFlip = 4, numberHop = 5;

    /// A club that has one star on each stage before this one.
    void Found(int stage) {
        // The loop stops short of the wanted stage, so that one stays without a star and is the
        // next to be offered. Found(4) begins and ends stages 1, 2 and 3 with one star each;
        // Found(1) would win nothing.
        Person::FoundClub(folder, [stage] {
            for (int before = 1; before < stage; before++) {
                Person::Ask(Server::BeginGame, before, true);
                Person::Ask(Server::EndGame, 1);
            }
        });
    }
    /// The map, on which the next stage has offered itself.
    static void EnterMap(Person& person) {
        // Ends with the selection popup lying over the map. A test that wants to use the map
        // itself has to tap "btnX" first.
        EnterLobby(person);
        Tab().MovePage(PlayPageFlow::MiniGamePage);
        person.Find("popupMiniGameSelect");
    }
    static std::string Offered(Person& person) {
        person.Find("popupMiniGameSelect");
        return person.Read("levelText");
    }
    // Doesn't check that a stage has begun, because some tests have the request refused or delayed
    // and look at the outcome themselves.
    static void Begin(Person& person) {
        person.Tap("Main_Lang.BTN_START");
        person.Wait(0.6f);
    }
    // Takes the object itself, since cards and blocks are chosen by their id or sum and not by a
    // name. Finger down and pause together take 0.18 seconds, which matters where a test wants to
    // be faster than the cards.
    static void Touch(Person& person, const Component& thing) {
        Touches::Down(0, thing.Get<Element>()->Middle());
        person.Wait(0.08f);
        Touches::Up(0);
        person.Wait(0.1f);
    }

    // ---- Cards
    static std::vector<Minigame2Card*> Cards() { return Hub().Get<PageMinigame2>().object().AllBelow<Minigame2Card>(); }
    /// Has seen all cards before. He leaves so many pairs to somebody else.
    static void FindPairs(Person& person, int left = 0) {
        // Pairs are counted over the whole list at each call, whatever was found before. With 12
        // cards and left = 5, pairs starts at 6 and the search ends after one match; a later call
        // with left = 0 goes through the found ones again and on to the rest.
        const auto cards = Cards();
        for (size_t one = 0, pairs = cards.size() / 2; one < cards.size() && int(pairs) > left; one++)
            for (size_t other = one + 1; other < cards.size(); other++) {
                // There is no break after a match, and left is tested only in the outer loop. The
                // count is therefore right as long as an id lies on exactly two cards.
                if (cards[one]->id != cards[other]->id) continue;
                Touch(person, *cards[one]);
                Touch(person, *cards[other]);
                person.Wait(0.3f);
                pairs--;
            }
    }
    static void MissPairs(Person& person, int most = 10) {
        const auto cards = Cards();
        // Any card with another id than the first will do. There has to be one, as the result is
        // dereferenced without a test.
        const auto other = std::ranges::find_if(cards, [&](auto* card) { return card->id != cards[0]->id; });
        // The same two cards serve for all tries, since they turn back after a miss. Ten tries use
        // up the ten hearts of a stage; the loop also ends early when the page has gone or the
        // result is shown.
        for (int tries = 0; tries < most && person.Sees("pageMinigame2") && !person.Sees("popupMiniGameEnd"); tries++) {
            Touch(person, *cards[0]);
            Touch(person, **other);
            // The cards need this long to close again. A touch before that would come while two
            // still lie open.
            person.Wait(1.3f);
        }
    }

    // ---- Numbers
    struct Climb {
        // Stays 0 for a way that runs out of balls or never reaches the last step, so such a way
        // can't win a comparison with one that arrives.
        int64_t count = 0;
        std::vector<Minigame1Block*> way;
    };
    /// The way on which most is left in the end.
    static Climb Best(Minigame1Block& block, int64_t count, const Minigame1Block* from = nullptr) {
        // The block's own sum is applied before anything else, so count is what the player holds
        // after landing here. From there all next blocks are tried in depth, and the richest end
        // is handed back.
        count = block.calc.Land(count);
        if (count <= 0) return {};
        // What is left counts only at step 0, where the climb ends. Anywhere else the way starts
        // with 0 and has to earn its count from a next block.
        Climb best{block.step == 0 ? count : 0, {}};
        for (const auto& next : block.nextBlocks) {
            if (next == from) continue;  // it is gone
            Climb on = Best(*next, count, &block);
            // If two next blocks lead to 3 and 7 balls, the second replaces the first. With equal
            // ends the earlier one stays.
            if (on.count > best.count) best = std::move(on);
        }
        // The way is built from its end backwards, so this block goes in front of those after it.
        // The caller gets them in the order in which they are to be touched.
        best.way.insert(best.way.begin(), &block);
        return best;
    }
    static auto& FirstLine() {
        // The climb starts from the last line found on the page. The result refers to the living
        // line, so it is fetched anew for each run and not kept across a retry.
        return Hub().Get<PageMinigame1>().object().AllBelow<Minigame1BlockLine>().back()->blocks;
    }
    static void ClimbWell(Person& person) {
        // The whole way is planned before the first touch, hidden blocks included, as their sums
        // can be read from the objects. If no way leaves a ball, the list stays empty and nothing
        // is touched.
        Climb best;
        for (const auto& block : FirstLine())
            if (Climb climb = Best(*block, Data::MinigameRenewal.stageInfoNumberGo.start_ball);
                climb.count > best.count)
                best = std::move(climb);
        for (Minigame1Block* block : best.way) {
            // Has to be remembered before the touch, because landing uncovers the block. It
            // decides both which label is expected and how long to wait: 1.7 seconds with the
            // uncovering, 0.9 without.
            const bool hidden = block->bHidden;
            EXPECT_EQ(block->object().GetBelow<Text>()->Get(), hidden ? "?" : block->calc.Label());
            Touch(person, *block);
            person.Wait(hidden ? 1.7f : 0.9f);
            EXPECT_FALSE(block->bHidden);
        }
    }
    /// Always to where least is left.
    static void ClimbBadly(Person& person) {
        // Compares the blocks by what would be left after landing on them. From 10 balls, a block
        // that leaves 4 is taken before one that leaves 12. The blocks mustn't be empty, as the
        // smallest is dereferenced at once.
        const auto worst = [](const auto& blocks, int64_t count) {
            return *std::ranges::min_element(blocks, {}, [&](const auto& block) { return block->calc.Land(count); });
        };
        // One run out of balls doesn't end the stage. The outer loop therefore starts again from
        // the first line with the full number of balls until the result is shown.
        while (!person.Sees("popupMiniGameEnd")) {
            int64_t count = Data::MinigameRenewal.stageInfoNumberGo.start_ball;
            for (auto block = worst(FirstLine(), count); count > 0; block = worst(block->nextBlocks, count)) {
                Touch(person, *block);
                person.Wait(0.9f);
                // The count is worked out here in step with the game and not read from the screen.
                // It is both the condition to go on and the basis for choosing the next block.
                count = block->calc.Land(count);
            }
            person.Wait(1.4f);
        }
    }

    // ---- What is left of it
    static std::string Told() {
        // Stars are written without gaps, one digit per stage: three stages won with one star and
        // the rest open give "1110000...". Being plain text, a mismatch shows the whole state of
        // both sides at once.
        std::ostringstream all;
        for (const auto& stage : Data::MinigameRenewal.stageList) all << stage->star;
        all << ", passes " << Data::MinigameRenewal.ad_pass << ", rewards " << Data::MinigameRenewal.reward_step;
        return all.str();
    }
    static void ExpectAgreement() {
        // Taken before the request, because GetInfo fills the same records. Afterwards there would
        // be nothing left to compare with.
        const std::string here = Told();
        Person::Ask(Server::GetInfo);
        EXPECT_EQ(Told(), here);
    }
    static int Star(int stage) { return Data::MinigameRenewal.stageList[size_t(stage) - 1]->star; }
    /// Nothing of a game is left in the lobby.
    static void ExpectMap(Person& person) {
        // The map is looked for first, since the checks below read their values at once and would
        // otherwise catch the way back halfway. The selection popup is allowed to be open, as the
        // next stage may already offer itself.
        person.Find("pageMiniGameMain");
        EXPECT_TRUE(Hub().bgGroup->Active() && Hub().panelTopMenu->object().Active());
        EXPECT_EQ(PageBase::Front(), nullptr);
        EXPECT_EQ(StageRun::Standing(), nullptr);
        EXPECT_EQ(Clock::scale, 2);
        EXPECT_FALSE(Hub().bHoldCheckPopup || Hub().IsLoading());
    }
    /// How often that request has gone out and come through.
    struct Counted {
        // Puts itself between the game and the request handler for as long as it lives. Everything
        // is passed on unchanged, both the request and its reply, so the game behaves as it would
        // without it.
        explicit Counted(std::string path) : path(std::move(path)) {
            VX::Http::HttpRequest::post = [this](const std::string& uri, const Form& form, auto done) {
                // Whether the address matches is settled while sending, as the reply doesn't carry
                // it. this->path is needed because the parameter of the same name has been moved
                // from. The reply refers to this object, which must still exist when it comes.
                before(uri, form, [this, counts = uri.ends_with(this->path), done](Http::Reply reply) {
                    // A failed attempt adds 0. A request that fails and is sent again therefore
                    // counts once, and two successes show up as 2.
                    times += counts && reply.outcome == Http::Outcome::Success;
                    done(reply);
                });
            };
        }
        ~Counted() { VX::Http::HttpRequest::post = before; }
        const std::string path;
        // Initialised before the constructor's body runs, so it holds the handler that the body
        // then replaces. The destructor puts it back.
        const decltype(VX::Http::HttpRequest::post) before = VX::Http::HttpRequest::post;
        int times = 0;
    };
};

TEST_F(MinigameTest, AGoodPlayerWinsAllStarsOfBothGamesAndClaimsTheirReward) {
    Found(cardFlip);
    Person person({folder});
    EnterMap(person);
    EXPECT_EQ(Offered(person), "Stage 4");
    Begin(person);
    FindPairs(person);
    EXPECT_EQ(person.Read("stageClearInfoText"), "Stage clear!");
    person.Wait(1);
    person.Tap("Common_Lang.NEXT");
    ExpectMap(person);
    EXPECT_EQ(Offered(person), "Stage 5") << "offers itself";
    Begin(person);
    ClimbWell(person);
    person.Tap("Common_Lang.NEXT");
    ExpectMap(person);
    // The sixth stage has offered itself by now and lies over the map with the reward button.
    person.Tap("btnX");
    EXPECT_EQ(Star(cardFlip), 3);
    EXPECT_EQ(Star(numberHop), 3);

    // Three stages with one star and two with three make 3 + 6 = 9. The claim doesn't spend them:
    // afterwards the 9 remains and just the goal moves from 5 to 10.
    EXPECT_EQ(person.Read("starCountText"), "9 / 5");
    // Hasty tapping must not claim twice. A second reward would move the goal beyond the 10
    // expected below.
    person.impatient = true;
    person.Tap("getButton");
    person.impatient = false;
    person.Find("popupBuyChipResult");
    person.Tap("Common_Lang.CONFIRM");
    person.Wait(0.5f);
    EXPECT_EQ(person.Read("starCountText"), "9 / 10");
    ExpectAgreement();
}

TEST_F(MinigameTest, QuickFingersMayBeAheadOfTheCards) {
    Found(cardFlip);
    Person person({folder});
    EnterMap(person);
    Begin(person);
    const auto cards = Cards();
    // Starts after the first card, so that card is never found as its own partner.
    const auto other = [&](auto matches) { return *std::find_if(cards.begin() + 1, cards.end(), matches); };
    // Each choice depends on those before it, so their order matters. With ids 1 2 3 1 2 3, first
    // is card 0, partner card 3, next card 1, wrong card 2 and third card 4. At least three
    // different ids are needed.
    Minigame2Card *first = cards[0], *partner = other([&](auto*card) { return card->id == first->id; }),
                  *next = other([&](auto*card) { return card->id != first->id; }),
                  *wrong = other([&](auto*card) { return card->id != first->id && card->id != next->id; }),
                  *third = other([&](auto*card) { return card->id == next->id && card != next; });
    // The third touch follows without the pause that FindPairs leaves after a pair. The card must
    // open all the same and stay open.
    for (Minigame2Card* card : {first, partner, next}) Touch(person, *card);
    person.Wait(0.4f);
    EXPECT_TRUE(next->bOpen);

    // This makes a miss with the card that is already open. The touch on the third card comes
    // before the two have turned back, so it has to be remembered and carried out once they have.
    Touch(person, *wrong);
    Touch(person, *third);
    EXPECT_FALSE(third->bOpen) << "two lie open";
    person.Wait(1.2f);
    EXPECT_TRUE(third->bOpen && !next->bOpen && !wrong->bOpen);
    // One heart of ten has gone, for the one miss. Neither the pair nor the early touches have
    // cost anything.
    EXPECT_EQ(person.Read("txtHeart"), "9");
}

TEST_F(MinigameTest, WhoLosesMayRetryOrPassForAnAdvert) {
    Found(numberHop);
    Person person({folder});
    EnterMap(person);
    Begin(person);
    ClimbBadly(person);
    EXPECT_EQ(person.Read("stageClearInfoText"), "So close!");
    person.Wait(0.5f);
    person.Tap("Main_Lang.MINIGAME_RETRY_BUTTON");
    person.WaitFor([&] { return !person.Sees("popupMiniGameEnd"); }, "new try");
    person.Wait(0.6f);
    // A new try starts with all hearts, although the last one used them up.
    EXPECT_EQ(person.Read("txtHeart"), "5");
    ClimbBadly(person);

    person.Tap("passButton");
    person.Tap("Shop_Lang.AD_WATCH");
    // Who closes the advert before its time gets no star and finds the pass button again, so that
    // he can watch another one to its end.
    person.Tap("btnClose");  // too early
    person.Find("passButton");
    EXPECT_EQ(Star(numberHop), 0);
    person.Tap("passButton");
    person.Tap("Shop_Lang.AD_WATCH");
    person.Wait(11);
    person.Tap("btnClose");
    EXPECT_EQ(person.Read("stageClearInfoText"), "Stage clear!");
    person.Wait(1);
    person.Tap("Main_Lang.MINIGAME_RETRY_BUTTON");
    person.WaitFor([&] { return !person.Sees("popupMiniGameEnd"); }, "another try");
    person.Wait(0.6f);
    ClimbBadly(person);
    // The star from the pass is kept through a later loss, so a second pass would bring nothing.
    EXPECT_FALSE(person.Find("passButton").Get<Button>()->Interactable()) << "he has it already";
    person.Wait(0.5f);
    person.Tap("Main_Lang.MINIGAME_EXIT_BUTTON");
    ExpectMap(person);
    // A passed stage counts as done, with one star where a win could bring three. Of the two
    // adverts, just the one watched to its end is counted as a pass.
    EXPECT_EQ(Offered(person), "Stage 6");
    EXPECT_EQ(Star(numberHop), 1);
    EXPECT_EQ(Data::MinigameRenewal.ad_pass, 1);
    ExpectAgreement();
}

TEST_F(MinigameTest, AStageBeginsOnlyWhenTheServerAgreesAndThePlayerStillWants) {
    Found(cardFlip);
    Person person({folder});
    EnterMap(person);
    // Has to be set up before the tap that sends the request. After the refusal the popup and the
    // map are still there, so the next attempt can start from them.
    Disturb("/beginGame", Refused);
    Begin(person);
    Confirm(person, Refused);
    EXPECT_TRUE(person.Sees("popupMiniGameSelect") && person.Sees("pageMiniGameMain"));

    Disturb("/beginGame", Late);
    Begin(person);
    // The player turns away while the answer is still on its way. Three seconds are enough for it
    // to arrive, and it must no longer open a stage.
    person.PressBack();
    person.Wait(3);
    ExpectMap(person);
    EXPECT_FALSE(PopUpController::IsAnyOpen());

    person.Tap("buttonList", cardFlip - 1);
    Begin(person);
    MissPairs(person);
    // Set up after the first beginning, so that it meets the request of the retry. Unlike before,
    // a refusal now leads to the map, since the finished game can't be resumed.
    Disturb("/beginGame", Refused);
    person.Wait(0.5f);
    person.Tap("Main_Lang.MINIGAME_RETRY_BUTTON");
    Confirm(person, Refused);
    ExpectMap(person);
}

TEST_F(MinigameTest, AStageIsReportedOnceWhateverHappensToTheReport) {
    Found(cardFlip);
    // All rounds share one club, so the order counts. The refused round leaves the stage without a
    // star and it offers itself again; the lost one wins it, and the late one has to choose it by
    // hand.
    for (const Trouble trouble : {Refused, Lost, Late}) {
        SCOPED_TRACE(trouble);
        Person person({folder});
        EnterMap(person);
        if (trouble == Late) {  // the stage is won, so another one has offered itself
            person.Tap("btnX");
            person.Wait(0.5f);
            person.Tap("buttonList", cardFlip - 1);
        }
        Begin(person);
        // One pair is left open, so that the trouble is in place before the last match sends the
        // report.
        FindPairs(person, 1);
        Disturb("/endGame", trouble);
        FindPairs(person);
        Confirm(person, trouble);
        // A refused report leads back to the map by itself, without a result to go on from, and
        // leaves no star.
        if (trouble != Refused) {
            person.Wait(1);
            person.impatient = true;
            person.Tap("Common_Lang.NEXT");
            person.impatient = false;
        }
        ExpectMap(person);
        EXPECT_EQ(Star(cardFlip), trouble == Refused ? 0 : 3);
        ExpectAgreement();
    }
}

TEST_F(MinigameTest, TheClockStopsWhileThePlayerIsAwayAndNotWhileHeIsAsked) {
    Found(cardFlip);
    Person person({folder});
    EnterMap(person);
    Begin(person);
    person.PressBack();
    // Even when the server refuses to note the loss, the player gets out of the stage.
    Disturb("/failGame", Refused);
    person.Tap("Main_Lang.MINIGAME_EXIT_BUTTON");
    Confirm(person, Refused);
    ExpectMap(person);
    person.Tap("buttonList", cardFlip - 1);
    Begin(person);

    // Both halves wait equally long. While the game is paused the time doesn't count and three
    // stars remain possible; with the question open it runs on, and finding all pairs afterwards
    // is too late.
    constexpr float longer = 100;  // than any star lasts
    Loop::Pause(true);
    person.Wait(longer);
    Loop::Pause(false);
    FindPairs(person);
    EXPECT_EQ(person.Read("stageClearInfoText"), "Stage clear!");
    EXPECT_EQ(Star(cardFlip), 3);
    person.Wait(1);
    person.Tap("Main_Lang.MINIGAME_RETRY_BUTTON");
    person.WaitFor([&] { return !person.Sees("popupMiniGameEnd"); }, "new try");
    person.Wait(0.6f);

    person.PressBack();
    person.Wait(longer);
    person.Tap("Main_Lang.MINIGAME_CANCEL_BUTTON");
    FindPairs(person);
    EXPECT_EQ(person.Read("stageClearInfoText"), "So close!");
    person.Wait(0.5f);
    person.Tap("Main_Lang.MINIGAME_EXIT_BUTTON");
    ExpectMap(person);
}

TEST_F(MinigameTest, LeavingCountsAsALossAndQuittingAsNothing) {
    Found(cardFlip);
    {
        Person person({folder});
        EnterMap(person);
        Begin(person);
        person.PressBack();
        person.Find("Main_Lang.MINIGAME_CANCEL_BUTTON");
        person.PressBack();  // asks, and takes the question back
        EXPECT_FALSE(person.Sees("popupMiniGameEnd"));
        person.PressBack();
        // Created just before the exit, so it counts that request alone. Hasty taps on the button
        // may not report the loss more than once.
        Counted fails("/failGame");
        person.impatient = true;
        person.Tap("Main_Lang.MINIGAME_EXIT_BUTTON");
        person.impatient = false;
        ExpectMap(person);
        EXPECT_EQ(fails.times, 1);
        EXPECT_EQ(Offered(person), "Stage 4");
        Begin(person);
        // Three pairs stay open and the player simply vanishes at the end of the block. The next
        // one finds the stage offered as if it hadn't been begun.
        FindPairs(person, 3);
    }
    Person person({folder});
    EnterMap(person);
    EXPECT_EQ(Offered(person), "Stage 4");
    Begin(person);
    MissPairs(person);
    EXPECT_EQ(person.Read("stageClearInfoText"), "So close!");
    person.Wait(0.5f);
    person.Tap("Main_Lang.MINIGAME_EXIT_BUTTON");
    ExpectMap(person);
    ExpectAgreement();
}

TEST_F(MinigameTest, TheMapLeadsToALaterPageAndStaysThereWhileThePlayerLooksElsewhere) {
    // A stage with hidden blocks, for which ClimbWell checks the question mark and the uncovering.
    constexpr int withHiddenLine = 75;
    Found(withHiddenLine);
    Person person({folder});
    EnterMap(person);
    EXPECT_EQ(Offered(person), "Stage 75");
    EXPECT_EQ(person.Read("pageNumberText"), "2nd page");
    Begin(person);
    ClimbWell(person);
    person.Tap("Common_Lang.NEXT");
    ExpectMap(person);
    EXPECT_EQ(Star(withHiddenLine), 3);
    person.Tap("btnX");

    // Leaves the map and comes back with the play button. The map must reappear as it was, without
    // offering a stage a second time.
    Hub().OnReleasePlus(0);  // in the top bar
    person.Wait(1);
    person.Tap("bottomButtonPlay");
    person.Wait(1);
    ExpectMap(person);
    EXPECT_FALSE(PopUpController::IsAnyOpen() || person.Sees("bottomButtonPlay"));
    person.Tap("pageButtons", 0);
    EXPECT_EQ(person.Read("pageNumberText"), "1st page");
    person.Tap("pageButtons", 2);
    EXPECT_EQ(person.Read("pageNumberText"), "1st page") << "the third one is locked";
    person.Look("98-first-page");

    auto& records = Data::MinigameRenewal;
    // Changes just the records here, not the server's, so no agreement is asked for after this.
    // The page has to be entered again to show it.
    for (const auto& stage : records.stageList) stage->star = 3;
    records.reward_step = int(records.rewardList.size());
    Tab().MovePage(PlayPageFlow::MiniGamePage);
    person.Wait(1);
    person.Look("99-all-done");
    EXPECT_EQ(person.Read("pageNumberText"), "5th page");
    EXPECT_EQ(person.Read("stageTotalText"), "220/220");
    EXPECT_FALSE(PopUpController::IsAnyOpen() || person.Sees("rewardGroupObj"));
    // The same button that was locked before now works, as all stages are won.
    person.Tap("pageButtons", 2);
    EXPECT_EQ(person.Read("pageNumberText"), "3rd page");

    // The new language appears once the page is entered again. That also takes the player from the
    // third page back to the last.
    kuJsonTable::setLocalCode("DE");
    Tab().MovePage(PlayPageFlow::MiniGamePage);
    EXPECT_EQ(person.Read("pageNumberText"), "Seite 5");
}

TEST_F(MinigameTest, EveryThirdWinOfLaterStagesShowsAnAdvert) {
    constexpr int ninth = 9;
    Found(ninth);
    Person person({folder});
    EnterMap(person);
    // Two wins are already counted, so the coming one is the third: it shows the advert and sets
    // the counter back to 0.
    Preferences::Set("InterstitialClear", 2);
    Begin(person);
    FindPairs(person);
    person.Tap("btnClose");
    person.Wait(1);
    person.PressBack();
    ExpectMap(person);
    EXPECT_EQ(Preferences::Int("InterstitialClear"), 0);
}

TEST_F(MinigameTest, TheOfferToGoOnLeadsBackToTheGameBelow) {
    Found(numberHop);
    Person person({folder});
    EnterMap(person);
    Begin(person);
    // Called directly, as no stage has been won. After the offer is gone, the exit button of the
    // game beneath must be within reach again.
    Hub().Get<PageMinigame1>().NextStage();
    person.Tap("ButtonRetry");
    EXPECT_TRUE(person.Sees("minigameRetry"));
    person.Tap("ButtonLeave");
    EXPECT_FALSE(person.Sees("minigameRetry"));
    person.Tap("Main_Lang.MINIGAME_EXIT_BUTTON");
    ExpectMap(person);
}

TEST_F(MinigameTest, CanBeLookedAt) {
    if (!std::getenv("PLAY_PICTURES")) GTEST_SKIP();
    Found(cardFlip);
    OnEachScreen([&](const Person::Device& device) {
        Person person(device);
        EnterMap(person);
        person.Wait(1);
        person.Look("90-stage");
        person.Tap("btnX");
        person.Wait(0.5f);
        person.Look("91-map");
        // Chosen by hand, so it is the card flip even if that stage has been won before and
        // another one is on offer.
        person.Tap("buttonList", cardFlip - 1);
        Begin(person);
        // Two misses and then all but five pairs, so that the picture shows lost hearts and found
        // cards together.
        MissPairs(person, 2);
        FindPairs(person, 5);
        person.Look("92-cards");
        FindPairs(person);
        person.Wait(2);
        person.Look("93-won");
        person.Tap("Common_Lang.NEXT");
        Begin(person);
        person.Look("94-numbers");
        Touch(person, *FirstLine()[1]);
        person.Wait(0.7f);
        person.Look("95-hop");
        person.PressBack();
        person.Look("96-leave");
        // Leaving the number hop offers the same stage again, so it can be begun at once for the
        // picture of a loss.
        person.Tap("Main_Lang.MINIGAME_EXIT_BUTTON");
        Begin(person);
        ClimbBadly(person);
        person.Wait(1);
        person.Look("97-lost");
    });
}

}  // namespace
