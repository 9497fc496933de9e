/*
 * Judges the power of a throw by fixed bands, with a row of them for each kind of ball. Rate tells
 * a make from a miss, Compliment and Make go on from its answer, and Miss sorts by limits of its
 * own.
 */
#include "game/minigames/ContestAim.h"

#include "game/core/Chance.h"
#include "game/core/Format.h"
#include "game/court_player/BallWay.h"

namespace {

// The limits rise in each row: farShort, tooShort, low, great, greatEnd, high, tooLong, farLong.
struct Row {
    float mark;
    float low, great, greatEnd, high;            // of the make
    std::array<int, 3> compliments;              // short of the middle, in it, beyond it
    float farShort, tooShort, tooLong, farLong;  // where these bands of misses end or begin
};
constexpr Row rows[] = {
    {80, 0.561f, 0.597f, 0.636f, 0.668f, {4, 2, 1}, 0.294f, 0.484f, 0.736f, 0.843f},
    {0, 0.463f, 0.504f, 0.540f, 0.569f, {1, 2, 4}, 0.235f, 0.395f, 0.656f, 0.786f},
    {50, 0.524f, 0.564f, 0.597f, 0.632f, {5, 3, 6}, 0.255f, 0.439f, 0.694f, 0.827f},
    {-50, 0.398f, 0.445f, 0.478f, 0.506f, {4, 2, 5}, 0.226f, 0.345f, 0.606f, 0.807f},
    {-70, 0.374f, 0.410f, 0.449f, 0.481f, {1, 2, 5}, 0.193f, 0.297f, 0.573f, 0.766f},
};
// A ball beyond the table gets the last row.
const Row& Of(const ContestAim& aim) { return rows[std::clamp<size_t>(size_t(aim.ball), 0, std::size(rows) - 1)]; }

}  // namespace

// In the first row 0.6 is Great, 0.65 High and 0.67 Missed.
ContestAim::Rating ContestAim::Rate(float power) const {
    const Row& row = Of(*this);
    if (power < row.low || power > row.high) return Missed;
    return power < row.great ? Low : power > row.greatEnd ? High : Great;
}

std::string ContestAim::Compliment(float power) const {
    // Only for a make: the index counts from Low, and Missed has no entry.
    return Format("compliment{0}", Of(*this).compliments.at(size_t(Rate(power) - Low)));
}

ShotSuccessType ContestAim::Make(float power) const {
    constexpr auto& makes = ContestShots::makes;
    return makes[Rate(power) == Great ? 0 : size_t(kuUtil::Random(2, int(makes.size()) - 1))];
}

ShotFailType ContestAim::Miss(float power) const {
    const Row& row = Of(*this);
    constexpr auto& misses = ContestShots::misses;
    // The outer band is tested first on either side. In the first row 0.4 gives 2, 0.75 gives 3,
    // and 0.5, close to a make, draws from 5 on.
    return misses[power < row.farShort   ? 1
                  : power < row.tooShort ? 2
                  : power >= row.farLong ? 4
                  : power >= row.tooLong ? 3
                                         : size_t(kuUtil::Random(5, int(misses.size()) - 1))];
}

float ContestAim::Best() const { return (Of(*this).great + Of(*this).greatEnd) / 2; }
float ContestAim::Mark() const { return Of(*this).mark; }
