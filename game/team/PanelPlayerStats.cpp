/*
 * Writes a player's ten ratings as texts and bars, then colours the names of the highest ones.
 * Ratings count from 1 while texts, names and bars count from 0, so every access to those shifts
 * by one. Write also serves callers who want to show a single rating with other points added.
 */
#include "game/team/PanelPlayerStats.h"

#include "game/core/Format.h"

void PanelPlayerStats::InitStatPanel(const VX::Data::Player& player) {
    std::vector<int> byValue;
    for (int rating = 1; rating <= 10; rating++) {
        Write(player.stat, rating, player.statIncrement[size_t(rating)]);
        byValue.push_back(rating);
    }
    // Being stable, the sort leaves equal ratings in the order of their numbers: if 2 and 7 tie
    // for third place, 2 gets the colour.
    std::ranges::stable_sort(byValue, std::greater(), [&](int rating) { return player.Stat(rating); });

    constexpr Colour usual, best{1, 0.69f, 0.24f};
    constexpr size_t outstanding = 3;
    for (size_t place = 0; place < byValue.size(); place++)
        statNames.at(size_t(byValue[place]) - 1)->SetColour(place < outstanding ? best : usual);
}

Text& PanelPlayerStats::Write(const PlayerStat& stat, int rating, int added) {
    const Ref<Text> texts[] = {txt3Point,   txtMidRangeShot, txtPaintZoneShot, txtFreeThrow, txtDribble,
                               txtPhysical, txtPower,        txtTechnic,       txtBQ,        txtDefense};
    const size_t place = size_t(rating) - 1;
    const int base = stat.STAT[size_t(rating)], limit = stat.STAT_MAX[size_t(rating)];
    texts[place]->Set(MakeStatString(base, base + added, limit));
    constexpr float highest = 115;  // no player gets beyond it
    // There may be fewer bars than ratings; those beyond have only their text. A base of 60 with 9
    // added fills 69 / 115, or 0.6.
    if (place < gauges.size()) gauges[place]->SetPart(float(base + added) / highest);
    if (place < limits.size()) limits[place]->SetPart(float(base + limit) / highest);
    return *texts[place];
}

std::string PanelPlayerStats::MakeStatString(int base, int current, int limit) {
    // With base 63, current 67 and limit 17, `most` is 80 and `added` is 4. At 80 the whole line
    // turns gold.
    const int most = base + limit, added = current - base;
    if (current >= most) return Format("<color=gold>{0}  ({1})  +{2}</color>", current, most, added);
    if (added > 0) return Format("{0}  <color=mute>({1})</color>  <color=gain>+{2}</color>", current, most, added);
    return Format("{0}  <color=mute>({1})</color>", current, most);
}
