#pragma once

#include "DrillGround/WarfareTeam.h"
#include "Invite/InviteListNode.h"

// Returns the settings for the list from which the player invites others into his room:
//
//   m_invites = &add(create<InviteListNode>(roomGuests(TeamType::kWarTeam)));
InviteListNode::Info roomGuests(TeamType type);
