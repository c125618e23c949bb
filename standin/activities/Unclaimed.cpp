/*
 * At the end of a day it runs the registered rules for each player with one shared LeftOver, then
 * mails what they gathered in a single letter.
 */
#include "activities/Unclaimed.h"

#include <algorithm>

#include "People.h"
#include "Util/ServerDate.h"
#include "items/Pool.h"
#include "social/Mail.h"

// Made on first use, so that static objects elsewhere can register before this file's own statics
// exist.
static std::vector<std::function<void(Peer&, LeftOver&)>>& unclaimed() {
    static std::vector<std::function<void(Peer&, LeftOver&)>> all;
    return all;
}
Unclaimed::Unclaimed(std::function<void(Peer&, LeftOver&)> work) { unclaimed().push_back(std::move(work)); }

bool isWeekEnd() { return serverWeek(now() + kDaySeconds) != serverWeekNow(); }

bool LeftOver::take(const std::string& from, const std::function<ItemCounts()>& work) {
    try {
        const ItemCounts more = work();
        addItems(m_items, more);
        // A reward that came to nothing isn't named in the mail, and one taken twice is named
        // once; both still return true.
        if (!more.empty() && std::ranges::count(m_from, from) == 0) m_from.push_back(from);
    } catch (const Refusal&) {
        return false;
    }
    return true;
}

void LeftOver::send(Peer& peer) const {
    if (m_items.empty()) return;
    std::string names;
    for (const std::string& one : m_from) names += (names.empty() ? "" : "、") + one;
    sendMail(peer.role().id, "奖励补发", "您尚有未领取的奖励，现予补发：" + names + "。", m_items);
}

namespace {
const WorldRule evening(dayEnd, [] {
    asEachPlayer([](Peer& peer) {
        LeftOver left;
        for (const auto& work : unclaimed()) work(peer, left);
        left.send(peer);
    });
});
}  // namespace
