#pragma once

#include <map>
#include <set>

#include "Friend/Friend.h"
#include "proto/Friend.names.h"

struct FriendObserver {
    virtual void onFriendListChange() {}  // anything about anybody
    virtual void onAddFriend(const Friend&) {}
    virtual void onRemoveFriend(const Friend&) {}
    virtual void onAddBlackFriend(const Friend&) {}
    virtual void onRemoveBlackFriend(const Friend&) {}
    virtual void onGetFriendDetail(const msg::msgs10907&) {}  // the card of a lord

protected:
    ~FriendObserver() = default;
};

// Somebody asks to be a friend, or has written; or the player has seen to it.
inline constexpr Event<> friend_waits_changed{"friend_waits_changed"};

// Whom the player knows.
class FriendManager : public BaseModel<FriendObserver>, public Singleton<FriendManager> {
public:
    FriendManager();

    const Friend* getFriend(int64_t id) const;  // null for a stranger
    enum class Kind {
        kFriend,  // those who are blocked are not among them
        kApplying,
        kBlack
    };
    // Who is there comes first, then by level.
    std::vector<Friend> getFriendList(Kind kind) const;

    // Friends who have written something that the player hasn't seen.
    bool hasUnread(int64_t id) const { return m_unread.contains(id); }
    void setRead(int64_t id);
    bool hasWaiting(Kind kind) const;

    void onInitFriendInfoRequest();
    void onGetFriendDetailRequest(int64_t id);
    // Asks for friendship, or accepts who asks.
    void onApplyAddFriendRequest(int64_t id);
    bool hasAsked(int64_t id) const { return m_asked.contains(id); }  // for friendship, since the login
    // Ends a friendship, or refuses who asks.
    void onRemoveFriendRequest(int64_t id);
    void onAddBlackFriendRequest(int64_t id);
    void onRemoveBlackFriendRequest(int64_t id);

private:
    void meet(const ChatLine& line);
    void findUnread();
    void onHistory(const msg::msgs10801& push);
    void onChat(const msg::msgs10800& push);
    void onFriendInfo(const msg::msgs10900& push);
    void onFriendChange(const msg::msgs10901& push);
    void onApplyAddFriendReply(const msg::msgs10902& reply);
    void onGetFriendDetailReply(const msg::msgs10907& reply);
    void onAddBlackFriendReply(const msg::msgs10910& reply);
    void notifyChange();

    std::map<int64_t, Friend> m_friends, m_partners;  // the latter are known from private lines alone
    std::set<int64_t> m_unread;
    std::set<int64_t> m_asked;
    int64_t m_asking = 0;        // whom the request under way asks
    bool m_isAccepting = false;  // it answers one of theirs
};
