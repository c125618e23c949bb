#include <algorithm>
#include <cstdio>

#include "Commands.h"
#include "Items.h"
#include "WarClock.h"
#include "proto/Shop.pb.h"

// Buying stamina, gold for diamonds, and the commands that every feature needs.

namespace {

const Rule buyPower([](Peer& peer, const msg::msgc10204&, msg::msgs10204& reply) {
    constexpr int kPrice = 50, kPower = 60;
    refuseIf(spend(peer, {{Item::diamond, kPrice}}));
    giveItems(peer, {{Item::power, kPower}});
    reply.set_buy_times(static_cast<int>(attrOf(peer, PlayerAttr::power_buy_times)) + 1);
    setAttrs(peer, {{PlayerAttr::power_buy_times, reply.buy_times()}});
});

struct Exchanges {
    int times = 0;
    FIELDS(times);
};

const Rule exchanges([](Peer& peer, const msg::msgc11313&, msg::msgs11313& reply) {
    reply.set_cur_times(peer.role().today<Exchanges>().times);
});

const Rule exchange([](Peer& peer, const msg::msgc11314& request, msg::msgs11314& reply) {
    constexpr int kCoins = 20000, kFree = 3, kPrice = 150;
    int& times = peer.role().today<Exchanges>().times;
    for (int i = 0; i < std::clamp(request.times(), 1, 5); ++i) {
        const int price = times < kFree ? 0 : kPrice;
        if (const int error = spend(peer, {{Item::diamond, price}})) {
            if (i == 0) refuse(error);
            break;
        }
        const int factor = ++times % 5 == 0 ? 2 : 1;
        giveItems(peer, {{Item::gold, kCoins * factor}});
        reply.add_gold(price);
        reply.add_add_coin(kCoins * factor);
        reply.add_beilv(factor);
        reply.set_times(i + 1);
    }
});

const Command on("command_on", [](Peer&) {});  // goes before each command

// Seconds, now or before the next login.
const Command pass("pass", [](Peer& peer, int seconds) {
    World::instance().pass(seconds);
    msg::msgs10202 clock;
    clock.set_cur_time(World::instance().now());
    peer.send(clock);
    RoleRule::runSecond(peer);  // what was due meanwhile, before time passes again
});
// Until a weekday, Monday is 1, and an hour come next: until 3 17:00
const Command until("until", [](Peer& peer, int weekday, const std::string& hour) {
    int hours = 0, minutes = 0;
    if (std::sscanf(hour.c_str(), "%d:%d", &hours, &minutes) < 1 || weekday < 1 || weekday > 7) refuse(kNoCommand);
    const int64_t time = timeThisWeek({weekday, hours, minutes, 0});
    Command::run(peer, "pass " + std::to_string(time - now() + (time > now() ? 0 : WarCalendar::kWeekSeconds)));
});
// So many days ago. Clients hear it at their next login.
const Command opened("opened", [](Peer&, int days) { World::instance().openTime = now() - days * kDaySeconds; });
const Command away("away", [](Peer&, int seconds) { World::instance().passAtLogin = seconds; });

const Command level("level", [](Peer& peer, int to) { setAttrs(peer, {{PlayerAttr::level, to}}); });
const Command give("give", [](Peer& peer, int typeId, int64_t count) {
    giveItems(peer, {{typeId, std::max<int64_t>(count, 1)}});
});

}  // namespace
