#pragma once

#include <array>
#include <cstdint>
#include <map>

#include "Hero/AttributeMap.h"

struct ArmConfig;

// One of the four troop types of a hero: it is trained, and rises from phase to phase.
class Soilder {
public:
    explicit Soilder(int type);

    int getId() const { return m_id; }
    int getPhase() const { return m_phase; }
    void setPhase(int phase);
    const ArmConfig& getConfig() const { return *m_config; }
    const std::array<int, 4>& getAttrPoint() const { return m_attrPoint; }  // strength, intelligence, command, defence
    void setAttrPoint(const std::array<int, 4>& points) { m_attrPoint = points; }

    // What the hero who leads the troop has from it.
    AttributeMap getAttr() const;
    bool isUnlock() const;
    int getCouldUpgradeMaxPhase() const;  // with the barracks as they are
    // All that the troop has cost, by item id.
    std::map<int, int64_t> getTotalTrainCost() const;

private:
    const int m_id;
    int m_phase = 1;
    const ArmConfig* m_config;
    std::array<int, 4> m_attrPoint{};
};

// The awakening of a troop type.
struct AwakeSoilser {
    int phase = 0;        // 0: not awakened
    int selectSkill = 1;  // the chosen arm

    bool hasAwake() const { return phase > 0; }
    void setSelectSkill(int index) {
        if (index > 0) selectSkill = index;
    }
};
