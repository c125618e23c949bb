/*
 * Checks what the server makes up for after it was off or its clock was changed. The file
 * registers rules of its own, which write their name and the server time into g_done, and the
 * tests compare that log after different moves of the clock. The log is global and survives from
 * test to test, so each test clears it or compares counts. The remaining tests look at the game's
 * own delayed work through ordinary requests.
 */
#include <algorithm>

#include "ServerTest.h"
#include "Util/ServerDate.h"
#include "platform/Clock.h"
#include "proto/Group1.pb.h"
#include "proto/KingWarSignUp.pb.h"
#include "proto/OfficialPosition.pb.h"
#include "war/WarClock.h"

namespace {

constexpr int kLegionWar = 1;

// The rules that have run, and the server time at which each was due.
std::vector<std::pair<std::string, std::string>> g_done;
// While a missed rule runs, now() gives the time at which it was due, not that of the request that
// set it off.
void note(const std::string& deed) { g_done.emplace_back(deed, serverdate("%a %H:%M:%S", now())); }
int64_t g_alarm = kNever;
// The week's end stands before the day's end here, but the first test expects them the other way
// round. Their order within one second therefore can't come from their place in this list.
const WorldRule rules[]{{weekEnd, [] { note("week's end"); }},
                        {dayEnd, [] { note("day's end"); }},
                        {newDay, [] { note("new day"); }},
                        {every(6 * 3600), [] { note("quarter"); }},
                        {endOf(kLegionWar), [] { note("war's end"); }},
                        {[](int64_t) { return g_alarm; },
                         [] {
                             note("alarm");
                             // Otherwise the alarm would stay due at the same past time.
                             g_alarm = kNever;
                         }}};

// sleepUntil() lets time pass while the server is off. The missed rules run with the next request.
class LifeTest : public ServerTest {
protected:
    void sleepUntil(int weekday, int hour, int minute = 0) {
        World::instance().pass(static_cast<double>(secondsUntil({weekday, hour, minute, 0})));
    }
};

}  // namespace

TEST_F(LifeTest, TimedRulesMissedWhileServerIsOffRunInOrder) {
    command("until 7 13:00");
    g_done.clear();
    // 100 seconds after 13:00:00, hence 13:01:40 below.
    g_alarm = now() + 100;
    sleepUntil(1, 3);
    ask<msg::msgc13520>();
    // The six-hour marks fall at 14:00, 20:00 and 02:00, not at midnight.
    const std::vector<std::pair<std::string, std::string>> expected{
        {"alarm", "Sun 13:01:40"},     {"quarter", "Sun 14:00:00"},    {"quarter", "Sun 20:00:00"},
        {"day's end", "Sun 23:59:59"}, {"week's end", "Sun 23:59:59"}, {"new day", "Mon 00:00:00"},
        {"quarter", "Mon 02:00:00"}};
    EXPECT_EQ(g_done, expected);
}

// Players can still do something in the last second of a day, so the end of the day is handled after it.
TEST_F(LifeTest, DayEndRunsAfterLastSecondOfDay) {
    command("until 2 23:59");
    g_done.clear();
    pass(59);
    EXPECT_TRUE(g_done.empty());
    // Midnight brings two entries, the day's end and the new day.
    pass(1);
    EXPECT_EQ(g_done.size(), 2u);
    EXPECT_EQ(g_done.front().first, "day's end");
}

TEST_F(LifeTest, RulesDoNotRunTwiceWhenClockIsSetBack) {
    command("war 1 4");
    command("war 1 5");
    const auto ends = [] {
        return std::ranges::count(g_done, "war's end", &std::pair<std::string, std::string>::first);
    };
    const int64_t settled = ends(), before = now();
    // The clock falls an hour behind while now() stands still. The 60 minutes below bring the
    // clock back to its old value, but they count in full for the server, so now() ends an hour
    // later.
    Clock::advance(-3600);
    World::instance().runDueRules();
    EXPECT_EQ(now(), before) << "the server time never goes back";
    for (int minute = 0; minute < 60; ++minute) {
        Clock::advance(60);
        World::instance().runDueRules();
    }
    EXPECT_EQ(ends(), settled);
    EXPECT_EQ(now(), before + 3600);
}

TEST_F(LifeTest, LegionPledgeAndWarTeamsAreCompletedWhileServerIsOff) {
    command("post 5");
    command("until 4 16:00");
    sleepUntil(4, 20);
    EXPECT_GT((get<msg::msgs12150, msg::msgc12150>().id()), 0);
    sleepUntil(6, 17);
    // No request comes between the two sleeps, so everything due in both is made up for by the
    // next one.
    sleepUntil(6, 20, 30);
    // The reply is kept in the loop's initializer because team_list() refers into it.
    for (const auto all = get<msg::msgs13520, msg::msgc13520>(); const auto& team : all.team_list())
        EXPECT_EQ(team.member_list_size(), 3) << team.team_id();
}

TEST_F(LifeTest, EmperorReignsSinceEndOfWarWhenServerWasOff) {
    command("until 6 12:00");
    sleepUntil(6, 22);
    // The first request comes at 22:00, but the reign must start when the war ended.
    const auto court = get<msg::msgs13300, msg::msgc13300>();
    EXPECT_EQ(serverdate("%H:%M", court.emperor_info().time()), "21:30");
}

TEST_F(LifeTest, RepeatableWorldContinuesAtItsLastSecond) {
    pass(86400);
    const int64_t stopped = now();
    World::instance().pass(3600);
    World::instance().makeRepeatable();
    EXPECT_EQ(now(), stopped);
}
