#pragma once

#include "Dialog.h"
#include "NodeView.h"
#include "World/WorldMapManager.h"

// The list of all lords on the world map (外交). In a match, the player can ask them to become his lord, his vassal or
// his ally.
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

// A row with one lord: his relations, and the buttons for requests and answers.
class ForeignView : public NodeView {
public:
    ForeignView() { fileName = "GameScene/NodeUI/DiplomaticItem"; }
    void setModel(const WorldRole& role);

protected:
    void initNode() override;

private:
    void refreshTies(const WorldRole& role);
    void showTies(const WorldRole& role);
    void apply(MatchRelationType tie);
    void answer();

    int64_t m_id = 0;
};
