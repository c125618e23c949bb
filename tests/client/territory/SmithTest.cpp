/*
 * Tests the client's side of the smithy: fusing books, making inscriptions, hiring a master,
 * raising fortune and exchanging help. A test opens a dialog or calls the smithy object, delivers
 * server messages written as protobuf text, and then checks widgets, tips and the requests that
 * were sent. The fixture provides a lord of level 35 and a filled bag, and the times of a job are
 * relative to the current server time, so wait() can carry a job past its end. Sent requests
 * accumulate, so tests call clearSent() before a step whose requests they want to see alone.
 */
#include "Bag/DepotManager.h"
#include "Bag/PropChoosePanel.h"
#include "Buildings/TerrBuildManager.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"
#include "Smithy/LordEquipMakePanel.h"
#include "Smithy/TerrBlackSmithWorkerPanel.h"
#include "Smithy/TerrBuildingTieJiangPu.h"
#include "Smithy/TerrFortunePanel.h"
#include "platform/Widgets.h"
#include "proto/Building.pb.h"
#include "proto/Fuwen.pb.h"
#include "proto/Hero.pb.h"
#include "proto/Player.pb.h"
#include "support/HeroTest.h"

namespace {

// 101: three ordinary books; 102: two advanced books; 111 to 114: inscriptions, one of them locked; 121: two drawings.
constexpr const char* kBag =
    "bag_item_list { id: 101 type_id: 60001 num: 3 } bag_item_list { id: 102 type_id: 60002 num: 2 } "
    "bag_item_list { id: 111 type_id: 120012 num: 1 } bag_item_list { id: 112 type_id: 120012 num: 1 } "
    "bag_item_list { id: 113 type_id: 120023 num: 1 } bag_item_list { id: 114 type_id: 120011 num: 1 lock: true } "
    "bag_item_list { id: 121 type_id: 1101 num: 2 }";

class SmithTest : public HeroTest {
protected:
    // The base class must be set up first, because the pushes need its environment. clearSent()
    // comes last, so that requests caused by these messages don't count in a test.
    void SetUp() override {
        HeroTest::SetUp();
        push<msg::msgs10200>("id: 1 level: 35 diamond: 5000");
        push<msg::msgs11500>("building_list { id: 1 type: 1 level: 9 } building_list { id: 10 type: 9 level: 3 }");
        push<msg::msgs10600>(kBag);
        clearSent();
    }
    TerrBuildingTieJiangPu& smithy() { return TerrBuildingTieJiangPu::get(); }
    static std::string at(int64_t seconds) { return std::to_string(GamePlayer::instance().getServerTime() + seconds); }
    // A job that takes a whole day and ends in `left` seconds.
    static std::string job(int64_t left, const std::string& more = {}) {
        // Both times are derived from `left`, so the duration is one day whatever the argument is.
        // For example, job(-1) started 86401 seconds ago and ended one second ago. `more` goes
        // inside mix_data, not next to it.
        return "mix_data { timestamp: " + at(left - 86400) + " end_time: " + at(left) +
               " mix_item_id_list: [60001, 60001, 60001] " + more + " }";
    }
    // Takes the last child of the container, so the container must already have a page. The tests
    // therefore run a frame or wait after opening the dialog and before calling this.
    Node& pageOf(Dialog& panel) { return *panel.need("page").getChildren().back(); }
};

}  // namespace

// Walks through a complete job: empty slots, filled slots, a running job, and the preview after
// collection.
TEST_F(SmithTest, ThreeBooksOfSameStackCanBeFused) {
    auto& panel = scene().openDialog<LordEquipMakePanel>();
    frame();
    clearSent();
    Node& page = pageOf(panel);
    tap(page, "ronghe.poly");
    EXPECT_EQ(tips(), std::vector<std::string>{"材料不足"});
    EXPECT_TRUE(isShown(page, "yulan.tips"));
    tap(page, "ronghe.quickput");  // selects the books of the lowest quality
    EXPECT_EQ(textOf(page, "yulan.itemlist.need1.num"), "14.81%");
    EXPECT_EQ(textOf(page, "ronghe.rhtime"), "24:00:00");
    reply<msg::msgs10429>("fortune_value: 100");  // changes the probabilities
    EXPECT_EQ(textOf(page, "yulan.itemlist.need1.num"), "12.40%");
    tap(page, "ronghe.poly");
    // The request contains bag ids, not type ids. One stack of three books fills three slots, so
    // its id 101 appears three times.
    EXPECT_SENT("msgc10424", "need_item_list: 101 need_item_list: 101 need_item_list: 101");
    reply<msg::msgs10424>(job(86400));
    EXPECT_TRUE(isShown(page, "ronghe.finish"));
    EXPECT_FALSE(isShown(page, "ronghe.accerlate"));
    EXPECT_TRUE(isShown(page, "work.cell3"));
    // After the result has been collected, the preview uses today's fortune instead of the fortune at the start of the
    // job.
    reply<msg::msgs10429>("fortune_value: 100 " + job(-1, "fortune_value: 1 reward_id: 60002 reward_count: 1"));
    // No bag message has removed stack 101, so the same three books can be selected again below.
    // 12.40% belongs to the outer fortune of 100. The value 1 inside mix_data belonged to the job
    // and must no longer count.
    reply<msg::msgs10426>("new_skill_id: 60002 reward_count: 1");
    tap(page, "ronghe.quickput");
    EXPECT_EQ(textOf(page, "yulan.itemlist.need1.num"), "12.40%");
}

// When the job starts, the button for the hired master appears on the page, because two hires are
// left. A late second click must not spend one of them.
TEST_F(SmithTest, SlowSecondClickOnFuseDoesntUseHiredMaster) {
    reply<msg::msgs10429>("hire_npc_times: 2");
    auto& panel = scene().openDialog<LordEquipMakePanel>();
    wait(1);
    Node& page = pageOf(panel);
    tap(page, "ronghe.quickput");
    tap(page, "ronghe.poly");
    reply<msg::msgs10424>(job(86400));
    ASSERT_TRUE(isShown(page, "ronghe.accerlate"));
    // Removes the fuse request from the record. Otherwise EXPECT_NOTHING_SENT() would fail because
    // of the first click.
    clearSent();
    wait(0.5f);
    clickAgain();
    EXPECT_NOTHING_SENT();
}

TEST_F(SmithTest, AutoFillButtonIsGreyWithoutSuitableBooks) {
    // The empty list replaces the bag from SetUp(), so no book is left. The msgs10601 messages
    // below then add single stacks to it.
    push<msg::msgs10600>();
    auto& panel = scene().openDialog<LordEquipMakePanel>();
    frame();
    const auto& fill = pageOf(panel).need<Button>("ronghe.quickput");
    EXPECT_FALSE(fill.looksEnabled());
    push<msg::msgs10601>("bag_item_list { id: 2 type_id: 60101 num: 3 }");  // better than orange, so it can't be fused
    EXPECT_FALSE(fill.looksEnabled());
    // One suitable book is enough to enable the button, although a fusion takes three.
    push<msg::msgs10601>("bag_item_list { id: 1 type_id: 60001 num: 1 }");
    EXPECT_TRUE(fill.looksEnabled());
}

TEST_F(SmithTest, SlotIsClearedWhenBookLeavesBag) {
    auto& panel = scene().openDialog<LordEquipMakePanel>();
    frame();
    Node& page = pageOf(panel);
    tap(page, "ronghe.quickput");
    EXPECT_TRUE(page.need<Button>("ronghe.poly").looksEnabled());
    // A count of 0 removes the stack. All three slots refer to it, so they must be emptied, which
    // greys the fuse button and brings back the sign for adding a book.
    push<msg::msgs10601>("bag_item_list { id: 101 type_id: 60001 num: 0 }");
    EXPECT_FALSE(page.need<Button>("ronghe.poly").looksEnabled());
    EXPECT_TRUE(isShown(page, "itemtipslist.slot1.add"));
}

// Follows a job through its stages: running (item 0), ended but not yet confirmed, reward known
// (item 60002), and collected (no item).
TEST_F(SmithTest, FinishedBookIsCollectedFromBuildingSign) {
    reply<msg::msgs10424>(job(2));
    EXPECT_EQ(smithy().getFuncQueueItem()->itemId, 0);
    wait(3);
    // When the time is over, the client asks for the state of the job by itself. Until the reward
    // has been collected, the smithy must not count as free, or a new job could be started over
    // the finished one.
    EXPECT_SENT("msgc10429", "");
    EXPECT_FALSE(smithy().getPolyInfo().isFree());
    reply<msg::msgs10429>(job(-1, "reward_id: 60002 reward_count: 1"));
    EXPECT_EQ(smithy().getFuncQueueItem()->itemId, 60002);
    clearSent();
    smithy().onFunctionEvent(smithy().getFuncQueueItem()->queueId);
    // Compares the first nine characters only, which is the length of the message name, so the
    // fields of the request don't matter here.
    EXPECT_EQ(nextSent().substr(0, 9), "msgc10426");
    reply<msg::msgs10426>("new_skill_id: 60002 reward_count: 1");
    EXPECT_FALSE(smithy().getFuncQueueItem());
    // Another client may have started a new job since.
    reply<msg::msgs10429>(job(100));
    EXPECT_TRUE(smithy().getPolyInfo().isRunning());
    // The sign shows the job that ends first.
    for (const auto& [left, first] : {std::pair(50, LordEquipMakePanelTabName::kMingWenMake),
                                      std::pair(150, LordEquipMakePanelTabName::kSkillCombine)}) {
        // The book job has 100 seconds left. An inscription with 50 seconds comes before it, and
        // one with 150 seconds comes after it.
        reply<msg::msgs10452>(job(left, "scroll_typeid: 1101"));
        EXPECT_EQ(smithy().getFuncQueueItem()->queueId, first);
    }
    // A reply without mix_data means that there is no job, so the running one is dropped.
    reply<msg::msgs10429>();
    EXPECT_TRUE(smithy().getPolyInfo().isFree());
}

TEST_F(SmithTest, HiredMasterFinishesInscriptionWhichIsThenCollected) {
    reply<msg::msgs10452>("hire_npc_times: 2 " + job(28000, "scroll_typeid: 1101"));
    auto& panel = scene().openDialog<LordEquipMakePanel>({.tab = LordEquipMakePanelTabName::kMingWenMake});
    frame();
    clearSent();
    tap(pageOf(panel), "ronghe.accerlate");
    EXPECT_SENT("msgc10457", "");
    // job(0) ends at the current server time, which already counts as ended. The client therefore
    // tries to collect the inscription at once, without a tap.
    reply<msg::msgs10457>("hire_npc_times: 1 " + job(0, "is_accelerate: 1 scroll_typeid: 1101"));
    EXPECT_SENT("msgc10455", "");
    // The automatic request fails without showing a tip, because the player didn't ask for it. The
    // job must stay ended rather than free, so that the tap on the pickup button can send the
    // request again.
    reply<msg::msgs10455>("err_code: 1");
    // The inscription stays in the smithy until the player collects it.
    EXPECT_TRUE(smithy().getMwPolyInfo().isEnded());
    EXPECT_TRUE(tips().empty());
    clearSent();
    tap(pageOf(panel), "ronghe.pickup");
    EXPECT_SENT("msgc10455", "");
    reply<msg::msgs10455>("reward_id: 120013");
    EXPECT_TRUE(smithy().getMwPolyInfo().isFree());
}

TEST_F(SmithTest, MasterDialogStaysOpenUntilMasterIsHired) {
    auto& panel = scene().openDialog<TerrBlackSmithWorkerPanel>();
    // Ordinary updates of both kinds of jobs must not close the dialog. Only the answer to the
    // hiring itself does.
    reply<msg::msgs10429>("fortune_value: 5");
    reply<msg::msgs10452>();
    wait(1);
    ASSERT_EQ(scene().getDialog<TerrBlackSmithWorkerPanel>(), &panel);
    reply<msg::msgs10436>("hire_npc_times: 5");
    wait(1);
    EXPECT_EQ(scene().getDialog<TerrBlackSmithWorkerPanel>(), nullptr);
}

TEST_F(SmithTest, InscriptionRequiresDrawing) {
    auto& panel = scene().openDialog<LordEquipMakePanel>({.tab = LordEquipMakePanelTabName::kMingWenMake});
    frame();
    clearSent();
    Node& page = pageOf(panel);
    tap(page, "ronghe.quickput");  // uses neither the locked inscription nor the drawing
    tap(page, "ronghe.poly");
    EXPECT_EQ(tips().back(), "请放入图纸");
    EXPECT_EQ(textOf(page, "ronghe.ronghebiaoti"), "请放入图纸");
    EXPECT_EQ(textOf(page, "yulan.itemlist.need1.num"), "13%");
    tap(page, "itemtipslist.slot4.add");
    // The chooser belongs to the panel, so it is looked up there and not in the scene. Stack 121
    // is the only drawing in the bag, so the first item must be that one.
    auto* chooser = panel.getDialog<PropChoosePanel>();
    ASSERT_NE(chooser, nullptr);
    tap(*chooser, "scrollView.updateItem1");
    wait(1);
    EXPECT_EQ(textOf(page, "ronghe.ronghebiaoti"), "准备就绪");
    tap(page, "ronghe.poly");
    // The ids follow the order of the slots, with 112 before 111. The locked stack 114 is absent,
    // and the drawing travels in a field of its own.
    EXPECT_SENT("msgc10453", "material_list: 112 material_list: 111 material_list: 113 scroll_id: 121");
}

TEST_F(SmithTest, FinishingForDiamondsCostsNothingIfJobHasEnded) {
    reply<msg::msgs10424>(job(3));
    auto& panel = scene().openDialog<LordEquipMakePanel>();
    frame();
    tap(pageOf(panel), "ronghe.finish");
    auto* question = scene().getDialog<CostConfirmPanel>();
    ASSERT_NE(question, nullptr);
    // The question was opened with three seconds left and stays open while the job ends. Its
    // answer must be judged by the state at the time of the tap, or the player would pay for a
    // finished job.
    wait(4);
    EXPECT_TRUE(isShown(pageOf(panel), "ronghe.pickup"));
    clearSent();
    tap(*question, "ok");
    EXPECT_NOTHING_SENT();
}

TEST_F(SmithTest, ElixirsCanBeUsedOrBoughtUpToDailyLimit) {
    reply<msg::msgs10429>("buy_fortune_data { type_id: 128 buy_times: 5 }");
    auto& panel = scene().openDialog<TerrFortunePanel>();
    clearSent();
    tap(panel, "elixir1.button");
    EXPECT_EQ(tips(), std::vector<std::string>{"数量不足"});
    auto& button = panel.need<Button>("elixir1.button");
    // A grey button still reacts to a tap, since the tip explains why nothing can be done.
    EXPECT_FALSE(button.looksEnabled());
    // This reply contains no purchases, so the five earlier ones no longer count and the elixir
    // can be bought again.
    reply<msg::msgs10429>("fortune_value: 30");
    EXPECT_TRUE(button.looksEnabled());
    tap(panel, "elixir1.button");
    auto* question = scene().getDialog<CostConfirmPanel>();
    ASSERT_NE(question, nullptr);
    tap(*question, "ok");
    EXPECT_SENT("msgc10435", "type_id: 128 buy_count: 1");
    reply<msg::msgs10435>("type_id: 128 buy_times: 1");
    push<msg::msgs10601>("bag_item_list { id: 131 type_id: 128 num: 1 }");
    wait(1);
    // Now the bag contains the elixir, so the same button uses it instead of asking for diamonds.
    tap(panel, "elixir1.button");
    EXPECT_SENT("msgc10434", "id: 131 num: 1 type_id: 128");
    reply<msg::msgs10434>("fortune_value: 35");
    // The tip shows the difference between the old and the new value: 35 - 30 = 5, and further
    // below 32 - 35 = -3.
    EXPECT_EQ(tips().back(), "运势+5");
    EXPECT_EQ(textOf(panel, "value"), "35");
    EXPECT_TRUE(panel.need<Button>("haoyoupindao").looksEnabled());
    wait(4);
    reply<msg::msgs10434>("fortune_value: 32");
    EXPECT_EQ(tips().back(), "运势-3");
    reply<msg::msgs10435>("type_id: 128 buy_times: 4");
    EXPECT_EQ(smithy().getFortuneItemInfo(*LuckyItemConfig::find(1)).price, 300);
    EXPECT_EQ(smithy().getFortuneItemInfo(*LuckyItemConfig::find(2)).price, 74);
    reply<msg::msgs10434>("fortune_value: 100");
    // At 100, neither an elixir nor help from friends is offered, and both buttons give the same
    // explanation.
    for (const char* path : {"elixir1.button", "haoyoupindao"}) {
        EXPECT_FALSE(panel.need<Button>(path).looksEnabled());
        wait(4);
        tap(panel, path);
        EXPECT_EQ(tips().back(), "运势鸿旺，无需提升");
    }
}

TEST_F(SmithTest, ElixirAsksForConfirmationDuringJob) {
    push<msg::msgs10601>("bag_item_list { id: 131 type_id: 128 num: 2 }");
    reply<msg::msgs10424>(job(5));
    auto& panel = scene().openDialog<TerrFortunePanel>();
    clearSent();
    tap(panel, "elixir1.button");
    // While the job runs, the tap only opens a question, and the request follows after "ok".
    EXPECT_NOTHING_SENT();
    wait(0.5f);
    tap(needDialog("ConfirmPanel"), "ok");
    EXPECT_SENT("msgc10434", "id: 131 num: 1 type_id: 128");
    reply<msg::msgs10434>("fortune_value: 5");
    // The job had five seconds left, so it is over after this wait. The second tap then sends its
    // request without a question.
    wait(6);
    clearSent();
    tap(panel, "elixir1.button");
    EXPECT_SENT("msgc10434", "id: 131 num: 1 type_id: 128");
}

TEST_F(SmithTest, HelpQuestionSaysThatRunningJobIsNotAffected) {
    // Opens the question, copies its text and closes it again. The text is copied before close(),
    // and the waits keep the two calls apart.
    const auto question = [this](Node& panel) {
        tap(panel, "haoyoupindao");
        wait(0.5f);
        Dialog& asks = *needDialog<TerrFortunePanel>().getTopDialog();
        const std::string text = textOf(asks, "text");
        asks.close();
        wait(0.5f);
        return text;
    };
    auto& panel = scene().openDialog<TerrFortunePanel>();
    EXPECT_EQ(question(panel), "是否向当前在线好友发送求助申请？");
    reply<msg::msgs10424>(job(5));
    EXPECT_EQ(question(panel), "对正在进行的锻造无效，运势0点重置。\n是否向当前在线好友发送求助申请？");
}

TEST_F(SmithTest, HelpedPlayerIsRemovedFromHelpList) {
    push<msg::msgs10432>(
        "need_help_list { timestamp: 100 type: 1 role_id: 5 role_name: '典韦' } "
        "need_help_list { timestamp: 200 type: 2 role_id: 6 role_name: '许褚' }");
    EXPECT_EQ(smithy().getHelpListCount(), 2);
    smithy().onHelpFuncionEvent();
    auto& panel = needDialog("TerrBlackSmithHelpPanel");
    wait(1);
    clearSent();
    // The record with the later timestamp comes first, although it is second in the message. The
    // type decides the word in brackets: 2 for the legion, 1 for a friend.
    EXPECT_EQ(textOf(panel, "scrollView.updateItem1.name"), "许褚(军团)");
    const float place = panel.need("scrollView.updateItem1").worldBox().y;
    tap(panel, "scrollView.updateItem1.button");
    EXPECT_SENT("msgc10428", "timestamp: 200 type: 2 roleid: 6");
    // The reply is empty, so the client has to remember which row it asked about and remove that
    // row itself.
    reply<msg::msgs10428>();
    EXPECT_EQ(textOf(panel, "scrollView.updateItem1.name"), "典韦(好友)");
    EXPECT_EQ(panel.need("scrollView.updateItem1").worldBox().y, place) << "the next row moves up to the same place";
    EXPECT_EQ(smithy().getHelpListCount(), 1);
    tap(panel, "helpbutton");
    EXPECT_SENT("msgc10433", "");
    reply<msg::msgs10433>();
    EXPECT_EQ(smithy().getHelpListCount(), 0);
    wait(1);
    EXPECT_EQ(scene().getDialog("TerrBlackSmithHelpPanel"), nullptr);
}

TEST_F(SmithTest, HelpersAreListedWithFortuneTheyGave) {
    auto& panel = *scene().openDialog("Territory.TerrBlackSmithHelpDetailPanel");
    // The dialog is already open when the message arrives, so it must refresh itself. A helper of
    // type 1 gives one point of fortune, and one of type 2 gives two.
    push<msg::msgs10432>(
        "receive_help_list { type: 1 role_id: 5 role_name: '典韦' } "
        "receive_help_list { type: 2 role_id: 6 role_name: '许褚' }");
    EXPECT_EQ(textOf(panel, "number"), "2/10");
    EXPECT_EQ(textOf(panel, "scrollView.updateItem1.name"), "典韦");
    EXPECT_EQ(textOf(panel, "scrollView.updateItem1.number"), " + 1");
    EXPECT_EQ(textOf(panel, "scrollView.updateItem2.number"), " + 2");
}

TEST_F(SmithTest, SmithyOpensAtLevelThirtyFive) {
    // Goes one level below the limit, because SetUp() has already set 35. Below it, request() must
    // return null and no free queue may be reported, or the smithy would be offered too early.
    push<msg::msgs10200>("id: 1 level: 34");
    EXPECT_EQ(smithy().request(), nullptr);
    EXPECT_EQ(tips(), std::vector<std::string>{"君主35级开放"});
    EXPECT_FALSE(smithy().hasEmptyFuncQueue());
    push<msg::msgs10200>("id: 1 level: 35");
    EXPECT_NE(smithy().request(), nullptr);
    EXPECT_TRUE(smithy().hasEmptyFuncQueue());
}
