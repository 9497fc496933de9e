/// The account: making one, logging in, its name and emblem, sign-in providers, and the record of what players do.
#pragma once

#include "game/api/Operation.h"

namespace VX::Http {

namespace AccountRes {
Parser Create, Login, TermsAgree, GetInfo, GetUserInfo, ChangeNick, ChangeThumOnUserInfo, ChangeNickOnUserInfo,
    SetFacebookId, SetAppleId, SetGooglePlayId, SwitchAccount, OfflineEnd;
}

namespace Account {

// ---- Starting

/// The reply may hold "address", where another server stands, or "maintenance".
void CheckVersion(HttpResponseCallback callback = {});
inline constexpr Operation<std::string> Create{"/account/create", {"nick"}, AccountRes::Create, Usual, Common::Basics};
/// Logs in with what this device remembers.
void Login(HttpResponseCallback callback = {});
void TermsAgree(HttpResponseCallback callback = {});
/// Fills nearly all records.
inline constexpr Operation<> GetInfo{"/account/info", AccountRes::GetInfo, Usual, Common::Session};

// ---- Clubs

/// Asks for another club by its name.
inline constexpr Operation<std::string> GetUserInfo{"/account/getUserInfo", {"nick"}, AccountRes::GetUserInfo};
/// These two are for a club that is being founded. Later on, the emblem and the name can each be changed once more.
inline constexpr Operation<int> UpdateThum{"/account/updateThum", {"thumId"}, AccountRes::ChangeNick};
inline constexpr Operation<std::string> ChangeNick{"/account/changeNick", {"newNick"}, AccountRes::ChangeNick};
inline constexpr Operation<int> ChangeThumOnUserInfo{
    "/account/changeEmblemOnUserInfo", {"thumId"}, AccountRes::ChangeThumOnUserInfo};
inline constexpr Operation<std::string> ChangeNickOnUserInfo{
    "/account/changeNickOnUserInfo", {"newNick"}, AccountRes::ChangeNickOnUserInfo};

// ---- Sign-in providers, by the token that they gave. Check: the reply holds a "nick" if an account is linked to the
// token. Set links this account to it. Get and CreateWith change over to the linked account, or to a new one.

inline constexpr Operation<std::string>  //
    CheckFacebookId{"/account/checkFacebookId", {"token"}, nullptr, Usual, Common::Basics},
    CheckAppleId{"/account/checkAppleId", {"token"}, nullptr, Usual, Common::Basics},
    CheckGoogleId{"/account/checkGoogleId", {"token"}, nullptr, Usual, Common::Basics},

    SetFacebookId{"/account/setFacebookId", {"token"}, AccountRes::SetFacebookId, Usual, Common::Session},
    SetAppleId{"/account/setAppleId", {"token"}, AccountRes::SetAppleId, Usual, Common::Session},
    SetGoogleId{"/account/setGoogleId", {"token"}, AccountRes::SetGooglePlayId, Usual, Common::Session},

    GetFacebookId{"/account/getFacebookId", {"token"}, AccountRes::SwitchAccount, Usual, Common::Basics},
    GetAppleId{"/account/getAppleId", {"token"}, AccountRes::SwitchAccount, Usual, Common::Basics},
    GetGoogleId{"/account/getGoogleId", {"token"}, AccountRes::SwitchAccount, Usual, Common::Basics},

    CreateWithFacebookId{"/account/createWithFacebookId", {"token"}, AccountRes::SwitchAccount, Usual, Common::Basics},
    CreateWithAppleId{"/account/createWithAppleId", {"token"}, AccountRes::SwitchAccount, Usual, Common::Basics},
    CreateWithGoogleId{"/account/createWithGoogleId", {"token"}, AccountRes::SwitchAccount, Usual, Common::Basics};

// ---- Away

inline constexpr Operation<> OfflineBegin{"/account/offlineBegin", nullptr, bImmediately | mayBeLost};
/// What was earned meanwhile stands in the account's `offlineEarning`.
inline constexpr Operation<> OfflineEnd{"/account/offlineEnd", AccountRes::OfflineEnd};

// ---- What players do

/// Pays for a part of the tour: 1 tactics, 2 set plays, 3 play order.
inline constexpr Operation<int> GetTutoReward{"/account/getTutoReward", {"type"}, nullptr, needRetry | needErrorPopup};
enum EventFlags : int {
    bUnique = 1,   // each device reports the event only once; the callback comes at once
    bSendUser = 2  // also reports, once a day, that this player did it
};
void EventLog(const std::string& eventName, int flags = 0, HttpResponseCallback callback = {});
void EventLogUser(const std::string& eventName, HttpResponseCallback callback = {});

}  // namespace Account
}  // namespace VX::Http
