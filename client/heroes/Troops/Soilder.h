#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "Hero/AttributeMap.h"
#include "RewardItem.h"

class TerrBuild;
struct ArmAwakePromoteConfig;
struct ArmConfig;
struct ArmDetailsConfig;

// One of the four troop types of a hero: it is trained, and rises from phase to phase.
class Soilder {
public:
    explicit Soilder(int type);

    int getId() const { return m_id; }
    int getPhase() const { return m_phase; }
    void setPhase(int phase);
    const ArmConfig& getConfig() const { return *m_config; }
    const ArmConfig* getNextConfig() const;  // null at the last phase
    const std::string& getName() const;
    const std::string& getDesc() const;
    const std::array<int, 4>& getAttrPoint() const { return m_attrPoint; }  // strength, intelligence, command, defence
    int getAttrPoint(int attrId) const;
    void setAttrPoint(const std::array<int, 4>& points) { m_attrPoint = points; }

    // What the hero who leads the troop has from it.
    AttributeMap getAttr() const;
    // Of one attribute, without the features: points and barracks.
    double getAttr(int attrId) const;
    const std::vector<int>& getAttrFeatures() const;  // StarUpConfig ids, 0 for a free place
    std::vector<int> getNextPhaseAttrFeatures() const;

    // --- the barracks of its type
    const TerrBuild* getAssociatedBuild() const;
    int getUnlockBarrackLevel() const;
    int getUpPhaseBarrackLevel() const;
    bool isUnlock() const;
    int getCouldUpgradeMaxPhase() const;  // with the barracks as they are

    // --- training
    RewardList getTrainCost() const;
    RewardList getUpPhaseCost() const;
    RewardList getNextPhaseCost() const;  // of all training that is missing to it, too
    bool isToMaxAttrPoint() const;        // only the next phase leads on
    bool isFull() const;
    int getMultiTrainTime() const;  // how often one tap trains, at least once
    // All that the troop has cost, by item id.
    std::map<int, int64_t> getTotalTrainCost() const;

private:
    const int m_id;
    int m_phase = 1;
    const ArmConfig* m_config;
    std::array<int, 4> m_attrPoint{};
};

// The awakening of a troop type: ten levels above its last phase, each with arms of which the hero leads one.
class AwakeSoilser {
public:
    AwakeSoilser(int type, int country);

    int getId() const { return m_id; }
    int getCountryId() const { return m_country; }  // 0: the city wall, whose troops never awaken
    int getPhase() const { return m_phase; }
    void setPhase(int level);
    bool hasAwake() const { return m_phase > 0; }
    const ArmAwakePromoteConfig& getConfig() const { return *m_config; }
    const ArmAwakePromoteConfig* getNextConfig() const;  // null at the last level
    const std::string& getName() const;

    int getSelectSkill() const { return m_selectSkill; }  // the chosen arm, from 1
    void setSelectSkill(int index) {
        if (index > 0) m_selectSkill = index;
    }
    const ArmDetailsConfig* getArm() const;  // the chosen one; null before the first awakening
    int getRecruitCost() const;

    // What the hero has from it while he leads the type.
    AttributeMap getAttr() const;

    // "武力  +10", a line for each attribute.
    static std::string getAttrName(const std::vector<std::pair<int, double>>& attrs, const std::string& space = "  ",
                                   const std::string& colour = {});
    // The skills of an arm from its first to its last level, and how many of them it has.
    struct SkillDesc {
        std::vector<std::string> lines;
        int active = 0;
    };
    static SkillDesc getAwakeSkillDesc(int armId);

private:
    const ArmAwakePromoteConfig* rowOf(int level) const;

    const int m_id, m_country;
    int m_phase = 0, m_selectSkill = 1;
    const ArmAwakePromoteConfig* m_config;
};
