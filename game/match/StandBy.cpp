// What all ten men do while the match waits for the user: they stand about in twos and alone, and talk.

#include "engine/core/Loop.h"
#include "game/court_player/Ball.h"
#include "game/court_player/Player.h"
#include "game/court_player/PlayInfo.h"
#include "game/court_player/Stance.h"
#include "game/match/IngameInfo.h"
#include "game/match/StagePosetion.h"

using enum PlayerActionTypes;

namespace {

/// Where a man waits, and whether he talks to the next one to his right.
struct Spot {
    glm::vec3 place;
    bool talks = false;
};
/// From left to right. The user's men stand in front, so that he sees each of them.
constexpr std::array<Spot, 5> inFront{{{{-5.2f, 0, -1.8f}, true},
                                       {{-3.6f, 0, -2.9f}},
                                       {{-0.6f, 0, -5.6f}},
                                       {{2.9f, 0, -3.8f}, true},
                                       {{4.7f, 0, -3.4f}}}},
    behind{{{{-6, 0, 5.8f}, true}, {{-4.3f, 0, 5.2f}}, {{-1.4f, 0, 2.6f}}, {{1.6f, 0, 5}, true}, {{3.3f, 0, 5.8f}}}};

/// The man in the middle is alone. Now and then he walks a few steps.
constexpr size_t alone = 2;
glm::vec3 Strolls(bool mine) {
    constexpr double stays = 9;
    const float way = 2.4f * float(std::floor(Clock::now / stays + (mine ? 0.4 : 0)));
    return {std::sin(way), 0, std::cos(way)};
}

/// He bounces the ball for a while, and holds it for a while.
void PassTime(Player& holder) {
    constexpr float bounces = 5 * 1.133f;
    const bool rests = holder.script.prevAction == stand && holder.animator->Progress() < 0.4f;
    if (rests || holder.script.prevAction == dribble_stand) return;
    holder.script.PlayAction(dribble_stand, bounces);
    holder.script.Surely(bounces, [&holder] { holder.script.PlayAction(stand, 1); });
}

bool Stands(const Player& man) { return man.script.prevAction == stand && !man.moves.RunsOn(); }

/// Two who meet clap their hands together, unless their side is behind. Then they take turns at talking.
void Talk(Player& man, Player& other) {
    if (!Stands(man) || !Stands(other) || man.ball || other.ball) return;
    const std::string& now = man.animator->State();
    const bool meet = man.moves.mate != &other, talks = now == "talk";
    const bool alike = now != "high_five" && now == other.animator->State();
    if (!meet && !alike && !Stance::IsOver(man)) return;
    for (const auto& [one, to] : {std::pair(&man, &other), std::pair(&other, &man)}) {
        one->moves.mate = to;
        one->moves.LookAt(to->object().Position());
    }
    if (meet && man.playInfo->point >= man.GetOthers().front()->playInfo->point) {
        for (Player* one : {&man, &other}) one->script.WaitAs("high_five");
    } else {
        (talks ? other : man).script.WaitAs("talk");
        Player& listener = talks ? man : other;
        listener.script.WaitAs(Stance::Next(listener));
    }
}

}  // namespace

void StagePosetion::StandBy() {
    if (winner) return RestInBreak();
    if (!ball) return;
    constexpr float farthest = 18.3f, beyond = 2.5f;
    const bool begins = !gathered;  // some of them are on their way back
    if (begins) gathered = {std::clamp(ball->object().WorldPosition().x, -farthest, farthest), 0, beyond};
    for (const PlayInfo* team : teams) {
        const std::array<Spot, 5>& spots = team->IsUser() ? inFront : behind;
        std::vector<Ref<Player>> men = team->players;
        std::ranges::sort(men, {}, [](const Ref<Player>& man) { return man->object().Position().x; });
        for (size_t n = 0; n < men.size(); n++)
            WaitAt(*men[n], *gathered + spots[n].place + (n == alone ? Strolls(team->IsUser()) : glm::vec3(0)), begins);
        for (size_t n = 0; n + 1 < men.size(); n++)
            if (spots[n].talks) Talk(*men[n], *men[n + 1]);
    }
}

void StagePosetion::WaitAt(Player& man, const glm::vec3& place, bool begins) const {
    constexpr float step = 1, near = 3, slow = 2.4f, fast = 5.5f, viewer = 20, beside = 5;
    const glm::vec3 here = OnFloor(man.object().Position());
    const float far = glm::distance(here, place);
    const PlayerActionTypes now = man.script.prevAction;
    const bool walks = (now == jogging_02 || now == walk_forward) && man.moves.RunsOn();
    if (!man.object().Active() || (walks && !begins) || Lies(man)) return;
    if (far > step) {
        man.script.CancelActions();
        const PlayerActionTypes pace = far < near ? walk_forward : jogging_02;
        return man.script.PlayAction(pace, far / (far < near ? slow : fast), ActionTarget{Place(place)});
    }
    if (man.ball) return PassTime(man);
    if (now == stand && (man.moves.mate || Stance::IsFine(man))) return;
    if (now != stand) man.script.CancelActions();
    man.moves.LookAt(here + glm::vec3(beside * float(man.index - 2), 0, -viewer));
    man.script.WaitAs(Stance::Next(man));
}

void StagePosetion::RestInBreak() const {
    for (const Ref<Player>& man : Match().me.GetPlayers())
        if (man != winner && man->object().Active() && !Stance::IsFine(*man)) man->script.WaitAs(Stance::Next(*man));
}
