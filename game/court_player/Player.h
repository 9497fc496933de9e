/// A man on the court. He wears the body of a card, does what the play asks of him, carries and throws the ball, tires
/// and has a skill. Each of these matters has a class of its own.
///
/// In a match each side has ten of them, five on the bench. Screens use one without a side to show a body.
#pragma once

#include "engine/animation/Animator.h"
#include "game/court_player/ActionScript.h"
#include "game/court_player/BallHandling.h"
#include "game/court_player/Condition.h"
#include "game/court_player/CourtBody.h"
#include "game/court_player/Movement.h"
#include "game/court_player/Shooter.h"
#include "game/records/Player.h"

class Ball;
class Character_Base;
class PlayInfo;

class Player : public Component {
public:
    /// Makes him ready for a match. The user's side plays with the club's own cards, the other with new ones.
    void Init(PlayInfo* team, int id);
    /// A new body, dressed for that kind of game; the old one goes.
    void InitCharacter(int id, int emblem, bool away, int gameMode);
    /// The same from his record as it stands, whatever the table says.
    void InitBody(int emblem, bool away, int gameMode);
    /// Turns him into that player of the table, with the motions of the lobby.
    void InitMainPageCharacter(int id, int emblem, bool away, int gameMode);
    /// Keeps his body, and puts it into another club's dress.
    void Dress(int emblem, bool away, int gameMode);

    PlayerStat& stat() const { return data->stat; }
    PlayerInstantRecord& instantRecord() const { return data->instantRecord; }
    bool IsUser() const;
    /// His side has the ball in this possession.
    bool IsOffense() const;
    /// The other side's men on the court.
    const std::vector<Ref<Player>>& GetOthers() const;

    // ---- What all parts ask for
    /// The match is wound forward, and hardly anything is shown.
    static bool InClutchTime();
    /// Tells where an action leads on the court.
    static glm::vec3 PlaceOf(const ActionTarget& target);
    /// The man who plays that part in the present possession; none for a mere place.
    static Player* FindPlayerOfDummy(const ActionTarget& target);

    ActionScript script{*this};
    Movement moves{*this};
    CourtBody body{*this};
    BallHandling hands{*this};
    Shooter shooter{*this};
    Condition condition{*this};

    std::shared_ptr<VX::Data::Player> data = std::make_shared<VX::Data::Player>();
    PlayInfo* playInfo = nullptr;
    int index = 0;            // his slot, from 0; his substitute has the same
    bool bSubPlayer = false;  // began on the bench
    bool bFar = false;        // stands behind others on a stage: as coarse as in a match
    bool bNear = false;       // seen from close by, in panels and before the title: his next body is a finer one
    int playerPoint = 0;      // in this match
    Ref<Ball> ball;           // while he has it

    Ref<Character_Base> character;
    Ref<Animator> animator;  // the body's

    void LateFrame() override;

private:
    NAMES(Player, index, bSubPlayer, bNear)
};
