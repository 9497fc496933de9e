#include "game/match_screens/PanelHuddle.h"

#include "engine/core/Loop.h"
#include "game/api/Lineup.h"
#include "game/core/GameLook.h"
#include "game/core/ScreenParts.h"
#include "game/court_player/Player.h"
#include "game/match/Court.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match_screens/AutoGameManager.h"
#include "game/match_screens/PanelIngame.h"
#include "game/match_screens/PlayPage.h"
#include "game/people/MatchTexts.h"
#include "game/records/PlayerList.h"

namespace Data = VX::Data;
using MatchTexts::Main;

namespace {

constexpr float patient = 8, seen = 1;  // seconds: for a question, and until its answer has been seen

bool PlaysByItself() { return Match().me.bAutoSkill || AutoGameManager::IsOn() || Manager().bClutchTime; }

/// The men behind him keep their order.
std::vector<int> OrderWithFirst(int slot) {
    std::vector<int> order = Data::Deck.option;
    if (order.empty()) order = {0, 1, 2, 3, 4};
    const auto place = std::ranges::find(order, slot);
    if (place != order.end()) std::rotate(order.begin(), place, place + 1);
    return order;
}

}  // namespace

void PanelHuddle::Open() {
    guarded = 0;
    if (PlaysByItself()) return;
    const PanelIngame& display = Tab().Get<PanelIngame>();
    for (const Ref<Object>& tip : {display.popTip_Skill, display.lastShot}) SetShown(tip, false);
    for (const Ref<PlayerThum>& card : display.players) {
        card->UpdateLead();
        card->HideSkillIcon();  // now a tap means something else
    }
    choice.clear();
    txtLeader->Set(Main(IngameInfo::quater < PosetionManager::MaxQuater() ? "HUDDLE_LEADER" : "HUDDLE_OVERTIME"));
    ShowMen();
    SetShown(panelLeader, true);
    SetShown(panelDefence, false);
    object().SetActive(true);
    SpringIn(*panelLeader, 0);
    WaitFor(patient);
}

void PanelHuddle::ShowMen() {
    const std::vector<Ref<Player>>& five = Match().me.players;
    for (size_t slot = 0; slot < std::min(men.size(), five.size()); slot++) {
        const PlayerInstantRecord& record = five[slot]->instantRecord();
        men[slot]->txtShots->Set(OutOf(record.FGM, record.FGA));
        SetShown(men[slot]->ring, five[slot] == Match().me.leader);
    }
}

/// Only whoever has more than one way to defend, and not in his first match.
void PanelHuddle::AskHowToDefend() {
    if (!choice.empty() || IngameInfo::IsFirst()) return Close();
    choice = Huddle::Defences();
    if (choice.size() < 2) return Close();
    const QuaterShots& shots = Match().other.shots;
    txtTheirShots->Set(Main("HUDDLE_SHOTS", shots.threes, shots.tried - shots.threes, OutOf(shots.made, shots.tried)));
    Huddle::PlanTheirAttack();
    ShowRows(defences, choice, [](HuddleDefence& chip, const Huddle::Defence& one) {
        chip.icon->SetPicture(GameLook::DefenseTactics(one.tactic));
        chip.txtName->Set(TacticsDefense::Get(one.tactic)->NAME());
        chip.txtStops->Set(one.stopsThrees   ? Main("HUDDLE_STOPS_THREES")
                           : one.stopsInside ? Main("HUDDLE_STOPS_INSIDE")
                                             : "");
        SetShown(chip.ring, one.tactic == Match().me.tacticsDefenseId);
    });
    SetShown(panelLeader, false);
    SetShown(panelDefence, true);
    SpringIn(*panelDefence, 0);
    WaitFor(patient);
}

PanelHuddle::News PanelHuddle::Judge(bool scored) {
    constexpr int enough = 3;
    const PlayInfo& other = Match().other;
    const int tried = other.shots.tried, made = other.shots.made;
    const bool right = TacticsDefense::Get(Match().me.tacticsDefenseId)->Bonus(other.tacticsOffenseId) > 0;
    const int shots = right ? tried - made : made;
    if (guarded != IngameInfo::quater || right == scored || tried < enough || 2 * shots <= tried) return {};
    guarded = 0;
    if (const Ref<Court>& court = Manager().court; court && right) court->Rejoice(true);
    return {Main(right ? "HUDDLE_MISSED" : "HUDDLE_MADE", shots, tried),
            Main(right ? "NOTICE_SUCCESS_TACTICS" : "NOTICE_WRONG_GUESS")};
}

void PanelHuddle::WaitFor(float seconds) {
    left = patience = seconds;
    answered = false;
}

/// The question has just come, and the tap was meant for what stood there before.
bool PanelHuddle::IsTooSoon() const {
    constexpr float noticed = 1.2f;
    return !answered && patience - left < noticed;
}

void PanelHuddle::Frame() {
    if (PlaysByItself() || !GameInfo::IsPlaying()) return Close();
    if (Loop::IsHeld()) return;
    left -= Clock::realDelta;
    const bool waits = !answered && !Knows();
    if (left <= 0 && !waits) return answered ? AskHowToDefend() : Close();
    if (answered) return;
    for (const Ref<Image>& gauge : time) gauge->SetPart(waits ? 1 : left / patience);
}

/// It is seen for a moment.
void PanelHuddle::Answer() {
    Knows() = answered = true;
    left = seen;
}

void PanelHuddle::Close() {
    object().SetActive(false);
    for (const Ref<PlayerThum>& card : Tab().Get<PanelIngame>().players) card->UpdateSkill();
}

// ---------------------------------------------------------------- Buttons

/// He leads at once. The club's order of play remembers it, as if it had been changed on the team's page, unless he
/// only stands in for a starter.
void PanelHuddle::OnLead(int slot) {
    Player& man = *Match().me.players.at(size_t(slot));
    if (IsTooSoon()) return man.condition.UseSkill();  // if that is charged
    Huddle::Lead(man);
    ShowMen();
    Manager().stagePosetion.Cheer(man);
    Answer();
    if (man.bSubPlayer) return;
    const std::vector<int> order = OrderWithFirst(slot);
    VX::Http::Deck::updateOption(order, [order](int errorCode, const Json&) {
        if (errorCode <= 0) Data::Deck.option = order;
    });
}

void PanelHuddle::OnDefend(const Ref<HuddleDefence>& chip) {
    if (IsTooSoon()) return;
    const int tactic = choice.at(size_t(std::ranges::find(defences, chip) - defences.begin())).tactic;
    Match().me.tacticsDefenseId = TacticsDefense::tacticsDefenseId = tactic;
    guarded = IngameInfo::quater + 1;
    VX::Http::Deck::updateTacticsDef(tactic);
    for (const Ref<HuddleDefence>& one : defences) SetShown(one->ring, one == chip);
    Answer();
}

void PanelHuddle::OnPlay() {
    Knows() = true;
    Close();
}
