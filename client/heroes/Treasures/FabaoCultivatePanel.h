/*
 * Declares the overrides through which the shared cultivation dialog reads treasures and changes
 * who wears them. As an observer of FabaoManager, the dialog passes growth of a single treasure to
 * onGrown and answers a change of the list by drawing everything again.
 */
#pragma once

#include "Equip/CultivatePanel.h"
#include "Treasures/FabaoManager.h"

// The dialog that improves treasures (法宝). It has tabs for level, refinement and stars.
class FabaoCultivatePanel : public CultivatePanel, public FabaoObserver {
public:
    using SourceType = List;
    struct Args {
        // If FabaoManager has no treasure with this uid, the dialog starts with an empty choice.
        int64_t fabaoUid = 0;
        SourceType sourceType = SourceType::hero;
        FIELDS(fabaoUid, sourceType);
    };
    explicit FabaoCultivatePanel(Args args);

    void onUnequippedFabaosChanged() override;
    void onFabaoDataChanged(int64_t uid) override { onGrown(uid); }
    void onEquipChanged(int heroId) override;

protected:
    void initNode() override;
    std::vector<int> getHeroIds(bool wearersOnly) const override;
    std::vector<std::shared_ptr<BaseItemModel>> getBag() const override;
    int getSlotCount() const override { return FabaoPos::kMax; }
    int64_t getWorn(const Hero& hero, int pos) const override { return hero.getFabaoUid(pos); }
    std::shared_ptr<WearerView> createHeroRow(WearerView::Handlers handlers) const override;
    void openChooser(int heroId, int pos) override;
    void takeOff(int heroId, int pos) override;
    Choice followed(Choice slot) const override;
};
