#pragma once

#include "Equip/CultivatePanel.h"
#include "Equip/EquipManager.h"

// The dialog that improves equipment (装备). Its tabs are strengthening (强化), ascending (升阶), washing (洗炼) and
// level (升级).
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
        int equipType = 0;  // the hero's slot, see EquipPos
        int heroId = 0;
    };
    explicit EquipStrengthPanel(Args args);
    // Opens the tab for strengthening with the hero's least strengthened piece. If he wears no equipment, opens
    // HeroPanel.
    static void openFor(int heroId);
    // True if the player can strengthen the hero's least strengthened piece now, and has the items for it.
    static bool canStrengthen(const Hero& hero);

    void onUpdateEquip(int64_t uid) override { onGrown(uid); }
    void onAddEquip(int64_t uid) override;
    void onRemoveEquip(int64_t uid) override;
    // Called by EquipManager and by HeroManager.
    void onEquipChanged(int heroId) override { CultivatePanel::onEquipChanged(heroId); }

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
