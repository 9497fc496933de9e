/// A man's stamina and his skill. Each possession tires him until the one on the bench takes his place, and fills his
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
    /// Is called at the beginning of each possession that he is on the court.
    void OnNextPosetion();
    /// Once he is exhausted, the one with his slot on the bench comes on for him, but never for more than two starters
    /// at a time. A starter who is fresh again comes back, unless the substitute has been called or leads; if he has to
    /// come back `atOnce`, then with what he has rested. Whoever the user can call stays a little longer otherwise, so
    /// that there is time for a tap.
    void CheckSubstitution(bool atOnce = false);
    /// The one with his slot comes on for him: a starter with what he has rested.
    void Leave();
    /// He plays on with half of his strength, if he had less.
    void CatchBreath();
    /// A break gives back most of his strength. Whoever has given all of it begins the next quarter with a little less.
    void Rest();
    /// Shows how tired he is.
    void UpdateStamina();
    /// Goes from 0 to 1.
    float StaminaRatio() const;
    /// He sweats, and will soon be substituted.
    bool IsTired() const { return StaminaRatio() <= 0.2f; }
    /// Ends his burnout once its count is 0.
    void ClearBurnout();
    /// He has given his best, which takes that part of his strength: to run at a rival, or for a shot of his own.
    void Spend(float part);
    static constexpr float sprint = 0.5f, drive = 0.25f;
    /// He glows for two seconds: something good has happened to his side.
    void Glow();

    // ---- Skill
    /// How far it is charged, from 0 to 1.
    float SkillRatio() const;
    /// Makes it so: he can be called when it is 1.
    void ChargeSkill(float part = 1);
    /// What the play of his skill is worth.
    int SkillPoint() const;
    /// A call would be followed by his play.
    bool IsAvailableSkill() const;
    void UseSkill();
    /// The same while the next play isn't chosen yet, even if it is the last one.
    bool IsSkillReady() const;
    void CallSkill();
    /// He can be called again, or another one.
    void TakeCallBack();
    /// The tutorial doesn't wait until it is full.
    void UseSkillImmediately();
    /// He burns, unless a teammate's attack comes before his own.
    void SkillFxOn();
    void SkillFxOff();
    /// The play of his skill begins, and ends.
    void SkillFxFire();
    void SkillFxDone();
    /// All that hangs on his body goes back to its pool.
    void EffectsOff();

    int stamina = 0, staminaMax = 0;
    bool bSkippedFirstPosetionStamina = false;    // the first possession after Init costs nothing
    bool bBurnout = false;                        // he misses every shot; no match makes it so at present
    int burnoutCount = 0;                         // possessions until that ends
    int skillCoolTime = 0;                        // possessions since his last one
    std::vector<const Posetion*> skillPosetions;  // plays that wait for their turn
    const Posetion* lastSkill = nullptr;          // the play of his last one
    bool bAutoCalled = false;                     // which auto skill has called, not the user
    Ref<Object> fxSkill, fxStaminaLow;

private:
    int TableStamina() const;
    float Endurance() const;
    int Cost(bool attacks) const;
    /// Returns none when the play book lacks his skill.
    const std::vector<Posetion>* SkillPlays() const;
    void Queue(const Posetion& play);

    Player& player;
    int played = 0;  // possessions since he has come on
    int keptOn = 0;  // possessions that he has stayed only because he can be called
};
