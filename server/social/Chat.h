#pragma once

#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <string>

#include "People.h"
#include "shared/social/ChatTypes.h"

struct LegionState;
struct Words;

// Shows a notice at the top of the screen of all players who are online, and writes it in the system channel.
void broadcast(const std::string& text);
// Posts news in the channel of a legion. The clients of its members then request the legion's data again.
void postLegionNews(const LegionState& legion, const std::string& text);
void say(const Words& words);  // publishes a line of a computer-controlled lord
// Sends an invitation to a single player. He gets it as a private line if the two are friends, otherwise in the channel
// of his legion.
void whisper(Peer& peer, int64_t to, ChatType type, const nlohmann::json& record);
// Returns the computer-controlled lord who answers an invitation, or null. Lords who are online come first, then those
// whose level is closest to the player's. With isLegion, only members of the player's legion can answer.
const Lord* whoAnswers(Peer& peer, bool isLegion, const std::function<bool(const Lord&)>& canCome);
