/// What the tables of clubs are made of: their rows, the lines below places that lead on, and the hint at the user's
/// row.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/Stored.h"
#include "game/records/Ranking.h"

/// Points at the user's club until he has tapped its row, in whichever table.
class RankDialogue : public Component {
public:
    void Show();
    void Dismiss();
    static inline Stored<bool> bRankDialogue{"bRankDialogue", true};  // until it was dismissed

private:
    NAMES(RankDialogue)
};

/// The row of a club. A tap shows the club.
class RankPanel : public Component {
public:
    using Club = std::shared_ptr<VX::Data::RankingInfo>;
    /// Shows the club in the table of its league's group.
    void Init(const Club& club);
    /// Shows the club's place among all clubs of the game. Places beyond `limitRank` are not told; -1 tells them all.
    void InitUserRanking(const Club& club, int limitRank);
    bool IsMine() const;
    Ref<RankDialogue> DialogueBox;

    void OnClick();

private:
    void ShowClub(bool inGroup);
    void ShowPlace(const std::string& place, bool medal);
    void ShowTrophy();

    Club info;

    Ref<Image> panel, imgEmblem, imgRankIcon, imgRankIconMedal;
    Ref<Text> txtRank, txtNick, txtLevel, txtLeague, txtWinLose, txtPoint, trophyCountText;
    Ref<Object> teamValue, achieveGroupObject, trophyGroupObject;
    Ref<Image> trophyImg;
    std::vector<Ref<Image>> badgeSlot;
    std::string mineSprite, otherSprite;
    Colour otherSkyColor, mineBlackColor;  // of the small words

    NAMES(RankPanel, DialogueBox, panel, imgEmblem, imgRankIcon, imgRankIconMedal, txtRank, txtNick, txtLevel,
          txtWinLose, txtPoint, txtLeague, trophyCountText, teamValue, achieveGroupObject, badgeSlot, trophyGroupObject,
          trophyImg, mineSprite, otherSprite, otherSkyColor, mineBlackColor, OnClick)
};

/// The line below the last place that leads into the playoffs, into the next league, or both.
class RankSplit : public Component {
public:
    void Show(bool intoPlayoffs, bool intoNextLeague);
    Ref<Text> txtPlayoff;

private:
    Ref<Object> playoff, promotion;

    NAMES(RankSplit, txtPlayoff, playoff, promotion)
};
