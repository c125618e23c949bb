#pragma once

#include "Match/MatchManager.h"
#include "NodeView.h"

// A team that is this to one another: what it is called, and how many it takes.
std::string matchTeamName(MatchRelationType relation);
int matchTeamSeats(MatchRelationType relation);

// A seat in the player's team, by its place.
class RoomRoleView : public NodeView {
public:
    explicit RoomRoleView(int seat) : m_seat(seat) { fileName = "MenuScene/NodeUI/TeamMatchingItem"; }
    void refresh();

protected:
    void initData() override { setName("seat" + std::to_string(m_seat)); }

private:
    const int m_seat;  // from 1
};

// Somebody who can be invited. For some seconds after an invitation he has time to come.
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
