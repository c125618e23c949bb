#pragma once

#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <string>

#include "Chat/ChatTypes.h"
#include "People.h"

struct LegionState;
struct Words;

// What everybody who plays reads at the top of his screen.
void broadcast(const std::string& text);
// What has happened in a legion, in its channel. Its members' clients ask anew how it stands.
void postLegionNews(const LegionState& legion, const std::string& text);
void say(const Words& words);  // of who has typed them by now
// An invitation that one player alone reads: in their talk if they are friends, else among the lines of his legion.
void whisper(Peer& peer, int64_t to, ChatType type, const nlohmann::json& record);
// Which of the computer's lords comes when one is called: of the legion or of all, somebody of about the caller's
// level.
const Lord* whoAnswers(Peer& peer, bool isLegion, const std::function<bool(const Lord&)>& canCome);
