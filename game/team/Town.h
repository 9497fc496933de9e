/// The town tab: 23 plots on a ground of their own, and above them the balls to collect, the next building and what all
/// buildings bring. One finger moves the town, two fingers or the wheel zoom, and a tap chooses a building. The ground
/// stands in assets/scenes/town.xml.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/world/Camera.h"
#include "game/core/TouchInput.h"
#include "game/lobby/LobbyTab.h"
#include "game/records/Player.h"
#include "game/team/BuiltSlot.h"

/// Floats over a plot: the balls of its building, or the way into it.
class BuiltUI : public Component {
public:
    void UpdatePosition(const Camera& eye);
    void UpdateGenBall();

    void OnGetBall();
    /// Opens the building's popup. For buildings with minigames, the server is first asked for their coins.
    void OnOpenPopup();

    Ref<BuiltSlot> target;
    int ballGen = -1;          // the balls that it shows; -1: not known
    Maybe<Image> imgBuilding;  // of the next building
    Maybe<Object> tail;        // points to the plot
    Maybe<Text> txtBuild;
    Maybe<Object> locked;  // shown while the club's level is too low

private:
    void Shown() override;

    Maybe<Button> btnGetBall;
    Maybe<Text> txtName, txtBallGen;
    Maybe<Object> ballGenMaxMark;
    float risen = 1;  // while it springs up

    NAMES(BuiltUI, imgBuilding, tail, txtBuild, locked, btnGetBall, txtName, txtBallGen, ballGenMaxMark, OnGetBall,
          OnOpenPopup)
};

class Built : public Component, public LobbyTab {
public:
    /// The lobby's town.
    static Built& Get();

    // ---- What is shown (Town.cpp)

    void UpdateAlarm() override;
    /// Offers the next building and brings its plot into view.
    void UpdateBtnBuilding();
    void MoveToSlot(const BuiltSlot& slot);
    /// Brings two neighbours into view.
    void MoveBetween(const BuiltSlot& one, const BuiltSlot& other);
    /// Opens the popup of any building, even one that isn't built yet, except for those with minigames. Guide missions
    /// do this.
    void OpenSlotPopup(int id);
    /// Leads from any screen into one of the town's gyms, to train that player.
    void OpenTraining(int gym, const std::shared_ptr<VX::Data::Player>& player);

    /// A popup or page takes over: no buttons, and fingers do nothing. Whoever closes it calls Return.
    void StepAside();
    void Return();
    /// Calls Return when a new building has risen. With `bFocusNext`, the next plot is shown then.
    void ReturnLater(bool bFocusNext);
    static constexpr float rising = 3.2f;  // seconds that show only the new building; it grows in the first third
    /// Zooms in for a moment, to show the new building.
    void LeanIn();
    /// Nothing is chosen any more.
    void CancelTouch();

    // ---- Fingers (TownTouch.cpp)

    void OnTouchDown(const TouchInfo& touch);
    void OnTouchMove(const TouchInfo& touch);
    void OnTouchUp(const TouchInfo& touch);
    void OnMultiTouchDistance(float distance);
    void OnMultiTouchEnded();

    // ---- Balls (CollectAll.cpp)

    /// The building's balls have been collected: so many icons fly from its roof to the counter.
    void TakeBalls(BuiltSlot& slot, int icons = 5);
    void OnDetermineGetAll();
    void OnGetAll();
    void OnGetTripleBall();

    // ---- Buttons

    void OnInfo();
    void OnBasketBox();

    static constexpr float usualSize = 16;  // of the camera: half of the height in view
    Ref<Camera> builtCamera;
    std::vector<Ref<BuiltSlot>> slots;
    Ref<BuiltSlot> selectedSlot;   // last tapped or opened; trainings and minigames read it
    Ref<BuiltUI> btnBuild;         // over the plot of the next building
    Ref<BuiltUI> btnBuildAndBall;  // over the building that was tapped
    bool bTouchBlock = false;

private:
    void Created() override;
    void Shown() override;
    void Frame() override;
    void LateFrame() override;
    void Hidden() override;
    void Destroyed() override;

    BuiltSlot* SlotOf(int id) const;
    void ShowBalls();
    void KeepBuildInView();
    void ShowTotals();
    static void OfferBalls();

    /// Moves the view by parts of the screen's width.
    void Drag(const glm::vec3& offset);
    void Zoom(float pixels);
    void HoldStill();
    void Tap(glm::vec2 pixel);

    void GetAll(bool bWatchAd);
    void ShowCollected(int times);

    Ref<Object> town, cameraObject;  // the ground, and the object that carries the camera over it
    Ref<Object> canvas, alarmGetAll, BasketBannerBox;
    Ref<Element> head, foot;                                // the rows over the town; what lies between them is free
    std::vector<Ref<BuiltUI>> builtUIList, btnBallGenList;  // the first of the balls is the one to copy
    Ref<Button> btnGetAll;
    Ref<Text> txtAllStamina, txtAllDollar;
    int staminaShown = -1, dollarShown = -1;
    Tween returning;

    bool bTouchBegin = false;
    glm::vec3 firstTouchPosition{0};
    glm::vec3 glide{0};             // the town goes on a little when the finger lets go: screen widths a second
    float multitouchDistance = -1;  // between two fingers; -1: there is one at most
    double pinched = 0;             // when two fingers last touched the screen

    NAMES(Built, btnBuild, btnBuildAndBall, canvas, head, foot, alarmGetAll, BasketBannerBox, builtUIList,
          btnBallGenList, btnGetAll, txtAllStamina, txtAllDollar, OnTouchDown, OnTouchMove, OnTouchUp,
          OnMultiTouchDistance, OnMultiTouchEnded, OnDetermineGetAll, OnInfo, OnBasketBox)
};
