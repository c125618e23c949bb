#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "shared/lord/ArmyTables.h"

class Hero;

// An army array (军阵): its heroes, its level and its stage.
class ArmyTactical {
public:
    explicit ArmyTactical(const ArmyTacticalConfig& config) : m_config(config) {}
    // Reads a message of the server. Not all of these messages contain the stage and the heroes.
    template <class Info>
    void setModel(const Info& info) {
        m_fightPower = info.fight_power();
        m_level = info.level();
        if constexpr (requires { info.stage(); }) m_stage = info.stage();
        if constexpr (requires { info.card_id_list(); })
            m_heroUidList.assign(info.card_id_list().begin(), info.card_id_list().end());
    }

    int getId() const { return m_config.id; }
    const ArmyTacticalConfig& getConfig() const { return m_config; }
    int getLevel() const { return m_level; }
    int getStage() const { return m_stage; }
    const std::vector<int64_t>& getHeroUidList() const { return m_heroUidList; }
    std::vector<const Hero*> getHeroList() const;  // without heroes whom the player no longer has

    bool isLock() const;
    std::string getLockStr() const;

    // Null if the level doesn't exist.
    Found<ArmyTacticalLevelConfig> getLevelConfig(int level) const {
        return ArmyTacticalLevelConfig::of(getId(), level);
    }
    bool isMaxLevel() const { return m_level >= m_config.max_level; }
    // Fight power of the heroes in the array. The server's value can be older than the heroes' current power, so the
    // higher one counts.
    int64_t getCurFightPower() const;
    int64_t getMaxFightPower() const;  // fight power that the next level requires
    bool isCanUpLevel() const { return !isMaxLevel() && getCurFightPower() >= getMaxFightPower(); }

    Found<ArmyTacticalStageConfig> getStageConfig(int stage) const {
        return ArmyTacticalStageConfig::of(getId(), stage);
    }
    bool isMaxStage() const { return m_stage >= m_config.max_stage; }
    int getUpStageNeedLevel() const;
    std::vector<std::pair<int, int>> getUpStageNeedCost() const;
    bool isCanUpStage() const;

    AttributeMap getTotalAttr() const;  // attributes for every hero; empty while the array is locked

private:
    const ArmyTacticalConfig& m_config;
    std::vector<int64_t> m_heroUidList;
    int64_t m_fightPower = 0;
    int m_level = 0, m_stage = 0;
};
