#pragma once

#include "Bag/BagSlots.h"
#include "Treasures/FabaoTabNode.h"

// The tab that raises the stars of a treasure (升星). The price consists of other treasures of the same kind with the
// same number of stars.
class FabaoCultivateUpgradeStarView : public FabaoTabNode {
public:
    explicit FabaoCultivateUpgradeStarView(CultivatePanel& panel)
        : FabaoTabNode(panel, "GameScene/NodeUI/TreasureStarup", "fabao_star_help", 26) {}

protected:
    void initNode() override;
    Figure setFabao(const Fabao& fabao) override;

private:
    bool isMaterial(int64_t uid) const;
    void showGain(const Fabao& fabao);
    void showSlots(const Fabao& fabao);
    void onAddNeededItem(size_t slot);
    void upgrade();
    BagSlots m_slots;
    int64_t m_uid = 0;  // the treasure for which the slots are filled
    int m_star = 0;
};
