/*
 * Checks that rewards which a lord earned but didn't take reach him by mail, under the title 奖励补发,
 * or are exchanged once their time is over. The parameterized test sends each row of a table along
 * the same path: its steps earn a reward, days pass, and the letters and the bag are compared on
 * both sides of the deadline. Steps are plain text, so a new case needs only a new row. The
 * separate tests cover what a row can't express: two lords side by side, tokens that are turned
 * into prizes, and mail that would arrive even without the donation.
 */
#include <google/protobuf/descriptor.h>

#include <sstream>

#include "People.h"
#include "ServerTest.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "items/Items.h"
#include "proto/Activity.pb.h"
#include "proto/Group.pb.h"

namespace {

// Repeats one step for rewards that need the same action several times: times(12, "finish 5")
// gives twelve equal entries, which the test passes to take() one by one.
std::vector<std::string> times(int count, std::string step) {
    return std::vector<std::string>(static_cast<size_t>(count), std::move(step));
}

// Something that a lord buys or earns, and the items that are mailed if he doesn't take them in time.
struct Purchase {
    const char* name;
    std::vector<std::string> steps;  // requests with their numbers, and developers' commands
    // The days count from the last step: after days - 1 nothing may have come, after days
    // everything.
    int days, item;
    int64_t count;
    bool isDaily = false;  // brings the items again the next day
};
void PrintTo(const Purchase& purchase, std::ostream* out) { *out << purchase.name; }  // for messages of failed tests

// Googletest builds a new fixture for each row, so the commands of the constructor run again
// before the steps of every row. A row may overrule them, as Beasts does with "level 70".
class UnclaimedTest : public ServerTest, public testing::WithParamInterface<Purchase> {
protected:
    UnclaimedTest() {
        command("level 60");
        command("stories 3");
        setItems(Item::diamond, 2'000'000);
    }
    // Tells the two kinds of steps apart by their first word. "recharge 27" doesn't begin with a
    // number and is run as a command; "12053 draw_times: 10" becomes a msg.msgc12053 whose
    // draw_times is 10. So no command may begin with a digit. A failed ASSERT leaves only this
    // method, and the test goes on with the next step.
    void take(const std::string& step) {
        std::istringstream words(step);
        int number = 0;
        if (!(words >> number)) {
            EXPECT_FALSE(has(command(step), "err_code")) << step;
            return;
        }
        // The type is known only at run time, so it is looked up by its full name. An unknown
        // number gives null, which must be caught before GetPrototype() uses it.
        const auto* type = google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName(
            "msg.msgc" + std::to_string(number));
        ASSERT_TRUE(type) << step;
        const std::unique_ptr<google::protobuf::Message> request(
            google::protobuf::MessageFactory::generated_factory()->GetPrototype(type)->New());
        // Takes the rest of the step. After "12045" nothing is left, and the empty text gives a
        // message without fields.
        std::string fields;
        std::getline(words, fields);
        ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(fields, request.get())) << step;
        // The loop below examines every text, so the replies to earlier steps must be gone by
        // then.
        clearReceived();
        Rules::handle(player, number, request->SerializeAsString());
        for (const std::string& text : player.texts) EXPECT_FALSE(text.starts_with("err_code")) << step << ": " << text;
    }
    // Lets each day pass by a call of its own. For rows with one day, the first call gets 0 and
    // does nothing.
    void passDays(int days) {
        while (days-- > 0) pass(86400);
    }
};

}  // namespace

// Brackets the deadline. With days = 4, nothing has come after three days, the whole count after
// the fourth, and no more after the fifth. A daily row such as GroupBuy brings 4 after one day and
// 8 after two.
TEST_P(UnclaimedTest, RewardIsMailedWhenItsTimeIsOver) {
    const Purchase& purchase = GetParam();
    const auto brought = [&] { return lettersBrought("奖励补发", purchase.item); };
    for (const std::string& step : purchase.steps) take(step);
    // Counted after the steps, so that items which the steps themselves bring aren't mistaken for
    // a reward that went into the bag.
    const int64_t held = countOf(player, purchase.item);
    passDays(purchase.days - 1);
    EXPECT_EQ(brought(), 0);
    passDays(1);
    EXPECT_EQ(brought(), purchase.count);
    EXPECT_EQ(countOf(player, purchase.item), held) << "the items must stay in the mail";
    passDays(1);
    EXPECT_EQ(brought(), purchase.isDaily ? 2 * purchase.count : purchase.count);
}

// The numbers after the steps are days, item and count. The names become the names of the tests,
// so they must be unique and may contain no blanks.
INSTANTIATE_TEST_SUITE_P(
    , UnclaimedTest,
    testing::Values(
        Purchase{"DayPack", {"recharge 27"}, 1, 112, 270},
        Purchase{"DayPacks", {"recharge 30", "recharge 31"}, 1, 137, 750},
        Purchase{"WeekPack", {"recharge 82"}, 4, 112, 100},
        Purchase{"SinglePayment", {"activity 20 1", "recharge 11"}, 1, 137, 200},
        Purchase{"PaymentOfADay", {"recharge 4"}, 1, 116, 200},
        Purchase{"PaymentsInARow", {"activity 31 1", "recharge 1"}, 7, 215, 1},
        Purchase{"PaymentOfASeason",
                 {"activity 116 30", "recharge 11", "recharge 11", "recharge 11", "recharge 11"},
                 1,
                 121,
                 200},
        Purchase{"Decree", {"activity 114 1", "tier 8", "recharge 52"}, 30, 115, 10},
        Purchase{"SpringBox", {"activity 53 6", "12042 activity_id: 53 reward_id: 4"}, 2, 113, 210},
        Purchase{"SpringBlessing",
                 {"activity 54 7", "give 9003 10", "12045", "12045", "12045", "12045", "12045", "12045"},
                 1,
                 116,
                 40},
        Purchase{"Roulette", {"activity 46 1", "12039 activity_id: 46 draw_times: 10"}, 1, 348, 30},
        Purchase{"Beasts",
                 {"level 70", "activity 112 7", "12053 draw_times: 10", "12053 draw_times: 10", "12053 draw_times: 10"},
                 1,
                 295,
                 5},
        Purchase{"RedHeroes", {"activity 113 7", "12062 draw_times: 10"}, 1, 121, 20},
        Purchase{"SpentDiamonds", {"activity 70 7", "11802 type: 4 country_id: 1"}, 1, 113, 70},
        Purchase{"SecondWeek", {"activity 58 7", "give 277 10", "give 278 5", "recharge 2"}, 1, 116, 60 + 40},
        Purchase{"Recruiting", {"11802 type: 4 country_id: 1"}, 1, 121, 10},
        Purchase{"Merit", times(10, "finish 7"), 1, 104, 40}, Purchase{"Vitality", times(12, "finish 5"), 1, 2004, 10},
        Purchase{"VitalityOfAWeek", times(12, "finish 5"), 4, 118, 2},
        Purchase{"Prestige", times(12, "finish 10"), 4, 176, 270},
        Purchase{"LegionMissions", {"post 5", "finish 8", "finish 8", "finish 8", "finish 8"}, 1, 128, 1},
        Purchase{"ChallengesOfADay", times(5, "12605 stage_id: 1"), 1, 105, 40'000},
        Purchase{"PeakFights", {"peak_fights 1"}, 1, 161, 5},
        Purchase{"PeakFightsOfAWeek", {"peak_fights 50"}, 4, 1009, 2},
        Purchase{"RelicsOfAWeek", {"give 9013 1", "14903 item_id: 9013 target: 11"}, 4, 9012, 1},
        Purchase{"SpendingOfAllPlayers", {"activity 36 7"}, 1, 151, 50},
        Purchase{"GroupBuy", {"activity 8 1"}, 1, 1011, 4, true},
        Purchase{"MonthlyCard", {"recharge 10"}, 1, 102, 46'000, true},
        Purchase{"WarTower", {"recharge 53"}, 1, 345, 2, true}),
    [](const auto& info) { return info.param.name; });

// One of the two players is offline from the first day of the activity on. They compete in the ranking.
TEST_F(ServerTest, UnclaimedTokensCountForRankingAndExchanges) {
    constexpr int kToken = 277, kOtherToken = 278, kDearest = 1011;
    command("level 30");
    Player& other = meet("关云长", 30);
    // Both lords get the same age, so that whatever depends on the creation time runs in step for
    // them.
    other.role().info.set_role_create_time(player.role().info.role_create_time());
    for (int day = 1; day <= 7; ++day) pass(86400);
    command("recharge 11");
    countMission(player, ProgressType::kBuildingWork, 0, 14);
    countMission(player, ProgressType::kStageWon, 0, 10);  // together with the buildings, nine tasks
    countMission(other, ProgressType::kBuildingWork, 0, 14);
    countMission(other, ProgressType::kStageWon, 0, 20);  // together with the buildings, eleven tasks
    // Fetched while the role can still be reached through other. enter() needs it at the end.
    const auto away = findRole(other.role().id);
    other.leave();
    EXPECT_EQ(countOf(player, kToken), 0);
    pass(86400);
    EXPECT_GT(countOf(player, kToken), 0)
        << "tokens of the first day must be in the bag, because its tasks can't be claimed any more";
    const auto mails = letters("奖励补发");
    EXPECT_TRUE(std::ranges::any_of(mails, [](const msg::msgmail& mail) {
        return has(mail.text(), "次周目标、欢乐锦球（已计入活动）、狂欢锦球（已计入活动）");
    }));
    for (int day = 9; day < 14; ++day) pass(86400);
    const int64_t before = lettersBrought("奖励补发", kDearest);
    pass(86400);
    // Five tokens for each task: 9 * 5 = 45 here, and 11 * 5 = 55 for the other lord.
    EXPECT_EQ(countOf(player, kToken), 45);
    EXPECT_EQ(lettersBrought("奖励补发", kToken), 0);
    // Nine tasks and four gifts bring 135 of the other tokens. The server exchanges them for two items at 50, one at 20
    // and one at 10.
    EXPECT_EQ(lettersBrought("奖励补发", kOtherToken), 0);
    // 135 - 2 * 50 - 20 - 10 = 5, a rest that buys nothing more.
    EXPECT_EQ(countOf(player, kOtherToken), 5);
    EXPECT_EQ(lettersBrought("奖励补发", kDearest) - before, 2);
    EXPECT_TRUE(has(letters("士气排行").at(0).text(), "第8"))
        << "six computer-controlled lords and the other player are ahead";
    other.enter(away);
    EXPECT_EQ(countOf(other, kToken), 55);
}

TEST_F(ServerTest, UnusedTalliesAreExchangedForBestPrize) {
    constexpr int kTally = 9181, kZhaoYun = 10005, kRedHero = 1045, kCheaper = 32005;
    Player &lord = meet("关云长", 30), &other = meet("张翼德", 30);
    for (Player* one : {&lord, &other}) {
        one->role().info.set_role_create_time(now());
        countMission(*one, ProgressType::kStageWon, 0, 10);  // a task that brings four tallies
    }
    // 36 + 4 = 40 is exactly the price of the best prize. The other lord has 34 + 4 = 38 and must
    // get something else.
    giveItems(lord, {{kTally, 36}});
    giveItems(other, {{kTally, 34}});  // with the four from the task, two fewer than the best prize costs
    const auto bringing = [](const Player& who, int item) {
        return std::ranges::count_if(lettersOf(who, "奖励补发"), [item](const msg::msgmail& letter) {
            return has(letter.text(), "开服目标") &&
                   findIn(letter.reward_list(), item, &msg::msgitemreward::id) != nullptr;
        });
    };
    // Nothing may come before the end. The loop then repeats its checks a day later, because a
    // second settlement must not send the prizes again.
    pass(6 * 86400);
    EXPECT_EQ(bringing(lord, kZhaoYun), 0);
    for (const int days : {2, 1}) {  // as if the server had been off at the end of the activity
        pass(days * 86400);
        EXPECT_EQ(bringing(lord, kZhaoYun), 1);
        EXPECT_EQ(bringing(lord, kCheaper) + bringing(lord, kTally), 0);
        EXPECT_EQ(bringing(other, kRedHero), 1);
        EXPECT_EQ(countOf(lord, kTally), 0);
    }
}

TEST_F(ServerTest, UnclaimedDonationBoxesAreMailed) {
    constexpr int kContribution = 127, kLowestBox = 500;
    command("level 60");
    command("post 5");
    setItems(Item::diamond, 20'000);
    pass(86400);
    // What a day brings without a donation. If that were 100, the total after the second day would
    // have to be at least 2 * 100 + 500 = 700.
    const int64_t usual = lettersBrought("奖励补发", kContribution);
    ask<msg::msgc12118>("type: 3");
    pass(86400);
    EXPECT_GE(lettersBrought("奖励补发", kContribution), 2 * usual + kLowestBox)
        << "the mail must contain the items of the donation boxes";
}
