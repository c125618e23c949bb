#pragma once

#include "Dialog.h"
#include "NodeView.h"
#include "World/WorldMapManager.h"

// Everybody on the map of a ranked match: who is bound to whom, and who could be.
class ForeignRelationPanel : public Dialog, public WorldMapObserver {
public:
    ForeignRelationPanel() { fileName = "GameScene/NodeUI/Diplomatic"; }

    void onMapRoleChanged() override { refresh(); }
    void onFightTimeStart() override { refresh(); }
    void onExitWorldMap() override { close(); }

protected:
    void initNode() override;

private:
    void refresh();
};

// One lord. He has written, or been written to; he is bound, or free to be.
class ForeignView : public NodeView {
public:
    ForeignView() { fileName = "GameScene/NodeUI/DiplomaticItem"; }
    void setModel(const WorldRole& role);

protected:
    void initData() override;

private:
    void refreshTies(const WorldRole& role);
    void showTies(const WorldRole& role);
    void apply(MatchRelationType tie);
    void answer();

    int64_t m_id = 0;
};
