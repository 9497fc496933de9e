/*
 * Lets a founder pick five starters, one from each offer of cards, and then shows the bench. The
 * picks so far decide the next offer: Refresh redraws the panel from them and calls Deal, a tap
 * goes through OnSelectPlayer to Drop, and the end of the flight calls Refresh again. After the
 * fifth pick Refresh shows the finished club instead. OnConfirm sends the picks, and the reply
 * brings the player ids, which are stored and handed to BenchPlayer. Both panels need a
 * CreateTeamManager in the scene, for the crest among other things.
 */
#include "game/onboarding/PlayerPick.h"

#include "engine/canvas/Motions.h"
#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "engine/services/Preferences.h"
#include "game/api/Account.h"
#include "game/api/League.h"
#include "game/api/NetworkManager.h"
#include "game/api/Player.h"
#include "game/core/GameLook.h"
#include "game/core/GameSound.h"
#include "game/core/Known.h"
#include "game/core/kuJsonTable.h"
#include "game/core/ScreenParts.h"
#include "game/court_player/Posetion.h"
#include "game/onboarding/CreateTeamManager.h"
#include "game/onboarding/Title.h"
#include "game/people/Fives.h"

namespace {

constexpr size_t rounds = 5;
constexpr float usual = 6;  // what a player of average ratings among the four adds to each bar
constexpr const char* dealt = "sport-golf-swing-whoosh";

// Makes a new player record from the id on each call, so no two cards filled here share one. The
// crest comes from the club that is being founded.
void Fill(PlayerCard& card, int id) {
    auto player = std::make_shared<VX::Data::Player>();
    player->isUser = true;
    player->SetData(id);
    card.Init(player, Find<CreateTeamManager>()->emblemId);
}

/// The card appears as if it were thrown on the table.
void Land(PlayerCard& card) {
    card.object().SetActive(true);
    card.object().SetScale(1.2f);
    Play(ScaleTo(&card.object(), glm::vec3(1), 0.3f).With(Ease::Soft));
}

/// The ratings in which beginners tell players apart: 3-point, paint, athleticism, defense.
constexpr std::array traits{1, 3, 6, 10};

/// The tour and the guides begin only where these are set.
constexpr const char* firstTimes[] = {"TUTORIAL",
                                      "TUTORIAL_CONGRATULATION_CREATETEAM",
                                      "TUTORIAL_GAME_RESULT",
                                      "TUTORIAL3",
                                      "TUTORIAL_NOADS",
                                      "bSETPLAYTUTO",
                                      "bOPTIONTUTO",
                                      "bTACTICSTUTO",
                                      "bPLAYERCONDITIONTUTO",
                                      "bREGULARGAMEENDTUTO",
                                      "bPAGESTRENGTH",
                                      "TUTORIAL2",
                                      "TeamUpgradTuto",
                                      "ShopHatBuy",
                                      "ShopPlayerGet",
                                      "TeamPlayerWear",
                                      "OpenBuilt",
                                      "TheFirstPickupEntry",
                                      "EventPageTuto",
                                      "bInitalChangePlay",
                                      "OwnMatch"};

/// Names the kind of a player's skill: a dunk, a three or another shot.
std::string SkillInShort(const PlayerStat& man) {
    const Posetion* play = PosetionList::Get().Find(Format("k{0}", man.S_SKILL));
    if (!play) return "";
    const auto dunks = [](const Posetion::Man& one) {
        return std::ranges::any_of(one.actionList, [](const PlayerAction& action) { return IsDunk(action.action); });
    };
    // The points are looked at first, so a play worth three counts as a three even if a dunk
    // occurs in it.
    return kuJsonTable::getLocalData("Skill_Lang", play->point == 3                             ? "SK_KIND_THREE"
                                                   : std::ranges::any_of(play->teamLeft, dunks) ? "SK_KIND_DUNK"
                                                                                                : "SK_KIND_SHOT");
}

}  // namespace

// The first pick chooses the table and the number of picks the row. Without picks it is row 1 of
// PlayerSelect1; after the picks 2, 4 and 1 it is row 3 of PlayerSelect3. First picks 3 and 4
// share a table. A first pick above 4 would read past the end of the names.
PlayerSelect::PlayerSelect(const std::vector<int>& picks) {
    constexpr const char* tables[] = {"PlayerSelect1", "PlayerSelect2", "PlayerSelect3", "PlayerSelect4",
                                      "PlayerSelect4"};
    const char* table = tables[picks.empty() ? 0 : picks.front()];
    const int row = std::max(int(picks.size()), 1);
    for (size_t i = 0; i < P.size(); i++) P[i] = kuJsonTable::getInt(table, row, Format("P_{0}", i + 1), 0);
}

// ---- Five starters

void SelectPlayer::Started() {
    // In the order of the slots that SlotFor gives out: guards 0 and 1, forwards 2 and 3, centre
    // 4.
    constexpr const char* roles[] = {"G", "G", "F", "F", "C"};
    for (size_t i = 0; i < txtPlaces.size(); i++) txtPlaces[i]->Set(roles[i]);
    // The board swings into its place while the words appear.
    boardRect->object().SetRotation(glm::angleAxis(glm::radians(-5.f), glm::vec3(0, 0, 1)));
    Sequence appear;
    appear.Then(TurnTo(&boardRect->object(), glm::quat(1, 0, 0, 0), 1));
    for (Element* words : {makeTeamText.Get(), static_cast<Element*>(txtCount.Get())}) {
        words->SetAlpha(0);
        appear.With(FadeTo(words, 1, 1));
    }
}

void SelectPlayer::Init() {
    object().SetActive(true);
    playerIndexes.clear();
    playerPositions.clear();
    gains.clear();
    for (auto& card : playerList) card->object().SetActive(false);
    Refresh();
}

void SelectPlayer::UpdateText() {
    // Shows the round that is being played, not the picks made: "1 / 5" at the start. The limit
    // keeps it at "5 / 5" after the last pick.
    txtCount->Set(Format("{0} / {1}", std::min(playerIndexes.size() + 1, rounds), rounds));
}

// Draws everything anew from the lists of picks, so whoever changes them only has to call this
// afterwards. The lights go out first, because Deal turns on those of the new offer.
void SelectPlayer::Refresh() {
    const size_t picks = playerIndexes.size();
    UpdateText();
    btnBack->SetActive(picks > 0);
    panelSelect->SetActive(picks < rounds);
    panelConfirm->SetActive(picks == rounds);
    for (auto& light : lights) light->SetActive(false);
    ShowTeam();
    picks < rounds ? Deal() : ShowClub();
}

void SelectPlayer::ShowClub() {
    const auto* club = Find<CreateTeamManager>();
    imgEmblem->SetPicture(GameLook::Emblem(club->emblemId));
    txtNick->Set(kuJsonTable::AsName(club->nick));
    // Taken from the cards on the board by slot, so each of them must have been given its player
    // in OnSelectPlayer.
    Five five;
    for (size_t slot = 0; slot < five.size(); slot++) five[slot] = playerList.at(slot)->player;
    txtOverall->Set(std::to_string(Overall(five)));  // doesn't count up, or a quick reader would see too low a number
    SpringIn(txtOverall->object(), 0);
}

/// Shows how good the five are so far. Each player adds to all bars, most to those of his best ratings. A bar is red
/// while the team clearly lacks that quality.
void SelectPlayer::ShowTeam() {
    constexpr float full = 50, least = 0.06f;
    SetShown(teamPanel, !gains.empty());
    Traits sum{};
    for (const Traits& one : gains)
        for (size_t i = 0; i < sum.size(); i++) sum[i] += one[i];
    for (size_t i = 0; i < sum.size(); i++) {
        // Red means less than half of what average picks would have brought. After three picks
        // that is a sum below 9, half of 3 times 6.
        const bool lacks = 2 * sum[i] < usual * float(gains.size());
        teamTraits[i]->SetPicture(lacks ? "fill-loss" : "fill-gain");
        // Five average picks give 30 of 50, a bar filled to 60%. The lower limit leaves a stub to
        // see even when the sum is near nothing.
        PlayReal(FillTo(teamTraits[i].Get(), std::clamp(sum[i] / full, least, 1.f), 0.3f));
    }
}

/// The cards slide in from the right, one after the other.
void SelectPlayer::Deal() {
    constexpr float way = 1249, seconds = 0.25f, apart = 0.05f;
    const PlayerSelect offer(playerIndexes);
    for (size_t i = 0; i < selectList.size(); i++) {
        PlayerCard& card = *selectList[i];
        Object& object = card.object();
        Fill(card, offer.P[i]);
        txtSkillKinds[i]->Set(SkillInShort(card.player->stat));
        const int points = card.player->stat.BestShot();  // as his card will say in a match
        txtShots[i]->Set(Format("<color={0}>{1}</color>", points == 3 ? "gold" : "text", Signed(points)));
        // Lights the place where this card would land. Two cards of the same position light the
        // same place.
        lights[size_t(SlotFor(card.player->stat))]->SetActive(true);
        // These three lines undo what the last pick did to the cards: the particles, the locked
        // buttons and the fading.
        card.ParticleControll(false);
        card.Get<Button>()->SetInteractable(true);
        card.Get<Element>()->SetAlpha(1);
        card.txtBestStat->Set(kuJsonTable::getLocalData("Team_Lang", Format("STAT_{0:D3}", card.player->stat.Best())));
        // A slide from an earlier deal must end first, or both would move the card. It then starts
        // to the right of its resting place by exactly the way that MoveBy takes it back. The
        // fourth card sets out after 0.15 seconds.
        Tween::KillOf(&card);
        object.SetScale(1);
        object.SetPosition(object.RestingPlace() + glm::vec3(way, 0, 0));
        Sequence().Wait(apart * float(i)).Then(MoveBy(&object, {-way, 0, 0}, seconds)).Owner(&card);
    }
}

// Gives the first place of the player's position, or the one after it if the first is taken: with
// slot 2 filled, the next forward gets 3. It expects at most two guards, two forwards and one
// centre in a team, since it doesn't look whether the second place is free.
int SelectPlayer::SlotFor(const PlayerStat& player) const {
    enum { Centre = 1, Forward, Guard };
    const int first = player.POSTION == Centre ? 4 : player.POSTION == Forward ? 2 : 0;
    const bool taken = std::ranges::find(playerPositions, first) != playerPositions.end();
    return first + (taken && first < 4);
}

// The number counts the cards from 1, and is kept in that form for the tables and the server.
// Until Drop has finished, `dropping` keeps OnBack and OnReset from changing the lists under the
// flying card.
void SelectPlayer::OnSelectPlayer(int number) {
    dropping = true;
    GameSound::Play(dealt);
    PlayerCard& card = *selectList.at(size_t(number) - 1);
    // Asked before the new position is added, or the player would find his own place taken.
    const int slot = SlotFor(card.player->stat);
    playerIndexes.push_back(number);
    playerPositions.push_back(slot);
    Traits& gain = gains.emplace_back();
    for (size_t i = 0; i < gain.size(); i++) {
        constexpr float least = 1;
        const auto rating = [trait = size_t(traits[i])](const Ref<PlayerCard>& man) {
            return float(man->player->stat.STAT[trait]);
        };
        float mean = 0;
        for (const auto& one : selectList) mean += rating(one) / float(selectList.size());
        // Compares him with the offer he was picked from. At a mean of 70, a rating of 80 adds 16,
        // while one of 60 would add -4 and is raised to 1, so that no pick makes a bar shrink.
        gain[i] = std::max(usual + rating(&card) - mean, least);
    }
    // The card on the board gets its player now, but appears only when Drop lands it. ShowClub
    // reads the player from there later.
    playerList.at(size_t(slot))->Init(card.player, Find<CreateTeamManager>()->emblemId);
    UpdateText();
    btnBack->SetActive(true);
    for (auto& one : selectList) {
        // Locks the chosen card as well, so that a second tap during the flight can't add another
        // pick. Deal unlocks them.
        one->Get<Button>()->SetInteractable(false);
        if (one != &card) Play(FadeTo(one->Get<Element>(), 0, 0.1f));
    }
    Drop(card, size_t(slot));
}

void SelectPlayer::Drop(PlayerCard& card, size_t slot) {
    Tween::KillOf(&card);  // the card may still be sliding in
    Object* object = &card.object();
    const Object& place = *txtPlaces[slot]->object().Parent();  // a hidden card has no place of its own
    constexpr float there = 0.44f;                              // scale at which the card is as wide as its place
    const auto scale = [=](float to, float seconds = 0.1f) { return ScaleTo(object, glm::vec3(to), seconds); };
    // Halfway between the first and the last card, wherever the picked one lay.
    const glm::vec3 middle =
        (selectList.front()->object().RestingPlace() + selectList.back()->object().RestingPlace()) * 0.5f;
    Sequence()
        .Then(scale(1.1f))
        .With(MoveTo(object, middle, 0.1f))
        .Then(MoveWorldTo(object, place.WorldPosition(), 0.2f).With(Ease::InOutCircular))
        .With(scale(there, 0.2f))
        .Then(scale(1.15f * there))
        .Call([card = Ref(&card)] {
            if (card) card->ParticleControll(true);
        })
        .Then(scale(0.9f * there))
        .Then(scale(there))
        .Call([self = Ref(this), slot] {
            // The panel may be gone by the time the card arrives. Otherwise the lock is lifted and
            // Refresh deals the next offer, or shows the club after the fifth pick.
            if (!self) return;
            Land(*self->playerList[slot]);
            self->dropping = false;
            self->Refresh();
        });
}

void SelectPlayer::OnBack() {
    if (dropping || playerIndexes.empty()) return;
    // Hides the card while its slot is still known. The three lists hold one entry for each pick
    // and must shrink together. The offer depends only on the picks that remain, so Refresh deals
    // the same cards as before.
    playerList.at(size_t(playerPositions.back()))->object().SetActive(false);
    playerIndexes.pop_back();
    playerPositions.pop_back();
    gains.pop_back();
    Refresh();
}

void SelectPlayer::OnReset() {
    if (dropping) return;
    Init();
}

void SelectPlayer::OnConfirm() {
    // Sends the numbers of the chosen cards, not player ids. Those come with the reply.
    VX::Http::Player::AddNewPlayer(playerIndexes, Bind(this, &SelectPlayer::OnAddNewPlayer));
}

void SelectPlayer::OnAddNewPlayer(int code, const Json& data) {
    namespace Account = VX::Http::Account;
    // On a false result nothing has been stored yet, and the picks stay as they were.
    if (!CreateTeamManager::Kept(code)) return;
    const auto remember = [](const char* name, const Json& list) {
        std::vector<int> ids;
        for (const Json& id : list) {
            ids.push_back(id.Int());
            // The size is read after the id is added, so the names count from 1: the first starter
            // is kept under "MainPlayer1".
            Preferences::Set(Format(name, ids.size()), ids.back());
        }
        return ids;
    };
    const std::vector<int> starters = remember("MainPlayer{0}", data["playerlist"]);
    const std::vector<int> bench = remember("SubPlayer{0}", data["benchlist"]);
    NetworkManager::bFounding = false;
    for (const char* first : firstTimes) Preferences::Set(first, 1);
    Known::Nothing();
    Preferences::Save();                // at once: after a crash the user would have to found the club again
    VX::Http::League::GetLeagueInfo();  // asked again, since the first rival is as good as the five that were picked

    object().SetActive(false);
    Find<CreateTeamManager>()->benchPlayer->Init(starters, bench);
    // Logs a step for each round with the card chosen in it. Card 3 in the second round gives
    // "TUTO_1_STEP_010_2_3".
    for (size_t round = 0; round < playerIndexes.size(); round++)
        Account::EventLog(Format("TUTO_1_STEP_010_{0}_{1}", round + 1, playerIndexes[round]), Account::bUnique);
}

// ---- The bench

void BenchPlayer::Init(const std::vector<int>& starters, const std::vector<int>& bench) {
    object().SetActive(true);
    for (size_t i = 0; i < startList.size(); i++) {
        startList[i]->object().SetActive(i < starters.size());
        if (i < starters.size()) Fill(*startList[i], starters[i]);
    }
    for (size_t i = 0; i < playerList.size(); i++) {
        playerList[i]->object().SetActive(false);
        if (i >= bench.size()) continue;
        Fill(*playerList[i], bench[i]);
        AfterReal(0.3f * float(i), [card = playerList[i]] {
            if (!card) return;
            Land(*card);
            GameSound::Play(dealt);
        });
    }
}

void BenchPlayer::OnConfirm() {
    auto* club = Find<CreateTeamManager>();
    // With `bDebug` set the panel just deals itself again, and no scene is loaded.
    if (club->bDebug) return Init(anybody, anybody);
    club->ShowLoading();
    // Set before the load begins, so that it already holds when the scene opens.
    Title::opensNewClub = true;
    Scenes::LoadInBackground("Title");
}
