/*
 * Checks the activity hall, its pages, its red dots and the rows behind them, with the tests
 * acting as the server. A pushed list decides which activities exist and when they run; the client
 * then requests the details of running ones, and replies set the state of their rows, from which
 * buttons, tabs and red dots follow. Because that chain starts with the list, tests set the level
 * and push a list before they open a panel or read an activity. The last tests skip the server and
 * build single rows, boxes and groups directly to check how conditions become states.
 */
#include "Activity/ActivityBaseUI.h"
#include "Activity/ActivityPanel.h"
#include "Activity/ActivityRows.h"
#include "Activity/ActivitySeparatedPanel.h"
#include "Festivals/ActivityFestivalPanel.h"
#include "Home/MenuBtnStore.h"
#include "Item/ItemRow.h"
#include "Player/GamePlayer.h"
#include "RedDot/RedDotManager.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/ScrollView.h"
#include "proto/Achievement.pb.h"
#include "proto/Activity.pb.h"
#include "proto/Activity1.pb.h"
#include "proto/Player.pb.h"
#include "shared/activities/QueueTables.h"
#include "shared/lord/PlayerAttr.h"
#include "support/Activities.h"
#include "support/GameTest.h"

namespace {

// The message texts repeat these ids as plain numbers, for example `activity_id: 6` for
// `kUplevel`, so a changed constant needs the same change in the strings.
constexpr int kTotalPay = 4, kDaily = 5, kUplevel = 6, kGroupBuy = 8, kConsumption = 36, kPhoneCard = 80;

class ActivityTest : public GameTest {
protected:
    void setLevel(int level) { GamePlayer::instance().mofifyPlayerAttr(PlayerAttr::level, level); }
    // The lookup is dereferenced without a check, so `id` must belong to an activity that the
    // manager holds.
    ActivityQueueBaseModel& activity(int id) { return *ActivityManager::instance().getQueueById(id); }
    // Pushes the list of activities, and ignores the requests that the client then sends.
    void list(const std::string& entries) {
        push<msg::msgs12009>(entries);
        link().sent.clear();
    }
    // Removes all requests that the client has sent. Returns the numbers of those for activities.
    std::string asked() {
        std::string commands;
        for (const FakeLink::Sent& sent : std::exchange(link().sent, {})) {
            // Integer division keeps the commands 12000 to 12099: 12009 / 100 is 120, while 10201
            // / 100 is 102.
            if (sent.command / 100 == 120) commands += std::to_string(sent.command) + " ";
        }
        return commands;
    }
    // Returns the ids in display order, each followed by a space. A hall without a list of
    // activities gives an empty string, the same as an empty hall.
    std::string hall(ActFreshMode mode) {
        std::string ids;
        const auto activities = ActivityManager::instance().getActivityOrderList(mode);
        for (const ActivityBase* each : activities.value_or(std::vector<ActivityBase*>()))
            ids += std::to_string(each->getId()) + " ";
        return ids;
    }
    // Returns the limits in the rows of a page, in their order.
    static std::string rowsOf(Node& page) {
        std::string texts;
        for (const auto& row : page.need<ScrollView>("scrollView").getItems())
            texts += row->need<Label>("limit").getShownText();
        return texts;
    }
};

}  // namespace

TEST_F(ActivityTest, ListedActivitiesAreRequestedAndShownInTheirHall) {
    // Four cases in one list: 6 has no times and runs, 5 runs, 8 begins in five seconds and 4 is
    // over. Only the running two are requested at once and shown in a hall.
    push<msg::msgs12009>(listed(kUplevel) + listed(kDaily, kNow - 9, kNow + 50) +
                         listed(kGroupBuy, kNow + 5, kNow + 90) + listed(kTotalPay, kNow - 90, kNow - 5));
    EXPECT_SENT("msgc12006", "activity_id: 6");
    EXPECT_SENT("msgc12003", "activity_id: 5");
    EXPECT_SENT("msgc12009", "");  // after the first list, the client requests the list once more
    // The checks above have taken their requests out, so this one shows that neither the future
    // nor the finished activity was requested.
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(hall(ActFreshMode::kNormal), "5 6 ");
    EXPECT_EQ(hall(ActFreshMode::kTimeLimit), "");
    EXPECT_EQ(hall(ActFreshMode::kLeiChong), "");

    wait(6.5f);  // the group buy begins
    EXPECT_SENT("msgc12007", "activity_id: 8");
    EXPECT_EQ(hall(ActFreshMode::kTimeLimit), "8 ");
    // 56.5 seconds have now passed, which is beyond the end of 5 at 50 but before the end of 8 at
    // 90. State and hall differ on purpose here: the state follows the clock, the hall follows the
    // list.
    wait(50);  // the daily recharge ends, but stays in its hall until the next list
    EXPECT_FALSE(activity(kDaily).isUpdating());
    EXPECT_EQ(hall(ActFreshMode::kNormal), "5 6 ");
    push<msg::msgs12009>(listed(kUplevel));
    EXPECT_EQ(hall(ActFreshMode::kNormal), "6 ");
}

TEST_F(ActivityTest, ActivityRunsOnlyBetweenStartAndEnd) {
    struct Probe : ActivityBase {
        using ActivityBase::ActivityBase;
    } probe(kDaily);
    using enum NewActivityState;
    EXPECT_EQ(probe.getState(), kEnded);  // the server hasn't listed the activity
    // -1 leaves that side open. The end itself still belongs to the activity: with an end at
    // `kNow` the state is `kUpdating`, and 5 seconds later it would be `kEnded`.
    const struct {
        int64_t start, end;
        NewActivityState state;
    } kCases[] = {{-1, -1, kUpdating},          {kNow + 9, -1, kUpdating},       {-1, kNow + 9, kUpdating},
                  {-1, kNow - 9, kEnded},       {kNow - 9, kNow + 9, kUpdating}, {kNow + 5, kNow + 9, kNotStart},
                  {kNow - 9, kNow - 5, kEnded}, {kNow - 9, kNow, kUpdating}};
    for (const auto& [start, end, state] : kCases) {
        SCOPED_TRACE(std::to_string(start - kNow) + " to " + std::to_string(end - kNow));
        probe.setTime(start, end, kDaily);
        EXPECT_EQ(probe.getState(), state);
    }
    // The activity began on 31 December, 23:00 server time. Now it is 1 January, so the count of days crosses a year.
    probe.setTime(1735657200, -1, kDaily);
    wait(0.1f);
    // The server sends milliseconds, while `setTime` takes seconds. The new time is 7200 seconds
    // after the start, that is 01:00 on the next date. Days are counted by date and the first day
    // is 1, so two hours already give day 2.
    push<msg::msgs10202>("cur_time: 1735664400000");
    EXPECT_EQ(probe.getActivityCreateDays(), 2);
}

TEST_F(ActivityTest, RedDotDisappearsWhenAllLevelGiftsAreTaken) {
    setLevel(12);
    list(listed(kUplevel));
    // The client answers its first list with another request for the list. The second call plays
    // that reply, so the test goes on from a settled state.
    list(listed(kUplevel));
    push<msg::msgs12006>("activity_id: 6");
    auto& panel = scene().openDialog<ActivityPanel>();
    Node& page = panel.need("page.ActivityBaseUI");
    EXPECT_EQ(rowsOf(page), "/5级/10级/15级/20级/25级/30级/40级/50级");
    EXPECT_EQ(textOf(page, "scrollView.scrollNode2.cur"), "12");
    EXPECT_TRUE(hasRedDot(panel.need("buttonList.act6")));
    EXPECT_EQ(MenuBtnStore::instance().getRedDotValue("activity"), true);

    tap(page, "scrollView.scrollNode2.button");  // the player hasn't reached this level
    EXPECT_EQ(tips(), std::vector<std::string>{"未达到领取条件"});
    EXPECT_NOTHING_SENT();
    tap(page, "scrollView.scrollNode0.button");
    EXPECT_SENT("msgc12004", "type: 5 id: 1 activity_id: 6");
    reply<msg::msgs12004>("type: 5 id: 1 activity_id: 6");
    // A claimed gift moves to the end of the list, so node numbers are positions and not ids. That
    // is why node 0 is tapped twice, first for gift 1 and then for gift 2.
    EXPECT_EQ(rowsOf(page), "/10级/15级/20级/25级/30级/40级/50级/5级");
    wait(0.5f);
    tap(page, "scrollView.scrollNode0.button");  // the next gift takes the place of the claimed one
    EXPECT_SENT("msgc12004", "type: 5 id: 2 activity_id: 6");
    reply<msg::msgs12004>("type: 5 id: 2 activity_id: 6");
    EXPECT_TRUE(isShown(page, "scrollView.scrollNode7.pickuptext"));
    // At level 12 the gifts for levels 5 and 10 are within reach and both are taken. The six
    // others are still unclaimed, but they don't light the dot.
    EXPECT_FALSE(hasRedDot(panel.need("buttonList.act6")));
    EXPECT_EQ(MenuBtnStore::instance().getRedDotValue("activity"), false);

    push<msg::msgs10201>("type: 4 value: 15");  // level 15 brings another gift
    EXPECT_TRUE(hasRedDot(panel.need("buttonList.act6")));
}

TEST_F(ActivityTest, UnlistedActivityHasNoRedDot) {
    const auto isLit = [] { return MenuBtnStore::instance().getRedDotValue("activity"); };
    // The push comes before activity 80 is listed and isn't lost: the dot appears as soon as a
    // list contains the activity, without a second push.
    push<msg::msgs10217>("is_click: 1");  // the player has visited the partner's shop and can take a gift
    list(listed(kUplevel));
    EXPECT_NE(isLit(), true);
    list(listed(kPhoneCard));
    EXPECT_EQ(isLit(), true);
}

// The button `activity` has a red dot if one of its activities has a reward and is open at the lord's level.
TEST_F(ActivityTest, ActivityButtonHasRedDotWhenActivityHasReward) {
    // Builds the path sceneUI, huodong, activity in the empty scene. It has to exist before
    // `initRedDots()`, which is given no node and must find the button by itself.
    const auto addTo = [](Node& parent, const char* name) -> Node& {
        Node& child = parent.add(std::make_shared<Node>());
        child.setName(name);
        return child;
    };
    const Node& button = addTo(addTo(addTo(scene(), "sceneUI"), "huodong"), "activity");
    RedDotManager::instance().initRedDots();
    // A frame passes before each look, so that a change of data can reach the node.
    const auto isLit = [&] {
        frame();
        return hasRedDot(button);
    };
    push<msg::msgs10200>("id: 1 name: 'a' level: 4");
    list(listed(kUplevel) + listed(kConsumption));
    push<msg::msgs12030>("activity_id: 36 all_consumption: 100000");  // a reward, but this activity opens at level 10
    EXPECT_FALSE(isLit());
    push<msg::msgs10201>("type: 4 value: 10");
    EXPECT_TRUE(isLit());
    // At level 10 there are rewards in both activities: number 1 of the consumption, and the gifts
    // for levels 5 and 10. One left over would keep the shared button lit, so both replies are
    // needed before it goes dark.
    push<msg::msgs12030>("activity_id: 36 all_consumption: 100000 reward_list: 1");
    push<msg::msgs12006>("activity_id: 6 reward_list: 1 reward_list: 2");
    EXPECT_FALSE(isLit());
}

TEST_F(ActivityTest, ReplyKeepsTimesThatItDoesNotContain) {
    list(listed(kTotalPay, kNow - 9, kNow + 900));
    // Writes the state of each row as one digit. In the first result the 2 in second place belongs
    // to reward 2, which the reply names as taken.
    const auto states = [this] {
        std::string text;
        for (const auto& [id, row] : activity(kTotalPay).getAllObjects())
            text += std::to_string(static_cast<int>(row->getState()));
        return text;
    };
    push<msg::msgs12003>("activity_id: 4 pay_num: 100 reward_list: 2");
    EXPECT_EQ(states(), "02011");
    EXPECT_TRUE(activity(kTotalPay).isUpdating());  // without times in the reply, the old ones remain
    // A reply with an error is ignored as a whole. If its `pay_num: 1` were used, the states would
    // no longer match a payment of 100.
    push<msg::msgs12003>("err_code: 3 activity_id: 4 pay_num: 1");
    EXPECT_EQ(states(), "02011");
    push<msg::msgs12003>("pay_num: 100");  // without an id, the reply belongs to the first activity with this command
    // The list of taken rewards is replaced and not merged: this reply names none, so row 2 goes
    // from 2 back to 0.
    EXPECT_EQ(states(), "00011");
    // An end in the distant past closes the activity at once. Rows that were reached by the
    // payment then no longer count as rewards to take.
    push<msg::msgs12003>("activity_id: 4 pay_num: 100 end_time: 5");
    EXPECT_FALSE(activity(kTotalPay).isUpdating());
    EXPECT_EQ(activity(kTotalPay).getAllObjectState(), false);
}

TEST_F(ActivityTest, ActivitiesAreRequestedAgainAfterRechargeOrNewLevel) {
    list(listed(kDaily) + listed(kUplevel));
    // These replies mark both activities as answered. Without them, the requests below could stem
    // from the missing replies instead of from the recharge or the level.
    push<msg::msgs12003>("activity_id: 5");
    push<msg::msgs12006>("activity_id: 6");
    push<msg::msgs10205>("id: 2");  // a recharge
    EXPECT_EQ(asked(), "12003 ");
    // Answers the request that the recharge caused. For this reason the list at the end asks for
    // 12006 again but not for 12003.
    push<msg::msgs12003>("activity_id: 5 pay_num: 30");
    push<msg::msgs10201>("type: 4 value: 15");
    EXPECT_EQ(asked(), "12006 12009 ");  // a new level can open more activities
    push<msg::msgs12009>(listed(kDaily) + listed(kUplevel));
    EXPECT_EQ(asked(), "12006 ");  // because the server hasn't replied to 12006
}

TEST_F(ActivityTest, PushedTaskProgressDoesNotCountAsReply) {
    struct Tasks : ActivityQueueBaseModel {
        using ActivityQueueBaseModel::ActivityQueueBaseModel;
        int done = 0;
        void setCurNum(const ActivityInfo& info) override {
            // `as` gives null for other messages, so those leave the count alone. Only the first
            // entry is read, which works if the caller has already picked the entries for this
            // activity.
            if (const auto* push = info.as<msg::msgs11901>()) done += push->progress_list(0).num();
        }
    };
    constexpr int kFirstWeek = 9;
    // A copy of the registered kinds. `kind` registers `Tasks` for the name OpenTask, `list()`
    // creates activity 9 from it, and then the copy is put back so that later tests get the usual
    // kind. The order matters: the `static_cast` below is valid only if the activity was created
    // while `Tasks` was registered.
    const auto kinds = ActivityManager::kinds();
    const QueueActivity<Tasks> kind("OpenTask");
    setLevel(1);
    list(listed(kFirstWeek));
    ActivityManager::kinds() = kinds;
    push<msg::msgs11901>("progress_list { type: 7 id: 1 num: 3 }");
    // A push can contain missions of several types. This activity uses those of type 4.
    push<msg::msgs11901>("progress_list { type: 7 id: 1 num: 3 } progress_list { type: 4 id: 1 num: 5 }");
    // 5 shows that the entries of type 7 were left out; counting them would give 8 or 11. The
    // activity also stays dirty, as progress alone doesn't replace the reply to its request.
    EXPECT_EQ(static_cast<Tasks&>(activity(kFirstWeek)).done, 5);
    EXPECT_TRUE(activity(kFirstWeek).isDirty());
}

// A list also arrives after midnight, when yesterday's payments no longer count.
TEST_F(ActivityTest, GroupBuyIsRequestedAgainWithEachList) {
    list(listed(kGroupBuy, kNow - 9, kNow + 200000));
    push<msg::msgs12007>("activity_id: 8 recharge_role_num: 12 recharge_price: 30");
    // Pushed directly, because `list()` would discard the very request that is checked next.
    push<msg::msgs12009>(listed(kGroupBuy, kNow - 9, kNow + 200000));
    EXPECT_SENT("msgc12007", "activity_id: 8");
}

TEST_F(ActivityTest, GroupBuyNeedsRechargesOfOthersAndOwnRecharge) {
    list(listed(kGroupBuy, kNow - 9, kNow + 200000));
    // 12 people have recharged and the player has paid 30. The tab for 15 people therefore has no
    // red dot, and the row tapped below still lacks 20, since it asks for 50 in all.
    push<msg::msgs12007>("activity_id: 8 recharge_role_num: 12 recharge_price: 30 reward_list: 1");
    auto& panel = scene().openDialog<ActivityPanel>({.fresh = ActFreshMode::kTimeLimit, .title = "限时活动"});
    Node& page = panel.need("page.ActivityBaseTabsUI");
    EXPECT_EQ(textOf(panel, "title"), "限时活动");
    // 200000 seconds are 2 days (172800), 7 hours (25200), 33 minutes (1980) and 20 seconds.
    EXPECT_EQ(textOf(page, "timer.time"), "2天7小时33分20秒");
    EXPECT_EQ(page.need<Label>("bg1.chongzhi").getShownText(), "已充值30元");
    EXPECT_EQ(textOf(page, "scrollView.scrollNode0.condition"), "今日本区充值达到5人，并个人充值20元");
    EXPECT_FALSE(isShown(page, "biaoqianbg.tep5"));
    EXPECT_TRUE(hasRedDot(page.need("biaoqianbg.tep2")));
    EXPECT_FALSE(hasRedDot(page.need("biaoqianbg.tep3")));
    tap(page, "scrollView.scrollNode1.button");
    EXPECT_EQ(tips(), std::vector<std::string>{"个人充值还差20元"});
    tap(page, "biaoqianbg.tep3");
    EXPECT_EQ(textOf(page, "scrollView.scrollNode0.condition"), "今日本区充值达到15人");
    EXPECT_EQ(textOf(page, "scrollView.scrollNode0.cur"), "12");
    wait(2.1f);
    EXPECT_EQ(textOf(page, "timer.time"), "2天7小时33分18秒");
}

TEST_F(ActivityTest, InvestmentPlanTabScrollsToTop) {
    constexpr int kInvestment = 11;
    setLevel(20);
    list(listed(kInvestment));
    scene().openDialog("Activity.ActivitySeparatedPanel", {{"queue", kInvestment}});
    Dialog& panel = needDialog("ActivitySeparatedPanel");
    wait(0.5f);
    auto& rows = panel.need<ScrollView>("scrollView");
    const Vec top = rows.getInnerPosition();
    rows.scrollToBottom();
    // Makes sure that the list is long enough to scroll. Otherwise the position would be the top
    // all along, and the last check would pass without the tab doing anything.
    ASSERT_NE(rows.getInnerPosition(), top);
    tap(panel, "tab2");
    EXPECT_EQ(rows.getInnerPosition(), top);
}

TEST_F(ActivityTest, LegionRankingPageShowsRewardsWithoutRequest) {
    constexpr int kLegions = 119;
    setLevel(20);
    push<msg::msgs12009>(listed(kLegions, kNow - 9, kNow + 90061));
    EXPECT_SENT("msgc12009", "");  // but no request for the activity itself
    EXPECT_NOTHING_SENT();
    // No value stands for a page that has neither a reward to take nor a finished state. It
    // differs from `false`, which other tests see once everything is taken or the time is over.
    EXPECT_EQ(activity(kLegions).getAllObjectState(), std::nullopt);
    auto& panel = scene().openDialog<ActivityPanel>();
    Node& page = panel.need("page.ActivityFamilyUI");
    // 90061 seconds are 25 hours, 1 minute and 1 second, which leads from 06:13 to 07:14 on the
    // next day.
    EXPECT_EQ(textOf(page, "time"), "11月15日 06:13-11月16日 07:14");
    EXPECT_EQ(textOf(page, "scrollView.scrollNode0.bg.place"), "1");
    EXPECT_EQ(textOf(page, "scrollView.scrollNode3.bg.place"), "其他");
    tap(page, "button");
    EXPECT_NE(scene().getDialog("FamilyPanel"), nullptr);
}

TEST_F(ActivityTest, ActivityHallKeepsTabAfterNewListAndDuringDraw) {
    setLevel(1);
    list(listed(kDaily) + listed(kUplevel));
    auto& panel = scene().openDialog<ActivityPanel>();
    tap(panel, "buttonList.act6");
    EXPECT_EQ(panel.getCurSelectTab(), "6");
    push<msg::msgs12009>(listed(kDaily) + listed(kUplevel));
    EXPECT_EQ(panel.getCurSelectTab(), "6");
    // While this flag is set, both the other tab and the close button are without effect, so the
    // panel can't leave the activity in the middle of a draw.
    panel.setIsRunning(true);  // as while a prize wheel turns
    tap(panel, "buttonList.act5");
    tap(panel, "close");
    EXPECT_EQ(panel.getCurSelectTab(), "6");
    EXPECT_TRUE(panel.isOpen());
    panel.setIsRunning(false);
    // The selected activity is missing from this list, so the panel can't keep its tab and moves
    // to the one that remains.
    push<msg::msgs12009>(listed(kDaily));
    EXPECT_EQ(panel.getCurSelectTab(), "5");
}

TEST_F(ActivityTest, TabsKeepScrollPositionWhenActivityEnds) {
    setLevel(60);
    std::string lasting;
    for (const int id : {kTotalPay, kDaily, kUplevel, 11, 20, 23, 29, 31, kConsumption, 37, 43, 52})
        lasting += listed(id);
    list(lasting + listed(119, kNow - 9, kNow + 90061));
    auto& panel = scene().openDialog<ActivityPanel>();
    auto& tabs = panel.need<ScrollView>("buttonList");
    tabs.scrollToBottom();
    Node& lowest = *tabs.getItems().back();
    // Stored as a number, because the new list may replace the tabs and the old node then says
    // nothing about the new position.
    const float before = lowest.worldBox().y;
    // The list must overflow by more than two tabs. With less, removing one tab could leave too
    // little to scroll, and the position would shift for that reason alone.
    ASSERT_GT(tabs.getInnerSize().height, tabs.getContentSize().height + 2 * lowest.getContentSize().height);
    push<msg::msgs12009>(lasting);
    EXPECT_NEAR(tabs.getItems().back()->worldBox().y, before, 1);
}

TEST_F(ActivityTest, FestivalPanelSelectsRunningActivity) {
    list(listed(kDaily, kNow + 3, kNow + 9) + listed(kGroupBuy, kNow - 9, kNow + 30) + listed(kUplevel));
    // Tabs are numbered from 1 by their place in `activityList`, so `tep1` is activity 5 and
    // `tep4` activity 6. Activity 5 comes first but hasn't started, so the panel opens on 8, the
    // first one that runs.
    auto& panel = scene().openDialog<ActivityFestivalPanel>({.activityList = {"5", "19", "8", "6"}});
    EXPECT_FALSE(isShown(panel, "tep2"));  // activity 19 isn't listed
    EXPECT_EQ(panel.getCurSelectTab(), "8");
    tap(panel, "tep1");
    EXPECT_EQ(tips(), std::vector<std::string>{"活动尚未开始"});
    wait(4);
    tap(panel, "tep1");
    EXPECT_EQ(panel.getCurSelectTab(), "5");
    wait(8);  // activity 5 ends
    // In contrast to the hall, this panel hides a tab as soon as its activity ends, without
    // waiting for a list, and selects a running activity instead.
    EXPECT_FALSE(isShown(panel, "tep1"));
    EXPECT_EQ(panel.getCurSelectTab(), "8");
    panel.jumpTabByIndex(4);
    EXPECT_EQ(panel.getCurSelectTab(), "6");
}

TEST_F(ActivityTest, SeparateActivityDialogClosesWhenRewardIsTaken) {
    setLevel(5);
    list(listed(kUplevel));
    auto& panel = scene().openDialog<ActivitySeparatedPanel>({.queue = kUplevel});
    EXPECT_EQ(textOf(panel, "condition"), "君主达到5级");
    tap(panel, "lingqu");
    EXPECT_SENT("msgc12004", "type: 5 id: 1 activity_id: 6");
    reply<msg::msgs12004>("type: 5 id: 1 activity_id: 6");
    EXPECT_FALSE(panel.isOpen());
    // The next gift is for a higher level.
    EXPECT_EQ(activity(kUplevel).getNextObject()->getId(), 2);
}

TEST_F(ActivityTest, SeparateActivityDialogSaysWhyItCloses) {
    setLevel(5);
    list(listed(kUplevel, kNow - 9, kNow + 5));
    scene().openDialog<ActivitySeparatedPanel>({.queue = kUplevel});
    // Looks the dialog up again at each step instead of keeping a reference, which could outlive
    // the dialog. The limit of 8 seconds leaves room after the end at 5.
    for (int i = 0; i < 80 && scene().getDialog<ActivitySeparatedPanel>(); ++i) wait(0.1f);
    EXPECT_EQ(scene().getDialog<ActivitySeparatedPanel>(), nullptr);
    EXPECT_EQ(tips(), std::vector<std::string>{"活动已结束"});
}

// ---------------------------------------------------------------- rows

namespace {

// An activity for tests of single rows.
struct Samples : ActivityQueueBaseModel {
    Samples() : ActivityQueueBaseModel(kGroupBuy) {}
    std::map<int, int64_t> numbers;
    // An index without an entry gives no value, which is not the same as a value of 0.
    std::optional<int64_t> getCurNum(int index) const override {
        const auto found = numbers.find(index);
        return found == numbers.end() ? std::nullopt : std::optional(found->second);
    }
};

// A row whose conditions are set by the test. Its own number is always 7, so a `kOwn` condition
// holds up to 7 and fails from 8.
struct Needing : ActivityBaseModel {
    using ActivityBaseModel::ActivityBaseModel;
    std::vector<ActCondition> needs;
    std::vector<ActCondition> getCondition() const override { return needs; }
    int64_t getCurNum() const override { return 7; }
};

}  // namespace

TEST_F(ActivityTest, ActivityRowOpensWhenAllConditionsAreMet) {
    Samples activity;
    activity.setTime(kNow - 86400, -1, 0);  // today is the second day
    activity.numbers = {{0, 3}, {1, 5}, {2, 6}, {9, 2}};
    GamePlayer::instance().setGold(1000);
    using enum ActCondition::Kind;
    // The pairs test both sides of a limit: 1000 gold (item 101) meets 1000 but not 1001, and day
    // 2 meets 2 but not 3. One unmet condition is enough to keep a row closed: `kNumber` 7 fails
    // because no number reaches it, although the 5 beside it is met. A row without conditions is
    // open, and an unknown kind such as 9 keeps it closed.
    const struct {
        std::vector<ActCondition> needs;
        bool isOpen;
    } kCases[] = {
        {{}, true},
        {{{kOwn, 7}}, true},
        {{{kOwn, 8}}, false},
        {{{kNumber, 5}, {kNumber, 6}}, true},
        {{{kNumber, 5}, {kNumber, 7}}, false},
        {{{kExactly, 3}}, true},
        {{{kExactly, 2}}, false},
        {{{kEntry, 2, 9}}, true},
        {{{kEntry, 1, 9}}, false},
        {{{kEntry, 2}}, true},
        {{{kDay, 2}, {kItems, 1000, 101}}, true},
        {{{kDay, 3}, {kItems, 1000, 101}}, false},
        {{{kItems, 1001, 101}}, false},
        {{{kAtMost, 5}}, true},
        {{{kAtMost, 4}}, false},
        {{{9, 0}}, false},
    };
    const ActivityRow config{.id = 1, .people = 3};
    for (const auto& each : kCases) {
        SCOPED_TRACE(&each - kCases);
        Needing row(activity, config);
        row.needs = each.needs;
        // `needs` is filled after the row is built, so the state has to be computed again before
        // it is read.
        row.updateState();
        EXPECT_EQ(row.isOpening(), each.isOpen);
        EXPECT_EQ(row.isLocked(), !each.isOpen);
    }
    // Levels 10 to 20 of activity 8: 15 fits and 25 doesn't. Level 0 passes although it lies below
    // the band, and a different activity fails even with a fitting level.
    const ActivityRow band{.activity_id = 8, .level_limit = {10, 20}};
    EXPECT_EQ(
        (std::vector{band.isSuitable(8, 25), band.isSuitable(8, 15), band.isSuitable(8, 0), band.isSuitable(7, 15)}),
        (std::vector{false, true, true, false}));
}

TEST_F(ActivityTest, FutureRewardKeepsButtonWithoutRedDot) {
    struct Day : ActivityRowModel<UplevelConfig> {
        using ActivityRowModel::ActivityRowModel;
        // Numbers the groups against the order of the ids, so that the check for sorted groups
        // can't pass by chance. Row 1 gets 99, the highest number, and thus comes last.
        int getGroup() const override { return 100 - getId(); }
        bool isValid() const override { return getId() > 1; }
    };
    struct Days : ActivityQueueBaseModel {
        Days() : ActivityQueueBaseModel(kUplevel) {}
        void initRows() override { addRows<Day, UplevelConfig>(); }
        std::optional<bool> getAllObjectState() const override { return getStateOrMore(); }
    } days;
    days.buildRows();
    days.setTime(-1, -1, kUplevel);
    EXPECT_EQ(days.getAllObjectState(), true);
    const auto groups = days.getGroups();
    EXPECT_TRUE(std::ranges::is_sorted(groups, {}, &ActivityQueueBaseModel::Group::number));
    // The group of row 1, which isn't valid.
    EXPECT_FALSE(days.getObjectStateByGroupIndex(static_cast<int>(groups.size())));
    // Completes each valid row. Row 1 isn't valid but also isn't completed, so the result is no
    // value: more is to come, though nothing can be taken now. Once row 1 is completed too, the
    // result is `false`.
    for (const auto& [id, row] : days.getAllObjects()) {
        if (id > 1) row->setState(ActObjectState::kCompleted);
    }
    EXPECT_EQ(days.getAllObjectState(), std::nullopt);
    days.getObject(1)->setState(ActObjectState::kCompleted);
    EXPECT_EQ(days.getAllObjectState(), false);
}

TEST_F(ActivityTest, BoxIsUnlockedByDiamondsOrRecharge) {
    Samples activity;
    activity.setTime(-1, -1, 0);
    // In a lock of two numbers, the first chooses the kind and the second is the amount: {1, 100}
    // is a price of 100, {2, 6} is a condition that bars the box, and {0, 5} is open despite its
    // amount. A lone number is itself the amount of a price, so {4} is closed and {0} open. An
    // empty lock is open and has no price.
    const struct {
        std::vector<int> lock;
        bool isOpen;
        int amount;
        bool isPrice, isBarred;
    } kCases[] = {{{1, 100}, false, 100, true, false}, {{2, 6}, false, 6, false, true}, {{0, 5}, true, 5, true, false},
                  {{0}, true, 0, true, false},         {{4}, false, 4, true, false},    {{}, true, 0, false, false}};
    for (const auto& each : kCases) {
        SCOPED_TRACE(&each - kCases);
        ActivityBoxRow config;
        config.id = 3;
        config.ulock = each.lock;
        ActBoxModel box(activity, config);
        box.updateState();
        EXPECT_EQ(box.isOpening(), each.isOpen);
        EXPECT_EQ(box.getLock().amount, each.amount);
        EXPECT_EQ(box.getLock().isPrice, each.isPrice);
        EXPECT_EQ(box.isLockedByCond(), each.isBarred);
    }
}

TEST_F(ActivityTest, ExchangeIsCompletedAtItsLimit) {
    constexpr int kHeroes = 14;
    setLevel(20);
    list(listed(kHeroes));
    ActivityQueueBaseModel& heroes = activity(kHeroes);
    EXPECT_EQ(heroes.getAllObjectState(), std::nullopt);  // the player lacks items for each exchange
    // The exchange allows one use and that is spent, so the text 0/1 shows what is left. Being
    // completed takes precedence over the missing items.
    push<msg::msgs12013>("activity_id: 14 exchange_list { id: 1 num: 1 }");
    EXPECT_TRUE(heroes.getExchange(1)->isCompleted());
    EXPECT_EQ(heroes.getExchange(1)->getWholeDescNum(), "0/1");
    // The second exchange reaches its limit through the reply to a single exchange instead of the
    // full list. Now nothing remains to be done, and the state turns from no value to `false`.
    reply<msg::msgs12014>("activity_id: 14 id: 2 time: 1");
    EXPECT_EQ(heroes.getAllObjectState(), false);
    push<msg::msgs12013>("activity_id: 14");  // the server has reset the exchanges
    // Without an entry, the count of exchange 1 is back to zero. It is then locked instead of
    // completed, as the player still lacks the items.
    EXPECT_TRUE(heroes.getExchange(1)->isLocked());
}

TEST_F(ActivityTest, SevenRewardsDoNotOverlapButton) {
    Node& row = scene().add(Layout::load("MenuScene/NodeUI/ActivityItem"));
    auto& rewards = row.need<ItemRow>("rewards");
    // Seven entries with a six-digit amount make the row of rewards wide. Its right edge must stay
    // left of the button.
    rewards.show(RewardList(7, {101, 200000}));
    wait(0.1f);
    EXPECT_LT(rewards.getBoundingBox().getMaxX(), row.need("button").getBoundingBox().x);
}
