#pragma once

#include <functional>
#include <utility>

#include "DrillGround/WarfareTeam.h"
#include "NodeView.h"

// A member of a room, or a free place that invites somebody.
class TeamWarRoleView : public NodeView {
public:
    // In a layout with a `portrait`, that stands for his figure.
    explicit TeamWarRoleView(std::function<void()> invite, const std::string& layout = "MenuScene/NodeUI/TeamWarRole")
        : m_invite(std::move(invite)) {
        fileName = layout;
    }
    void setModel(const WarfareTeam& team, const WarfareRole* role);  // null: the place is free

protected:
    void initData() override;

private:
    const std::function<void()> m_invite;
    std::pair<int64_t, int> m_shown;  // the lord, and his portrait
};
