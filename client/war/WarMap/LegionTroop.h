#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "proto/legiontype.names.h"
#include "shared/war/LegionMapUtil.h"

class LegionMarch;
class WarMap;

// A hero of a troop: his soldiers and his load.
class LegionCard {
public:
    explicit LegionCard(const msg::legioncard& info) { updateInfo(info); }
    void updateInfo(const msg::legioncard& info);

    int64_t getId() const { return m_id; }  // id of this single hero; getHeroId() returns his type
    int getHeroId() const { return m_heroId; }
    int getStar() const { return m_star; }  // stars * 5 + phase
    int getLevel() const { return m_level; }
    int64_t getFightPower() const { return m_fightPower; }
    int getPos() const { return m_pos; }  // 1 to 6
    int64_t getHp() const { return m_hp; }
    void setHp(int64_t hp) { m_hp = hp; }
    int64_t getMaxHp() const { return m_maxHp; }
    LegionTransType getTransType() const { return m_resType; }
    int64_t getTransNum() const { return m_resNum; }
    int64_t getTransHp() const { return m_resType == LegionTransType::kHp ? m_resNum : 0; }
    int64_t getTransMerinel() const { return m_resType == LegionTransType::kMineral ? m_resNum : 0; }
    std::string getName() const;
    int getQuality() const;
    std::string getIcon() const;

private:
    int64_t m_id = 0, m_fightPower = 0, m_hp = 0, m_maxHp = 0, m_resNum = 0;
    int m_heroId = 0, m_star = 0, m_level = 0, m_pos = 0;
    LegionTransType m_resType = LegionTransType::kNone;
};

// A troop on the map of a war: a player's formation, a unit of a garrison or a troop of the computer.
class LegionTroop {
public:
    explicit LegionTroop(WarMap& map) : m_map(map) {}
    void updateInfo(const msg::legiontroop& info);

    int64_t getId() const { return m_id; }
    int64_t getRoleId() const { return m_roleId; }  // owner
    int getCityId() const { return m_cityId; }
    LegionTroopType getType() const { return m_type; }
    LegionTroopState getState() const { return m_state; }
    const std::vector<LegionCard>& getCardList() const { return m_cardList; }
    const LegionCard* getCard(int pos) const;  // the hero in this slot, or null
    bool isEmpty() const { return m_id <= 0 || m_cardList.empty(); }
    bool isMy() const;   // belongs to the player
    bool isOur() const;  // the owner belongs to the player's legion; false for the units of a garrison
    int64_t getTotalHp() const;
    int64_t getTotalMaxHp() const;
    int64_t getTotalTransNum() const;
    int64_t getFightPower() const;

    bool isCanAddHp() const;
    // When the current refill ends, or the recovery in the rescue war.
    int64_t getAddHpEndTime() const { return m_addHpEndTime; }
    int getAddHpSpeedTime() const { return m_hpAddSpeedTime; }  // how many times the refill has been accelerated
    static int getMaxAddHpSpeedTime();
    static int getAddHpSpeedCost();  // in diamonds

    // Null if the troop isn't marching.
    const LegionMarch* getMarch() const;
    int64_t getMarchId() const { return m_marchId; }
    void setMarchId(int64_t id) { m_marchId = id; }

private:
    WarMap& m_map;
    int64_t m_id = 0, m_roleId = 0, m_marchId = 0, m_addHpEndTime = 0;
    int m_cityId = 0, m_hpAddSpeedTime = 0;
    LegionTroopType m_type{};
    LegionTroopState m_state = LegionTroopState::kIdle;
    std::vector<LegionCard> m_cardList;
};

// One of the player's formations (编队). Its heroes and its state come from its troop on the map. Without a troop, the
// formation is empty.
class LegionBianDui {
public:
    LegionBianDui(WarMap& map, int pos) : m_map(map), m_pos(pos) {}
    void reset();
    void updateInfo(const msg::biandui& info);

    int getPos() const { return m_pos; }
    const std::string& getName() const { return m_name; }
    const LegionTroop* getTroop() const;
    bool isEmpty() const;
    LegionTroopState getState() const;
    int getCityId() const;
    int64_t getFightPower() const;
    int64_t getTotalHp() const;
    int64_t getTotalTransNum() const;
    const std::vector<LegionCard>& getCardList() const;
    const LegionCard* getCard(int pos) const;
    const LegionCard* getLeader() const;  // the hero whose picture represents the formation; null if it is empty

private:
    WarMap& m_map;
    int m_pos;
    int64_t m_troopId = 0;
    std::string m_name;
};
