/// The ways in which a ball goes in or out. Plays hold the numbers.
#pragma once

enum class ShotSuccessType : int {
    CleanShot,
    BankShot,
    HitRimBack,
    HitRimLeftRight,
    HitRim5Times,
    RimBackToDown,
    RimBackToFront,
    RimFrontToBackBoardToRim,
    RimFrontToBackBoard,
    RimBounceManyTimes,
    BankShot_High,
    MiniGame_CleanShot_ExceptParticle
};

enum class ShotFailType : int {
    Air,
    HitRimFront,
    HitRimSide,
    Bank,
    HitBackboard,
    RimBackToFront,
    RimFrontToBackBoardToRim,
    RimFrontToBackBoard,
    RimBounceManyTimes,
    HitRimSideOnce,
    // Of the three-point contest
    MiniAir2,
    MiniAir3,
    MiniAirThorw4,
    MiniAirThrow5
};
