#pragma once

#include "Equip/CultivatePanel.h"
#include "Equip/EquipManager.h"

// Equipment grows here in four tabs.
class EquipStrengthPanel : public CultivatePanel, public EquipObserver {
public:
    using EquipTabType = List;
    enum class EquipSubTabType {
        Strength = 1,
        Ascend = 2,
        Clear = 3,
        UpLevel = 4
    };
    struct Args {
        EquipTabType tab = EquipTabType::hero;
        EquipSubTabType subTab = EquipSubTabType::UpLevel;
        int64_t equipUid = 0;
        int equipType = 0;  // the place of the hero's slot
        int heroId = 0;
    };
    explicit EquipStrengthPanel(Args args);
    // Where a hero's least strengthened piece is strengthened; his own page, if he wears none.
    static void openFor(int heroId);
    static bool canStrengthen(const Hero& hero);  // that piece, and pay for it

    void onUpdateEquip(int64_t uid) override { onGrown(uid); }
    void onAddEquip(int64_t uid) override;
    void onRemoveEquip(int64_t uid) override;
    void onEquipChanged(int heroId) override { CultivatePanel::onEquipChanged(heroId); }  // both models tell it

protected:
    void initNode() override;
    void onOpen() override;
    std::vector<int> getHeroIds(bool wearersOnly) const override;
    std::vector<std::shared_ptr<BaseItemModel>> getBag() const override;
    int getSlotCount() const override { return EquipPos::kMax; }
    int64_t getWorn(const Hero& hero, int pos) const override { return hero.getEquipUid(pos); }
    std::shared_ptr<WearerView> createHeroRow(WearerView::Handlers handlers) const override;
    void openChooser(int heroId, int pos) override;
    void takeOff(int heroId, int pos) override;
    bool mayOpen(int page) override;
    bool canGrow(int64_t uid) const override;
    int getPageOfNewList() const override { return static_cast<int>(EquipSubTabType::Strength); }

private:
    Args m_args;
};
void from_json(const nlohmann::json& json, EquipStrengthPanel::Args& args);
