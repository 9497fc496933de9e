/*
 * Dresses a court for two clubs and moves what surrounds the ball: benches, rims, nets, shot
 * clocks and the crowd. Paint comes first, because it loads the pictures that Leap shows and sets
 * the mood to which Stir brings the stands back. StartClock has to load the clock faces before
 * LimitClock can show one. A running clock, leap or stir is killed before the next of its kind
 * starts, so that two never write to the same value.
 */
#include "game/match/Court.h"

#include "game/core/Chance.h"
#include "game/core/GameLook.h"
#include "game/core/kuUtil.h"
#include "game/core/Protocol.h"
#include "game/core/ScreenParts.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/PlayInfo.h"
#include "game/match/HallWords.h"
#include "game/records/PlayerStat.h"

namespace {

/// The crowd in the far stands: its colour, and how many of them cheer.
Surface& Crowd() { return *Surface::Of("crowd-strip", "arena"); }

constexpr float calm = 0.12f, thrilled = 0.55f;  // a few always have something to cheer for

}  // namespace

// Makes the body that Dress and ShowFace work on, so neither may be called before this has run.
void CourtSubPlayer::Created() {
    PlayerStat row;
    row.Load(looks);
    body = Character_Base::InitHeight(row.TYPE_HEIGHT, close ? Character_Base::Court : Character_Base::Bench);
    body->object().SetParent(&object(), false);
    body->InitFace(row.TYPE_RACE, row.TYPE_SKIN, row.TYPE_FACE, row.TYPE_HAIR, row.TYPE_BEARD, row.TYPE_GLASS);
    body->InitSkin(row.TYPE_WEIGHT, 0, 0, 0, 0);
    body->InitShoes(row.TYPE_SHOES);
    if (!staff.empty()) body->InitStaff(staff);
    ani = body->Get<Animator>();
    ani->controller = controller;
}

void CourtSubPlayer::Dress(int emblemId, bool isHome) {
    body->InitTracksuit(GameLook::TracksuitColour(emblemId, !isHome));
}

// Whoever stands close keeps the finer model even when near is false.
void CourtSubPlayer::ShowFace(bool near) {
    const auto seen = near || close ? Character_Base::Court : Character_Base::Bench;
    body->ShowHead(seen);
    body->ShowBody(seen);
}

void Court::Paint(const PlayInfo& home, const PlayInfo& guests) {
    const std::string club = Nick(home.nick);
    char picture[20];
    // Emblems beyond the last picture start again at 01: emblems + 1 gives emblems % emblems + 1 =
    // 1. Those of 0 or less are taken as 1, which keeps the remainder from going negative.
    std::snprintf(picture, sizeof picture, "arena/floor-%02d", (std::max(home.emblem, 1) - 1) % emblems + 1);
    for (const Ref<Floor>& floor : courtRenderers) floor->Show(picture, HallWords::Floor(picture, club));
    std::snprintf(picture, sizeof picture, "arena/board-%02d", (std::max(home.emblem, 1) - 1) % emblems + 1);
    Surface::Of("board-name", "arena")->picture = HallWords::Board(picture, club);
    const bool alike = home.team_color == guests.team_color;  // then the fans wear what their men do
    Crowd().colour = GameLook::ClubColour(home.emblem, alike && home.away);
    Crowd().guests = GameLook::ClubColour(guests.emblem, alike && guests.away);
    Crowd().joy = Crowd().guestsJoy = mood = calm;
    // Has to come before the friends are loaded below, since FriendsFolder asks whether night is
    // active.
    if (day) day->SetActive(!kuUtil::IsNight());
    if (night) night->SetActive(kuUtil::IsNight());
    constexpr const char* moments[] = {"", "-1", "-2"};
    for (size_t moment = 0; moment < friends.size(); moment++)
        friends[moment] = WorldPicture::Load(FriendsFolder() + '/' + FriendsSlot() + moments[moment]);
    Surface::Of(FriendsSlot(), FriendsFolder())->picture = friends[0];
}

std::string Court::FriendsSlot() const { return day ? "street-friends" : "courtside"; }
std::string Court::FriendsFolder() const { return night && night->OwnActive() ? "street-night" : "arena"; }

void Court::DressBenches(const PlayInfo& left, const PlayInfo& right) {
    for (const Ref<CourtSubPlayer>& man : courtSubPlayerLeft) man->Dress(left.emblem, !left.away);
    for (const Ref<CourtSubPlayer>& man : courtSubPlayerRight) man->Dress(right.emblem, !right.away);
}

void Court::ShowFaces(int side, bool near) {
    for (const Ref<CourtSubPlayer>& man : side < 0 ? courtSubPlayerLeft : courtSubPlayerRight) man->ShowFace(near);
    if (const Ref<CourtSubPlayer>& coach = side < 0 ? ani_director_left : ani_director_right) coach->ShowFace(near);
}

void Court::EndBenches(int winners) {
    static const std::vector<std::string> joy = {"joy1", "joy2", "joy3"};
    for (const Ref<CourtSubPlayer>& man : winners < 0 ? courtSubPlayerLeft : courtSubPlayerRight)
        man->ani->SetTrigger(RandomPick(joy));
    for (const Ref<CourtSubPlayer>& man : winners < 0 ? courtSubPlayerRight : courtSubPlayerLeft)
        man->ani->SetTrigger("grief");
}

void Court::PlayRimAni(int side, const std::string& clip) {
    if (const Ref<ClipPlayer>& rim = side < 0 ? rim_left : rim_right) rim->Play(clip);
}

void Court::PlayNetAni(int side, const std::string& trigger) {
    if (const Ref<Animator>& net = side < 0 ? net_left : net_right) net->SetTrigger(trigger);
}

void Court::StartClock() {
    // The face for 24 is loaded last, so once it is there all 25 are, and later plays skip the
    // loop.
    for (size_t seconds = 0; !clockFaces.back() && seconds < clockFaces.size(); seconds++) {
        char picture[20];
        std::snprintf(picture, sizeof picture, "arena/clock-%02d", int(seconds));
        clockFaces[seconds] = WorldPicture::Load(picture);
    }
    shotClock.Kill();
    const auto show = [this](int64_t left) {
        shotLeft = left;
        LimitClock(matchLeft);
    };
    // Lifts the limit of the play before, so a caller who wants one has to call LimitClock after
    // StartClock.
    matchLeft = shotSeconds;
    show(shotSeconds);
    shotClock = Play(Count(this, shotSeconds, 0, shotSeconds, show).With(Ease::Linear));
}

// Shows the lower of both clocks: with 15 on the shot clock, LimitClock(9) shows 9, while
// LimitClock(130) is cut to 24 and leaves the 15. The result is an index into the faces, so
// seconds must not be negative.
void Court::LimitClock(int64_t seconds) {
    matchLeft = std::min<int64_t>(seconds, shotSeconds);
    Surface::Of("clock", "arena")->picture = clockFaces[size_t(std::min(shotLeft, matchLeft))];
}

void Court::Rejoice(bool guests) {
    if (flashes) flashes->Play();
    if (fans) fans->SetTrigger("cheer");
    Leap();
    Stir(guests, 0.95f, 0.35f, 1.6f);
    Stir(!guests, 0, 0.2f, 1.5f);
}

void Court::Leap() {
    // With the first wait this takes 0.17 + 5 * 2 * 0.17 = 1.87 seconds until they sit again.
    constexpr int leaps = 5;
    constexpr float seconds = 0.17f;  // one half of the men is up, then the other
    // Each step keeps its own surface and picture, both looked up now and not when the step runs.
    const auto show = [this](size_t moment) {
        return
            [row = Surface::Of(FriendsSlot(), FriendsFolder()), picture = friends[moment]] { row->picture = picture; };
    };
    for (const auto& moment : friends)
        if (moment) moment->Fetch();  // so that it is loaded before they leap
    Sequence joy;
    joy.Wait(seconds);
    for (int i = 0; i < leaps; i++) joy.Call(show(1)).Wait(seconds).Call(show(2)).Wait(seconds);
    leap.Kill();
    leap = joy.Call(show(0)).Real();
}

void Court::Await(bool decision) {
    const float before = std::exchange(mood, decision ? thrilled : calm);
    // Without a change of mood nothing is restarted, so a cheer that is still going on isn't cut
    // short.
    if (mood == before) return;
    for (const bool guests : {false, true}) Stir(guests, mood, 1.5f, 0);
}

void Court::FallSilent() {
    for (const bool guests : {false, true}) Stir(guests, 0, 0.2f, 1.5f);
}

void Court::Stir(bool guests, float joy, float riseSeconds, float staySeconds) {
    const auto to = [this, fans = guests ? &Surface::guestsJoy : &Surface::joy](float value, float seconds) {
        return Animate(
                   this, [=] { return Crowd().*fans; }, [=](float now) { Crowd().*fans = now; }, value, seconds)
            .With(Ease::Linear);
    };
    stir[guests].Kill();
    stir[guests] = Sequence().Then(to(joy, riseSeconds)).Wait(staySeconds).Then(to(mood, 1.6f)).Real();
}
