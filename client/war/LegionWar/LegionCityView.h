#pragma once

#include "WarMap/WarCityView.h"

// A city on the map of the legion war. In addition to WarCityView, it shows legion strategies, the box, the merchant
// and the shots of its tower.
class LegionCityView : public WarCityView {
public:
    using WarCityView::WarCityView;
    void init() override;
    void refresh() override;
    void update(float dt) override;  // runs only while attackers march to the tower's city

protected:
    std::shared_ptr<Node> makeMenu() const override;

private:
    void refreshStrategies();
    void refreshBox();
    void refreshShop();
    void refreshTower();
    double getAttackInterval() const;  // seconds between two shots at the same march; 0 if the tower doesn't shoot
    void shoot(int64_t marchId);

    // The marches that the tower shoots at, with the seconds since the last shot. A new march begins with the whole
    // interval, so that the first shot follows at once.
    std::map<int64_t, double> m_marchs;
};
