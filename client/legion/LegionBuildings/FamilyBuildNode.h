#pragma once

#include "Legion/FamilyDialog.h"
#include "LegionBuildings/FamilyBuildManager.h"
#include "NodeUI.h"

// The legion's buildings: what the chosen one grants, and what its next step takes. Whose post allows it takes that
// step here.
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

// The same page in a dialog of its own.
class FamilyBuildUpgradePanel : public FamilyDialog {
public:
    FamilyBuildUpgradePanel() { fileName = "MenuScene/NodeUI/FamilyBuildUpgrade"; }

protected:
    void initNode() override { need("page").add(create<FamilyBuildNode>()).setPlacement({}); }
    void refresh(const FamilyModel&) override {}  // the page follows it
};
