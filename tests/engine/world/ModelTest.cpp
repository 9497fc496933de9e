/*
 * Checks how models share, own and exchange surfaces, how they bend with a skeleton, and what they
 * do when their file or mesh is missing. Shown puts up a model from the players' file, and the
 * tests compare surfaces by pointer to tell a shared one from a copy. Surface::Of gives the usual
 * surface for a name and folder, which a model wears until it is given another.
 */
#include "engine/core/Log.h"
#include "engine/world/Model.h"
#include "tests/engine/world/WorldTest.h"

namespace {

class ModelTest : public WorldTest {
protected:
    static Model* Shown(const std::string& mesh, Object* parent = nullptr) {
        return Put<Model>(
            {0, 0, 0}, [&](Model& it) { it.file = "players/player", it.mesh = mesh; }, parent);
    }
};

TEST_F(ModelTest, SurfacesAreSharedUntilSomebodyAsksForHisOwn) {
    Model *one = Shown("body.court"), *other = Shown("body.court");
    const int shirt = one->FindSlot("shirt");
    ASSERT_GE(shirt, 0);
    EXPECT_EQ(one->GetSurface(shirt), other->GetSurface(shirt));

    one->OwnSurface(shirt).colour = {1, 0, 0, 1};
    // Asking again must return the same surface, not a fresh copy that would lose the colour just
    // set.
    EXPECT_EQ(&one->OwnSurface(shirt), one->GetSurface(shirt).get());
    EXPECT_EQ(other->GetSurface(shirt)->colour, Colour());

    // SetSurface keeps the very surface it is given, so a later change of the kit's colour reaches
    // both models.
    const auto kit = std::make_shared<Surface>();
    one->SetSurface(shirt, kit);
    other->SetSurface(shirt, kit);
    kit->colour = {0, 0, 1, 1};
    EXPECT_EQ(one->GetSurface(shirt)->colour, other->GetSurface(shirt)->colour);
    EXPECT_NE(one->GetSurface(one->FindSlot("sock")), kit);
}

TEST_F(ModelTest, APartShowsThePictureOfItsOwnFolder) {
    const auto &day = Surface::Of("street-back", "arena"), &night = Surface::Of("street-back", "street-night");
    EXPECT_NE(day->picture, night->picture);
    for (const auto& houses : {day, night}) EXPECT_EQ(houses->kind, Surface::Baked);
}

TEST_F(ModelTest, BodyAndHeadBendWithOneSkeleton) {
    Object* man = Object::Create("man");
    auto* skeleton = man->Add<Skeleton>();
    Model *body = Shown("body.court", man), *head = Shown("head11.court", man);
    ASSERT_TRUE(skeleton->GetBones());
    // Each bone takes three entries, the rows of a matrix, so bone 2 would start at entry 6. Three
    // dot products then move a point, and its w of 1 lets the shift count.
    const size_t bone = size_t(skeleton->Find("head")) * 3;
    const auto place = [&](Model* model) {  // of the middle of the head
        const glm::vec4 at(0, 3, 0, 1);
        const auto bones = model->BonesInWorld();
        return glm::vec3(glm::dot(bones[bone], at), glm::dot(bones[bone + 1], at), glm::dot(bones[bone + 2], at));
    };
    EXPECT_LT(glm::distance(place(head), {0, 3, 0}), 1e-4f);

    man->SetPosition({5, 0, 0});
    // The first bone is raised by 1 and the man stands at x 5, so the point goes from (0, 3, 0) to
    // (5, 4, 0). Moved must follow a change made directly in Places.
    skeleton->Places()[0].place.y += 1;
    skeleton->Moved();
    EXPECT_LT(glm::distance(place(head), {5, 4, 0}), 1e-4f);
    EXPECT_EQ(place(head), place(body));
}

TEST_F(ModelTest, AnotherMeshWearsItsUsualSurfaces) {
    Model* model = Shown("body.court");
    // Dresses each slot by hand, to show that this doesn't carry over to the next mesh.
    model->SetSurfaces(std::make_shared<Surface>());
    model->Show("players/player", "shoes1.court");
    EXPECT_EQ(model->SlotCount(), 1);
    EXPECT_EQ(model->GetSurface(0), Surface::Of("shoe", "players"));
}

TEST_F(ModelTest, WhatIsMissingIsToldAndShowsNothing) {
    std::string told;
    Log::Listen([&](std::string_view line) { told += line; });
    Model *mesh = Shown("wings"), *file = Put<Model>({0, 0, 0}, [](Model&it) { it.file = "players/nobody"; });
    // The listener writes into a local string, so it has to be taken away before the test ends.
    Log::Listen({});
    EXPECT_NE(told.find("wings"), std::string::npos);
    EXPECT_NE(told.find("nobody"), std::string::npos);
    EXPECT_FALSE(mesh->Ready());
    EXPECT_EQ(file->SlotCount(), 0);
    EXPECT_EQ(file->FindSlot("shirt"), -1);
}

}  // namespace
