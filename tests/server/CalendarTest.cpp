/*
 * Moves the server's clock over days and weeks and checks when activities, rankings and seasons
 * begin, end and pay. Two counts of days matter here. Repeated activities and seasons follow the
 * age of the server, while the rankings of the first two weeks follow the age of the lord, who
 * starts on server day 4. Rewards arrive as letters that are found by their title, and several
 * tests also check that nothing arrives a day too early.
 */
#include "Calendar.h"

#include "ServerTables.h"
#include "ServerTest.h"
#include "Util/ServerDate.h"
#include "activities/Activities.h"
#include "contests/Tier.h"
#include "items/Items.h"
#include "proto/Activity1.pb.h"
#include "proto/Group1.pb.h"
#include "proto/Match.pb.h"
#include "proto/Rank.pb.h"

namespace {

// The server opened on a Monday, and the lord was created three days later.
class CalendarTest : public ServerTest {
protected:
    CalendarTest() { command("level 30"); }
    void passDays(int days) {
        while (days-- > 0) pass(static_cast<double>(kDaySeconds));
    }
    // The opening day counts as day 1, so a server that opened three days ago is on day 4.
    int serverDayOfAge() { return static_cast<int>(serverDayNow() - serverDay(World::instance().openTime)) + 1; }
    // If the day has already been reached, the difference is zero or negative and no time passes.
    // The clock can't be turned back this way.
    void passToServerDay(int day) { passDays(day - serverDayOfAge()); }
};

}  // namespace

TEST_F(CalendarTest, RecurrenceReturnsLatestTurnThatHasBegun) {
    constexpr int64_t kFirst = 1'000 * kDaySeconds;
    // The first activity lasts 7 days and begins again every 21 days. The second has no interval
    // and so has a single turn.
    const Recurrence weekly{.first = kFirst, .days = 7, .every = 21}, once{.first = kFirst, .days = 7};
    EXPECT_FALSE(weekly.at(kFirst - 1));
    const struct {
        int day, turn, begin;
    } kCases[] = {{0, 1, 0}, {20, 1, 0}, {21, 2, 21}, {70, 4, 63}};
    for (const auto& [day, turn, begin] : kCases) {
        SCOPED_TRACE(day);
        const auto latest = weekly.at(kFirst + day * kDaySeconds);
        EXPECT_EQ(latest->number, turn);
        EXPECT_EQ(latest->begin, kFirst + begin * kDaySeconds);
        // The end is the last second that belongs to the turn, hence the - 1.
        EXPECT_EQ(latest->end, latest->begin + 7 * kDaySeconds - 1);
        EXPECT_EQ(once.at(kFirst + day * kDaySeconds)->begin, kFirst);
    }
}

TEST_F(CalendarTest, RepeatedActivityResetsTakenRewards) {
    constexpr int kWheel = 43, kSpring = 19;
    EXPECT_TRUE(isRunning(player, kWheel));
    // Marks a reward as taken. The mark must outlast the end of the activity and disappear only
    // when the next turn begins.
    claimedRowsOf(player, kWheel).insert(1);
    EXPECT_FALSE(isRunning(player, kSpring));
    passToServerDay(8);
    EXPECT_FALSE(isRunning(player, kWheel));
    EXPECT_EQ(claimedRowsOf(player, kWheel).size(), 1u);  // kept until the activity begins again
    passToServerDay(15);
    EXPECT_TRUE(isRunning(player, kSpring));
    EXPECT_EQ(activityDay(player, kSpring), 1);
    passToServerDay(22);
    EXPECT_FALSE(isRunning(player, kSpring));
    EXPECT_TRUE(isRunning(player, kWheel));
    EXPECT_TRUE(claimedRowsOf(player, kWheel).empty());
    // A lord below the required level doesn't have the activity.
    command("level 9");
    EXPECT_FALSE(isRunning(player, kWheel));
}

TEST_F(CalendarTest, EveryActivityInCalendarTakesPlace) {
    command("level 100");
    passToServerDay(30);
    // The clock stands at day 30 so that every row has had its turn. A window is enough here, and
    // the activity needn't be running.
    for (const ActivityCalendarConfig& row : ActivityCalendarConfig::rows())
        EXPECT_TRUE(windowOf(player, row.id)) << row.name;
    // Activity 123 needs a merger of servers, and activity 121 is for newcomers.
    EXPECT_FALSE(windowOf(player, 123));
    command("merged 3");
    EXPECT_EQ(activityDay(player, 123), 3);
    EXPECT_FALSE(windowOf(player, 121));
    command("newcomer");
    EXPECT_TRUE(isRunning(player, 121));
}

TEST_F(CalendarTest, ShopsOpenOnTheirOwnEvenings) {
    // 西域游商 on one of its days, and 武道商店 on all four
    const std::pair<int, const char*> evenings[] = {{102, "2 20:00-20:30"},
                                                    {105, "3 20:30-23:30"},
                                                    {106, "5 20:30-23:30"},
                                                    {107, "6 20:30-23:30"},
                                                    {108, "7 20:30-23:30"}};
    for (const auto& [id, evening] : evenings) {
        const auto window = windowOf(player, id);
        // Joins the weekday and time of the beginning with the time of the end. %u gives 1 for
        // Monday to 7 for Sunday, so "2 20:00-20:30" is a Tuesday.
        EXPECT_EQ(serverdate("%u %H:%M", window->begin) + serverdate("-%H:%M", window->end), evening) << id;
    }
}

TEST_F(CalendarTest, RankingsArePaidOnceAfterFirstWeek) {
    setItems(Item::diamond, 1'300'000);
    // A result of 0 means that the payment succeeded. Without it the lord would have no place in
    // the ranking of spending.
    EXPECT_EQ(spend(player, {{Item::diamond, 1'300'000}}), 0);
    constexpr int kArmour = 35015;
    setTier(player, kHighestTier);
    // The week counts from the creation of the lord. Six days later it is server day 10, so the
    // server's own first week is already over, but nothing has been paid yet.
    passDays(6);
    EXPECT_EQ(lettersBrought("消费排行", Item::diamond), 0);
    EXPECT_EQ(lettersBrought("权御天下", kArmour), 0);
    // The second round expects the same totals as the first, which proves that the rewards aren't
    // paid again on the next day.
    for (const char* day : {"the last day", "the day after"}) {
        passDays(1);
        EXPECT_EQ(lettersBrought("消费排行", Item::diamond), 1'000'000) << day;  // for the first place
        EXPECT_EQ(lettersBrought("权御天下", kArmour), 1) << day;
    }
}

TEST_F(CalendarTest, MembersAreRewardedForPlaceOfTheirLegionAfterFirstWeek) {
    constexpr int kContribution = 127;
    command("post 5");
    passDays(6);
    EXPECT_TRUE(letters("军团有礼").empty());
    passDays(1);
    const int64_t brought = lettersBrought("军团有礼", kContribution);
    const auto gifts = letters("军团有礼");
    ASSERT_EQ(gifts.size(), 1u);
    const int place = get<msg::msgs11600, msg::msgc11600>("type: 4 start_index: 1 end_index: 1").self_rank();
    EXPECT_TRUE(has(gifts[0].text(), "第" + std::to_string(place) + "，"));
    // Places from the fourth on share the last entry, because min(place, 4) - 1 never goes above
    // index 3. Second place, for example, brings 2000 + 300 = 2300. The place must be at least 1.
    constexpr int kForPlaces[] = {3000, 2000, 1500, 800}, kForAll = 300;
    EXPECT_EQ(brought, kForPlaces[std::min(place, 4) - 1] + kForAll);
}

TEST_F(CalendarTest, SumsOfComputerLordsGrowUntilActivityEnds) {
    command("level 70");
    const auto spent = [this] { return get<msg::msgs12052, msg::msgc12052>("activity_id: 66").info_list(0).value(); };
    const auto prayed = [this] { return get<msg::msgs12056, msg::msgc12056>().rank_role_list(0).value(); };
    // The sum grows by one seventh a day, and the first day already counts. Integer division makes
    // this 171428. After six more days the sum is complete and no longer changes.
    EXPECT_EQ(spent(), 1'200'000 / 7);
    passDays(6);
    EXPECT_EQ(spent(), 1'200'000);
    passToServerDay(15);
    EXPECT_EQ(spent(), 1'200'000);
    // Here 8 of 14 days have counted: 780 × 8 / 14 gives 445 in whole numbers, and with the base
    // of 30 the value is 475.
    EXPECT_EQ(prayed(), 30 + 780 * 8 / 14);
}

TEST_F(CalendarTest, RankingPaysFirstPlaceToOnlyOnePlayer) {
    Player& other = meet("关云长", 30);
    // The weeks of a lord start with his creation, so both lords need the same time to compete in
    // the same rankings.
    other.role().info.set_role_create_time(player.role().info.role_create_time());
    for (Player* each : {&player, &other}) {
        // Both lords get and spend equal amounts, so the values alone can't decide the order.
        // Still only one of them may take first place.
        giveItems(*each, {{Item::diamond, 1'300'000}, {277, 200}});
        EXPECT_EQ(spend(*each, {{Item::diamond, 1'300'000}}), 0);
    }
    passDays(7);
    EXPECT_EQ(lettersBrought("消费排行", Item::diamond), 1'000'000);
    EXPECT_TRUE(has(askAs<msg::msgc12048>(other), "happy_rank: 2"));
    passDays(7);
    EXPECT_EQ(lettersBrought("士气排行", Item::diamond), 1000);
}

TEST_F(CalendarTest, PlayerIsAheadOfComputerLordWithSameValue) {
    constexpr const char* kByTier = "activity_id: 68";
    const auto leader = [this] { return get<msg::msgs12051, msg::msgc12051>(kByTier); };
    player.role().info.set_name("Liu Bei");
    command("tier 1");
    EXPECT_NE(leader().name(), "Liu Bei");
    // The leader's value is read before the command runs, so the player gets exactly the same tier
    // and the tie has to be decided in his favour.
    command("tier " + std::to_string(leader().value()));
    EXPECT_EQ(leader().name(), "Liu Bei") << leader().value();
}

TEST_F(CalendarTest, SecondWeekPaysLeaderOfEachDay) {
    const auto leader = [this](int ranking) {
        return get<msg::msgs12051, msg::msgc12051>("activity_id: " + std::to_string(ranking));
    };
    EXPECT_EQ(leader(5701).err_code(), 1);
    // Nine days after his creation the lord is in his tenth day, which is the third day of the
    // second week.
    passDays(9);                            // the third day ranks recruits
    EXPECT_EQ(leader(5704).err_code(), 1);  // the ranking of the next day
    EXPECT_GT(leader(5703).value(), 0);
    EXPECT_NE(leader(5703).name(), player.role().info.name());
    // The count of 1000 puts the player ahead of the computer lord who led until now. The ranking
    // is read again one second later.
    countMission(player, ProgressType::kHeroRecruited, 0, 1000);
    pass(1);
    EXPECT_EQ(leader(5703).name(), player.role().info.name());
    EXPECT_EQ(leader(5703).value(), 1000);
    passDays(1);
    EXPECT_EQ(lettersBrought("招募武将", Item::diamond), 200);
    // At the end of the week, lords are ranked by their tokens.
    setItems(277, 200);
    // With the nine days and the one day before, this makes 14 days, the end of the second week.
    passDays(4);
    EXPECT_EQ(lettersBrought("士气排行", Item::diamond), 1000);
    EXPECT_EQ(lettersBrought("封地升级", Item::diamond), 0);  // another lord led this ranking
}

// The client shows the date on which the season ends. So the season must end on its last day and not at the next
// midnight.
TEST_F(CalendarTest, EndTimeOfSeasonIsOnItsLastDay) {
    command("post 5");
    const auto lastDays = [this](int serverDay) {
        // The command takes the number of days since the opening, which is one less than the
        // server day. The next line confirms this.
        command("opened " + std::to_string(serverDay - 1));
        EXPECT_EQ(serverDayOfAge(), serverDay);
        // The parameter serverDay hides the function of the same name, so the function needs the
        // leading colons. The result is the number of days left, and an end at the next midnight
        // would give 1 instead of 0 on the last day.
        return std::pair(::serverDay(get<msg::msgs11200, msg::msgc11200>().season_end_time()) - serverDayNow(),
                         ::serverDay(get<msg::msgs12146, msg::msgc12146>().end_time()) - serverDayNow());
    };
    // The first period lasts 30 days and the second 90. On day 30 they have 0 and 60 days left,
    // both end on day 90, and on day 91 both start again.
    EXPECT_EQ(lastDays(30), std::pair(int64_t{0}, int64_t{60}));
    EXPECT_EQ(lastDays(90), std::pair(int64_t{0}, int64_t{0}));
    EXPECT_EQ(lastDays(91), std::pair(int64_t{29}, int64_t{89}));
}

TEST_F(CalendarTest, SeasonEndPaysRewardAndStartsNextSeason) {
    const auto info = [this] { return get<msg::msgs11200, msg::msgc11200>(); };
    command("tier 8");
    const auto first = info();
    passDays(3);
    EXPECT_EQ(info().season_end_time(), first.season_end_time());
    // Falling to a lower tier during the season doesn't lower the season's best tier, which
    // decides the reward: 8 × 50 = 400 diamonds.
    command("tier 7");
    EXPECT_EQ(info().season_max_rank_level(), 8);
    passToServerDay(31);
    EXPECT_EQ(lettersBrought("赛季奖励", Item::diamond), 8 * 50);
    const auto next = info();
    EXPECT_EQ(next.season_num(), first.season_num() + 1);
    // The new season begins with the current tier 7 as its best, while the best tier over all
    // seasons stays 8.
    EXPECT_EQ(next.season_max_rank_level(), 7);
    EXPECT_EQ(next.max_rank_level(), 8);
    EXPECT_EQ(next.season_end_time(), first.season_end_time() + 30 * kDaySeconds);
}
