/// A player's body in a picture of a screen, in the light of a studio: wherever somebody is shown in his dress.
///
///     <Image name="player" class="PlayerFigure"/>       player->Show(31, emblem);
#pragma once

#include "engine/canvas/Element.h"
#include "engine/world/Camera.h"

class Player;

class PlayerFigure : public Component {
public:
    /// Shows the man with that id in the table, in the home dress of that club. Whoever may still sign for the user's
    /// club wears the number that he will have there.
    void Show(int id, int emblem);
    /// Half of the height in view, without perspective; 0: as the eye sees him.
    float size = 0;
    /// How much farther off the camera is than usual: room for clips that reach above his head.
    float away = 1;
    /// He stands in this part of the picture's width, from its beginning, and only that is drawn while he is alone.
    float place = 1;
    /// Draws the whole width, or only his part again. He stays where he is on the screen.
    void Widen(bool on);
    /// For screens that move him or the camera themselves. Both are empty until he has been shown.
    Ref<Player> player;
    Ref<Camera> camera;
    glm::vec3 Eye() const { return camera->object().WorldPosition(); }
    /// Where the camera stands in his studio when no screen has moved it.
    glm::vec3 UsualEye() const;

    void Shown() override;
    void Frame() override;
    void Hidden() override;
    void Destroyed() override;

private:
    Ref<Object> studio;
    bool wide = false;

    NAMES(PlayerFigure, size, away, place)
};
