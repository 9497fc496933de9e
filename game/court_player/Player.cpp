/*
 * Sets a man up from his record and his body, and answers questions about sides and targets for
 * his parts. Init picks the record and calls InitCharacter, which loads the table row into it and
 * calls InitBody; that replaces the model and ends with Dress. The side questions go through
 * playInfo and CourtPlay, so playInfo has to be set first.
 */
#include "game/court_player/Player.h"

#include "game/core/GameInfo.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/CourtPlay.h"
#include "game/records/PlayerList.h"

void Player::Init(PlayInfo* team, int id) {
    playInfo = team;
    // IsUser reads playInfo, so the line above must come first. A card that isn't in the list gets
    // a fresh record, too.
    data = IsUser() ? VX::Data::PlayerList.Get(id) : nullptr;
    if (!data) {
        data = std::make_shared<VX::Data::Player>();
        data->SetData(id);
    }
    data->player = this;
    data->stat.InitStats();
    playerPoint = 0;
    script.Stop();
    if (CourtPlay::Get().HasCourt()) InitCharacter(id, team ? team->emblem : 0, team && team->away, GameInfo::gameType);
    condition.Begin();
    condition.UpdateStamina();
}

void Player::InitCharacter(int id, int emblem, bool away, int gameMode) {
    data->stat.Load(id);
    // Comes after Load, so that the number in the list wins over the table's; a negative one
    // leaves the table's.
    if (const auto own = VX::Data::PlayerList.Get(id); own && own->number >= 0) data->stat.BACK_NUM = own->number;
    InitBody(emblem, away, gameMode);
}

void Player::InitBody(int emblem, bool away, int gameMode) {
    const PlayerStat& row = data->stat;
    // The ball and the effects let go while the old body still exists.
    if (character) {
        hands.DetachBall(false);
        condition.EffectsOff();
        character->object().DestroyNow();
    }

    // bNear wins over both: even a man with a side gets the finer body when it is set.
    const bool distant = playInfo || bFar;
    character = Character_Base::InitHeight(row.TYPE_HEIGHT, bNear     ? Character_Base::Near
                                                            : distant ? Character_Base::Court
                                                                      : Character_Base::Stage);
    Object& model = character->object();
    model.SetParent(&object(), false);
    model.SetPosition(glm::vec3(0));
    model.SetRotation(glm::quat(1, 0, 0, 0));
    character->player = this;
    animator = model.Get<Animator>();

    character->InitFace(row.TYPE_RACE, row.TYPE_SKIN, row.TYPE_FACE, row.TYPE_HAIR, row.TYPE_BEARD, row.TYPE_GLASS);
    character->InitSkin(row.TYPE_WEIGHT, row.TYPE_LEFT_ARM, row.TYPE_RIGHT_ARM, row.TYPE_LEFT_LEG, row.TYPE_RIGHT_LEG);
    character->InitShoes(row.TYPE_SHOES);
    Dress(emblem, away, gameMode);
    body.Settle();
}

void Player::Dress(int emblem, bool away, int gameMode) {
    character->InitEmblem(emblem);
    character->InitUniform(IsUser(), !away, emblem, gameMode, index, stat().TYPE_TAKEOFF);
    character->InitNumber(stat().BACK_NUM);
}

void Player::InitMainPageCharacter(int id, int emblem, bool away, int gameMode) {
    InitCharacter(id, emblem, away, gameMode);
    // InitBody has just fetched the new body's animator, so this can't come earlier.
    animator->controller = "idle";
}

bool Player::IsUser() const { return playInfo && playInfo->IsUser(); }

bool Player::IsOffense() const { return CourtPlay::Get().IsPlayerTurn() == IsUser(); }

// IsUser counts as an index: the user's men get teams[1], the others teams[0].
const std::vector<Ref<Player>>& Player::GetOthers() const { return CourtPlay::Get().teams.at(IsUser())->players; }

bool Player::InClutchTime() { return CourtPlay::Get().InClutchTime(); }

glm::vec3 Player::PlaceOf(const ActionTarget& target) { return CourtPlay::Get().Place(target.place); }

Player* Player::FindPlayerOfDummy(const ActionTarget& target) {
    const CourtPlay& play = CourtPlay::Get();
    const auto& men = target.man > 0 ? play.offense : play.defense;
    size_t number = size_t(std::abs(target.man));
    // Numbers start at 1: man 3 is offense[2], man -2 is defense[1]. A 0 picks the defence above
    // but fails here, as does a number beyond the line-up.
    return number >= 1 && number <= men.size() ? men[number - 1].Get() : nullptr;
}

void Player::LateFrame() {
    if (playInfo && character) body.Follow();
}
