#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "proto/Match.names.h"
#include "shared/contests/MatchTables.h"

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

// A team before its match starts.
class MatchRoom {
public:
    explicit MatchRoom(const msg::msgroominfo& info);
    // The remaining members move up when a member leaves. New members are added at the end.
    void updateInfo(const msg::msgroominfo& info);

    int64_t getId() const { return m_id; }
    int getMatchType() const { return m_matchType; }
    MatchRelationType getRelationType() const { return m_relation; }
    int64_t getOwnerId() const { return m_ownerId; }    // the member who starts the match
    int64_t getMasterId() const { return m_masterId; }  // the lord of the vassals; 0 in a team of allies
    const std::vector<RoomRole>& getRoleList() const { return m_roles; }
    // Returns null if this lord isn't a member.
    const RoomRole* getRole(int64_t id) const;
    const RoomRole* getOwner() const { return getRole(m_ownerId); }
    const RoomRole* getMainRole() const;  // the player himself
    const RoomRole* getRoleRemoved(int64_t id) const;
    bool isReady() const;  // true if all members are ready

private:
    int64_t m_id = 0, m_ownerId = 0, m_masterId = 0;
    int m_matchType = 0;
    MatchRelationType m_relation = MatchRelationType::kSingle;
    std::vector<RoomRole> m_roles, m_removed;
};

// A friend or legion member in the lists from which the player invites others to his team.
struct MatchInvite {
    int64_t id = 0;
    std::string name;
    int icon = 0, level = 0, rankLv = 0, matchType = 0;
    InviteState state = InviteState::kOffline;

    MatchInvite() = default;
    explicit MatchInvite(const msg::msgrankinfo& record);
};
