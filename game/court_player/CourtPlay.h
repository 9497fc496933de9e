/// The play that is on, as the men on the court know it. They ask it about the play and tell it what has happened. A
/// match derives its own; this class itself directs nobody and answers at once, for screens that show men without a
/// match.
#pragma once

#include "game/court_player/PlayInfo.h"
#include "game/court_player/Posetion.h"

class Ball;
class Object;
struct LooseBall;

class CourtPlay : public PosetionRules {
public:
    CourtPlay() = default;
    CourtPlay(const CourtPlay&) = delete;
    CourtPlay& operator=(const CourtPlay&) = delete;
    virtual ~CourtPlay();

    static CourtPlay& Get();
    /// All men play on this one from now on, until another one is used.
    void Use();

    // ---- What they ask
    /// Turns a place of the play book into one on the court: plays are written toward the right basket.
    glm::vec3 Place(glm::vec3 written) const { return {written.x * float(side), written.y, written.z}; }
    /// His side has the ball in this play. Only the play knows that during a quarter's first pass: the match's
    /// direction is then still that of the possession before.
    bool Attacks(const Player& man) const;
    Player* FindBallPlayer() const;
    /// Whoever holds or dribbles the ball, of either side; null while it flies.
    Player* Holder() const;
    /// He attacks in this play, and most defenders are before their basket already.
    bool IsDefenceBack(const Player& man) const;
    /// Where that man will stand at that time.
    virtual glm::vec3 WillBe(const Player& man, double when) const;
    virtual Object* GetTargetHoop() const { return nullptr; }
    virtual bool IsPlayerTurn() const { return false; }
    /// Another free throw follows this one, so nobody goes for a rebound.
    virtual bool ThrowsAgain() const { return false; }
    /// Nobody can be called any more: the last shot is near.
    virtual bool IsTooLate() const { return false; }
    /// The match is wound forward, and hardly anything is shown.
    virtual bool InClutchTime() const { return false; }
    /// Matches that are only calculated have no court, and their men need no bodies.
    virtual bool HasCourt() const { return false; }

    // ---- What they tell
    /// The skill of one of the user's men has just been called.
    virtual void OnCalled() {}
    /// The ball has gone through the ring. After a dunk the shooter still hangs on it for so many seconds.
    virtual void OnSuccessPoint(Player& /*shooter*/, float /*hangs*/) {}
    virtual void OnFailPoint(Player& /*shooter*/) {}
    /// The ball has left a shooter's hand: those who stand and wait turn to watch it.
    virtual void LookHoopAll() {}
    /// A shot has missed, and the ball can be taken at these places.
    virtual void GoForRebound(const std::vector<LooseBall>&) {}
    /// That defender has blocked the shot, or somebody unnamed has knocked the ball away if it is null. The ball flies
    /// to another defender.
    virtual void TipToTeammate(const Player* /*blocker*/) {}
    virtual void OnFoul(Player& /*by*/, Player& /*fouled*/) {}
    /// There will be no shot: a whistle, or a block or steal by that man.
    virtual void OnStop(Player* /*by*/) {}
    /// The play is over; the next one begins after a pause.
    virtual void OnPosetionEnd(float /*pause*/) {}
    virtual void PlayRimAniSmall() {}
    virtual void PlayRimAniBig() {}
    virtual void PlayNetAni(const std::string& /*trigger*/) {}

    std::vector<PlayInfo*> teams;               // both, the user's first
    std::vector<Ref<Player>> offense, defense;  // by their parts in the play
    Ref<Player> shotPlayer;
    bool bSuccessPoint = false;  // it will score
    bool stopped = false;        // the attack has lost the ball, or the referee has whistled
    int side = -1;               // -1 toward the left basket, 1 toward the right one
    Ref<Ball> ball;
    /// Of the shot that ends the play. A call can only change it until the ball has left the shooter's hands.
    enum class Outcome { Open, InAir, Seen } outcome = Outcome::Open;
};
