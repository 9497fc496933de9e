/// A player's card in a match and round it. On the match's display it shows how tired the man is, and a tap uses his
/// skill once that is charged. Before that, a tap gives him the next shot or sends him at the rivals' shooter. Which
/// parts a card has is up to its screen.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/core/Tween.h"
#include "game/records/Player.h"

class Player;
struct Tap;
enum class TapDoes;

class PlayerThum : public Component {
public:
    /// Shows a man of the match; the card belongs to him from now on.
    void RenewalInit(Player& who);
    /// Shows a man who isn't in a match now. How far another club has trained him isn't told.
    void RenewalInit(const VX::Data::Player& card, int emblem, bool own = true);

    // ---- While he plays
    /// Shows him in another dress, since his club has changed its colours.
    void UpdateChangeTeam();
    void UpdateStamina();
    void UpdatePoint();
    void UpdateSkill();
    /// Marks the man if he leads the attack, if he is hot, and if the rivals watch him.
    void UpdateLead();
    void CheckSkillArrowOnOff();
    /// In a break, a tap only answers the break's question: nothing on the card calls for another tap.
    void SetQuiet(bool quiet);
    /// Says what a tap does while the man's skill isn't charged. Once a man has been tapped, only his card still says
    /// it. Before that, the card shows how much of his strength a tap takes.
    void ShowTap(const Tap& tap);
    /// The shot or the stop for which the man was tapped has succeeded or not: his sign says so for a moment.
    void ShowOutcome(bool won);
    /// The card says what a tap does.
    bool Offers() const { return does != TapDoes(); }
    /// Before the last shot: how the match would stand after a call of this man that doesn't win it.
    void ShowChance(bool asked);
    /// The card is golden, and waits for a tap.
    bool IsReady() const { return skillArrow && skillArrow->OwnActive(); }
    /// The rivals guard the man closely, and his card shows an eye.
    bool IsMarkedAsWatched() const { return isWatched; }
    void HideSkillIcon();
    void SkillFxOn();
    void SkillFxOff();
    void UseSkill();

    /// Rounds odds to steps of five percent, as the signs tell them: a glance has to do.
    static int Percent(float odds);
    /// The last odds that the card has told, in percent.
    int ToldPercent() const { return odds.second; }

    /// He was tired already when the user gave him the shot.
    bool WasTired() const { return wasTired; }
    /// The card is telling what a tap on it has done, or why it did nothing.
    bool Answers() const { return refusal && refusal->OwnActive(); }

    Ref<Player> player;
    Ref<Image> thum;
    Maybe<Image> skillIcon, guageStamina, skillGauge;

private:
    /// The present play is that of his skill.
    bool IsSkillOn() const;
    /// The present play is a set play for this man.
    bool HasSetPlay() const;
    bool IsNext() const;
    /// From now on, a tap does something else, or nothing because it is too late.
    void ChangeTap(bool hasGone);
    /// Writes the points of his shot and how often it falls, or how often the rival doesn't score against him.
    void ShowOdds(bool shoots);
    void TellShot(const std::string& points, const std::string& falls);
    /// His card says that the next shot is his, and offers nothing else until then. While the rivals attack, the sign
    /// only answers a tap: among the offers it would look like a chosen defender.
    void ShowNext(bool next);
    void AnswerNext();
    /// Once its sign has told that a tap has succeeded, the skill's bar grows, and the next offer waits until that has
    /// been seen.
    void ShowReward();
    bool IsBarCovered() const;
    /// Shows how much of his strength a tap would take.
    void ShowCost();
    void SetReady(bool ready);
    /// How much of the skill's bar is filled. Until the skill is ready, one sees at a glance that some of it is
    /// missing.
    float Charge() const;
    void UpdateMark();
    void Say(const char* text);

    Maybe<Image> thumUniform, bg, frame, tapCost, tapLeaves;
    Ref<Text> playerName;
    Maybe<Text> playerOverall, position, txtRanking, point, skillPoint, txtRefusal;
    std::vector<Ref<Object>> stars, redStars;
    std::vector<Ref<Text>> txtPoints, txtOdds;  // of his shot, on both of its signs
    Maybe<Object> rank, skillGroup, skillOffer, skillArrow, fxLayer, refusal;
    Maybe<Object> nextSign;  // see IsNext
    Maybe<Object> watchedSign;
    Maybe<Object> tapShoot, tapDefend;        // what a tap does
    Maybe<Object> shooterSign, defenderSign;  // he is the man who has been tapped, or the set play is his
    std::vector<Ref<Element>> tappedSigns;    // within these two
    double outcomeUntil = 0;                  // so long they tell how it has ended
    double rewardedUntil = 0, nextUntil = 0;  // see ShowReward and ShowNext
    Maybe<Element> skillBar;
    TapDoes does{};                    // what a tap on it would do now
    double meantSince = 0;             // real time at which a tap began to do that
    bool isMissed = false;             // what the last tap could do is over, and nobody was tapped for it
    std::pair<int, int> odds{-1, -1};  // points and percent, as the signs tell them
    Maybe<Object> unsureSign;          // before the last shot: see ShowChance
    Maybe<Object> leaderSign;
    bool isWatched = false, isQuiet = false, isNext = false, isRewarded = false, wasTired = false, isAsked = false;
    bool saidTired = false;         // it has said that the leader is tired, once until he is rested
    Maybe<Text> txtLeads;           // his name, in another colour
    Maybe<Object> fatigue, injury;  // from earlier matches, before the next one
    Ref<Object> fxSkill;            // while his skill waits for its play, or runs
    Tween charging, refreshing, beating;

    NAMES(PlayerThum, thum, thumUniform, bg, frame, playerName, playerOverall, position, rank, txtRanking, point, stars,
          redStars, guageStamina, tapCost, tapLeaves, watchedSign, skillGroup, skillOffer, skillIcon, skillPoint,
          skillGauge, skillArrow, fxLayer, refusal, txtRefusal, nextSign, tapShoot, tapDefend, shooterSign,
          defenderSign, tappedSigns, skillBar, txtPoints, txtOdds, unsureSign, leaderSign, txtLeads, fatigue, injury,
          UseSkill)
};
