#pragma once

#include "WarMap/WarCityView.h"

// A city in the legion war, with its stratagems, its war box, its merchant and its tower.
class LegionCityView : public WarCityView {
public:
    using WarCityView::WarCityView;
    void init() override;
    void refresh() override;
    void update(float dt) override;  // while a tower has somebody to shoot at

protected:
    std::shared_ptr<Node> makeMenu() const override;

private:
    void refreshStrategies();
    void refreshBox();
    void refreshShop();
    void refreshTower();
    double getAttackInterval() const;  // seconds between two arrows, 0 for none
    void shoot(int64_t marchId);

    std::map<int64_t, double> m_marchs;  // in reach of the tower, with the seconds since its last arrow
};
