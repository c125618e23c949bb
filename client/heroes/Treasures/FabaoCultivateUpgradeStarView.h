#pragma once

#include "Bag/BagSlots.h"
#include "Treasures/FabaoTabNode.h"

// The next star, for other treasures of the kind with as many stars.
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
    int64_t m_uid = 0;  // for which they are filled
    int m_star = 0;
};
