#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "items/Items.h"

struct LegionMember;

// Sends a mail to a player, also if he is offline. He gets the items when he takes them out of the mail. Does nothing
// for computer-controlled lords.
//
//   sendMail(member.lord.id, "讨伐奖励", "军团击败了敌酋。", {{107, 5000}});
void sendMail(int64_t roleId, const std::string& title, const std::string& text, const ItemCounts& rewards = {});
// Sends a mail from an officer of the player's legion.
void sendMail(int64_t roleId, const std::string& title, const std::string& text, const LegionMember& officer);
std::vector<int64_t> lettersOf(Peer& peer);  // returns the ids of a player's mails, the oldest first
