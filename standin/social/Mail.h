#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "items/Items.h"

struct LegionMember;

// Puts a letter into a player's box, where he takes what it brings, also when he is away. Who isn't a player needs
// none.
//
//   sendMail(member.lord.id, "讨伐奖励", "军团击败了敌酋。", {{107, 5000}});
void sendMail(int64_t roleId, const std::string& title, const std::string& text, const ItemCounts& rewards = {});
// What an officer writes to somebody of his legion.
void sendMail(int64_t roleId, const std::string& title, const std::string& text, const LegionMember& officer);
std::vector<int64_t> lettersOf(Peer& peer);  // the oldest first
