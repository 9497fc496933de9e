/*
 * Books the server's replies about adverts, boosts, match rewards, attendance and badges into the
 * shared `Data` records. The parsers build on one another: a free use of a boost stores how many
 * free uses are left and then runs the parser of the advert's variant, and an advert's reward runs
 * that of the free reward. Whatever is changed in the inner parser therefore reaches the outer one
 * too. Badge::GetInfo is the one function here that sends a request.
 */
#include "game/api/AdReward.h"

#include "game/records/Account.h"
#include "game/records/AdReward.h"
#include "game/records/Badge.h"
#include "game/records/BattlePass.h"
#include "game/records/Competitions.h"
#include "game/records/League.h"
#include "game/records/Missions.h"
#include "game/records/Reward.h"

namespace VX::Http {
namespace {

/// What is left of a boost; members that a reply lacks stay as they are.
void ReadBoost(const Json& reply, int& count, LocalTime& cool, LocalTime& end, const Deed& use) {
    reply.ReadMember("count", count);
    reply.ReadMember("cool", cool);
    reply.ReadMember("end", end);
    // Each call counts as one use of the boost, so this helper suits replies to a use, not a mere
    // query of the state.
    Data::Count(use);
}

}  // namespace

void AdRewardRes::GetInfo(const Json& reply) { Data::AdReward.SetData(reply); }

// The same reply holds the state of the offers and what was won, so it goes to two records. The
// box requests share this parser.
void AdRewardRes::GetFreeReward(const Json& reply) {
    Data::AdReward.SetData(reply);
    Data::Reward.Renew(reply);
}

void AdRewardRes::GetAdReward(const Json& reply) {
    GetFreeReward(reply);
    Data::GuideMission.UpdateCounter(reply);
}

void AdRewardRes::WatchAdAutoSkill(const Json& reply) {
    auto& boost = Data::AdReward;
    ReadBoost(reply, boost.autoSkillCount, boost.autoSkillCoolTime, boost.autoSkillEndTime, deeds::autoSkill);
}
void AdRewardRes::UseFreeAutoSkill(const Json& reply) {
    Data::AdReward.autoSkillFree = reply["free"].Int();
    WatchAdAutoSkill(reply);
}

// A kept time above 0 means that the boost is switched off. The record must show the user's wish
// before the reply comes. If he switches off and on again quickly, speedUpKept is 0 when the first
// answer arrives with, say, 90: the two disagree and it is dropped. The second answer has 0,
// agrees and is stored.
void AdRewardRes::SwitchSpeedUp(const Json& reply) {
    const bool isOff = reply["kept"].Int() > 0, wantsOff = Data::AdReward.speedUpKept > 0;
    if (isOff != wantsOff) return;  // the user has switched it again, and that answer is still to come
    reply.ReadMember("end", Data::AdReward.speedUpEndTime);
    reply.ReadMember("kept", Data::AdReward.speedUpKept);
}
void AdRewardRes::WatchAdSpeedUp(const Json& reply) {
    auto& boost = Data::AdReward;
    // A new use switches the boost on. A kept time left over from before would go on marking it as
    // off.
    boost.speedUpKept = 0;
    ReadBoost(reply, boost.speedUpCount, boost.speedUpCoolTime, boost.speedUpEndTime, deeds::speedUp);
}
void AdRewardRes::UseFreeSpeedUp(const Json& reply) {
    Data::AdReward.speedUpFree = reply["free"].Int();
    WatchAdSpeedUp(reply);
}

// Serves both the advert and UseClutchTime. No deed is counted here, unlike with the other two
// boosts.
void AdRewardRes::WatchAdClutchTime(const Json& reply) {
    reply.ReadMember("count", Data::AdReward.clutchCount);
    reply.ReadMember("cool", Data::AdReward.clutchCoolTime);
    reply.ReadMember("watchAd", Data::AdReward.clutchWatchAd);
}

void AdRewardRes::GetTwiceReward(const Json& reply) {
    Data::Reward.SetData(reply);
    if (const Json pass = reply["bpInfo"]) Data::BattlePass.SetData(pass);
    // Without a level-up the two factors below are left alone as well.
    if (!reply.Has("lvupReward")) return;
    // The dollars are added up, since one page shows all new levels together.
    Data::LeagueGameResult.lvupRewardDollar += reply["lvupReward"].Int();
    // The factor comes in tenths: 15 becomes 1.5. Dividing before the conversion to float would
    // cut it to 1. The store's factor below comes whole.
    if (const Json multiply = reply["multi"]) Data::Account.dollarRewardMultiply = float(multiply.Int()) / 10;
    if (const Json store = reply["store"]) Data::Account.lvCoinStoreMul = float(store.Int());
}

void AttendanceRes::GetInfo(const Json& reply) {
    Data::Attendance.SetData(reply);
    Data::GuideMission.UpdateCounter(reply);
}

// Asks for the badges of the league that is on record at the moment of the call, so Data::League
// must be filled first.
void Badge::GetInfo(HttpResponseCallback callback) {
    constexpr Operation<int> info{"/badge/info", {"league"}, BadgeRes::GetInfo};
    info(Data::League.league, std::move(callback));
}

void BadgeRes::GetInfo(const Json& reply) { Data::Badge.SetData(reply); }
void BadgeRes::UpdateBadge(const Json& reply) { Data::Badge.SetBadge(reply["badgeId"].Int()); }
void BadgeRes::UncheckBadge(const Json& reply) { Data::Badge.UnsetBadge(reply["badgeId"].Int()); }
// The reply names the three places one by one, although the request sends a list.
void BadgeRes::UpdateBadges(const Json& reply) {
    Data::Badge.SetBadges(reply["badge1"].Int(), reply["badge2"].Int(), reply["badge3"].Int());
}

}  // namespace VX::Http
