#pragma once

#include "Legion/FamilyManager.h"
#include "NodeView.h"

// A row in the list of legions. It has a button that sends a request to join. If the player doesn't meet the conditions
// of the legion, the row shows them instead.
class FamilyInfoItemView : public NodeView {
public:
    FamilyInfoItemView() { fileName = "MenuScene/NodeUI/FamilyListItem"; }
    void setModel(const FamilySimpleModel& family, int index);

protected:
    void initNode() override;

private:
    int64_t m_id = 0;
};

// The list of all legions, for players without a legion. They can ask to join one, join any suitable legion at once, or
// found their own.
class FamilyListTabNode : public NodeView, public FamilyObserver {
public:
    FamilyListTabNode() { fileName = "MenuScene/NodeUI/FamilyList"; }
    void onExit() override;

protected:
    void initNode() override;
    void refreshNode() override;

private:
    void onGetAllFamilyInfo() override;
};
