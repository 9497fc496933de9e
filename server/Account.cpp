/*
 * Answers the account requests: it founds clubs, signs users in, reports the state of a club and
 * changes its name, emblem and a few rewards. Create stores a club under two new keys, Login
 * checks them, saves the club and hands out a session key. The handlers after that work on
 * request.club. A handler refuses by Require or by throwing a Refusal, so its checks stand before
 * its changes. The table at the end ties each path to its handler and to what the request must
 * bring.
 */
#include "server/Blocks.h"
#include "server/Calendar.h"
#include "server/Players.h"
#include "server/Storage.h"
#include "server/Wallet.h"

namespace {

/// Sign-in providers need a server on the internet.
void RefuseProvider(Request&) { throw Refusal{SignInFailed}; }

// Takes only unaccented letters and digits, and at least one letter: "Team7" has the right
// characters, "1234" and "a b" don't. The length is counted in bytes.
void CheckNick(const std::string& nick) {
    Require(nick.size() >= shortestNick && nick.size() <= longestNick, NickLength);
    const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    const auto isLetter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); };
    Require(std::ranges::all_of(nick, [&](char c) { return isDigit(c) || isLetter(c); }) &&
                std::ranges::any_of(nick, isLetter),
            NickLetters);
}

void Create(Request& request) {
    const std::string& nick = request.form.Text("nick");
    CheckNick(nick);
    // There is no account yet, so 0 stands where SetNick passes the user's own.
    Require(!IsNickTaken(request.database, 0, nick), NickTaken);
    Club club;
    club.nick = nick;
    // Such a name counts as made up: as long as the club is a guest, ChooseEmblem may replace it
    // by one that fits the emblem.
    club.isGuest = nick.starts_with("TEAM");
    // The club draws its random numbers from this state, for instance in NameAfterEmblem. It
    // starts from the nick, so clubs with different names normally draw differently.
    club.chance.state = std::hash<std::string>()(nick);
    Found(club, request.now);
    const std::string user = NewKey(), secret = NewKey();
    // Only the hash of the secret is stored. The reply below is the one chance to give the user
    // the secret itself.
    request.database.Run("INSERT INTO accounts(user, secret, club) VALUES(?, ?, ?)", user, Hashed(secret),
                         JsonText(club));
    request.reply["userKey"] = user;
    request.reply["secretKey"] = secret;
}

/// A made-up club that has come later doesn't take the user's name from him.
std::string FreeNick(Request& request, int64_t account, const std::string& wish) {
    std::string nick = wish;
    // Keeps the wish if it is free. Otherwise account 7 tries TEAM702, TEAM703 and so on. After 99
    // the numbers run into those of the next account, but each one is checked too.
    for (int n = 2; nick.empty() || IsNickOfOther(request.database, account, nick); ++n)
        nick = "TEAM" + std::to_string(account * 100 + n);
    return nick;
}

void Login(Request& request) {
    const std::string &user = request.form.Text("userKey"), &secret = request.form.Text("secretKey");
    const auto found = request.database.Run("SELECT id, secret FROM accounts WHERE user = ?", user);
    // An unknown user and a wrong secret get the same answer. The test for empty must come first,
    // because found[0] exists only if there is a row.
    Require(!found.empty() && found[0][1] == Hashed(secret), SignInFailed);
    const int64_t account = std::stoll(found[0][0]);
    std::optional<Club> saved = LoadClub(request.database, account);
    Require(saved.has_value(), SignInFailed);
    Club& club = *saved;
    if (!club.players.empty()) FillLineup(club);  // earlier versions saved some with a player who stood in it twice
    GiveNumbers(club);                            // and some without shirt numbers
    for (Player& player : club.players) GrowToRank(club, player);
    PassDays(request.database, club, request.now, true);
    // The exchange sets the debt to 0 as it is paid out, so the next login doesn't pay it again.
    Give(club, {Dollar, 0, std::exchange(club.away.owed, 0)});
    club.nick = FreeNick(request, account, club.nick);
    // Counts days with a login, not logins: a second one on the same day changes nothing, and a
    // gap of several days still adds just 1.
    if (club.lastLogin != club.day) ++club.loginDay;
    club.lastLogin = club.day;
    // A result that Info has sent but that isn't marked as told stays, and Info sends it again.
    if (club.seasonResult && club.seasonResult->told) club.seasonResult.reset();
    SaveClub(request.database, account, club);

    const std::string session = NewKey();
    // An account has room for one session, so a new login replaces the key of the one before. Here
    // too only the hash is kept.
    request.database.Run("UPDATE accounts SET session = ? WHERE id = ?", Hashed(session), account);
    request.reply["sessionKey"] = session;
    request.reply["nick"] = club.nick;
}

JsonBuilder ResultOf(const SeasonResult& result) {
    JsonBuilder reply;
    // Leagues count from 1. A number outside the table makes at() throw.
    const SeasonRewards& rewards = data.seasonRewards.at(result.league - 1);
    reply["season"] = result.season;
    reply["league"] = result.league;
    reply["group"] = result.group;
    reply["nextLeague"] = result.nextLeague;
    JsonBuilder& info = reply["rewardInfo"];
    info["league"]["type"] = rewards.type;
    info["league"]["value"] = result.rankReward;
    info["league"]["rank"] = result.rank;
    info["playoff"]["type"] = rewards.type;
    info["playoff"]["value"] = result.playoffReward;
    info["playoff"]["rank"] = result.playoff;
    // The order must be that of result.awards, as both are read with the same index. The second
    // name is the key for the total.
    static constexpr std::array<std::pair<const char*, const char*>, 3> names = {
        {{"bestScore", "point"}, {"best3Point", "threePoint"}, {"bestRebound", "rebound"}}};
    for (size_t n = 0; n < names.size(); ++n) {
        const Award& award = result.awards[n];
        // Without an item there was no award, and its key is left out of the reply.
        if (!award.itemId) continue;
        JsonBuilder& best = info[names[n].first];
        best["type"] = rewards.type;
        best["value"] = rewards.award;
        best["itemId"] = award.itemId;
        best[names[n].second] = award.total;
        best["playCount"] = award.games;
    }
    return reply;
}

/// Adds the club's name, its balances and its progress.
void AddAccount(JsonBuilder& reply, Club& club) {
    reply["nick"] = club.nick;
    reply["money"] = Held(club, Dollar);
    reply["cash"] = Held(club, Gem);
    reply["ball"] = Held(club, Ball);
    for (int kind = 1; kind <= 4; ++kind) reply["ticket" + std::to_string(kind)] = Held(club, Chip, kind);
    reply["level"] = club.level;
    reply["exp"] = club.exp;
    reply["maxExp"] = LevelOf(club).maxExp;
    reply["multi"] = LevelOf(club).multi;
    reply["store"] = LevelOf(club).store;
    reply["profileThum"] = club.emblem;
    reply["CSCode"] = "R" + std::to_string(club.created.seconds);
    reply["country_code"] = "-";
    // A Weekday of 1 gives the day seven days ahead, a Weekday of 7 the next day.
    reply["endTime"] = Moment::OfDay(club.day + 8 - Moment::Weekday(club.day)).Text();
    reply["payingUser"] = Purchases(club);
    reply["nick_change"] = club.nickChanges;
    reply["emblem_change"] = club.emblemChanges;
    reply["firstSeason"] = 1;
    reply["loginDay"] = club.loginDay;
    constexpr int lastTutorialStep = 16;
    // In the first season the reply says step 0, later the last step, whatever the user has done.
    reply["tuto_step_v2"] = club.season.number > 1 ? lastTutorialStep : 0;
    reply["tutorial_reward"] = int(club.tutorials.size());
    reply["code_state"] = int(!data.codes.empty());
    reply["packetReq"] = 1;
    for (int place = 1; place <= 3; ++place) reply["badge" + std::to_string(place)] = club.missions.shown[place - 1];
}

void Info(Request& request) {
    Club& club = request.club;
    JsonBuilder& reply = request.reply;
    // Brings the club's own copy up to date with its level before the parts of the reply are built
    // from the club.
    club.multi = LevelOf(club).multi;
    AddAccount(reply, club);
    AddLeague(reply["league"], club);
    reply["ranking"] = StandingsOf(club, club.season);
    reply["deck"] = LineupOf(club);
    reply["player"] = PlayersOf(club);
    reply["setplay"] = SetPlaysOf(club);
    reply["built"] = TownOf(club);
    AddShop(reply["shop"], club);
    reply["mission"] = DailyMissionsOf(club);
    // GuideMissionOf is called in any case, but its answer goes into the reply only while the club
    // hasn't passed the last guide mission.
    if (const JsonBuilder guide = GuideMissionOf(club); club.missions.guide < int(data.missionsGuide.size()))
        reply["mission_guide"] = guide;
    reply["adReward"] = AdvertsOf(club, request.now);
    reply["battlepass"] = PassOf(club);
    reply["spinInfo"] = SpinsOf(club);
    reply["attendance"] = AttendanceOf(club);
    reply["giftCount"]["count"] = club.presents.size();
    // The client shows a red dot for letters in this reply, and asks for the older ones when the mail is opened.
    reply["getMailBox"] = LettersOf(club, request.form.Text("language"), club.lastRead);
    if (club.match.type) reply["prevPlay"] = club.match.type;
    if (club.seasonResult) {
        reply["leagueLastResult"] = ResultOf(*club.seasonResult);
        // Sent isn't told: Login drops the result only when told is set.
        club.seasonResult->sent = true;
    }
}

void SetEmblem(Request& request) {
    const int emblem = request.form.Int("thumId");
    // NameAfterEmblem uses the emblem less 1 as an index, so nothing outside this range may be
    // stored.
    Require(emblem >= 1 && emblem <= emblems, NotPossible);
    request.club.emblem = emblem;
}

/// Keyboards put a blank behind a word that they complete, and nobody sees it.
std::string WithoutOuterBlanks(const std::string& text) {
    // " Bob " gives first = 1 and a last letter at 3, so 3 characters. A text of blanks alone
    // becomes empty, and CheckNick refuses that because it has no letter.
    const size_t first = text.find_first_not_of(' ');
    return first == std::string::npos ? "" : text.substr(first, text.find_last_not_of(' ') - first + 1);
}

void SetNick(Request& request) {
    const std::string nick = WithoutOuterBlanks(request.form.Text("newNick"));
    CheckNick(nick);
    // The club's own name passes without a look at the database.
    Require(nick == request.club.nick || !IsNickTaken(request.database, request.account, nick), NickTaken);
    request.club.nick = nick;
    // Even if the name stays the same, the user has now chosen it, and ChooseEmblem no longer
    // changes it.
    request.club.isGuest = false;
}

/// A club without a name of its own is called after its emblem, with a number as on a shirt. When the same emblem is
/// chosen again, it keeps that name.
void NameAfterEmblem(Request& request) {
    constexpr int tries = 20;
    Club& club = request.club;
    const std::string& word = data.start.nicks.at(club.emblem - 1);
    if (club.nick.starts_with(word)) return;
    for (int n = 0; n < tries; ++n) {
        // Adds two digits, 10 to 99. If all tries hit names that are taken, the club keeps the one
        // it has.
        const std::string nick = word + std::to_string(10 + club.chance.Below(90));
        if (!IsNickTaken(request.database, request.account, nick)) {
            club.nick = nick;
            return;
        }
    }
}

// While a club is being founded, its emblem and name can be chosen again and again. Later these two requests change
// nothing: each can then be changed once, by ChangeEmblem and ChangeNick.

void ChooseEmblem(Request& request) {
    if (IsAsFounded(request.club)) {
        // The emblem must be set first, because NameAfterEmblem takes the word for the name from
        // it.
        SetEmblem(request);
        TellFirstRivalApart(request.club);
        if (request.club.isGuest) NameAfterEmblem(request);
    }
    // The name may have changed with the emblem, or nothing may have changed at all. The client
    // learns here which one holds.
    request.reply["nick"] = request.club.nick;
}

void ChooseNick(Request& request) {
    if (IsAsFounded(request.club)) SetNick(request);
    request.reply["nick"] = request.club.nick;
}

void ChangeEmblem(Request& request) {
    Require(!request.club.emblemChanges, NotPossible);
    SetEmblem(request);
    // Counted only after SetEmblem has accepted the number, so a refused one doesn't use up the
    // single change.
    ++request.club.emblemChanges;
    request.reply["thum"] = request.club.emblem;
}

// Works like ChangeEmblem: a refused name costs nothing. Entering the present name again is
// accepted, though, and uses up the change.
void ChangeNick(Request& request) {
    Require(!request.club.nickChanges, NotPossible);
    SetNick(request);
    ++request.club.nickChanges;
    request.reply["nick"] = request.club.nick;
}

void OfflineBegin(Request& request) {
    request.club.away.since = request.now;
    // Each absence starts from 0, so time from an earlier one isn't paid again.
    request.club.away.longest = 0;
}

void OfflineEnd(Request& request) {
    Club& club = request.club;
    if (!club.away.since) return;
    const Rules::Away& away = data.rules.away;
    const int64_t minutes = std::clamp(club.away.longest / Moment::minute, int64_t(0), int64_t(away.offlineHours) * 60);
    // Cleared before the return for an empty gift, so a second call finds no absence and gives
    // nothing.
    club.away.since.reset();
    // Worth is a percentage. With 10 a minute and a worth of 150, 30 minutes give 30 * 10 * 150 /
    // 100 = 450. Dividing last keeps the rounding small.
    const Gift earned{Dollar, 0, int(minutes * away.offlineAMinute * data.League(club.season.league).worth / 100)};
    if (!earned.num) return;
    Give(club, earned);
    AddGrant(request.reply["reward"], earned);
}

void GetTutoReward(Request& request) {
    const int type = request.form.Int("type");
    // Each of the three types pays once. Unknown or repeated ones are passed over without an
    // error.
    if (type < 1 || type > 3 || std::ranges::find(request.club.tutorials, type) != request.club.tutorials.end()) return;
    request.club.tutorials.push_back(type);
    Give(request.club, {Gem, 0, 10});
}

// Create and Login must be open to anyone, since the user gets a session key only from Login. The
// handlers that change the club ask for Queue, except Info, which asks for Session.
constexpr Operation operations[] = {
    {"/checkVersion", Asks::Anyone, Succeed},
    {"/account/create", Asks::Anyone, Create},
    {"/account/login", Asks::Anyone, Login},
    {"/account/info", Asks::Session, Info},
    {"/account/updateThum", Asks::Queue, ChooseEmblem},
    {"/account/changeNick", Asks::Queue, ChooseNick},
    {"/account/changeEmblemOnUserInfo", Asks::Queue, ChangeEmblem},
    {"/account/changeNickOnUserInfo", Asks::Queue, ChangeNick},
    {"/account/checkFacebookId", Asks::Anyone, RefuseProvider},
    {"/account/checkAppleId", Asks::Anyone, RefuseProvider},
    {"/account/checkGoogleId", Asks::Anyone, RefuseProvider},
    {"/account/setFacebookId", Asks::Session, RefuseProvider},
    {"/account/setAppleId", Asks::Session, RefuseProvider},
    {"/account/setGoogleId", Asks::Session, RefuseProvider},
    {"/account/getFacebookId", Asks::Anyone, RefuseProvider},
    {"/account/getAppleId", Asks::Anyone, RefuseProvider},
    {"/account/getGoogleId", Asks::Anyone, RefuseProvider},
    {"/account/createWithFacebookId", Asks::Anyone, RefuseProvider},
    {"/account/createWithAppleId", Asks::Anyone, RefuseProvider},
    {"/account/createWithGoogleId", Asks::Anyone, RefuseProvider},
    {"/account/offlineBegin", Asks::Queue, OfflineBegin},
    {"/account/offlineEnd", Asks::Queue, OfflineEnd},
    {"/account/getTutoReward", Asks::Queue, GetTutoReward},
    {"/account/event_log", Asks::Anyone, Succeed},
    {"/account/termsagree", Asks::Anyone, Succeed},
};

}  // namespace

const Operations accountOperations = operations;
