#pragma once

#include "Chat/ChatManager.h"
#include "proto/Friend.names.h"

// Another lord whom the player knows: a friend, somebody who asks to be one, somebody blocked, or who has written to
// him. He can be a friend and blocked at once.
class Friend {
public:
    explicit Friend(ChatRole role) : m_role(std::move(role)) {}
    explicit Friend(const msg::msgfriend& info);

    int64_t getId() const { return m_role.id; }
    const std::string& getName() const { return m_role.name; }
    int getIcon() const { return m_role.icon; }
    int getRankLv() const { return m_role.rankLv; }
    int getLevel() const { return m_level; }  // 0: not known
    bool isOnline() const { return m_isOnline; }
    bool isFriend() const { return m_isFriend; }
    bool isBlackFriend() const { return m_isBlack; }
    bool isApplying() const { return m_isApplying; }

private:
    ChatRole m_role;
    int m_level = 0;
    bool m_isOnline = false, m_isFriend = false, m_isBlack = false, m_isApplying = false;
};
