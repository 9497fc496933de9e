/*
 * Keeps the card of a man on the court up to date and carries out the taps on it. RenewalInit
 * binds the card to a player and clears what the last one left; the update functions then read his
 * condition, his side and the present play. ShowTap works out what a tap would do and keeps it in
 * `does`, which UseSkill obeys, so that a tap does what the card has shown. Rewards, outcomes and
 * late taps are timed against Clock::realNow, and the moments are kept in fields that both sides
 * read.
 */
#include "game/people/PlayerThum.h"

#include "engine/canvas/Motions.h"
#include "game/core/Format.h"
#include "game/core/GameLook.h"
#include "game/core/Known.h"
#include "game/core/kuJsonTable.h"
#include "game/core/ObjectManager.h"
#include "game/core/ScreenParts.h"
#include "game/core/Tour.h"
#include "game/court_player/CourtPlay.h"
#include "game/court_player/Player.h"
#include "game/court_player/PlayInfo.h"
#include "game/match/Huddle.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/people/MatchTexts.h"
#include "game/people/PlayerFace.h"

namespace {
constexpr const char* fire = "FX_FireOn_GUI";

/// The first shot of a new leader is his, unless the user taps somebody else.
bool LeadsOff(const Player& who) {
    const PlayInfo& side = *who.playInfo;
    // Without leadsOff neither counts. With it, he is either the man his side waits for or the one
    // already asked in the present play.
    return side.leadsOff && (side.awaited == &who || Manager().stagePosetion.asked == &who);
}

// Compares addresses, so it asks about this very man and not about one with the same record.
bool Sits(const Player& who) { return std::ranges::count(who.playInfo->subPlayers, &who, &Ref<Player>::Get) > 0; }
}  // namespace

void PlayerThum::RenewalInit(Player& who) {
    // Has to come first, as the update functions below read the man from this field.
    player = &who;
    RenewalInit(*who.data, who.playInfo->emblem);
    SetShown(skillIcon, who.stat().S_SKILL > 0);
    if (who.stat().S_SKILL > 0) {
        Put(skillIcon, GameLook::Skill(who.stat().S_SKILL));
        Put(skillPoint, std::to_string(who.condition.SkillPoint()));
    }
    // The traces of the former man go before the new state is shown. SkillFxOff must precede
    // SkillFxOn, which does nothing while the card still holds a fire.
    HideSkillIcon();
    SkillFxOff();
    if (who.condition.fxSkill || !who.condition.skillPosetions.empty()) SkillFxOn();
    // A fill still running for the former man would go on moving the gauge after it has been set.
    charging.Kill();
    if (skillGauge) skillGauge->SetPart(Charge());
    UpdatePoint();
    UpdateStamina();
    UpdateLead();
}

void PlayerThum::RenewalInit(const VX::Data::Player& card, int emblem, bool own) {
    PlayerFace{.portrait = thum,
               .shirt = thumUniform,
               .ground = bg,
               .frame = frame,
               .name = playerName,
               .rating = playerOverall,
               .position = position,
               .trained = txtRanking,
               .capitals = true,
               .withoutFirst = true}
        .Show(card, emblem);
    // The training is only shown for a card that the caller calls its own, and even then not in
    // the first rank.
    SetShown(rank, own && IsTrained(card));
    SetShown(fatigue, card.condition == VX::Data::PlayerCondition::Fatigue);
    SetShown(injury, card.condition == VX::Data::PlayerCondition::Injury);
    ALLStatsMaxLevelChangeStars(stars, redStars, card);
}

// ---------------------------------------------------------------- While he plays

void PlayerThum::UpdateChangeTeam() {
    if (player) Put(thumUniform, GameLook::Uniform(player->playInfo->emblem, player->playInfo->away));
}

void PlayerThum::UpdateStamina() {
    if (!player || !guageStamina) return;
    const float part = player->condition.StaminaRatio();
    // An old fill must stop first, or it would overwrite the new value in the next frames.
    refreshing.Kill();
    // Stamina that comes back flows in over 1.6 seconds; stamina that is lost is shown at once.
    if (part > guageStamina->Part())
        refreshing = Play(FillTo(guageStamina.Get(), part, 1.6f));
    else
        guageStamina->SetPart(part);
    guageStamina->SetPicture(player->condition.IsTired() ? "fill-loss" : "fill-gain");
    UpdateMark();
}

/// A charged card is golden, and that of a called man burns: that says enough.
void PlayerThum::UpdateMark() {
    if (!player || !watchedSign) return;
    const bool called = !player->condition.skillPosetions.empty() || player->condition.fxSkill;
    // The mark gives way to the stronger signs of a called man or a ready skill, so this runs
    // again whenever one of them changes.
    SetShown(watchedSign, isWatched && !called && !IsReady());
}

void PlayerThum::UpdatePoint() {
    const int points = player ? player->playerPoint : 0;
    Put(point, points ? MatchTexts::Points(points) : "");
}

void PlayerThum::UpdateLead() {
    if (!player || !leaderSign) return;
    SetShown(leaderSign, player->playInfo->leader == player);
    // Copied from the card and not from the record, so that it is written in the same way,
    // shortened and in capitals.
    txtLeads->Set(playerName->Get());
    // The user hears of it while his side attacks: then a tap can give the shot to another man.
    const bool attacks = !Manager().IsPosetionEnded() && CourtPlay::Get().Attacks(*player);
    const bool before = isWatched;
    // The mark can begin only while his side attacks, but once there it also stays through the
    // defence, as long as Huddle still has him watched. This keeps it from blinking with each
    // change of the ball.
    isWatched = !Sits(*player) && Huddle::IsWatched(*player) && (before || attacks);
    if (isWatched && !before && !IsReady()) Say("WATCHED");
    const bool tires = player->playInfo->leader == player && player->condition.IsTired();
    const bool tellsTired = tires && !saidTired && attacks && !IsReady() && !Answers();
    // He is reported once for each time he tires as leader. If he tires in defence, nothing is
    // said yet; the next attack brings the words and sets the flag, and later calls stay silent
    // until he has recovered or no longer leads.
    saidTired = tires && (saidTired || tellsTired);
    if (tellsTired) Say("TIRED_LEADS");
    UpdateMark();
}

float PlayerThum::Charge() const {
    constexpr float almost = 0.75f;
    // The gauge stops short of its end until the skill is really full: a ratio of 0.8 shows 0.6,
    // one just below 1 shows about 0.75, and 1 shows 1. So a nearly full bar can't be mistaken for
    // a full one.
    const float part = player->condition.SkillRatio();
    return part < 1 ? almost * part : 1;
}

void PlayerThum::UpdateSkill() {
    if (!player || !skillGroup) return;
    if (isQuiet || Sits(*player)) return HideSkillIcon();
    // The gauge waits while a sign covers it or a reward is being shown. Nothing is lost by that,
    // since the next call after it compares with the charge again.
    if (skillGauge && skillGauge->Part() != Charge() && !IsBarCovered() && Clock::realNow > rewardedUntil) {
        charging.Kill();
        charging = Play(FillTo(skillGauge.Get(), Charge(), 0.3f));
    }
    // The group appears only with a full skill; whether it may be used now is settled afterwards.
    skillGroup->SetActive(player->condition.SkillRatio() >= 1);
    CheckSkillArrowOnOff();
}

bool PlayerThum::IsBarCovered() const {
    return std::ranges::any_of(tappedSigns, [](const Ref<Element>& sign) { return sign->object().Active(); });
}

void PlayerThum::ShowReward() {
    constexpr float grows = 0.6f, seen = 0.9f;
    isRewarded = false;
    // Nothing is celebrated when the skill is ready or the charge hasn't grown; then the gauge is
    // brought in line in the usual way.
    if (IsReady() || skillGauge->Part() >= Charge()) return UpdateSkill();
    charging.Kill();
    charging = PlayReal(FillTo(skillGauge.Get(), Charge(), grows));
    PlayReal(PunchScale(&skillBar->object(), glm::vec3(0.2f), grows));
    // The growth takes 0.6 of these 0.9 seconds, which leaves 0.3 to look at it. Until then
    // UpdateSkill leaves the gauge alone and ShowTap offers nothing.
    rewardedUntil = Clock::realNow + seen;
}

void PlayerThum::CheckSkillArrowOnOff() {
    // With automatic skills the card never asks for a tap, and in quiet times neither.
    const bool calls = player && !player->playInfo->bAutoSkill && !isQuiet;
    SetReady(calls && player->condition.IsAvailableSkill());
}

void PlayerThum::SetQuiet(bool quiet) {
    // Set before the updates, which read it: UpdateSkill hides the skill when it is quiet and
    // brings it back otherwise.
    isQuiet = quiet;
    SetShown(fxLayer, !quiet);
    UpdateMark();
    UpdateSkill();
}

void PlayerThum::ShowTap(const Tap& tap) {
    using enum TapDoes;
    if (!player || !tapShoot) return;
    const Condition& man = player->condition;
    const bool usesSkill = man.SkillRatio() >= 1 || !man.skillPosetions.empty() || man.fxSkill;
    const bool hasLeft = Sits(*player);  // the card is about to become that of the man who replaces him
    // What a tap could do for this man before anything stands in its way. A skill has its own
    // signs and leaves no ordinary offer.
    const TapDoes could = usesSkill || hasLeft ? Nothing : tap.does;
    const bool tapped = tap.man && tap.man->index == player->index && !hasLeft;
    const StagePosetion& stage = Manager().stagePosetion;
    const bool isDue = HasSetPlay() || LeadsOff(*player);  // a tap would put it off, or change nothing
    // A defender is asked for with CanSend, a shooter with IsFree; with nothing to do he isn't
    // free either.
    const bool isFree =
        could == Defend ? Manager().offers.CanSend(*player) : could == Shoot && Manager().offers.IsFree(*player);
    // Must run before the next line, which reads the isNext that is set here.
    ShowNext(!IsReady() && IsNext());
    const bool isOut = tap.man || isDue || isNext || !isFree || Clock::realNow < rewardedUntil;
    const TapDoes now = isOut ? Nothing : could;
    // The time of the change is noted only when the offer differs. If the card has just lost its
    // shot because the match offers nothing any more, a tap in the next moment counts as too late.
    if (std::exchange(does, now) != now) ChangeTap(tap.does == Nothing && !usesSkill);
    SetShown(tapShoot, does == Shoot);
    SetShown(tapDefend, does == Defend);
    // His sure shot stands there only while a tap would bring it in the present attack or the very next one.
    const PosetionManager& match = Manager();
    const bool isOurNext = IngameInfo::posetion == 0 || (match.IsPosetionEnded() && match.freeThrowCount == 0);
    // Only the transparency changes here. Whether the arrow is active is up to SetReady, so a
    // ready skill stays ready while it can't be seen.
    skillArrow->Get<Element>()->SetAlpha((match.IsPlayerTurn() ? match.MayChange() : isOurNext) ? 1 : 0);
    SetShown(point, does == Nothing && !IsReady());
    // He also counts as the shooter when the play is his by plan and the user has tapped nobody.
    const bool shoots = IsSkillOn() || (could == Shoot && (tapped || (isDue && !tap.man)));
    // outcomeUntil above 0 means that a result is on the card. It ends with its time, or sooner
    // when a new tap is on offer.
    const bool ends = outcomeUntil > 0 && (Clock::realNow > outcomeUntil || tap.does != Nothing);
    if (ends) {
        outcomeUntil = 0;
        for (const Ref<Element>& sign : tappedSigns) sign->SetLook("plate-won");
    }
    // While a result stands there, the signs aren't touched; otherwise it would vanish with the
    // play that it belongs to.
    if (outcomeUntil == 0) {
        SetShown(shooterSign, shoots && !isNext);
        SetShown(defenderSign, tapped && could == Defend);
    }
    // Comes after the signs have been set anew, because a covered bar wouldn't be filled.
    if (ends) isRewarded ? ShowReward() : UpdateSkill();
    if (does == Shoot || shoots)
        ShowOdds(true);
    else if (does == Defend || (tapped && stage.guarded))
        ShowOdds(false);
    ShowCost();
}

void PlayerThum::ShowOutcome(bool won) {
    constexpr double seen = 1.5, untilReward = 0.6;
    for (const Ref<Element>& sign : tappedSigns) {
        if (!sign->object().Active()) continue;
        isRewarded = won && IngameInfo::IsFirst();
        // A result that brings a reward makes way for it after 0.6 seconds, others stay for 1.5.
        // When no sign is active, nothing is timed and the card goes on as before.
        outcomeUntil = Clock::realNow + (isRewarded ? untilReward : seen);
        sign->SetLook(won ? "plate-won" : "plate-lost");
        PlayReal(won ? PunchScale(&sign->object(), glm::vec3(0.4f), 0.6f)
                     : PunchPosition(&sign->object(), {14, 0, 0}, 0.5f));
    }
}

void PlayerThum::ShowNext(bool next) {
    // Only the change from no to yes is answered with a beat; repeated calls are silent. It comes
    // first because it sets nextUntil, which decides on the sign below.
    if (std::exchange(isNext, next) != next && next) AnswerNext();
    SetShown(nextSign, next && (isQuiet || Manager().IsPlayerTurn() || Clock::realNow < nextUntil));
}

void PlayerThum::AnswerNext() {
    constexpr double read = 1.5;
    nextUntil = Clock::realNow + read;
    PlayReal(PunchScale(nextSign.Get(), glm::vec3(0.3f), 0.5f));
}

bool PlayerThum::IsSkillOn() const {
    const StagePosetion& stage = Manager().stagePosetion;
    return stage.IsSkill() && stage.shotPlayer == player && !Manager().IsPosetionEnded();
}

bool PlayerThum::HasSetPlay() const {
    const StagePosetion& stage = Manager().stagePosetion;
    return stage.isSetPlay && stage.shotPlayer == player;
}

/// The next attack is that of this man's skill, or he was tapped too late for the present one and nobody has been
/// called since.
bool PlayerThum::IsNext() const {
    const PosetionManager& match = Manager();
    const bool called = !player->condition.skillPosetions.empty();
    if (match.asksWho || (isQuiet && !called)) return false;  // in a break he sees that his call still holds
    // True between the first play and the last one: of 20 plays, from 1 to 19. After the last
    // there is no next attack to keep him for.
    const bool goesOn = IngameInfo::posetion > 0 && IngameInfo::posetion < IngameInfo::totalPosetion;
    const bool isLate = goesOn && !(match.IsPlayerTurn() && match.MayChange());
    const PlayInfo& side = *player->playInfo;
    // A called skill comes before an ordinary tap: the late man has to be the one awaited, and no
    // skill may be waiting on his side.
    return called || (isLate && side.awaited == player && side.skillPlayers.empty());
}

void PlayerThum::ChangeTap(bool hasGone) {
    meantSince = Clock::realNow;
    // A lost offer is held against the user's tap only if he had a choice, not when a called or
    // automatic skill has taken the play.
    isMissed = hasGone && player && !player->playInfo->HasCalledSkill() && !player->playInfo->bAutoSkill;
}

void PlayerThum::ShowCost() {
    using enum TapDoes;
    const Condition& man = player->condition;
    // The two bars tell the cost by their difference: with 0.6 now and 0.5 afterwards, the action
    // takes a tenth of his stamina.
    const float left = does == Nothing ? 0 : man.RatioAfter(does == Shoot ? man.ShotCost() : Condition::sprint);
    SetShown(tapCost, does != Nothing);
    SetShown(tapLeaves, left > 0);
    if (does == Nothing) return;
    tapCost->SetPart(man.StaminaRatio());
    tapLeaves->SetPart(left);
}

int PlayerThum::Percent(float odds) { return int(std::lround(100 * StagePosetion::Told(odds))); }

void PlayerThum::ShowOdds(bool shoots) {
    const StagePosetion& stage = Manager().stagePosetion;
    Offers::Offer told;
    // A play that is already settled is told from the stage, with certain odds for a skill.
    // Everything else is an offer that the user may still take.
    if (shoots && (IsSkillOn() || HasSetPlay()))
        told.points = stage.Worth(), told.odds = IsSkillOn() ? 1 : stage.Promised();
    else
        told = Manager().offers.Get(*player);
    const int percent = Percent(told.odds);
    const std::pair now(told.points, percent);
    // The texts are written only when the points or the rounded percentage have changed, as this
    // is asked again with each ShowTap.
    if (std::exchange(odds, now) == now) return;
    const std::string text = Format("{0}%", percent);
    if (shoots) return TellShot(std::to_string(told.points), text);
    for (const Maybe<Object>& sign : {tapDefend, defenderSign})
        sign->GetBelow<Text>()->Set(stage.guarded ? kuJsonTable::getLocalData("Tuto_Lang", "PLANNED") : text);
}

void PlayerThum::TellShot(const std::string& points, const std::string& falls) {
    for (const Ref<Text>& sign : txtPoints) sign->Set(points);
    for (const Ref<Text>& sign : txtOdds) sign->Set(falls);
}

void PlayerThum::ShowChance(bool asked) {
    const bool called = player && !player->condition.skillPosetions.empty();
    const bool ready = called || (player && player->condition.IsSkillReady());
    // Once a skill has been called, the question stands only on the card of the man who was
    // called.
    if (Match().me.HasCalledSkill()) asked = asked && called;
    if (asked && !isAsked) isMissed = false;  // a tap now answers the question
    isAsked = asked;
    // Two points for a side that is 3 behind leave -1, so the sign says that it is still 1 behind.
    // A result of 0 speaks of overtime, and a lead shows no sign.
    const int lead = ready ? Match().Lead() + player->condition.SkillPoint() : 0;  // after his shot
    const bool isTooLittle = asked && ready && lead <= 0;
    SetShown(unsureSign, isTooLittle);
    if (!unsureSign || !isTooLittle) return;
    unsureSign->GetBelow<Text>()->Set(lead < 0 ? kuJsonTable::getLocalFormatData("Main_Lang", "INFOTEXT_BEHIND", -lead)
                                               : kuJsonTable::getLocalData("Main_Lang", "INFOTEXT_OVERTIME"));
}

void PlayerThum::HideSkillIcon() {
    SetShown(skillGroup, false);
    SetShown(refusal, false);
    ShowChance(false);
    SetReady(false);
}

/// The card beats like a heart until it is tapped. While a tap would do nothing, as when another man has been called, a
/// charged skill is only a faint frame.
void PlayerThum::SetReady(bool ready) {
    if (!skillArrow) return;
    // Compares with the old state, so it has to come before the arrow is switched. A skill that
    // stops being ready counts as an offer that has gone.
    if (ready != IsReady()) {
        ChangeTap(!ready);
        SetShown(refusal, false);
    }
    skillArrow->SetActive(ready);
    SetShown(skillOffer, ready);
    if (skillGroup) skillGroup->Get<Element>()->SetAlpha(ready ? 1 : 0.3f);
    UpdateMark();
    // A beat that is running isn't begun again, and a card at rest isn't scaled back a second
    // time.
    if (ready == beating.Running()) return;
    Object* card = &object();
    beating.Kill();
    if (ready)
        beating = Sequence()
                      .Then(ScaleTo(card, glm::vec3(1.1f), 0.16f))
                      .Then(ScaleTo(card, glm::vec3(1.04f), 0.5f))
                      .Wait(0.9f)  // a card that moves is painted anew in each frame
                      .Loops(-1)
                      .Real()
                      .Owner(card);
    else
        PlayReal(ScaleTo(card, glm::vec3(1), 0.15f));
}

void PlayerThum::SkillFxOn() {
    UpdateMark();
    auto* pools = Find<ObjectManager>();
    // One card holds at most one fire, and only for a man whose own condition says that he burns.
    if (fxSkill || !fxLayer || !pools || !player || !player->condition.fxSkill) return;
    fxSkill = pools->ActivateObjectLocalPos(fire, {}, 0, fxLayer.Get());
    if (fxSkill) fxSkill->SetScale(1);  // the card may just be growing
}

void PlayerThum::SkillFxOff() {
    UpdateMark();
    // The fire goes back to the pool it came from. The field is emptied afterwards, so that the
    // next one can be lit.
    if (auto* pools = Find<ObjectManager>(); pools && fxSkill) pools->PushObject(fire, fxSkill.Get());
    fxSkill = nullptr;
}

void PlayerThum::Say(const char* text) {
    // A new message replaces the one still on show, as both use the same text.
    txtRefusal->Set(kuJsonTable::getLocalData("Tuto_Lang", text));
    ShowFor(refusal, 1.5f);
}

void PlayerThum::UseSkill() {
    using enum TapDoes;
    constexpr double moment = 1;      // so long the user may think that the offer still stands
    constexpr double reaction = 0.3;  // a user who taps sooner has meant what a tap did before
    if (!player || isQuiet) return;
    const double since = Clock::realNow - meantSince;
    // The flag is cleared by the first tap, whether or not a second has passed, so a late tap is
    // answered at most once.
    if (std::exchange(isMissed, false) && since < moment) {
        PlayReal(PunchPosition(&object(), {14, 0, 0}, 0.5f));
        return Say("TOO_LATE");
    }
    if (since < reaction) return;
    const PlayInfo& side = *player->playInfo;
    Player& plays = *side.players.at(size_t(player->index));  // the man may just have come on, ready as well
    Condition& man = plays.condition;
    // The order of these checks is the order of importance: a usable skill first, then a call that
    // already holds, then the reasons for a refusal, and an ordinary shot or defence last.
    if (man.IsAvailableSkill()) return man.UseSkill();
    if (isNext) return AnswerNext();
    // A man who has been called or already burns needs no further answer.
    if (!refusal || !man.skillPosetions.empty() || fxSkill) return;
    // His skill is full, but his side has called one, and only one can wait at a time.
    if (man.SkillRatio() >= 1 && side.HasCalledSkill()) return Say("ONE_AT_A_TIME");
    if (does == Nothing) {  // a tired man can shoot, but not run at a rival
        const bool mayBoost = !side.bStaminaBoost && !IngameInfo::IsBreakNear() && !Tour::IsOn();
        const bool boosts = mayBoost && Known::Has(Known::StaminaBoost);
        const Tap tap = Manager().TapNow();
        if (tap.does != Nothing && !tap.man) PlayReal(PunchPosition(&object(), {0, -10, 0}, 0.4f));  // he rests
        // An explanation follows only for a tired man who can't shoot, while nobody has been
        // tapped and there is still time to act on it. Other taps without effect stay unexplained.
        if (!man.IsTired() || tap.does == Shoot || tap.man || IngameInfo::IsLastMinute()) return;
        // The boost is suggested only if the user knows it and it could be used now; otherwise the
        // advice is to tap another man, and only in defence.
        if (boosts || tap.does == Defend) Say(boosts ? "TIRED_TAP_STAMINA" : "TIRED_TAP_OTHER");
        return;
    }
    // Kept from before the action, so that it tells how he was when the user chose him.
    wasTired = man.IsTired();
    // Reads `does` before the next line clears it, to beat the sign that was tapped.
    PlayReal(PunchScale((does == Shoot ? tapShoot : tapDefend).Get(), glm::vec3(0.3f), 0.4f));
    // The offer is taken back in the same step, so a second quick tap finds nothing to do until
    // ShowTap makes a new one.
    std::exchange(does, Nothing) == Shoot ? Manager().Ask(plays) : Manager().Send(plays);
}
