#include "social/Chat.h"

#include <algorithm>
#include <utility>

#include "Commands.h"
#include "People.h"
#include "Storage.h"
#include "Tables.h"
#include "Util/Record.h"
#include "Util/TextCheck.h"
#include "activities/Missions.h"
#include "campaigns/Rooms.h"
#include "contests/MatchTeam.h"
#include "items/Items.h"
#include "legion/Legions.h"
#include "platform/Utf8.h"
#include "proto/Chat.pb.h"
#include "social/Talk.h"

namespace {

constexpr int kEmpty = 10802;

// Returns a chat line as the server sends it to its readers.
msg::msgs10800 lineFrom(const Lord& lord, int channel, int type, const std::string& content, int64_t to) {
    msg::msgs10800 push;
    msg::msgchat& chat = *push.mutable_chat();
    chat.set_channel(channel);
    chat.set_type(type);
    describe(lord, *chat.mutable_from_role());
    chat.set_content(content);
    chat.set_role_id(to);
    return push;
}

// The maximum number of stored lines: per private conversation, and in public channels per server and legion.
constexpr size_t kMaxLines = 30;

// A line of a public channel, stored for players who log in later.
struct PublicLine {
    msg::msgchat chat;
    int serverId = 0;
    int64_t legion = 0;  // in the legion's channel: the legion whose members can read the line
    int64_t day = serverDayNow();
    FIELDS(chat, serverId, legion, day);
};
struct PublicLines {
    std::vector<PublicLine> all;
    SAVED_AS("PublicLines", all);
};
const Migration linesStay("2026-12-27 lines stay", [](Migration::States& saved) {
    const auto day = saved.extract("Daily<PublicLines>");  // older versions stored public lines only until midnight
    if (!day.empty()) saved["PublicLines"] = day.mapped()["kept"];
});

// True for the public channels in which players can write.
bool isOpen(int channel) {
    const auto type = static_cast<ChatChannelType>(channel);
    return type == ChatChannelType::kWorld || type == ChatChannelType::kServer || type == ChatChannelType::kFamily;
}
// True if the client's chat input accepts this text.
bool canBeTyped(const std::string& text) {
    constexpr int kLongest = 60;
    return !text.empty() && Utf8::count(text) <= kLongest && text.find('\n') == std::string::npos &&
           !checkInvalidAscill(text, true);
}

// True if a player can read a public line. The line must be in a channel for everybody or in the channel of his server
// or legion, and he mustn't have blocked the speaker.
bool hears(const Role& role, const PublicLine& line) {
    const auto channel = static_cast<ChatChannelType>(line.chat.channel());
    const LegionState* legion = legionOf(role.id);
    return !hasBlocked(role.id, line.chat.from_role().id()) &&
           (channel == ChatChannelType::kFamily   ? legion && legion->id == line.legion
            : channel == ChatChannelType::kServer ? role.serverId == line.serverId
                                                  : true);
}

template <class Lines, class IsLike>
void keep(Lines& lines, const typename Lines::value_type& line, const IsLike& isLike) {
    lines.push_back(line);
    if (static_cast<size_t>(std::ranges::count_if(lines, isLike)) > kMaxLines)
        lines.erase(std::ranges::find_if(lines, isLike));
}

// Stores a public line, and sends it to the other players who are online and can read it. Returns false if there are
// none.
bool sayToAll(const PublicLine& line, int64_t speaker) {
    keep(World::instance().states.get<PublicLines>().all, line, [&](const PublicLine& one) {
        return one.chat.channel() == line.chat.channel() && one.serverId == line.serverId && one.legion == line.legion;
    });
    msg::msgs10800 push;
    *push.mutable_chat() = line.chat;
    bool wasHeard = false;
    for (const auto& [name, account] : World::instance().accounts) {
        for (const auto& role : account.roles) {
            if (!role->player || role->id == speaker || !hears(*role, line)) continue;
            role->player->send(push);
            wasHeard = true;
        }
    }
    return wasHeard;
}
bool sendToOthers(Peer& peer, const msg::msgs10800& line) {
    const LegionState* legion = legionOf(peer);
    return sayToAll({line.chat(), peer.role().serverId, legion ? legion->id : 0}, peer.role().id);
}

// A player's private conversations. Only the client stores which lines the player has read.
struct Talks {
    std::vector<msg::msgchat> lines;
    SAVED_AS("UnreadLines", lines);
};
void keepTalk(Peer& peer, const msg::msgchat& chat) {
    const auto partnerIn = [own = peer.role().id](const msg::msgchat& line) {
        return line.from_role().id() == own ? line.role_id() : line.from_role().id();
    };
    keep(peer.role().state<Talks>().lines, chat,
         [&](const msg::msgchat& line) { return partnerIn(line) == partnerIn(chat); });
}
// Stores a private line for sender and receiver, and sends it to those who are online. Computer-controlled lords are
// left out.
void talk(const msg::msgs10800& line) {
    for (const int64_t id : {line.chat().from_role().id(), line.chat().role_id()}) {
        asPlayer(id, [&](Peer& player) {
            keepTalk(player, line.chat());
            player.send(line);
        });
    }
}

bool isOfItsDay(const msg::msgchat& chat) {
    return endsWithItsDay(static_cast<ChatType>(chat.type()), chat.from_role().id());
}
const WorldRule midnight(newDay, [] {
    std::erase_if(World::instance().states.get<PublicLines>().all,
                  [](const PublicLine& line) { return line.day != serverDayNow() && isOfItsDay(line.chat); });
    asEachPlayer([](Peer& peer) { std::erase_if(peer.role().state<Talks>().lines, isOfItsDay); });
});

// Sends the chat history at login. The prepared lines in server/data/chat contain only the id of the speaker, so his
// name and portrait are added here.
const RoleRule history([](Peer& peer) {
    auto& publicLines = World::instance().states.get<PublicLines>().all;
    // In earlier versions, players could write in any channel, until the history was too large for the client.
    std::erase_if(publicLines, [](const PublicLine& line) {
        return line.chat.from_role().id() > 0 && !isOpen(line.chat.channel());
    });
    msg::msgs10801 first, all;
    addWorldTalk(peer, first);
    for (const auto& message : readMessages("chat")) first.MergeFrom(*message);
    auto& talks = peer.role().state<Talks>().lines;
    const bool isNew = talks.empty();
    const auto addHeard = [&](bool isOfToday) {
        for (const PublicLine& line : publicLines) {
            if ((line.day == serverDayNow()) == isOfToday && hears(peer.role(), line)) *all.add_chat_list() = line.chat;
        }
    };
    addHeard(false);
    for (msg::msgchat& chat : *first.mutable_chat_list()) {
        if (const auto lord = findComputerLord(chat.from_role().id())) describe(*lord, *chat.mutable_from_role());
        if (chat.channel() != static_cast<int>(ChatChannelType::kPrivate)) {
            *all.add_chat_list() = chat;
        } else if (isNew) {
            chat.set_role_id(peer.role().id);
            keepTalk(peer, chat);
        }
    }
    addHeard(true);
    for (const msg::msgchat& chat : talks) *all.add_chat_list() = chat;
    peer.send(all);
});

struct WorldLines {
    int count = 0;
    SAVED_AS("WorldLines", count);
};
// Takes the price of a line in the world channel if the free lines of this day are used up.
void payForWorld(Peer& peer) {
    int& count = peer.role().today<WorldLines>().count;
    if (count >= argOf("cose_free_frequency")) refuseIf(spend(peer, {{Item::diamond, argOf("cose_price")}}));
    peer.role().info.set_world_chat_num(++count);
}
// Sends at login how many lines the player has written in the world channel today. The number that is stored with the
// role can be from an earlier day.
const RoleRule worldLines([](Peer& peer) {
    setAttrs(peer, {{PlayerAttr::world_chat_num, peer.role().today<WorldLines>().count}});
});

// Roads and tests may use all commands. Players may use only the two that desktop clients send for a payment.
bool mayCommand(const std::string& line) {
    return World::instance().allowsCommands || line == "command_on" || line.starts_with("recharge ");
}

const Rule saying([](Peer& peer, const msg::msgc10800& request) {
    constexpr int kThinking = 3;
    const int text = static_cast<int>(ChatType::kText);
    const bool isPrivate = request.channel() == static_cast<int>(ChatChannelType::kPrivate);
    if (isPrivate && request.role_id() == peer.role().id) {
        // The messages that a command sends reach the client before the reply.
        if (!mayCommand(request.content()) || !Command::run(peer, request.content())) refuse(kNoCommand);
        return peer.send(msg::msgs10800());
    }
    if (!canBeTyped(request.content()) || !(isPrivate || isOpen(request.channel()))) refuse(kEmpty);
    const int64_t listener = request.role_id();
    if (isPrivate && !findLord(listener)) refuse(kNoSuchLord);
    if (request.channel() == static_cast<int>(ChatChannelType::kWorld)) payForWorld(peer);
    const auto line = lineFrom(lordOf(peer), request.channel(), text, request.content(), request.role_id());
    countMission(peer, ProgressType::kLineSaid);
    if (!isPrivate) {
        peer.send(line);
        sendToOthers(peer, line);
    } else if (hasBlocked(listener, peer.role().id)) {
        keepTalk(peer, line.chat());
        peer.send(line);
    } else {
        talk(line);
    }
    const auto channel = static_cast<ChatChannelType>(request.channel());
    const auto other = !isPrivate           ? Found(listenerOf(peer, channel))
                       : isOnline(listener) ? findComputerLord(listener)
                                            : nullptr;
    // Empty if the other lord is a player or offline, or has no answer.
    const std::string answer = other ? answerTo(request.content(), *other) : "";
    if (answer.empty()) return;
    if (isPrivate) {
        return after(peer, kThinking, [=](Peer& player) {
            talk(lineFrom(*other, static_cast<int>(channel), text, answer, player.role().id));
        });
    }
    // In the legion's channel, the answer goes to the same legion as the question.
    const LegionState* legion = legionOf(peer);
    letSay({now() + kThinking, legion ? legion->id : 0, other->id, answer, channel, peer.role().serverId});
});

const Rule posting([](Peer& peer, const msg::msgc10803& request) {
    const auto type = static_cast<ChatType>(request.type());
    // Text must be sent with 10800, which takes the price, and only the server may send notices to everybody.
    if (type == ChatType::kText || type == ChatType::kBroadcast || !isOpen(request.channel())) refuse(kEmpty);
    // Refuses if the lord has no legion.
    if (request.channel() == static_cast<int>(ChatChannelType::kFamily)) ownLegion(peer);
    msg::msgs10803 reply;
    reply.set_type(request.type());
    peer.send(reply);
    const auto line = lineFrom(lordOf(peer), request.channel(), request.type(), request.content(), request.role_id());
    peer.send(line);
    const bool wasHeard = sendToOthers(peer, line);
    if (type == ChatType::kApplyTeamWarfare || type == ChatType::kApplyTower)
        answerCall(peer, type == ChatType::kApplyTower, wasHeard);
    if (type == ChatType::kApplyMatch) answerMatchCall(peer, wasHeard);
    if (type == ChatType::kApplyGroup) answerLegionCall(peer);
});

}  // namespace

void postLegionNews(const LegionState& legion, const std::string& text) {
    const msg::msgs10800 line =
        lineFrom({}, static_cast<int>(ChatChannelType::kFamily), static_cast<int>(ChatType::kText), text, 0);
    sayToAll({.chat = line.chat(), .legion = legion.id}, 0);
}

void say(const Words& words) {
    const msg::msgs10800 line = lineFrom(*findComputerLord(words.speaker), static_cast<int>(words.channel),
                                         static_cast<int>(ChatType::kText), words.text, 0);
    sayToAll({line.chat(), words.serverId, words.legion}, 0);
}

void broadcast(const std::string& text) {
    const msg::msgs10800 line =
        lineFrom({}, static_cast<int>(ChatChannelType::kSystem), static_cast<int>(ChatType::kBroadcast), text, 0);
    sayToAll({.chat = line.chat()}, 0);
}

void whisper(Peer& peer, int64_t to, ChatType type, const nlohmann::json& record) {
    const int64_t own = peer.role().id;
    bool isFriend = false;
    asPlayer(to, [&](Peer& other) { isFriend = std::ranges::count(friendsOf(other), own, &Lord::id) > 0; });
    const ChatChannelType channel = isFriend ? ChatChannelType::kPrivate : ChatChannelType::kFamily;
    const msg::msgs10800 line = lineFrom(lordOf(peer), static_cast<int>(channel), static_cast<int>(type),
                                         Record::tostring(record), isFriend ? to : 0);
    if (isFriend) return talk(line);
    if (Peer* player = playerOf(to)) player->send(line);
}

const Lord* whoAnswers(Peer& peer, bool isLegion, const std::function<bool(const Lord&)>& canCome) {
    const int own = lordOf(peer).level;
    const Lord* best = nullptr;
    const auto consider = [&](const Lord& lord) {
        const auto distance = [own](const Lord& one) {
            return std::pair(!isOnline(one.id), std::abs(one.level - own));
        };
        if (canCome(lord) && (!best || distance(lord) < distance(*best))) best = &lord;
    };
    if (!isLegion) {
        std::ranges::for_each(lords(), consider);
    } else if (const LegionState* legion = legionOf(peer)) {
        for (const auto& [id, member] : legion->members) {
            if (const auto lord = findComputerLord(id)) consider(*lord);
        }
    }
    return best;
}
