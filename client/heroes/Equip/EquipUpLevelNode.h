#pragma once

#include "Equip/EquipTabNode.h"

// Raises a piece's level, by one or by ten at once; never beyond that of the lord.
class EquipUpLevelNode : public EquipTabNode {
public:
    explicit EquipUpLevelNode(CultivatePanel& panel)
        : EquipTabNode(panel, "GameScene/NodeUI/EquipUpgrade", "equip_level_help_tips") {}
    void onEquipUpLevel(int64_t uid) override;

protected:
    void initNode() override;
    void show(const Equip& equip) override;

private:
    int getTarget(const Equip& equip) const;
    void upgrade();
};
