#pragma once

#include "View.h"
#include "World/WorldMapManager.h"

class MarchDangerView;

// The warnings on an overlay of enemies who march to the player's cities, the newest first. It fills a group of the
// overlay's, and what gives way is hidden meanwhile.
class HomeDangerView : public View, public WorldMapObserver {
public:
    explicit HomeDangerView(Node& group, std::vector<Node*> giveWay = {})
        : m_group(group), m_giveWay(std::move(giveWay)) {}
    void onEnter() override;
    void onGetMapInfo() override;
    void onAddMarchArmy(const MarchArmy& march) override;
    void onUpdateMarchArmy(const MarchArmy& march) override { onAddMarchArmy(march); }
    void onRemoveMarchArmy(int64_t armyId) override;

private:
    void addDangerView(std::vector<MarchArmy> armyList);
    void remove(int cityId);

    void giveWay() {
        for (Node* node : m_giveWay) node->setVisible(m_views.empty());
    }

    Node& m_group;
    const std::vector<Node*> m_giveWay;     // what has their place while nobody comes
    std::vector<MarchDangerView*> m_views;  // oldest first
    int m_added = 0;
};
