/*
 * Hangs names and a speech bubble over players on the screen, and moves the bar of the clutch time
 * page. Names and bubble share Hang, which projects a place on the player's body, hides the mark
 * where that can't be seen and lifts it over marks in its way. Following a player and placing the
 * mark are separate steps: Follow, Speak and Hush only choose him, and the next Place shows the
 * result. The order of the Place calls matters, since a mark steps over the others where they
 * stand at that moment.
 */
#include "game/match_screens/CourtLabels.h"

#include "engine/canvas/Motions.h"
#include "engine/canvas/Screens.h"
#include "engine/core/Loop.h"
#include "engine/world/Camera.h"
#include "game/core/Chance.h"
#include "game/core/PopUpController.h"
#include "game/court_player/Player.h"
#include "game/match/Ball.h"
#include "game/match/Character_Base.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match_screens/MatchTexts.h"

namespace {

glm::vec2 SizeOf(const Object& mark) { return mark.Get<Element>()->Size() * glm::vec2(mark.WorldScale()); }

/// Over that place of his body; hidden when he stands behind a panel or outside the picture. Answers where that place
/// is on the screen.
glm::vec2 Hang(Object& mark, const Ref<Player>& player, Ref<Object> Character_Base::*anchor, const CourtSight* sight,
               std::initializer_list<const Component*> others) {
    const Camera* camera = Camera::Main();
    const bool known = sight && !PopUpController::curOpenPopup && camera && player && player->object().Active() &&
                       player->character && player->character.Get()->*anchor;
    glm::vec2 place(0);
    if (known) place = camera->ToScreen((player->character.Get()->*anchor)->WorldPosition());
    const float width = float(Screens::Shared().width);
    // The body's own place decides, not the mark's. The upper limit isn't tested, because the mark
    // is drawn down below it further on.
    const bool shown = known && place.x > 0 && place.x < width && place.y > sight->low;
    mark.SetActive(shown);
    if (!shown) return place;

    // Keeps the place before it is shifted; the bubble's tail has to point there.
    const glm::vec2 body = place, size = SizeOf(mark);
    const float nearest = size.x / 2 + width / 90;  // to the screen's edge
    // On a screen 1800 wide, a mark 200 wide has nearest = 120, so its middle stays between 120
    // and 1680. The inner max keeps the bounds in order for a mark wider than the screen, as
    // std::clamp demands.
    place.x = std::clamp(place.x, nearest, std::max(width - nearest, nearest));
    place.y = std::min(place.y, sight->high - size.y);
    for (const Component* other : others) {
        if (!other->object().OwnActive()) continue;
        const glm::vec2 there = other->object().WorldPosition(), its = SizeOf(other->object());
        const bool beside = std::abs(there.x - place.x) >= (its.x + size.x) / 2;
        // Positions are the middle of a mark's lower edge. A mark at height 500, 40 high, meets
        // one at 520 that is 30 high and moves up to 550.
        if (!beside && place.y < there.y + its.y && there.y < place.y + size.y) place.y = there.y + its.y;
    }
    mark.SetWorldPosition({place, 0});
    return body;
}

}  // namespace

// ---------------------------------------------------------------- Names

void CourtLabel::Follow(Player* player) {
    who = player;
    Put(txtName, player ? MatchTexts::ShortName(player->stat().NAME()) : "");
}

void CourtLabel::Place(const CourtSight* sight, std::initializer_list<const Component*> others) {
    Hang(object(), who, &Character_Base::NamePosition, sight, others);
    // Nobody watches a name while the ball is behind it.
    const Ref<Ball>& ball = Find<PosetionManager>()->stagePosetion.ball;
    // A label that Hang has left active also proves that there is a camera, which the lines below
    // use untested.
    if (!object().OwnActive() || !ball) return;
    constexpr float faint = 0.2f, quickness = 14;
    const glm::vec2 size = SizeOf(object()), middle = glm::vec2(object().WorldPosition()) + glm::vec2(0, size.y / 2);
    const glm::vec2 there = Camera::Main()->ToScreen(ball->object().WorldPosition());
    // How far the ball lies outside the plate on each axis, negative within it. With a plate of
    // 200 by 40 and the ball 120 to the right and 10 up, this is (20, -10); 20 is less than the
    // height of 40, so the name turns faint.
    const glm::vec2 off = glm::abs(there - middle) - size / 2.f;
    Element& plate = *object().Get<Element>();
    // Taken once, before the first fade; later the plate's alpha may be a faded one.
    if (full == 0) full = plate.Alpha();
    const float wanted = std::max(off.x, off.y) < size.y ? faint : full;
    // The exponent makes the fade independent of the frame rate: after 1/14 second about 37% of
    // the difference is left.
    plate.SetAlpha(std::lerp(wanted, plate.Alpha(), std::exp(-quickness * Clock::realDelta)));
}

// Follow isn't virtual, so a call through a CourtLabel pointer would leave the colour as it was.
void ShotPlayerName::Follow(Player* player) {
    CourtLabel::Follow(player);
    if (player && txtName) txtName->SetColour(player->IsUser() ? Colour() : Colour(1, 0.6f, 0.859f));
}

void ShotPlayerName::FollowBall(std::initializer_list<CourtLabel*> others) {
    const Ref<Ball>& ball = Find<PosetionManager>()->stagePosetion.ball;
    Player* holder = ball ? BallHandling::HolderOf(*ball) : nullptr;
    // While nobody holds the ball, the last holder's name stays.
    if (!holder || holder == who) return;
    // Keeps a man from being named twice. When A passes to B, the label that showed B takes A, or
    // is emptied if A is a guest.
    for (CourtLabel* other : others)
        if (other->who == holder) other->Follow(who && who->IsUser() ? who.Get() : nullptr);
    Follow(holder);
}

// ---------------------------------------------------------------- Talk

bool PlayerDialogueBox::IsDue(int quater, int posetion, bool me) {
    constexpr int round = 8;
    if (posetion <= round || quater > 4) return false;
    const int first = (quater % 2 == 1) == me ? 0 : 1;
    // In odd quarters the user's side is due at possessions 9, 17 and so on, the other side at 10
    // and 18; in even quarters it is the other way round.
    return (posetion - 1) % round == first;
}

void PlayerDialogueBox::Speak(bool me, const std::vector<Ref<Player>>& attackers) {
    const PosetionManager& manager = *Find<PosetionManager>();
    if (attackers.empty() || manager.bClutchTime || (me && manager.curPosetion && manager.curPosetion->isSetPlay))
        return;
    if (!IsDue(IngameInfo::quater, IngameInfo::posetion, me)) return Hush();
    if (silence.Running()) return;
    constexpr int lines = 39;
    selectedPlayer = RandomPick(attackers);
    txtDialogue->Set(kuJsonTable::getLocalData("Skill_Lang", Format("TALK_{0:D3}", kuUtil::Random(1, lines))));
    silence = AfterReal(3, [self = Ref(this)] {
        if (self) self->Hush();
    });
}

// Hides nothing itself: without a player, Hang switches the box off at the next Place.
void PlayerDialogueBox::Hush() { selectedPlayer = nullptr; }

void PlayerDialogueBox::Place(const CourtSight* sight, std::initializer_list<const Component*> others) {
    const glm::vec2 speaker = Hang(object(), selectedPlayer, &Character_Base::DialoguePosition, sight, others);
    constexpr float corner = 60;
    // Keeps the tail off the rounded ends: a box 400 wide at scale 1 lets it move 140 to either
    // side of the middle. A box too narrow for that holds it in the middle.
    const float reach = std::max(SizeOf(object()).x / 2 - corner * object().WorldScale().x, 0.f);
    const float middle = object().WorldPosition().x;
    tail->SetWorldPosition({std::clamp(speaker.x, middle - reach, middle + reach), tail->WorldPosition().y, 0});
}

// ---------------------------------------------------------------- Clutch time

void PanelClutchTime::WaitForPosetionsEnd() {
    progressBar->SetPart(0);
    // This tween and UpdateProgress move the same bar, so DoneWaitForPosetionsEnd has to stop it
    // before real progress is shown.
    moving = Play(FillTo(progressBar.Get(), 0.1f, 5));
}

void PanelClutchTime::UpdateProgress(float part) { progressBar->SetPart(part); }
