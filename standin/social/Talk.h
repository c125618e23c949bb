#pragma once

#include <string>

#include "Chat/ChatTypes.h"
#include "People.h"
#include "proto/Chat.pb.h"

struct LegionState;

// What somebody says in public whom nobody plays. He takes a moment to type it.
struct Words {
    int64_t time = 0, legion = 0, speaker = 0;
    std::string text;
    ChatChannelType channel = ChatChannelType::kFamily;
    int serverId = 0;  // whose players hear it, in that server's channel
    FIELDS(time, legion, speaker, text, channel, serverId);
};
void letSay(Words words);
// What the lords say whom nobody plays: rows of data/talk.json by their occasion, one after the other, with places for
// {name} and {town}.
std::string wordsFor(const std::string& occasion, const std::string& name = {}, const std::string& town = {});
// What somebody says who is asked this; nothing when he has no answer.
std::string answerTo(const std::string& question, const Lord& asked);
// Who hears a player in public and may answer: one of his comrades, or anybody in the world. Null when nobody is there.
const Lord* listenerOf(Peer& peer, bool isInLegion);
// A comrade who is there speaks about what has happened by then, in the legion's channel.
void postAsMember(const LegionState& legion, const std::string& occasion, const std::string& name = {},
                  int64_t time = now());
// What the world has talked about in the last hours, and who looks for whom in this one.
void addWorldTalk(Peer& peer, msg::msgs10801& history);
