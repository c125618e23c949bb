/*
 * Measures how much the delivery of a message to three handlers costs beyond parsing it. `ours`
 * sends the bytes through the socket's handler, and `bare` only parses them, equally often. With a
 * limit of 1.2 the message can't be parsed anew for each handler, as that alone would bring the
 * ratio to about 3.
 */
#include "Bench.h"
#include "Hero/HeroManager.h"
#include "Net/Socket.h"
#include "proto/Hero.pb.h"

namespace {

std::string hundredHeroes() {
    msg::msgs10400 message;
    for (int i = 1; i <= 100; ++i) {
        msg::msghero& hero = *message.add_hero_list();
        hero.set_id(7000000 + i);
        hero.set_type_id(10000 + i);
        hero.set_level(60);
        hero.set_starlv(12);
        hero.set_quality(5);
        for (int slot = 1; slot <= 3; ++slot) {
            hero.add_equips_pos(slot);
            // Three numbers for each hero keep the ids distinct: hero 1 gets 8000004 to 8000006,
            // and hero 2 goes on with 8000007.
            hero.add_equips_id(8000000 + 3 * i + slot);
            msg::msgforcetype& troop = *hero.add_force_type_list();
            troop.set_type(slot);
            troop.set_level(20);
            for (int point = 0; point < 4; ++point) troop.add_point_list(100 + point);
        }
        for (int point = 0; point < 4; ++point) hero.add_point_list(50 + point);
    }
    return message.SerializeAsString();
}

// Does almost nothing with a message, so that the time measured is that of the delivery.
struct Hearer : Listener {
    int heroes = 0;
    Hearer() { listen(&Hearer::onHeroes); }
    void onHeroes(const msg::msgs10400& message) { heroes += message.hero_list_size(); }
};

}  // namespace

BENCH(messageOfHeroes) {
    constexpr int kTimes = 200;
    // HeroManager must not receive the message, because its work on the heroes isn't measured here.
    EventDispatcher::instance().removeListener(static_cast<Listener*>(&HeroManager::instance()), 10400);
    // Serialized once, so building the message isn't part of either time.
    const auto bytes = std::make_shared<std::string>(hundredHeroes());
    // `ours` keeps copies of these pointers, so the hearers live as long as the comparison.
    const std::shared_ptr<Hearer> hearers[] = {std::make_shared<Hearer>(), std::make_shared<Hearer>(),
                                               std::make_shared<Hearer>()};
    return {.name = "a message of 100 heroes to three handlers",
            .limit = 1.2,
            .ours =
                [bytes, hearers = std::vector(std::begin(hearers), std::end(hearers))] {
                    for (int i = 0; i < kTimes; ++i) Socket::instance().handleCmd(10400, *bytes);
                },
            .bare =
                [bytes] {
                    for (int i = 0; i < kTimes; ++i) {
                        msg::msgs10400 message;
                        message.ParseFromString(*bytes);
                    }
                }};
}
