/// Shows a mesh where its object is, or a whole file of models as it stands.
///
///     <Model file="arena/hoop"/>
///     <Model file="players/player" mesh="body.court" casts="no"/>
///
/// A model that bends follows the Skeleton on its object or the next one above, so that body, head and shoes move as
/// one figure. If there is none, or one without bones, the model brings its own. A whole file whose object has an
/// Animator moves its nodes in the same way.
#pragma once

#include "engine/core/Object.h"
#include "engine/world/ModelFile.h"
#include "engine/world/Surface.h"

class Model : public Component {
public:
    std::string file, mesh;
    std::string without;  // a part that isn't drawn, since nobody would see it here
    bool visible = true;
    bool casts = true;  // a shadow and a mirror image on the floor
    bool onlyCasts = false;

    /// Exchanges the mesh; all slots wear their usual surfaces again.
    void Show(const std::string& file, const std::string& mesh);

    // ---- Slots: what the parts of the mesh wear
    int SlotCount() { return Ready() ? int(slots.size()) : 0; }
    int FindSlot(std::string_view name);  // none: -1
    /// Shared with others, unless `OwnSurface` was asked for before.
    const std::shared_ptr<Surface>& GetSurface(int slot);
    void SetSurface(int slot, std::shared_ptr<Surface> surface);
    void SetSurfaces(const std::shared_ptr<Surface>& surface);
    /// A copy for this model alone, made at the first call.
    Surface& OwnSurface(int slot);

    /// Gives the mesh so much of another form, such as "slim" or "smile", from 0 to 1. An unknown form changes nothing.
    void SetShape(std::string_view shape, float weight);
    bool changes = false;  // the shapes change while the model is seen, as in a face, so its points stay in memory

    // ---- For the painter
    struct Slot {
        std::shared_ptr<Surface> surface;
        bool own = false;
    };
    const std::vector<Slot>& Slots() const { return slots; }
    const ModelMesh& Parts() const { return *shown; }
    bool drawn = false;  // at least once
    const Mesh& OnCard();
    /// The object with whose skeleton it bends, or null.
    const Object* Figure() const { return skeleton ? &skeleton->object() : nullptr; }
    /// Three rows a bone lead from the model at rest into the world. There are none where nothing bends.
    std::span<const glm::vec4> BonesInWorld();
    /// A ball in the world that holds the whole model: its middle and radius.
    glm::vec4 Ball() const;
    uint32_t Layers() const { return layers; }
    bool Ready();

    static const std::vector<Model*>& All();

private:
    void Created() override;
    void Shown() override;
    void Hidden() override;
    void FindSkeleton();
    void Form();

    std::string readyFile, readyMesh;
    std::shared_ptr<ModelFile> source;
    const ModelMesh* shown = nullptr;
    std::vector<Slot> slots;
    std::vector<float> weights;    // of the shapes
    std::unique_ptr<Mesh> formed;  // the mesh with its shapes, when they have any weight
    bool formChanged = false;
    struct Points;
    std::shared_ptr<Points> points;
    Ref<Skeleton> skeleton;
    uint32_t layers = 1;

    NAMES(Model, file, mesh, without, visible, casts, onlyCasts)
};
