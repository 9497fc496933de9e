/*
 * Makes ten players, dresses them and freezes each at a set time of his clip, so that a moment
 * looks the same in each run. The table of moments says who stands where; the constructor of Squad
 * goes through it, lets AddPlayer build each man, then places him, turns him and winds his clip
 * forward. Move brings the clips on and writes the poses into the skeletons. The constructor ends
 * with a Move of no time, so the men are already posed when it returns.
 */
#include "tests/engine/world/Squad.h"

namespace {

// head and hair name meshes, skin, eye and hairPicture name pictures, and hairColour is text for
// Colour::Read.
struct Face {
    const char *head, *skin, *eye, *hair, *hairPicture, *hairColour;
};
// The number of a man, here and in a Role, is an index into this table, so it must be from 0 to 4.
constexpr Face faces[] = {{"head11", "skin-112", "eye-1", "hair1", "hair-curls", "#2F2A29"},
                          {"head21", "skin-212", "eye-3", "hair2", "hair-strands", "#5C4433"},
                          {"head12", "skin-123", "eye-0", "hair3", "hair-curls", "#2F2A29"},
                          {"head31", "skin-312", "eye-1", "hair7", "hair-strands", "#3C312A"},
                          {"head13", "skin-133", "eye-0", "hair14", "hair-curls", "#2F2A29"}};

struct Role {
    const char* clip;
    float time, x, z, facing;  // seconds into the clip; degrees from the right, towards the far side
    bool guest;
    int man;
    float up = 0;
};
// In each moment both sides have five men, and each side uses every face once.
const std::map<std::string, std::vector<Role>> moments{{"shot",
                                                        {{"jumper", .97f, 12.2f, -4.8f, 14, false, 0},
                                                         {"get_twohands_jump", .6f, 14.2f, -4.3f, 194, true, 1, .4f},
                                                         {"run_forward", .1f, 5.4f, 3.6f, -12, false, 3},
                                                         {"run_forward", .42f, 7.8f, 2.9f, 0, true, 3},
                                                         {"defence", .3f, 16.4f, 9.6f, -105, false, 1},
                                                         {"defence", .15f, 16.6f, 6.7f, 80, true, 0},
                                                         {"defence", .7f, 18, 3.2f, -130, false, 4},
                                                         {"defence", .15f, 19.7f, 2, 195, true, 4},
                                                         {"defence", .3f, 18.7f, -3.5f, 170, false, 2},
                                                         {"defence", .7f, 20.5f, -2.2f, 185, true, 2}}},
                                                       {"dunk",
                                                        {{"dunk_onehand", .77f, 20.95f, .1f, 0, false, 0},
                                                         {"get_twohands_jump", .6f, 22.55f, -1.15f, 160, true, 2},
                                                         {"run_forward", .42f, 16.6f, -2.2f, 14, false, 2},
                                                         {"defence", .15f, 18.2f, 2.9f, -25, true, 1},
                                                         {"defence", .7f, 23.3f, 2.6f, 205, true, 4},
                                                         {"defence", .3f, 15.4f, 5.6f, -30, false, 1},
                                                         {"stand", .4f, 17.3f, 6.8f, -45, true, 3},
                                                         {"run_forward", .1f, 9, 0, 0, false, 3},
                                                         {"run_forward", .42f, 10.5f, 3, 0, true, 0},
                                                         {"defence", .3f, 21.4f, 9.6f, -90, false, 4}}}};

// The names are filled in before the model joins its object, and AddPlayer looks up slots as soon
// as this returns.
Model* Part(Object* parent, const std::string& file, const std::string& mesh) {
    auto* model = new Model;
    model->file = file;
    model->mesh = mesh;
    Object::Create(mesh, parent)->AddComponent(model);
    return model;
}

std::shared_ptr<Surface> Wear(const SurfaceLook& look) { return std::make_shared<Surface>(look); }

}  // namespace

// A near man gets the meshes without a suffix, larger pictures and a relief, and his models cast
// their own shadows. For the others the suffix leads to simpler meshes, such as "head11.court",
// and separate meshes cast the shadows.
Object* AddPlayer(int man, bool guest, bool near) {
    Object* player = Object::Create("player");
    player->Add<Skeleton>();
    const Face& face = faces[man];
    const std::string tag = near ? "" : ".court";
    const auto picture = [&](const std::string& name) {
        return WorldPicture::Load("players/" + name, near ? 1024 : 256);
    };
    SurfaceLook skin{.kind = Surface::Skin, .picture = picture(face.skin)};
    // Made before the relief is added to skin below, so the head goes without it and only the body
    // gets it.
    const auto head = Wear(skin);
    SurfaceLook cloth{
        .kind = Surface::Cloth, .picture = picture(guest ? "kit-02-home" : "kit-08-home"), .twoSided = true};
    if (near) {
        skin.relief = cloth.relief = WorldPicture::Load("players/normal");
        skin.reliefPart = {0, -0.7857f, 1, 1.7857f};
        cloth.reliefPart = {0, 0, 1, 0.5f};
    }
    const auto body = Wear(skin), kit = Wear(cloth);

    std::vector<Model*> seen{Part(player, "players/player", "body" + tag)};
    // This fills each slot with skin, and the named slots are dressed afterwards. The other way
    // round, skin would cover the kit.
    seen[0]->SetSurfaces(body);
    seen[0]->SetSurface(seen[0]->FindSlot("shirt"), kit);
    seen[0]->SetSurface(seen[0]->FindSlot("sock"), Wear({.kind = Surface::Cloth, .colour = {0.93f, 0.93f, 0.95f, 1}}));
    seen[0]->SetSurface(
        seen[0]->FindSlot("emblem"),
        Wear({.kind = Surface::Cloth, .picture = picture(guest ? "emblem-02" : "emblem-08"), .sticker = true}));
    seen[0]->SetSurface(seen[0]->FindSlot("number"), Wear({.colour = {0, 0, 0, 0}, .sticker = true}));
    seen.push_back(Part(player, "players/player", face.head + tag));
    // The head's slots are taken by number: 0 is the skin and 1 the eyes.
    seen.back()->SetSurface(0, head);
    seen.back()->SetSurface(1, Wear({.kind = Surface::Eye, .picture = picture(face.eye)}));
    seen.push_back(Part(player, "players/player", "shoes1" + tag));
    seen.back()->SetSurfaces(Wear({.kind = Surface::Leather, .picture = picture("shoe-1")}));

    // The hair hangs on an object of its own, tied to a bone by the anchor, and not directly on
    // the player like the other parts.
    Object* top = Object::Create("hairPos", player);
    auto* anchor = new Anchor;
    anchor->bone = "hairPos";
    top->AddComponent(anchor);
    seen.push_back(Part(top, "players/hair", face.hair + tag));
    // The result of Read is used unchecked, so each hairColour in the table must be a colour it
    // can read.
    seen.back()->SetSurfaces(
        Wear({.kind = Surface::Hair, .colour = *Colour::Read(face.hairColour), .picture = picture(face.hairPicture)}));
    if (near) return player;

    // The visible parts stop casting, hair and shoes too; the two meshes made below cast for the
    // whole man and are not seen themselves.
    for (Model* model : seen) model->casts = false;
    for (const std::string& mesh : {std::string("body.shade"), face.head + std::string(".shade")}) {
        Model* shade = Part(player, "players/player", mesh);
        shade->SetSurfaces(body);
        // A mesh without a shirt gives -1 here and keeps the body's surface throughout.
        if (const int shirt = shade->FindSlot("shirt"); shirt >= 0) shade->SetSurface(shirt, kit);
        shade->onlyCasts = true;
    }
    return player;
}

Squad::Squad(const std::string& moment) {
    const Controller& clips = Controller::Load("players/player.clips");
    for (const Role& role : moments.at(moment)) {
        Object* player = AddPlayer(role.man, role.guest, false);
        player->SetPosition({role.x, role.up, role.z});
        // The models look along +z, while facing counts from +x towards +z, hence the 90. Facing 0
        // turns a man by 90 degrees to look along +x; facing 90 leaves him as he is.
        player->SetRotation(glm::angleAxis(glm::radians(90 - role.facing), glm::vec3(0, 1, 0)));
        // The reference holds only until the next emplace_back, which may move the men, so it is
        // used within this round alone.
        Man& man = men.emplace_back();
        man.skeleton = player->Get<Skeleton>();
        // A negative index becomes a huge one as size_t, so at throws instead of reading outside
        // the list.
        man.playback.Begin(clips.states.at(size_t(clips.Find(role.clip))).clip);
        man.playback.Advance(role.time);
    }
    Move(0);
}

void Squad::Move(float seconds) {
    for (Man& man : men) {
        man.playback.Advance(seconds);
        // Pose fills in the places of the bones, and only then may Moved announce them.
        man.playback.Pose(man.skeleton->GetBones(), man.skeleton->Places());
        man.skeleton->Moved();
    }
}
