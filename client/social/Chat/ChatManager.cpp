/*
 * Receives, stores and sends the lines of the chat. Incoming lines become ChatLine objects, pass
 * through keep, which sorts them by channel and private partner, and then reach the observers.
 * Lines from the history take the same way into the lists, but without counting, reporting or
 * notices. Typed text is checked and, if necessary, paid for before it is sent, while records made
 * by other features go out through post. The player's own text appears in the lists when the
 * server sends it back, not at the moment of sending.
 */
#include "Chat/ChatManager.h"

#include <nlohmann/json.hpp>

#include "Chat/ChatKind.h"
#include "Legion/FamilyManager.h"
#include "Match/MatchManager.h"
#include "Match/MatchTier.h"
#include "Metadatas/ArgConfig.h"
#include "Net/Socket.h"
#include "Player/DayEvents.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Sdk/SdkManager.h"
#include "Serialize.h"
#include "Setting.h"
#include "Util/Record.h"
#include "Util/ServerDate.h"
#include "Util/TextCheck.h"
#include "platform/Label.h"
#include "proto/Chat.pb.h"

using Channel = ChatChannelType;

namespace {

// Drops the oldest line when the list grows beyond kMaxLines, so the newest is at the end.
void push(ChatManager::Lines& lines, const ChatLine& line) {
    lines.push_back(line);
    if (lines.size() > ChatManager::kMaxLines) lines.erase(lines.begin());
}

// Returns the channel for posts to everybody: the world channel, or the server's channel while the date of a server
// merger is still to come.
Channel openChannel() { return GamePlayer::instance().isMergeServerStart() ? Channel::kWorld : Channel::kServer; }

}  // namespace

ChatRole::ChatRole(const msg::msgrolebase& role)
    : id(role.id()),
      name(role.name()),
      icon(static_cast<int>(role.icon())),
      rankLv(static_cast<int>(role.cur_rank_level())) {}

// The server's clock can be a moment ahead of the client's. So a line that arrives in the last second of a day belongs
// to the next day.
ChatLine ChatLine::of(const msg::msgchat& chat) {
    constexpr int kAhead = 1;
    return {.channel = static_cast<Channel>(chat.channel()),
            .type = static_cast<ChatType>(chat.type()),
            .sender = ChatRole(chat.from_role()),
            .receiver = chat.role_id(),
            .content = chat.content(),
            .day = serverDay(serverTime() + kAhead)};
}

// Lines without a sender have id 0 and must not count as own, even while the player's id is still
// 0.
bool ChatLine::isOwn() const { return sender.id != 0 && sender.id == GamePlayer::instance().getPlayerID(); }

// Gives both directions of a private talk the same key. If player 5 writes to 9, the partner is 9,
// and if 9 answers, it is 9 again. Other channels use 0.
int64_t ChatLine::getPartner() const {
    if (channel != Channel::kPrivate) return 0;
    return isOwn() ? receiver : sender.id;
}

// Colour tags in plain text work only in the system channel. In the other channels, the tags are shown as text. The
// line breaks of other players are removed, because hundreds of them would fill the channel.
std::string ChatLine::getRichText() const {
    if (isSystem() && !isRecord()) return content;
    const ChatKind::Info* kind = ChatKind::find(type);
    // Plain text is escaped here, but the text from a kind is not, because it may contain tags. So
    // each kind has to escape the fields that it shows.
    std::string text = !isRecord() ? Label::escape(content)
                       : kind      ? "<B1>" + kind->text(ChatKind::read(content))
                                   : "<B1>" + Serialize::text("chat_ChatView_unknown");
    std::erase(text, '\n');
    return text;
}

const std::string& getChatChannelName(Channel channel) {
    return Serialize::text("chat_channel" + std::to_string(static_cast<int>(channel)));
}

ChatManager::ChatManager() {
    listenReply(&ChatManager::onChatReply);
    listen(&ChatManager::onGetHistoryChatReply);
    listenReply(&ChatManager::onPostReply);
    listen(day_passed, [this] {
        // Gives the player the full number of free world lines again.
        GamePlayer::instance().setWorldChatNum(0);
        const auto isOver = [today = serverDay(serverTime())](const ChatLine& line) {
            // Only lines stamped with an earlier day can go, so a line already assigned to the new
            // day survives even if it arrived before this event.
            return line.day < today && endsWithItsDay(line.type, line.sender.id);
        };
        for (auto& [where, lines] : m_lines) std::erase_if(lines, isOver);
        // The combined list holds its own copies, so it needs the same cleaning as the separate
        // lists.
        std::erase_if(m_worldAndServer, isOver);
    });
    listen(family_change, [this] {
        // Deletes the lines of a legion that the player has left, so that they don't appear in his next legion.
        if (!FamilyManager::instance().hasFamily()) m_lines.erase({Channel::kFamily, 0});
    });
}

// ---------------------------------------------------------------- stored lines

const ChatManager::Lines& ChatManager::getChatList(Channel channel, int64_t partner) const {
    // The function returns a reference, so the empty result must outlive the call. Looking up with
    // find also avoids creating a list for each partner that is asked for.
    static const Lines none;
    const auto found = m_lines.find({channel, partner});
    return found == m_lines.end() ? none : found->second;
}

// Stores a line. Returns false without storing it if it is a developers' command or an empty line in the legion's
// channel.
bool ChatManager::keep(const ChatLine& line) {
    const bool isHidden = line.channel == Channel::kFamily && line.content.empty();
    // True only for a private line from the player to himself. In other channels the partner is 0,
    // which an own line never has as its sender.
    const bool isCommand = line.isOwn() && line.getPartner() == line.sender.id;
    if (isHidden || isCommand) return false;
    push(m_lines[{line.channel, line.getPartner()}], line);
    // The combined list has its own limit, so a line can drop out of it while its channel's list
    // still holds it.
    if (line.channel == Channel::kWorld || line.channel == Channel::kServer) push(m_worldAndServer, line);
    return true;
}

void ChatManager::onGetHistoryChatReply(const msg::msgs10801& push) {
    // The history replaces everything stored so far. Without clearing both stores, a repeated
    // history would add its lines twice.
    m_lines.clear();
    m_worldAndServer.clear();
    for (const msg::msgchat& chat : push.chat_list()) keep(ChatLine::of(chat));
}

void ChatManager::onChatReply(const msg::msgs10800& reply) {
    if (!reply.has_chat()) return;  // the reply to a developers' command
    const ChatLine line = ChatLine::of(reply.chat());
    // A line that isn't stored isn't counted, reported or announced either.
    if (!keep(line)) return;
    if (line.isOwn()) {
        GamePlayer& player = GamePlayer::instance();
        // The count rises when the line comes back from the server, so text that was refused costs
        // no free line. Records in the world channel aren't counted.
        if (line.channel == Channel::kWorld && line.type == ChatType::kText)
            player.setWorldChatNum(player.getWorldChatNum() + 1);
        monitor(line);
    }
    // Text without a sender keeps its colour tags. Text from a player is escaped, so that his tags
    // appear as plain characters.
    if (line.type == ChatType::kBroadcast)
        g_scene->addNoticeBoard(line.sender.id == 0 ? line.content : Label::escape(line.content));
    // Rescue lines are stored like the others, but observers don't hear of them.
    if (line.channel != Channel::kRescue) notifyObservers(&ChatObserver::onAddChat, line);
}

// Reports a line of the player to the publisher, who monitors the chat.
void ChatManager::monitor(const ChatLine& line) const {
    const GamePlayer& player = GamePlayer::instance();
    // Null for a player without a legion; the report then contains group id 0 and an empty name.
    const FamilyModel* family = FamilyManager::instance().getMyFamily();
    SdkManager::instance().chatMonitor({{"chatType", static_cast<int>(line.channel)},
                                        {"clientIP", SdkManager::instance().getLocalIp()},
                                        {"chatRoleID", player.getPlayerID()},
                                        {"chatRoleName", player.getRoleName()},
                                        {"mapID", player.getMapId()},
                                        {"mapName", ""},
                                        {"chatContent", line.content},
                                        {"teamID", 0},
                                        {"teamName", ""},
                                        {"groupID", family ? family->getId() : 0},
                                        {"groupName", family ? family->getName() : ""}});
}

// ---------------------------------------------------------------- sending text

std::optional<std::string> ChatManager::isCanChatInWorld() const {
    // An empty result means that the player may write, otherwise it is the tip to show. Level and
    // tier are both required, and the level is tested first: at level 29 the player reads about
    // the level, whatever his tier is.
    constexpr int kLevel = 30;
    if (GamePlayer::instance().getLevel() < kLevel) return Serialize::format("chat_ChatManager_6", kLevel);
    if (MatchManager::instance().getRankLv() >= kChatRankLimit) return std::nullopt;
    return Serialize::format("chat_ChatManager_7", MatchTier::nameOf(kChatRankLimit));
}

std::optional<std::string> ChatManager::isCanChat(Channel channel) const {
    // The world channel has its own rules, so talk_level doesn't apply to it.
    if (channel == Channel::kWorld) return isCanChatInWorld();
    // Comes before the level, so a player without a legion learns the real obstacle first. Members
    // still need talk_level.
    if (channel == Channel::kFamily && !FamilyManager::instance().hasFamily()) return Serialize::text("12201");
    const int level = static_cast<int>(ArgConfig::getNumber("talk_level"));
    if (GamePlayer::instance().getLevel() >= level) return std::nullopt;
    return Serialize::format("chat_ChatManager_6", level);
}

int ChatManager::getFreeWorldChatNum() const {
    const int free = static_cast<int>(ArgConfig::getNumber("cose_free_frequency"));
    // Can't fall below 0. With 10 free lines and 12 sent, the result is 0, not -2.
    return std::max(0, free - GamePlayer::instance().getWorldChatNum());
}
int ChatManager::getWorldChatPrice() const { return static_cast<int>(ArgConfig::getNumber("cose_price")); }

// Sends typed text to a channel; roleId matters for private lines. All checks come before the
// payment, so a refused text never leads to the question about diamonds.
void ChatManager::onSendChatRequest(Channel channel, const std::string& content, int64_t roleId) {
    if (const auto refusal = isCanChat(channel)) {
        g_scene->showTips(*refusal);
        return;
    }
    if (findDescriptionFault(content) == TextFault::kEmpty) return g_scene->handleErrorCode("nullChatContent");
    if (checkInvalidAscill(content, true)) return g_scene->handleErrorCode("invalidChatContent");
    // The server would run a private line to the player himself as a developers' command.
    if (channel == Channel::kPrivate && roleId == GamePlayer::instance().getPlayerID()) return;
    // Captures copies, because the payment can call this after the function has returned, when the
    // reference to content may no longer be valid.
    const auto send = [=] {
        Socket::instance().sendAndLock<msg::msgc10800>([&](auto& request) {
            request.set_channel(static_cast<int>(channel));
            request.set_content(content);
            request.set_role_id(roleId);
        });
    };
    // Other channels are free. In the world channel, payment starts when no free line is left, and
    // the text is then sent by okHandler.
    if (channel != Channel::kWorld || getFreeWorldChatNum() > 0) return send();
    GamePlayer::instance().costDiamond({.cost = getWorldChatPrice(),
                                        .okHandler = send,
                                        .title = Serialize::text("chat_ChatPanel_title"),
                                        .desc = Serialize::text("chat_ChatPanel_price")});
}

// ---------------------------------------------------------------- sending records

void ChatManager::post(Channel channel, ChatType type, const std::string& content) {
    // Records use their own message, not the one for typed text, and don't pass through isCanChat
    // or the payment. The role id is 0 because a record has no single receiver.
    Socket::instance().sendAndLock<msg::msgc10803>([&](auto& request) {
        request.set_channel(static_cast<int>(channel));
        request.set_type(static_cast<int>(type));
        request.set_content(content);
        request.set_role_id(0);
    });
}

void ChatManager::onPostReply(const msg::msgs10803& reply) {
    const ChatKind::Info* kind = ChatKind::find(static_cast<ChatType>(reply.type()));
    // The tip is optional, but observers are told about each reply, also for types that aren't
    // battle reports.
    if (kind && !kind->posted.empty()) g_scene->showTipByKey(kind->posted);
    notifyObservers(&ChatObserver::onShareBattle);
}

void ChatManager::onShareBattleReportRequest(int64_t reportId) {
    // The content is only the report's id in decimal digits, without field names.
    post(openChannel(), ChatType::kShareReport, std::to_string(reportId));
}

void ChatManager::onApplyJoinGroupRequest(int64_t groupId, const std::string& groupName) {
    const GamePlayer& player = GamePlayer::instance();
    // The two ids are written as texts, while level, icon and rank are numbers. Whoever reads the
    // record has to expect these types.
    post(openChannel(), ChatType::kApplyGroup,
         Record::tostring({{"roleId", std::to_string(player.getPlayerID())},
                           {"roleName", player.getRoleName()},
                           {"level", player.getLevel()},
                           {"icon", player.getIcon()},
                           {"rank", MatchManager::instance().getRankLv()},
                           {"groupId", std::to_string(groupId)},
                           {"groupName", groupName}}));
}

void ChatManager::onApplyJoinMatchRequest(const nlohmann::json& invitation) {
    // The caller chooses the fields. They must match what the kind registered for kApplyMatch
    // reads.
    post(openChannel(), ChatType::kApplyMatch, Record::tostring(invitation));
}

void ChatManager::onApplyJoinkWarfareRequest(ChatType type, const nlohmann::json& room) {
    // Tower invitations go to the legion alone; the other types go to everybody.
    post(type == ChatType::kApplyTower ? Channel::kFamily : openChannel(), type, Record::tostring(room));
}

// ---------------------------------------------------------------- commands

void ChatManager::onSendGmRequest(const std::string& text) {
    // The server recognises a command by its form, a private line from the player to himself.
    // onSendChatRequest drops such lines, so commands are sent directly from here.
    const auto send = [](const std::string& content) {
        Socket::instance().send<msg::msgc10800>([&](auto& request) {
            request.set_channel(static_cast<int>(Channel::kPrivate));
            request.set_content(content);
            request.set_role_id(GamePlayer::instance().getPlayerID());
        });
    };
    // On the desktop, each command is preceded by this one, and the order of the two must stay.
    if (g_setting.platform == Platform::Desktop) send("command_on");
    send(text);
}
