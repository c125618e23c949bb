#pragma once

#include "shared/war/LegionMapTables.h"

// A box that the player gets for points in the legion war.
class LegionIntegralBox {
public:
    explicit LegionIntegralBox(const LegionWarLegionIntegralConfig& config) : m_config(&config) {}

    int getId() const { return m_config->id; }
    const LegionWarLegionIntegralConfig& getConfig() const { return *m_config; }
    const WarRewards& getReward() const { return m_config->reward_list; }
    bool getState() const { return m_state; }  // true if the player has claimed the box
    void setState(bool claimed) { m_state = claimed; }

private:
    const LegionWarLegionIntegralConfig* m_config;
    bool m_state = false;
};

bool hasReadyIntegralBox();  // true if the player can claim a box, or the reward of the legion's special task
