/*
 * Plays matches in which the player taps the cards of men whose skill isn't charged, and checks
 * that what a card offers is what the tap brings. On the player's own attack a tap makes that man
 * the one asked to shoot, and on the rivals' attack it makes him the presser. Both end up in the
 * stage of the PosetionManager, from which the tests read the result, next to the signs on the
 * screen. BeginMatch comes first, since it keeps skills from charging and resets the flags for
 * tips already learnt. Many conditions do more than look: they are called repeatedly during a wait
 * and tap or ask on the way.
 */
#include "game/core/kuJsonTable.h"
#include "game/core/ScreenParts.h"
#include "game/core/Tour.h"
#include "game/court_player/Player.h"
#include "game/match/Huddle.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match_screens/PanelHuddle.h"
#include "game/match_screens/PanelIngame.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/AdReward.h"
#include "tests/play/PlayTest.h"

namespace {

/// What a tap on a man does whose skill isn't charged stands on his card: he takes the next shot, or he runs at whoever
/// shoots next for the others.
class LeaderTest : public PlayTest {
protected:
    /// In which nobody's skill is ever charged.
    static PlayInfo& BeginMatch(Person& person) {
        // The cool-down of 999 keeps his skills out of the way, so a test that needs a charged man
        // charges him itself. The flags are static and last from one test to the next, which is
        // why all of them are written here. A test that wants no tips has to set them to true
        // after this call.
        person.GoOnUntil([] { return GameInfo::IsPlaying() && IngameInfo::posetion > 0; }, "match");
        for (const Ref<Player>& man : Match().me.GetPlayers()) man->stat().S_SKILL_COOL = 999;
        PanelHuddle::knowsToLead = PanelHuddle::knowsToDefend = true;  // or the breaks would wait for him
        for (auto* knows : {&PanelIngame::knowsToShoot, &PanelIngame::knowsToPress, &PanelIngame::knowsTired,
                            &PanelIngame::knowsWatched})
            *knows = false;  // as in his first matches
        return Match().me;
    }
    /// The place of the man who is best at threes, compared with his other shots.
    static int Farthest(const PlayInfo& side) {
        // Compares each man with himself: 80 at threes and 60 close to the basket gives 20 and
        // beats 90 and 85, which gives 5. The first one wins a tie, and the side must have at
        // least one player.
        const auto far = [](const Ref<Player>& man) {
            return man->stat().Stat(PlayerStat::Stat_3Point) - man->stat().Stat(PlayerStat::Stat_PaintZoneShot);
        };
        return (*std::ranges::max_element(side.players, {}, far))->index;
    }
};

TEST_F(LeaderTest, EachCardSaysWhatATapDoesAndThatIsDone) {
    Person::FoundClub(folder);
    Person person({folder});
    PlayInfo& me = BeginMatch(person);
    me.posetionSetPlayQuater = me.posetionFreeThrowQuater = me.posetionFreeThreeThrowQuater = {};
    const PosetionManager& match = Manager();
    const StagePosetion& stage = match.stagePosetion;
    const auto& cards = Tab().Get<PanelIngame>().players;
    std::map<std::string, float> told;
    // The place of the first man who can take a tap, that is one who isn't shooting already and is
    // free for an offer. It is worked out anew for each tap, as the shooter changes with the
    // attack. It relies on there being such a man, since the result would otherwise be
    // players.size().
    const auto findFree = [&] {
        return size_t(
            std::ranges::find_if(
                me.players, [&](const auto& man) { return man != stage.shotPlayer && Manager().offers.IsFree(*man); }) -
            me.players.begin());
    };
    // Applied again and again while the person waits, because the match keeps changing these
    // values. The rival's 50 of 50 make him hot, and emptying "led" keeps him from being held back
    // for shooting too often.
    person.watch = [&] {
        PlayerInstantRecord& hot = Match().other.players[0]->instantRecord();
        hot.FGA = hot.FGM = 50;
        Match().other.led = {};
        for (const Ref<Player>& man : me.players) man->condition.ChargeSkill(0);  // a new quarter may have done so
        const bool others = person.Sees("ScoreTrinkleOppImg");
        EXPECT_FALSE(person.Sees(others ? "tapShoot" : "tapDefend")) << "who has the ball, is marked in the score";
        // Adds up for how long each tip could be seen. One that is present but fully transparent
        // doesn't count.
        for (const char* tip : {"shootTip", "defendTip"})
            if (person.Sees(tip) && person.Find(tip).Get<Element>()->Alpha() > 0) told[tip] += person.frame;
    };

    person.WaitFor([&] { return person.Sees("tapDefend"); }, "their attack", 200);
    person.Look("60-tap-to-defend");
    const size_t stops = findFree();
    // The sign has only just appeared, so this tap must be ignored. After 0.4 seconds the same
    // card is tapped again and then it counts.
    cards[stops]->UseSkill();
    EXPECT_FALSE(stage.presser) << "so soon, he has meant what the card said before";
    person.Wait(0.4f);
    // Taps on men who aren't free must do nothing, so the stage is still without a presser when
    // the right one is tapped.
    for (const Ref<Player>& man : me.players)
        if (!Manager().offers.IsFree(*man)) cards[size_t(man->index)]->UseSkill();
    EXPECT_FALSE(stage.presser) << "they are too far away";
    cards[stops]->UseSkill();
    EXPECT_EQ(stage.presser, me.players[stops]);
    person.Wait(0.1f);
    EXPECT_FALSE(person.Sees("tapDefend")) << "one is enough";
    EXPECT_TRUE(person.Sees("defenderSign"));
    person.Look("61-defends");

    // The first round takes an attack in the middle of a quarter, the second one waits for attack
    // 0, when the cards already offer the shot that opens the quarter.
    for (const bool first : {false, true}) {  // of a quarter, before the ball is in play
        SCOPED_TRACE(first);
        const auto offers = [&] { return person.Sees("tapShoot") && (IngameInfo::posetion == 0) == first; };
        person.WaitFor(offers, "attack", 400);
        person.Wait(0.4f);
        person.Look("62-tap-to-shoot");
        const size_t shoots = findFree();
        cards[shoots]->UseSkill();
        person.Wait(0.1f);
        EXPECT_FALSE(person.Sees("tapShoot"));
        EXPECT_TRUE(person.Sees("shooterSign"));
        // The sign shows at once, while the stage may take a moment to have him as the man asked.
        // Only then is he compared with the shooter.
        person.WaitFor([&] { return stage.asked == me.players[shoots]; }, "his shot", 5);
        EXPECT_EQ(stage.shotPlayer, me.players[shoots]);
        EXPECT_FALSE(me.leader) << "only the break decides that";
    }
    person.WaitFor([&] { return PanelIngame::knowsToShoot && PanelIngame::knowsToPress; }, "end of both tips", 300);
    // The tip for shooting stays for about 5 seconds in all. The one for defending is cut short by
    // the tap near the beginning, which has shown that it isn't needed.
    EXPECT_NEAR(told["shootTip"], 5, 0.5f);
    EXPECT_LT(told["defendTip"], 1) << "he has done it already, so no other attack waits for him to read it";
}

/// Over whole matches, in which he also answers in each break, refreshes his men and taps early and late.
TEST_F(LeaderTest, WhatACardHasShownIsWhatATapBrings) {
    Person::FoundClub(folder);
    Person person({folder});
    PlayInfo& me = BeginMatch(person);
    const PosetionManager& match = Manager();
    const StagePosetion& stage = match.stagePosetion;
    const auto& cards = Tab().Get<PanelIngame>().players;
    // Holds the first percentage that each card has shown in this attack. Later looks and the
    // final odds are measured against it.
    std::map<const Player*, int> told;  // percent, in the present attack
    const Player* tapped = nullptr;
    std::pair<int, int> attack;
    int taps = 0, breaks = 0, drawn = 0;
    person.watch = [&] {
        // Before the last shot, and before a quarter begins, the cards are about the attack that comes.
        const std::pair now(IngameInfo::quater,
                            match.asksWho ? IngameInfo::totalPosetion : std::max(IngameInfo::posetion, 1));
        // A new attack makes the old numbers and the old tap void. The exchange stores the new
        // pair and compares the previous one in a single step.
        if (std::exchange(attack, now) != now) told.clear(), tapped = nullptr;
        if (IngameInfo::posetion == IngameInfo::totalPosetion) me.leader = nullptr;  // or the break wouldn't ask
        for (const Ref<PlayerThum>& card : cards) {
            if (!card->player || (!card->Offers() && card->player != tapped)) continue;
            // try_emplace keeps a number that is already there. If a card has shown 62 and later
            // shows 60, "before" is still 62 and the check fails.
            const int before = told.try_emplace(card->player.Get(), card->ToldPercent()).first->second;
            EXPECT_EQ(card->ToldPercent(), before) << now.first << ". quarter, attack " << now.second;
        }
        // The odds are compared once the tapped man is really the one asked. Fouls and free throws
        // are left out, as they don't follow the odds on the card.
        if (!tapped || stage.asked != tapped || match.IsFoul() || match.IsFreeThrow()) return;
        EXPECT_EQ(PlayerThum::Percent(stage.Promised()), told[tapped]);
        drawn++;
    };
    // Stops at the first failure, as a whole match would only repeat it many times.
    while (!GameInfo::IsGameOver() && !HasFailure()) {
        person.Wait(0.1f);
        if (person.Sees("huddle")) {
            const bool leads = person.Sees("men");
            person.Wait(1);
            // A leader is chosen for his threes, and the zones take turns with the number of
            // breaks so far.
            person.Tap(leads ? "men" : "zones", leads ? Farthest(me) : breaks % 2);
            person.Wait(2);
            breaks++;
        }
        // Varies how late he taps: the remainder is 0 to 3, so in attack 7 he may tap with 3 left
        // until the shot is settled, in attack 5 with 1, and in attack 4 only when nothing is
        // left.
        if (tapped || stage.UntilSettled() > float(attack.second % 4)) continue;
        // Refreshing the men changes their stamina in the middle of an attack, and the numbers on
        // the cards must hold all the same.
        if (attack.second % 5 == 0) me.Recharge(1 / 3.f);
        person.Wait(0.1f);
        // The first shot of a new leader is his without a tap, but he taps him for it as well.
        const auto offers = [&](const Ref<PlayerThum>& card) {
            return card->Offers() && (attack.second > 2 || !me.leader || card->player == me.leader);
        };
        const auto card = std::ranges::find_if(cards, offers);
        if (card == cards.end()) continue;
        tapped = (*card)->player.Get();
        (*card)->UseSkill();
        // A card that still offers hasn't taken the tap. Forgetting him makes the loop try again
        // in its next round and keeps the tap out of the count.
        if ((*card)->Offers()) tapped = nullptr;  // so soon, he has meant what the card said before
        taps += tapped != nullptr;
    }
    // These three make sure that the match has really been put to the test: without taps, breaks
    // or compared shots the checks above would pass for nothing.
    EXPECT_GT(taps, 30);
    EXPECT_GE(breaks, 3);
    EXPECT_GT(drawn, 0);
}

TEST_F(LeaderTest, WhoIsTappedTooLateHearsItAndWhoWaitsForHisShotIsMarked) {
    Person::FoundClub(folder);
    Person person({folder});
    const PlayInfo& me = BeginMatch(person);
    PosetionManager& match = Manager();
    PlayerThum* card = nullptr;
    // Besides answering, it remembers the card that offers, which the steps below go on using. It
    // is satisfied only while a tap means a shot, so an offer to defend doesn't end the wait.
    const auto offers = [&] {
        const auto& cards = Tab().Get<PanelIngame>().players;
        const auto free = std::ranges::find_if(cards, &PlayerThum::Offers);
        if (free != cards.end()) card = free->Get();
        return free != cards.end() && match.TapNow().does == TapDoes::Shoot;
    };
    person.WaitFor(offers, "attack", 200);
    // Once the offer is gone, the shot is settled, and a tap on the same card comes too late.
    person.WaitFor([&] { return !card->Offers(); }, "its shot");
    card->UseSkill();
    person.Wait(0.1f);
    const std::string late = kuJsonTable::getLocalData("Tuto_Lang", "TOO_LATE");
    EXPECT_EQ(person.Read("refusal"), late);
    person.Look("64-late");
    person.WaitFor([&] { return !person.Sees("refusal"); }, "end of the answer");
    card->UseSkill();
    EXPECT_FALSE(person.Sees("refusal")) << "once is enough";

    // Between the whistle and the next attack a request can't concern the present shot any more.
    // He is therefore marked as next, and as shooter only when the stage has taken the request
    // over.
    person.WaitFor([&] { return match.IsPlayerTurn() && match.IsPosetionEnded(); }, "end of an attack", 200);
    match.Ask(*me.players[3]);
    person.Wait(0.1f);
    EXPECT_TRUE(person.Sees("nextSign"));
    person.Look("64-next");
    person.WaitFor([&] { return bool(match.stagePosetion.asked); }, "his attack", 200);
    person.Wait(0.1f);
    EXPECT_FALSE(person.Sees("nextSign"));
    EXPECT_TRUE(person.Sees("shooterSign"));
}

TEST_F(LeaderTest, AGlowingCardTakesEachTapAndOnlyOneManShootsNext) {
    Person::FoundClub(folder);
    Person person({folder});
    const PlayInfo& me = BeginMatch(person);
    const PosetionManager& match = Manager();
    person.WaitFor([&] { return match.TapNow().does == TapDoes::Shoot; }, "attack", 200);
    // Takes a man who isn't about to shoot: the second if the first has the ball, otherwise the
    // first.
    const Ref<Player> man = me.players[match.stagePosetion.shotPlayer == me.players[1] ? 2 : 1];
    man->condition.ChargeSkill();
    PlayerThum& card = *Tab().Get<PanelIngame>().CardOf(*man);
    // The charge was changed behind the card's back, so the card has to be told before it can be
    // ready.
    card.UpdateSkill();
    // From here on the present shot stands, so the man asked for below has to wait for the next
    // attack. He is 4 if 3 is shooting and 3 otherwise, which makes him someone other than the
    // present shooter.
    person.WaitFor([&] { return !match.MayChange(); }, "its shot");
    Manager().Ask(*me.players[match.stagePosetion.shotPlayer == me.players[3] ? 4 : 3]);
    person.Wait(0.1f);
    EXPECT_TRUE(person.Sees("nextSign"));
    EXPECT_TRUE(card.IsReady());
    card.UseSkill();
    EXPECT_EQ(me.skillPlayers, std::vector{man});
    person.Wait(0.1f);
    // The skill takes the place of the shot that was waiting: there is a first sign but no second
    // one.
    EXPECT_TRUE(person.Sees("nextSign", 0) && !person.Sees("nextSign", 1));
    EXPECT_FALSE(person.Sees("refusal"));
    person.Look("64-skill-next");
}

TEST_F(LeaderTest, ALabelNamesHisSetPlay) {
    Person::FoundClub(folder);
    Person person({folder});
    BeginMatch(person);
    const StagePosetion& stage = Manager().stagePosetion;
    // The label may stand beside an offer only if the attack is a set play. This is watched all
    // the time, also in the attacks passed over before the right one comes.
    person.watch = [&] {
        const bool offers = person.Sees("tapShoot") || person.Sees("tapDefend");
        EXPECT_FALSE(person.Sees("sureShot") && offers && !stage.isSetPlay);
    };
    const auto isPlain = [&] { return !stage.shotPlayer->condition.IsSkillReady(); };  // a tap would call his skill
    person.WaitFor([&] { return person.Sees("sureShot") && stage.IsPlayerTurn() && isPlain(); }, "set play", 400);
    EXPECT_TRUE(stage.isSetPlay);
    const std::string shooter = ShortName(stage.shotPlayer->stat().NAME());
    EXPECT_EQ(person.Find("sureShot").GetBelow<Text>()->Get(),
              kuJsonTable::getLocalFormatData("Main_Lang", "SETPLAY_SHOOTS", shooter));
    person.WaitFor([&] { return person.Sees("shooterSign"); }, "his odds, beside those of the others", 1);
    person.Look("66-set-play");
    // A tap in the first moments would be ignored and prove nothing. This one is taken, and since
    // it is on the man named by the label, the set play has to stay.
    person.Wait(0.4f);
    Tab().Get<PanelIngame>().players[size_t(stage.shotPlayer->index)]->UseSkill();
    person.Wait(0.2f);
    EXPECT_TRUE(stage.isSetPlay) << "he only agrees with the label";
}

TEST_F(LeaderTest, TheBarOverTheCardsRunsOutWithTheirOffersAndBadLuckIsTold) {
    Person::FoundClub(folder);
    Person person({folder});
    const PlayInfo& me = BeginMatch(person);
    // Set after BeginMatch, which has just cleared them. A tip would give him more time to read,
    // and the bar is to be measured without it.
    PanelIngame::knowsToShoot = PanelIngame::knowsToPress = true;
    // High defence gives the cards good odds against the rivals, so that one of at least 65
    // percent turns up for the second half of the test.
    for (const Ref<Player>& man : me.players) man->stat().match[PlayerStat::Rating::Stat_Defense] = 200;
    for (const char* sign : {"tapShoot", "tapDefend"}) {
        person.WaitFor([&] { return person.Sees(sign); }, sign, 200);
        const auto time = [&] { return person.Find("timeToChoose").Get<Image>()->Part(); };
        EXPECT_GT(time(), 0.9f);
        float last = 1;
        // Keeps the last reading for which the sign was still there. The bar must be nearly empty
        // by then, so it may not vanish with time left nor stay behind when the offers end.
        for (; person.Sees(sign); person.Wait(person.frame)) last = time();
        EXPECT_FALSE(person.Sees("timeToChoose"));
        EXPECT_LT(last, 0.1f);
    }

    const auto& cards = Tab().Get<PanelIngame>().players;
    StagePosetion& stage = Manager().stagePosetion;
    // Plays along while it waits: it sends a man with good odds at the shooter and then makes the
    // shot sure to go in. Only the two together are bad luck, and only then does the notice appear
    // that ends the wait.
    const auto isTold = [&] {
        const auto offers = [](const auto& one) { return one->Offers() && one->ToldPercent() >= 65; };
        const auto sure = std::ranges::find_if(cards, offers);
        if (person.Sees("tapDefend") && sure != cards.end()) (*sure)->UseSkill();
        if (stage.presser) stage.MakeSure();  // the rival scores all the same
        return person.Sees("noticeMark") && person.Read("noticeMark").starts_with("Bad luck at ");
    };
    person.WaitFor(isTold, "why he scores", 200);
    person.Look("67-bad-luck");
}

TEST_F(LeaderTest, InASpedUpMatchHeHasAsLongToChoose) {
    Person::FoundClub(folder);
    Person person({folder});
    BeginMatch(person);
    PanelIngame::knowsToShoot = PanelIngame::knowsToPress = true;
    VX::Data::AdReward.speedUpEndTime = LocalTime::Now(600);
    Tab().InitSpeedUp();
    // Shots and stops take turns over six attacks, so neither a single long one nor the first
    // after the change can pass for the rest.
    for (const char* sign : {"tapShoot", "tapDefend", "tapShoot", "tapDefend", "tapShoot", "tapDefend"}) {
        // The sign must have gone first, or the rest of an earlier attack would be measured as a
        // whole one.
        person.WaitFor([&] { return !person.Sees(sign); }, "end of the last attack", 60);
        person.WaitFor([&] { return person.Sees(sign); }, sign, 200);
        float seconds = 0;
        // Adds up the frames during which he can choose. With the match sped up there must still
        // be more than 3.3 seconds.
        for (; person.Sees(sign); seconds += person.frame) person.Wait(person.frame);
        EXPECT_GT(seconds, 3.3f) << sign;
    }
}

/// Nobody is to shoot long after he was tapped: another tap or a break ends it.
TEST_F(LeaderTest, ACallOrABreakEndsWhatATapHasAskedFor) {
    Person::FoundClub(folder);
    Person person({folder});
    PlayInfo& me = BeginMatch(person);
    const StagePosetion& stage = Manager().stagePosetion;
    // Asks for the man as soon as that is possible and is satisfied only while the shot can still
    // be changed. A skill called later than that couldn't take his place.
    const auto asks = [&] {
        if (Manager().CanAsk() && !stage.asked) Manager().Ask(*me.players[3]);
        return stage.asked == me.players[3] && Manager().MayChange();
    };
    person.WaitFor(asks, "his attack", 300);
    me.players[1]->condition.ChargeSkill();
    me.players[1]->condition.UseSkill();
    person.WaitFor([&] { return stage.IsSkill(); }, "skill", 60);
    // The skill has taken the shot he was asked for, and the request must not wait for the attack
    // after it.
    EXPECT_FALSE(me.awaited) << "he would take the next shot, too";

    person.WaitFor([&] { return !Manager().IsPlayerTurn(); }, "their attack", 60);
    // Now the skill comes by itself. Nobody has tapped anything else, so the request has to
    // outlast it, other than in the first part.
    me.bAutoSkill = true;
    me.players[1]->condition.ChargeSkill();
    Huddle::Ask(*me.players[3]);
    person.WaitFor([&] { return stage.IsSkill() && Manager().IsPlayerTurn(); }, "skill that nobody has tapped", 60);
    EXPECT_EQ(me.awaited, me.players[3]) << "his tap is lost";

    // He is asked for once more and the quarter is ended at once, so the request is still open
    // when the break begins and has to be dropped there.
    Huddle::Ask(*me.players[3]);
    IngameInfo::posetion = IngameInfo::totalPosetion;
    person.WaitFor([&] { return person.Sees("huddle"); }, "break", 60);
    EXPECT_FALSE(me.awaited);
    for (const Ref<Player>& man : me.players) EXPECT_GE(man->condition.StaminaRatio(), 0.6f) << "a break is for rest";
}

TEST_F(LeaderTest, WhoSeesTheFirstHotRivalHasTimeToRead) {
    Person::FoundClub(folder);
    Person person({folder});
    BeginMatch(person);
    person.watch = [] {
        PlayerInstantRecord& hot = Match().other.players[0]->instantRecord();
        hot.FGA = hot.FGM = 50;
    };
    person.WaitFor([&] { return person.Sees("defendTip"); }, "their attack", 200);
    // Measured in real time, as the question is how long he has for reading and not how far the
    // match has moved on.
    const double begins = Clock::realNow;
    person.WaitFor([&] { return !person.Sees("defendTip"); }, "end of the tip");
    EXPECT_GT(Clock::realNow - begins, 4);
}

TEST_F(LeaderTest, TheTipToSaveASkillHidesNoShotAndCanBeRead) {
    constexpr float sentence = 3.5f;  // seconds
    Person::FoundClub(folder);
    Person person({folder});
    BeginMatch(person);
    // Ends the last quarter but one with the rivals a point ahead, so the final quarter begins
    // with a close score, where saving a skill matters.
    IngameInfo::quater = IngameInfo::MaxQuater() - 1;
    IngameInfo::posetion = IngameInfo::totalPosetion;
    Match().other.point = Match().me.point + 1;
    const Ref<Object>& tip = Tab().Get<PanelIngame>().saveOne;
    float read = 0;
    person.watch = [&] {
        // The object may be active and still transparent, and then it neither hides a shot nor can
        // be read. Only visible frames are added up.
        if (!tip->Active() || tip->Get<Element>()->Alpha() == 0) return;
        EXPECT_FALSE(Manager().stagePosetion.IsShooting());
        read += person.frame;
    };
    person.WaitFor([] { return IngameInfo::quater == IngameInfo::MaxQuater(); }, "last quarter", 60);
    person.Wait(15);
    EXPECT_GT(read, sentence);
}

TEST_F(LeaderTest, WhoeverLeadsSaysOnceThatHeIsTired) {
    Person::FoundClub(folder);
    Person person({folder});
    const Ref<Player> man = BeginMatch(person).players[3];
    Huddle::Lead(*man);
    const std::string tired = kuJsonTable::getLocalData("Tuto_Lang", "TIRED_LEADS");
    const auto says = [&] { return person.Sees("refusal") && person.Read("refusal") == tired; };
    int times = 0;
    // Counts how often the news begins. The lambda keeps the last state in "before", so false,
    // true, true, false adds one, however many frames the text stays. His stamina is held at a
    // tenth, or a rest could make him tired a second time.
    person.watch = [&, before = false]() mutable {
        man->condition.stamina = man->condition.staminaMax / 10;
        if (const bool now = says(); std::exchange(before, now) != now) times += now;
    };
    person.WaitFor(says, "news about him", 60);
    person.Wait(0.3f);
    person.Look("63-tired");
    person.Wait(20);
    EXPECT_EQ(times, 1);
}

TEST_F(LeaderTest, WhoPicksATiredManIsToldOnceToTapAFreshOne) {
    Person::FoundClub(folder);
    Person person({folder});
    const PlayInfo& me = BeginMatch(person);
    PanelIngame::knowsToShoot = PanelIngame::knowsToPress = true;
    // A set, so that a tip seen in many frames of the same attack counts as one.
    std::set<int> attacks;
    bool picks = false;
    person.watch = [&] {
        for (const Ref<Player>& man : me.players)
            man->condition.stamina = int(float(man->condition.staminaMax) * (man->index < 3 ? 0.2f : 1));
        if (person.Sees("tiredTip")) attacks.insert(IngameInfo::posetion);
        if (!picks || Manager().TapNow().does != TapDoes::Shoot) return;
        // Taps the first tired man whose card offers a shot and leaves the others alone for this
        // look.
        for (const Ref<PlayerThum>& card : Tab().Get<PanelIngame>().players)
            if (card->Offers() && card->player->condition.IsTired()) return card->UseSkill();
    };
    // Tired men alone are no reason for the tip. Only when he begins to pick them may it come, and
    // then in a single attack until the next quarter.
    person.Wait(20);
    EXPECT_TRUE(attacks.empty());
    picks = true;
    person.WaitFor([&] { return !attacks.empty(); }, "tip", 200);
    person.Look("63-tired-tip");
    person.WaitFor([quater = IngameInfo::quater] { return IngameInfo::quater > quater; }, "next quarter", 300);
    EXPECT_EQ(attacks.size(), 1u);
}

TEST_F(LeaderTest, WhoeverShootsAgainAndAgainIsWatched) {
    Person::FoundClub(folder);
    Person person({folder});
    PlayInfo& me = BeginMatch(person);
    const Ref<Player> man = me.players[3];
    // Asks for the same man again whenever no request is open, so that he shoots in one attack
    // after another until the others have an eye on him.
    const auto isWatched = [&] {
        if (!me.awaited && !Manager().stagePosetion.asked) Manager().Ask(*man);
        man->condition.stamina = man->condition.staminaMax;  // or he would leave the court
        return Huddle::IsWatched(*man) && person.Sees("watchedSign");
    };
    person.WaitFor(isWatched, "eye", 200);
    EXPECT_EQ(person.Read("refusal"), kuJsonTable::getLocalData("Tuto_Lang", "WATCHED"));
    person.Wait(0.3f);
    person.Look("63-watched");
    // With the two basic tips out of the way the one about the eye can come. The flag for it is
    // still false from BeginMatch.
    PanelIngame::knowsToShoot = PanelIngame::knowsToPress = true;
    person.WaitFor([&] { return person.Sees("watchedTip"); }, "what the eye means", 60);
    person.Look("63-watched-tip");
    EXPECT_EQ(Manager().TapNow().does, TapDoes::Shoot) << "he can do something about it";
    // The reverse way: another man is asked for until the others lose interest in the first.
    const auto isForgotten = [&] {
        if (!me.awaited && !Manager().stagePosetion.asked) Manager().Ask(*me.players[1]);
        return !Huddle::IsWatched(*man);
    };
    person.WaitFor(isForgotten, "shot of another one", 200);
}

}  // namespace
