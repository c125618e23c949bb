#pragma once

#include "Bag/PropChoosePanel.h"

// The dialog in which the player chooses a piece of equipment (装备) or a treasure (法宝) that no hero wears. For one
// of the strongest heroes it also offers better equipment that weaker heroes wear.
class EquipChoosePanel : public PropChoosePanel {
public:
    struct Args {
        int pos = 0;  // slot of the equipment, see EquipPos; 0: all slots
        ItemCommonType type = ItemCommonType::kEquip;
        std::optional<std::vector<int64_t>> uids;  // if set, only these items are offered
        std::string emptyHint;
        // Receives the chosen item. Without a handler, the hero wears the item.
        std::function<void(int64_t uid)> selectHandler;
        int heroId = 0;  // the hero who will wear the item, or 0
        FIELDS(pos, type, emptyHint, heroId);
    };
    explicit EquipChoosePanel(Args args);

protected:
    void initNode() override;

private:
    std::string m_emptyHint;
    bool m_isTreasure;
};
