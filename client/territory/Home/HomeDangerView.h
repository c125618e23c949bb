#pragma once

#include "View.h"
#include "World/WorldMapManager.h"

class MarchDangerView;

// The warnings on an overlay of enemies who march to the player's cities, the newest at the left. It fills a row of the
// overlay's.
class HomeDangerView : public View, public WorldMapObserver {
public:
    explicit HomeDangerView(Node& row) : m_row(row) {}
    void onEnter() override;
    void onAddMarchArmy(const MarchArmy& march) override;

private:
    void addDangerView(std::vector<MarchArmy> armyList);
    void remove(int cityId);

    Node& m_row;
    std::vector<MarchDangerView*> m_views;  // oldest first
    int m_added = 0;
};
