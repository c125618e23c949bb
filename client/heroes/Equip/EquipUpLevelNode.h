#pragma once

#include "Equip/EquipTabNode.h"

// The tab that raises the level of a piece of equipment (升级), by one or by ten levels. The piece can't have a higher
// level than the lord.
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
