/// The last steps of founding a club: in five rounds the user picks one of four cards each, and then gets the bench on
/// top.
#pragma once

#include "game/people/PlayerCard.h"

/// The four players that a round offers. The user's first pick decides what all later rounds offer.
struct PlayerSelect {
    /// `picks`: the numbers, from 1 to 4, of the cards picked so far.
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
    /// The player's place on the board, by his position and by who stands there already.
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
    bool dropping = false;      // the card picked last is still flying to its place

    NAMES(SelectPlayer, selectList, playerList, txtPlaces, txtSkillKinds, txtShots, lights, teamPanel, teamTraits,
          txtCount, btnBack, panelSelect, panelConfirm, makeTeamText, boardRect, imgEmblem, txtNick, txtOverall,
          OnSelectPlayer, OnBack, OnReset, OnConfirm)
};

class BenchPlayer : public Component {
public:
    /// Deals the bench players one by one, below the starters.
    void Init(const std::vector<int>& starters, const std::vector<int>& bench);
    /// Players for a look at this panel alone, see CreateTeamManager::bDebug.
    static inline const std::vector<int> anybody{1, 2, 3, 4, 5};
    void OnConfirm();

private:
    std::vector<Ref<PlayerCard>> startList, playerList;

    NAMES(BenchPlayer, startList, playerList, OnConfirm)
};
