/// A player in person, with his grade's stars and a mark when he is tired or hurt. Which of these parts a screen shows,
/// its file says.
#pragma once

#include "game/people/PlayerFigure.h"
#include "game/records/PlayerList.h"

class PanelPlayerCharacter : public Component {
public:
    void Init(const VX::Data::Player& player);
    /// Plays a clip, unless he isn't shown or already plays it.
    void Play(const std::string& clip);
    /// Does the drill for that rating and then calls back. Calls back at once when the player isn't shown.
    void Train(int rating, std::function<void()> worked);
    void EndTraining();

private:
    Maybe<PlayerFigure> figure;
    std::vector<Ref<Object>> stars, redStars;
    Maybe<Object> fatigue, injury;

    NAMES(PanelPlayerCharacter, figure, stars, redStars, fatigue, injury)
};
