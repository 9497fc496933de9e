/*
 * Checks that a model survives saving and loading, that damaged bytes end in an error and not in a
 * crash, and that the baked players keep to the game's axes and to a budget of vertices. The tests
 * of the format share one scratch file: Flag makes a small model with known values, Save writes
 * it, and Complaint overwrites it with other bytes and loads those. The tests of the players read
 * assets by a relative path, so they depend on the folder the program is started in.
 */
#include <gtest/gtest.h>

#include <glm/gtc/matrix_transform.hpp>
#include <random>

#include "engine/world/ModelData.h"
#include "tests/TemporaryFolder.h"

namespace {

// This stands before scratch, which is built from it: globals of one file are initialised in the
// order they are written.
const TemporaryFolder folder;
const std::filesystem::path scratch = folder / "model";

std::string Contents(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

/// What loading some bytes says: nothing when they are sound.
std::string Complaint(const std::string& bytes) {
    // The unnamed stream is closed at the end of this statement, so the bytes are in the file
    // before Load opens it.
    std::ofstream(scratch, std::ios::binary) << bytes;
    try {
        ModelData::Load(scratch);
        return "";
    } catch (const std::runtime_error& error) {
        return error.what();
    }
}

/// A flag on a pole that can bend.
ModelData Flag() {
    ModelData model;
    ModelData::Mesh flag;
    flag.name = "flag";
    flag.bends = true;
    // The corners run clockwise for a viewer at smaller z who looks along +z. The cross product of
    // the first triangle's sides is (0, 0, -2), the same way as the normals.
    for (const glm::vec2 at : {glm::vec2(0, 0), glm::vec2(0, 1), glm::vec2(2, 1), glm::vec2(2, 0)}) {
        ModelData::Vertex vertex{};
        vertex.place = {at, -3};
        vertex.uv = at;
        vertex.normal = {0, 0, -127, 0};
        vertex.colour = {10, 20, 30, 128};
        vertex.bones = {1, 0, 0, 0};
        // The weights are bytes that share out 255 between the bones: 200 for bone 1 and 55 for
        // bone 0.
        vertex.weights = {200, 55, 0, 0};
        flag.vertices.push_back(vertex);
    }
    flag.indices = {0, 1, 2, 0, 2, 3};
    // A part is a slot's name, its first index and its number of indices, so each of these takes
    // one triangle.
    flag.parts = {{"cloth", 0, 3}, {"edge", 3, 3}};
    // A shape holds one move for each vertex, in the order of the vertices.
    flag.shapes = {{"wind", {{0, 0, 0}, {0, 0, 0}, {0, 0, 0.5f}, {0, 0, 1}}}};
    model.meshes.push_back(flag);
    model.nodes.resize(2);
    model.nodes[0].name = "pole";
    model.nodes[0].place = {5, 0, 0};
    model.nodes[0].turn = glm::angleAxis(glm::half_pi<float>(), glm::vec3(0, 1, 0));
    model.nodes[1].name = "rope";
    model.nodes[1].parent = 0;
    model.nodes[1].place = {0, 2, 1};
    return model;
}

TEST(ModelDataTest, ComesBackAsItWasSaved) {
    Flag().Save(scratch);
    const ModelData model = ModelData::Load(scratch);

    const ModelData::Mesh* flag = model.FindMesh("flag");
    ASSERT_TRUE(flag);
    // Flag never sets the bounds; they come from the vertices on the way through the file. The
    // shape's moves don't widen them: z stays at -3 although the wind shifts one corner by 1.
    EXPECT_EQ(flag->low, glm::vec3(0, 0, -3));
    EXPECT_EQ(flag->high, glm::vec3(2, 1, -3));
    EXPECT_EQ(flag->vertices[2].place, glm::vec3(2, 1, -3));
    EXPECT_EQ(flag->vertices[2].uv, glm::vec2(2, 1));
    EXPECT_EQ(flag->vertices[2].colour[3], 128);
    EXPECT_EQ(flag->vertices[2].weights[0], 200);
    EXPECT_EQ(flag->parts[1].slot, "edge");
    EXPECT_EQ(flag->shapes[0].moves[3], glm::vec3(0, 0, 1));
    EXPECT_EQ(model.FindMesh("pole"), nullptr);

    const int rope = model.FindNode("rope");
    ASSERT_EQ(rope, 1);
    // The pole's own z points along the world's x, so the rope hangs at (6, 2, 0).
    const glm::vec4 own = model.nodes[rope].fromRest * glm::vec4(6, 2, 0, 1);
    // fromRest leads from the world into the node's own space, where the node itself is at the
    // origin.
    EXPECT_LT(glm::length(glm::vec3(own)), 1e-5f);
}

TEST(ModelDataTest, DamagedFilesAreRefusedWithTheirPath) {
    Flag().Save(scratch);
    const std::string sound = Contents(scratch);
    // The whole file must load first, or the refusals below would prove nothing.
    ASSERT_EQ(Complaint(sound), "");

    // Cuts the file at each possible length, from empty to one byte short.
    for (std::size_t length = 0; length < sound.size(); ++length)
        EXPECT_NE(Complaint(sound.substr(0, length)).find(scratch.string()), std::string::npos) << length;
    EXPECT_NE(Complaint(sound + "x"), "");

    // The fixed seed brings the same damage in each run, so a failure can be repeated.
    std::mt19937 random(7);
    for (int round = 0; round < 1000; ++round) {
        std::string damaged = sound;
        for (int changes = 0; changes < 3; ++changes) damaged[random() % damaged.size()] = static_cast<char>(random());
        Complaint(damaged);  // a wrong colour is no error; a crash is
    }
}

/// The player stands on the floor, looks along +z and holds his right hand on the right.
TEST(ModelDataTest, PlayersStandInTheGamesAxes) {
    const ModelData player = ModelData::Load("assets/baked/players/player.model");
    const auto place = [&](const char* name) {
        const int node = player.FindNode(name);
        EXPECT_GE(node, 0) << name;
        // The inverse leads from the node's space back to the world, and its last column is where
        // the node's origin ends up.
        return glm::vec3(glm::inverse(player.nodes.at(node).fromRest)[3]);
    };
    EXPECT_GT(place("rightHand").x, 0.5f);
    EXPECT_LT(place("leftHand").x, -0.5f);
    EXPECT_GT(place("toes.R").z, place("foot.R").z);
    EXPECT_NEAR(place("head").y, 1.65 * 1.7, 0.1);

    const ModelData::Mesh* body = player.FindMesh("body.court");
    ASSERT_TRUE(body);
    float outward =
        0;  // triangles turn clockwise as seen from outside: their cross product points out, like the normals
    for (std::size_t i = 0; i < body->indices.size(); i += 3) {
        const auto& [a, b, c] = std::tie(body->vertices[body->indices[i]], body->vertices[body->indices[i + 1]],
                                         body->vertices[body->indices[i + 2]]);
        outward += glm::dot(glm::cross(b.place - a.place, c.place - a.place),
                            glm::vec3(a.normal[0], a.normal[1], a.normal[2])) > 0
                       ? 1
                       : -1;
    }
    // Each triangle adds 1 when it agrees with its first vertex's normal and takes 1 away
    // otherwise, so more than 95 in 100 must agree: 95 against 5 leaves 90, which isn't enough.
    EXPECT_GT(outward, 0.9f * static_cast<float>(body->indices.size() / 3));
}

/// Vertices are what the drawing of a match costs most.
TEST(ModelDataTest, PlayersKeepWithinTheirVertices) {
    const ModelData player = ModelData::Load("assets/baked/players/player.model");
    const ModelData hair = ModelData::Load("assets/baked/players/hair.model");
    // Finds the largest mesh of a kind at one level, so the sums below stand for the most costly
    // choice of head, hair and so on.
    const auto most = [](const ModelData& model, const std::string& kind, const std::string& level) {
        std::size_t count = 0;
        for (const ModelData::Mesh& mesh : model.meshes)
            if (mesh.name.starts_with(kind) && mesh.name.ends_with(level))
                count = std::max(count, mesh.vertices.size());
        // A misspelt kind or level would count as 0 and slip under the budget, so finding nothing
        // is a failure.
        EXPECT_GT(count, 0u) << kind << level;
        return count;
    };
    const struct {
        std::string level;
        std::vector<std::string> worn;
        std::size_t budget;
    } levels[] = {{".stage", {"hair", "beard", "glasses"}, 3000},
                  {".court", {"hair", "beard", "glasses"}, 1800},
                  {".far", {"hair"}, 1000},
                  {".shade", {}, 450}};
    for (const auto& [level, worn, budget] : levels) {
        std::size_t whole = most(player, "body", level) + most(player, "head", level) + most(player, "shoes", level);
        for (const std::string& kind : worn) whole += most(hair, kind, level);
        EXPECT_LE(whole, budget) << level;
    }
}

}  // namespace
