#include "game/match_screens/PanelHuddle.h"

#include "engine/canvas/Motions.h"
#include "engine/core/Loop.h"
#include "game/core/GameSound.h"
#include "game/core/ScreenParts.h"
#include "game/court_player/Player.h"
#include "game/match/Huddle.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match_screens/AutoGameManager.h"
#include "game/match_screens/PanelIngame.h"
#include "game/match_screens/PlayPage.h"
#include "game/people/MatchTexts.h"

using MatchTexts::Main;

namespace {

constexpr float seen = 1.5f;  // seconds until an answer has been seen

/// Which of the rivals' shots to stop is only a question while both kinds bring them about as much, and not again right
/// after the user's answer. A user who hasn't chosen a leader yet learns that first.
bool IsAboutDefence() {
    constexpr int few = 2;
    constexpr float near = 0.66f;
    const auto brings = [](int points) {
        const ShotCount shots = Huddle::TheirShots(points);
        return shots.tried < few ? 0 : float(points * shots.made) / float(shots.tried);
    };
    const auto [less, more] = std::minmax({brings(2), brings(3)});
    return PanelHuddle::knowsToLead && Match().me.guards == 0 && less > 0 && less >= near * more;
}

/// The leader whom the user has chosen brings at least one in so many points.
bool BringsOneIn(int points) {
    const auto [his, all] = Huddle::LedPoints();
    return all > 0 && points * his >= all;
}

std::string LedText() {
    const auto [his, all] = Huddle::LedPoints();
    return Main("HUDDLE_LED", ShortName(Match().me.leader->stat().NAME()), his, all);
}

}  // namespace

void HuddleAnswer::Show(const ShotCount& shots, int most, bool chosen) {
    constexpr float missed = 0.35f, row = 180, largest = 34;  // alpha, and canvas units
    const int drawn = std::min(most, int(balls.size()));
    const auto count = [&](int of) { return size_t(std::lround(float(of * drawn) / float(std::max(most, 1)))); };
    txtShots->Set(shots.tried ? Main("HUDDLE_SHOTS", shots.made, shots.tried) : "–");
    for (size_t n = 0; n < balls.size(); n++) {
        SetShown(balls[n], n < count(shots.tried));
        balls[n]->SetAlpha(n < count(shots.made) ? 1 : missed);
        balls[n]->SetWidth(std::min(largest, row / float(std::max(drawn, 1))));
    }
    SetShown(ring, chosen);
}

bool PanelHuddle::IsAsked() { return !AutoGameManager::IsOn() && !Manager().bClutchTime; }

bool PanelHuddle::IsDue() {
    const PlayInfo& me = Match().me;
    const bool holds = me.leader && !me.isAdvised && BringsOneIn(3) && Huddle::CanLead(*me.leader);
    return IsAsked() && (!holds || IsAboutDefence());
}

void PanelHuddle::Open() {
    const bool isDue = IsDue(), defence = IsAboutDefence();
    Huddle::Guard(0);  // what the user has planned was for one quarter
    if (!isDue) return;
    const PanelIngame& display = Tab().Get<PanelIngame>();
    for (const Ref<Object>& tip : {display.popTip_Skill, display.lastShot}) SetShown(tip, false);
    const PlayInfo& me = Match().me;
    const bool chosen = me.leader && !me.isAdvised;
    questions.front()->Set(Main("HUDDLE_LEADER"));
    questions.back()->Set(Main("HUDDLE_DEFENSE"));
    // Otherwise the user sees why he is asked again.
    shotsTip->Get<Text>()->Set(chosen && Huddle::LedPoints().second > 0 ? LedText() : Main("HUDDLE_LEADER_TIP"));
    if (!defence) Advise();
    for (const Ref<PlayerThum>& card : display.players) card->UpdateLead();
    ShowMen();
    ShowZones();
    SetShown(panelLeader, !defence);
    SetShown(panelDefence, defence);
    const bool watched = std::ranges::any_of(display.players, &PlayerThum::IsMarkedAsWatched);
    SetShown(watchedTip, watched);  // on the card there is only an eye
    SetShown(shotsTip, !watched);
    object().SetActive(true);
    Arrive();
}

void PanelHuddle::Advise() {
    PlayInfo& me = Match().me;
    if (!me.leader || Huddle::CanLead(*me.leader)) return;
    const auto goals = [](const Ref<Player>& man) { return Huddle::CanLead(*man) ? man->instantRecord().FGM : 0; };
    const Ref<Player> best = *std::ranges::max_element(me.players, {}, goals);
    // Even when the leader is watched, he stays marked as long as nobody else has scored half as often.
    const bool plays = std::ranges::count(me.players, me.leader) > 0;
    if (plays && me.leader->instantRecord().FGM > 2 * goals(best)) return;
    me.leader = me.awaited = nullptr;
    if (!Huddle::CanLead(*best)) return;
    Huddle::Advise(*best);
    Manager().stagePosetion.Cheer(*best);
}

void PanelHuddle::ShowMen() {
    const std::vector<Ref<Player>>& five = Match().me.players;
    int most = 0;
    for (const Ref<Player>& man : five) most = std::max(most, man->instantRecord().FGA);
    for (size_t slot = 0; slot < std::min(men.size(), five.size()); slot++) {
        const PlayerInstantRecord& record = five[slot]->instantRecord();
        men[slot]->Show({record.FGA, record.FGM}, most, five[slot] == Match().me.leader);
    }
}

void PanelHuddle::ShowZones() {
    for (int points : {2, 3})
        zones.at(size_t(points) - 2)->Show(Huddle::TheirShots(points), 0, points == Match().me.guards);
}

PanelHuddle::News PanelHuddle::Told() {
    const PlayInfo &me = Match().me, &other = Match().other;
    if (IngameInfo::quater < 2) return {};
    if (me.guards == 0) {
        if (!BringsOneIn(2)) return {};  // nobody is blamed, and less is no news
        return {me.leader, LedText(), me.isAdvised ? "" : Main("NOTICE_LEADER")};
    }
    const auto& [tried, made] = other.shots;
    if (tried == 0) return {};
    const std::string whose = Main(me.guards == 3 ? "HUDDLE_THEIR_THREES" : "HUDDLE_THEIR_TWOS");
    return {Huddle::Star(other), Main("HUDDLE_TOLD", whose, tried - made, tried),
            2 * made <= tried ? Main("HUDDLE_GOOD") : ""};
}

/// The question comes first, then one answer after the other. None can be tapped before the last is there.
void PanelHuddle::Arrive() {
    constexpr float apart = 0.1f, springs = 0.3f, patient = 15, brief = 3.5f;  // seconds
    left = given = Tab().Get<PanelIngame>().LooksAway() ? brief : patient;
    answered = false;
    arriving = 0;
    const auto deal = [this](const auto& answers) {
        for (const auto& answer : answers) {
            Object& card = answer->object();  // small but there from the beginning: what lies behind it takes no taps
            auto* look = card.Get<Element>();
            Tween::KillOf(&card);
            card.SetScale(0.7f);
            look->SetAlpha(0.3f);
            Sequence()
                .Wait(arriving += apart)
                .Then(ScaleTo(&card, glm::vec3(1), springs).With(Ease::Lively))
                .With(FadeTo(look, 1, springs))
                .Real()
                .Owner(&card);
        }
    };
    panelDefence->OwnActive() ? deal(zones) : deal(men);
    arriving += springs;
}

/// A user who was tapping on the court when the question came hasn't read it: his finger has to rest for a moment
/// first.
bool PanelHuddle::IsTooSoon() {
    constexpr float rest = 0.5f, longest = 2;  // seconds
    if (arriving <= 0) return false;
    if (given - left < longest) arriving = std::max(arriving, rest);
    GameSound::Play(GameSound::none);
    return true;
}

void PanelHuddle::Frame() {
    if (!IsAsked() || !GameInfo::IsPlaying()) return Close();
    if (Loop::IsHeld()) return;
    if (!Tab().Get<PanelIngame>().IsMissionRead()) left -= Clock::realDelta;
    arriving -= Clock::realDelta;
    const bool waits = !answered && !Knows() && !Match().me.bAutoSkill;  // auto skill is for users who look away
    if (left <= 0 && !waits) return Close();
    if (answered) return;
    for (const Ref<Image>& gauge : time) {
        gauge->object().Parent()->SetActive(!waits);
        gauge->SetPart(left / given);
    }
}

void PanelHuddle::Answer(const std::string& answer) {
    Knows() = answered = true;
    left = seen;
    for (const Ref<Text>& question : questions) question->Set(answer);
    shotsTip->Get<Text>()->Set(Main("HUDDLE_LEADER_TIP"));
    SetShown(watchedTip, false);
    SetShown(shotsTip, true);
    Tab().Get<PanelIngame>().ShowBreakOffers(true);
}

void PanelHuddle::Close() { object().SetActive(false); }

// ---------------------------------------------------------------- Buttons

/// The man leads at once, and only in this match: the club's order of play stays as the user has chosen it at home.
void PanelHuddle::OnLead(int slot) {
    if (IsTooSoon()) return;
    Player& man = *Match().me.players.at(size_t(slot));
    Huddle::Lead(man);
    ShowMen();
    Manager().stagePosetion.Cheer(man);
    Answer(ShortName(man.stat().NAME()));
}

void PanelHuddle::OnGuard(int points) {
    if (IsTooSoon()) return;
    Huddle::Guard(points);
    ShowZones();
    Answer(Main(points == 2 ? "HUDDLE_TWOS" : "HUDDLE_THREES"));
}

void PanelHuddle::OnPlay() {
    if (IsTooSoon()) return;
    Knows() = true;
    Close();
}
