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

/// Where they wait, from left to right as the viewer sees them: five in front and five behind. Two who stand close to
/// each other may talk, and one man of each row is alone.
constexpr std::array<glm::vec3, 10> spots{{{-5.3f, 0, -2.2f},
                                           {-3.4f, 0, -2.9f},
                                           {-0.6f, 0, -5.6f},
                                           {2.8f, 0, -3.8f},
                                           {4.7f, 0, -3.4f},
                                           {-6.1f, 0, 5.7f},
                                           {-4.2f, 0, 5.2f},
                                           {-1.4f, 0, 2.6f},
                                           {1.4f, 0, 5.2f},
                                           {3.3f, 0, 5.8f}}};
constexpr std::array<std::pair<size_t, size_t>, 4> neighbours{{{0, 1}, {3, 4}, {5, 6}, {8, 9}}};
constexpr std::array<size_t, 2> alone{2, 7};

/// Now and then a man who is alone walks a few steps.
glm::vec3 Strolls(size_t spot) {
    constexpr double stays = 9;
    const float way = 2.4f * float(std::floor(Clock::now / stays + 0.08 * double(spot)));
    return std::ranges::count(alone, spot) > 0 ? glm::vec3(std::sin(way), 0, std::cos(way)) : glm::vec3(0);
}

/// Puts the men into the order of their spots. Together they walk as little as possible, so nobody crosses another's
/// way. The user's men rather stand in front, so that he sees each of them.
void ShareSpots(std::vector<Player*>& men, const std::array<glm::vec3, 10>& places) {
    constexpr float inFront = 3, rounding = 0.01f;
    const auto way = [&](const Player& man, size_t spot) {
        const glm::vec3 rather(0, 0, man.IsUser() ? -inFront : inFront);
        const glm::vec3 off = OnFloor(places[spot] - man.object().Position() - rather);
        return glm::dot(off, off);
    };
    // Men who stand there already are in order, and stay if nobody gains by a change.
    for (size_t spot = 0; spot < men.size(); spot++) {
        const auto away = [&](const Player* man) { return glm::distance(man->object().Position(), places[spot]); };
        std::swap(men[spot], *std::ranges::min_element(men.begin() + std::ptrdiff_t(spot), men.end(), {}, away));
    }
    for (bool changed = true; std::exchange(changed, false);)
        for (size_t one = 0; one < men.size(); one++)
            for (size_t other = 0; other < one; other++) {
                const float now = way(*men[one], one) + way(*men[other], other);
                if (way(*men[one], other) + way(*men[other], one) > now - rounding) continue;
                std::swap(men[one], men[other]);
                changed = true;
            }
}

/// He bounces the ball for a while, and holds it for a while.
void PassTime(Player& holder) {
    constexpr float bounces = 5 * 1.133f;
    const bool rests = holder.script.prevAction == stand && holder.animator->Progress() < 0.4f;
    if (rests || holder.script.prevAction == dribble_stand) return;
    holder.script.PlayAction(dribble_stand, bounces);
    holder.script.Surely(bounces, [&holder] { holder.script.PlayAction(stand, 1); });
}

bool Stands(const Player& man) { return man.script.prevAction == stand && !man.body.RunsOn(); }

/// Two who meet clap their hands together, unless their side is behind. Then they take turns at talking.
void Talk(Player& man, Player& other) {
    if (!Stands(man) || !Stands(other) || man.ball || other.ball) return;
    const std::string& now = man.animator->State();
    const bool meet = man.body.mate != &other, talks = now == "talk";
    const bool alike = now != "high_five" && now == other.animator->State();
    if (!meet && !alike && !Stance::IsOver(man)) return;
    for (const auto& [one, to] : {std::pair(&man, &other), std::pair(&other, &man)}) {
        one->body.mate = to;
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
    std::array<glm::vec3, spots.size()> places;
    for (size_t n = 0; n < places.size(); n++) places[n] = *gathered + spots[n] + Strolls(n);
    std::vector<Player*> men;
    for (const PlayInfo* team : teams)
        for (const Ref<Player>& man : team->players) men.push_back(man.Get());
    ShareSpots(men, places);
    for (size_t n = 0; n < men.size(); n++) WaitAt(*men[n], places[n], begins);
    for (const auto& [one, other] : neighbours)
        if (men[one]->playInfo == men[other]->playInfo) Talk(*men[one], *men[other]);
}

void StagePosetion::WaitAt(Player& man, const glm::vec3& place, bool begins) const {
    constexpr float step = 1, near = 3, slow = 2.4f, fast = 5.5f, viewer = 20, beside = 5;
    const glm::vec3 here = OnFloor(man.object().Position());
    const float far = glm::distance(here, place);
    const PlayerActionTypes now = man.script.prevAction;
    const bool walks = (now == jogging_02 || now == walk_forward) && man.body.RunsOn();
    if (!man.object().Active() || (walks && !begins) || Lies(man)) return;
    if (far > step) {
        man.script.CancelActions();
        const PlayerActionTypes pace = far < near ? walk_forward : jogging_02;
        return man.script.PlayAction(pace, far / (far < near ? slow : fast), ActionTarget{Place(place)});
    }
    if (man.ball) return PassTime(man);
    if (now == stand && (man.body.mate || Stance::IsFine(man))) return;
    if (now != stand) man.script.CancelActions();
    man.moves.LookAt(here + glm::vec3(beside * float(man.index - 2), 0, -viewer));
    man.script.WaitAs(Stance::Next(man));
}

void StagePosetion::RestInBreak() const {
    for (const Ref<Player>& man : Match().me.GetPlayers())
        if (man != winner && man->object().Active() && !Stance::IsFine(*man)) man->script.WaitAs(Stance::Next(*man));
}
