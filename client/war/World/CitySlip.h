#pragma once

#include "NodeView.h"
#include "World/WorldMapManager.h"

// The information about the selected city on the world map: the troops in the player's own cities, and the owner of
// other cities.
class CitySlip : public NodeView {
public:
    CitySlip() { fileName = "GameScene/NodeUI/WorldSlip"; }
    void show(const WorldCity& city);

private:
    // Both functions return the new height of this view.
    float showTroops(const WorldCity& city);
    float showOwner(const WorldCity& city);
};
