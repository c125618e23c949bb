#pragma once

#include <functional>

#include "Family/FamilyManager.h"
#include "NodeView.h"

class FamilyMemberItemView : public NodeView {
public:
    struct Info {
        FamilyMemberModel member;
        bool isChosen = false;
    };
    explicit FamilyMemberItemView(std::function<void(int64_t id, Vec place)> choose);
    void setModel(const Info& info);

protected:
    void initData() override;

private:
    std::function<void(int64_t, Vec)> m_choose;
    int64_t m_id = 0;
};

// The members of the player's legion. A tap on one opens what can be done about him.
class MemberListNode : public NodeView, public FamilyObserver {
public:
    MemberListNode() { fileName = "MenuScene/NodeUI/FamilyPeople"; }

protected:
    void refreshNode() override;

private:
    void onMyFamilyChange() override;
    void choose(int64_t id, Vec place);

    std::vector<FamilyMemberModel> m_members;
    int64_t m_chosen = 0;
};
