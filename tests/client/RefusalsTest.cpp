/*
 * Checks what the player gets when he taps a button for something he can't do or can't pay for.
 * Each test has a table whose rows prepare a panel from pushed server messages and name the button
 * to tap, and one loop runs the same checks on all rows. The helpers of the fixture turn a short
 * piece of message text into an open page. The first test expects a refusal with its reason, the
 * second a way to the recharge dialog. All rows of a test share one scene and one player, so the
 * loop closes the dialogs after each row.
 */
#include <nlohmann/json.hpp>

#include "Activity/NewActivityManager.h"
#include "Missions/AchieveMainPanel.h"
#include "Player/GamePlayer.h"
#include "RiverTower/TowerEmbattleHeroPanel.h"
#include "platform/Widgets.h"
#include "proto/Achievement.pb.h"
#include "proto/Activity.pb.h"
#include "proto/Activity1.pb.h"
#include "proto/Map.pb.h"
#include "proto/Quest.pb.h"
#include "proto/SuperCompete.pb.h"
#include "proto/expedition.pb.h"
#include "support/Activities.h"
#include "support/HeroTest.h"

// A button for something that isn't possible is grey, and a tap on the button shows the reason. Missing diamonds don't
// make a button grey, because the player can buy diamonds.

namespace {

class RefusalsTest : public HeroTest {
protected:
    void SetUp() override {
        HeroTest::SetUp();
        // The lord has id 1, which the towns and troops below name as their owner. The message
        // gives him no diamonds, and the purchase test relies on that.
        push<msg::msgs10200>("id: 1 name: '刘备' level: 70 map_id: 7");
    }
    Node& open(const char* dialog, const nlohmann::json& argument = nullptr) {
        return *scene().openDialog(dialog, argument);
    }
    // Returns the fields for quests or crusades with these ids and this state.
    static std::string inState(const char* list, const std::vector<int>& ids, int state) {
        // For the list "dailyQuests", the ids {11} and state 2, the result is "dailyQuests { id:
        // 11 state: 2 } ". The space at the end lets calls be joined. No ids give an empty text.
        std::string text;
        for (const int id : ids)
            text += std::string(list) + " { id: " + std::to_string(id) + " state: " + std::to_string(state) + " } ";
        return text;
    }
    Node& quests(const std::string& state) {
        // The total of 10 is the daily limit, which the row with "achieveCount: 10" reaches. The
        // message comes before the dialog is opened.
        push<msg::msgs10500>("totalAchieveCount: 10 " + state);
        return scene().openDialog<AchieveMainPanel>({.tab = "daily"}).need("page.DailyTabNode");
    }
    Node& crusades(const std::string& state) {
        // Here the page is opened first and gets its list from the message that follows, the other
        // way round from quests().
        Node& page = scene().openDialog<AchieveMainPanel>({.tab = "crusade"}).need("page.CrusadeTabNode");
        push<msg::msgs10505>(state);
        return page;
    }
    Node& decree(const std::string& accepted, const std::string& done = {}) {
        // The activity has been running for a minute and lasts nine more days, so it is open at
        // the test's time.
        push<msg::msgs12009>(listed(NewActivityType::kDecreeTask, kNow - 60, kNow + 9 * kDaySeconds));
        Dialog& panel = *scene().openDialog("NewActivity.ActivityDecreeMainPanel");
        tap(panel, "renwu");
        // The tasks on offer are 1, 2 and 6. `accepted` goes inside the decree's own fields and
        // `done` into the achievements, so each has to be text for that place.
        push<msg::msgs11912>("decreearg { cur_mission: [1, 2, 6] " + accepted + " } achievement { " + done + " }");
        return panel.need("ActivityDecreeTaskNode");
    }
    // Opens the troops of town 33 during a match. The other lord has no town.
    Node& troops(const std::string& army) {
        // `army` is inserted inside the fields of town 33, so it has to be an army_list or empty.
        // The town has 700 soldiers in reserve in both cases.
        push<msg::msgs11100>(
            "role_list { id: 1 main_city: 33 city_list: 33 } role_list { id: 2 name: 'b' } "
            "city_list { city_id: 33 owner_id: 1 level: 3 reserve_force_num: 700 " +
            army + " }");
        return open("World.TroopPanel", {{"city", 33}});
    }
};

}  // namespace

TEST_F(RefusalsTest, GreyButtonShowsReasonAndSendsNothing) {
    // Task 1 is one of the tasks that decree() offers. Once it is accepted, a second one is too
    // many.
    const std::string anAcceptedTask = "self_mission_list { id: 1 time: " + std::to_string(kNow) + " } ";
    // In the rows below, state 1 can be started, 2 is running and 3 has a reward that waits to be
    // taken.
    const std::vector<int> fiveQuests{11, 12, 13, 21, 22}, fiveCrusades{2001, 2002, 2003, 2004, 2005};
    // `prepare` runs in the loop and not while the table is built, so each row pushes its messages
    // just before its own tap. The lambdas refer to the local texts and lists above, which
    // therefore have to be declared before the table.
    const struct {
        const char* what;
        std::function<Node&()> prepare;
        const char *button, *reason;
    } kCases[] = {
        {"a defence without heroes", [&]() -> Node& { return scene().openDialog<TowerEmbattleHeroPanel>({}); },
         "Battlebutton", "请先布阵"},
        {"new quests before all rewards are taken",
         [&]() -> Node& { return quests(inState("dailyQuests", fiveQuests, 3)); }, "rest.refresh", "请先领取内政奖励"},
        {"new quests while one is running", [&]() -> Node& { return quests(inState("dailyQuests", {11}, 2)); },
         "rest.refresh", "内政尚未完成，不能刷新"},
        {"a second quest",
         [&]() -> Node& { return quests(inState("dailyQuests", {51}, 2) + inState("dailyQuests", {11}, 1)); },
         "scrollView.updateItem2.taskbegin", "一次只能处理一件内政"},
        {"a quest above the daily limit",
         [&]() -> Node& { return quests("achieveCount: 10 " + inState("dailyQuests", {11}, 1)); },
         "scrollView.updateItem1.taskbegin", "今日次数已用完"},
        {"a crusade without a card", [&]() -> Node& { return crusades(inState("crusade_list", {2001}, 1)); },
         "scrollView.updateItem1.taskbegin", "出征令不足"},
        {"new crusades while one is running",
         [&]() -> Node& { return crusades("crusade_card_num: 1 " + inState("crusade_list", {2001}, 2)); }, "refresh",
         "讨伐尚未完成，不能刷新"},
        {"new crusades before all rewards are taken",
         [&]() -> Node& { return crusades(inState("crusade_list", fiveCrusades, 3)); }, "refresh", "请先领取讨伐奖励"},
        {"all crusades at once without a card", [&]() -> Node& { return crusades(""); }, "yijian", "出征令不足"},
        {"more tasks than allowed at once", [&]() -> Node& { return decree(anAcceptedTask); },
         "tray.scrollView.updateItem2.accept", "当前同时进行任务已达最大值"},
        {"new tasks before the reward is taken",
         [&]() -> Node& { return decree(anAcceptedTask, "progress_list { type: 17 id: 1 num: 10 state: 1 }"); },
         "refresh", "当前有奖励未领取，请领取后再刷新任务"},
        {"an item that the player doesn't have",
         [&]() -> Node& {
             // The chapter comes without any items, so item 4 is one that the player lacks.
             push<msg::msgs14900>("chapter_info { chapter_index: 3 }");
             return open("Expedition.UseExpeditionItemPanel", {{"item", 4}});
         },
         "button", "道具数量不足"},
        {"a march without troops", [&]() -> Node& { return troops(""); }, "battlebutton", "城中没有部队"},
        {"more soldiers for complete troops",
         [&]() -> Node& {
             // The troop has 400 of 400 soldiers. As the town still has a reserve, the refusal
             // comes from the full troop and not from a lack of soldiers.
             return troops("army_list { id: 71 card_type: 10001 pos: 1 cur_hp: 400 max_hp: 400 owner_id: 1 }");
         },
         "creepsbutton", "部队已经满员"},
    };
    for (const auto& row : kCases) {
        SCOPED_TRACE(row.what);
        Node& panel = row.prepare();
        wait(1);
        // Requests sent while the panel was being prepared are dropped, so the check below is
        // about the tap alone.
        clearSent();
        EXPECT_FALSE(panel.need<Button>(row.button).looksEnabled());
        // The count is taken just before the tap. A refusal must neither open another dialog nor
        // close this one.
        const size_t dialogs = scene().getAllDialogs().size();
        tap(panel, row.button);
        // The whole list is compared, so a second tip, or one left from the row before, would fail
        // here.
        EXPECT_EQ(tips(), std::vector<std::string>{row.reason});
        EXPECT_NOTHING_SENT();
        EXPECT_EQ(scene().getAllDialogs().size(), dialogs);
        scene().closeAllDialog();
        wait(4);
    }
}

TEST_F(RefusalsTest, PurchaseWithoutDiamondsLeadsToRecharge) {
    // None of these buttons may be grey. The tap leads to a question, and "ok" there leads to the
    // recharge dialog.
    const struct {
        const char* shop;
        std::function<Node&()> prepare;
        const char* button;
    } kCases[] = {
        {"shop of the martial way",
         [&]() -> Node& {
             // The shop belongs to an activity, so the activity is announced as running before the
             // panel is opened. The goods arrive afterwards.
             push<msg::msgs12009>(listed(NewActivityType::kWuDaoShop1, kNow - 60, kNow + 900));
             Node& panel = open("NewActivity.WudaoShopPanel");
             push<msg::msgs12033>(
                 "item_list { grid_id: 1 config_id: 3 price_type: 102 price_num: 5 item_id: 60008 item_num: 1 }");
             return panel;
         },
         "scrollview.updateItem1.buybutton"},
        {"shop of the peak arena",
         [&]() -> Node& {
             Node& panel = open("PeakContest.PeakContestShopPanel");
             push<msg::msgs13208>("queue_list { trench: 1 config_id: 3 }");
             return panel;
         },
         "scrollView.scrollNode0.unlock.buybutton"},
        {"merchant on an expedition",
         [&]() -> Node& {
             // Level 31 and event 1 appear in this message, in the panel's argument and in the
             // shop's message. The three have to agree for the goods to belong to the open panel.
             push<msg::msgs14900>(
                 "chapter_info { chapter_index: 3 normal_level_list { config_id: 31 npc_hp_left: 0 "
                 "event_list { index: 1 type: 4 state: 1 } } }");
             Node& panel = open("Expedition.ExpeditionEventStorePanel", {{"level", 31}, {"index", 1}});
             push<msg::msgs14908>("level_config_id: 31 event_index: 1 shop_info { shop_item_list { id: 3 } }");
             return panel;
         },
         "ScrollView.updateItem1.buybutton"},
    };
    for (const auto& row : kCases) {
        SCOPED_TRACE(row.shop);
        Node& panel = row.prepare();
        wait(1);
        clearSent();
        EXPECT_TRUE(panel.need<Button>(row.button).looksEnabled());
        tap(panel, row.button);
        // Checked before the question is answered: the first tap must not send the purchase.
        EXPECT_NOTHING_SENT();
        Dialog* question = scene().getDialog("TerrCommonConfirmPanel");
        // A fatal check, because the next line dereferences the pointer. It ends the test, so the
        // shops after this one aren't tried.
        ASSERT_NE(question, nullptr);
        tap(*question, "ok");
        EXPECT_NE(scene().getDialog("RechargeMainUI"), nullptr);
        scene().closeAllDialog();
        wait(1);
    }
}
