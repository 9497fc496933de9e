/*
 * Runs the display over the court during a match: the clubs' entrance, the score, notices,
 * banners, player cards, earnings and offers. Its methods read the present state from IngameInfo
 * when they are called and copy it into the canvas, so they have to be called again after that
 * state changes. LateFrame is the exception that works continuously: it keeps the score over the
 * hoop and places the labels around the ball and the players. Those labels belong to
 * MainUIManager, as does the coin box to which the dollars fly. Timed effects hold references and
 * check them before they touch a part that may have gone meanwhile.
 */
#include "game/match_screens/PanelIngame.h"

#include "engine/canvas/Motions.h"
#include "engine/world/Camera.h"
#include "game/core/Chance.h"
#include "game/core/GameLook.h"
#include "game/core/GameProperty.h"
#include "game/core/kuUtil.h"
#include "game/core/ObjectManager.h"
#include "game/core/PopUpController.h"
#include "game/core/Rewards.h"
#include "game/core/UIGood.h"
#include "game/court_player/Player.h"
#include "game/lobby/GameSoundController.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/IngameInfo.h"
#include "game/match/MatchView.h"
#include "game/match/PosetionManager.h"
#include "game/match_screens/CourtLabels.h"
#include "game/match_screens/MatchTexts.h"
#include "game/records/BattlePass.h"
#include "game/records/Competitions.h"
#include "game/records/Missions.h"
#include "game/records/Offers.h"
#include "game/records/PickupGame.h"

namespace Data = VX::Data;
using MatchTexts::Main;

namespace {

// There is no check for a missing IngameInfo, so whatever uses this needs a match.
IngameInfo& Match() { return *Find<IngameInfo>(); }
bool InClutchTime() { return Find<PosetionManager>()->bClutchTime; }
bool IsStreet() { return GameInfo::gameType == GameType::Pickup && !Data::PickupGame.IsInHall(); }

// Quarters beyond MaxQuater are overtime and ignore the pattern. With a maximum of 4, quarter 3
// gives "Q3" for the pattern "Q{0}", and quarter 5 gives "OT".
std::string QuaterText(const char* pattern) {
    return IngameInfo::quater > PosetionManager::MaxQuater() ? "OT" : Format(pattern, IngameInfo::quater);
}

/// Turns round into view.
void FlipIn(const Ref<Component>& part) {
    if (!part) return;
    Object* object = &part->object();
    // The part is squeezed flat sideways in 0.2 seconds and opened again in another 0.2. Only the
    // width changes.
    Sequence().Then(ScaleTo(object, {0, 1, 1}, 0.2f)).Then(ScaleTo(object, glm::vec3(1), 0.2f)).Owner(object);
}

/// How the series or the season stands, in turn with what is played.
std::string Record() {
    const auto& league = Data::League;
    switch (GameInfo::gameType) {
        case GameType::Playoff:
            return Main("INFOTEXT_WL", league.po_win, league.po_lose);
        case GameType::Pickup:
            return Main("INFOTEXT_WL", int(GameInfo::pickupWin), int(GameInfo::pickupLose));
        case GameType::Regular:
            return Main("INFOTEXT_WL", league.win, league.lose);
        // Other kinds of match have no tally of wins here, so the place stands in for it; Kind
        // then gives the competition's name.
        default:
            return MatchTexts::JoinedPlace(MatchTexts::ThisCompetition());
    }
}

std::string Kind() {
    const auto& league = Data::League;
    // One is added to the day's count for the match on the court: a count of 2 is shown as 3 out
    // of the maximum.
    if (GameInfo::gameType == GameType::Regular)
        return Main("INFOTEXT_OFFICIAL_001") + " " +
               MatchTexts::OutOf(league.playCountRegularToday + 1, league.playCountRegularMax);
    if (GameInfo::gameType == GameType::Pickup) return MatchTexts::JoinedPlace(MatchTexts::ThisCompetition());
    if (GameInfo::gameType != GameType::Playoff) return MatchTexts::ThisCompetition().name;
    return Main("INFOTEXT_PO_001") + " " + MatchTexts::PlayoffRound();
}

}  // namespace

void ProductionBanner::Show(const Player& player, const std::string& what, const std::string& picture) {
    Put(thum, GameLook::Portrait(player.stat().ID));
    Put(thumUniform, GameLook::Uniform(player.playInfo->emblem));
    Put(icon, picture);
    Put(txtPlayerName, player.stat().NAME());
    Put(txtName, what);
    object().SetActive(true);
    for (const Ref<Component>& part : {Ref<Component>(thum), Ref<Component>(thumUniform), Ref<Component>(icon),
                                       Ref<Component>(txtPlayerName), Ref<Component>(txtName)})
        FlipIn(part);
    // The timer of an earlier banner would otherwise hide this one too soon. Each call gives the
    // banner its full 2.4 seconds.
    leaving.Kill();
    leaving = AfterReal(2.4f, [place = Ref<Object>(&object())] { SetShown(place, false); });
}

// ---------------------------------------------------------------- Showing

/// The lobby's hall stands before the court.
void PanelIngame::Shown() {
    auto* hub = Find<MainUIManager>();
    if (!hub) return;
    hub->bgGroup->SetActive(false);
    // Rewards uses this panel's sky while the panel is shown; Hidden takes it back, so that
    // nothing goes on pointing to it.
    Rewards::sky = sky;
}

void PanelIngame::Hidden() {
    auto* hub = Find<MainUIManager>();
    if (!hub) return;
    SetShown(hub->bgGroup, true);
    Rewards::sky = nullptr;
    // NoticeLoop never ends by itself.
    noticeLoop.Stop();
    // These marks hang on the hub and not on this panel, so they don't vanish with it.
    for (const Ref<Object>& mark :
         {hub->shotPlayerName.place, hub->myTeamListFirst.place, hub->myTeamListSecond.place, hub->dialogueBox.place})
        SetShown(mark, false);
}

void PanelIngame::LateFrame() {
    auto* hub = Find<MainUIManager>();
    if (!hub) return;
    // The score was placed for the camera of that moment. As the camera moves, the layer is
    // shifted by as much as the hoop has moved on the screen, divided by the canvas scale: 120
    // pixels at a scale of 2 are 60 units.
    if (const Camera* camera = Camera::Main(); camera && scoredAt) {
        const glm::vec2 moved = camera->ToScreen(scoredAt->WorldPosition()) - scoredPlace;
        overCourt->SetPosition(overCourt->RestingPlace() + glm::vec3(moved / object().WorldScale().x, 0));
    }
    // Gives the height of the upper edge for side 1 and of the lower edge for -1. A part with its
    // middle at 100, a height of 40 and a scale of 2 has its edges at 140 and 60.
    const auto edge = [](const Element& part, float side) {
        return part.Middle().y + side * part.Size().y * part.object().WorldScale().y / 2;
    };
    // The labels may use the strip between the top of the boosts and the bottom of the news.
    const CourtSight free{edge(*boosts, 1), edge(*news, -1)};
    const CourtSight* sight = MatchView::Get().IsCourtSeen() ? &free : nullptr;
    ShotPlayerName* ball = hub->shotPlayerName.Get();
    CourtLabel *first = hub->myTeamListFirst.Get(), *second = hub->myTeamListSecond.Get();
    ball->FollowBall({first, second});
    // The order matters: each label is given those placed before it, so the ball's name comes
    // first and the dialogue box has to go by all three others.
    ball->Place(sight);
    first->Place(sight, {ball});
    second->Place(sight, {ball, first});
    hub->dialogueBox->Place(sight, {ball, first, second});
}

bool PanelIngame::IsCourtFree() const {
    return object().Active() && !groupStadium->OwnActive() && !panelQuaterStart->OwnActive() && !skipped->OwnActive();
}

// ---------------------------------------------------------------- Before the first possession

void PanelIngame::InitTop() {
    // Brings the header to its state before the first possession: nobody has the ball, and offers,
    // banners and notices are hidden. ShowQuaterStart brings the offers back in the first quarter.
    UpdateTop();
    UpdatePosetion();
    ShowBallSide({});
    ShowOffers(false);
    HideBanners();
    SetShown(txtNotice, false);
    SetShown(faceNotice, false);
}

void PanelIngame::UpdateTop() {
    const IngameInfo& match = Match();
    txtMyNick->Set(MatchTexts::Nick(match.me.nick));
    txtOtherNick->Set(MatchTexts::Nick(match.other.nick));
    imgMyEmblemBG->SetPicture(GameLook::Emblem(match.me.emblem));
    imgOtherEmblemBG->SetPicture(GameLook::Emblem(match.other.emblem));
    for (const Ref<Image>& part : imgMyExtendsEmblemBG) part->SetColour(GameLook::ClubShade(match.me.emblem));
    for (const Ref<Image>& part : imgOtherExtnedsEmblemBG) part->SetColour(GameLook::ClubShade(match.other.emblem));
    // Without the animation it makes no difference which side is named; both scores are written.
    UpdatePoint(false, true);
}

// SetPlayers sets up a card anew only when its man has changed. Forgetting the men first forces
// this for every card that gets one, even if the same man sits there as in the last match.
void PanelIngame::InitPlayers() {
    for (const auto* cards : {&players, &subPlayerThums})
        for (const Ref<PlayerThum>& card : *cards) card->player = nullptr;
    SetPlayers();
}

// All delays count from wait: the men spring in from 0.25 seconds on, 0.07 apart, so the fifth
// comes at 0.53. The strike appears at 0.6 and hits at 0.8, after all of them have started.
void PanelIngame::ShowStadiumVS(float wait) {
    const IngameInfo& match = Match();
    imgStadium->SetPicture(IsStreet() ? GameLook::Street(kuUtil::IsNight())
                                      : GameLook::Hall(kuUtil::IsNight(), kuUtil::Random(1, 4)));
    txtNickMe->Set(MatchTexts::Nick(match.me.nick));
    txtNickOpp->Set(MatchTexts::Nick(match.other.nick));
    imgEmblemMe->SetPicture(GameLook::Emblem(match.me.emblem));
    imgEmblemOpp->SetPicture(GameLook::Emblem(match.other.emblem));
    groupStadium->SetActive(true);
    // LeaveStadium has faded the group to 0, and switching it on again wouldn't undo that.
    groupStadium->Get<Element>()->SetAlpha(1);

    // Both clubs come in from their sides, their five man by man, and then it strikes between them.
    SlideIn(*txtNickMe->object().Parent(), -1, wait);
    SlideIn(*txtNickOpp->object().Parent(), 1, wait);
    for (const auto& [cards, side] : {std::pair(&versusMine, &match.me), {&versusOppo, &match.other}})
        for (size_t slot = 0; slot < std::min(cards->size(), side->players.size()); slot++) {
            (*cards)[slot]->RenewalInit(*side->players[slot]);
            SpringIn((*cards)[slot]->object(), wait + 0.25f + 0.07f * float(slot));
        }
    Object* strike = versus.Get();
    Tween::KillOf(strike);
    // It is out of sight at scale 0 until its turn, then jumps to 5 and shrinks to 1. The second
    // sound falls on the moment it arrives.
    strike->SetScale(0);
    Sequence()
        .Wait(wait + 0.6f)
        .Call([strike = versus] {
            if (strike) strike->SetScale(5);
            GameSound::Play("WHOOSH-BAT-SWING3-HI");
        })
        .Then(ScaleTo(strike, glm::vec3(1), 0.2f).With(Ease::InCubic))
        .Call([] { GameSound::Play("rim_smash_001"); })
        .Then(PunchScale(strike, glm::vec3(0.25f), 0.5f))
        .Real()
        .Owner(strike);
}

// The seconds include the fading: with 2, the group starts to fade at 1.7 and is switched off at
// 2. Until then IsCourtFree stays false.
void PanelIngame::LeaveStadium(float seconds) {
    constexpr float fading = 0.3f;
    Sequence()
        .Wait(seconds - fading)
        .Then(FadeTo(groupStadium->Get<Element>(), 0, fading))
        .Call([place = groupStadium] { SetShown(place, false); })
        .Real();
}

void PanelIngame::ShowQuaterStart() {
    txtQuaterStartQuater->Set(
        IngameInfo::quater > PosetionManager::MaxQuater() ? "OT" : Main("INFOTEXT_QUARTER", IngameInfo::quater));
    txtQuaterStartPossessions->Set(Main("INFOTEXT_POSESSION", IngameInfo::totalPosetion));
    ShowFor(panelQuaterStart, 3);
    FlipIn(txtQuaterStartQuater);
    // What follows opens the match and mustn't be repeated in later quarters: offers, whistle, the
    // sounds of the hall and the seed bonus.
    if (IngameInfo::quater != 1) return;

    ShowOffers(true);
    GameSound::Play("sport-whistle2");
    AfterReal(1, [] {
        auto* sounds = Find<GameSoundController>();
        if (!sounds) return;
        sounds->PlayAmbienceSound();
        sounds->PlayBGM();
    });
    AfterReal(2, [self = Ref(this)] {
        if (self) self->ShowPlayoffSeedBonus();
    });
}

// Switches the offers beside the court on or off together; each one also needs its own condition
// to be shown.
void PanelIngame::ShowOffers(bool on) {
    SetShown(ShopBtn, on);
    SetShown(SpecialMission, on && Data::SpecialMission.isActivate);
    const auto& missions = Data::LeagueMission;
    // An empty list counts as done.
    const bool done = std::ranges::all_of(missions.list, [](const auto& mission) { return mission->acquired; });
    // The stored number is the league for which the user has been greeted, or -1 if there is none.
    // The panel stays away only when this league is stored and all its missions are acquired; a
    // new league brings it back even without open missions.
    const bool greeted = Preferences::Int("PrevSeaonLeague", -1) == Data::League.league;
    SetShown(LeagueMissionPanel, on && missions.isLoaded && !(greeted && done));
    // The guide's screen is made only when it is to be shown; hiding it doesn't need one.
    if (guideMission.place && (!on || Screens::Make(*guideMission.place))) {
        guideMission.place->SetActive(on);
        UpdateGuideMission();
    }
}

void PanelIngame::UpdateGuideMission() {
    if (guideMission.place) guideMission.place->Send("Init");
}

/// The best of the season begin the playoffs a little fresher.
void PanelIngame::ShowPlayoffSeedBonus() {
    if (GameInfo::gameType != GameType::Playoff || !Match().me.bPlayoffStaminaBonus) return;
    ShowFor(playoffSeedBonus, 3);
    // The start of the flight is read now, while the notice is up, and the cards are held by
    // reference. Each card that gets an icon sees it fly to its stamina gauge.
    AfterReal(1, [cards = players, from = playoffSeedBonus->GetBelow<Image>()->Middle()] {
        for (const Ref<PlayerThum>& card : cards) {
            Ref<Object> icon = card ? Rewards::TakeIcon("battery", {from, 0}) : nullptr;
            if (!icon) continue;
            const glm::vec3 place(card->guageStamina->Middle(), 0);
            Sequence()
                .Then(MoveWorldTo(icon.Get(), place, 0.5f).With(Ease::InCubic))
                .Call([icon, place] {
                    // The icon is borrowed from Rewards and has to be handed back once it has
                    // landed.
                    Rewards::GiveIcon(icon.Get());
                    auto* pools = Find<ObjectManager>();
                    auto* hub = Find<MainUIManager>();
                    if (pools && hub) pools->ActivateObject("FxRingSingleFast", place, 1, hub->effectPanel.Get());
                })
                .Real();
        }
    });
}

// ---------------------------------------------------------------- Score and news

void PanelIngame::UpdatePosetion() {
    // The possession being played counts as left. Of 10 there are 10 left in the first and 1 in
    // the tenth; the clamp keeps the figure at 0 once the counter has passed the total.
    const int total = IngameInfo::totalPosetion, left = std::clamp(total - IngameInfo::posetion + 1, 0, total);
    txtQuater->Set(QuaterText("Q{0}"));
    txtPosetion->Set(Format("{0} / {1}", left, total));
    imgPosetionGuage->SetPart(total > 0 ? float(left) / float(total) : 0);
}

// Both scores are rewritten each time; bMe only chooses which of them jumps.
void PanelIngame::UpdatePoint(bool bUseAnimation, bool bMe) {
    txtMyPoint->Set(std::to_string(Match().me.point));
    txtOtherPoint->Set(std::to_string(Match().other.point));
    if (bUseAnimation) kuUtil::DOBigToSmall(&(bMe ? txtMyPoint : txtOtherPoint)->object(), 0.5f, -0.5f, 0.5f);
}

// An empty value means that neither club has the ball, and hides both marks.
void PanelIngame::ShowBallSide(std::optional<bool> me) {
    SetShown(ScoreTrinkleMeImg, me && *me);
    SetShown(ScoreTrinkleOppImg, me && !*me);
}

void PanelIngame::ShowNoticeGameInfo() {
    // A second loop would write into the same text and upset the turns of five seconds.
    noticeLoop.Stop();
    noticeLoop = NoticeLoop();
}

Routine PanelIngame::NoticeLoop() {
    for (;;) {
        txtNoticeGameInfo->Set(Kind());
        co_await RealSeconds(5);
        txtNoticeGameInfo->Set(Record());
        co_await RealSeconds(5);
    }
}

// Types 1 to 3 pick the lines in this order, and others are ignored, leaving the last notice as it
// is. The user's men are named in green, the rivals' in red.
void PanelIngame::ShowNotice(Player& player, int type, int point) {
    constexpr const char* lines[] = {"GAME_REPORT_0006", "GAME_REPORT_0001", "GAME_REPORT_0002"};
    if (type < 1 || type > int(std::size(lines))) return;
    const std::string name = Format("<color={0}>{1}</color>", player.IsUser() ? "#00ff00ff" : "#FF6C64FF",
                                    MatchTexts::ShortName(player.stat().NAME()));
    txtNotice->Set(Main(lines[type - 1], name, point));
    imgNotice->SetPicture(GameLook::Portrait(player.stat().ID));
    imgNoticeUniform->SetPicture(GameLook::Uniform(player.playInfo->emblem));
    SetShown(txtNotice, true);
    SetShown(faceNotice, true);
}

// Remembers the hoop and where it now is on the screen; LateFrame measures the camera's movement
// from there.
void PanelIngame::ShowScore(int point, Object& hoop) {
    scoredAt = &hoop;
    scoredPlace = Camera::Main()->ToScreen(hoop.WorldPosition());
    // The shift left from the last score would be added to the new one.
    overCourt->SetPosition(overCourt->RestingPlace());
    UIGood::ShowScore(point, hoop.WorldPosition(), {0, 30, 0}, overCourt.Get());
}

void PanelIngame::ShowNoticeDefense() {
    if (InClutchTime()) return;
    noticeDefense->SetActive(true);
    FlipIn(noticeDefense->Get<Element>());
}
void PanelIngame::CloseNoticeDefense() { noticeDefense->SetActive(false); }

// In clutch time this notice stays away, while ShowClutchEarning still shows its own, without
// decimals.
void PanelIngame::ShowPossessionEarning(uint64_t dollars) {
    if (!InClutchTime()) FlyDollars(possessionEarning, txtPossessionEarning, dollars, 2);
}
void PanelIngame::ShowClutchEarning(uint64_t dollars) { FlyDollars(clutchEarning, txtClutchEarning, dollars, 0); }

// Shows the sum for 1.5 seconds and lets coins fly from it after 0.5, while it can still be read.
// When the panel is hidden or a popup is open, the coin box is brought up to date at once instead.
void PanelIngame::FlyDollars(const Ref<Object>& notice, const Ref<Text>& text, uint64_t dollars, int decimals) {
    auto* hub = Find<MainUIManager>();
    if (!hub) return;
    if (!object().Active() || PopUpController::IsAnyOpen()) {  // the player looks at something else
        hub->UpdateCoinWithTarget();
        return hub->ShowCoinBoxFlash();
    }
    text->Set("+" + GameInfo::NumberToUnitString(dollars, decimals));
    // Over the stands, away from the basket: there is nothing else to watch.
    const glm::vec3 rests = earnings->RestingPlace();
    // The side is always opposite to dir, whatever the sign of the resting place: with an x of
    // 400, dir 1 gives -400 and dir -1 gives 400.
    earnings->SetPosition({-float(Find<PosetionManager>()->dir) * std::abs(rests.x), rests.y, rests.z});
    ShowFor(notice, 1.5f);
    AfterReal(0.5f, [notice, hub = Ref(hub), sums = earnings] {
        if (!hub || !notice || !sums) return;
        const float below = sums->Get<Element>()->Corners()[0].y - 70 * sums->WorldScale().y;  // they stay readable
        const glm::vec2 place(notice->GetBelow<Image>()->Middle().x, below);
        hub->AnimationGet(Data::RewardType::Dollar, place, 5, {}, true, false);
    });
}

void PanelIngame::ShowSkipped(int possessions, int me, int other) {
    txtSkipped->Set(Format("{0} {1}", possessions, Main("INFOTEXT_GAMEPLAYING_00")));
    txtSkippedMine->Set(MatchTexts::Signed(me));
    txtSkippedTheirs->Set(MatchTexts::Signed(other));
    constexpr float aside = 1500;
    Object* banner = skipped.Get();
    Tween::KillOf(banner);
    banner->SetActive(true);
    // The banner leaves to the right and is never moved back, so each showing has to begin again
    // 1500 units left of its resting place. It takes 1.5 seconds to come, rests for 1 and leaves
    // in 1.5; the court isn't free until it is switched off.
    banner->SetPosition(banner->RestingPlace() - glm::vec3(aside, 0, 0));
    Sequence()
        .Then(MoveBy(banner, {aside, 0, 0}, 1.5f))
        .Wait(1)
        .Then(MoveBy(banner, {aside, 0, 0}, 1.5f).With(Ease::In))
        .Call([place = skipped] { SetShown(place, false); })
        .Owner(banner);
}

void PanelIngame::ShowSkill(Player& player) {
    if (!InClutchTime())
        SkillProductionActive->Show(player, player.stat().SkillName(), GameLook::Skill(player.stat().S_SKILL));
}

void PanelIngame::ShowSetPlay(Player& shooter, const Data::SetPlayInfo& play) {
    if (!InClutchTime()) SetPlayProductionActive->Show(shooter, play.Name(), GameLook::SetPlay(play.id));
}

void PanelIngame::HideBanners() {
    SetShown(SkillProductionActive, false);
    SetShown(SetPlayProductionActive, false);
}

// The name is kept up to date even while the property hides it.
void PanelIngame::TestUpdatePosetionText(const std::string& name) {
    const GameProperty* property = GameInfo::Property();
    txtTestPosetion->Set(name);
    SetShown(txtTestPosetion, property && property->bShowCurrentPossessionName);
}

// ---------------------------------------------------------------- Cards

PlayerThum* PanelIngame::CardOf(const Player& player) const {
    for (const auto* cards : {&players, &subPlayerThums})
        for (const Ref<PlayerThum>& card : *cards)
            if (card->player == &player) return card.Get();
    return nullptr;
}

// Seats the men by slot, as far as there are both cards and men. Cards whose man hasn't changed
// keep their setup and get only fresh stamina and points. Skills are shown for the five and hidden
// on the bench.
void PanelIngame::SetPlayers() {
    const PlayInfo& me = Match().me;
    const auto seat = [](const std::vector<Ref<PlayerThum>>& cards, const std::vector<Ref<Player>>& men) {
        for (size_t slot = 0; slot < std::min(cards.size(), men.size()); slot++) {
            PlayerThum& card = *cards[slot];
            if (card.player != men[slot]) card.RenewalInit(*men[slot]);
            card.UpdateStamina();
            card.UpdatePoint();
        }
    };
    seat(players, me.players);
    seat(subPlayerThums, me.subPlayers);
    for (const Ref<PlayerThum>& card : players) card->UpdateSkill();
    for (const Ref<PlayerThum>& card : subPlayerThums) card->HideSkillIcon();
}

/// It comes up from behind the five for a moment.
void PanelIngame::ShowBench() {
    Object* bench = panelSubPlayers.Get();
    // The bench stays active for the whole 1.6 seconds of its visit, so several changes at once
    // share one movement.
    if (bench->OwnActive()) return;
    constexpr glm::vec3 below(0, -250, 0);
    bench->SetActive(true);
    bench->SetPosition(bench->RestingPlace() + below);
    Sequence()
        .Then(MoveBy(bench, -below, 0.3f))
        .Wait(0.5f)
        .Call([] { GameSound::Play("WHOOSH-BAT-SWING3-HI"); })
        .Wait(0.5f)
        .Then(MoveBy(bench, below, 0.3f).With(Ease::In))
        .Call([place = panelSubPlayers] { SetShown(place, false); });
}

// The two cards are looked up before SetPlayers reseats them, since afterwards the men would be
// found in other slots. The swap waits 0.5 seconds, when the bench has risen, and both cards then
// spring in with their new men. The match must have exchanged the two by then, as SetPlayers reads
// its lists.
void PanelIngame::ShowChangeSubPlayers(Player& leaving, Player& entering) {
    const Ref<PlayerThum> out = CardOf(leaving), in = CardOf(entering);
    if (!out || !in) return;
    for (const Ref<PlayerThum>& card : {out, in}) card->HideSkillIcon();
    ShowBench();
    After(0.5f, [=, self = Ref(this)] {
        if (!self || !out || !in) return;
        self->SetPlayers();
        for (const Ref<PlayerThum>& card : {out, in}) SpringIn(card->object(), 0);
    });
}

// ---------------------------------------------------------------- Packs

void PanelIngame::OnPurchasePopup() {
    auto* hub = Find<MainUIManager>();
    const auto& offers = Data::ShopEventNewInfo;
    const auto& pass = Data::BattlePass;
    GameSound::Play(GameSound::click);
    if (offers.starterPack.isAvailable) return hub->Open(hub->popupPackProduct);
    if (offers.superPack.isAvailable) return hub->Open(hub->popupSuperProduct);
    if (!pass.IsDia() && !pass.IsPremium()) return hub->Open(hub->popupallBattlePass);
    if (offers.ultraPack.isAvailable) return hub->Open(hub->popupUltraPackProduct);
    if (offers.legendPack.isAvailable) return hub->Open(hub->popupAllInOneProduct);
    if (offers.basketBallPack.isAvailable && offers.basketBallPack.level == 1)
        return hub->Open(hub->popupBasketProduct);
    if (offers.trainingPack.isAvailable && offers.trainingPack.level == 1) return hub->Open(hub->popupTrainProduct);
    if (offers.curePack.isAvailable && offers.curePack.level == 1) return hub->Open(hub->popupHealProduct);
    hub->MoveToShop(2);
}
