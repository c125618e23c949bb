#pragma once

#include "View.h"
#include "World/WorldMapManager.h"

class MarchDangerView;

// Warnings about enemies who march to the player's cities, the newest first. They are added to `group`, a node of the
// home screen or the world map.
class HomeDangerView : public View, public WorldMapObserver {
public:
    explicit HomeDangerView(Node& group) : m_group(group) {}
    void onEnter() override;
    void onGetMapInfo() override;
    void onAddMarchArmy(const MarchArmy& march) override;
    void onUpdateMarchArmy(const MarchArmy& march) override { onAddMarchArmy(march); }
    void onRemoveMarchArmy(int64_t armyId) override;

private:
    void addDangerView(std::vector<MarchArmy> armyList);
    void remove(int cityId);

    Node& m_group;
    std::vector<MarchDangerView*> m_views;  // the oldest first
    int m_added = 0;
};
