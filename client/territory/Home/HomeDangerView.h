#pragma once

#include "View.h"
#include "World/WorldMapManager.h"

class MarchDangerView;

// The warnings on an overlay of enemies who march to the player's cities, the newest first. It fills a group of the
// overlay's, and what gives way is hidden meanwhile.
class HomeDangerView : public View, public WorldMapObserver {
public:
    explicit HomeDangerView(Node& group, Node* givesWay = nullptr) : m_group(group), m_givesWay(givesWay) {}
    void onEnter() override;
    void onAddMarchArmy(const MarchArmy& march) override;
    void onUpdateMarchArmy(const MarchArmy& march) override { onAddMarchArmy(march); }
    void onRemoveMarchArmy(int64_t armyId) override;

private:
    void addDangerView(std::vector<MarchArmy> armyList);
    void remove(int cityId);

    void giveWay() {
        if (m_givesWay) m_givesWay->setVisible(m_views.empty());
    }

    Node& m_group;
    Node* m_givesWay;
    std::vector<MarchDangerView*> m_views;  // oldest first
    int m_added = 0;
};
