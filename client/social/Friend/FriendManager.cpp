/*
 * Keeps the lords of the player's lists in m_friends and the senders of private lines in
 * m_partners, both filled from messages of the server. The requests don't touch these maps: a list
 * changes only when the server sends it whole or sends one changed lord. Unread conversations are
 * found by comparing a stored hash with the lines in ChatManager, so that manager must have stored
 * a line before its hash is taken here.
 */
#include "Friend/FriendManager.h"

#include <algorithm>
#include <tuple>

#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Player/PlayerFile.h"
#include "Scene.h"
#include "Serialize.h"
#include "proto/Chat.pb.h"
#include "proto/Friend.pb.h"

namespace {

template <class Request>
void askAbout(int64_t id) {
    Socket::instance().sendAndLock<Request>([&](auto& request) { request.set_role_id(id); });
}

// Stores on this device what the player has read: for each partner, a hash of the lines that the partner has written.
// Lines that are deleted at midnight don't count, so their removal doesn't look like a new line.
constexpr PlayerFile kReadTalks{"ReadTalks"};
// The line break after each text keeps the borders between lines in the hash: "ab", "c" and "a",
// "bc" give different strings. The player's own lines are left out, so an answer alone doesn't
// make a conversation look unread.
int64_t heardFrom(int64_t partner) {
    std::string all;
    for (const ChatLine& line : ChatManager::instance().getChatList(ChatChannelType::kPrivate, partner)) {
        if (!line.isOwn() && !endsWithItsDay(line.type, line.sender.id)) all += line.content + '\n';
    }
    return static_cast<int64_t>(std::hash<std::string>()(all));
}

bool isOfKind(const Friend& lord, FriendManager::Kind kind) {
    using Kind = FriendManager::Kind;
    // The order of the tests puts a lord into one kind at most. A blocked friend is only in
    // kBlack, and a friend whose request is still marked is only in kFriend.
    if (kind == Kind::kBlack) return lord.isBlackFriend();
    if (lord.isBlackFriend()) return false;
    return kind == Kind::kFriend ? lord.isFriend() : lord.isApplying() && !lord.isFriend();
}

}  // namespace

Friend::Friend(const msg::msgfriend& info)
    : m_role(info.role()),
      m_level(info.level()),
      m_isOnline(info.online()),
      m_isFriend(info.is_friend()),
      m_isBlack(info.is_black()),
      m_isApplying(info.is_apply()) {}

FriendManager::FriendManager() {
    listen(&FriendManager::onHistory);
    listen(&FriendManager::onChat);
    listen(&FriendManager::onFriendInfo);
    listen(&FriendManager::onFriendChange);
    listenReply(&FriendManager::onApplyAddFriendReply);
    listenReply(&FriendManager::onGetFriendDetailReply);
    listenReply(&FriendManager::onAddBlackFriendReply);
}

// ---------------------------------------------------------------- lists

const Friend* FriendManager::getFriend(int64_t id) const {
    // m_friends is searched first because its entries have the level and the flags, while those of
    // m_partners have just the role. The pointer leads into the map, so it must not be kept until
    // onFriendInfo() clears the list.
    for (const auto* known : {&m_friends, &m_partners}) {
        if (const auto found = known->find(id); found != known->end()) return &found->second;
    }
    return nullptr;
}

std::vector<Friend> FriendManager::getFriendList(Kind kind) const {
    std::vector<Friend> list;
    for (const auto& [id, lord] : m_friends) {
        if (isOfKind(lord, kind)) list.push_back(lord);
    }
    // With b on the left, the larger tuple comes first: an online lord of level 5 stands before an
    // offline one of level 40. Equal lords keep the order of their ids, which comes from the map.
    std::ranges::stable_sort(list, [](const Friend& a, const Friend& b) {
        return std::tuple(b.isOnline(), b.getLevel()) < std::tuple(a.isOnline(), a.getLevel());
    });
    return list;
}

bool FriendManager::hasWaiting(Kind kind) const {
    const auto waits = [&](const auto& entry) {
        // A request waits by merely being there, the other kinds need unread lines. Lords who are
        // only in m_partners don't count.
        return isOfKind(entry.second, kind) && (kind == Kind::kApplying || hasUnread(entry.first));
    };
    return std::ranges::any_of(m_friends, waits);
}

void FriendManager::setRead(int64_t id) {
    // If nothing was unread, neither the file is written nor the event sent.
    if (m_unread.erase(id) == 0) return;
    kReadTalks.setSeen(std::to_string(id), heardFrom(id));
    EventDispatcher::instance().dispatcher(friend_waits_changed);
}

// Finds the conversations with lines from before the login that the player hasn't read.
void FriendManager::findUnread() {
    m_unread.clear();
    for (const auto& [id, partner] : m_partners) {
        if (!kReadTalks.isSeen(std::to_string(id), heardFrom(id))) m_unread.insert(id);
    }
}

void FriendManager::notifyChange() {
    notifyObservers(&FriendObserver::onFriendListChange);
    EventDispatcher::instance().dispatcher(friend_waits_changed);
}

// Adds the sender of a private line to the known lords.
void FriendManager::meet(const ChatLine& line) {
    const int64_t id = line.getPartner();
    // A line carries the role of its sender only, so a lord to whom the player writes isn't added
    // until he writes himself. A later line replaces the entry and brings a new name or icon
    // along.
    if (id != 0 && id == line.sender.id) m_partners.insert_or_assign(id, Friend(line.sender));
}

void FriendManager::onHistory(const msg::msgs10801& push) {
    for (const msg::msgchat& chat : push.chat_list()) meet(ChatLine::of(chat));
    // Has to follow the loop, because findUnread() goes through m_partners.
    findUnread();
}

void FriendManager::onChat(const msg::msgs10800& push) {
    if (!push.has_chat()) return;
    const ChatLine line = ChatLine::of(push.chat());
    meet(line);
    const int64_t partner = line.getPartner();
    if (partner == 0) return;
    if (line.isOwn()) {
        // The player's line can push the partner's oldest line out of a long conversation. Without a new hash, the
        // conversation would then count as unread after the next login.
        if (!hasUnread(partner)) kReadTalks.setSeen(std::to_string(partner), heardFrom(partner));
        return;
    }
    // This also happens while the conversation is on the screen, so whoever shows it has to call
    // setRead() again.
    m_unread.insert(partner);
    EventDispatcher::instance().dispatcher(friend_waits_changed);
}

void FriendManager::onFriendInfo(const msg::msgs10900& push) {
    m_friends.clear();
    for (const msg::msgfriend& info : push.friend_list()) {
        // A conversation with oneself isn't possible, because the server runs such lines as commands.
        if (info.role().id() != GamePlayer::instance().getPlayerID()) m_friends.emplace(info.role().id(), info);
    }
    notifyChange();
}

void FriendManager::onFriendChange(const msg::msgs10901& push) {
    const Friend now(push.friend_info());
    if (now.getId() == GamePlayer::instance().getPlayerID()) return;
    const Friend* known = getFriend(now.getId());
    // Both flags are copied before the new entry is stored, since `known` can point to the very
    // entry that is overwritten. Read afterwards, they would equal the new flags and no observer
    // would hear of the change.
    const bool wasFriend = known && known->isFriend(), wasBlack = known && known->isBlackFriend();
    // Lords are not erased here: one whose flags are all false stays in the map but belongs to no
    // kind.
    m_friends.insert_or_assign(now.getId(), now);
    if (wasFriend) m_asked.erase(now.getId());  // after the end of a friendship, the player can send a new request
    if (now.isFriend() != wasFriend)
        notifyObservers(now.isFriend() ? &FriendObserver::onAddFriend : &FriendObserver::onRemoveFriend, now);
    if (now.isBlackFriend() != wasBlack)
        notifyObservers(now.isBlackFriend() ? &FriendObserver::onAddBlackFriend : &FriendObserver::onRemoveBlackFriend,
                        now);
    notifyChange();
}

// ---------------------------------------------------------------- requests

void FriendManager::onInitFriendInfoRequest() { Socket::instance().send(msg::msgc10900()); }
void FriendManager::onGetFriendDetailRequest(int64_t id) { askAbout<msg::msgc10907>(id); }
void FriendManager::onRemoveFriendRequest(int64_t id) { askAbout<msg::msgc10904>(id); }
void FriendManager::onAddBlackFriendRequest(int64_t id) { askAbout<msg::msgc10910>(id); }
void FriendManager::onRemoveBlackFriendRequest(int64_t id) { askAbout<msg::msgc10911>(id); }

void FriendManager::onApplyAddFriendRequest(int64_t id) {
    const Friend* known = getFriend(id);
    // The block is tested first in the choice of the text, too, so a blocked friend is reported as
    // blocked.
    if (known && (known->isBlackFriend() || known->isFriend())) {
        g_scene->showTips(Serialize::text(known->isBlackFriend() ? "friend_isBlack" : "friend_isFriend"));
        return;
    }
    // The handler of the reply takes nothing from the message, so these two fields tell it what
    // was asked. They hold the latest request only.
    m_isAccepting = known && known->isApplying();
    m_asking = id;
    askAbout<msg::msgc10902>(id);
}

void FriendManager::onApplyAddFriendReply(const msg::msgs10902&) {
    g_scene->showTipByKey(m_isAccepting ? "friend_accepted" : "friend_asked");
    // An accepted request isn't recorded, so hasAsked() covers only requests that the player has
    // made himself.
    if (!m_isAccepting) m_asked.insert(m_asking);
    notifyObservers(&FriendObserver::onFriendListChange);
}

void FriendManager::onGetFriendDetailReply(const msg::msgs10907& reply) {
    notifyObservers(&FriendObserver::onGetFriendDetail, reply);
}

void FriendManager::onAddBlackFriendReply(const msg::msgs10910&) { g_scene->showTipByKey("friend_wasBlocked"); }
