/// What a man does when he is trained: the drill that fits the rating, with a ball and where it needs one a basket. It
/// is over in about two seconds.
///
///     TrainingDrill::Of(figure).Begin(rating, [=] { /* it has worked: the rating rises */ });
#pragma once

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "game/people/PlayerFigure.h"

class TrainingDrill : public Component {
public:
    /// The drill that stands beside that figure. The figure must have been shown before.
    static TrainingDrill& Of(PlayerFigure& figure);
    void Begin(int rating, std::function<void()> worked);
    /// Ends the drill early: calls back now, and the camera returns to the player. Does nothing when it has already
    /// ended.
    void End();

private:
    void LateFrame() override;
    void Hidden() override;
    glm::vec3 Eye() const;
    void StandBack();
    void MoveMan();
    void MoveBall();
    glm::vec3 Ring() const;
    glm::vec3 Hand(bool left) const;

    Ref<Object> ball, hoop, mark;
    Ref<Animator> net;
    Ref<ClipPlayer> rim;

    Ref<PlayerFigure> figure;
    const struct Drill* drill = nullptr;
    std::function<void()> worked;
    float now = 0;                 // seconds since the beginning, in the time of the clips
    size_t clips = 0, throws = 0;  // how many have begun
    glm::vec3 from{0};             // where the ball was when the last throw began
    bool heard = false;            // the sound of this throw has been played

    NAMES(TrainingDrill, ball, hoop, mark, net, rim)
};
