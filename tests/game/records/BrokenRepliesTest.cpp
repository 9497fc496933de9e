#include <chrono>
#include <random>

#include "engine/json/JsonBuilder.h"
#include "game/records/Record.h"
#include "tests/game/records/Club.h"

namespace {

/// Real replies with something wrong in them: gone, of another kind, far too large, or nested where nothing is
/// expected.
class Breaker {
public:
    explicit Breaker(uint32_t seed) : dice(seed) {}

    JsonBuilder Break(const Json& value) {
        if (Draws(100)) return Nonsense();
        if (!value.IsObject() && !value.IsList()) return value;
        JsonBuilder broken = value.IsList() ? JsonBuilder(std::vector<int>()) : JsonBuilder();
        for (const Json& part : value) {
            if (Draws(150)) continue;
            if (value.IsList())
                broken.Add(Break(part));
            else
                broken[part.Name()] = Break(part);
        }
        return broken;
    }

private:
    bool Draws(uint32_t of) { return dice() % of == 0; }
    JsonBuilder Nonsense() {
        static const Json values = Json::Parse(
            R"([null, true, "", "null", "2027-02-31 25:00:00", "9999-12-31 23:59:59", "0001-01-01 00:00:00", "a,,b,99999999999",
                0, -1, 2147483647, -2147483648, 9223372036854775807, -9223372036854775808, 1e308, -0.5, [], {},
                [[[[[1]]]]], [1, 2, 3], {"list": [[]], "info": 7}, [null, null], "\"\u0000\""])");
        return values[dice() % values.Size()];
    }

    std::mt19937 dice;
};

/// As many as can be had in two seconds.
TEST_F(Club, NoReplyBreaksTheRecords) {
    Fill(Replies());
    const std::string whole = Told();
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(2);
    for (int rounds = 0; rounds < 20 || std::chrono::steady_clock::now() < end; rounds++) {
        SCOPED_TRACE(rounds);
        Fill(Json::Parse(Breaker(uint32_t(rounds)).Break(Replies()).Text()));
        Told();
    }

    // Nothing of all that is left for the next account.
    VX::Data::ForgetAccount();
    Preferences::DeleteAll();
    Fill(Replies());
    EXPECT_EQ(Told(), whole);
}

}  // namespace
