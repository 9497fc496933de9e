/*
 * Fills the list of seasons whenever the panel is shown. The request's callback hands each known
 * record to a row, whose Show writes it, and a text stands in while there are no seasons.
 */
#include "game/team/PanelSeasonRecord.h"

#include "game/api/League.h"
#include "game/people/MatchTexts.h"

using MatchTexts::Main;

void PanelSeasonRecordInfo::Show(const VX::Data::SeasonRecordInfo& record) {
    constexpr int champion = 4;
    const std::string round = MatchTexts::PlayoffRound(record.playoff);
    txtSeason->Set(std::to_string(record.season));
    txtRanking->Set(std::to_string(record.ranking));
    // Rank 2 gets "place-2"; a rank outside 1 to 3, 0 included, gets the plain picture.
    const bool medal = record.ranking >= 1 && record.ranking <= 3;
    imgPlace->SetPicture(medal ? Format("place-{0}", record.ranking) : "place");
    // The title is tested first, so it wins over the name of a round. An empty name leads to the
    // small, muted words.
    txtPlayoff->Set(record.playoff == champion ? Format("<color=gold>{0}</color>", Main("INFOTEXT_FINALWIN"))
                    : round.empty()            ? Format("<size=42><color=mute>{0}</color></size>",
                                                        MatchTexts::WithoutPlayoffs(record.playoff >= 0))
                                               : round);
}

/// Asks the server each time; without an answer it shows the seasons that are known already.
void PanelSeasonRecord::Shown() {
    VX::Http::League::GetSeasonRecord(Bind(this, [this] {
        const auto& seasons = VX::Data::SeasonRecord.list;
        ShowRows(list, seasons, [](auto& row, const auto& record) { row.Show(*record); });
        txtNone->SetActive(seasons.empty());
    }));
}
