#pragma once

#include "Buildings/TerrUpgradeModel.h"
#include "shared/heroes/AttributeMap.h"
#include "shared/territory/TerrTechnConfig.h"

// A technology (科技) of the academy. At level 0, it hasn't been researched yet.
class TerrTechn : public TerrUpgradeModel {
public:
    explicit TerrTechn(const TerrTechnsConfig& config) : m_descConfig(config) {}

    int getConfigId() const { return m_descConfig.id; }
    TerrTechnType getType() const { return m_descConfig.type; }
    int getLayerIndex() const { return m_descConfig.layer; }
    int getIndex() const { return m_descConfig.index; }
    int getMaxLevel() const override { return m_descConfig.max_level; }
    std::string getImage() const { return "Icons/Techn/" + m_descConfig.icon + ".png"; }
    std::string getDescription() const override { return m_descConfig.desp; }
    std::string getAttrDesc(int level) const;  // for example "弓兵物攻加成+8%"; "" beyond the last level
    // Returns the attributes that a troop type gets from the current level.
    AttributeMap getAttrList(int soilderType) const;

    // At level 0, the first condition unlocks the technology, and the second one is that of level 1.
    std::vector<TerrCondition> getConditions() const override;
    bool isNotLockedBy(const TerrCondition& condition) const override;
    // Returns the first condition that isn't met. If all are met, returns the one for the next level.
    TerrCondition getMainCondition() const;
    std::string getConditionDesc() const;  // for example "第2层技能达30级", with the number in another colour

    int64_t getAccerlateCost(int64_t seconds) const override { return TerrFormula::kTechnAccSkipCost(seconds); }
    // Requests the next level. If a technology is already being researched, shows a tip and returns false. With
    // TerrUpType::kNow, this isn't checked.
    bool requestUpgrade(TerrUpType type) const;
    void requestAccerlate() const;  // finishes the research immediately, or shows why this isn't possible

protected:
    Found<TerrLevelRow> getRow(int level) const override;
    bool hasLevelZero() const override { return true; }
    bool isQueueModel() const override { return false; }

private:
    const TerrTechnsConfig& m_descConfig;
};
