/// The last steps of a new club: five rounds with four cards each, and the bench that comes on top.
#pragma once

#include "game/people/PlayerCard.h"

/// What a round offers. The first choice decides about all that follow.
struct PlayerSelect {
    /// Is made after so many picks, by the numbers of their cards from 1 to 4.
    explicit PlayerSelect(const std::vector<int>& picks);
    std::array<int, 4> P;  // ids of players
};

class SelectPlayer : public Component {
public:
    void Started() override;
    void Init();
    void OnSelectPlayer(int number);
    void OnBack();
    void OnReset();
    void OnConfirm();

private:
    /// The place on the board, by position and who stands there already.
    int SlotFor(const PlayerStat& player) const;
    void UpdateText();
    void Refresh();
    void Deal();
    void ShowTeam();
    void ShowClub();
    void Drop(PlayerCard& card, size_t slot);
    void OnAddNewPlayer(int code, const Json& data);

    std::vector<Ref<PlayerCard>> selectList, playerList;
    std::vector<Ref<Text>> txtPlaces;
    std::vector<Ref<Text>> txtSkillKinds, txtShots;  // on the cards to choose from
    std::vector<Ref<Object>> lights;                 // around the places that the cards are for
    Ref<Object> teamPanel;
    std::vector<Ref<Image>> teamTraits;
    Ref<Text> txtCount;
    Ref<Object> btnBack, panelSelect, panelConfirm;
    Ref<Element> makeTeamText, boardRect;
    Ref<Image> imgEmblem;
    Ref<Text> txtNick, txtOverall;

    std::vector<int> playerIndexes, playerPositions;  // the cards that were picked, and their places on the board
    using Traits = std::array<float, 4>;
    std::vector<Traits> gains;  // what each pick adds to the team's bars
    bool dropping = false;      // the last one is on its way there

    NAMES(SelectPlayer, selectList, playerList, txtPlaces, txtSkillKinds, txtShots, lights, teamPanel, teamTraits,
          txtCount, btnBack, panelSelect, panelConfirm, makeTeamText, boardRect, imgEmblem, txtNick, txtOverall,
          OnSelectPlayer, OnBack, OnReset, OnConfirm)
};

class BenchPlayer : public Component {
public:
    /// Deals the bench, one by one, below those who start.
    void Init(const std::vector<int>& starters, const std::vector<int>& bench);
    /// Serves to look at this panel alone, see CreateTeamManager::bDebug.
    static inline const std::vector<int> anybody{1, 2, 3, 4, 5};
    void OnConfirm();

private:
    std::vector<Ref<PlayerCard>> startList, playerList;

    NAMES(BenchPlayer, startList, playerList, OnConfirm)
};
