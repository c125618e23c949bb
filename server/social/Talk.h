#pragma once

#include <string>

#include "People.h"
#include "proto/Chat.pb.h"
#include "shared/social/ChatTypes.h"

struct LegionState;

// A public chat line of a computer-controlled lord. It is published at `time`, because he needs a moment to type it.
struct Words {
    int64_t time = 0, legion = 0, speaker = 0;
    std::string text;
    ChatChannelType channel = ChatChannelType::kFamily;
    int serverId = 0;  // for ChatChannelType::kServer: the server whose players can read the line
    FIELDS(time, legion, speaker, text, channel, serverId);
};
void letSay(Words words);
// Returns a line for an occasion, from "comrades" in server/data/talk.json. The lines are used in turn. `name` and
// `town` replace {name} and {town}.
std::string wordsFor(const std::string& occasion, const std::string& name = {}, const std::string& town = {});
// Returns the answer of a computer-controlled lord to a chat line, or an empty text if he has none.
std::string answerTo(const std::string& question, const Lord& asked);
// Returns the computer-controlled lord who can answer the player's line in a public channel. Null if none is online.
const Lord* listenerOf(Peer& peer, ChatChannelType channel);
// Publishes a line in the legion's channel about something that happens at `time`. The speaker is a computer-controlled
// member who is online.
void postAsMember(const LegionState& legion, const std::string& occasion, const std::string& name = {},
                  int64_t time = now());
// Adds to a player's chat history: lines of computer-controlled lords from the last hours, a notice of the system, the
// invitations of the current hour and a shared fight report.
void addWorldTalk(Peer& peer, msg::msgs10801& history);
