#pragma once

#include <string>

#include "items/Items.h"

// Puts a letter into the lord's box, where he takes what it brings.
//
//   sendMail(peer, "讨伐奖励", "军团击败了敌酋。", {{107, 5000}});
void sendMail(Peer& peer, const std::string& title, const std::string& text, const ItemCounts& rewards = {});
