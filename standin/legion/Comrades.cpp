/*
 * Plays the legion members who are lords of the computer, which findLord() tells from players.
 * letComradesLive() catches up on every hour since the legion's last one, so it may be called at
 * any time and does nothing twice. The other functions tell who of them is online and whether they
 * may act for the legion.
 */
#include <algorithm>

#include "Tables.h"
#include "Util/ServerDate.h"
#include "legion/Legions.h"

// Those members of the legions whom nobody plays. Hour by hour, while they are online, they work on the legion's
// missions, and once a day they donate.

namespace {

constexpr int64_t kHour = 3600;

void liveAnHour(LegionState& legion, LegionMember& member, int64_t hour) {
    constexpr int kRich = 50;  // the level
    const Lord& lord = member.lord = *findLord(member.lord.id);
    if (member.vitality == 0) {
        const ContributeConfig& gift = *ContributeConfig::find(lord.level < kRich ? 1 : 2);
        // Vitality is 0 only until the first online hour of a day, so he donates once daily, 1 to
        // kFamilyDonateTimes gifts in a row.
        for (int64_t left = 1 + lord.id % kFamilyDonateTimes; left > 0; --left) legion.donate(member, gift);
    }
    // Both numbers follow from the id, so they need no storage. Lord 10 stops at 40 + 70 = 110 a
    // day, and in hour 5 he adds 15 + 15 = 30.
    const auto most = static_cast<int>(40 + lord.id * 7 % 91), done = static_cast<int>(15 + (lord.id + hour) % 26);
    legion.setActive(member, std::min(most, member.vitality + done));
    member.score += lord.level / 4;
    // The newest hour is still running, so its end would lie in the future without the limit.
    member.lastSeen = std::min((hour + 1) * kHour, now());
}

const WorldRule clock([] {
    for (auto& [id, legion] : allLegions()) letComradesLive(legion);
});

}  // namespace

// The pointers lead into legion.members and hold only while those members stay. Equal power leaves
// them in the order of their ids.
std::vector<const LegionMember*> comradesAt(const LegionState& legion, int64_t time) {
    std::vector<const LegionMember*> all;
    for (const auto& [id, member] : legion.members) {
        if (findLord(id) && isOnline(id, time)) all.push_back(&member);
    }
    std::ranges::stable_sort(all, std::greater(), [](const LegionMember* member) { return member->lord.power; });
    return all;
}

bool hasPlayer(const LegionState& legion) {
    return std::ranges::any_of(legion.members, [](const auto& one) { return !findLord(one.first); });
}

// True when somebody holds a post that allows it and no player does. One player with such a post
// is enough to leave the decision to players.
bool comradeMay(const LegionState& legion, const std::function<bool(int post)>& isAllowed) {
    const auto isOfficer = [&](const auto& one) { return isAllowed(one.second.post); };
    return std::ranges::any_of(legion.members, isOfficer) && std::ranges::none_of(legion.members, [&](const auto& one) {
               return !findLord(one.first) && isOfficer(one);
           });
}

void letComradesLive(LegionState& legion) {
    while (legion.livedHours < now() / kHour) {
        const int64_t hour = ++legion.livedHours, time = hour * kHour;
        // The day is reset before its first hour is lived, so that hour's work counts for the new
        // day. The week changes where the second before midnight belongs to another one.
        if (time == serverMidnight(time)) {
            legion.donationScore = 0;
            for (auto& [id, member] : legion.members) member.vitality = 0;
            if (serverWeek(time) != serverWeek(time - 1)) legion.weekActivity = 0;
        }
        for (auto& [id, member] : legion.members) {
            if (findLord(id) && isOnline(id, time)) liveAnHour(legion, member, hour);
        }
    }
}
