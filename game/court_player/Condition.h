/// A man's stamina and his skill. Each possession tires him until his substitute takes his place, and charges his
/// skill, which earns his side a special play.
#pragma once

#include "engine/core/Object.h"

class Player;
class Posetion;

class Condition {
public:
    explicit Condition(Player& player) : player(player) {}

    /// Makes him fresh for a new match, and forgets the last one's skills.
    void Begin();

    // ---- Stamina
    void InitStamina();
    /// Is called at the beginning of each possession for which he is on the court.
    void OnNextPosetion();
    /// Once he is exhausted, the man with his slot on the bench comes on for him, but never for more than two starters
    /// at a time. A starter who is fresh again comes back, and the best one as soon as he has half of his strength,
    /// unless his substitute has been called or leads. If he has to come back `atOnce`, he has only the strength that
    /// he has regained so far, or that his substitute has left, if that is more. A man whom the user can call stays a
    /// little longer, so that there is time for a tap.
    void CheckSubstitution(bool atOnce = false);
    /// The man with his slot comes on for him. If that is a starter, he has the strength that he has regained so far.
    void Leave();
    /// He plays on with at least half of his strength.
    void CatchBreath();
    /// A break gives back most of his strength. A man who was exhausted begins the next quarter with a little less.
    void Rest();
    /// Shows how tired he is.
    void UpdateStamina();
    /// Goes from 0 to 1.
    float StaminaRatio() const { return PartOfFull(stamina); }
    /// The same once he has spent that part of his strength.
    float RatioAfter(float part) const { return PartOfFull(LeftAfter(part)); }
    /// He sweats, and will soon be substituted.
    bool IsTired() const { return StaminaRatio() <= 0.2f; }
    /// Ends his burnout once its count is 0.
    void ClearBurnout();
    /// He spends that part of his strength, to run at a rival or for a shot that the user has given him. The best man
    /// and the leader keep some: taps alone don't send them to the bench.
    void Spend(float part);
    static constexpr float sprint = 0.4f;
    /// What a shot costs him that the user has given him: less when he leads, since his teammates then play for him.
    float ShotCost() const;
    /// He is the best starter of his side.
    bool IsBest() const;
    /// He glows for two seconds: something good has happened to his side.
    void Glow();

    // ---- Skill
    /// How far it is charged, from 0 to 1.
    float SkillRatio() const;
    /// Charges it up to that part: he can be called when it is 1.
    void ChargeSkill(float part = 1);
    /// What the play of his skill is worth.
    int SkillPoint() const;
    /// Whether a call now would be followed by the play of his skill.
    bool IsAvailableSkill() const;
    void UseSkill();
    /// The same while the next play isn't chosen yet, even if it is the last one.
    bool IsSkillReady() const;
    void CallSkill();
    /// Takes a call back: the user can call this man again, or another one.
    void TakeCallBack();
    /// Uses the skill before it is full, which the tutorial needs.
    void UseSkillImmediately();
    /// Flames show that he has been called, unless a teammate's attack comes before his own.
    void SkillFxOn();
    void SkillFxOff();
    /// The play of his skill begins, and ends.
    void SkillFxFire();
    void SkillFxDone();
    /// All that hangs on his body goes back to its pool.
    void EffectsOff();

    int stamina = 0, staminaMax = 0;
    bool bSkippedFirstPosetionStamina = false;    // the first possession after Init costs nothing
    bool bBurnout = false;                        // he misses every shot; nothing in a match sets this at present
    int burnoutCount = 0;                         // possessions until that ends
    int skillCoolTime = 0;                        // possessions since he last used his skill
    std::vector<const Posetion*> skillPosetions;  // plays that wait for their turn
    std::array<const Posetion*, 3> lastSkills{};  // the plays of his last skills
    bool bAutoCalled = false;                     // auto skill has called him, not the user
    Ref<Object> fxSkill, fxStaminaLow;

private:
    int TableStamina() const;
    float Endurance() const;
    int BetterStarters() const;
    int FullStamina() const;
    float PartOfFull(int strength) const;
    int LeftAfter(float part) const;
    /// The strength with which the starter would now come back for this substitute.
    int Regained(const Condition& starter) const;
    int Cost(bool attacks) const;
    /// Returns none when the play book lacks his skill.
    const std::vector<Posetion>* SkillPlays() const;
    void Queue(const Posetion& play);

    Player& player;
    int played = 0;  // possessions since he has come on
    int keptOn = 0;  // possessions for which he has stayed only because he can be called
};
