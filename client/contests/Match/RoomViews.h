#pragma once

#include "Match/MatchManager.h"
#include "NodeView.h"

// Return the name and the number of seats of a team with this relation.
std::string matchTeamName(MatchRelationType relation);
int matchTeamSeats(MatchRelationType relation);

// A seat in BuildRoomPanel: a member of the player's team, or an empty place.
class RoomRoleView : public NodeView {
public:
    explicit RoomRoleView(int seat) : m_seat(seat) { fileName = "MenuScene/NodeUI/TeamMatchingItem"; }
    void refresh();

protected:
    void initNode() override { setName("seat" + std::to_string(m_seat)); }

private:
    const int m_seat;  // from 1
};

// A friend or legion member in the lists for invitations. After an invitation, the row shows the seconds until the
// player can invite him again.
class InviteView : public NodeView {
public:
    InviteView() { fileName = "MenuScene/NodeUI/TeamMatchingFriendList"; }
    void setModel(const MatchInvite& invite);

protected:
    void initNode() override;

private:
    void refresh();

    MatchInvite m_invite;
};
