/// The bones of figures: what a model hands over, what clips move and what renderers and hands read.
#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>

#include "engine/core/Object.h"

/// Where a bone is, as seen from its parent.
struct BonePlace {
    glm::vec3 place{0};
    glm::quat turn{1, 0, 0, 0};
    glm::vec3 scale{1};
};

struct Bone {
    std::string name;
    int parent = -1;  // always an earlier bone
    BonePlace rest;
    bool bends = true;  // no: the bone only carries things
};

/// All figures of one build share their bones.
using Bones = std::shared_ptr<const std::vector<Bone>>;

/// A figure's bones in motion. Whatever shows the model adds this component and hands over the bones; an Animator or a
/// ClipPlayer on the same object moves them in the animation phase.
class Skeleton : public Component {
public:
    void SetBones(Bones bones);
    const Bones& GetBones() const { return bones; }
    /// Makes that bone, with all that hangs on it, so much larger than in the model. Clips know nothing of it.
    void Grow(const std::string& bone, float size);

    /// A matrix for each bone, from the bone's own space into that of the object.
    const std::vector<glm::mat4>& Pose() const { return pose; }
    /// Grows with each change of the pose.
    uint32_t PoseVersion() const { return version; }
    int Find(std::string_view bone) const;  // none: -1
    /// From the bone's space into the world; the object's own matrix when there is no such bone.
    glm::mat4 World(std::string_view bone) const;

    /// Where clips put the bones, one place for each. Moved brings the pose and the anchors up to date.
    std::vector<BonePlace>& Places() { return places; }
    /// How a bone is turned in the pose, as the object sees it.
    glm::quat TurnOf(int bone) const;
    /// Turns the bone by so much, as the object sees it, with all that hangs on it. The pose follows with Moved.
    void Turn(int bone, const glm::quat& by);
    void Moved();

    /// The pose as all models of the figure are drawn, worked out by the first of them.
    struct {
        std::vector<glm::vec4> rows;  // three a bone that bends, from the model at rest into the world
        uint32_t pose = 0, place = 0;
    } inWorld;

private:
    friend class Anchor;
    Bones bones;
    std::vector<BonePlace> places;
    std::vector<glm::mat4> pose;
    uint32_t version = 0;
    std::string grown;
    float size = 1;
    int grownBone = -1;
    std::vector<Ref<class Anchor>> anchors;

    NAMES(Skeleton)
};

/// Follows a bone, so that whatever hangs on its object hangs on a hand: `<Object name="RightHand"><Anchor
/// bone="rightHand"/></Object>`. The object stands directly below the figure's.
class Anchor : public Component {
public:
    std::string bone;

    void Created() override;
    void Follow();

private:
    Ref<Skeleton> skeleton;
    Bones found;  // the bones among which `place` counts
    int place = -1;

    NAMES(Anchor, bone)
};
