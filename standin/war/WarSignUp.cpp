/*
 * Decides from this week's times how far a legion's sign-up has come. A player's response is
 * stored in his own record and stamped with the run's fight time, while a computer comrade's is
 * worked out anew from the clock at each count. The count adds up both over the legion's members.
 */
#include "war/WarSignUp.h"

#include <algorithm>

#include "legion/Legions.h"
#include "proto/Login.pb.h"

WarSignUpRun::WarSignUpRun(Peer& peer, int playType, int needed, SignUpOf signUpOf)
    : m_peer(peer), m_playType(playType), m_needed(needed), m_signUpOf(signUpOf) {}

int64_t WarSignUpRun::timeOf(WeekTime WarWeek::*column) const { return timeThisWeek(warWeekOf(m_playType).*column); }

// A response left from an earlier week carries another fight time, so it lapses without being
// reset.
bool WarSignUpRun::hasResponded(Peer& player) const {
    const WarSignUp& signUp = m_signUpOf(player);
    return signUp.hasResponded && signUp.fightTime == timeOf(&WarWeek::fight_start_time);
}

// Within his first hour there.
static bool hasComradeResponded(int64_t id, int64_t from, int64_t until) {
    constexpr int64_t kHour = 3600, kApart = 431;
    // The id spreads comrades over the hour: id 10 gives 4310 % 3600, so he is looked up 710
    // seconds after the start, then hourly.
    for (int64_t time = from + id * kApart % kHour; time <= until; time += kHour) {
        if (isOnline(id, time)) return true;
    }
    return false;
}

int WarSignUpRun::responses() const {
    const int64_t from = timeOf(&WarWeek::preview_end_time),
                  until = std::min(now(), timeOf(&WarWeek::sign_up_end_time));
    const LegionState* legion = legionOf(m_peer);
    if (!legion || now() < from) return 0;
    int players = 0, comrades = 0;
    for (const auto& [id, member] : legion->members) {
        if (findComputerLord(id)) comrades += hasComradeResponded(id, from, until);
        asPlayer(id, [&](Peer& player) { players += hasResponded(player); });
    }
    // Only comrades are capped: 3 players and 5 comrades with a cap of 2 make 5.
    return players + std::min(comrades, m_signUpOf(m_peer).comrades);
}

void WarSignUpRun::respond() {
    constexpr int kNotNow = 13529, kHasResponded = 13530, kNoLegion = 13531;
    if (state() != KingWarBtnState::kSignUp) refuse(kNotNow);
    if (!legionOf(m_peer)) refuse(kNoLegion);
    if (hasResponded(m_peer)) refuse(kHasResponded);
    m_signUpOf(m_peer).fightTime = timeOf(&WarWeek::fight_start_time);
    m_signUpOf(m_peer).hasResponded = true;
}

bool WarSignUpRun::isGrouping() const {
    constexpr int64_t kLasts = 8;  // seconds
    // Only the end is checked, so this also holds before and during the sign-up.
    return now() < timeOf(&WarWeek::sign_up_end_time) + kLasts;
}

int WarSignUpRun::serverOf(int64_t legion) const {
    constexpr int kFirstServer = 1001, kServers = 3;
    const LegionState* own = legionOf(m_peer);
    // Another legion's server follows from its id alone: 8 % 3 is 2, hence 1003.
    return own && legion == own->id ? m_peer.role().serverId : kFirstServer + static_cast<int>(legion % kServers);
}

const std::string& WarSignUpRun::serverName(int id) {
    static std::map<int, std::string> names;
    if (names.empty()) {
        for (const auto& message : readMessages("servers")) {
            for (const auto& server : static_cast<const msg::msgs10000&>(*message).server_list())
                names[server.id()] = server.name();
        }
    }
    // An unknown id gets an empty name; map entries stay put, so the reference remains valid.
    return names[id];
}
