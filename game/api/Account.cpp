/*
 * Sends the account's requests to the game server and spreads the replies over the records in
 * Data. Login and TermsAgree each name the AccountRes method that takes their reply, and both send
 * the stored user and secret keys. StoreCredentials is the one place here that writes those keys,
 * while Login's reply brings the session key. GetInfo's long reply is divided between FillClub and
 * FillLobby, where a missing part leaves its record alone, except where its absence has a meaning
 * of its own.
 */
#include "game/api/Account.h"

#include "engine/services/Preferences.h"
#include "engine/services/Secrets.h"
#include "game/api/NetworkManager.h"
#include "game/core/Format.h"
#include "game/core/GameInfo.h"
#include "game/core/kuUtil.h"
#include "game/records/Account.h"
#include "game/records/AdReward.h"
#include "game/records/Badge.h"
#include "game/records/BattlePass.h"
#include "game/records/Built.h"
#include "game/records/Competitions.h"
#include "game/records/Mail.h"
#include "game/records/Missions.h"
#include "game/records/Offers.h"
#include "game/records/PlayerList.h"
#include "game/records/Ranking.h"
#include "game/records/Reward.h"
#include "game/records/Shop.h"
#include "game/records/Spin.h"
#include "game/records/Tactics.h"

namespace VX::Http {
namespace {

constexpr Operation<std::string> Event{"/account/event_log", {"name"}, nullptr, mayBeLost, Common::Basics};

/// Returns false, and changes nothing, unless the reply holds both keys: without them this device would lose its
/// account.
bool StoreCredentials(const Json& reply, bool forgetOldOnes = false) {
    const std::string userKey = reply["userKey"].Text(), secretKey = reply["secretKey"].Text();
    if (userKey.empty() || secretKey.empty()) return false;
    // The wipe waits until both new keys are known to be there. SwitchAccount stores the new name
    // only afterwards, so the wipe can't take it.
    if (forgetOldOnes) Preferences::DeleteAll();
    Preferences::Save();  // the name that goes with the keys
    Secrets::Set({{"USERKEY", userKey}, {"SECRETKEY", secretKey}});
    return true;
}

void StoreNick(const std::string& nick) {
    // An empty name never replaces the one remembered.
    if (!nick.empty()) Data::Account.lastNick = nick;
}

void Link(const Json& reply, Stored<bool>& provider) {
    provider = true;
    const std::string unique = reply["nick"].Text(), open = reply["nick_open"].Text();
    if (!unique.empty()) Data::Account.nick_unique = unique;
    // The open name also becomes the one in use, whereas the unique one is only kept.
    if (!open.empty()) Data::Account.nick_open = Data::Account.nick = open;
}

/// Hands a part of the reply to its record, if it is there.
template <class Record>
void Fill(Record& record, const Json& part) {
    if (part) record.SetData(part);
}

void FillClub(const Json& reply) {
    Data::Account.SetData(reply);
    // This reads the name that SetData has just filled in, so it can't come earlier.
    StoreNick(Data::Account.nick);
    NetworkManager::_reqSeq = reply["packetReq"].Int();
    Fill(Data::SetPlay, reply["setplay"]);
    Fill(Data::Built, reply["built"]);
    Fill(Data::League, reply["league"]);
    if (const Json player = reply["player"]) {
        auto& list = Data::PlayerList;
        list.SetData(player["list"]);
        player.ReadMember("max", list.maxPlayer);
        player.ReadMember("maxRank", list.maxRank);
        // Both are sent as percent.
        if (const Json part = player["retireRankP"]) list.retireRankP = part.Int() * 0.01;
        // The value 25 is kept as 0.25. If it isn't sent, the old rate stays.
        if (const Json part = player["retireRankP_D"]) list.retireRankP_Dollar = part.Int() * 0.01;
    }
    Fill(Data::Deck, reply["deck"]);
    Fill(Data::LeagueRanking.ranking, reply["ranking"]);
    Fill(Data::LeagueSeasonReward, reply["leagueLastResult"]);
    // Here absence counts: without a result the reward is switched off, even though its record
    // still holds the data of the last one. The same goes for the unfinished game below, whose
    // type falls back to NA.
    Data::LeagueSeasonReward.isAvailable = reply.Has("leagueLastResult");
    Data::League.prevPlay = reply.Has("prevPlay");
    Data::League.prevPlayGameType = Data::League.prevPlay ? reply["prevPlay"].Int() : GameType::NA;
}

void FillLobby(const Json& reply) {
    Fill(Data::Shop, reply["shop"]);
    Fill(Data::DailyMission, reply["mission"]);
    Fill(Data::GuideMission, reply["mission_guide"]);
    // The server leaves the guide out once there is nothing more to do in it, so a missing part
    // means done. Attendance below is read the same way.
    if (!reply.Has("mission_guide")) Data::GuideMission.isDone = true;
    Fill(Data::AdReward, reply["adReward"]);
    if (const Json gifts = reply["giftCount"]) Data::GiftBox.giftCount = gifts["count"].Int();
    if (const Json mails = reply["getMailBox"]) {
        Data::MailBox.SetData(mails);
        Data::MailBox.newNotice = !Data::MailBox.list.empty();
    }
    Fill(Data::BattlePass, reply["battlepass"]);
    Fill(Data::Spin, reply["spinInfo"]);
    Data::ShopEventNewInfo.eventPopupId = reply["frontPopup"]["popupid"].Int();
    Fill(Data::Attendance, reply["attendance"]);
    if (!reply.Has("attendance")) Data::Attendance.isAttendance = true;
}

}  // namespace

// ---- Requests

void Account::CheckVersion(HttpResponseCallback callback) {
    // No AccountRes method sees this reply; it goes straight to the caller.
    HttpRequest::sendHttpPostRequest(NetworkManager::_addrGameServer + "/checkVersion",
                                     HttpRequest::MakePostData({}, false, false), {std::move(callback)}, Usual);
}

void Account::Login(HttpResponseCallback callback) {
    constexpr Operation<std::string, std::string> login{
        "/account/login", {"userKey", "secretKey"}, AccountRes::Login, Usual, Common::Basics};
    login(NetworkManager::_userKey(), NetworkManager::_secretKey(), std::move(callback));
}

void Account::TermsAgree(HttpResponseCallback callback) {
    constexpr Operation<std::string, std::string> agree{
        "/account/termsagree", {"userKey", "secretKey"}, AccountRes::TermsAgree, Usual, Common::Nothing};
    agree(NetworkManager::_userKey(), NetworkManager::_secretKey(), std::move(callback));
}

void Account::EventLog(const std::string& eventName, int flags, HttpResponseCallback callback) {
    // A unique event is sent once for each name, as the mark stays in the preferences. Later calls
    // still get their callback, with 0, but skip the user's event as well.
    if (flags & bUnique) {
        Stored<int> told("EVENTLOG_" + eventName);
        if (told == 1) {
            if (callback) callback(0, {});
            return;
        }
        // The mark is set before sending, so a second call can't slip in while the first is under
        // way.
        told = 1;
    }
    // The callback is copied here because the user's event may need it too.
    Event(eventName, callback);
    if (flags & bSendUser) EventLogUser(eventName, std::move(callback));
}

void Account::EventLogUser(const std::string& eventName, HttpResponseCallback callback) {
    const std::string name = eventName + "_USER", today = kuUtil::GetDate_UTC();
    // This event goes out at most once a day for each name, and the day changes at midnight UTC.
    // "SHOP" is remembered and sent as "SHOP_USER".
    if (Preferences::Text(name) == today) return;
    Preferences::Set(name, today);
    Event(name, std::move(callback));
}

// ---- Replies

void AccountRes::Create(const Json& reply) { StoreCredentials(reply); }

void AccountRes::Login(const Json& reply) {
    const std::string key = reply["sessionKey"].Text();
    // A reply without a session key leaves the current one in use.
    if (!key.empty()) NetworkManager::_sessionKey = key;
    StoreNick(reply["nick"].Text());  // the server may have had to find another name
}

void AccountRes::TermsAgree(const Json&) { Preferences::Set("TERMSAGREE", 1); }

void AccountRes::GetInfo(const Json& reply) {
    FillClub(reply);
    FillLobby(reply);
}

void AccountRes::GetUserInfo(const Json& reply) {
    Data::RankingUserInfo.SetData(reply["info"]);
    Data::RankingUserInfo.plus = reply["plus"].Int();
}
/// A club that its user hasn't named gets a name from the server with its emblem.
void AccountRes::ChangeNick(const Json& reply) { StoreNick(reply["nick"].Text()); }

void AccountRes::ChangeThumOnUserInfo(const Json& reply) {
    Data::Account.emblemChangeCount++;
    Data::Account.emblem = reply["thum"].Int();
    // The emblem must be stored before this, since its number is part of the name: emblem 7 is
    // told once as CHANGE_EMBLEM_7, and emblem 8 once more.
    Account::EventLog(Format("CHANGE_EMBLEM_{0}", Data::Account.emblem), Account::bUnique);
}

void AccountRes::ChangeNickOnUserInfo(const Json& reply) {
    Data::Account.nickChangeCount++;
    const std::string nick = reply["nick"].Text();
    StoreNick(nick);
    if (!nick.empty()) Data::Account.nick = nick;
    Account::EventLog("CHANGE_NICK", Account::bUnique);
}

void AccountRes::SetFacebookId(const Json& reply) {
    Link(reply, Data::Account.bFacebook);
    Data::Account.facebookId = reply["playerId"].Text();
}
void AccountRes::SetAppleId(const Json& reply) {
    Link(reply, Data::Account.bApple);
    GameInfo::LogEvent("CONNECT_APPLE");
}
void AccountRes::SetGooglePlayId(const Json& reply) {
    Link(reply, Data::Account.bGoogle);
    GameInfo::LogEvent("CONNECT_GOOGLE");
}

void AccountRes::SwitchAccount(const Json& reply) {
    // Without both keys in the reply, the old account stays as it was, its name included.
    if (StoreCredentials(reply, true)) StoreNick(reply["nick"].Text());
}

void AccountRes::OfflineEnd(const Json& reply) {
    if (!reply.Has("reward")) return;
    auto& waiting = Data::Reward.lists;
    // The size shows whether SetData added a reward. If it didn't, the last in the list is an
    // older one, which must neither be counted as offline earnings nor removed.
    const size_t before = waiting.size();
    Data::Reward.SetData(reply);
    if (waiting.size() == before) return;
    // These earnings have a popup of their own, so they don't wait with the other rewards.
    Data::Account.offlineEarning = waiting.back().list.front().num;
    // Only the entry just added is taken out again, so rewards that were waiting before keep their
    // place.
    waiting.pop_back();
}

}  // namespace VX::Http
