#pragma once

#include "Legion/FamilyDialog.h"
#include "LegionBuildings/FamilyBuildManager.h"
#include "NodeUI.h"

// The page of the legion's buildings (建筑): the effects of the selected building and the conditions for its next
// level. Members with the right post can build here, raise levels, and pay for a building whose upkeep is unpaid.
class FamilyBuildNode : public NodeUI, public FamilyBuildObserver, public FamilyObserver {
public:
    FamilyBuildNode() { fileName = "MenuScene/NodeUI/FamilyBuild"; }

protected:
    void initNode() override;
    void initListener() override;

private:
    void onGetFamilyBuildInfo() override { refresh(); }
    void onUpgradeFamilyBuild() override;
    void onMyFamilyChange() override { refresh(); }

    bool choose(FamilyBuildType type);
    void refresh();
    void refreshPlates();
    void refreshNextStep();
    void takeNextStep();
    const FamilyBuilding& getBuilding() const { return FamilyBuildManager::instance().getBuildByType(m_type); }

    FamilyBuildType m_type = FamilyBuildType::kYiShiTing;
};

// Shows the page FamilyBuildNode in its own dialog. No screen opens this dialog.
class FamilyBuildUpgradePanel : public FamilyDialog {
public:
    FamilyBuildUpgradePanel() { fileName = "MenuScene/NodeUI/FamilyBuildUpgrade"; }

protected:
    void initNode() override { need("page").add(create<FamilyBuildNode>()).setPlacement({}); }
    void refresh(const FamilyModel&) override {}  // the page updates itself
};
