#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "People.h"
#include "proto/legiontype.pb.h"
#include "shared/war/LegionMapUtil.h"
#include "war/WarPlayer.h"

// A legion and its members, as they are when they join a war.
struct WarMember {
    Lord lord;
    int post = 5;  // a LegionPost; 1 is the leader
};
struct WarLegion {
    int64_t id = 0;
    std::string name;
    std::vector<WarMember> members;
};

// A player in a legion war or rescue war. The record can exist before he has entered the war, but messages to all
// players or to a legion reach only those who have entered.
struct WarFighter : WarPlayer {
    bool hasEntered = false;
    int64_t lastSeen = 0;  // server time of his last request in this war; not saved
    msg::legiongeren own;  // his formations, and what he owns in this war
    int64_t legion() const { return own.group_id(); }
    MORE_FIELDS(WarPlayer, hasEntered, own);
};

// The legions that fight in a war, their members, and the messages to the players among them. WarMap adds the map.
class WarSides {
public:
    virtual ~WarSides() = default;

    // --- legions
    bool isOver() const { return m_legions.empty(); }
    const std::map<int64_t, msg::legiongroup>& legions() const { return m_legions; }  // without those that are out
    const std::vector<msg::legionquitgroup>& legionsOut() const { return m_quit; }    // the best legion comes last
    bool hasLegion(int64_t id) const { return !legionName(id).empty(); }
    std::string legionName(int64_t id) const;  // also if the legion is out; empty for an unknown id
    std::string armyName(int64_t legion) const;
    int64_t legionsPoints(int64_t legionId) const;  // also if the legion is out
    bool isMainCity(int64_t cityId) const;          // of a legion that isn't out
    // The state of the war for this legion, and the number of legions that are out.
    WarResultFlag resultFor(int64_t legionId) const;
    int exits() const { return static_cast<int>(m_quit.size()); }
    // Returns a legion for a change. There is no common message for legions: each value has its own, such as msgs13030
    // for the points.
    msg::legiongroup& legion(int64_t id) { return m_legions.at(id); }

    // --- members
    const msg::legionrole* roleOf(int64_t id) const;  // null if he isn't a member, or if his legion is out
    std::vector<msg::legionrole> allRoles() const;    // also of legions that are out
    std::vector<int64_t> computerMembersOf(int64_t legionId) const;
    int64_t legionOf(const msg::legiontroop& troop) const;  // 0 for the guards of neutral cities

    // --- players
    std::map<int64_t, WarFighter>& players() { return m_players; }
    bool has(int64_t role) const { return m_players.contains(role); }
    bool hasEntered(int64_t role) const { return has(role) && m_players.at(role).hasEntered; }
    WarFighter& player(int64_t role) { return m_players.at(role); }
    const WarFighter& player(int64_t role) const { return m_players.at(role); }
    // True if his legion is out or the war is over.
    bool isOut(const WarFighter& self) const { return !m_legions.contains(self.legion()); }
    // True if m_players contains a player of this legion, even one who hasn't entered the war.
    bool hasPlayer(int64_t legionId) const;
    std::vector<WarFighter*> playersOf(int64_t legionId);     // players who have entered the war
    std::vector<WarFighter*> allPlayersOf(int64_t legionId);  // also players who haven't entered the war
    WarFighter* playerOf(const msg::legiontroop& troop);      // null for a computer-controlled troop

    // --- messages to players
    // Sends a message to all players who have entered the war. Players whose legion is out get it only with
    // `alsoWhoIsOut`.
    void sendToAll(const google::protobuf::Message& message, bool alsoWhoIsOut = false) const;
    void tell(int64_t legionId, const google::protobuf::Message& message) const;
    void announce(int64_t legionId, const std::string& news) const;
    virtual void sendRole(const msg::legionrole& role) = 0;  // a member who is new or has changed

protected:
    void renameMember(const Lord& lord);  // does nothing if his name is still the same
    // Tells the player of this troop in the chat what has happened to it.
    void announceTeam(const msg::legiontroop& troop, const std::string& action, ChatType type = ChatType::kText);
    template <class Reply>
    void addLegions(Reply& out, int64_t legionId) const;  // the standings, and the state of this legion
    // Decides the order of the legions in the standings, and which legion is out first when the war ends.
    virtual int64_t worthOf(const msg::legiongroup& legion) const { return legion.group_jifen(); }

    std::map<int64_t, msg::legiongroup> m_legions;
    std::vector<msg::legionquitgroup> m_quit;
    std::vector<msg::legionrole> m_fallen;  // members of the legions that are out
    std::map<int64_t, WarFighter> m_players;

public:
    FIELDS(m_legions, m_quit, m_fallen, m_players);
};

template <class Reply>
void WarSides::addLegions(Reply& out, int64_t legionId) const {
    out.set_can_fight(static_cast<int>(resultFor(legionId)));
    const auto add = [&out](const auto& legion, int64_t rank) {
        auto& entry = *out.add_group_list();
        entry.set_group_id(legion.group_id());
        entry.set_group_name(legion.group_name());
        entry.set_rank(static_cast<int>(rank));
    };
    // The legions that still fight are sorted by their worth, because the client numbers them in this order.
    std::vector<const msg::legiongroup*> fighting;
    for (const auto& [id, legion] : m_legions) fighting.push_back(&legion);
    std::ranges::stable_sort(fighting, std::greater(), [this](const auto* legion) { return worthOf(*legion); });
    for (const msg::legiongroup* legion : fighting) add(*legion, 0);
    for (auto legion = m_quit.rbegin(); legion != m_quit.rend(); ++legion) add(*legion, legion->rank());
}
