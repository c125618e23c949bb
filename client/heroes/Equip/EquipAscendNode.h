#pragma once

#include <set>

#include "Bag/BagSlots.h"
#include "Equip/EquipTabNode.h"

// Turns a piece into the next of its line. That takes other pieces, which the player puts in, and items.
class EquipAscendNode : public EquipTabNode {
public:
    explicit EquipAscendNode(CultivatePanel& panel)
        : EquipTabNode(panel, "GameScene/NodeUI/EquipAscendItem", "equip_ascend_help_tips") {}
    void onEquipUpgradeQuality(int64_t uid) override;
    void onRemoveEquip(int64_t uid) override;
    void updateClearLevel(int64_t uid, const WashList& washed) override;

protected:
    void initNode() override;
    void show(const Equip& equip) override;

private:
    void takeNeeds(const Equip& equip);
    void showSlots();
    void choose(size_t slot);
    void autoFill();
    void ascend();
    void sendAttempt();

    RewardList m_needs;  // the pieces first, for which there are slots, then the items
    BagSlots m_slots;
    int64_t m_uid = 0;  // the slots are for this piece, while it is of this kind
    int m_equipId = 0;
    // An attempt: the materials are looked at first, since their washing would be lost.
    struct Attempt {
        int64_t uid = 0;  // 0: there is none
        std::vector<int64_t> materials;
        std::set<int64_t> unseen;
        bool losesWashing = false;
    };
    Attempt m_attempt;
};
