#include <algorithm>
#include <cstdio>
#include <numeric>

#include "Commands.h"
#include "People.h"
#include "Util/FindIn.h"
#include "account/Vip.h"
#include "activities/Activities.h"
#include "activities/Missions.h"
#include "items/Items.h"
#include "proto/Shop.pb.h"
#include "shared/account/CoinConfig.h"
#include "shared/account/VigorConfig.h"
#include "war/WarClock.h"

// The purchase of stamina and the exchange of diamonds for gold. Also developers' commands for the clock, the age of
// the server, the random numbers, the lord's level and his items.

namespace {

const Rule buyPower([](Peer& peer, const msg::msgc10204&, msg::msgs10204& reply) {
    constexpr int kPower = 60;
    const auto bought = static_cast<size_t>(attrOf(peer, PlayerAttr::power_buy_times));
    if (bought >= VigorConfig::rows().size()) refuse(kUsedUpToday);
    refuseIf(spend(peer, {{Item::diamond, VigorConfig::rows()[bought].diamond}}));
    giveItems(peer, {{Item::power, kPower}});
    reply.set_buy_times(static_cast<int>(bought) + 1);
    setAttrs(peer, {{PlayerAttr::power_buy_times, reply.buy_times()}});
});

// On each new day, the price of stamina begins again with the first row of VigorConfig.
struct PowerDay {
    bool hasBegun = false;
    SAVED_AS("PowerDay", hasBegun);
};
void beginPowerDay(Peer& peer) {
    if (!std::exchange(peer.role().today<PowerDay>().hasBegun, true) && attrOf(peer, PlayerAttr::power_buy_times) > 0)
        setAttrs(peer, {{PlayerAttr::power_buy_times, 0}});
}
const RoleRule powerDay(beginPowerDay, beginPowerDay, RoleRule::kRunsFirst);

struct Exchanges {
    int times = 0;
    SAVED_AS("Exchanges", times);
};

const Rule exchanges([](Peer& peer, const msg::msgc11313&, msg::msgs11313& reply) {
    reply.set_cur_times(peer.role().today<Exchanges>().times);
});

const Rule exchange([](Peer& peer, const msg::msgc11314& request, msg::msgs11314& reply) {
    // kAtOnce: most exchanges per request. kLucky: each fifth exchange of the day brings twice as much gold.
    constexpr int kAtOnce = 5, kLucky = 5;
    int& times = peer.role().today<Exchanges>().times;
    const int wanted = std::clamp(request.times(), 1, kAtOnce);
    if (times + wanted > privilegeOf(peer, Privilege::kGlodChangeTimes)) refuse(kUsedUpToday);
    int64_t cost = 0;
    for (int i = 0; i < wanted; ++i) {
        const int factor = (times + i + 1) % kLucky == 0 ? 2 : 1;
        reply.add_gold(mustExist(stepOf(CoinPriceConfig::rows(), times + i)).diamond);
        reply.add_add_coin(CoinConfig::coinAt(peer.role().info.level()) * factor);
        reply.add_beilv(factor);
        cost += reply.gold(i);
    }
    refuseIf(spend(peer, {{Item::diamond, cost}}));
    giveItems(peer, {{Item::gold, std::accumulate(reply.add_coin().begin(), reply.add_coin().end(), int64_t{0})}});
    times += wanted;
    reply.set_times(wanted);
    countMission(peer, ProgressType::kGoldExchanged, 0, wanted);
});

const Command on("command_on", [](Peer&) {});  // desktop clients send this before each command

// Lets this number of seconds pass. "away" does the same at the next login.
const Command pass("pass", [](Peer& peer, int seconds) {
    World::instance().pass(seconds);
    msg::msgs10202 clock;
    clock.set_cur_time(World::instance().now());
    peer.send(clock);
    WorldRule::runSecond();  // runs the rules that have become due
});
// Lets time pass until the next time with this weekday (Monday is 1) and hour: until 3 17:00
const Command until("until", [](Peer& peer, int weekday, const std::string& hour) {
    int hours = 0, minutes = 0;
    if (std::sscanf(hour.c_str(), "%d:%d", &hours, &minutes) < 1 || weekday < 1 || weekday > 7) refuse(kNoCommand);
    Command::run(peer, "pass " + std::to_string(secondsUntil({weekday, hours, minutes, 0})));
});
// Sets the age of the server ("opened") or of the lord ("made") in days. Clients get the new value at their next login.
const Command opened("opened", [](Peer&, int days) {
    World::instance().openTime = now() - days * kDaySeconds;
    asEachPlayer(forgetCalendarRuns);
});
const Command made("made",
                   [](Peer& peer, int days) { peer.role().info.set_role_create_time(now() - days * kDaySeconds); });
const Command away("away", [](Peer&, int seconds) { World::instance().passAtLogin = seconds; });

// Sets the seed of the random numbers. With the same seed, the same requests have the same results. Roads begin with
// seed 1.
const Command luck("luck", [](Peer&, unsigned seed) { World::instance().luck.emplace(seed); });

const Command level("level", [](Peer& peer, int to) { setAttrs(peer, {{PlayerAttr::level, to}}); });
const Command give("give", [](Peer& peer, int typeId, int64_t count) {
    giveItems(peer, {{typeId, std::max<int64_t>(count, 1)}});
});
const Command useUp("use_up", [](Peer& peer, int typeId) {
    if (const int64_t count = countOf(peer, typeId); count > 0) refuseIf(spend(peer, {{typeId, count}}));
});

}  // namespace
