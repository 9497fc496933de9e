/// What a new user already knows of the game, which decides what screens show him. Money and goods appear when he gets
/// the first of them, and parts of the lobby one by one between his first matches. Clubs that are older than this
/// feature see everything.
#pragma once

#include "game/core/Protocol.h"
#include "game/core/ScreenParts.h"
#include "game/core/Tour.h"

class Known {
public:
    /// Whether the user has ever had this kind of money or goods. `param` tells the chips apart.
    static bool Has(int type, int param = 0) { return !(toCome & Bit(type, param)); }
    /// Is called when the user gets some of it.
    static void Meet(int type, int param = 0) { Take(toCome, Bit(type, param)); }
    /// Is called when the user is told what it is good for. Returns true only the first time.
    static bool Explain(int type, int param = 0) { return Take(toExplain, Bit(type, param)); }
    /// Is called for a new club, whose user knows nothing yet.
    static void Nothing() { toCome = toExplain = -1, matches = 0; }
    static void Everything() { toCome = toExplain = 0, matches = all; }

    // ---- Parts of the lobby, and after how many matches they appear
    struct Part {
        int after;
    };
    static constexpr Part StaminaBoost{1}, Dots{2}, Town{2}, SpecialGames{2}, Wheel{3}, ClutchTime{3}, Adverts{3},
        ChipShop{3}, Missions{4}, Standings{5}, Letters{6}, Gifts{7}, Rest{8};
    static bool Has(Part part) { return !Tour::IsFirstEvening() && matches >= part.after; }
    /// Returns `count`, or 0 as long as the user doesn't have that part.
    static int News(Part part, int count) { return Has(part) ? count : 0; }
    /// Hides the button that leads to a part until the part appears; then the button springs in.
    static void Show(const Ref<Object>& way, Part part) {
        if (!way || way->OwnActive() == Has(part)) return;
        way->SetActive(Has(part));
        if (Has(part)) SpringIn(*way, 0.4f);
    }
    static constexpr int all = 1000;
    static inline Stored<int> matches{"MATCHES_KNOWN", all};  // since the club was founded

private:
    static int Bit(int type, int param) {
        constexpr int chips = 16;  // stand behind all types
        return 1 << (type == VX::Data::RewardType::DraftTicket ? chips + param : type);
    }
    static bool Take(Stored<int>& kinds, int kind) {
        const bool there = kinds & kind;
        if (there) kinds = kinds & ~kind;
        return there;
    }
    static inline Stored<int> toCome{"KINDS_TO_COME"}, toExplain{"KINDS_TO_EXPLAIN"};  // a bit for each
};
