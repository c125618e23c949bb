#pragma once

#include "Legion/FamilyDialog.h"
#include "NodeView.h"

// Somebody who asks to join.
class FamilyApplyItemView : public NodeView {
public:
    FamilyApplyItemView() { fileName = "MenuScene/NodeUI/FamiltApplyListItem"; }
    void setModel(const FamilyMemberModel& applicant);

protected:
    void initData() override;

private:
    int64_t m_id = 0;
};

// Running the legion: who asks to join, the call for members, succession, its end, and leaving it.
class FamilyAdminisPanel : public FamilyDialog {
public:
    FamilyAdminisPanel() { fileName = "MenuScene/NodeUI/FamilyAdminis"; }

protected:
    void initNode() override;
    void refresh(const FamilyModel& family) override;

private:
    void onGetSendInherit() override { FamilyManager::instance().onGetMyFamilyInfoRequest(); }
    bool choose(int tab);
    void refreshCall();
    void callForMembers();
    void askToLeave(bool dissolves);

    int m_tab = 1;
    bool m_hasAskedToSucceed = false;
};
