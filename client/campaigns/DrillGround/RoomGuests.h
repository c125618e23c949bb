#pragma once

#include "DrillGround/WarfareTeam.h"
#include "Invite/InviteListNode.h"

// Returns the content for the list from which the player invites others into his room: whom he can invite, and why he
// can't invite the rest.
//
//   m_invites = &add(create<InviteListNode>(roomGuests(TeamType::kWarTeam)));
InviteListNode::Info roomGuests(TeamType type);
