/*
 * Checks how requests, commands, delayed work and the calendar of the server behave, mostly
 * through the fixture ServerTest. A test sends a request or a command line for the fixture's
 * player, then looks at the reply, the received messages or the state of the world. The fixture
 * freezes the clock, so a test moves the time itself, with pass() or a command such as `until`.
 */
#include <algorithm>

#include "Commands.h"
#include "ServerTest.h"
#include "heroes/Heroes.h"
#include "proto/Group.pb.h"
#include "proto/Login.pb.h"
#include "war/WarClock.h"

TEST(RulesTest, DuplicateRuleOrCommandThrows) {
    EXPECT_THROW(Rule([](Peer&, const msg::msgc12110&) {}), std::logic_error);
    EXPECT_THROW(Command("give", [](Peer&) {}), std::logic_error);
}

TEST_F(ServerTest, RequestWithoutRuleIsRefused) { EXPECT_EQ(ask<msg::msgc10005>(), "err_code: 没有这个命令"); }

TEST_F(ServerTest, EnteringAnotherLordLeavesFirstLord) {
    const auto first = std::make_shared<Role>(), second = std::make_shared<Role>();
    {
        // The block destroys the client while both lords are still alive. A lord must not keep a
        // pointer to a client that no longer exists.
        Player client;
        client.enter(first);
        client.enter(second);
        EXPECT_EQ(first->player, nullptr);
        EXPECT_EQ(second->player, &client);
    }
    EXPECT_EQ(second->player, nullptr);
}

TEST_F(ServerTest, FailedDelayedWorkDoesNotStopOthers) {
    bool ran = false;
    // Both works are due when pass(2) runs, and the failing one was added first. If its exception
    // ended the run, `ran` would stay false.
    after(player, 1, [](Peer&) { throw std::logic_error("it fails"); });
    after(player, 1, [&ran](Peer&) { ran = true; });
    pass(2);
    EXPECT_TRUE(ran);
}

using CommandsTest = ServerTest;

TEST_F(CommandsTest, HeroCommandsSetLevelAndStars) {
    command("heroes 60 10");
    ASSERT_EQ(std::ranges::count(received(), "msgs10400"), 1);
    const auto& heroes = heroesOf(player);
    EXPECT_GT(heroes.size(), 100);
    EXPECT_TRUE(std::ranges::all_of(heroes, [](const auto& one) { return one.level() == 60 && one.starlv() == 10; }));
    const int count = heroes.size();
    command("hero 10001 80 12");
    EXPECT_EQ(heroesOf(player).size(), count);
    // The command takes 10001, the type of the hero, while 7001 is the id of the lord's own hero.
    // The unchanged count shows that an owned hero is changed, not added again.
    EXPECT_EQ(findHero(player, 7001)->level(), 80);
    EXPECT_TRUE(has(command("hero 1 80 12"), "err_code")) << "there is no hero with the id 1";
}

TEST_F(CommandsTest, UntilCommandMovesTimeToNextWeekdayAndHour) {
    // The second 3 starts exactly on Wednesday at 17:30 and must move a full 7 days, the largest
    // step allowed below. From 7 to 1 the time crosses the end of a week.
    for (const int weekday : {3, 3, 7, 1}) {
        const int64_t before = now();
        command("until " + std::to_string(weekday) + " 17:30");
        const ServerDate date(now());
        EXPECT_EQ(std::tuple(date.weekdayFromMonday(), date.hour, date.min), std::tuple(weekday, 17, 30));
        EXPECT_GT(now(), before);
        EXPECT_LE(now(), before + 7 * kDaySeconds);
    }
    EXPECT_TRUE(has(command("until 8 17:30"), "err_code"));
}

TEST_F(ServerTest, WeekBeginsOnMonday) {
    command("until 1 17:30");
    const int64_t monday = serverMidnight(now()), next = monday + 7 * kDaySeconds;
    EXPECT_EQ(std::pair(serverWeek(monday - 1), serverWeek(next - 1)), std::pair(serverWeekNow() - 1, serverWeekNow()));
    // The result lies after the given time, even if that time is itself an end: `next - 1` is the
    // last second of the week, so its weekEnd is 7 days later.
    EXPECT_EQ(std::pair(weekEnd(monday), weekEnd(next - 1)), std::pair(next - 1, next + 7 * kDaySeconds - 1));
    EXPECT_EQ(std::pair(dayEnd(monday), dayEnd(monday - 1)), std::pair(newDay(monday) - 1, newDay(monday) - 1));
    EXPECT_EQ(newDay(next - 1), next);
}

TEST_F(ServerTest, WarWithoutRowNeverTakesPlace) {
    constexpr int kUnknown = 99;
    const int64_t sunday = weekEnd(now());
    EXPECT_EQ(endOf(kUnknown)(sunday), kNever) << "otherwise, its rules would run in each second of a Sunday";
    EXPECT_TRUE(has(command("war 99 4"), "err_code")) << "the command waits for a phase that never begins";
}

TEST_F(CommandsTest, WarCommandRefusesUnknownPhase) {
    EXPECT_TRUE(has(command("war 1 6"), "err_code"));
    EXPECT_FALSE(has(command("war 1 4"), "err_code"));
    EXPECT_EQ(warPhaseOf(1).state, KingWarBtnState::kFight);
}
