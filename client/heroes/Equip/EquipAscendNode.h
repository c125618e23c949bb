#pragma once

#include <set>

#include "Equip/EquipTabNode.h"

// Turns a piece into the next of its line. That takes other pieces, which the player puts in, and items.
class EquipAscendNode : public EquipTabNode {
public:
    explicit EquipAscendNode(EquipHost& host)
        : EquipTabNode(host, "GameScene/NodeUI/EquipAscendItem", "equip_ascend_help_tips") {}
    void onEquipUpgradeQuality(int64_t uid) override;
    void onRemoveEquip(int64_t uid) override;
    void updateClearLevel(int64_t uid, const WashList& washed) override;

protected:
    void initNode() override;
    void show(const Equip& equip) override;

private:
    // What an ascent takes: a piece, which has to be chosen, or an item.
    struct Slot {
        RewardItem need;
        bool isPiece = false;
        int64_t uid = 0;  // of the piece that lies in it
    };
    static std::vector<Slot> slotsOf(const Equip& equip);
    void showSlots();
    std::set<int64_t> getChosen() const;  // the piece itself included
    bool isFull() const;
    void choose(size_t slot);
    void putInQuickly();
    void ascend();
    void goOn();

    std::vector<Slot> m_slots;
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
