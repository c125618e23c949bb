#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"
#include "RewardItem.h"
#include "shared/heroes/AttributeMap.h"

class TerrBuild;
struct ArmAwakePromoteConfig;
struct ArmConfig;
struct ArmDetailsConfig;

// One of the four troop types (兵种) of a hero, with its training and its phase (阶).
class Soilder {
public:
    explicit Soilder(int type);

    int getId() const { return m_id; }
    int getPhase() const { return m_phase; }
    void setPhase(int phase);
    const ArmConfig& getConfig() const { return *m_config; }
    Found<ArmConfig> getNextConfig() const;  // null at the last phase
    const std::string& getName() const;
    const std::string& getDesc() const;
    // Training points: strength, intelligence, command, defence.
    const std::array<int, 4>& getAttrPoint() const { return m_attrPoint; }
    int getAttrPoint(int attrId) const;
    void setAttrPoint(const std::array<int, 4>& points) { m_attrPoint = points; }

    // Returns the attributes that the hero who leads the troop gets from its training, its phase and the barracks.
    AttributeMap getAttr() const;
    // Returns the training points and the bonus of the barracks for one attribute, without the features of the phase.
    double getAttr(int attrId) const;
    const std::vector<int>& getAttrFeatures() const;  // ids in StarUpConfig; 0: no feature
    std::vector<int> getNextPhaseAttrFeatures() const;

    // --- barracks of this troop type
    const TerrBuild* getAssociatedBuild() const;
    int getUnlockBarrackLevel() const;
    int getUpPhaseBarrackLevel() const;
    bool isUnlock() const;
    int getCouldUpgradeMaxPhase() const;  // highest phase that the barracks allow now; at least the current one

    // --- training
    RewardList getTrainCost() const;
    RewardList getUpPhaseCost() const;
    RewardList getNextPhaseCost() const;  // price of the next phase and of the training that is still missing for it
    bool isToMaxAttrPoint() const;        // true if the troop has all points of its phase
    bool isFull() const;
    int getMultiTrainTime() const;  // number of trainings for one tap on "一键培养", at least 1
    // Returns what the training and the phases have cost, by item id.
    std::map<int, int64_t> getTotalTrainCost() const;

private:
    const int m_id;
    int m_phase = 1;
    const ArmConfig* m_config;
    std::array<int, 4> m_attrPoint{};
};

// The awakening of a hero's troop type (兵种觉醒). It begins after the last phase and has ten levels. Each level has
// two awakened troops, of which the hero can lead one.
class AwakeSoilser {
public:
    AwakeSoilser(int type, int country);

    int getId() const { return m_id; }
    int getCountryId() const { return m_country; }  // 0: the city wall, whose troops can't awaken
    int getPhase() const { return m_phase; }
    void setPhase(int level);
    bool hasAwake() const { return m_phase > 0; }
    const ArmAwakePromoteConfig& getConfig() const { return *m_config; }
    Found<ArmAwakePromoteConfig> getNextConfig() const;  // null at the last level and for country 0
    const std::string& getName() const;

    int getSelectSkill() const { return m_selectSkill; }  // number of the chosen troop, from 1
    void setSelectSkill(int index) {
        if (index > 0) m_selectSkill = index;
    }
    Found<ArmDetailsConfig> getArm() const;  // the chosen troop; null before the first awakening
    int getRecruitCost() const;

    // Returns the attributes that the hero gets while he leads this troop type.
    AttributeMap getAttr() const;

    // Returns a line for each attribute, for example "武力  +10".
    static std::string getAttrName(const std::vector<std::pair<int, double>>& attrs, const std::string& space = "  ",
                                   const std::string& colour = {});
    // The descriptions of a troop's skill at all levels, and the number of levels that it has reached.
    struct SkillDesc {
        std::vector<std::string> lines;
        int active = 0;
    };
    static SkillDesc getAwakeSkillDesc(int armId);

private:
    Found<ArmAwakePromoteConfig> rowOf(int level) const;

    const int m_id, m_country;
    int m_phase = 0, m_selectSkill = 1;
    const ArmAwakePromoteConfig* m_config;
};
