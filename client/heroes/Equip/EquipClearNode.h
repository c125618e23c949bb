#pragma once

#include <optional>

#include "Equip/EquipTabNode.h"

// The tab for washing (洗炼), which offers a random new attribute for a slot. The player keeps or rejects it.
class EquipClearNode : public EquipTabNode {
public:
    explicit EquipClearNode(CultivatePanel& panel)
        : EquipTabNode(panel, "GameScene/NodeUI/EquipClear", "clear_help_tips") {}

    void updateEquipClearMaster(int64_t uid, int level, int exp) override;
    void updateEquipClearAttribute(int64_t uid, const WashList& washed) override;
    void updateReplaceAttribute(int64_t uid, int slot, int washId) override;
    void updateCostState(int64_t uid, bool canWash) override;
    void clearEffect(int64_t uid, int slot, bool isKept) override;

protected:
    void initNode() override;
    void show(const Equip& equip) override;

private:
    enum class State {
        kUnknown,  // the server hasn't replied yet; an earlier offer may still be open
        kWash,
        kAnswer  // the player has to keep or reject an attribute
    };
    void select(int slot);
    void showSlots(const Equip& equip);
    void showState(State state);
    void wash();
    void answer(bool keeps);

    int64_t m_uid = 0;
    int m_masterLevel = 0;
    int m_selected = 1;
    State m_state = State::kUnknown;
    WashList m_washed;
    struct Candidate {
        int slot = 0, washId = 0;
    };
    std::optional<Candidate> m_candidate;
};
