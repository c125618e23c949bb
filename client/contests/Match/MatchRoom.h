#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "proto/Match.names.h"

// What lords are to one another, in a team and on the map.
enum class MatchRelationType {
    kSingle = 0,  // nothing
    kJun = 1,     // the lord of vassals
    kChen = 2,    // a vassal
    kAlly = 3,
    kTongPao = 4  // a vassal of the same lord
};

enum class InviteType {
    kFriend = 1,
    kGroup = 2  // members of the legion
};
enum class InviteState {
    kInMap = 1,
    kOnline = 2,
    kOffline = 3
};

struct RoomRole {
    int64_t id = 0;
    std::string name;
    int icon = 0, level = 0, rankLv = 0;
    bool isReady = false;

    RoomRole() = default;
    explicit RoomRole(const msg::msgroomrole& record);
};

// A team before its match.
class MatchRoom {
public:
    explicit MatchRoom(const msg::msgroominfo& info);
    // Members keep their seats: who stays moves up, who comes sits behind them.
    void updateInfo(const msg::msgroominfo& info);

    int64_t getId() const { return m_id; }
    int getMatchType() const { return m_matchType; }
    MatchRelationType getRelationType() const { return m_relation; }
    int64_t getOwnerId() const { return m_ownerId; }    // who starts the match
    int64_t getMasterId() const { return m_masterId; }  // the lord, 0 among allies
    const std::vector<RoomRole>& getRoleList() const { return m_roles; }
    // Null for who is no member.
    const RoomRole* getRole(int64_t id) const;
    const RoomRole* getOwner() const { return getRole(m_ownerId); }
    const RoomRole* getMainRole() const;  // the player
    const RoomRole* getRoleRemoved(int64_t id) const;
    bool isReady() const;  // everybody

private:
    int64_t m_id = 0, m_ownerId = 0, m_masterId = 0;
    int m_matchType = 0;
    MatchRelationType m_relation = MatchRelationType::kSingle;
    std::vector<RoomRole> m_roles, m_removed;
};

// Somebody who can be invited.
struct MatchInvite {
    int64_t id = 0;
    std::string name;
    int icon = 0, level = 0, rankLv = 0, matchType = 0;
    InviteState state = InviteState::kOffline;

    MatchInvite() = default;
    explicit MatchInvite(const msg::msgrankinfo& record);
};
