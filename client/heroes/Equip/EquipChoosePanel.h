#pragma once

#include "Bag/PropChoosePanel.h"

// Picks a piece of equipment, or a magic treasure, that nobody wears. One of the strongest heroes may take better
// equipment from who doesn't fight beside him.
class EquipChoosePanel : public PropChoosePanel {
public:
    struct Args {
        int pos = 0;  // where it is worn, 0 for all places
        ItemCommonType type = ItemCommonType::kEquip;
        std::optional<std::vector<int64_t>> uids;  // only these
        std::string emptyHint;
        // Gets what was chosen. Without it the hero puts it on.
        std::function<void(int64_t uid)> selectHandler;
        int heroId = 0;  // for whom; 0: it isn't to be worn
        FIELDS(pos, type, emptyHint, heroId);
    };
    explicit EquipChoosePanel(Args args);

protected:
    void initNode() override;

private:
    std::string m_emptyHint;
    bool m_isTreasure;
};
