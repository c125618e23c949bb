/*
 * Opens activities for each lord's first seven days and answers 12052 with a list of who spent the
 * most diamonds. Nine entries of lords() stand in it with fixed sums, and the asking lord's own
 * sum is sorted in among them. Other players don't appear.
 */
#include <algorithm>

#include "Activity/ActivityTypes.h"
#include "People.h"
#include "activities/Activities.h"
#include "proto/Activity1.pb.h"

// The rankings of a server's first week; its rewards for a sum are tasks.

namespace {

using namespace NewActivityType;

const Activity spenders({.id = kSpendGold, .window = firstDays(7)});
const Activity levels({.id = kBestKing, .window = firstDays(7)});
const Activity offices({.id = kBestKing + 1, .window = firstDays(7)});
const Activity heroes({.id = kBestKing3, .window = firstDays(7)});
const Activity wheel({.id = kCelebration, .window = firstDays(7)});

const Rule spending([](Peer& peer, const msg::msgc12052& request, msg::msgs12052& reply) {
    constexpr int64_t kFirst = 68'400;
    constexpr size_t kOthers = 9, kFirstLord = 12;
    const int64_t own = diamondsSpentIn(peer, request.activity_id());
    std::vector<std::pair<int64_t, std::string>> all;
    // The sums fall as 68400, 34200, 22800 and so on to 7600, so a lord who spent 30000 comes
    // third.
    for (size_t i = 0; i < kOthers; ++i)
        all.emplace_back(kFirst / static_cast<int64_t>(i + 1), lords().at(kFirstLord + i).name);
    // Who spent nothing gets no rank, but his 0 is still sent below.
    if (own > 0) all.emplace_back(own, lordOf(peer).name);
    std::ranges::sort(all, std::greater());
    for (int rank = 1; const auto& [value, name] : all) {
        auto& entry = *reply.add_info_list();
        entry.set_rank(rank++);
        entry.set_name(name);
        entry.set_value(value);
    }
    reply.set_self_consumption(own);
});

}  // namespace
