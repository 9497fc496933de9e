/*
 * Shows the box score of a finished match and then chooses where the user goes next. Init fills
 * what covers both clubs once; choosing a club or a tab ends in ShowTab, which fills the rest from
 * two shared fields, mine and curTab. Figures are read through boxScore and turned into lines of
 * text and number, whose order ties names, cells, colours and bars together. OnConfirm first lets
 * a level page and some advice come between, and GoOn then picks the next page by the kind of
 * game.
 */
#include "game/match_screens/GameResultStat.h"

#include <numeric>

#include "engine/canvas/Motions.h"
#include "game/api/PickupGame.h"
#include "game/competitions/PanelFrontPagePickupGame.h"
#include "game/core/GameLook.h"
#include "game/court_player/Player.h"
#include "game/lobby/GameSoundController.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/AutoGameManager.h"
#include "game/match_screens/GameResult.h"
#include "game/match_screens/GameStart.h"
#include "game/match_screens/PageLevelUp.h"
#include "game/match_screens/PageStrength.h"
#include "game/match_screens/PlayPage.h"
#include "game/people/MatchTexts.h"
#include "game/people/PlayerFace.h"
#include "game/records/Account.h"
#include "game/records/Competitions.h"
#include "game/records/Dual.h"
#include "game/records/PickupGame.h"

namespace Data = VX::Data;
using MatchTexts::Main;

namespace {

std::string Coloured(const char* colour, const std::string& text) {
    return Format("<color={0}>{1}</color>", colour, text);
}

/// A figure as shown, and as it is compared.
struct Line {
    std::string text;
    float value;
};
// One line for each entry of boxScore, in its order, so an index into the result is also an index
// into boxScore. Values are cut to whole numbers before they are compared: 45.2% and 45.9% both
// show as 45% and count as equal.
std::vector<Line> LinesOf(const PlayerInstantRecord& record) {
    std::vector<Line> lines;
    for (const BoxScoreLine& line : boxScore) {
        const int value = int(line.Value(record));
        lines.push_back({Format(line.attempts ? "{0}%" : "{0}", value), float(value)});
    }
    return lines;
}

/// Quarters and total, then the sums of all ten players.
std::vector<Line> TeamLines(const PlayInfo& team) {
    std::vector<Line> lines;
    const auto count = [&](int number) { lines.push_back({std::to_string(number), float(number)}); };
    for (int points : team.pointPerQuater) count(points);
    count(team.point);
    // The points were written above from the team's own total, so their line is left out here. The
    // result is therefore the quarters, the total, and one line fewer than boxScore has.
    for (const BoxScoreLine& line : std::span(boxScore).subspan(1)) {  // all but the points
        int sum = 0, attempts = 0;
        for (const Ref<Player>& player : team.GetPlayers()) {
            const PlayerInstantRecord& record = player->instantRecord();
            sum += int(line.Figure(record));
            // A team's percentage comes from its summed shots, not from the mean of its men's
            // percentages: 1 of 1 and 4 of 9 make 5 of 10, which is 50%.
            if (line.attempts) attempts += record.*line.attempts;
        }
        if (!line.attempts) {
            count(sum);
            continue;
        }
        // A team that never tried gets 0 instead of a division by zero.
        const float percent = attempts > 0 ? float(sum) / float(attempts) * 100 : 0;
        lines.push_back({Format("{0:0.#}%", double(percent)), percent});
    }
    return lines;
}

/// Points scored in overtime: the total less those of the four quarters.
Line Overtime(const PlayInfo& team) {
    const auto& quarters = team.pointPerQuater;
    // Starts at the total and takes each quarter away: 98 points with quarters of 20, 25, 22 and
    // 24 leave 7 for overtime.
    const int points = std::accumulate(quarters.begin(), quarters.end(), team.point, std::minus());
    return {std::to_string(points), float(points)};
}

}  // namespace

PlayerInstantRecord Sums(const PlayInfo& side) {
    PlayerInstantRecord sums;
    for (const Ref<Player>& player : side.GetPlayers())
        ForEachFigure([&](const BoxScoreLine&, auto figure) { sums.*figure += player->instantRecord().*figure; });
    return sums;
}

// ---------------------------------------------------------------- Small parts

void PanelGameResultSetPlay::Show(const Data::SetPlayInfo& play) {
    object().SetActive(true);
    icon->SetPicture(GameLook::SetPlay(play.id));
    txtName->Set(play.Name());
    const std::string result = kuJsonTable::getLocalData("Common_Lang", play.bSuccess ? "SUCCESS" : "FAIL");
    // A play whose id still waits in the list has not been run, so it gets a dash; bSuccess alone
    // would show it as a failure.
    const bool isLeft =
        std::ranges::count(Match().me.posetionSetPlay, play.id) > 0;  // taps have put this one off to the end
    txtResult->Set(isLeft ? "–" : Format("<color={0}>{1}</color>", play.bSuccess ? "gain" : "loss", result));
}

void PanelGameResultBest::RenewalInit(const Player* player, const std::string& title, int value) {
    // Without a player the card stays as it was. ShowEtc hides such a card and doesn't call this
    // for it.
    if (!player) return;
    PlayerFace{.portrait = thum,
               .shirt = thumUniform,
               .ground = bg,
               .frame = frame,
               .name = txtName,
               .rating = txtOverall,
               .position = txtPosition}
        .Show(*player->data, player->playInfo->emblem, player->playInfo->away);
    txtTitle->Set(title);
    txtPoint->Set(std::to_string(value));
}

// ---------------------------------------------------------------- Showing

void GameResultStat::Init() {
    object().SetActive(true);
    // OnConfirm measures from this moment whether a tap comes too soon.
    shownAt = Clock::realNow;
    const IngameInfo& match = Match();
    txtPointMine->Set(std::to_string(match.me.point));
    txtPointOppo->Set(std::to_string(match.other.point));
    txtOverallMine->Set(std::to_string(match.me.Overall));
    txtOverallOppo->Set(std::to_string(match.other.Overall));
    imgMine->SetPicture(GameLook::Emblem(match.me.emblem));
    imgOppo->SetPicture(GameLook::Emblem(match.other.emblem));
    // The keys count from one and have three digits: the first name is RECORD_NAME_001, the tenth
    // RECORD_NAME_010.
    for (size_t i = 0; i < statNames.size(); i++)
        statNames[i]->Set(kuJsonTable::getLocalData("Skill_Lang", Format("RECORD_NAME_{0:D3}", i + 1)));
    TopInit();
    InitTeamStat();
    SetTabButton(0);
    // Has to be set before Select, which ends by showing whatever tab stands in curTab.
    curTab = 0;
    Select(true);
}

void GameResultStat::TopInit() {
    MatchTexts::ShowCompetition(Tab().Get<TQ::GameResult>().competition, ImgThrophy, txtBarName, txtPlace);
    const bool won = Match().isWin;
    ResultBox->SetLook(won ? "plate-won" : "plate-lost");
    txtResult->Set(Main(won ? "INFOTEXT_WINNER" : "INFOTEXT_LOSER"));
}

void GameResultStat::OnSelectMyTeam() { Select(true); }
void GameResultStat::OnSelectOtherTeam() { Select(false); }

// Marks the chosen club and draws the current tab again. ShowTab reads the club from the field, so
// that has to be set first.
void GameResultStat::Select(bool own) {
    mine = own;
    const auto mark = [](bool chosen, const Ref<Element>& side, const Ref<Text>& nick, const PlayInfo& club) {
        side->SetLook(chosen ? "chosen" : "glass");
        nick->Set(Coloured(chosen ? "#19FFFF" : "#FFFFFF", Nick(club.nick)));
    };
    mark(own, sideMine, txtNickMineTeamStat, Match().me);
    mark(!own, sideOppo, txtNickOppoTeamStat, Match().other);
    ShowTab(curTab);
}

void GameResultStat::Turn(bool on, int tab) {
    // The tab that is left reports too. Without this test the order of the two reports would
    // decide which panel stays open.
    if (on) ShowTab(tab);
}
void GameResultStat::OnTeam(bool on) { Turn(on, 0); }
void GameResultStat::OnMain(bool on) { Turn(on, 1); }
void GameResultStat::OnSub(bool on) { Turn(on, 2); }
void GameResultStat::OnEtc(bool on) { Turn(on, 3); }

void GameResultStat::ShowTab(int tab) {
    // Kept so that Select can show the same tab for the other club.
    curTab = tab;
    const PlayInfo& side = mine ? Match().me : Match().other;
    panelTeamStat->SetActive(tab == 0);
    // Starters and substitutes share one panel, whose cells are filled anew on each change. The
    // team's panel needs no filling here, since InitTeamStat has written both clubs into it.
    panelPlayerStat->SetActive(tab == 1 || tab == 2);
    panelSetPlay_Best->SetActive(tab == 3);
    if (tab == 1) ShowPlayerStats(side, side.players);
    if (tab == 2) ShowPlayerStats(side, side.subPlayers);
    if (tab == 3) ShowEtc(side);
}

/// The best figure of some lines is marked in gold, see BoxScoreLine::honoured.
void GameResultStat::ShowPlayerStats(const PlayInfo& side, const std::vector<Ref<Player>>& team) {
    PanelPlayerBox->SetColour(GameLook::ClubShade(side.emblem, side.away));
    MatchTexts::ShowTactics(side, imgTacticsOff, txtTacticsOff, imgTacticsDef, txtTacticsDef);
    // The shorter list sets the limit, so neither the columns nor the men are read past their end.
    const size_t columns = std::min(players.size(), team.size());
    std::vector<std::vector<Line>> figures;
    for (size_t man = 0; man < columns; man++) {
        players[man]->RenewalInit(*team[man]);
        figures.push_back(LinesOf(team[man]->instantRecord()));
    }
    // All men's figures are gathered before this loop, because the best of a line must be known
    // before its first cell is coloured.
    for (size_t line = 0; line < statNames.size(); line++) {
        // Starting from 0 means that a line in which nobody has anything honours nobody.
        float most = 0;
        for (const auto& man : figures) most = std::max(most, man[line].value);
        const bool honours = most > 0 && boxScore[line].honoured;
        for (size_t man = 0; man < columns; man++) {
            // Cells lie line by line. With five columns, the third man of the second line is at 1
            // * 5 + 2 = 7. The full number of columns counts even if fewer men are shown, or later
            // lines would slip to the left.
            const size_t cell = line * players.size() + man;
            const auto& [text, value] = figures[man][line];
            // An exact comparison will do, since the highest value is a copy of one of these. Men
            // who share it are all marked.
            const bool gold = honours && value == most;
            stats.at(cell)->Set(gold || value <= 0 ? Coloured(gold ? "ink" : "mute", text) : text);
            best.at(cell)->SetActive(gold);
        }
    }
}

void GameResultStat::InitTeamStat() {
    const PlayInfo &me = Match().me, &other = Match().other;
    const std::vector<Line> ours = TeamLines(me), theirs = TeamLines(other);
    // Only the lower of two figures is dimmed; equal ones both stay bright.
    const auto write = [](const Ref<Text>& cell, const Line& line, const Line& against) {
        cell->Set(line.value < against.value ? Coloured("mute", line.text) : line.text);
    };
    // The index of the first row after the total. With four quarters and thirteen box score lines
    // there are 4 + 1 + 12 = 17 rows, and 17 - 13 + 1 = 5.
    const size_t sums = ours.size() - std::size(boxScore) + 1;  // after the quarters and their total
    for (size_t i = 0, bar = 0; i < std::min(teamStatMine.size(), ours.size()); i++) {
        // Quarters and total are all points, so they use the first box score line. From there on
        // the rows follow boxScore from its second line: row 5 takes 5 - 5 + 1 = 1.
        const BoxScoreLine& line = boxScore[i < sums ? 0 : i - sums + 1];
        if (!line.attempts && !line.honoured) {  // shots made and taken only explain their percentage
            teamStatMine[i]->Set(ours[i].text);
            teamStatOppo[i]->Set(theirs[i].text);
            continue;
        }
        write(teamStatMine[i], ours[i], theirs[i]);
        write(teamStatOppo[i], theirs[i], ours[i]);
        // Bars are counted apart from the rows, since neither the quarters and total nor the rows
        // skipped above use one up.
        if (i < sums || bar >= bars.size()) continue;
        const float sum = ours[i].value + theirs[i].value;
        // Each bar starts in the middle and moves to the own club's share: 40 against 60 ends at
        // 0.4. If neither club has anything, it stays at half.
        bars[bar]->SetPart(0.5f);
        PlayReal(FillTo(bars[bar++].Get(), sum > 0 ? ours[i].value / sum : 0.5f, 0.8f));
    }
    const Line extra = Overtime(me), theirExtra = Overtime(other);
    // Quarters are counted on through overtime, so with four of them a 5 here means that it was
    // played.
    for (const auto& cell : overtime) SetShown(cell, IngameInfo::quater > int(me.pointPerQuater.size()));
    overtime.at(0)->Set("OT");
    write(overtime.at(1), extra, theirExtra);
    write(overtime.at(2), theirExtra, extra);
    // Lets one loop fill both halves. The entries in braces have to keep the order of these
    // members, as several have the same type and a swap would still compile.
    const struct {
        const PlayInfo& side;
        const Ref<Image>&emblem, &off, &def;
        const Ref<Text>&offName, &defName, &bonus;
    } halves[] = {{me, imgEmblemMineTeamStat, imgTacticOffMineTeamStat, imgTacticDefMineTeamStat, txtOffTactics,
                   txtDefTactics, txtDFSMineTeamStat},
                  {other, imgEmblemOppoTeamStat, imgTacticOffOppoTeamStat, imgTacticDefOppoTeamStat, txtOppOffTactics,
                   txtOppDeftactics, txtDFSOppoTeamStat}};
    for (const auto& half : halves) {
        half.emblem->SetPicture(GameLook::Emblem(half.side.emblem));
        MatchTexts::ShowTactics(half.side, half.off, half.offName, half.def, half.defName);
        half.bonus->Set(MatchTexts::DefenseBonus(half.side));
    }
}

void GameResultStat::ShowEtc(const PlayInfo& side) {
    // Nobody records how a rival's set plays went.
    const auto used = mine ? Data::SetPlay.GetUsedList() : Data::Rows<Data::SetPlayInfo>();
    // The heading goes too when there is no set play to list, which is so whenever the rival is
    // shown.
    SetShown(txtSetplay, !used.empty());
    for (size_t i = 0; i < listSetPlay.size(); i++) {
        SetShown(listSetPlay[i], i < used.size());
        if (i < used.size()) listSetPlay[i]->Show(*used[i]);
    }
    const struct {
        Player* player;
        const char* title;
        // Points to the figure that a card reads from its man, so scorer and substitute can share
        // the points while the others read threes or defence.
        int PlayerInstantRecord::*value;
    } cards[] = {{side.GetBestScorer(), "RESULT_BEST_SCORE", &PlayerInstantRecord::PTS},
                 {side.GetBest3Point(), "RESULT_BEST_3POINT", &PlayerInstantRecord::TPM},
                 {side.GetBestDef(), "RESULT_BEST_DEF", &PlayerInstantRecord::DEF},
                 {side.GetBestSub(), "RESULT_BEST_SUBPLAYER", &PlayerInstantRecord::PTS}};
    for (size_t i = 0; i < std::min(listBest.size(), std::size(cards)); i++) {
        const auto& [player, title, value] = cards[i];
        // A missing man counts as 0. That hides his card below and keeps a null player away from
        // it.
        const int figure = player ? player->instantRecord().*value : 0;
        SetShown(listBest[i], figure > 0);  // nobody is the best with nothing
        if (figure > 0) listBest[i]->RenewalInit(player, Main(title), figure);
    }
}

// ---------------------------------------------------------------- And on

/// The button of this page lies where the reward box's was.
void GameResultStat::OnConfirm() {
    // The first test drops a tap that was still meant for the page before; if the second one
    // answers true, nothing further happens here.
    if (IsTooSoon(shownAt) || Tab().CheckTimeOver()) return;
    MainUIManager& hub = Hub();
    const Ref<GameResultStat> self = this;
    // The mark is cleared before the level page opens. When that page calls OnConfirm again, this
    // branch is passed over and the way goes on to the advice.
    if (std::exchange(Data::Account.bLevelUp, false))
        return hub.Get<PageLevelUp>().Open([self] {
            if (self) self->OnConfirm();
        });
    if (auto* sounds = Find<GameSoundController>()) sounds->PlayRandomPlayList();
    // With automatic play on, the advice isn't even asked for. If its page does open, it calls
    // GoOn itself later; otherwise the next line does, so the user is led on once.
    const bool advised = !AutoGameManager::IsOn() && hub.Get<PageStrength>().CallPageStrenght([self] {
        if (self) self->GoOn();
    });
    if (!advised) GoOn();
}

void GameResultStat::GoOn() {
    const auto next = [] {
        Tab().SwitchFlow();
        Tab().ShowPage();
    };
    switch (Data::LeagueGameResult.gameType) {
        case GameType::Regular:
            // On a day of playoffs the way leads straight to the next match; otherwise the page
            // flow moves on by one.
            Data::LeaguePlayoff.isPlayoffDay ? Tab().MovePage(PlayPageFlow::Match) : next();
            break;
        case GameType::Pickup:
            ConfirmPikcupGame();
            break;
        case GameType::Playoff:
            // Reading the mark also clears it, so a ceremony leads home once and the next playoff
            // game goes its usual way.
            std::exchange(Tab().Get<TQ::GameResult>().bVictorySceneOpenFlow, false)
                ? Tab().MovePage(PlayPageFlow::MainPage)
                : next();
            break;
        case GameType::ArenaGame:
            // A tier other than the one before the match gets its own page first.
            Tab().MovePage(Tab().prevAreanTier == Data::DualResult.tier ? PlayPageFlow::ArenaPage
                                                                        : PlayPageFlow::ArenaTierPage);
            break;
        default:
            next();
    }
    Hub().UpdateAlarm();
    // Comes after the change of page, because AskForStars only asks while its page is watched. The
    // page isn't made just for this question.
    if (const auto* ahead = Tab().IfMade<GameStart>()) ahead->AskForStars();
}

void GameResultStat::ConfirmPikcupGame() {
    constexpr int lastStage = 6;
    // Both the match itself and the result in the records have to say that it was won.
    const bool won = Match().isWin && Data::PickupGameResult.win;
    // Winning the last stage ends the chapter and leads to the front page. A win at stage 3 goes
    // on below to fetch the next opponent, and a defeat needs no new one.
    if (won && Data::PickupGame.stage == lastStage) {
        PanelFrontPagePickupGame::bPickupChapter = false;
        return Tab().MovePage(PlayPageFlow::Front);
    }
    if (!won) return Tab().MovePage(PlayPageFlow::Match);
    VX::Http::PickupGame::GetOpponentInfo(Bind(this, [this](int errorCode) {
        if (Tab().flow != PlayPageFlow::ResultStat) return;  // the user may have left meanwhile
        // Codes above 0 are errors. The match page opens only when the opponent has arrived.
        if (errorCode <= 0) return Tab().MovePage(PlayPageFlow::Match);
        // This page stays open for another try. A new user hasn't seen it, and the one before it can't ask again.
        if (!object().OwnActive()) Tab().MovePage(PlayPageFlow::MainPage);
    }));
}
