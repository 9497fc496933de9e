/*
 * Turns the places that clips give a figure's bones, each seen from its parent, into one matrix a
 * bone in the object's space. Whoever writes into Places or calls Turn must call Moved afterwards;
 * it works out the pose in one pass, raises the version and lets the anchors follow. SetBones and
 * Grow do that themselves.
 */
#include "engine/animation/Skeleton.h"

#include <bit>

namespace {

/// A match places each bone of each man several times a frame. Multiplied by whole columns, that takes a tenth of the
/// time in a build that checks memory, and the result is the same to the last bit.
using Column = float __attribute__((vector_size(16)));
struct Columns {
    Column x, y, z, place;
};

glm::mat4 MatrixOf(const BonePlace& at) {
    const auto turn = std::bit_cast<Columns>(glm::mat4_cast(at.turn));
    return std::bit_cast<glm::mat4>(Columns{turn.x * at.scale.x, turn.y * at.scale.y, turn.z * at.scale.z,
                                            Column{at.place.x, at.place.y, at.place.z, 1}});
}

/// `above * below`, for matrices that only turn, scale and move.
glm::mat4 Joined(const glm::mat4& above, const glm::mat4& below) {
    const auto a = std::bit_cast<Columns>(above), b = std::bit_cast<Columns>(below);
    const auto from = [&a](Column v) { return a.x * v[0] + a.y * v[1] + a.z * v[2]; };
    return std::bit_cast<glm::mat4>(Columns{from(b.x), from(b.y), from(b.z), from(b.place) + a.place});
}

}  // namespace

void Skeleton::SetBones(Bones to) {
    bones = std::move(to);
    pose.resize(bones->size());
    places.clear();
    for (const Bone& bone : *bones) places.push_back(bone.rest);
    // Find counts by the size of the pose, so this comes after the resize. Grow may have named the
    // bone before there were any.
    grownBone = Find(grown);
    Moved();
}

void Skeleton::Grow(const std::string& bone, float to) {
    grown = bone;
    size = to;
    grownBone = Find(bone);
    Moved();
}

int Skeleton::Find(std::string_view name) const {
    for (size_t i = 0; i < pose.size(); i++)
        if ((*bones)[i].name == name) return int(i);
    return -1;
}

glm::mat4 Skeleton::World(std::string_view bone) const {
    int at = Find(bone);
    return at < 0 ? object().WorldMatrix() : object().WorldMatrix() * pose[size_t(at)];
}

glm::quat Skeleton::TurnOf(int bone) const { return glm::normalize(glm::quat_cast(glm::mat3(pose[size_t(bone)]))); }

void Skeleton::Turn(int bone, const glm::quat& by) {
    // In the pose the parent's turn cancels `inverse(below)`, which leaves `by * below * turn`:
    // the old turn with `by` on top. `below` is as old as the last Moved, so turning a parent and
    // then its child needs a Moved in between.
    const glm::quat below = TurnOf((*bones)[size_t(bone)].parent);
    glm::quat& turn = places[size_t(bone)].turn;
    turn = glm::inverse(below) * by * below * turn;
}

void Skeleton::Moved() {
    for (size_t i = 0; i < pose.size(); i++) {
        int parent = (*bones)[i].parent;
        pose[i] = parent < 0 ? MatrixOf(places[i]) : Joined(pose[size_t(parent)], MatrixOf(places[i]));
        // Grown after joining, so that later bones inherit it through their parent's matrix.
        // Column 3 stays, so the bone grows about its own joint: at size 2, a child 0.1 away ends
        // up 0.2 away.
        if (int(i) == grownBone)
            for (int axis = 0; axis < 3; axis++) pose[i][axis] *= size;
    }
    version++;
    std::erase_if(anchors, [](const Ref<Anchor>& anchor) { return !anchor; });
    for (const Ref<Anchor>& anchor : anchors) anchor->Follow();
}

void Anchor::Created() {
    Object* figure = object().Parent();
    skeleton = figure ? figure->Get<Skeleton>() : nullptr;
    if (!skeleton) throw std::logic_error("an anchor hangs directly below a figure with a skeleton");
    skeleton->anchors.push_back(this);
    Follow();
}

void Anchor::Follow() {
    // Comparing the shared pointers is enough to notice new bones; only then is the name looked up
    // again.
    if (found != skeleton->GetBones()) {
        found = skeleton->GetBones();
        place = skeleton->Find(bone);
    }
    if (place < 0) return;  // the figure has no bones yet
    const glm::mat4& at = skeleton->Pose()[size_t(place)];
    glm::mat3 turn(at);
    glm::vec3 scale;
    for (int i = 0; i < 3; i++) {
        // A column's length is the scale on that axis. It is divided out because quat_cast needs a
        // pure turn; a length of 0 is left alone, as dividing by it would give no numbers.
        scale[i] = glm::length(turn[i]);
        if (scale[i] > 0) turn[i] /= scale[i];
    }
    object().SetPosition(glm::vec3(at[3]));
    object().SetRotation(glm::normalize(glm::quat_cast(turn)));
    object().SetScale(scale);
}
