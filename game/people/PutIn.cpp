/*
 * Weighs the present line-up against the men the club could field, and shows the best exchange as
 * a question. Ask stores that exchange in `asked`, which the button handlers, Gain and IsSigned
 * then read, so it has to run first. Either answer ends in `answered`, except that a man still to
 * be signed leads to ToSign.
 */
#include "game/people/PutIn.h"

#include "engine/core/Loop.h"
#include "game/api/Lineup.h"
#include "game/core/Tour.h"
#include "game/people/MatchTexts.h"
#include "game/people/ToSign.h"

namespace Data = VX::Data;

static std::string Entry(const Data::Player& man) { return std::to_string(man.itemId) + ","; }

void PutIn::LeaveOut(const Data::Player& man) { leftOut += Entry(man); }

bool PutIn::IsLeftOut(const Data::Player& man) {
    // The comma put in front makes whole ids match: in ",12,7," the entry ",2," isn't found,
    // though "12," ends in "2,".
    return ("," + std::string(leftOut)).find("," + Entry(man)) != std::string::npos;
}

bool PutIn::Ask(const std::shared_ptr<Data::Player>& man, bool inTour) {
    Fives fives = Fives::Present();
    const auto advise = [&](Data::Rows<Data::Player> men) {
        // A man asked about by name is considered even if he was left out earlier.
        std::erase_if(men, [&](const auto& one) { return man ? one != man : IsLeftOut(*one); });
        asked = fives.Advice(men);
        return asked.in && std::ranges::count(fives.main, asked.out) > 0;
    };
    bool starts = advise(Data::PlayerList.list);
    // This second search replaces `asked`, even if it too finds only a place on the bench.
    if (!starts && !inTour) {  // whom the club has already comes first
        Data::Rows<Data::Player> men = Data::PlayerList.list;
        std::ranges::move(ToSign::Affordable(), std::back_inserter(men));
        starts = advise(std::move(men));
    }
    const auto& [in, out, moves] = asked;
    const bool asks = in && (inTour ? starts : !Tour::IsOn());
    // Asking again while the question is showing doesn't restart the wait before a tap counts.
    if (asks && !object().OwnActive()) askedAt = Clock::realNow;
    object().SetActive(asks);
    if (!asks) return false;
    btnPutIn->GetBelow<Text>()->Set(IsSigned() ? MatchTexts::Team("PUT_IN")
                                               : kuJsonTable::getLocalData("Shop_Lang", "DRAFT_SIGN"));
    Put(txtOut, kuJsonTable::getLocalFormatData("Team_Lang", "PUT_IN_FOR", Rated(*out)));
    Put(txtBetter, kuJsonTable::getLocalFormatData("Team_Lang", "BETTER_PLAYER", Rated(*in), Rated(*out)));
    // Must be taken before Swap changes the five.
    const double before = MeanRating(fives.Of(starts));
    fives.Swap(in, out);
    const std::string whose =
        starts ? kuJsonTable::getLocalData("Common_Lang", "OVERALL") : MatchTexts::Team("TEAM_BENCH");
    Put(txtBetterGain, whose + Format(" {0:0.0} › {1:0.0}", before, MeanRating(fives.Of(starts))));
    return true;
}

int PutIn::Gain() const { return asked.in ? asked.in->stat.Overall() - asked.out->stat.Overall() : 0; }

bool PutIn::IsSigned() const { return Data::PlayerList.Get(asked.in->itemId) == asked.in; }

void PutIn::OnPutIn() {
    if (IsTooSoon(askedAt)) return;
    if (!IsSigned()) return ToSign::Open(asked.in);
    Fives fives = Fives::Present();
    fives.Follow(asked);
    // Keeps its own `in`, since `asked` may have changed by the time the saving is done.
    const auto done = [self = Ref(this), in = asked.in] {
        if (!self) return;
        self->askedAt = Clock::realNow;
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
    if (IsTooSoon(askedAt)) return;
    askedAt = Clock::realNow;
    // Noted before `answered` runs, so that a new Ask from there already passes him over.
    LeaveOut(*asked.in);
    answered(nullptr);
}
