/*
 * Films a player's body with a camera of its own and shows the result in the Image beside it. The
 * first Show builds a studio with light, camera and man; later ones only change the man. The
 * studio stands outside the page, so Shown, Hidden and Destroyed have to switch and remove it
 * along with the picture, while Frame keeps the camera and the size of its panel in step with the
 * layout.
 */
#include "game/people/PlayerFigure.h"

#include "engine/canvas/Screens.h"
#include "engine/core/Scenes.h"
#include "engine/world/Layer.h"
#include "game/core/GameInfo.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/Player.h"
#include "game/records/Account.h"
#include "game/records/PlayerList.h"

namespace {
constexpr int layer = 8;
constexpr float apart = 50;  // so that no figure sees another one
const glm::vec3 eyeBefore{0, 1.78f, -9};
int made = 0;
}  // namespace

void PlayerFigure::Show(int id, int emblem) {
    if (!studio) {
        studio = Object::Create("Studio");
        studio->Add<Layer>()->number = layer;
        // The counter is shared by all figures. After a hundred of them the places repeat: the
        // 101st studio stands where the first one did.
        studio->SetPosition({apart * float(++made % 100), -500, 0});
        Scenes::Build("lights", "Studio", studio.Get());

        Object* eye = Object::Create("Eye", studio.Get());
        eye->SetPosition(eyeBefore);
        auto* view = new Camera;
        view->panel = true;
        // The mask has the bit of the studio's layer alone, so this camera draws nothing from
        // others.
        view->layers = 1u << layer;
        view->view = 24;
        eye->AddComponent(view);
        camera = view;
        Get<Image>()->SetPicture(&view->Panel());

        player = Object::Create("Player", studio.Get())->Add<Player>();
        player->object().SetRotation(glm::angleAxis(glm::pi<float>(), glm::vec3(0, 1, 0)));
        player->bNear = true;
    }
    studio->SetActive(false);  // the new body begins elsewhere, and finds its layer when it is shown here
    player->InitMainPageCharacter(id, emblem, false, GameType::Regular);
    const auto& club = VX::Data::PlayerList;
    if (emblem == VX::Data::Account.emblem && !club.Get(id))
        player->character->InitNumber(club.FreeNumber(player->stat().BACK_NUM));
    // UsualEye measures the new body, so it can't be asked before the character is there. With a
    // size of its own the view is flat, and the camera stays where it is.
    if (size == 0) camera->object().SetPosition(UsualEye());
    studio->SetActive(IsShown());
}

// A body scaled by 1.1 moves the eye from 9 to 9.9 away and from 1.78 up to 1.96. One below 1
// doesn't bring it nearer.
glm::vec3 PlayerFigure::UsualEye() const {
    // It steps back from a tall man, so that his head stays in the picture.
    glm::vec3 eye = eyeBefore * std::max(1.f, player->character->object().Scale().y) * away;
    if (wide) {
        const auto corners = Get<Image>()->Corners();
        const glm::vec2 pixels = corners[2] - corners[0];
        const float seen = -2 * eye.z * std::tan(glm::radians(camera->view / 2));  // as high as the picture
        // Moves the eye sideways by half of the width that he leaves free. With a place of 0.5 and
        // a picture twice as wide as high, that is half the visible height, or a quarter of the
        // visible width.
        const float aside = (1 - place) / 2 * pixels.x / pixels.y * seen;
        eye.x = Screens::RightToLeft() ? -aside : aside;
    }
    return eye;
}

void PlayerFigure::Widen(bool on) {
    // Asking for the same width again does nothing; a change needs the camera that Show has made.
    if (std::exchange(wide, on) == on) return;
    camera->object().SetPosition(UsualEye());
    // The panel gets its new size at once, together with the moved eye, so that he doesn't jump
    // for a frame.
    Frame();
}

void PlayerFigure::Shown() {
    if (studio) studio->SetActive(true);
}
void PlayerFigure::Hidden() {
    if (studio) studio->SetActive(false);
}
void PlayerFigure::Destroyed() {
    if (studio) studio->Destroy();
}

void PlayerFigure::Frame() {
    if (!studio) return;
    const auto corners = Get<Image>()->Corners();
    camera->orthographic = size > 0;
    camera->size = size;
    const float width = (corners[1].x - corners[0].x) * (wide ? 1 : place);
    camera->SetPanelSize(int(width), int(corners[3].y - corners[0].y));
}
