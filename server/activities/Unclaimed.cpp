#include "activities/Unclaimed.h"

#include <algorithm>
#include <map>

#include "People.h"
#include "Util/ServerDate.h"
#include "items/Pool.h"
#include "shared/items/ItemConfig.h"
#include "social/Mail.h"

static std::vector<std::function<void(Peer&, UnclaimedRewards&)>>& unclaimed() {
    static std::vector<std::function<void(Peer&, UnclaimedRewards&)>> all;
    return all;
}
UnclaimedRule::UnclaimedRule(std::function<void(Peer&, UnclaimedRewards&)> work) {
    unclaimed().push_back(std::move(work));
}

bool isWeekEnd() { return serverWeek(now() + kDaySeconds) != serverWeekNow(); }

bool UnclaimedRewards::take(const std::string& from, const std::function<ItemCounts()>& work) {
    bool isTaken = false;
    runGuarded([&] {
        try {
            const ItemCounts more = work();
            addItems(m_items, more);
            if (!more.empty() && std::ranges::count(m_from, from) == 0) m_from.push_back(from);
            isTaken = true;
        } catch (const Refusal&) {  // the lord hasn't earned it
        }
    });
    return isTaken;
}

void UnclaimedRewards::handOver(Peer& peer, int item) {
    const auto held = std::ranges::find(m_items, item, &ItemCounts::value_type::first);
    if (held == m_items.end()) return;
    const ItemCounts handed{*held};
    m_items.erase(held);
    giveItems(peer, handed);
    // The mail doesn't say that they are in the bag, because the server exchanges them on the activity's last day.
    const std::string name = ItemConfig::find(item)->name + "（已计入活动）";
    if (std::ranges::count(m_from, name) == 0) m_from.push_back(name);
}

void UnclaimedRewards::send(Peer& peer) const {
    if (m_items.empty()) return;
    std::string names;
    for (const std::string& one : m_from) names += (names.empty() ? "" : "、") + one;
    sendMail(peer.role().id, "奖励补发", "您尚有未领取的奖励，现予补发：" + names + "。", m_items);
}

namespace {
const WorldRule evening(dayEnd, [] {
    std::map<int64_t, UnclaimedRewards> left;  // by lord
    // Some rules pay rewards by ranking. Earlier rules can still change the places (finished tasks bring tokens), so
    // each rule runs for all lords before the next one.
    for (const auto& work : unclaimed()) asEachPlayer([&](Peer& peer) { work(peer, left[peer.role().id]); });
    asEachPlayer([&](Peer& peer) { left[peer.role().id].send(peer); });
});
}  // namespace
