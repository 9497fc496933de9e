#include "game/people/PutIn.h"

#include "engine/core/Loop.h"
#include "game/api/Lineup.h"
#include "game/core/Tour.h"
#include "game/people/MatchTexts.h"

namespace Data = VX::Data;

namespace {

std::string Entry(const Data::Player& man) { return std::to_string(man.itemId) + ","; }

bool IsLeftOut(const std::shared_ptr<Data::Player>& man) {
    return ("," + std::string(PutIn::leftOut)).find("," + Entry(*man)) != std::string::npos;
}

}  // namespace

bool PutIn::Ask(const std::shared_ptr<Data::Player>& man, bool inTour) {
    Fives fives = Fives::Present();
    Data::Rows<Data::Player> men = Data::PlayerList.list;
    std::erase_if(men, [&](const auto& one) { return man ? one != man : IsLeftOut(one); });
    asked = fives.Advice(men);
    const auto& [in, out, moves] = asked;
    const bool starts = std::ranges::count(fives.main, out) > 0;
    const bool asks = in && (inTour ? starts : !Tour::IsOn());
    object().SetActive(asks);
    if (!asks) return false;
    Put(txtOut, kuJsonTable::getLocalFormatData("Team_Lang", "PUT_IN_FOR", Rated(*out)));
    Put(txtBetter, kuJsonTable::getLocalFormatData("Team_Lang", "BETTER_PLAYER", Rated(*in), Rated(*out)));
    const double before = MeanRating(fives.Of(starts));
    fives.Swap(in, out);
    const std::string whose =
        starts ? kuJsonTable::getLocalData("Common_Lang", "OVERALL") : MatchTexts::Team("TEAM_BENCH");
    Put(txtBetterGain, whose + Format(" {0:0.0} › {1:0.0}", before, MeanRating(fives.Of(starts))));
    return true;
}

void PutIn::OnPutIn() {
    if (IsTooSoon(answeredAt)) return;
    Fives fives = Fives::Present();
    fives.Follow(asked);
    const auto done = [self = Ref(this), in = asked.in] {
        if (!self) return;
        self->answeredAt = Clock::realNow;
        self->answered(in);
    };
    fives.Save([=, order = fives.OrderWith(asked)] {
        if (order == Data::Deck.option) return done();
        VX::Http::Deck::updateOption(order, [=](int errorCode, const Json&) {
            if (errorCode <= 0) Data::Deck.option = order;
            done();
        });
    });
}

void PutIn::OnLeaveOut() {
    if (IsTooSoon(answeredAt)) return;
    answeredAt = Clock::realNow;
    leftOut += Entry(*asked.in);
    answered(nullptr);
}
