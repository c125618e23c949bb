#pragma once

#include "Chat/ChatManager.h"
#include "proto/Friend.names.h"

// Another lord in the player's lists: a friend, a lord who requests friendship, a blocked lord, or a lord who has
// written to the player. A friend can be blocked, too.
class Friend {
public:
    explicit Friend(ChatRole role) : m_role(std::move(role)) {}
    explicit Friend(const msg::msgfriend& info);

    int64_t getId() const { return m_role.id; }
    const std::string& getName() const { return m_role.name; }
    int getIcon() const { return m_role.icon; }
    int getRankLv() const { return m_role.rankLv; }
    int getLevel() const { return m_level; }  // 0 if unknown
    bool isOnline() const { return m_isOnline; }
    bool isFriend() const { return m_isFriend; }
    bool isBlackFriend() const { return m_isBlack; }
    bool isApplying() const { return m_isApplying; }

private:
    ChatRole m_role;
    int m_level = 0;
    bool m_isOnline = false, m_isFriend = false, m_isBlack = false, m_isApplying = false;
};
