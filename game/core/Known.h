/// The kinds of money and goods that the club has had. A newcomer sees only those: each appears when he gets the first
/// of it. Clubs that are older than this knowledge have everything.
#pragma once

#include "game/core/Protocol.h"
#include "game/core/Stored.h"

class Known {
public:
    /// `param` tells the chips apart.
    static bool Has(int type, int param = 0) { return !(toCome & Bit(type, param)); }
    /// He gets some of it. Answers whether it is the first.
    static bool Meet(int type, int param = 0) {
        if (Has(type, param)) return false;
        toCome = toCome & ~Bit(type, param);
        return true;
    }
    /// His club has just been founded.
    static void Nothing() { toCome = -1; }
    static void Everything() { toCome = 0; }

private:
    static int Bit(int type, int param) {
        constexpr int chips = 16;  // stand behind all types
        return 1 << (type == VX::Data::RewardType::DraftTicket ? chips + param : type);
    }
    static inline Stored<int> toCome{"KINDS_TO_COME"};  // a bit for each
};
