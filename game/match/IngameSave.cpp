/*
 * Turns the state of a match in progress into one JSON text in the preferences, and rebuilds the
 * match from it. Writing and reading both go through the same tables of plans, numbered player
 * keys and box score figures, so the names agree on either way. Reading first checks the plans and
 * cards against the present game data, then makes both sides anew as for a fresh match, and only
 * then puts the saved values on top. Its order matters: kind of match, opponent, quarter, places
 * on the court, cards, and the figures of each man last.
 */
#include "game/match/IngameSave.h"

#include "engine/core/Log.h"
#include "engine/json/JsonBuilder.h"
#include "game/core/kuJsonTable.h"
#include "game/core/Tour.h"
#include "game/court_player/MatchView.h"
#include "game/court_player/Player.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/records/League.h"

using DuePoints = std::vector<PlayInfo::DuePoint>;

namespace {

constexpr const char* key = "SAVE";
// Of each side: five places on the court and five on the bench. Player keys count them from 1 to
// 10.
constexpr int men = 10;

/// The plans of a side. The names of its free throws also say whose they are.
struct Plan {
    // Either `numbers` or `points` is set, and the other stays null. Both point into the side
    // itself, so reading can write through them, and the side has to outlive the plan.
    std::string name;
    std::vector<int>* numbers = nullptr;
    DuePoints* points = nullptr;
};
// The one place that names the plans for writing, checking and reading; another name here would
// lose that plan in existing saves. With the head "ME", the free throws become
// "ME_POSETION_MYTEAMFREETHROW_QT", and the first quarter's plan "ME_POSETION1".
std::vector<Plan> PlansOf(PlayInfo& side, const std::string& head) {
    const std::string whose = head == "ME" ? "MYTEAM" : "OPP";
    std::vector<Plan> plans = {
        {head + "_POSETION_SET", &side.posetionSetPlay},
        {head + "_POSETION_SET_QT", nullptr, &side.posetionSetPlayQuater},
        {head + "_POSETION_" + whose + "FREETHROW_QT", nullptr, &side.posetionFreeThrowQuater},
        {head + "_POSETION_" + whose + "FREETHREETHROW_QT", nullptr, &side.posetionFreeThreeThrowQuater},
        {head + "_POSETION_OT", &side.posetionOT}};
    for (size_t n = 0; n < side.posetion.size(); n++)
        plans.push_back({head + "_POSETION" + std::to_string(n + 1), &side.posetion[n]});
    return plans;
}

// Puts commas between the elements, but none at the ends; an empty list gives an empty text.
template <class List, class Write>
std::string Joined(const List& list, Write write) {
    std::string text;
    for (const auto& element : list) text += (text.empty() ? "" : ",") + write(element);
    return text;
}
std::string Joined(const std::vector<int>& numbers) {
    return Joined(numbers, [](int number) { return std::to_string(number); });
}

// The second man of the user's side has his points under "ME_P2_P".
std::string PlayerKey(const std::string& head, int number, const char* what) {
    return head + "_P" + std::to_string(number) + "_" + what;
}

// ---- Writing

/// The man has been called, but his play hasn't come. After a restart his skill is ready again, as if nobody had called
/// him.
bool Waits(const Ref<Player>& player) { return !player->condition.skillPosetions.empty(); }

void WriteSide(JsonBuilder& save, PlayInfo& side, const std::string& head) {
    for (const Plan& plan : PlansOf(side, head)) {
        // Due points become a flat list of pairs: {1, 5} and {2, 3} give "1, 5,2, 3", which
        // ReadSide takes apart again two by two.
        const std::string text = plan.numbers ? Joined(*plan.numbers) : Joined(*plan.points, [](const auto& point) {
            return std::to_string(point.quater) + ", " + std::to_string(point.at);
        });
        // An empty plan leaves no key at all, so reading has to treat a missing key as an empty
        // plan.
        if (!text.empty()) save[plan.name] = text;
    }
    // A call that hasn't been played doesn't count, as the man gets it back below: of four calls
    // with one man still waiting, three are saved.
    save[head + "_SKILLS"] = side.calledSkills - int(std::ranges::count_if(side.GetPlayers(), Waits));
    save[head + "_CALLED"] = side.calledPoints;
    save[head + "_LUCK"] = side.luck;
    save[head + "_PREPARED"] = Joined(std::vector{side.setPlayPoints, side.tacticsPoints, side.optionPoints});
    save[head + "_BEFORE_HE_LED"] =
        Joined(std::vector{side.beforeHeLed.his, side.beforeHeLed.all, side.beforeHeLed.shots});
    save[head + "_GUARDS"] = side.guards;
    save[head + "_SHOTS"] = Joined(std::vector{side.shots.tried, side.shots.made});
    save[head + "_POINT_QUATER"] = Joined(side.pointPerQuater, [](int points) { return std::to_string(points); });
    // The number is the man's present place, not his card. Reading finds the same man only after
    // it has repeated the substitutions.
    int number = 0;
    for (const Ref<Player>& player : side.GetPlayers()) {
        number++;
        save[PlayerKey(head, number, "ID")] = player->data->itemId;
        save[PlayerKey(head, number, "P")] = player->playerPoint;
        save[PlayerKey(head, number, "S")] = player->condition.stamina;
        if (player->stat().S_SKILL > 0)
            save[PlayerKey(head, number, "SK")] =
                Waits(player) ? player->stat().S_SKILL_COOL : player->condition.skillCoolTime;
        // Tells where the man belongs, not where he is now: a 1 among the first five numbers means
        // that a substitute is on the court.
        save[PlayerKey(head, number, "SUB")] = int(player->bSubPlayer);
        // Here and for NEXT, the key's presence names the man, and its value keeps the flag that
        // goes with him: 1 if the user chose the leader, 0 if he was only proposed.
        if (player == side.leader) save[PlayerKey(head, number, "LEADS")] = int(!side.isAdvised);
        if (player == side.awaited) save[PlayerKey(head, number, "NEXT")] = int(!side.leadsOff);
        // Free throws belong to the match, but are saved with the man who takes them, so his side
        // and place needn't be saved separately.
        if (Manager().freeThrowCount > 0 && player == Manager().Thrower())
            save[PlayerKey(head, number, "THROWS")] = Manager().freeThrowCount;
        if (player == side.led.man) save[PlayerKey(head, number, "LED")] = side.led.shots;
    }
}

JsonBuilder BoxScores(const std::vector<Ref<Player>>& players) {
    std::vector<JsonBuilder> list;
    for (const Ref<Player>& player : players) {
        const PlayerInstantRecord& record = player->instantRecord();
        JsonBuilder box;
        ForEachFigure([&](const BoxScoreLine& line, auto figure) { box[line.name] = record.*figure; });
        list.push_back(box.Text());
    }
    return list;
}

// ---- Reading

/// Whether the play book still has all that a side was going to play.
bool KnowsPlans(const Json& save, PlayInfo& side, const std::string& head) {
    const PosetionList& book = PosetionList::Get();
    return std::ranges::all_of(PlansOf(side, head), [&](const Plan& plan) {
        // Plans number the plays from 1: with 40 plays in the book, 1 to 40 pass, while 0 and 41
        // make the save unusable. Set plays have a list of their own. Due points name no plays, so
        // they pass unchecked.
        const size_t last = (plan.numbers == &side.posetionSetPlay ? book.posetionSetPlay : book.list).size();
        return plan.points || std::ranges::all_of(save[plan.name].Ints(),
                                                  [=](int number) { return number >= 1 && size_t(number) <= last; });
    });
}

/// The whole save is checked before anything changes: half a match would be worse than none. An earlier version of the
/// game may have written it.
bool IsUsable(const Json& save) {
    // The records must name the same kind of match as the one last played, since the opponent is
    // taken from them and not from the save.
    if (!save || save["GAMETYPE"].Int() != VX::Data::League.prevPlayGameType) return false;
    if (!KnowsPlans(save, Match().me, "ME") || !KnowsPlans(save, Match().other, "OTHER")) return false;
    for (int number = 1; number <= men; number++)  // a man who has been sold meanwhile still plays to the end
        if (!kuJsonTable::isKeyExist("Player", save[PlayerKey("ME", number, "ID")].Int())) return false;
    const VX::Data::LeagueOpponentInfo& opponent = *IngameInfo::OpponentIn(VX::Data::League.prevPlayGameType);
    // Each direction is a sign, 1 or -1. Quarters count from 1, and the box scores and
    // substitutions reach into all five places of both lists, so the opponent needs exactly five
    // and five.
    return std::abs(save["DIR"].Int()) == 1 && std::abs(save["PLAYER_DIR"].Int()) == 1 && save["QUATER"].Int() >= 1 &&
           opponent.main.size() == men / 2 && opponent.sub.size() == men / 2;
}

// Each box score is a JSON text inside the outer one, so it is parsed a second time here.
void ReadBoxScore(const Json& text, PlayerInstantRecord& record) {
    const Json box = Json::Parse(std::string(text.RawText()));
    ForEachFigure([&](const BoxScoreLine& line, auto figure) { box.ReadMember(line.name, record.*figure); });
}

// Needs a side that has just been made, with every starter in his own place, and the quarter
// already restored.
void ReadSide(const Json& save, IngameInfo& match, PlayInfo& side, const std::string& head) {
    for (const Plan& plan : PlansOf(side, head)) {
        const std::vector<int> numbers = save[plan.name].Ints();
        if (plan.numbers) *plan.numbers = numbers;
        if (!plan.points) continue;
        plan.points->clear();
        // Starts at the second number and takes it with the one before; a last number without a
        // partner is dropped.
        for (size_t n = 1; n < numbers.size(); n += 2) plan.points->push_back({numbers[n - 1], numbers[n]});
    }
    // Isn't saved itself, but copied from the last of the quarters' plans, so those have to be
    // read first.
    side.posetionTemp = side.posetion.back();
    const Json called = save[head + "_SKILLS"];  // earlier versions didn't save them
    // Without the key, three calls are assumed for each quarter: 6 in the second one.
    side.calledSkills = called ? called.Int() : 3 * IngameInfo::quater;
    side.calledPoints = save[head + "_CALLED"].Int();
    side.luck = save[head + "_LUCK"].Float();
    // Only a complete set of three is taken. Otherwise the values stay as they were before
    // reading, and the same goes for the pairs and triples below.
    if (const std::vector<int> prepared = save[head + "_PREPARED"].Ints(); prepared.size() == 3)
        std::tie(side.setPlayPoints, side.tacticsPoints, side.optionPoints) =
            std::tuple(prepared[0], prepared[1], prepared[2]);
    if (const std::vector<int> before = save[head + "_BEFORE_HE_LED"].Ints(); before.size() == 3)
        side.beforeHeLed = {before[0], before[1], before[2]};
    side.guards = save[head + "_GUARDS"].Int();
    if (const std::vector<int> shots = save[head + "_SHOTS"].Ints(); shots.size() == 2)
        side.shots = {shots[0], shots[1]};
    const std::vector<int> points = save[head + "_POINT_QUATER"].Ints();
    // Takes no more quarters than both the save and the side have room for; the others keep their
    // values.
    std::copy_n(points.begin(), std::min(points.size(), side.pointPerQuater.size()), side.pointPerQuater.begin());

    // Each man gets his card back first, then his points, stamina and skill of this match. The rivals have their cards
    // already; a rival whom the user has signed meanwhile has been replaced.
    for (int slot = 0; slot < men / 2; slot++)
        if (save[PlayerKey(head, slot + 1, "SUB")].Int() == 1)
            std::swap(side.players[size_t(slot)], side.subPlayers[size_t(slot)]);
    // A substitution swaps two men of the same slot, so slot 3 of the court changes only with slot
    // 3 of the bench. The swaps above come first because the numbers below stand for places after
    // them.
    int number = 0;
    if (side.IsUser())
        for (const Ref<Player>& player : side.GetPlayers())
            match.InitPlayer(side, *player, save[PlayerKey(head, ++number, "ID")].Int());
    number = 0;
    for (const Ref<Player>& player : side.GetPlayers()) {
        number++;
        if (const Json chosen = save[PlayerKey(head, number, "LEADS")])
            side.leader = player, side.isAdvised = chosen.Int() == 0;
        if (const Json tapped = save[PlayerKey(head, number, "NEXT")])
            side.awaited = player, side.leadsOff = tapped.Int() == 0;
        // Load has set the count to 0 and the thrower to null before, so without this key on
        // either side no free throws are due.
        if (const Json throws = save[PlayerKey(head, number, "THROWS")])
            Manager().freeThrowCount = throws.Int(), Manager().freeThrowPlayer = player;
        if (const Json led = save[PlayerKey(head, number, "LED")]) side.led = {player, led.Int()};
        player->condition.InitStamina();  // how long a man lasts depends on his teammates
        player->playerPoint = save[PlayerKey(head, number, "P")].Int();
        // Comes after InitStamina, so that the saved value has the last word, and before
        // UpdateStamina, which is to work with it.
        player->condition.stamina = save[PlayerKey(head, number, "S")].Int();
        if (player->stat().S_SKILL > 0) player->condition.skillCoolTime = save[PlayerKey(head, number, "SK")].Int();
        player->condition.UpdateStamina();
    }
}

Json Saved() { return Json::Parse(Preferences::Text(key)); }

}  // namespace

// `settled` marks a match whose result has already been dealt with: it can be loaded, but goes
// straight to its end instead of being resumed.
void IngameSave::Save(bool settled) {
    // The last possession still belongs to the quarter: with 15 in all, 15 is play and 16 is the
    // break.
    const bool breaks = IngameInfo::posetion > IngameInfo::totalPosetion;
    if (Tour::IsFirstEvening() && IngameInfo::quater == 1 && !breaks) return;  // the tour begins that quarter anew
    IngameInfo& match = Match();
    const PosetionManager& manager = Manager();
    JsonBuilder save;
    save["VER"] = gameVersion;
    save["QUATER"] = IngameInfo::quater;
    save["TOTAL_POSETION"] = IngameInfo::totalPosetion;
    save["CUR_POSETION"] = IngameInfo::posetion;
    save["GAMETYPE"] = GameInfo::gameType;
    // Box scores are listed by present place, like the player keys, but counted from 0.
    save["RESULT_STAT"] = BoxScores(match.me.players);
    save["SUBRESULT_STAT"] = BoxScores(match.me.subPlayers);
    save["RESULT_STAT_OPP"] = BoxScores(match.other.players);
    save["SUBRESULT_STAT_OPP"] = BoxScores(match.other.subPlayers);
    save["DIR"] = manager.dir;
    save["PLAYER_DIR"] = manager.playerDir;
    save["POINT"] = match.me.point;
    save["POINT_OPP"] = match.other.point;
    save["LAST_CALL"] = match.lastCall;
    if (settled) save["SETTLED"] = 1;
    WriteSide(save, match.me, "ME");
    WriteSide(save, match.other, "OTHER");
    Preferences::Set(key, save.QuotedText());
}

void IngameSave::Remove() { Preferences::Delete(key); }

// Returns false before anything in the match has changed if the save can't be used.
bool IngameSave::Load() {
    const Json save = Saved();
    if (!IsUsable(save)) return false;
    IngameInfo& match = Match();
    PosetionManager& manager = Manager();
    // InitOpponent and InitTactics choose the opponent by this, so it has to be set before them.
    GameInfo::gameType = save["GAMETYPE"].Int();
    match.InitInfo();
    match.InitOpponent();
    match.InitTactics();
    // These follow InitInfo, which puts the quarter back to 1 and the possession to 0.
    IngameInfo::quater = save["QUATER"].Int();
    IngameInfo::totalPosetion = save["TOTAL_POSETION"].Int();
    IngameInfo::posetion = save["CUR_POSETION"].Int();
    manager.dir = save["DIR"].Int();
    manager.playerDir = save["PLAYER_DIR"].Int();
    match.me.point = save["POINT"].Int();
    match.other.point = save["POINT_OPP"].Int();
    match.isWin = match.Lead() > 0;
    match.lastCall = save["LAST_CALL"].Int();
    manager.freeThrowCount = 0;
    manager.freeThrowPlayer = nullptr;
    ReadSide(save, match, match.me, "ME");
    ReadSide(save, match, match.other, "OTHER");
    // Must wait for ReadSide: before its swaps, a substitute's figures would go to the starter
    // whose place he took.
    for (size_t slot = 0; slot < men / 2; slot++) {
        ReadBoxScore(save["RESULT_STAT"][slot], match.me.players[slot]->instantRecord());
        ReadBoxScore(save["SUBRESULT_STAT"][slot], match.me.subPlayers[slot]->instantRecord());
        ReadBoxScore(save["RESULT_STAT_OPP"][slot], match.other.players[slot]->instantRecord());
        ReadBoxScore(save["SUBRESULT_STAT_OPP"][slot], match.other.subPlayers[slot]->instantRecord());
    }
    return true;
}

// Removes the save in any case, and reads it first to be able to answer. True only for a
// tournament match that hasn't been settled and that the records no longer hold as one to go on
// with.
bool IngameSave::IsTooLate() {
    const Json save = Saved();
    Remove();
    return !VX::Data::League.prevPlay && save["GAMETYPE"].Int() == GameType::Tournament && !save.Has("SETTLED");
}

bool IngameSave::CheckSaveData() {
    if (!VX::Data::League.prevPlay || !Load()) return false;
    const Ref<PosetionManager> manager = Find<PosetionManager>();
    manager->Init();
    // Read here and captured by value, so the callback needs neither the stored text nor this
    // function's locals.
    const bool settled = Saved().Has("SETTLED");
    MatchView::Get().TransitionStartOnLoadPrev([=] {
        if (!settled) return manager ? manager->Resume() : void();
        GameInfo::state = GameState::GameOver;
        MatchView::Get().OnGameEnd();
    });
    return true;
}
