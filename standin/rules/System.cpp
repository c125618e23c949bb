#include <algorithm>
#include <sstream>

#include "Money.h"
#include "proto/Chat.pb.h"
#include "proto/Shop.pb.h"

// Buying stamina, gold for diamonds, and what the developers' purchases bring.

namespace {

const Rule<msg::msgc10204> buyPower([](Peer& peer, const msg::msgc10204&) {
    constexpr int kPrice = 50, kPower = 60;
    auto& info = peer.role().info;
    msg::msgs10204 reply;
    if (!pay(peer, kPrice)) {
        reply.set_err_code(kDiamondLack);
        return peer.send(reply);
    }
    info.set_power(info.power() + kPower);
    info.set_power_buy_times(info.power_buy_times() + 1);
    pushAttrs(peer, {{PlayerAttr::power, info.power()}, {PlayerAttr::diamond, info.diamond()}});
    reply.set_buy_times(info.power_buy_times());
    peer.send(reply);
});

struct Exchanges {
    int today = 0;
};

const Rule<msg::msgc11313> exchanges([](Peer& peer, const msg::msgc11313&) {
    msg::msgs11313 reply;
    reply.set_cur_times(peer.role().state<Exchanges>().today);
    peer.send(reply);
});

const Rule<msg::msgc11314> exchange([](Peer& peer, const msg::msgc11314& request) {
    constexpr int kCoins = 20000, kFree = 3, kPrice = 150;
    auto& info = peer.role().info;
    int& today = peer.role().state<Exchanges>().today;
    msg::msgs11314 reply;
    for (int i = 0; i < std::clamp(request.times(), 1, 5); ++i) {
        const int price = today < kFree ? 0 : kPrice;
        if (!pay(peer, price)) {
            if (i == 0) reply.set_err_code(kDiamondLack);
            break;
        }
        const int factor = ++today % 5 == 0 ? 2 : 1;
        info.set_gold(info.gold() + kCoins * factor);
        reply.add_gold(price);
        reply.add_add_coin(kCoins * factor);
        reply.add_beilv(factor);
        reply.set_times(i + 1);
    }
    pushAttrs(peer, {{PlayerAttr::gold, info.gold()}, {PlayerAttr::diamond, info.diamond()}});
    peer.send(reply);
});

// On a desktop a purchase is a command: "recharge 3". "pass 3600" lets time pass, "away 3600" does so before the next
// login.
const Rule<msg::msgc10800> command([](Peer& peer, const msg::msgc10800& request) {
    peer.send(msg::msgs10800());
    std::istringstream words(request.content());
    std::string name;
    int number = 0;
    if (!(words >> name >> number)) return;
    if (name == "pass") {
        World::instance().pass(number);
        msg::msgs10202 clock;
        clock.set_cur_time(World::instance().now());
        return peer.send(clock);
    }
    if (name == "away") World::instance().passAtLogin = number;
    if (name != "recharge") return;
    constexpr int kDiamonds = 60;
    auto& info = peer.role().info;
    info.set_diamond(info.diamond() + kDiamonds);
    pushAttrs(peer, {{PlayerAttr::diamond, info.diamond()}});
    msg::msgs10205 bought;
    bought.set_id(number);
    bought.set_buy_diamondnum(kDiamonds);
    peer.send(bought);
});

}  // namespace
