#pragma once

#include "Legion/FamilyManager.h"
#include "NodeView.h"

// A legion in the list of all. It says what is lacking, or lets the player apply.
class FamilyInfoItemView : public NodeView {
public:
    FamilyInfoItemView() { fileName = "MenuScene/NodeUI/FamilyListItem"; }
    void setModel(const FamilySimpleModel& family, int index);

protected:
    void initData() override;

private:
    int64_t m_id = 0;
};

// All legions, and the ways into one.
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
