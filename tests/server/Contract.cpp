#include <random>

#include "tests/server/World.h"

namespace {

/// What clients can't do without in a reply: members by path, "#" with the length of a list.
struct Case {
    std::string path, form, members;
    int code = 0;
};

const std::vector<Case> anyone = {
    {"/checkVersion", "", ""},
    {"/account/event_log", "name=LOBBY", ""},
    {"/account/termsagree", "", ""},
    {"/account/checkFacebookId", "token=x", "", SignInFailed},
    {"/account/checkAppleId", "token=x", "", SignInFailed},
    {"/account/checkGoogleId", "token=x", "", SignInFailed},
    {"/account/getFacebookId", "token=x", "", SignInFailed},
    {"/account/getAppleId", "token=x", "", SignInFailed},
    {"/account/getGoogleId", "token=x", "", SignInFailed},
    {"/account/createWithFacebookId", "token=x", "", SignInFailed},
    {"/account/createWithAppleId", "token=x", "", SignInFailed},
    {"/account/createWithGoogleId", "token=x", "", SignInFailed},
    {"/notice/getFrontPopup", "language=EN", "", NotFound},
    {"/league/getSeasonReward", "league=6", "list#13"},
    {"/dual/getRankingRewardInfo", "", "list.0#5"},
    {"/ranking/getUserRanking", "from=1&to=50", "list#50 list.0#16"},
    {"/ranking/getWeekRanking", "from=51&to=100", "list#50 list.49#16"},
    {"/ranking/getDualRanking", "from=1&to=50", "list#50 list.0#16"},
    {"/ranking/getPrevDualRanking", "from=1&to=50", "list#50 list.0#16"},
};

/// A club's way through everything, in an order in which each step can be done.
const std::vector<Case> club = {
    // the start of the game
    {"/mission_guide/getGuideMission", "", "ID MISSION_TYPE NUM REWARD_TYPE REWARD_NUM counter"},
    {"/inventory/list", "", "#5 0#3"},
    {"/league/tacticslist", "", "list#10 list.0#2 lvTable#20 lvTable.0#4"},
    {"/Shop/eventInfo", "", "thankyou#12 pigWin#6 pigLose#6"},
    {"/league_eventgame/getInfo", "", "#8"},
    {"/badge/info", "league=6", "list.0#4"},
    {"/pickup/getInfo", "",
     "info.chapter info.stage info.ticket info.ticketTime info.ticketMax info.ticketRegenMinute reward.rewardMoney "
     "oppInfo.main clearRewardList#30"},
    {"/minigamestar/getTable", "", "stage#220 stage.0#3 reward.0#8"},
    {"/minigamestar/getInfo", "", "stage#220 reward_step ad_pass ad_pass_max"},
    {"/chipshop/getChipShop", "", "list#8 list.0#11 endTime"},
    {"/mission/getSpecialMission", "", "time list.0#8"},
    {"/mission/getLeagueMission", "league=5", "list#5 list.0#8"},
    {"/badge/updateBadges", "ids=1,0,0", "badge1 badge2 badge3"},
    {"/badge/updateBadge", "id=2", "badgeId"},
    {"/badge/uncheckBadge", "id=2", "badgeId"},
    {"/giftbox/getGiftCount", "", "count"},
    {"/attendance/attendDaily", "", "day done table#21 table.0#4"},
    {"/notice/getMailBox", "", "list.0.seq list.0.title list.0.msg list.0.time"},
    {"/notice/deleteMailBox", "seq=1", "seq"},
    {"/giftbox/getList", "", "list.0.seq list.0.title list.0.type list.0.num list.0.param list.0.time"},
    {"/giftbox/getGift", "seq=900", "giftId reward.ticket3 asset.ticket3"},
    {"/giftbox/getCodeGift", "code=x", "", NotFound},
    // the first match, with what its tour asks for
    {"/league/beginGame", "possession1=30&possession2=30&possession3=30&possession4=30&gameType=1", ""},
    {"/league/income", "deck=24,66,118,154,161&pos=1&goal=1", "asset.money"},
    {"/adreward/useFreeSpeedUp", "", "end free"},
    {"/adreward/watchAdSpeedUp", "", "end count"},
    {"/adreward/switchSpeedUp", "on=0", "end kept"},
    {"/adreward/useFreeAutoSkill", "", "end free"},
    {"/adreward/watchAdAutoSkill", "", "end count"},
    {"/player/levelUpCount", "itemId=24&count=50",
     "itemInfo.itemId itemInfo.rank_level itemInfo.exp itemInfo.level_hidden money count"},
    {"/player/rankUp", "itemId=24", "itemInfo.stat#5 itemInfo.statIndex#5"},
    {"/player/levelUp", "itemId=24", "itemInfo.exp money count"},
    {"/Shop/buyTreasureChest", "boxId=3", "reward.chestId reward.ticket3.0.reward.value asset.cash stack"},
    {"/Shop/list", "", "draft.list#8 draft.time hat.0#6 stack stackMax tableGold.0.NUM tableGoldAd.time tableDollar#3"},
    {"/Shop/buyDraftPlayer", "slotId=3&itemId=DRAFT3", "itemId"},
    {"/adreward/useClutchTime", "", "count cool watchAd"},
    {"/adreward/watchAdClutchTime", "", "count watchAd cool"},
    {"/league/gainClutchIncome", "goal=5", "income asset.money"},
    {"/league/endGame", "win=1&score=60&score_opp=50&players=24,20,3,9",
     "season info.league oppInfo.main oppInfo.sub endTime gameType rewardInfo.money rewardInfo.cash rewardInfo.exp "
     "rewardInfo.bp asset.money con.n multi store myRank gameover bpInfo.info#6 rewardTwiceKey tournament.match#5"},
    {"/adreward/getTwiceReward", "key=KEY", "asset.money bpInfo.info#6"},
    // the line-up
    {"/deck/updateDeck", "main=161,154,118,66,24&sub=208,227,112,87,16", ""},
    {"/deck/updateOption", "list=4,3,2,1,0", ""},
    {"/deck/updateTacticsOff", "tactics=1", ""},
    {"/deck/updateTacticsDef", "tactics=1", ""},
    {"/league/setplaylist", "", ""},
    {"/league/setplayunused", "id=1", ""},
    {"/league/setplayused", "id=1", ""},
    {"/league/setplaylvup", "id=1", "asset.setplay"},
    {"/league/tacticslvup", "id=1", "asset.tactics"},
    {"/player/useCare", "itemId=24", "asset.pill"},
    {"/player/useCare", "itemId=183", "", NotPossible},
    {"/player/useCure", "itemId=24", "asset.cure"},
    // the town
    {"/built/list", "", ""},
    {"/built/build", "id=2", ""},  // for nothing
    {"/built/build", "id=3", "asset.cash"},
    {"/built/levelUp", "id=2", "id asset.money"},
    {"/built/train", "building=2&itemId=24", "asset.ball"},
    {"/built/getCoin", "id=2", "adInfo.gainBallWatchAd"},
    {"/built/getAllCoin", "bWatchAd=1", "count adInfo.gainBallWatchAd adInfo.gainBallAdCoolTime"},
    {"/built/getMinigameInfo", "", "coin timeRegen adTime coin2 timeRegen2 adTime2 max interval"},
    {"/built/watchAdCoin", "gametype=1", "coin max"},
    {"/built/beginGameNew", "", ""},
    {"/built/endGameNew", "", ""},
    {"/built/getGameReward", "", ""},
    // missions, wheels, gifts, the pass
    {"/Mission/getDailyMission", "",
     "list#6 list.0.ORDERID dailyMissionPoint dailyMissionPointRewardBoxId dailyMissionPointRewardNeeded "
     "dailyMissionPointRewardGet remainTime"},
    {"/Mission/gainDailyMissionReward", "missionId=11", "missionId dailyMissionPoint lvup newTable.ID asset.money"},
    {"/Mission/gainAllDailyMissionReward", "", "info.list#6 gem gold"},
    {"/Mission/getDailyMissionPointReward", "", "reward.chestId"},
    {"/mission_guide/gainGuideMissionReward", "missionId=1", "table.ID asset.cash"},
    {"/mission/gainLeagueMissionReward", "league=5&missionId=5", "missionId reward.chestId"},
    {"/mission/gainSpecialMissionReward", "missionId=1", "missionId asset.cash"},
    {"/spin/getInfo", "", "freeTable#8 gemTable#8 freeIndex gemIndex"},
    {"/spin/getPVPSpin", "", "freeTable#8"},
    {"/spin/getFreeReward", "twiceReward=True", "getFreeRewardTime freeIndex"},
    {"/spin/getFreeReward", "twiceReward=False", "", NotYet},
    {"/spin/getGemReward", "twiceReward=False", "getGemRewardTime gemIndex"},
    {"/inventory/use", "itemId=9&count=1", "id count"},
    {"/battlepass/getInfo", "serialized=1", "new prevGift info#6 table#30 table.0#17"},
    {"/battlepass/getReward", "step=1&type=1", "info.step info.type"},
    {"/battlepass/getReward", "step=1&type=1", "", NotPossible},
    {"/battlepass/unlockStepByGem", "step=3", "step cash"},
    {"/adreward/getInfo", "",
     "table#6 info.freeRewardRemainTime info.adBox2RemainTime info.clutchMax info.adMax info.gainBallAdCoolTime"},
    {"/adreward/getFreeReward", "", "table info asset.money"},
    {"/adreward/getFreeReward", "", "", NotYet},
    {"/adreward/getAdReward", "", "table info asset.money"},
    {"/adreward/getFreeBox", "", "reward.chestId info"},
    {"/adreward/getAdBox", "", "reward.chestId info"},
    {"/adreward/getAdBox2", "", "reward.chestId info"},
    {"/adreward/watchAd", "", ""},
    // the shop
    {"/Shop/gemAd", "", "time asset.cash"},
    {"/Shop/money", "itemId=1", "asset.cash asset.money"},
    {"/Shop/refreshDraftAD", "", "draft.re draft.list#8"},
    {"/Shop/buySuperDraftPlayer", "slotId=1&itemId=1", "", NotPossible},
    {"/Shop/buyThankYouPurchaseGiftPack", "lv=1", "reward.chestId table#12 asset.cash"},
    {"/Shop/buyChipShop", "", "", NotPossible},
    {"/Shop/buyDirectPurchaseItem", "", "", NotPossible},
    {"/Shop/refreshDirectPurchaseItem", "", "", NotPossible},
    {"/Shop/getPayingUserGift", "", "", NotPossible},
    {"/chipshop/buyChipShop", "slotId=1&count=2", "id count asset.ticket3"},
    {"/chipshop/refreshChipShopAD", "slotId=1", "id"},
    {"/chipshop/buyChipShop", "slotId=2&count=1", "id count"},
    {"/Shop/refreshChipShopAD", "", "draft"},
    {"/Shop/refreshChipShopAD", "", "", NotPossible},
    // other competitions
    {"/pickup/getOpponentInfo", "", "info.stage reward oppInfo"},
    {"/pickup/beginGame", "", "ticket.ticket ticket.ticketTime"},
    {"/pickup/endGame", "win=1", "win reward.rewardMoney reward.chapRewardCash asset.money con multi bpInfo.info#6"},
    {"/league_eventgame/beginGame", "", ""},
    {"/league_eventgame/oneMoreGame", "", ""},
    {"/league_eventgame/endGame", "reward=5", ""},
    {"/event/olympic24_select", "man=13&woman=1", "", NotFound},
    {"/event/olympic24_select", "man=12&woman=1", ""},
    {"/event/olympic24_select", "man=2&woman=1", "", NotPossible},
    {"/event/event_info", "", "olympic24.begin olympic24.end olympic24.man olympic24.woman"},
    {"/dual/getInfo", "",
     "info.tier info.point info.refresh info.seasonReward info.ticket.ticketTimer list#6 list.0#8"},
    {"/dual/getList", "", "list#6"},
    {"/dual/refreshList", "", "refresh list#6"},
    {"/dual/getOpponentInfo", "number=2", "oppInfo.main reward.rewardWinType reward.rewardWinNum reward.rewardMoney"},
    {"/dual/beginGame", "index=2&possession1=20", "ticket.ticket ticket.ticketTimerCount"},
    {"/dual/endGame", "win=1&score=50&score_opp=40",
     "win number dual.tier dual.point dual.obtain rewardInfo.money asset.money bpInfo"},
    {"/dual/beginGame", "index=2", "", NotPossible},
    {"/dual/refillTicket", "", "ticket ticketTimerCount"},
    {"/dual/getRankingReward", "", "rank rewardInfo.TYPE rewardInfo.NUM asset.cash"},
    {"/dual/getRankingReward", "", "", NotPossible},
    {"/minigamestar/beginGame", "stage=2&needStage=1", "", NotPossible},
    {"/minigamestar/beginGame", "stage=1&needStage=1", "type stage#11"},
    {"/minigamestar/endGame", "score=3", "stage star"},
    {"/minigamestar/beginGame", "stage=2&needStage=1", "type stage#10"},
    {"/minigamestar/failGame", "", ""},
    {"/minigamestar/beginGame", "stage=2&needStage=1", "type"},
    {"/minigamestar/passGame", "", "stage star"},
    {"/minigamestar/getStarReward", "star=1", "", NotPossible},
    {"/minigamestar/beginGame", "stage=3&needStage=1", "type"},
    {"/minigamestar/endGame", "score=3", "stage star"},
    {"/minigamestar/getStarReward", "star=1", "reward.chestId step asset.money"},
    // rankings and records
    {"/ranking/getMyUserRanking", "", "myRank#16"},
    {"/ranking/getMyWeekRanking", "", "myRank#16"},
    {"/ranking/getMyDualRanking", "", "myRank#16"},
    {"/ranking/getPrevMyDualRanking", "", ""},
    {"/account/getUserInfo", "nick=Hoopers", "info#52"},
    {"/account/getUserInfo", "nick=Anvil77", "info#52"},
    {"/account/getUserInfo", "nick=Kingfisher", "info#52"},  // as running seasons still call it
    {"/league/getLeagueInfo", "", "season info oppInfo"},
    {"/league/getLeagueInfoPage", "", "#6 0#4"},
    {"/league/getRanking", "", "list#16 list.0.badge list.0.trophy myRank promotionRank po_need"},
    {"/league/getUserRanking", "", "list#16"},
    {"/league/getPrevRanking", "season=0", "league"},
    {"/league/getUserInfo", "season=1&league=5&group=1&number=3", "info#28"},
    {"/league/getPlayoffTable", "season=1", ""},
    {"/league/getPlayoffTablePrev", "", ""},
    {"/league/getPlayInfo", "", "list.0#9"},
    {"/league/getPlayInfoPrev", "", "list"},
    {"/league/getPlayInfoPlayoff", "", "list"},
    {"/league/getPlayInfoPlayoffPrev", "", "list"},
    {"/league/getSeasonRecord", "", "info.0#3"},
    {"/league/getVRing", "itemId=24", "id vring#6"},
    {"/league/getOfflineMatch", "", "", NotFound},
    {"/league/gainOfflineMatch", "", ""},
    {"/league/endGamePlayoff", "win=1", "info gameover"},
    // players leave
    {"/player/sell", "itemId=24", "", NotPossible},
    {"/player/sell", "itemId=183", "itemId asset.money"},
    {"/player/resetPlayer_35", "id=1&data=", "id"},
    {"/player/retirePlayer_35", "id=2&data=%7B%22OVR%22%3A%2277%22%7D", "id fill deck.main#5 asset.cash"},
    {"/player/retirePlayers_12", "", "list.0#2 fill deck.sub#5"},
    {"/player/addLegend", "data=x", ""},
    {"/player/legendList", "", "list.0#4"},
    {"/player/getLegend", "itemId=2&season=-20", "id season data.OVR"},
    // the account
    {"/account/updateThum", "thumId=3", ""},
    {"/account/changeNick", "newNick=Dunkers", "nick"},
    {"/account/changeNickOnUserInfo", "newNick=Hoop", "", NickLength},
    {"/account/changeNickOnUserInfo", "newNick=12345", "", NickLetters},
    {"/account/changeNickOnUserInfo", "newNick=anvil77", "", NickTaken},
    {"/account/changeNickOnUserInfo", "newNick=Dunkers2", "nick"},
    {"/account/changeNickOnUserInfo", "newNick=Dunkers3", "", NotPossible},
    {"/account/changeEmblemOnUserInfo", "thumId=4", "thum"},
    {"/account/changeEmblemOnUserInfo", "thumId=5", "", NotPossible},
    {"/account/getTutoReward", "type=1", ""},
    {"/account/offlineEnd", "", ""},
    {"/account/offlineBegin", "", ""},
    {"/account/setFacebookId", "token=x", "", SignInFailed},
    {"/account/setAppleId", "token=x", "", SignInFailed},
    {"/account/setGoogleId", "token=x", "", SignInFailed},
};

/// A club that has everything to go on with, and players who are due to leave.
void Enrich(World& world) {
    Club club = world.Saved();
    for (const int type : {Dollar, Gem, Ball, AdTicket, Cure, Pill, PlayCoin, TacticCoin})
        club.purse.goods[type] = 1'000'000;
    club.purse.chips.fill(100);
    club.loginDay = 3;
    club.season.league = 5;
    club.missions.daily.points = data.missionsDaily.needed;
    club.missions.league.fill(1000);
    club.missions.special.fill(1000);
    club.missions.badges.fill(1000);
    club.records.push_back({0, 5, 2});
    club.arena.lastRank = 12;
    club.pass.step = 2;
    club.presents.push_back({900, "pass", Chip, 2, 3, {}});
    club.players.push_back({.id = 1, .since = -20});
    club.players.push_back({.id = 2, .since = -20});
    club.players.push_back({.id = 183, .condition = Player::Injured});
    club.Find(208)->since = -20;
    world.Save(club);
}

Json At(Json value, std::string_view path) {
    while (!path.empty()) {
        const std::string_view name = path.substr(0, path.find('.'));
        path.remove_prefix(std::min(path.size(), name.size() + 1));
        const bool isNumber = std::ranges::all_of(name, [](char c) { return c >= '0' && c <= '9'; });
        value = isNumber ? value[size_t(std::stoi(std::string(name)))] : value[name];
    }
    return value;
}

void Expect(const Case& test, int code, const std::string& text) {
    SCOPED_TRACE(test.path + " " + test.form);
    EXPECT_EQ(code, test.code);
    if (code) return;
    const Json reply = Json::Parse(text);
    EXPECT_TRUE(reply) << text;
    std::istringstream members(test.members);
    for (std::string member; members >> member;) {
        const size_t length = member.find('#');
        const Json value = At(reply, std::string_view(member).substr(0, length));
        EXPECT_TRUE(value) << member << " in " << text.substr(0, 600);
        if (length == std::string::npos) continue;
        EXPECT_EQ(value.Size(), std::stoul(member.substr(length + 1))) << member;
    }
}

std::string Replaced(std::string text, const std::string& word, const std::string& by) {
    const size_t at = text.find(word);
    return at == std::string::npos ? text : text.replace(at, word.size(), by);
}

}  // namespace

TEST(Contract, EveryPathAnswersInItsForm) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    Enrich(world);
    std::set<std::string> paths = {"/account/create", "/account/login", "/account/info", "/player/addNewPlayer"};
    for (const Case& test : anyone) {
        client.AskAnyone(test.path, Fieldset{{"", test.form}});
        Expect(test, client.code, client.lastText);
        paths.insert(test.path);
    }
    std::string key, drafted;
    for (const Case& test : club) {
        client.Ask(test.path, Fieldset{{"", Replaced(Replaced(test.form, "KEY", key), "DRAFT3", drafted)}});
        Expect(test, client.code, client.lastText);
        paths.insert(test.path);
        const Json reply = Json::Parse(client.lastText);
        if (test.path == "/league/endGame") key = reply["rewardTwiceKey"].Text();
        if (test.path == "/Shop/list") drafted = reply["draft"]["list"][2][0].RawText();
    }
    for (std::string_view path : world.server->Paths())
        EXPECT_TRUE(paths.contains(std::string(path))) << "no case above asks " << path;
}

TEST(Contract, StrangersAndNonsenseGetACode) {
    World world;
    Client client(world), stranger(world);
    client.Found("Hoopers");
    stranger.Ask("/league/income");
    EXPECT_EQ(stranger.code, SessionEnded);
    client.AskAnyone("/no/such/path");
    EXPECT_EQ(client.code, NotFound);
    client.AskAnyone("/account/login", {{"userKey", "x' OR '1'='1"}, {"secretKey", ""}});
    EXPECT_EQ(client.code, SignInFailed);

    // Every operation with every kind of rubbish: refused or done, but never a crash.
    std::minstd_rand chance(3);
    const std::vector<std::string> rubbish = {"",           "-1",          "0",     "99999999999999",
                                              "2147483647", "-2147483648", "1,2,3", ",,,",
                                              "%",          "%zz",         "a",     "&&",
                                              "=",          "%00",         "1e9",   "'",
                                              "1;2"};
    for (const Case& test : club) {
        for (const std::string& value : rubbish) {
            std::string form = test.form;
            for (size_t at = 0; (at = form.find('=', at)) != std::string::npos; ++at) {
                if (chance() % 3) form.replace(at + 1, std::min(form.find('&', at), form.size()) - at - 1, value);
            }
            client.Ask(test.path, Fieldset{{"", form}});
        }
    }
    EXPECT_EQ(client.Login()["nick"].Text().empty(), false);
}
