#include <algorithm>

#include "Careers.h"
#include "StandinTest.h"
#include "Util/ServerDate.h"
#include "contests/Ladder.h"
#include "heroes/Heroes.h"
#include "proto/Competitive.pb.h"
#include "proto/CrossServerBattle.pb.h"

namespace {

// A lord who has what one has who played for so many days: six heroes whom he raised, and many others.
class ContestsTest : public StandinTest {
protected:
    void becomeOneOf(int days) {
        command("newcomer");
        const Career usual = careerAfter(days);
        setAttrs(player, {{PlayerAttr::level, usual.level}});
        command("heroes " + std::to_string(usual.level / 4) + " 0");
        const std::vector<int64_t> best = strongestLineUps(player, 1).front();
        for (int star = 1; star <= 25 && powerOf(player) < usual.power; ++star) {
            for (const int64_t uid : best) {
                needHero(player, uid).set_level(usual.level);
                needHero(player, uid).set_starlv(star);
            }
        }
        for (int phase = 1; phase <= 10 && powerOf(player) < usual.power; ++phase) {
            for (const int64_t uid : best)
                command("troop " + std::to_string(needHero(player, uid).type_id()) + " 1 " + std::to_string(phase));
        }
        command("opened " + std::to_string(days + 3));
    }
    std::string line() {
        std::string cards;
        const auto best = strongestLineUps(player, 1);
        for (const int64_t uid : best.front()) cards += "card_list: " + std::to_string(uid) + " ";
        return cards;
    }
    // As often as it costs nothing.
    void fightInArena() {
        for (int i = 0; i < 5; ++i) {
            const auto rivals = get<msg::msgs12201, msg::msgc12201>();
            if (rivals.challenge_member_list().empty()) return;
            const auto& rival = *rivals.challenge_member_list().rbegin();
            ask<msg::msgc12205>("rank_id: " + std::to_string(rival.rank_id()) +
                                " role_id: " + std::to_string(rival.role_id()) + " " + line());
            pass(600);
        }
    }
    void signUp() {
        std::string lineUps = "type: 1";
        int number = 0;
        for (const auto& cards : strongestLineUps(player, 5)) {
            const std::string list = " card_list" + std::to_string(++number) + ": ";
            for (const int64_t uid : cards) lineUps += list + std::to_string(uid);
        }
        ask<msg::msgc14601>(lineUps);
    }
};

}  // namespace

// Who plays daily wins about half of his fights against lords of his days. In the tournament he is mostly among the
// sixteen, and in the arena he gets on.
TEST_F(ContestsTest, WhatTheyGiveToWhoPlaysDaily) {
    constexpr int kLords = 60, kWeeks = 2;
    struct Life {
        int days, arenaPlace;  // which he reaches at least
    };
    int tournaments = 0;
    for (const auto& [days, arenaPlace] : {Life{30, 1000}, Life{60, 50}, Life{120, 30}}) {
        SCOPED_TRACE(days);
        becomeOneOf(days);
        const std::vector<int64_t> best = strongestLineUps(player, 1).front();
        const FightSide own = sideOf(player, {best.begin(), best.end()});
        int won = 0;
        for (int64_t id = 1; id <= kLords; ++id) {
            Lord lord{.id = id, .days = static_cast<double>(days)};
            lord.level = careerOf(lord).level;
            lord.power = careerOf(lord).power;
            won += fight(own, armiesOf(lord).front()).state() == 1;
        }
        EXPECT_NEAR(won, kLords / 2, kLords / 4);
        ask<msg::msgc12202>(line());
        for (int week = 0; week < kWeeks; ++week) {
            command("until 3 11:00");
            signUp();
            command("until 3 16:00");
            const auto sixteen = get<msg::msgs14602, msg::msgc14602>("battle_index: 1");
            tournaments += std::ranges::count(sixteen.rank_list(), player.role().id, &msg::msgauditionroleinfo::id);
            for (int day = 0; day < 2; ++day) {
                fightInArena();
                pass(kDaySeconds);
            }
        }
        const int place = get<msg::msgs12200, msg::msgc12200>().rank_id();
        EXPECT_GT(place, 0);
        EXPECT_LE(place, arenaPlace);
    }
    EXPECT_GE(tournaments, 3) << "of six";
}
