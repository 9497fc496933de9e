/// For authors of plays: one play again and again, toward both baskets, with everybody's way over the floor and what he
/// does when. `rimward --scene Match --play 57`.
#pragma once

#include "engine/canvas/Element.h"
#include "game/match/MatchView.h"

class PlayView : public Component {
public:
    /// From the next possession on. A play as PosetionList::Find knows it, or "all" for one after the other.
    static void Repeat(const std::string& play);

private:
    struct Beginning : MatchView {
        void TestUpdatePosetionText(const std::string& name) override;
        std::string play;
        double moment = 0;
    };

    void Created() override { beginning.Use(); }
    void LateFrame() override;
    /// Marks his way in the world and returns what he does.
    std::string Follow(const Player& man, const Colour& colour) const;

    Beginning beginning;
    Ref<Text> txtPlay;
    std::vector<Ref<Text>> marks, men;  // attackers, then defenders

    NAMES(PlayView, txtPlay, marks, men)
};
