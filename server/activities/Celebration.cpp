#include <algorithm>

#include "People.h"
#include "activities/Activities.h"
#include "proto/Activity1.pb.h"
#include "shared/activities/ActivityTypes.h"
#include "shared/activities/CelebrationTables.h"
#include "social/Mail.h"

// The ranking by spending (消费排行) in a lord's first week. The wheel (庆典转盘) is registered here, too, but its
// rules are in PrizeDraws.cpp. The rankings that reward only the leader are in Leaders.cpp. The rewards for spending a
// certain sum are tasks, see Tasks.cpp.

namespace {

using namespace NewActivityType;
constexpr int kDays = 7;

// Returns the ranking with nine computer-controlled lords and the players whose activity began at the same time, if
// they have spent diamonds since then.
std::vector<std::pair<int64_t, Lord>> spendersOf(Peer& peer) {
    constexpr int64_t kFirst = 1'200'000;
    constexpr size_t kOthers = 9, kFirstLord = 1;
    std::vector<std::pair<int64_t, Lord>> all;
    for (size_t i = 0; i < kOthers; ++i)
        all.emplace_back(grownSoFar(peer, kSpendGold, kFirst / static_cast<int64_t>(i + 1)),
                         lords().at(kFirstLord + i));
    asEachRival(peer, kSpendGold, [&all](Peer& player) {
        if (const int64_t own = diamondsSpentIn(player, kSpendGold); own > 0) all.emplace_back(own, lordOf(player));
    });
    std::ranges::stable_sort(all, std::greater(), &std::pair<int64_t, Lord>::first);
    return all;
}

const Rule spending([](Peer& peer, const msg::msgc12052&, msg::msgs12052& reply) {
    for (const auto& [value, lord] : spendersOf(peer)) {
        auto& entry = *reply.add_info_list();
        entry.set_rank(reply.info_list_size());
        entry.set_name(lord.name);
        entry.set_value(value);
    }
    reply.set_self_consumption(diamondsSpentIn(peer, kSpendGold));
});

void paySpender(Peer& peer, int day) {
    if (day != kDays) return;
    const auto all = spendersOf(peer);
    const auto own = std::ranges::find(all, peer.role().id, [](const auto& spender) { return spender.second.id; });
    const auto place = own - all.begin() + 1;
    for (const CelebrationCostRankConfig& row : CelebrationCostRankConfig::rows()) {
        if (own != all.end() && row.first <= place && place <= row.last)
            sendMail(peer.role().id, "消费排行",
                     "七日庆典落幕，您在消费排行中名列第" + std::to_string(place) + "，特此奖赏。", row.reward);
    }
}
const Activity spenders({.id = kSpendGold, .window = firstDays(kDays), .afterDay = paySpender});
const Activity wheel({.id = kCelebration, .window = firstDays(kDays)});

}  // namespace
