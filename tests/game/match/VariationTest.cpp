/*
 * Varies each play of the list once and compares its places with the written ones, index by index.
 * Distances to the ring must stay the same, places inside the lines must stay inside, and men
 * close together must stay about as close.
 */
#include "game/match/Variation.h"

#include <gtest/gtest.h>

#include <glm/geometric.hpp>

#include "engine/services/Random.h"

namespace {

constexpr glm::vec3 ring(21.7f, 0, 0);

// The order is fixed, left team first and each man's start before his targets, so one index means
// the same place in both lists.
std::vector<glm::vec3> PlacesOf(const Posetion& play) {
    std::vector<glm::vec3> places;
    for (const auto* team : {&play.teamLeft, &play.teamRight})
        for (const Posetion::Man& man : *team) {
            places.push_back(man.position);
            for (const PlayerAction& action : man.actionList)
                if (action.target) places.push_back(action.target->place);
        }
    return places;
}

}  // namespace

TEST(Variation, KeepsEveryShotsDistanceAndNobodyLeavesTheCourtOrHisNeighbour) {
    constexpr float sideLine = 12.95f, baseLine = 24.35f, near = 3, apart = 1.3f;
    Random::Seed(1);
    for (const Posetion& play : PosetionList::Get().list) {
        const std::vector<glm::vec3> written = PlacesOf(play), shown = PlacesOf(Varied(play));
        for (size_t n = 0; n < written.size(); n++) {
            EXPECT_NEAR(glm::distance(shown[n], ring), glm::distance(written[n], ring), 0.01f) << play.name;
            const bool inside = std::abs(written[n].z) < sideLine && std::abs(written[n].x) < baseLine;
            EXPECT_FALSE(inside && (std::abs(shown[n].z) > sideLine || std::abs(shown[n].x) > baseLine)) << play.name;
            // Looks only at earlier places, so each pair is compared once.
            for (size_t other = 0; other < n; other++) {
                const float was = glm::distance(written[n], written[other]), is = glm::distance(shown[n], shown[other]);
                // Places 2.5 apart may end up between 1.2 and 3.8 apart; pairs written 3 or more
                // apart count as 0 and pass.
                EXPECT_LT(was < near ? std::abs(is - was) : 0, apart) << play.name;
            }
        }
    }
}
