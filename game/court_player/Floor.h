/// Ways and directions over the floor of the court, and how the viewer sees them.
#pragma once

#include <glm/gtc/constants.hpp>

#include "engine/core/Object.h"

constexpr glm::vec3 UP(0, 1, 0);
/// The place on the floor below that one, or a way without its rise.
inline glm::vec3 OnFloor(const glm::vec3& place) { return {place.x, 0, place.z}; }
/// The same way, one unit long. A zero vector stays zero.
inline glm::vec3 Unit(const glm::vec3& way) { return glm::length(way) < 0.00001f ? glm::vec3(0) : glm::normalize(way); }
/// Where somebody looks, as an angle about the vertical: 0 is along the z axis.
inline float YawOf(const glm::vec3& way) { return std::atan2(way.x, way.z); }
inline float YawOf(const Object& man) { return YawOf(man.Rotation() * glm::vec3(0, 0, 1)); }
/// The turn from one yaw to another, the short way round.
inline float TurnBetween(float from, float to) { return std::remainder(to - from, glm::two_pi<float>()); }

/// The direction in which the viewer looks at that place.
glm::vec3 SightTo(const glm::vec3& place);
/// Whether the picture shows a man who stands there, or at least a part of him.
bool IsSeen(const glm::vec3& place);
