#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "ArmyArrays/ArmyTables.h"

class Hero;

// One of the army arrays: who stands in it, and how far the lord has brought it.
class ArmyTactical {
public:
    explicit ArmyTactical(const ArmyTacticalConfig& config) : m_config(config) {}
    // Of the array's record, or of a reply that says only what has changed.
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
    std::vector<const Hero*> getHeroList() const;  // those who are still there

    bool isLock() const;
    std::string getLockStr() const;

    // Null beyond the highest, as for the stages.
    const ArmyTacticalLevelConfig* getLevelConfig(int level) const {
        return ArmyTacticalLevelConfig::of(getId(), level);
    }
    bool isMaxLevel() const { return m_level >= m_config.max_level; }
    int64_t getCurFightPower() const;  // of its heroes, who may have grown since the server told it
    int64_t getMaxFightPower() const;  // that the next level takes
    bool isCanUpLevel() const { return !isMaxLevel() && getCurFightPower() >= getMaxFightPower(); }

    const ArmyTacticalStageConfig* getStageConfig(int stage) const {
        return ArmyTacticalStageConfig::of(getId(), stage);
    }
    bool isMaxStage() const { return m_stage >= m_config.max_stage; }
    int getUpStageNeedLevel() const;
    std::vector<std::pair<int, int>> getUpStageNeedCost() const;
    bool isCanUpStage() const;

    AttributeMap getTotalAttr() const;  // for every hero; nothing while it is locked

private:
    const ArmyTacticalConfig& m_config;
    std::vector<int64_t> m_heroUidList;
    int64_t m_fightPower = 0;
    int m_level = 0, m_stage = 0;
};
