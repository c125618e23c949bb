#include <algorithm>

#include "Tables.h"
#include "Util/ServerDate.h"
#include "legion/Legions.h"
#include "war/WarClock.h"

// The computer-controlled members of the legions. While they are online, they earn activity points and make their daily
// donations. Those who are online at the end of the legion war earn prestige.

namespace {

constexpr int64_t kHour = 3600;

int64_t endOfWar(int64_t time) {
    constexpr int kLegionWar = 1;
    return WarCalendar::getMondayZeroTime(time) + WarCalendar::convertToSecond(warWeekOf(kLegionWar).fight_end_time);
}

// Lords with a higher level donate more, and on the day of the legion war all donate the most. If a player leads the
// legion, the largest donation adds no more funds than the second largest, so that his own donations still matter.
ContributeConfig giftOf(const LegionState& legion, const Lord& lord, bool isWarDay) {
    constexpr int kRich = 25, kRichest = 45;  // levels of a lord from which he donates more
    const int kind = isWarDay || lord.level >= kRichest ? 3 : lord.level >= kRich ? 2 : 1;
    const auto giftOfKind = [](int id) { return *ContributeConfig::find(nearestId<ContributeConfig>(id)); };
    ContributeConfig gift = giftOfKind(kind);
    if (!computerLeaderOf(legion)) gift.funds = std::min(gift.funds, giftOfKind(2).funds);
    return gift;
}

void liveAnHour(LegionState& legion, LegionMember& member, const Lord& lord, int64_t hour, bool isWarDay) {
    constexpr int kMin = 110, kApart = 41;
    if (member.vitality == 0) {
        for (int times = 0; times < kFamilyDonateTimes; ++times) legion.donate(member, giftOf(legion, lord, isWarDay));
    }
    const auto max = kMin + static_cast<int>(lord.id * 7 % kApart);
    legion.setVitality(member, std::min(max, member.vitality + 15 + static_cast<int>((lord.id + hour) % 26)));
    member.lastSeen = hour * kHour;
}

void beginDay(LegionState& legion) {
    legion.donationScore = 0;
    for (auto& [id, member] : legion.members) member.vitality = 0;
    if (serverWeek(now()) != serverWeek(now() - 1)) legion.weekActivity = 0;
    govern(legion);
}

const WorldRule clock(every(kHour), [] {
    for (auto& [id, legion] : allLegions()) {
        if (now() == serverMidnight(now())) runGuarded([&] { beginDay(legion); });
        runGuarded([&] { simulateMembers(legion, now() / kHour); });
    }
    forEachPlayer([](Peer& player) {
        if (legionOf(player)) sendLegionActivity(player);
    });
});

}  // namespace

std::vector<const LegionMember*> computerMembersAt(const LegionState& legion, int64_t time) {
    std::vector<const LegionMember*> all;
    for (const auto& [id, member] : legion.members) {
        if (isOnline(id, time) && findComputerLord(id)) all.push_back(&member);
    }
    std::ranges::stable_sort(all, std::greater(), [](const LegionMember* member) { return member->lord.power; });
    return all;
}

// The lords of players have higher ids than computer-controlled lords, so the last member is a player if the legion has
// one.
bool hasPlayer(const LegionState& legion) {
    return !legion.members.empty() && !findComputerLord(legion.members.rbegin()->first);
}

void simulateMembers(LegionState& legion, int64_t hour) {
    constexpr int kPrestige = 30;  // prestige from a legion war, per level of the lord
    const int64_t time = hour * kHour, war = endOfWar(time);
    payUpkeep(legion);
    for (auto& [id, member] : legion.members) {
        const auto lord = findComputerLord(id);
        if (!lord) continue;
        member.lord = *lord;  // computer-controlled lords also make progress while they are offline
        if (!isOnline(id, time)) continue;
        liveAnHour(legion, member, *lord, hour, isSameDay(time, war));
        if (time == war) legion.earnPrestige(member, kPrestige * lord->level);
    }
}
