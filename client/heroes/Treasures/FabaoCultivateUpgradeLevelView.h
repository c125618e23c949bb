#pragma once

#include "Treasures/FabaoTabNode.h"

// The tab that raises the level of a treasure (升级), by one level or by up to ten.
class FabaoCultivateUpgradeLevelView : public FabaoTabNode {
public:
    explicit FabaoCultivateUpgradeLevelView(CultivatePanel& panel)
        : FabaoTabNode(panel, "GameScene/NodeUI/TreasureUpgrade", "fabao_level_help", 46) {}

protected:
    void initNode() override;
    Figure setFabao(const Fabao& fabao) override;

private:
    int getStep() const;
    int getTarget(const Fabao& fabao) const;
    RewardList getCostItems(const Fabao& fabao) const;
    void upgrade();
};
