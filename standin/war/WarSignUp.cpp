#include "war/WarSignUp.h"

#include <algorithm>

#include "legion/Legions.h"
#include "proto/Login.pb.h"

WarSignUpRun::WarSignUpRun(Peer& peer, int playType, int needed, WarSignUp& signUp)
    : m_peer(peer), m_playType(playType), m_needed(needed), m_signUp(signUp) {
    const int64_t fightTime = timeOf(&WarWeek::fight_start_time);
    if (std::exchange(signUp.fightTime, fightTime) != fightTime) signUp.hasResponded = false;
}

int64_t WarSignUpRun::timeOf(WeekTime WarWeek::*column) const { return timeThisWeek(warWeekOf(m_playType).*column); }

int WarSignUpRun::responses() const {
    constexpr int64_t kEach = 3, kLast = 3600;  // seconds
    const int64_t passed = std::min(now(), timeOf(&WarWeek::sign_up_end_time)) - timeOf(&WarWeek::preview_end_time);
    if (!legionOf(m_peer) || passed < 0) return 0;
    const int64_t come = passed < kLast ? std::min<int64_t>(passed / kEach, m_needed - 1) : m_needed;
    return std::min(static_cast<int>(come), m_signUp.comrades) + (m_signUp.hasResponded ? 1 : 0);
}

void WarSignUpRun::respond() {
    constexpr int kNotNow = 13529, kHasResponded = 13530, kNoLegion = 13531;
    if (state() != KingWarBtnState::kSignUp) refuse(kNotNow);
    if (!legionOf(m_peer)) refuse(kNoLegion);
    if (std::exchange(m_signUp.hasResponded, true)) refuse(kHasResponded);
}

bool WarSignUpRun::isGrouping() const {
    constexpr int64_t kLasts = 8;  // seconds
    return now() < timeOf(&WarWeek::sign_up_end_time) + kLasts;
}

int WarSignUpRun::serverOf(int64_t legion) const {
    constexpr int kFirstServer = 1001, kServers = 3;
    const LegionState* own = legionOf(m_peer);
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
    return names[id];
}
