/*
 * Tests the life of timed activities, from the server's list through start, updates and end to a
 * new listing, and several screens that depend on it. Small local activities are registered at
 * namespace scope under ids from 901 to 908, and they record what the manager calls on them. The
 * tests push server messages as text and move the clock with wait, so the order of pushes and
 * waits decides which state is seen. Later tests cover the event book, the sign of the relics and
 * numbers at the limits of their types.
 */
#include "Activity/ActivityManager.h"
#include "Buildings/TerrSign.h"
#include "Draws/ActivityHappyTurnDayPanel.h"
#include "EventBook/ActivityTrailerPanel.h"
#include "Player/GamePlayer.h"
#include "platform/ScrollView.h"
#include "proto/Achievement.pb.h"
#include "proto/Activity.pb.h"
#include "proto/Activity1.pb.h"
#include "proto/Player.pb.h"
#include "support/Activities.h"
#include "support/GameTest.h"

namespace {

struct Roulette : ActivityBase, BoxActivity {
    using ActivityBase::ActivityBase;
    std::vector<RewardBox> rewards;
    std::vector<int> asked;
    std::vector<RewardBox> getRewardList() const override { return rewards; }
    void onGetTurnBoxRequest(int boxId) override { asked.push_back(boxId); }
};
constexpr int kReels = 902;
// The object exists before any list from the server, so a test can fetch it by id 902 at once.
const TimedActivity<Roulette> roulettes({kReels});

// One activity object for four ids. It records its calls.
constexpr int kShops = 905;
// Each call leaves one mark in `heard`, in order: "(" for preWork, ")" for work, "?" for a request
// and a digit for setTime. The digit is the id minus 904, so 907 gives 3.
struct Shops : ActivityBase {
    using ActivityBase::ActivityBase;
    std::string heard;
    void preWork() override { heard += "("; }
    void setTime(int64_t start, int64_t end, int activityId) override {
        heard += std::to_string(activityId - kShops + 1);
        ActivityBase::setTime(start, end, activityId);
    }
    void work() override { heard += ")"; }
    void onGetActivityInfoRequest(int) override { heard += "?"; }
};
// With true, the four ids share one object: getActivity(908) and getActivity(905) return the same
// pointer.
const TimedActivity<Shops> shops({905, 906, 907, 908}, true);

// An activity that ends while it handles a reply. It must exist until the handler has finished.
struct Bargain : ActivityBase {
    // The handler moves the end of the activity into the past and only then writes `state`, so the
    // write itself needs the object to be alive. The text is longer than the inline buffer of
    // common strings, which makes the assignment allocate memory.
    explicit Bargain(int id) : ActivityBase(id) { listenReply(&Bargain::onSold); }
    std::string state;
    void onSold(const msg::msgs12018&) {
        setTime(1, 2, getId());
        state = "sold at a price that no short string holds";
    }
};
constexpr int kBargain = 901;
const TimedActivity<Bargain> bargains({kBargain});

// Writes what it hears as a string: "+" and the id for a start, "-" and the id for an end, "." for
// an update. Comparing the string checks number and order at once.
struct Witness final : ActivityObserver {
    std::string heard;
    void onActivityStart(int id) override { heard += "+" + std::to_string(id); }
    void onActivityEnded(int id) override { heard += "-" + std::to_string(id); }
    void onUpdateActivity(int) override { heard += "."; }
};

}  // namespace

TEST_F(GameTest, RewardBoxPanelListsReadyBoxesFirst) {
    using enum RewardBox::State;
    auto& roulette = *NewActivityManager::instance().getActivity<Roulette>(kReels);
    // One box is open, two are locked and two are closed. The panel shows them in that order and
    // by id within a state: 3, then 1 5, then 2 4.
    roulette.rewards = {{1, kLock, {}, 10}, {2, kClose}, {3, kOpen, {{101, 5}}, 30}, {4, kClose}, {5, kLock}};
    auto& panel = scene().openDialog<ActivityHappyTurnDayPanel>({.activityId = kReels});
    const auto order = [&panel] {
        std::string ids;
        for (const auto& row : panel.need<ScrollView>("scrollView").getItems())
            ids += std::to_string(dynamic_cast<RewardBoxView&>(*row).getBox().id);
        return ids;
    };
    EXPECT_EQ(order(), "31524");
    tap(panel, "scrollView.scrollNode0.button");
    // The second row holds box 1, which is locked, so this tap must add nothing to `asked`.
    tap(panel, "scrollView.scrollNode1.button");
    EXPECT_EQ(roulette.asked, std::vector<int>{3});

    roulette.rewards[2].state = kClose;
    roulette.boxes().notifyObservers(&RewardBoxObserver::onGetTurnBox);
    EXPECT_EQ(order(), "15234");
    EXPECT_TRUE(isShown(panel, "scrollView.scrollNode3.yilingqu"));
    EXPECT_FALSE(isShown(panel, "scrollView.scrollNode3.button"));
}

// Follows one activity through waiting, running, ended and listed again. Id 906 runs from second 2
// to second 4, and the waits stop at 3.5 and 6.5. Events carry 905, the first id of the group,
// although the list named 906.
TEST_F(GameTest, EndedActivityIsRemovedUntilListedAgain) {
    NewActivityManager& manager = NewActivityManager::instance();
    Witness witness, own;
    manager.addObserver(witness);
    manager.getActivity(905)->addObserver(own);
    push<msg::msgs12009>(listed(906, kNow + 2, kNow + 4));
    EXPECT_EQ(witness.heard, "");
    EXPECT_EQ(manager.getActivity(908), manager.getActivity(905));
    wait(3.5f);
    // The manager's observer hears only the start, while the observer on the activity itself also
    // hears the updates.
    EXPECT_EQ(std::pair(witness.heard, own.heard), std::pair(std::string("+905"), std::string("+905..")));
    wait(3);
    EXPECT_EQ(witness.heard, "+905-905");
    EXPECT_EQ(own.heard, "+905...-905");
    EXPECT_EQ(manager.getActivity(906), nullptr);

    push<msg::msgs12009>(listed(907, kNow, kNow + 5));  // activity 907 has ended before the list arrives
    EXPECT_EQ(manager.getActivity(907), nullptr);
    // Both ids arrive in one message, to show that work runs once after the last of them and not
    // once for each.
    push<msg::msgs12009>(listed(907, kNow, kNow + 50) + listed(908, kNow, kNow + 50));
    ASSERT_NE(manager.getActivity<Shops>(907), nullptr);
    // The record starts empty, so this is a new object. Each listed id sets its time and sends a
    // request, giving "3?" and "4?", and work closes the record.
    EXPECT_EQ(manager.getActivity<Shops>(907)->heard, "3?4?)");
    manager.removeObserver(witness);
}

TEST_F(GameTest, ActivityCanEndWhileItHandlesReply) {
    push<msg::msgs12009>(listed(kBargain, kNow - 9, kNow + 900));
    const auto* bargain = NewActivityManager::instance().getActivity<Bargain>(kBargain);
    ASSERT_NE(bargain, nullptr);
    push<msg::msgs12018>("activity_id: 901");
    EXPECT_EQ(NewActivityManager::instance().getActivity(kBargain), nullptr);
    EXPECT_EQ(bargain->state, "sold at a price that no short string holds");
}

// Has no expectations of its own: it drives the lowest and then the highest values through the
// handlers and draws a frame. `whole` holds the limits of 32 bits and `time` those of 64 bits.
TEST_F(GameTest, ActivitiesAcceptExtremeNumbers) {
    push<msg::msgs12009>(listed(1) + listed(31) + listed(55) + listed(114));
    push<msg::msgs11900>("achievement { type: 13 progress_list { type: 13 id: 1 state: 2 } }");
    for (const auto& [whole, time] : {std::pair(std::to_string(INT32_MIN), std::to_string(INT64_MIN)),
                                      std::pair(std::to_string(INT32_MAX), std::to_string(INT64_MAX))}) {
        push<msg::msgs12000>("activity_id: 1 pay_list { pay_id: 1 pay_time: " + time + " }");
        push<msg::msgs12029>("activity_id: 31 reward_list: " + whole);
        push<msg::msgs12047>("mission_id: 1 times: " + time);
        scene().openDialog("Achieve.LimitedTimePreferentialPanel");
        push<msg::msgs11912>("decreearg { decree_jifen: " + whole + " finish_task_num: " + whole + " refresh_time: " +
                             time + " cur_mission: 1 self_mission_list { id: 1 time: " + time + " } }");
        push<msg::msgs11902>("type: 17 id: 1");
        push<msg::msgs10200>("id: 1 name: 'a' total_recharge_num: " + time + " last_recharge_num: " + time);
        push<msg::msgs10205>("id: 1 buy_diamondNum: 60 total_recharge_num: " + time);
        // Leaves out the total directly after an extreme one, so the step between two totals is
        // extreme too.
        push<msg::msgs10205>("id: 1 buy_diamondNum: 60");
        frame();
    }
}

TEST_F(GameTest, EventBookShowsWarWhileItIsAnnounced) {
    using enum ActTrailerState;
    // Static, so that the lambda below can read it without a capture and sees each new value.
    static std::pair<int64_t, int64_t> announced;
    const TrailerWindow window("probe", [] { return announced; });
    EventListConfig row;
    row.etype = EventListConfig::kWar;
    const auto stateOf = [&row](const std::string& check) {
        // The check stays in `row` after the call, so the later getLeftTime still uses "probe".
        row.interval_check = check;
        return ActivityTrailer(row).getState();
    };
    EXPECT_EQ(stateOf("unknown"), kInvalid);
    announced = {kNow + 5, kNow + 9};
    EXPECT_EQ(stateOf("probe"), kNotOpen);
    announced = {kNow - 5, kNow + 9};
    EXPECT_EQ(stateOf("probe"), kUpdating);
    // Left time counts to the end of the window: kNow + 9 is 9 seconds away.
    EXPECT_EQ(ActivityTrailer(row).getLeftTime(), 9);
    announced = {kNow - 9, kNow - 5};
    EXPECT_EQ(stateOf("probe"), kInvalid);
}

// An empty refusal means that the sign lets the player in. The expedition runs from second 2 to
// second 4, so the two waits land inside and after it.
TEST_F(GameTest, RelicsSignSaysWhenExpeditionOpens) {
    const auto refusal = [] { return TerrSign::find("YiJi")->refusal(); };
    EXPECT_EQ(refusal(), "活动未开启");
    push<msg::msgs12009>(listed(NewActivityType::kExpedition, kNow + 2, kNow + 4));
    EXPECT_EQ(refusal(), "今日06:13开启，敬请期待");
    wait(3.5f);
    EXPECT_EQ(refusal(), "");
    EXPECT_EQ(NewActivityManager::instance().getActivity(NewActivityType::kExpedition)->getPanelName(),
              "Expedition.ExpeditionPanel");
    wait(3);
    EXPECT_EQ(refusal(), "活动未开启");
}

TEST_F(GameTest, EventBookCountsDownToServerMerge) {
    const auto tabs = [] {
        std::string ids;
        for (const ActivityTrailer& entry : ActivityTrailer::getList()) ids += std::to_string(entry.getId()) + " ";
        return ids;
    };
    EXPECT_EQ(tabs(), "5 6 7 ");
    // The servers merge in one day, one hour, one minute and one second.
    push<msg::msgs10202>("cur_time: 1700000000000 merge_server_time: 1700090061");
    // Entry 1 appears only once a time for the merge is known.
    EXPECT_EQ(tabs(), "1 5 6 7 ");
    auto& panel = scene().openDialog<ActivityTrailerPanel>();
    const auto digits = [&](const std::string& unit) {
        const std::string place = "page.event1.time." + unit;
        return textOf(panel, place + ".bg1.num") + textOf(panel, place + ".bg2.num");
    };
    // cur_time is in milliseconds and merge_server_time in seconds. The difference is 90061 =
    // 86400 + 3600 + 60 + 1, which gives 01 in each of the four fields.
    EXPECT_EQ(digits("day") + digits("hour") + digits("mine") + digits("second"), "01010101");
    wait(2.1f);
    // After two full seconds 90059 are left: one day, one hour, no minutes and 59 seconds.
    EXPECT_EQ(digits("mine") + digits("second"), "0059");
    EXPECT_EQ(textOf(panel, "page.event1.guize_title"), "跨服争霸介绍");
    tap(panel, "tabs.act7");
    EXPECT_EQ(textOf(panel, "page.event7.guize_title"), "活动介绍");
}
