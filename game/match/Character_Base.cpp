/*
 * Builds the figure of a man from the ids of the tables: the ids lead to entries of one JSON file,
 * and these to meshes, pictures and colours. InitHeight creates the object with its skeleton, body
 * and anchors, and the other steps dress it piece by piece. InitFace has to run before InitSkin
 * and InitUniform, since it makes the skin surface that bare slots wear, and InitUniform before
 * InitNumber, since it chooses the colours of the number. Each piece remembers what it wears, so
 * its mesh can be exchanged later without dressing it again.
 */
#include "game/match/Character_Base.h"

#include "engine/animation/Animator.h"
#include "engine/graphics/Bitmap.h"
#include "engine/json/Json.h"
#include "engine/services/Files.h"
#include "game/core/GameInfo.h"
#include "game/court_player/Player.h"
#include "game/records/PickupGame.h"

namespace {

/// Which models, pictures and colours stand behind the ids of the tables.
const Json& Wardrobe() {
    // Read and parsed at the first call, then kept for the rest of the run.
    static const Json all = Json::Parse(Resources::Read("baked/players/players.json"));
    return all;
}
/// Ids beyond the end of a list mean its last entry.
Json Entry(const Json& list, int id) { return list[size_t(std::clamp(id, 1, std::max(int(list.Size()), 1)) - 1)]; }
/// More clubs than emblems begin with the first one again.
Json Club(int emblemId) {
    // Ids count from 1: with 30 clubs, emblem 31 gives index 0 again, and so does an id of 0 or
    // less. The lower bound of 1 keeps an empty list from dividing by zero.
    const Json clubs = Wardrobe()["clubs"];
    return clubs[size_t(std::max(emblemId - 1, 0)) % std::max(clubs.Size(), size_t(1))];
}

std::shared_ptr<WorldPicture> Picture(const std::string& name, Character_Base::Detail detail) {
    // detail itself is the index, so the order of the enum and of these sizes must change
    // together.
    constexpr int largest[] = {256, 512, 1024};
    return WorldPicture::Load("players/" + name, largest[detail]);
}
std::shared_ptr<Surface> Plain(SurfaceLook::Kind kind, const std::string& colour) {
    // A colour that can't be read becomes the default colour and doesn't stop the game.
    return std::make_shared<Surface>(SurfaceLook{.kind = kind, .colour = Colour::Read(colour).value_or(Colour())});
}
const std::shared_ptr<Surface>& Nothing() {
    // One surface shared by everybody, so it must not be changed through any of its users. It is
    // never deleted, so it still exists while other statics are destroyed at the end.
    static const auto& unseen =
        *new auto(std::make_shared<Surface>(SurfaceLook{.colour = {0, 0, 0, 0}, .sticker = true}));
    return unseen;
}

// The relief is loaded for Near alone. Cloth and skin take it from the same picture with different
// values of reliefPart.
SurfaceLook Cloth(const std::string& picture, Character_Base::Detail detail) {
    SurfaceLook look{.kind = Surface::Cloth, .picture = Picture(picture, detail), .twoSided = true};
    if (detail == Character_Base::Near) {
        look.relief = WorldPicture::Load("players/normal");
        look.reliefPart = {0, 0, 1, 0.5f};
    }
    return look;
}

/// The figures side by side. Their picture has how much of a pixel is figure in its red, with the border in its green.
Bitmap DrawNumber(int number, const Colour& figure, const Colour& border) {
    // The sheet has the ten digits side by side in cells of equal width. Its height is also the
    // width and height of the finished picture.
    static const Bitmap digits = Bitmap::Load(Resources::Path("baked/players/digits.webp"));
    const int size = digits.height, cell = digits.width / 10, step = cell * 94 / 100;
    const std::string text = std::to_string(std::clamp(number, 0, 99));
    // Centres one or two figures. With a size of 256 and a cell of 100, step is 94: a single
    // figure begins at 78, and two begin at 31 and 125.
    const int left = (size - cell - step * (int(text.size()) - 1)) / 2;
    Bitmap picture{size, size, std::vector<uint8_t>(size_t(size * size) * 4)};
    for (int y = 0; y < size; y++)
        for (int x = 0; x < size; x++) {
            float in = 0, covered = 0;
            // Cells overlap by 6 percent of their width, so a pixel may belong to two figures. The
            // larger value wins, and the empty rim of one figure doesn't wipe out the edge of the
            // other.
            for (int i = 0; i < int(text.size()); i++) {
                const int at = x - left - i * step;
                if (at < 0 || at >= cell) continue;
                const uint8_t* pixel =
                    &digits.pixels[size_t(y * digits.width + (text[size_t(i)] - '0') * cell + at) * 4];
                in = std::max(in, float(pixel[0]) / 255);
                covered = std::max(covered, float(pixel[1]) / 255);
            }
            // in = 1 gives the pure colour of the figure, in = 0 that of the border. What neither
            // covers gets covered = 0 as its alpha.
            const Colour colour = Mix(border, figure, in);
            const float parts[] = {colour.r, colour.g, colour.b, covered};
            for (int i = 0; i < 4; i++)
                picture.pixels[size_t(y * size + x) * 4 + size_t(i)] = uint8_t(parts[i] * 255 + 0.5f);
        }
    return picture;
}

// Pairs each member with the name of its bone, so that InitHeight can fill them in one loop. A new
// anchor needs a line here, or its member stays unset.
constexpr std::pair<Ref<Object> Character_Base::*, const char*> places[] = {
    {&Character_Base::leftHand, "leftHand"},
    {&Character_Base::rightHand, "rightHand"},
    {&Character_Base::rightHandEnd, "rightHandEnd"},
    {&Character_Base::onehandDunkPosition, "onehandDunkPosition"},
    {&Character_Base::twohandDunkPosition, "twohandDunkPosition"},
    {&Character_Base::twohandDunkLowPosition, "twohandDunkLowPosition"},
    {&Character_Base::windmillDunkPosition, "windmillDunkPosition"},
    {&Character_Base::doubleDunkPosition, "doubleDunkPosition"},
    {&Character_Base::backhandDunkPosition, "backhandDunkPosition"},
    {&Character_Base::allyoopDunkPosition, "allyoopDunkPosition"},
    {&Character_Base::DialoguePosition, "DialoguePosition"},
    {&Character_Base::NamePosition, "NamePosition"},
    {&Character_Base::fxLayer_Stamina, "fxLayer_Stamina"},
    {&Character_Base::hipPos, "hipPos"}};

Object* AddAnchor(Object* body, const char* bone) {
    Object* place = Object::Create(bone, body);
    auto* anchor = new Anchor;
    anchor->bone = bone;
    place->AddComponent(anchor);
    return place;
}

}  // namespace

// The first step for a new figure. detail must be set before Show, which chooses the meshes by it,
// and slim is kept for InitSkin, which adds it to the shape that comes from the weight.
Character_Base* Character_Base::InitHeight(int height, Detail detail) {
    const Json size = Entry(Wardrobe()["heights"], height);
    Object* object = Object::Create("Body");
    object->SetScale(size["scale"].Float());
    object->Add<Skeleton>();
    auto* base = object->Add<Character_Base>();
    base->detail = detail;
    base->slim = size["slim"].Float();
    auto* animator = new Animator;
    animator->controller = "player";
    animator->shortBody = height == 1;
    object->AddComponent(animator);
    base->Show(base->body, object, "players/player", "body");
    object->Get<Skeleton>()->Grow("head", size["head"].Float());
    for (const auto& [place, bone] : places) base->*place = AddAnchor(object, bone);
    base->fxLayer = Object::Create("fxLayer", object);
    return base;
}

// Puts a surface on the slot of that name in the models of this piece. It is remembered even if no
// model has such a slot now, because Show may bring in a mesh that does.
void Character_Base::Piece::Wear(const std::string& slot, std::shared_ptr<Surface> surface) {
    for (const Ref<Model>& model : models) {
        const int found = model->FindSlot(slot);
        // A mirror image on the floor is too faint for eyes, socks and sleeves, which would double its cost.
        const bool faint = model->onlyCasts;
        // On the faint model a slot counts if it is the first one or is called skin. The rest are
        // skipped, as the line below has covered them.
        if (found < 0 || (faint && found > 0 && slot != "skin")) continue;
        // On the faint model a surface spreads over the slots that follow, apart from the shirt,
        // which keeps to its own. If the shirt is slot 0 and the skin slot 1 of 5, the skin fills
        // slots 1 to 4.
        const int end = faint && slot != "shirt" ? model->SlotCount() : found + 1;
        for (int i = found; i < end; i++) model->SetSurface(i, surface);
    }
    // Moved at the very end, since the loop above still hands the surface to one model after the
    // other.
    worn[slot] = std::move(surface);
}

// Gives a piece its mesh at the levels that detail asks for. The first model is the one that is
// seen; a second one, always the ".far" mesh, is there for its shadow and mirror image.
void Character_Base::Show(Piece& piece, Object* on, const std::string& file, const std::string& mesh) {
    std::vector<std::string> levels = detail == Near    ? std::vector<std::string>{"", ".far"}
                                      : detail == Court ? std::vector<std::string>{".court", ".far"}
                                                        : std::vector<std::string>{".far"};
    if (&piece == &hair || &piece == &beard || &piece == &glasses) levels.resize(1);  // no shadow shows them
    for (size_t i = 0; i < levels.size(); i++) {
        // The first call creates the models, later calls give the existing ones another mesh. i
        // reaches the size of the list just when a model is missing, and the push makes the next i
        // fit again.
        if (i == piece.models.size()) {
            auto* model = new Model;
            model->casts = model->onlyCasts = i == 1;
            model->file = file;
            model->mesh = mesh + levels[i];
            on->AddComponent(model);
            piece.models.push_back(model);
        } else {
            piece.models[i]->Show(file, mesh + levels[i]);
        }
    }
    // A new mesh starts without the surfaces, so they are put on again. The loop goes over a copy
    // because Wear writes into worn.
    for (auto& [slot, surface] : std::map(piece.worn)) piece.Wear(slot, surface);
}

void Character_Base::InitFace(int raceId, int faceId, int textureId, int hairId, int beardId, int glassId) {
    const Json faces = Wardrobe()["faces"];
    // The first face is the fallback when nothing fits.
    Json chosen = faces[0];
    for (const Json& one : faces) {
        const bool fits = one["race"].Int() == raceId && one["face"].Int() == faceId;
        // Tone 1 fits any textureId, and the last match wins because the loop goes on. So the
        // entry with tone 1 must stand before the special tones: with tones 1 and 3, textureId 3
        // takes the second and textureId 2 the first.
        if (fits && (one["tone"].Int() == 1 || one["tone"].Int() == textureId)) chosen = one;
    }
    const std::string mesh = chosen["mesh"].Text(), hairColour = chosen["hair"].Text();

    SurfaceLook look{.kind = Surface::Skin, .picture = Picture(chosen["skin"].Text(), detail)};
    Show(face, &object(), "players/player", mesh);
    // Made before the relief is added to look below, so that the relief goes to skin alone and not
    // to the head.
    const auto head = std::make_shared<Surface>(look);
    face.Wear("face", head);
    if (detail == Bench)  // eyes and socks would cost as much as a whole man there
        face.Wear("eye", head);
    else
        face.Wear("eye", std::make_shared<Surface>(
                             SurfaceLook{.kind = Surface::Eye, .picture = Picture(chosen["eye"].Text(), detail)}));
    if (detail == Near) {
        look.relief = WorldPicture::Load("players/normal");
        look.reliefPart = {0, -0.7857f, 1, 1.7857f};
    }
    skin = std::make_shared<Surface>(look);

    Object* top = AddAnchor(&object(), "hairPos");
    // Hair and beard differ in their table and in the blended edge, and softEdge decides both. The
    // mesh name takes the id as it is, while Entry limits it for the picture, so each id in use
    // needs its own mesh. The hair colour must be readable, as it has no fallback here.
    const auto grow = [&](Piece& piece, const std::string& what, int id, bool softEdge) {
        Show(piece, top, "players/hair", what + std::to_string(id));
        const std::string picture = Entry(Wardrobe()[softEdge ? "beards" : "hair"], id)["texture"].Text();
        piece.Wear("hair", std::make_shared<Surface>(SurfaceLook{.kind = Surface::Hair,
                                                                 .colour = *Colour::Read(hairColour),
                                                                 .picture = Picture(picture, detail),
                                                                 .blended = softEdge}));
    };
    if (hairId > 0) grow(hair, "hair", hairId, false);
    if (detail == Bench) return;  // too far away for what is small
    if (beardId > 0) grow(beard, "beard", beardId, true);
    if (glassId > 0) {
        const Json pair = Entry(Wardrobe()["glasses"], glassId);
        Show(glasses, top, "players/hair", "glasses" + std::to_string(glassId));
        glasses.Wear("frame", Plain(Surface::Gloss, pair["frame"].Text()));
        auto lens = Plain(Surface::Gloss, pair["lens"].Text());
        // Changed before anybody wears the lens.
        lens->colour.a = pair["alpha"].Float();
        lens->blended = true;
        // A lens with an alpha of 0.3 is shown at Near and left out on the court; one with 0.8 is
        // shown in both.
        glasses.Wear("lens", detail == Near || lens->colour.a > 0.5f ? lens : Nothing());
    }
    // The shapes of beards and glasses bear the name of the face mesh, and full weight fits them
    // to this face.
    for (Piece* piece : {&beard, &glasses})
        for (const Ref<Model>& model : piece->models) model->SetShape(mesh, 1);
}

// Needs the surface from InitFace; called earlier, it would put an empty pointer on the slots.
void Character_Base::Bare(std::initializer_list<const char*> slots) {
    for (const char* slot : slots) body.Wear(slot, skin);
}

// Bares the whole body first and then draws socks and sleeves over it, so calling it after
// InitUniform or InitStaff would undo bare arms or the clothes of the staff.
void Character_Base::InitSkin(int weight, int leftArm, int rightArm, int leftLeg, int rightLeg) {
    // Weight 1 gives 1, weight 2 gives 0.5, and from 3 on it is 0. The share that belongs to the
    // height is added on top.
    const float thin = std::clamp(1.5f - 0.5f * float(weight), 0.f, 1.f);
    for (const Ref<Model>& model : body.models) model->SetShape("slim", thin + slim);
    Bare({"skin", "shoulder", "leg.L", "shin.L", "leg.R", "shin.R", "arm.L", "forearm.L", "arm.R", "forearm.R"});
    body.Wear("sock", detail == Bench ? skin : Plain(Surface::Cloth, "#EDEDF2"));

    // Each entry has a colour for the upper and one for the lower half of the limb. A half without
    // text keeps the skin from Bare, which makes short sleeves possible. An id of 0 or less means
    // no sleeve.
    const auto sleeve = [this](const char* list, int id, const char* upper, const char* lower) {
        if (id <= 0) return;
        const Json colours = Entry(Wardrobe()[list], id);
        for (size_t i = 0; i < 2; i++)
            if (colours[i].IsText()) body.Wear(i ? lower : upper, Plain(Surface::Cloth, colours[i].Text()));
    };
    sleeve("sleeveArm", leftArm, "arm.L", "forearm.L");
    sleeve("sleeveArm", rightArm, "arm.R", "forearm.R");
    sleeve("sleeveLeg", leftLeg, "leg.L", "shin.L");
    sleeve("sleeveLeg", rightLeg, "leg.R", "shin.R");
}

void Character_Base::InitEmblem(int emblemId) {
    body.Wear(
        "emblem",
        std::make_shared<Surface>(SurfaceLook{
            .kind = Surface::Cloth, .picture = Picture(Club(emblemId)["emblem"].Text(), detail), .sticker = true}));
}
void Character_Base::InitEmblemEmpty() { body.Wear("emblem", Nothing()); }

// Type 0 takes the first mesh, any other type the second.
void Character_Base::InitShoes(int shoesId) {
    const Json pair = Entry(Wardrobe()["shoes"], shoesId);
    Show(shoes, &object(), "players/player", pair["type"].Int() == 0 ? "shoes1" : "shoes2");
    shoes.Wear("shoe", std::make_shared<Surface>(
                           SurfaceLook{.kind = Surface::Leather, .picture = Picture(pair["texture"].Text(), detail)}));
}

// Chooses between the dress of a club and street clothes. Street clothes are for pickup games
// outside the hall; they have neither emblem nor number, so InitEmblem must not follow them.
void Character_Base::InitUniform(bool isUser, bool isHome, int emblemId, int gameMode, int playerIndex, int takeOffId) {
    const bool inHall = GameInfo::gameType == GameType::Pickup && VX::Data::PickupGame.IsInHall();
    if (gameMode != GameType::Pickup || inHall) {
        const Json dress = Club(emblemId)[isHome ? "home" : "away"];
        body.Wear("shirt", std::make_shared<Surface>(Cloth(dress["texture"].Text(), detail)));
        numberColour = dress["number"].Text();
        numberBorder = dress["border"].Text();
        return;
    }
    const Json street = Wardrobe()["pickup"];
    // playerIndex counts from 0 and Entry from 1.
    std::string shirt = Entry(street[isUser ? "home" : "away"], playerIndex + 1).Text();
    // The user's first two men play without a shirt: they get another body mesh, and their arms
    // are bared again in case InitSkin gave them sleeves.
    if (isUser && playerIndex < 2) {
        const Json trousers = Entry(street["takeOff"], takeOffId);
        shirt = trousers["texture"].Text();
        Show(body, &object(), "players/player", trousers["mesh"].Text());
        Bare({"arm.L", "forearm.L", "arm.R", "forearm.R"});
    }
    body.Wear("shirt", std::make_shared<Surface>(Cloth(shirt, detail)));
    InitEmblemEmpty();
    // An empty colour is the sign for InitNumber to show no number, whatever number it is given.
    numberColour.clear();
}

// Overwrites what InitSkin and InitShoes have put on, so it belongs after them. The forearms keep
// their skin.
void Character_Base::InitStaff(const std::string& office) {
    const Json clothes = Wardrobe()["staff"][office];
    body.Wear("shirt", std::make_shared<Surface>(Cloth(clothes["texture"].Text(), detail)));
    const auto trousers = Plain(Surface::Cloth, clothes["trousers"].Text());
    for (const char* slot : {"leg.L", "shin.L", "sock", "leg.R", "shin.R"}) body.Wear(slot, trousers);
    const auto sleeve = Plain(Surface::Cloth, clothes["sleeve"].Text());
    for (const char* slot : {"shoulder", "arm.L", "arm.R"}) body.Wear(slot, sleeve);
    shoes.Wear("shoe", Plain(Surface::Leather, "#17181E"));
    InitEmblemEmpty();
    // The 0 isn't drawn as long as numberColour is empty, which it is unless a club dress was put
    // on before.
    InitNumber(0);
}

void Character_Base::InitNumber(int number) {
    if (numberColour.empty()) return body.Wear("number", Nothing());
    const Colour figure = *Colour::Read(numberColour), border = *Colour::Read(numberBorder);
    // The callback has its own copies of number and colours, so it doesn't matter when the picture
    // is drawn or whether the dress has changed by then.
    auto picture = std::make_shared<WorldPicture>([=] { return DrawNumber(number, figure, border); });
    body.Wear("number",
              std::make_shared<Surface>(SurfaceLook{.kind = Surface::Cloth, .picture = picture, .sticker = true}));
}

/// Below him, even when he flies, and a little farther from the viewer, so that flames don't hide him.
void Character_Base::LateFrame() {
    // Without flames the layer isn't moved at all, which spares the work for most frames.
    if (!player || !player->condition.fxSkill) return;
    constexpr float hips = 1.75f, behind = 0.5f;
    // The drop grows with the man: at a scale of 1.1 it is 1.925 below the hips. World values are
    // set because fxLayer hangs on the body and would otherwise turn and tilt with it.
    fxLayer->SetWorldPosition(hipPos->WorldPosition() + glm::vec3(0, -hips * object().Scale().y, behind));
    fxLayer->SetWorldRotation(glm::quat(1, 0, 0, 0));
}
