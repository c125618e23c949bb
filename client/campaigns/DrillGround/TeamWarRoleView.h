#pragma once

#include <functional>
#include <utility>

#include "DrillGround/WarfareTeam.h"
#include "NodeView.h"

// A place in a room: it shows a member, or a button to invite somebody.
class TeamWarRoleView : public NodeView {
public:
    // If the layout has a node `portrait`, the view shows the member's portrait there instead of his whole figure.
    explicit TeamWarRoleView(std::function<void()> invite, const std::string& layout = "MenuScene/NodeUI/TeamWarRole")
        : m_invite(std::move(invite)) {
        fileName = layout;
    }
    void setModel(const WarfareTeam& team, const WarfareRole* role);  // null: the place is free

protected:
    void initNode() override;

private:
    const std::function<void()> m_invite;
    std::pair<int64_t, int> m_shown;  // id and portrait of the member
};
