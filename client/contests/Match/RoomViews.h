#pragma once

#include "Match/MatchManager.h"
#include "NodeView.h"

// Return the name and the number of members of a team with this relation.
std::string matchTeamName(MatchRelationType relation);
int matchTeamSeats(MatchRelationType relation);

// A seat in BuildRoomPanel, with a member of the player's team.
class RoomRoleView : public NodeView {
public:
    explicit RoomRoleView(int seat) : m_seat(seat) { fileName = "MenuScene/NodeUI/TeamMatchingItem"; }
    void refresh();

protected:
    void initData() override { setName("seat" + std::to_string(m_seat)); }

private:
    const int m_seat;  // from 1
};

// A player whom the team can invite. After an invitation, the row shows for some seconds how long he can still answer.
class InviteView : public NodeView {
public:
    InviteView() { fileName = "MenuScene/NodeUI/TeamMatchingFriendList"; }
    void setModel(const MatchInvite& invite);

protected:
    void initData() override;

private:
    void refresh();

    MatchInvite m_invite;
};
