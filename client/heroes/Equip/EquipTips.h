#pragma once

#include "Dialog.h"
#include "Equip/EquipManager.h"
#include "Hero/HeroManager.h"

// A piece that a hero wears, and what can be done with it. A tap beside it closes it.
class EquipTips : public Dialog, public EquipObserver, public HeroObserver {
public:
    struct Args {
        int heroId = 0;
        int pos = 0;
    };
    explicit EquipTips(Args args) : m_args(args) {
        fileName = "GameScene/NodeUI/EquipTips";
        isQuickExit = true;
    }
    void onUpdateEquip(int64_t uid) override;
    void onRemoveEquip(int64_t uid) override;
    void onEquipChanged(int heroId) override;

protected:
    void initNode() override;

private:
    void refresh();
    void showWashing(const Equip& equip);
    void grow(bool washes);
    Args m_args;
    int64_t m_equipUid = 0;
};
void from_json(const nlohmann::json& json, EquipTips::Args& args);
