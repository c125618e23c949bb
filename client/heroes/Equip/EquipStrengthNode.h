#pragma once

#include "Equip/EquipTabNode.h"
#include "TabGroup.h"

// The tab for strengthening (强化). An attempt can fail. Each failure adds luck (幸运值), and when the luck is full,
// the next attempt succeeds.
class EquipStrengthNode : public EquipTabNode {
public:
    explicit EquipStrengthNode(CultivatePanel& panel)
        : EquipTabNode(panel, "GameScene/NodeUI/EquipStrengthenItem", "equip_strength_help_tips") {}
    void onStrengthLevel(int64_t uid, bool succeeded) override;

protected:
    void initNode() override;
    void show(const Equip& equip) override;

private:
    void strengthen();
    TabGroup<StrengthenType> m_types;
    int64_t m_shownUid = 0;
};
