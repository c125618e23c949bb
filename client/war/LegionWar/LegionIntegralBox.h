#pragma once

#include "WarMap/LegionMapTables.h"

// A box for the player's points in a legion war.
class LegionIntegralBox {
public:
    explicit LegionIntegralBox(const LegionWarLegionIntegralConfig& config) : m_config(&config) {}

    int getId() const { return m_config->id; }
    const LegionWarLegionIntegralConfig& getConfig() const { return *m_config; }
    const WarRewards& getReward() const { return m_config->reward_list; }
    bool getState() const { return m_state; }  // it is claimed
    void setState(bool claimed) { m_state = claimed; }

private:
    const LegionWarLegionIntegralConfig* m_config;
    bool m_state = false;
};

bool hasReadyIntegralBox();  // also the one for the legion's special task
