#pragma once

#include <nlohmann/json.hpp>

#include "LineUp/FormationPanel.h"
#include "WarMap/WarMap.h"

// The last dialog before a march on the map of a war. It shows the heroes with their soldiers or load, the target and
// the duration.
class WarEmbattlePanel : public FormationPanel, public WarMapObserver {
public:
    WarEmbattlePanel(GameMapType map, const MarchOrder& order)
        : FormationPanel(Setup{.isFixed = true}), m_order(order), m_map(map) {}
    void initListener() override;
    void onCreateMarch(int64_t marchId) override;
    void onCityInfoChanged(const CityChange& change) override {
        if (change.hasOwnerChanged) followRoute();
    }
    void onLegionMapStartJueZhan() override { followRoute(); }

protected:
    LineUp getHeroSource() const override;
    void initBaseInfo() override;
    int64_t getTotalHp() const override;
    std::shared_ptr<StageHeroItemView> getHeroView(int heroId) const override;
    void onConfirm() override;

    // --- functions that differ between the wars
    virtual int64_t getMaxLoad(const LegionCard& card) const { return card.getMaxHp(); }
    virtual void showCost(const MapPath* path);  // null if there is no way to the target

    const MarchOrder m_order;

private:
    void followRoute();
    bool refreshRoute();

    const GameMapType m_map;
};
