#pragma once

#include "DrillGround/WarfareTeam.h"
#include "Invite/InviteListNode.h"

// For the drawer from which the player asks others along into his room: who can come, and why the others can't.
//
//   m_invites = &add(create<InviteListNode>(roomGuests(TeamType::kWarTeam)));
InviteListNode::Info roomGuests(TeamType type);
