/// The kinds of money and goods that the club has had. A newcomer sees only those: each appears when he gets the first
/// of it. Clubs that are older than this knowledge have everything.
#pragma once

#include "game/core/Protocol.h"
#include "game/core/Stored.h"

class Known {
public:
    /// `param` tells the chips apart.
    static bool Has(int type, int param = 0) { return !(toCome & Bit(type, param)); }
    /// He gets some of it.
    static void Meet(int type, int param = 0) { Take(toCome, Bit(type, param)); }
    /// He is told what it is good for. Answers whether that is new to him.
    static bool Explain(int type, int param = 0) { return Take(toExplain, Bit(type, param)); }
    /// His club has just been founded.
    static void Nothing() { toCome = toExplain = -1; }
    static void Everything() { toCome = toExplain = 0; }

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
