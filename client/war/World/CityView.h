#pragma once

#include "WarMap/MapCityView.h"
#include "World/WorldMapManager.h"

class RectOutline;

// A town of the open world: whose it is, what guards it if the player knows, and who comes for it.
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
