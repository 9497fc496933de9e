/// Shows authors one play again and again, toward both baskets, with the way of each man over the floor: when he gets
/// where, and what he does when. `./play --scene Match --play 57`.
#pragma once

#include "engine/canvas/Element.h"
#include "game/court_player/MatchView.h"

class PlayView : public Component {
public:
    /// Takes effect with the next possession. `play` is a name that PosetionList::Find knows, or "all" for one play
    /// after the other.
    static void Repeat(const std::string& play);

private:
    struct Beginning : MatchView {
        void TestUpdatePosetionText(const std::string& name) override;
        std::string play;
        double moment = 0;
    };

    void Created() override { beginning.Use(); }
    void LateFrame() override;
    /// Writes the seconds since the play began.
    std::string Moment(double time) const;
    /// Marks a man's way in the world, with its moments, and writes what he does now and next.
    void Follow(const Player& man, const std::string& name, const Colour& colour, size_t line);

    Beginning beginning;
    Ref<Text> txtPlay;
    std::vector<Ref<Text>> marks, men, next;  // attackers, then defenders
    std::vector<Ref<Text>> moments;           // on the floor
    size_t marked = 0;                        // how many of them are in use in this frame

    NAMES(PlayView, txtPlay, marks, men, next, moments)
};
