#pragma once

#include "Legion/FamilyDialog.h"
#include "NodeView.h"

// A row with a lord who asks to join the legion, and buttons to accept or refuse him.
class FamilyApplyItemView : public NodeView {
public:
    FamilyApplyItemView() { fileName = "MenuScene/NodeUI/FamiltApplyListItem"; }
    void setModel(const FamilyMemberModel& applicant);

protected:
    void initNode() override;

private:
    int64_t m_id = 0;
};

// The dialog 军团管理 of the legion. Its tabs: requests to join, call for new members, taking over from an absent
// leader, dissolving the legion, and leaving it.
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
