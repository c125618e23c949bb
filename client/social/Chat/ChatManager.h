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
#include "Chat/ChatTypes.h"
#include "proto/Chat.names.h"
#include "proto/type.names.h"

// Somebody whom the player meets in chat; id 0 is the system.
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
    int64_t receiver = 0;  // of a private line
    std::string content;   // as it was written; only the system's may hold colour tags
    int64_t day = 0;       // the server's, on which it came

    static ChatLine of(const msg::msgchat& chat);
    bool isSystem() const { return channel == ChatChannelType::kSystem; }
    bool isOwn() const;
    int64_t getPartner() const;  // the other one of a private line, 0 for what everybody hears
    bool isRecord() const { return type != ChatType::kText && type != ChatType::kBroadcast; }
    std::string getRichText() const;  // what it says
};

// "世界"
const std::string& getChatChannelName(ChatChannelType channel);

struct ChatObserver {
    // A new line, of any channel but that of the rescue war.
    virtual void onAddChat(const ChatLine&) {}
    // The player's report or invitation is out.
    virtual void onShareBattle() {}

protected:
    ~ChatObserver() = default;
};

// What is said, and by whom it may be said.
class ChatManager : public BaseModel<ChatObserver>, public Singleton<ChatManager> {
public:
    using Lines = std::vector<ChatLine>;
    static constexpr int kChatRankLimit = 4;  // the ranked tier for world chat and for open invitations
    static constexpr size_t kMaxLines = 30;   // that are kept of a channel

    ChatManager();

    // Oldest first. Private lines are kept by partner.
    const Lines& getChatList(ChatChannelType channel, int64_t partner = 0) const;
    const Lines& geWorldAndServerChatList() const { return m_worldAndServer; }

    // Nothing, or the text that refuses.
    std::optional<std::string> isCanChatInWorld() const;
    std::optional<std::string> isCanChat(ChatChannelType channel) const;
    // How many lines to the world are still free today, and what each costs after them.
    int getFreeWorldChatNum() const;
    int getWorldChatPrice() const;
    // Shows why not, or asks for the price, or sends.
    void onSendChatRequest(ChatChannelType channel, const std::string& content, int64_t roleId = 0);

    // Posts for everybody. Records are read by the feature that writes them, see ChatKind.
    void onShareBattleReportRequest(int64_t reportId);
    void onApplyJoinGroupRequest(int64_t groupId, const std::string& groupName);
    // {"role": {"role_id": "22", "role_name": ..., "role_icon": ..., "role_level": ..., "rank_level": ...},
    //  "relation": ..., "matchType": ...}
    void onApplyJoinMatchRequest(const nlohmann::json& invitation);
    // {"war_full_name": ..., "team_type": ...}; those for the tower go to the legion.
    void onApplyJoinkWarfareRequest(ChatType type, const nlohmann::json& room);

    // A command for the game server; desktop builds switch commands on first.
    void onSendGmRequest(const std::string& text);

private:
    void post(ChatChannelType channel, ChatType type, const std::string& content);
    bool keep(const ChatLine& line);
    void monitor(const ChatLine& line) const;

    void onChatReply(const msg::msgs10800& reply);
    void onGetHistoryChatReply(const msg::msgs10801& push);
    void onPostReply(const msg::msgs10803& reply);

    std::map<std::pair<ChatChannelType, int64_t>, Lines> m_lines;  // by partner
    Lines m_worldAndServer;
};
