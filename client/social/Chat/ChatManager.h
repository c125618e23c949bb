#pragma once

#include <cstdint>
#include <map>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "proto/Chat.names.h"
#include "proto/type.names.h"
#include "shared/social/ChatTypes.h"

// A lord, as chat lines and the friends list show him. The sender of a line of the system has the id 0.
struct ChatRole {
    int64_t id = 0;
    std::string name;
    int icon = 0, rankLv = 0;

    ChatRole() = default;
    explicit ChatRole(const msg::msgrolebase& role);
};

struct ChatLine {
    ChatChannelType channel = ChatChannelType::kWorld;
    ChatType type = ChatType::kText;
    ChatRole sender;
    int64_t receiver = 0;  // id of the lord who gets a private line
    std::string content;   // the text as the sender wrote it, or a record
    int64_t day = 0;       // the day on which the line arrived, as serverDay() returns it

    static ChatLine of(const msg::msgchat& chat);
    bool isSystem() const { return channel == ChatChannelType::kSystem; }
    bool isOwn() const;
    int64_t getPartner() const;  // the other lord of a private conversation; 0 in public channels
    bool isRecord() const { return type != ChatType::kText && type != ChatType::kBroadcast; }
    std::string getRichText() const;  // the text for the screen
};

// Returns the name of a channel as the player sees it, for example "世界".
const std::string& getChatChannelName(ChatChannelType channel);

struct ChatObserver {
    // Called for each new line that is stored, except those of the rescue war.
    virtual void onAddChat(const ChatLine&) {}
    // Called when the server has accepted a fight report or an invitation that the player has sent to the chat.
    virtual void onShareBattle() {}

protected:
    ~ChatObserver() = default;
};

// Stores the lines of all chat channels (聊天), and sends the player's lines.
class ChatManager : public BaseModel<ChatObserver>, public Singleton<ChatManager> {
public:
    using Lines = std::vector<ChatLine>;
    // The match tier that a player needs to write in the world channel, and to invite everybody to his team for the
    // ranked match.
    static constexpr int kChatRankLimit = 4;
    static constexpr size_t kMaxLines = 30;  // lines stored per channel or private conversation

    ChatManager();

    // The oldest line comes first. Private conversations are stored separately for each partner.
    const Lines& getChatList(ChatChannelType channel, int64_t partner = 0) const;
    const Lines& geWorldAndServerChatList() const { return m_worldAndServer; }

    // Return a text if the player's level or match tier is too low for the channel, or if he has no legion for the
    // legion's channel. Otherwise return nullopt.
    std::optional<std::string> isCanChatInWorld() const;
    std::optional<std::string> isCanChat(ChatChannelType channel) const;
    // The number of free lines in the world channel that are left today, and the price in diamonds of each further
    // line.
    int getFreeWorldChatNum() const;
    int getWorldChatPrice() const;
    // Sends a line. If the player can't write in the channel, shows the reason instead. If the line costs diamonds,
    // asks for confirmation first.
    void onSendChatRequest(ChatChannelType channel, const std::string& content, int64_t roleId = 0);

    // These functions publish a record instead of text, see ChatKind.
    void onShareBattleReportRequest(int64_t reportId);
    void onApplyJoinGroupRequest(int64_t groupId, const std::string& groupName);
    // `invitation` describes the player and his team, see BuildRoomPanel::applyWorld().
    void onApplyJoinMatchRequest(const nlohmann::json& invitation);
    // `room` describes the team and the lord who invites, see WarfareManager::onApplyJoinkWarfareRequest(). Invitations
    // to the river tower go to the legion's channel.
    void onApplyJoinkWarfareRequest(ChatType type, const nlohmann::json& room);

    // Sends a developers' command to the game server. Desktop builds send the command "command_on" first.
    void onSendGmRequest(const std::string& text);

private:
    void post(ChatChannelType channel, ChatType type, const std::string& content);
    bool keep(const ChatLine& line);
    void monitor(const ChatLine& line) const;

    void onChatReply(const msg::msgs10800& reply);
    void onGetHistoryChatReply(const msg::msgs10801& push);
    void onPostReply(const msg::msgs10803& reply);

    std::map<std::pair<ChatChannelType, int64_t>, Lines> m_lines;  // by channel and partner
    Lines m_worldAndServer;
};
