// Joy and grief: after a basket, in the breaks and when the match is over.

#include <glm/gtc/constants.hpp>

#include "engine/core/Loop.h"
#include "engine/core/Tween.h"
#include "game/core/Chance.h"
#include "game/court_player/Ball.h"
#include "game/court_player/BallWay.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/MatchView.h"
#include "game/court_player/Player.h"
#include "game/court_player/Stance.h"
#include "game/match/Court.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match/StagePosetion.h"

using enum PlayerActionTypes;

// Sets off the joy of one man and the answer of two others. What is seen happens in callbacks
// timed from now: the hero acts at hangs + 0.1 s, so with hangs = 0.5 at 0.6 s, while the others
// look up after 0.25 s. The hero may also be a defender; then his own side gets the praise clips
// and nobody is sent back from here.
void StagePosetion::Celebrate(Player& hero, float hangs) {
    constexpr float lands = 0.1f, looksUp = 0.25f, near = 12, cheered = 0.9f, raises = 0.6f, glad = 2.2f;
    const bool attacks = Attacks(hero), far = attacks && point == 3;
    const bool fouled = manager.HasFoul();  // then the hero goes to the line instead
    const bool fell = Lies(hero);           // then the hero gets up first
    // Copied by value into the callbacks below, because they run long after this call has
    // returned. It does nothing for a defender or after a foul, so callers needn't ask.
    const auto thenRunBack = [=, this](Player& man, float seconds) {
        if (attacks && !fouled) man.script.Surely(seconds, [this, &man] { RunBack(man); });
    };
    scorer = &hero;
    // With hangs = 0.5 this lasts until 2.7 s from now, just before RunBack at 0.5 + 0.1 + 2.2 =
    // 2.8 s.
    if (attacks && !fouled && !fell && hero.IsUser()) joy = {&hero, Clock::now + hangs + glad};
    const bool great = far || (attacks && IsDunk(hero.script.prevAction));
    hero.script.Surely(hangs + lands, [=, &hero] {
        // Asked twice on purpose: fell is how he was at the start, Lies(hero) how he is now, since
        // he may go down in between. A hero who has the ball again by then skips his joy as well.
        if (fell || Lies(hero) || hero.ball) return;
        if (great && !fouled) hero.script.Surely(raises, [&hero] { hero.body.arms.Rejoice(1.5f); });
        if (attacks && !far) hero.moves.LookDefenseDirection(0.3f);
        hero.animator->SetTrigger(far ? "stand_up_arm" : "fist");
        thenRunBack(hero, hero.IsUser() ? glad : cheered);
    });

    const auto react = [&](const std::vector<Ref<Player>>& men, std::span<const char* const> clips) {
        const auto away = [&hero, this](const Ref<Player>& man) {
            // A busy man counts as exactly 12 away, which the test below turns down. So if
            // everybody is busy or too far off, nobody reacts, and no separate filter is needed.
            const bool busy =
                man == &hero || Lies(*man) || man->object().Position().y > 0 || std::ranges::count(rebounders, man) > 0;
            return busy ? near : glm::distance(man->object().Position(), hero.object().Position());
        };
        const auto next = std::ranges::min_element(men, {}, away);
        if (next == men.end() || away(*next) >= near) return;
        // The clip changes with the man and the possession: index 4 in possession 6 gives 10 % 3 =
        // 1, the second clip of the list. The sum must not be negative, as it becomes a size_t.
        const char* clip = clips[size_t(hero.index + IngameInfo::posetion) % clips.size()];
        (*next)->script.Surely(looksUp, [=, &hero, &man = **next] {
            if (attacks) man.script.CancelActions();  // else one of them still has to end the play
            man.moves.LookAt(hero.object().Position(), 0.2f);
            man.animator->SetTrigger(clip);
            thenRunBack(man, cheered);
        });
    };
    constexpr std::array praise{"clap", "point", "cheer"}, grief{"grief1", "hands_on_head", "hips"};
    // The hero's own side comes first, whichever side that is. One man at most is picked from each
    // list, the nearest who is free.
    react(attacks ? offense : defense, praise);
    react(attacks ? defense : offense, grief);
}

namespace {

/// The man looks to the viewer, and leaps with joy.
void Leap(Player& man, float begins) {
    // Static, so that the list still exists when the callback picks from it later.
    static const std::vector<std::string> joy = {"joy1", "joy2", "joy3"};
    constexpr int leaps = 4;
    man.script.Surely(begins, [&man] {
        man.moves.LookAt(man.object().Position() - glm::vec3(0, 0, 5), 0.2f);
        man.animator->SetTrigger(RandomPick(joy));
    });
    // The four leaps start 0.75 s apart, and each gets its own delay of up to 0.2 s. The last one
    // begins 2.25 to 2.45 s after begins, and men who start together still don't leap in step.
    for (int leap = 0; leap < leaps; leap++)
        man.script.Surely(begins + kuUtil::Random(0.f, 0.2f) + 0.75f * float(leap),
                          [&man] { man.moves.Jump(0.5f, 0.9f); });
}

}  // namespace

// Sends a loser away from the place where the winners gather. Both winners and the goal are in the
// coordinates of ActionTarget; Place brings his world position into them, just as it leads from
// them to the world in ShowBreak.
void StagePosetion::WalkOff(Player& man, const glm::vec3& winners) const {
    constexpr float far = 9, edge = 23, walks = 3.5f, jogs = 1.5f, behind = 3.5f, near = 6;
    // He keeps his depth and goes 9 farther to the side on which he already stands, but not past
    // 23. At x = 18 with the winners at 14.5 that is 27, which becomes 23. With no difference in x
    // he goes toward positive x.
    const glm::vec3 stands = Place(OnFloor(man.object().Position())), off = stands - winners;
    const ActionTarget goal{{std::clamp(stands.x + std::copysign(far, off.x), -edge, edge), 0, stands.z}};
    man.script.CancelActions();
    man.body.downcast = true;
    // He stands where the winners come together, or between them and the viewer, so he clears the
    // place at once and skips the pause that the others take.
    if (off.z < behind && std::abs(off.x) < near) return man.script.PlayAction(jogging_02, jogs, goal);
    if (!Stance::IsFine(man)) man.animator->SetTrigger(Stance::Next(man));
    man.script.Surely(kuUtil::Random(0.6f, 1.6f), [=, &man] { man.script.PlayAction(walk_forward, walks, goal); });
}

// The men on the floor run together round the scorer while the other side walks off. It also sets
// winner, on which ShowWinners later gives up, so the two scenes don't follow each other.
void StagePosetion::Mob(Player& hero, float hangs) {
    constexpr float net = 0.3f, lands = 0.1f, fast = 8.5f, soonest = 0.3f;
    std::array<glm::vec3, 4> round{{{1.7f, 0, 0.6f}, {-1.7f, 0, 0.7f}, {0.9f, 0, 2.1f}, {-0.9f, 0, 2.3f}}};
    scorer = &hero;
    const glm::vec3 here = Place(hero.object().Position());
    // The meeting point lies at least 1.5 back from the hero in x and keeps clear of the edges,
    // with room for the four places round it. From x = 20, z = 6 it becomes x = 16, z = 4.
    const glm::vec3 middle(std::min(here.x - 1.5f, 16.f), 0, std::clamp(here.z - 1, -9.f, 4.f));
    // Each man takes the free place that is nearest to him.
    size_t free = round.size();
    for (const Ref<Player>& man : offense) {
        // The test of free comes before the search, since min_element over no places would give an
        // iterator that must not be read.
        if (man == &hero || free == 0 || Lies(*man)) continue;
        const glm::vec3 stands = Place(OnFloor(man->object().Position()));
        const auto away = [&](const glm::vec3& place) { return glm::distance(middle + place, stands); };
        const auto next = std::min_element(round.begin(), round.begin() + free,
                                           [&](const auto& a, const auto& b) { return away(a) < away(b); });
        // Taken before the swap, after which *next is a different place.
        const ActionTarget goal{middle + *next};
        // The taken place moves behind the free ones, and free shrinks by one, so the next man
        // can't choose it again.
        std::swap(*next, round[--free]);
        const float begins = kuUtil::Random(0.1f, 0.35f);
        // A run of 17 takes 2 s; one of 1 would take 0.12 s and is stretched to 0.3 s. Leap then
        // starts at begins + seconds, when he arrives.
        const float seconds = std::max(glm::distance(goal.place, stands) / fast, soonest);
        man->script.CancelActions();
        man->script.Surely(begins, [=, &man = *man] {
            man.script.PlayAction(run_forward, seconds, goal);
            man.body.arms.Rejoice(seconds);
        });
        Leap(*man, begins + seconds);
    }
    for (const Ref<Player>& man : defense)
        if (!Lies(*man)) WalkOff(*man, middle);

    const float seconds = std::max(glm::distance(middle, here) / fast, soonest), down = hangs + lands;
    hero.script.DropActions();
    if (!Lies(hero)) {
        // He may still hang on the ring, so his run waits for hangs + 0.1 s. Its length was worked
        // out from where he is now.
        hero.script.Surely(down, [=, &hero] {
            hero.script.PlayAction(run_forward, seconds, ActionTarget{middle});
            hero.body.arms.Rejoice(seconds);
        });
        Leap(hero, down + seconds);
    }
    hero.script.Surely(std::max(net, hangs), [this, &hero] {  // the net is seen first
        // Must come before ShowFaces, which reads the winner's team. This callback stands outside
        // the Lies test, so the faces are shown even if the hero is on the floor.
        winner = &hero;
        ShowFaces(true);
        MatchView::Get().ShowPossessor(hero, nullptr);
    });
}

// Gives the last scorer if manager.decides is set and he belongs to the side asked for, otherwise
// null. ShowWinners sorts by it, and null simply matches no man there.
Player* StagePosetion::GetHero(bool mine) const {
    return manager.decides && scorer && scorer->IsUser() == mine ? scorer.Get() : nullptr;
}

void StagePosetion::ShowFaces(bool near) const {
    for (const PlayInfo* team : teams)
        for (const Ref<Player>& man : team->GetPlayers()) {
            // near is tested first, so ShowFaces(false) works without a winner. With near set,
            // winner must be there, and the men must already be active, or they keep the court
            // models.
            const bool seen = near && man->object().Active() && man->playInfo == winner->playInfo;
            if (!man->character) continue;
            man->character->ShowHead(seen ? Character_Base::Near : Character_Base::Court);
            man->character->ShowBody(seen ? Character_Base::Stage : Character_Base::Court);
        }
    if (manager.court) manager.court->ShowFaces(side, near);
}

namespace {

/// What the men do in a break, as states of their animators: first the man who stands in front of the others.
using Mood = std::array<const char*, 5>;
// For each mood there are two casts, and MoodOfBreak takes them in turn. The index within a cast
// is the man's place in the sorted team, the same index that PlaceInGroup gets.
constexpr std::array<Mood, 2> glad{
    {{"leader", "praise1", "praise2", "praise3", "praise4"}, {"joy1", "high_five", "high_five", "praise4", "praise3"}}},
    calm{{{"hips", "talk", "easy", "wipe", "folded"}, {"talk", "folded", "hips", "easy", "breathe"}}},
    sad{{{"praise4", "hands_on_head", "hips", "breathe", "wipe"}, {"hips", "breathe", "grief1", "folded", "wipe"}}};

/// The mood depends on how the last quarter has gone, and no break looks like the one before it.
const Mood& MoodOfBreak() {
    // Counted from 0 here, and a quarter below 1 is read as the first. A side without an entry for
    // it has 0 points.
    const size_t quater = size_t(std::max(IngameInfo::quater, 1)) - 1;
    const auto points = [=](const PlayInfo& side) {
        return quater < side.pointPerQuater.size() ? side.pointPerQuater[quater] : 0;
    };
    const int lead = points(Match().me) - points(Match().other);
    // After the second quarter the index is 1: with 18 to 21 points lead is -3, which picks the
    // second cast of sad.
    return (lead > 0 ? glad : lead < 0 ? sad : calm)[quater % 2];
}

/// Where they stand round the middle of the picture, in the same order: each has the room that men keep from each
/// other.
glm::vec3 PlaceInGroup(size_t man) {
    // Neighbours on the circle are 72 degrees apart, so 2 * 2.5 * sin(36°), about 2.9, lies
    // between them. There are five places, so man must be below 5.
    constexpr float wide = 2.5f, fifth = glm::two_pi<float>() / 5;
    constexpr std::array<float, 5> order{0, 1, -1, 2, -2};
    // Man 0 gets way 0 and stands at z = -2.5, nearest to the viewer. Man 1 stands at x = 2.4
    // after odd quarters and at x = -2.4 after even ones.
    const float mirrored = IngameInfo::quater % 2 == 0 ? -1.f : 1.f, way = mirrored * fifth * order[man];
    return wide * glm::vec3(std::sin(way), 0, -std::cos(way));
}

}  // namespace

// Cuts to the user's team in a circle beside the bench. First everything is stopped and hidden,
// then the five are sorted, placed and made visible, and last come the faces, which depend on both
// winner and who is active.
void StagePosetion::ShowBreak() {
    constexpr glm::vec3 bench{11.4f, 0, 9.3f}, come{0, 0, -1.3f};
    constexpr float walks = 1.2f;
    cut = Clock::now;
    brief = false;
    side = manager.playerDir;  // each side sits beside the basket that it attacks
    if (manager.judge) manager.judge->SetActive(false);
    if (posetionCamera) posetionCamera->SetPosition(Place(manager.curPosetion->posetionCamera.position));
    for (const PlayInfo* team : teams)
        for (const Ref<Player>& man : team->GetPlayers()) {
            man->script.Stop();
            man->condition.EffectsOff();  // if his skill is still to come, the flames return in the next attack
            man->object().SetActive(false);
        }

    if (ball) ball->object().SetActive(false);  // the man who held it is gone

    // The same five as on the cards, where the leader is marked.
    const PlayInfo& mine = Match().me;
    const Player& named = MatchView::Get().OnBreak(*mine.GetBestScorer());
    std::vector<Ref<Player>> men = mine.players;
    // The tuple is compared from left to right: the named man first, then the leader, then by
    // points. Men who are equal in all three keep their order in the team.
    std::ranges::stable_sort(men, std::greater(), [&](const Ref<Player>& man) {
        return std::tuple(man == &named, man == mine.leader, man->playerPoint);
    });
    winner = men.front();
    // From now on RunBack returns at once, so a run back that is still pending can't pull a man
    // out of the group.
    gathered = Place(bench);
    for (size_t n = 0; n < men.size(); n++) {
        Player& man = *men[n];
        const glm::vec3 place = bench + PlaceInGroup(n);
        man.object().SetActive(true);
        // He starts 1.3 nearer to the viewer than his place and walks into it during the first 1.2
        // s. The world position needs Place; the ActionTarget below takes the same place without
        // it.
        man.object().SetWorldPosition(Place(place + come));
        man.moves.FaceAtOnce(Place(place));
        man.body.Settle();
        man.animator->SetEnabled(true);
        man.script.PlayAction(walk_forward, walks, ActionTarget{place});
        man.animator->Play("walk_forward");
        // The mood is looked up now and not when he arrives, so a change of the quarter in between
        // has no effect on it.
        man.script.Surely(walks, [this, &man, mood = MoodOfBreak()[n]] { Rally(man, mood); });
    }
    ShowFaces(true);
    MatchView::Get().ShowPossessor(*winner, nullptr);
}

// Turns one man to the scene round winner, who must be set: the winner looks to the viewer, the
// others look at him and have him as their mate.
void StagePosetion::Rally(Player& man, const char* mood) const {
    const bool leads = &man == winner;
    const glm::vec3 place = winner->object().Position();
    man.moves.LookAt(leads ? place - glm::vec3(0, 0, 5) : place, 0.2f);
    man.body.mate = leads ? Ref<Player>() : winner;
    man.animator->SetTrigger(mood);
}

// Makes another man of the group the centre without moving anybody. winner changes before the loop
// because Rally reads it for each man.
void StagePosetion::Cheer(Player& man) {
    if (!man.object().Active()) return;  // a man who has come on since isn't in the picture
    winner = &man;
    size_t others = 0;
    for (const Ref<Player>& one : Match().me.GetPlayers())
        if (one->object().Active()) Rally(*one, glad[0][one == winner ? 0 : std::min<size_t>(++others, 4)]);
    MatchView::Get().ShowPossessor(man, nullptr);
}

// The final scene, when no hero has been mobbed already. The men are placed by rank: the hero of
// the last shot if there is one, then by points.
void StagePosetion::ShowWinners(bool mine) {
    if (winner) return;  // his teammates leap round him already
    constexpr glm::vec3 beforeBench{14.5f, 0, -0.5f};
    struct Way {
        glm::vec3 from, to;
        float seconds;
    };
    // The hero runs out toward the viewer, and the others catch up with him.
    constexpr std::array<Way, 5> winners{{{{4.2f, 0, 5}, {0, 0, 0}, 1.3f},
                                          {{8, 0, 3.5f}, {1.7f, 0, 0.6f}, 1.7f},
                                          {{-7, 0, 4}, {-1.7f, 0, 0.7f}, 1.7f},
                                          {{8, 0, 6}, {0.9f, 0, 2.1f}, 1.9f},
                                          {{-5.5f, 0, 6}, {-0.9f, 0, 2.3f}, 2}}};
    // These places have z of 6.5 or more from beforeBench, beyond the 3.5 that WalkOff checks, so
    // the losers pause and walk and don't jog.
    constexpr std::array<glm::vec3, 5> losers{
        {{-3.7f, 0, 7.5f}, {3.8f, 0, 8.5f}, {-5.5f, 0, 9}, {6, 0, 7.5f}, {-7.5f, 0, 6.5f}}};
    cut = Clock::now;
    brief = false;
    side = mine ? manager.playerDir : -manager.playerDir;
    if (manager.judge) manager.judge->SetActive(false);
    if (posetionCamera) posetionCamera->SetPosition(Place(manager.curPosetion->posetionCamera.position));
    // A last shot has made its scorer the hero of the evening.
    const Player* hero = GetHero(mine);
    for (const PlayInfo* team : teams)
        for (const Ref<Player>& man : team->players) man->script.Stop();
    if (ball) ball->object().SetActive(false);
    for (const PlayInfo* team : teams) {
        const bool won = team->IsUser() == mine;
        std::vector<Ref<Player>> men = team->players;
        std::ranges::stable_sort(men, std::greater(),
                                 [hero](const Ref<Player>& man) { return std::pair(man == hero, man->playerPoint); });
        // Has to be set by the end of this loop, since ShowFaces and ShowPossessor read winner
        // below.
        if (won) winner = men.front();
        for (size_t n = 0; n < men.size(); n++) {
            Player& man = *men[n];
            const Way& way = winners[n];
            man.object().SetActive(true);
            man.object().SetWorldPosition(Place(beforeBench + (won ? way.from : losers[n])));
            man.moves.FaceAtOnce(Place(beforeBench + way.to));
            man.body.Settle();
            man.animator->SetEnabled(true);
            if (!won) {
                man.animator->Play(Stance::Next(man));
                // Comes after he has been placed, because WalkOff works out his way from where he
                // stands. The second loser is at x = 14.5 + 3.8 = 18.3 and so heads for 23.
                WalkOff(man, beforeBench);
                continue;
            }
            man.script.PlayAction(run_forward, way.seconds, ActionTarget{beforeBench + way.to});
            man.animator->Play("run_forward");
            // Each run starts at a different point of the clip, so that five men don't run in
            // step.
            man.animator->Skip(kuUtil::Random(0.f, 0.5f));
            man.body.arms.Rejoice(way.seconds);
            Leap(man, way.seconds);
        }
    }
    ShowFaces(true);
    MatchView::Get().ShowPossessor(*winner, nullptr);  // shows the winner's name over him
}
