#include "social/Chat.h"

#include <algorithm>
#include <utility>

#include "Chat/ChatTypes.h"
#include "Commands.h"
#include "People.h"
#include "Tables.h"
#include "account/Login.h"
#include "activities/Missions.h"
#include "campaigns/Rooms.h"
#include "contests/MatchTeam.h"
#include "items/Items.h"
#include "legion/Legions.h"
#include "proto/Chat.pb.h"
#include "social/Talk.h"

namespace {

enum ErrorCode {
    kEmpty = 10802,
    kNobody = 10901
};

// As it comes to everybody who hears it.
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

// Who plays hears him too: everybody, those of his server, or his legion.
void tellOthers(Peer& peer, const msg::msgs10800& line) {
    const Role& own = peer.role();
    const auto channel = static_cast<ChatChannelType>(line.chat().channel());
    const LegionState* legion = legionOf(peer);
    for (const auto& [name, account] : World::instance().accounts) {
        for (const auto& role : account.roles) {
            const bool hears = channel == ChatChannelType::kFamily   ? legion && legionOf(role->id) == legion
                               : channel == ChatChannelType::kServer ? role->serverId == own.serverId
                                                                     : channel == ChatChannelType::kWorld;
            if (role->player && role->id != own.id && hears && !hasBlocked(role->id, own.id)) role->player->send(line);
        }
    }
}

// Private lines from players that came while he was away.
struct UnreadLines {
    std::vector<msg::msgchat> lines;
    KEPT("UnreadLines", lines);
};
void tellPlayer(int64_t id, const msg::msgs10800& line) {
    constexpr size_t kMost = 50;
    if (Peer* player = playerOf(id)) return player->send(line);
    asPlayer(id, [&](Peer& player) {
        auto& lines = player.role().state<UnreadLines>().lines;
        if (lines.size() < kMost) lines.push_back(line.chat());
    });
}
void tellUnread(Peer& peer) {
    for (const msg::msgchat& chat : std::exchange(peer.role().state<UnreadLines>().lines, {})) {
        msg::msgs10800 push;
        *push.mutable_chat() = chat;
        peer.send(push);
    }
}

// In each channel, and one of each kind. Who speaks is named by his id there.
const RoleRule history([](Peer& peer) {
    msg::msgs10801 all;
    addWorldTalk(all);
    for (const auto& message : readMessages("chat")) all.MergeFrom(*message);
    for (msg::msgchat& chat : *all.mutable_chat_list()) {
        if (const Lord* lord = findLord(chat.from_role().id())) describe(*lord, *chat.mutable_from_role());
        if (chat.channel() == static_cast<int>(ChatChannelType::kPrivate)) chat.set_role_id(peer.role().id);
    }
    peer.send(all);
    after(peer, 1, tellUnread);
});

struct WorldLines {
    int count = 0;
    KEPT("WorldLines", count);
};
// What a line to the world costs beyond the day's free ones.
void payForWorld(Peer& peer) {
    int& count = peer.role().today<WorldLines>().count;
    if (count >= argOf("cose_free_frequency")) refuseIf(spend(peer, {{Item::diamond, argOf("cose_price")}}));
    peer.role().info.set_world_chat_num(++count);
}

// Each player buys by a command; the others are for developers' lords, for who has no account at all, and in the world
// of a road for everybody.
bool mayCommand(Peer& peer, const std::string& line) {
    if (World::instance().luck) return true;
    const auto isHis = [&](const auto& entry) {
        return std::ranges::any_of(entry.second.roles, [&](const auto& role) { return role->id == peer.role().id; });
    };
    const auto& accounts = World::instance().accounts;
    const auto account = std::ranges::find_if(accounts, isHis);
    return account == accounts.end() || account->first == kDevelopers || line == "command_on" ||
           line.starts_with("recharge ");
}

const Rule saying([](Peer& peer, const msg::msgc10800& request) {
    constexpr double kThinking = 3;
    constexpr int64_t kTalker = 21;  // answers in public
    const int text = static_cast<int>(ChatType::kText);
    const bool isPrivate = request.channel() == static_cast<int>(ChatChannelType::kPrivate);
    if (isPrivate && request.role_id() == peer.role().id) {
        // What a command does reaches the client before its answer.
        if (!mayCommand(peer, request.content()) || !Command::run(peer, request.content())) refuse(kNoCommand);
        return peer.send(msg::msgs10800());
    }
    if (request.content().empty()) refuse(kEmpty);
    const int64_t listener = isPrivate ? request.role_id() : kTalker;
    if (!anyLord(listener)) refuse(kNobody);
    if (request.channel() == static_cast<int>(ChatChannelType::kWorld)) payForWorld(peer);
    const auto line = lineFrom(lordOf(peer), request.channel(), text, request.content(), request.role_id());
    peer.send(line);
    countMission(peer, Deed::kLineSaid);
    if (!isPrivate) tellOthers(peer, line);
    const Lord* other = findLord(listener);
    const std::string answer = other ? answerTo(request.content(), *other) : "";
    if (!other) {  // a player, who reads it when he is there
        if (!hasBlocked(listener, peer.role().id)) tellPlayer(listener, line);
        return;
    }
    if (answer.empty()) return;
    after(peer, kThinking, [=, channel = request.channel()](Peer& player) {
        player.send(lineFrom(*other, channel, text, answer, isPrivate ? player.role().id : 0));
    });
});

const Rule posting([](Peer& peer, const msg::msgc10803& request) {
    const auto type = static_cast<ChatType>(request.type());
    // Words are said by 10800, which costs, and the server alone speaks to all.
    if (type == ChatType::kText || type == ChatType::kBroadcast) refuse(kEmpty);
    msg::msgs10803 reply;
    reply.set_type(request.type());
    peer.send(reply);
    const auto line = lineFrom(lordOf(peer), request.channel(), request.type(), request.content(), request.role_id());
    peer.send(line);
    // Nobody but the computer's lords joins a player's room from afar.
    if (type == ChatType::kShareReport || type == ChatType::kApplyGroup) tellOthers(peer, line);
    if (type == ChatType::kApplyTeamWarfare || type == ChatType::kApplyTower)
        answerCall(peer, type == ChatType::kApplyTower);
    if (type == ChatType::kApplyMatch) answerMatchCall(peer);
});

}  // namespace

void tellLegion(const LegionState& legion, const std::string& text, const Lord& speaker) {
    const int channel = static_cast<int>(ChatChannelType::kFamily), type = static_cast<int>(ChatType::kText);
    tellMembers(legion, lineFrom(speaker, channel, type, text, 0));
}

void broadcast(const std::string& text) {
    const msg::msgs10800 line =
        lineFrom({}, static_cast<int>(ChatChannelType::kSystem), static_cast<int>(ChatType::kBroadcast), text, 0);
    asEachPlayer([&line](Peer& peer) { peer.send(line); });
}
