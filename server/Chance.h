/// Random numbers whose state is saved with the club: the same club with the same requests always draws the same.
#pragma once

#include <random>

#include "server/Fields.h"

struct Chance {
    uint64_t state = 0;
    FIELDS(state)

    uint64_t Next() {
        constexpr uint64_t saved = INT64_MAX;  // no larger number can be read from a saved club
        uint64_t x = state = (state + 0x9e3779b97f4a7c15) & saved;
        x = (x ^ x >> 30) * 0xbf58476d1ce4e5b9;
        x = (x ^ x >> 27) * 0x94d049bb133111eb;
        return x ^ x >> 31;
    }
    /// Draws a number from 0 to below 1.
    double Share() { return double(Next() >> 11) / double(1ull << 53); }
    /// From 0 to below the count.
    int Below(int count) { return int(Next() % uint64_t(count)); }
    bool Happens(double share) { return Share() < share; }
    template <class T>
    const T& Pick(const std::vector<T>& items) {
        return items[Below(int(items.size()))];
    }
    /// Draws a number around 0 with a deviation of 1, and never beyond 6.
    double Spread() {
        double sum = -6;
        for (int n = 0; n < 12; ++n) sum += Share();
        return sum;
    }
    template <class T>
    void Shuffle(std::vector<T>& items) {
        for (int n = int(items.size()); n > 1; --n) std::swap(items[n - 1], items[Below(n)]);
    }
};

/// Draws a number from 0 to below the count for a prize. A club's own numbers won't do for that: they follow from its
/// name and its requests, so anybody could find out on a server of his own which requests win.
inline int Luck(int count) {
    std::random_device device;
    return std::uniform_int_distribution(0, count - 1)(device);
}
