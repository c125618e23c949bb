/*
 * Converts the server's fight messages into Report objects and answers questions about them. The
 * constructor copies both sides through ReportSide::of(). The queries combine these copies with
 * the current player, his legion, the city names and the server time, so their answers can change
 * although the report doesn't.
 */
#include "Report/Report.h"

#include <algorithm>
#include <cstdlib>

#include "Legion/FamilyManager.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Util/Number.h"
#include "WarMap/GameMapManager.h"
#include "WarMap/WarMap.h"
#include "proto/type.pb.h"
#include "shared/war/CityConfig.h"

namespace {
constexpr int64_t kAftermath = 3;  // seconds for which a fight still counts as running after its end
}

ReportSide ReportSide::of(const msg::msgfightplayer& info) {
    ReportSide side{BattleSide::of(info), {}, 0};
    // Keys and values are parallel lists. The shorter one limits the loop, so a key without a
    // value is skipped. If a key occurs twice, the last value wins.
    for (int i = 0; i < std::min(info.reserve_key_size(), info.reserve_value_size()); ++i) {
        const std::string &key = info.reserve_key(i), &value = info.reserve_value(i);
        if (key == "name") side.name = value;
        if (key == "group_name") side.legion = value;
        // llabs() drops the sign, so the field tells how far the rank moved but not in which
        // direction.
        if (key == "uprankid")
            side.rankChange = Number::toCount(std::llabs(Number::toAmount(std::atoll(value.c_str()))));
    }
    return side;
}

template <class Info>
Report::Report(const Info& info)
    : m_id(info.id()),
      m_type(static_cast<ReportType>(info.type())),
      m_result(static_cast<BattleResult>(info.state())),
      m_cityId(static_cast<int>(info.city_id())),
      m_startTime(info.start_time()),
      m_endTime(info.end_time() + kAftermath),
      m_attack(ReportSide::of(info.attack())),
      m_defence(ReportSide::of(info.defence())) {}
// The template is defined in this file, so other files can link only with these instantiations. A
// further message type needs its own line here.
template Report::Report(const msg::MSGReportSimple&);
template Report::Report(const msg::MSGReport&);

std::string Report::getPlace() const {
    if (m_cityId <= 0) return m_type == ReportType::kArena ? Serialize::text("Report_arena") : "";
    if (m_type == ReportType::kLegion || m_type == ReportType::kEmperor)
        return warMap(GameMapType::kLegionMap).getCityName(m_cityId);
    if (m_type == ReportType::kRescue) return warMap(GameMapType::kRescueMap).getCityName(m_cityId);
    const auto city = CityConfig::find(m_cityId);
    return city ? city->name : "";
}

bool Report::isInFighting() const {
    // Fights of these types count as ended from the start, whatever their end time is.
    const bool isToldAfterwards = m_type == ReportType::kPeakContest || m_type == ReportType::kLegion;
    return !isToldAfterwards && m_endTime > serverTime();
}

bool Report::isAttacker() const { return m_attack.id == GamePlayer::instance().getPlayerID(); }
bool Report::isDefender() const { return m_defence.id == GamePlayer::instance().getPlayerID(); }

bool Report::isOfDefence() const {
    if (isMy()) return isDefender();
    const std::string legion = FamilyManager::instance().getMyFamilyName();
    // If both sides belong to the player's legion, this is false, and isWon() follows the
    // attacker.
    return !legion.empty() && m_defence.legion == legion && m_attack.legion != legion;
}

RewardList Report::getMyReward() const {
    return isAttacker() ? m_attack.reward : isDefender() ? m_defence.reward : RewardList();
}

int64_t Report::getGotReserveExpCount() const {
    constexpr int kReserveExp = 105;  // row of ItemConfig
    int64_t count = 0;
    for (const RewardItem& reward : getMyReward()) count += reward.id == kReserveExp ? reward.count : 0;
    return count;
}
