#pragma once

#include "NodeView.h"
#include "World/WorldMapManager.h"

// What the player knows of the town that he has touched: of his own the troops, of others' whose it is and what guards
// it.
class CitySlip : public NodeView {
public:
    CitySlip() { fileName = "GameScene/NodeUI/WorldSlip"; }
    void show(const WorldCity& city);

private:
    // Both give the height that they take.
    float showTroops(const WorldCity& city);
    float showOwner(const WorldCity& city);
};
