/*
 * Keeps what the server tells about a march and derives times, ownership and an icon from it. The
 * object stores ids of the troop and the two cities and looks the objects up in the map at each
 * call. Ownership therefore follows changes in the map, and each lookup has to cope with a null
 * result.
 */
#include "WarMap/LegionMarch.h"

#include <algorithm>

#include "Player/GamePlayer.h"
#include "Player/SecondsUntil.h"
#include "Util/Number.h"
#include "WarMap/WarMap.h"
#include "proto/legiontype.pb.h"

void LegionMarch::updateInfo(const msg::legionmarch& info) {
    m_id = info.id();
    m_troopId = info.troop_id();
    m_fromCity = static_cast<int>(info.from_city());
    m_toCity = static_cast<int>(info.to_city());
    // Without a type, the march transports soldiers.
    m_resType = info.res_type() > 0 ? static_cast<LegionTransType>(info.res_type()) : LegionTransType::kHp;
    m_resNum = Number::toAmount(info.res_num());
    m_startTime = info.starttime();
    m_endTime = info.endtime();
    m_addSpeedTime = Number::toCount(info.addspeedtime());
}

const LegionTroop* LegionMarch::getTroop() const { return m_map.getTroop(m_troopId); }
int64_t LegionMarch::getLeftTime() const { return secondsUntil(m_endTime); }
// The server clock counts milliseconds and the march times are in seconds. The division is done in
// double to keep fractions: start 100, end 200 and a clock of 150500 give 0.505. A march without a
// duration counts as arrived, which also avoids a division by zero.
double LegionMarch::getProgress() const {
    const double all = static_cast<double>(m_endTime - m_startTime);
    const double past =
        static_cast<double>(GamePlayer::instance().getMilliServerTime()) / 1000 - static_cast<double>(m_startTime);
    return all > 0 ? std::clamp(past / all, 0.0, 1.0) : 1;
}

bool LegionMarch::isMy() const {
    const LegionTroop* troop = getTroop();
    return troop && troop->isMy();
}
bool LegionMarch::isOur() const {
    const LegionTroop* troop = getTroop();
    return troop && troop->isOur();
}
// isOur() is also false when the map doesn't know the troop, so such a march to one of our cities
// counts as hostile.
bool LegionMarch::isEnemyToOur() const {
    const LegionCity* to = m_map.getCity(m_toCity);
    return to && to->isOur() && !isOur();
}

std::string LegionMarch::getMarchFlag() const {
    const LegionCity* from = m_map.getCity(m_fromCity);
    const LegionCity* to = m_map.getCity(m_toCity);
    // Both cities must be known and ours. A load other than soldiers gets the second icon even
    // between our own cities.
    const bool isMove = m_resType == LegionTransType::kHp && from && from->isOur() && to && to->isOur();
    return isMove ? "GameScene/yidong.png" : "MenuScene/zhengzhan.png";
}
