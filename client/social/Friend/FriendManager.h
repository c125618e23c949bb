#pragma once

#include <map>
#include <set>

#include "Friend/Friend.h"
#include "proto/Friend.names.h"

struct FriendObserver {
    virtual void onFriendListChange() {}  // a list has changed, or the player has requested a friendship
    virtual void onAddFriend(const Friend&) {}
    virtual void onRemoveFriend(const Friend&) {}
    virtual void onAddBlackFriend(const Friend&) {}
    virtual void onRemoveBlackFriend(const Friend&) {}
    virtual void onGetFriendDetail(const msg::msgs10907&) {}  // the reply with a lord's card

protected:
    ~FriendObserver() = default;
};

// Sent when the friends, friendship requests or blocked lords have changed, and when the player gets or reads private
// lines.
inline constexpr Event<> friend_waits_changed{"friend_waits_changed"};

// Stores the player's friends (好友), friendship requests and blocked lords, and whose private lines he hasn't read.
class FriendManager : public BaseModel<FriendObserver>, public Singleton<FriendManager> {
public:
    FriendManager();

    // Finds lords in the lists and lords who have written to the player. Can return null.
    const Friend* getFriend(int64_t id) const;
    enum class Kind {
        kFriend,  // without blocked friends
        kApplying,
        kBlack
    };
    // Online lords come first, then those with a higher level.
    std::vector<Friend> getFriendList(Kind kind) const;

    // True if a lord has written lines that the player hasn't read.
    bool hasUnread(int64_t id) const { return m_unread.contains(id); }
    void setRead(int64_t id);
    bool hasWaiting(Kind kind) const;

    void onInitFriendInfoRequest();
    void onGetFriendDetailRequest(int64_t id);
    // Requests a friendship, or accepts the lord's request.
    void onApplyAddFriendRequest(int64_t id);
    // For lords who aren't friends: true if the player has requested a friendship since the client was started. The end
    // of a friendship resets this.
    bool hasAsked(int64_t id) const { return m_asked.contains(id); }
    // Ends a friendship, or refuses the lord's request.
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

    std::map<int64_t, Friend> m_friends, m_partners;  // m_partners: lords who have written private lines
    std::set<int64_t> m_unread;
    std::set<int64_t> m_asked;
    int64_t m_asking = 0;        // the lord to whom the last friendship request was sent
    bool m_isAccepting = false;  // the last request accepted a request of the other lord
};
