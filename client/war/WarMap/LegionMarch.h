#pragma once

#include <cstdint>
#include <string>

#include "shared/war/LegionMapUtil.h"

namespace msg {
class legionmarch;
}

class LegionTroop;
class WarMap;

// A troop on its way from one city to another.
class LegionMarch {
public:
    explicit LegionMarch(WarMap& map) : m_map(map) {}
    void updateInfo(const msg::legionmarch& info);

    int64_t getId() const { return m_id; }
    int64_t getTroopId() const { return m_troopId; }
    const LegionTroop* getTroop() const;  // null if the map has no such troop
    int getFromCity() const { return m_fromCity; }
    int getToCity() const { return m_toCity; }
    LegionTransType getTransType() const { return m_resType; }
    int64_t getResNum() const { return m_resNum; }
    int64_t getHp() const { return m_resType == LegionTransType::kHp ? m_resNum : 0; }
    int64_t getMineral() const { return m_resType == LegionTransType::kMineral ? m_resNum : 0; }
    int64_t getStartTime() const { return m_startTime; }  // server time in seconds
    int64_t getEndTime() const { return m_endTime; }
    int64_t getLeftTime() const;
    double getProgress() const;                             // share of the march's time that has passed, 0 to 1
    int getAddSpeedTime() const { return m_addSpeedTime; }  // how many times the march has been accelerated

    bool isMy() const;          // belongs to the player
    bool isOur() const;         // belongs to the player's legion
    bool isEnemyToOur() const;  // a march of another legion to one of our cities
    bool isVisibleOnMap() const { return isOur() || isEnemyToOur(); }
    std::string getMarchFlag() const;  // icon in the list of marches

private:
    WarMap& m_map;
    int64_t m_id = 0, m_troopId = 0, m_resNum = 0, m_startTime = 0, m_endTime = 0;
    int m_fromCity = 0, m_toCity = 0, m_addSpeedTime = 0;
    LegionTransType m_resType = LegionTransType::kNone;
};
