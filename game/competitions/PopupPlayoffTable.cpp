/*
 * Draws the bracket from one table that lists the clubs in the order of the first round, each with
 * its wins per round. Shown requests the table, UpdateData chooses the texts and goes through the
 * rounds, and ShowRound clears, fills and judges the places of one round. `team` and `wins` of a
 * place link these steps: Show sets them, and the search for winners and for the user's club reads
 * them.
 */
#include "game/competitions/PopupPlayoffTable.h"

#include "game/api/League.h"
#include "game/competitions/PopupPlayInfo.h"
#include "game/core/GameLook.h"
#include "game/lobby/MainUIManager.h"
#include "game/people/MatchTexts.h"
#include "game/records/Account.h"

namespace Data = VX::Data;

// ---------------------------------------------------------------- A club

void PlayoffTableTeam::Clear() {
    team = nullptr;
    // -1 can't equal the number of wins needed, so an empty place never decides a series.
    wins = -1;
    card->SetLook("glass");
    imgEmblem->SetPicture("");
    imgEmblem->SetAlpha(1);
    txtScore->Set("");
    for (const Ref<Object>& mark : {way, Ref<Object>(wayHere), Ref<Object>(imgCheck), Ref<Object>(X)})
        SetShown(mark, false);
}

void PlayoffTableTeam::Show(const std::shared_ptr<Club>& club, size_t place, int count) {
    const bool own = club->nick == Data::Account.nick;
    team = club;
    wins = count;
    card->SetLook(own ? "mine" : "glass");
    imgEmblem->SetPicture(GameLook::Emblem(club->emblem));
    txtScore->Set(std::to_string(count));
    SetShown(wayHere, true);
    // `place` is the club's index in the first round, even in later rounds, so its seed number
    // stays the same.
    Put(txtNumber, kuJsonTable::getLocalRankFormat(playoffSeeds[place]));
    Put(txtLevel, Format("Lv {0}", club->lv));
    Put(txtNick, Format(own ? "<color=gold>{0}</color>" : "{0}", Nick(club->nick)));
}

void PlayoffTableTeam::EndSeries(bool won, bool title) {
    constexpr float faint = 0.45f;
    imgEmblem->SetAlpha(won ? 1 : faint);
    SetShown(way, won);
    SetShown(X, !won);
    SetShown(imgCheck, won && title);
}

// ---------------------------------------------------------------- The bracket

void PopupPlayoffTable::Shown() {
    const auto* popup = object().GetAbove<PopupPlayInfo>();
    if (!popup) return;
    // Both stay hidden until the answer comes, and after an error too.
    SetShown(panel, false);
    SetShown(waiting, false);
    txtPlayoffState->Set("");
    const bool now = popup->thisSeason;
    const auto show = Bind(this, [this, now, told = popup->told](int errorCode) {
        if (errorCode > 0) return;
        UpdateData(now ? Data::LeaguePlayoff.table : Data::LeaguePlayoff.tablePrev, now);
        // Must follow UpdateData, which writes its own state into the same text.
        if (told) txtPlayoffState->Set(kuJsonTable::getLocalData("Rank_Lang", "RANK_TAB_LAST"));
    });
    now ? VX::Http::League::GetPlayoffTable(Data::League.season, show) : VX::Http::League::GetPlayoffTablePrev(show);
}

void PopupPlayoffTable::UpdateData(const Data::LeaguePlayoffTable& table, bool thisSeason) {
    const bool held = thisSeason ? !Data::League.bForceRegular : table.step > 0;
    // An empty list of teams means that the field isn't known yet, so the club may still take
    // part. Once there is a list, the user's club has to be in it.
    const bool mayPlay = thisSeason && held && (table.teamList.empty() || table.user);
    std::string state = mayPlay ? MatchTexts::Main("INFOTEXT_BEFORE_PO") : MatchTexts::WithoutPlayoffs(held);
    SetShown(txtFinal, false);
    for (size_t round = 0; round < 3; round++)
        if (const std::string reached = ShowRound(table, round); !reached.empty()) state = reached;
    txtPlayoffState->Set(state);
    const int league = table.step > 0 ? table.league : Data::League.league;
    for (const Ref<Image>& cup : imgLeague) cup->SetPicture(GameLook::Trophy(league));
    txtLeague->Set(MatchTexts::Main("INFOTEXT_LEAGUE_0001", league));
    SetShown(panel, table.step > 0);
    SetShown(waiting, table.step <= 0);
}

std::string PopupPlayoffTable::ShowRound(const Data::LeaguePlayoffTable& table, size_t round) {
    using Club = PlayoffTableTeam::Club;
    const struct {
        const std::vector<Ref<PlayoffTableTeam>>& places;
        int Club::*wins;
        std::string out;
    } rounds[] = {{teamList, &Club::matchScore, MatchTexts::Main("INFOTEXT_ROUND_LOSE", 1)},
                  {semiList, &Club::semiScore, MatchTexts::Main("INFOTEXT_SEMI_LOSE")},
                  {finalList, &Club::finalScore, MatchTexts::Main("INFOTEXT_FINAL_LOSE")}};
    const auto& [places, wins, out] = rounds[round];
    // The table's own number of wins goes first; playoffWins fills in where it has none for this
    // round.
    const int needed = round < table.winTable.size() ? table.winTable[round] : playoffWins[round];
    const bool last = round == 2;

    for (const auto& place : places) place->Clear();
    // Comes after the clearing, so a round that hasn't begun is left empty. With step 2, rounds 0
    // and 1 are filled.
    if (int(round) >= table.step) return "";
    for (size_t place = 0; place < std::min(table.teamList.size(), teamList.size()); place++) {
        const auto& club = table.teamList[place];
        // A negative score means that the club isn't in this round. The shift halves the index for
        // each round: place 5 moves to 5 >> 1 = 2 in the semifinal and to 5 >> 2 = 1 in the final.
        if ((*club).*wins >= 0)
            places[place >> round]->Show(club, place, (*club).*wins);  // each round has half the places
    }
    constexpr float apart = 0.2f;
    std::string state;
    for (size_t place = 0; place < places.size(); place++) {
        // Flipping the lowest bit pairs 0 with 1 and 2 with 3, so each round needs an even number
        // of places.
        PlayoffTableTeam &club = *places[place], &other = *places[place ^ 1];  // opponents are neighbours
        const bool won = club.wins == needed, lost = other.wins == needed;
        if (won || lost) club.EndSeries(won, last);
        if (won && last) {
            txtFinal->Set(Nick(club.team->nick));
            SetShown(txtFinal, true);
        }
        if (round > 0) SpringIn(club.object(), apart * float(round));
        // The first check matters when the user has no club in the table: an empty place would
        // otherwise equal the null `table.user`.
        if (!club.team || club.team != table.user) continue;
        // Winning an earlier round still gives that round's text here; the next round replaces it
        // once it has begun.
        state = lost          ? out
                : won && last ? MatchTexts::Main("INFOTEXT_FINALWIN")
                              : MatchTexts::PlayoffRound(int(round) + 1);
    }
    return state;
}
