#pragma once

#include <set>

#include "Bag/BagSlots.h"
#include "Equip/EquipTabNode.h"

// The tab for ascending (升阶), which turns a piece of equipment into the next one of its line. The price consists of
// other pieces, which the player puts into slots, and of items.
class EquipAscendNode : public EquipTabNode {
public:
    explicit EquipAscendNode(CultivatePanel& panel)
        : EquipTabNode(panel, "GameScene/NodeUI/EquipAscendItem", "equip_ascend_help_tips") {}
    void onEquipUpgradeQuality(int64_t uid) override;
    void onRemoveEquip(int64_t uid) override;
    void updateClearLevel(int64_t uid, const WashList& washed) override;

protected:
    void initNode() override;
    void initListener() override;
    void show(const Equip& equip) override;

private:
    void takeNeeds(const Equip& equip);
    void showSlots();
    bool hasMaterials() const;
    void choose(size_t slot);
    void autoFill();
    void ascend();
    void sendAttempt();

    RewardList m_needs;  // the required pieces, for which there are slots, then the required items
    BagSlots m_slots;
    // The piece for which the slots were prepared: its uid, and its item id at that time.
    int64_t m_uid = 0;
    int m_equipId = 0;
    // An attempt to ascend. The client first asks the server whether the materials have washed attributes, because
    // these would be lost.
    struct Attempt {
        int64_t uid = 0;  // 0: no attempt is in progress
        std::vector<int64_t> materials;
        std::set<int64_t> unseen;  // materials for which the reply is missing
        bool losesWashing = false;
    };
    Attempt m_attempt;
};
