/*
 * Copies team messages from the server into plain structs and answers questions about the current
 * team. updateInfo takes over each new message as a whole but keeps the seating order. The getters
 * then search the current or the departed members by id.
 */
#include "Match/MatchRoom.h"

#include <algorithm>

#include "Player/GamePlayer.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "proto/Match.pb.h"

RoomRole::RoomRole(const msg::msgroomrole& record)
    : id(record.role_id()),
      name(record.role_name()),
      icon(record.role_icon()),
      level(Number::toCount(record.role_level())),
      rankLv(Number::toCount(record.rank_level())),
      isReady(record.is_ready()) {}

// in_map wins over online, so a friend in a match isn't shown as merely online.
MatchInvite::MatchInvite(const msg::msgrankinfo& record)
    : id(record.friend_id()),
      name(record.friend_name()),
      icon(record.friend_icon()),
      level(std::max(1, Number::toCount(record.friend_level()))),
      rankLv(Number::toCount(record.friend_rank_level())),
      matchType(record.match_type()),
      state(record.in_map()   ? InviteState::kInMap
            : record.online() ? InviteState::kOnline
                              : InviteState::kOffline) {}

MatchRoom::MatchRoom(const msg::msgroominfo& info) { updateInfo(info); }

void MatchRoom::updateInfo(const msg::msgroominfo& info) {
    m_id = info.room_id();
    m_matchType = info.match_type();
    m_relation = static_cast<MatchRelationType>(info.relation_type());
    m_ownerId = info.owner_id();
    // The field is a list in the message. An empty one gives 0.
    m_masterId = info.master().empty() ? 0 : info.master(0);

    std::vector<RoomRole> told;
    for (const msg::msgroomrole& record : info.role_list()) told.emplace_back(record);
    std::vector<RoomRole> roles;
    for (const RoomRole& seated : m_roles) {
        // If A, B, C are seated and the message lists C, D, A, the result is A, C, D, and B goes
        // to the front of m_removed. Members who stay take the new record, with its current level
        // and ready flag.
        if (const RoomRole* stays = findIn(told, seated.id, &RoomRole::id))
            roles.push_back(*stays);
        else
            m_removed.insert(m_removed.begin(), seated);
    }
    for (const RoomRole& role : told) {
        if (!findIn(roles, role.id, &RoomRole::id)) roles.push_back(role);
    }
    m_roles = std::move(roles);
}

const RoomRole* MatchRoom::getRole(int64_t id) const { return findIn(m_roles, id, &RoomRole::id); }
const RoomRole* MatchRoom::getRoleRemoved(int64_t id) const { return findIn(m_removed, id, &RoomRole::id); }
const RoomRole* MatchRoom::getMainRole() const { return getRole(GamePlayer::instance().getPlayerID()); }
// Also true for an empty list.
bool MatchRoom::isReady() const { return std::ranges::all_of(m_roles, &RoomRole::isReady); }
