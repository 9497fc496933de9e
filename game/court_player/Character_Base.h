/// A player's body: dressed by what the tables say of his looks, with anchors for what hangs on him. When a clip asks
/// for something at one of its moments, the body passes that on to the player who owns it.
///
/// It looks along its z axis. `Player::InitCharacter` makes and dresses one.
#pragma once

#include "engine/json/Json.h"
#include "engine/world/Model.h"

class Player;

class Character_Base : public Component {
public:
    // ---- Dressing, in this order. Ids count from 1, as in the tables; 0 is none.

    /// Says from how far away it is seen: on the bench, on the court, on the stage of a screen, or close up.
    enum Detail { Bench, Court, Stage, Near };
    /// A new one, without a parent.
    static Character_Base* InitHeight(int height, Detail detail = Court);
    void InitFace(int raceId, int faceId, int textureId, int hairId, int beardId, int glassId);
    /// His head, hair and beard become those for that distance, as when the camera comes nearer for a while.
    void ShowHead(Detail seen);
    /// The same for his body and clothes.
    void ShowBody(Detail seen);
    void InitSkin(int weight, int leftArm, int rightArm, int leftLeg, int rightLeg);
    void InitEmblem(int emblemId);
    void InitEmblemEmpty();
    void InitShoes(int shoesId);
    /// In the street, everybody wears what he likes.
    void InitUniform(bool isUser, bool isHome, int emblemId, int gameMode, int playerIndex, int takeOffId);
    /// Substitutes wear it instead of their dress.
    void InitTracksuit(Colour colour);
    /// What a "coach" or a "referee" wears instead of all that.
    void InitStaff(const std::string& office);
    /// Puts the number on his back, where the dress has one.
    void InitNumber(int number);

    // ---- Steps, turns and the ball, at moments of a clip. The argument is their duration.
    void DribbleBegin(float duration);
    void DribbleR2L(float duration);
    void DribbleL2R(float duration);
    void MoveForward(float duration);
    void MoveForward_0_2();
    void MoveForward_0_3();
    void MoveForward_0_4();
    void MoveBack(float duration);
    void MoveRight(float duration);
    void MoveLeft(float duration);
    void StepbackMove(float duration);
    void TurnLeft();
    void TurnRight();
    void PivotRight(float duration);
    void PivotLeft(float duration);
    void SpinLeft(float duration);
    void SpinRight(float duration);
    void GetPass();
    void Jump(float duration);
    void JumpHalf(float duration);
    /// Pushes the first opponent who is near.
    void PushBack();
    void PushBackPosition();
    void AttachBallLeft();
    void AttachBall();
    void PassUp();
    void PassUpDown();
    void Pass();

    // ---- Shots: the farther the hoop, the higher and longer they fly
    void ShootJumper();
    void ShootFailJumper();
    void ShootStepback();
    void ShootPaintZone();
    void ShootHook(float duration);
    void ShootFadeaway();
    void ShootLayup();
    void ShootLayupFail();
    void ShootLayupDouble();
    void ShootLayupReverse();
    void ShootFloater();
    void ShootFreeThrow();
    void ShootContactShoot();
    void ShootLayupScoopShoot();
    void SpinRayupShoot();
    void ShootTipInShoot();
    void ShootTipInShoot2();

    Ref<Player> player;  // whose body this is

    // The middle of a held ball, and the finger ends
    Ref<Object> leftHand, rightHand, rightHandEnd;
    // Where the ball is when a dunk of that kind slams it
    Ref<Object> onehandDunkPosition, twohandDunkPosition, twohandDunkLowPosition, windmillDunkPosition,
        doubleDunkPosition, backhandDunkPosition, allyoopDunkPosition;
    Ref<Object> DialoguePosition, NamePosition;  // over his head
    Ref<Object> fxLayer, fxLayer_Stamina;        // his skill's flames at his feet, sweat over a tired head
    Ref<Object> hipPos;                          // the point of the body that screens keep in the middle

private:
    /// Something that he wears. On the court it has two models: the one that is seen, and a simpler one for the mirror
    /// image and the shadow.
    struct Piece {
        std::vector<Ref<Model>> models;
        std::map<std::string, std::shared_ptr<Surface>> worn;  // by slot

        void Wear(const std::string& slot, std::shared_ptr<Surface> surface);
    };
    void Show(Piece& piece, Object* on, const std::string& file, const std::string& mesh, Detail seen);
    void DressHead();
    void Bare(std::initializer_list<const char*> slots);
    float ToHoop() const;
    void LateFrame() override;

    Detail detail = Court, headSeen = Court, bodySeen = Court;
    float slim = 0;  // how much slimmer his height makes him, and then his weight
    Piece body, face, hair, beard, glasses, shoes;
    struct {
        Json face;
        int hair = 0, beard = 0, glasses = 0;
    } looks;
    Ref<Object> top;  // of his head
    std::shared_ptr<Surface> skin;
    std::string numberColour, numberBorder;  // none on dresses without a number

    NAMES(Character_Base, DribbleBegin, DribbleR2L, DribbleL2R, MoveForward, MoveForward_0_2, MoveForward_0_3,
          MoveForward_0_4, MoveBack, MoveRight, MoveLeft, StepbackMove, TurnLeft, TurnRight, PivotRight, PivotLeft,
          SpinLeft, SpinRight, GetPass, Jump, JumpHalf, PushBack, PushBackPosition, AttachBallLeft, AttachBall, PassUp,
          PassUpDown, Pass, ShootJumper, ShootFailJumper, ShootStepback, ShootPaintZone, ShootHook, ShootFadeaway,
          ShootLayup, ShootLayupFail, ShootLayupDouble, ShootLayupReverse, ShootFloater, ShootFreeThrow,
          ShootContactShoot, ShootLayupScoopShoot, SpinRayupShoot, ShootTipInShoot, ShootTipInShoot2)
};
