#include "game/court_player/Floor.h"

#include "engine/world/Camera.h"

glm::vec3 SightTo(const glm::vec3& place) {
    const Camera* camera = Camera::Main();
    return camera ? Unit(OnFloor(place - camera->object().WorldPosition())) : glm::vec3(0, 0, 1);
}

bool IsSeen(const glm::vec3& place) {
    constexpr float broad = 0.12f, chest = 1.5f;  // of the picture, as a man is; and above the floor
    const Camera* camera = Camera::Main();
    const glm::vec3 at = camera ? camera->ToViewport(place + glm::vec3(0, chest, 0)) : glm::vec3(-1);
    return at.z > 0 && at.x > -broad && at.x < 1 + broad;
}
