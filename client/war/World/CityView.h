#pragma once

#include "WarMap/MapCityView.h"
#include "World/WorldMapManager.h"

class RectOutline;

// A city on the world map. The view shows the owner, the defenders if the player knows them, fights, stratagems that
// protect or weaken the city, and a warning when enemies march to the player's city.
class CityView : public MapCityView {
public:
    using MapCityView::MapCityView;
    void init() override;
    void refresh() override;
    bool isOur() const override { return city() && city()->isOur(); }

protected:
    std::shared_ptr<Node> makeMenu() const override;

private:
    const WorldCity* city() const { return WorldMapManager::instance().getCity(getCityId()); }
    void showWarning(bool isThreatened);

    RectOutline* m_warning = nullptr;
};
