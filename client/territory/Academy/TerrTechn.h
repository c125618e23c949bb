#pragma once

#include "Academy/TerrTechnConfig.h"
#include "Buildings/TerrUpgradeModel.h"
#include "Hero/AttributeMap.h"

// A technology of the academy. Level 0: nobody has looked into it yet.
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
    std::string getAttrDesc(int level) const;  // "弓兵物攻加成+8%"; "" beyond the last level
    // What it gives to a troop type now.
    AttributeMap getAttrList(int soilderType) const;

    // At level 0 first what makes it known, then what the first level takes.
    std::vector<TerrCondition> getConditions() const override;
    bool isNotLockedBy(const TerrCondition& condition) const override;
    // The first that isn't met; else what the next level takes.
    TerrCondition getMainCondition() const;
    std::string getConditionDesc() const;  // "第2层技能达30级", the number marked

    int64_t getAccerlateCost(int64_t seconds) const override { return TerrFormula::kTechnAccSkipCost(seconds); }
    // For the next level. False, after telling the player, while another research is under way.
    bool requestUpgrade(TerrUpType type) const;
    void requestAccerlate() const;  // finishes the research; if that can't be, the player hears why

protected:
    const TerrLevelRow* getRow(int level) const override;
    bool hasLevelZero() const override { return true; }
    bool isQueueModel() const override { return false; }

private:
    const TerrTechnsConfig& m_descConfig;
};
