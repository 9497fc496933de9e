/// The codes with which a request fails, for client and server. `OS_error_Lang` has a text for all but the last.
#pragma once

#include <cstddef>

struct ErrorCode {
    enum Value : int {
        ConnectionLost = 100,  // no server has answered
        NoReason = 101,
        AtTop = 104,
        SessionEnded = 105,
        SignInFailed = 106,
        Maintenance = 107,
        DiskFull = 108,     // the disk of the server
        NotWritable = 109,  // the server's folder
        OldVersion = 112,
        ItemsShort = 204,
        NotYet = 901,
        GemsShort = 1101,
        DollarsShort = 1102,
        ChipsShort = 1103,
        NickLength = 1105,
        NickTaken = 1107,
        BallsShort = 1109,
        RemediesShort = 1112,
        NickLetters = 1113,
        TrainingBallsShort = 1114,
        TacticCoinsShort = 1115,
        PlayCoinsShort = 1116,
        PurchaseFailed = 2001,
        NotPossible = 3001,
        NotFound = 3002,
        UserBlocked = 10000
    };
    /// Whether the player has to do something about his disk before anything can be saved.
    static constexpr bool IsAboutDisk(int code) { return code == DiskFull || code == NotWritable; }
};

/// The least and most letters in a club's name. Other names are refused with NickLength.
inline constexpr size_t shortestNick = 5, longestNick = 10;
