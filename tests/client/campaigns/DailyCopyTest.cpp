/*
 * Plays the server for the daily copies: state messages are written as protobuf text and pushed to
 * the client, and the tests then check SingleManager's stages, the dialogs and the requests that
 * leave the client. SingleManager is a singleton, so the dialogs and the direct calls of a test
 * work on the same stages. A tap needs its dialog to be open, which is why waits stand between
 * steps, and sent messages are cleared before a check that concerns just the next action.
 */
#include "DailyCopies/SingleManager.h"
#include "DailyCopies/SingleStageFightPanel.h"
#include "platform/Widgets.h"
#include "proto/SingleDailyCopy.pb.h"
#include "support/StageTest.h"

namespace {

class DailyCopyTest : public StageTest {
protected:
    void SetUp() override {
        StageTest::SetUp();
        setLord(60);
        clearSent();
    }
    SingleManager& copies() { return SingleManager::instance(); }
    // Dereferences the result of getStage() without a check, so the id must belong to an existing
    // stage.
    const GameSingleStage& stage(int id) { return *copies().getStage(id); }
    // Returns the state of the first copy. `scores` are the best results of its difficulties, in percent.
    static std::string state(const std::vector<int>& scores, const std::string& more = "left_times: 2") {
        // Ids count up from 51, so state({100, 99}) gives 51 a score of 100 and 52 a score of 99.
        // A caller that passes `more` replaces the default and has to name left_times itself if it
        // matters.
        std::string text = "daily_copy_list { copy_type: 5 " + more;
        for (size_t i = 0; i < scores.size(); ++i) {
            text += " difficulty_list { id: " + std::to_string(51 + i) + " score: " + std::to_string(scores[i]) + " }";
        }
        return text + " }";
    }
    Dialog& openCopy() {
        Dialog& panel = *scene().openDialog("SingleDaily.SingleStagePanel", 5);
        wait(1);
        // Drops what opening the dialog has sent, so that later checks see just the requests of
        // the player's taps.
        clearSent();
        return panel;
    }
};

}  // namespace

TEST_F(DailyCopyTest, DifficultyOpensWhenPreviousOneIsPassed) {
    using Lock = GameSingleStage::Lock;
    push<msg::msgs12900>(state({100, 99}));
    EXPECT_EQ(stage(51).getLock(), Lock::kOpen);
    EXPECT_EQ(stage(52).getLock(), Lock::kOpen);
    // 99 percent isn't a pass: 52 is open because 51 has 100, but 53 stays locked until 52 reaches
    // 100 too.
    EXPECT_EQ(stage(53).getLock(), Lock::kPrevious);
    // 53 isn't passed either, but the missing level is the reason that is reported. The lord has
    // level 60.
    EXPECT_EQ(stage(54).getLock(), Lock::kLevel);
    EXPECT_EQ(stage(61).getLock(), Lock::kOpen);  // other copies don't depend on this one
    push<msg::msgs12900>(state({0, 100}));        // a lower value doesn't replace the best progress
    EXPECT_TRUE(stage(51).isPassed());
    EXPECT_EQ(stage(53).getLock(), Lock::kOpen);
}

// The first state arrives after the dialog has opened.
TEST_F(DailyCopyTest, PanelSelectsHardestDifficultyUntilPlayerChooses) {
    Dialog& panel = openCopy();
    EXPECT_EQ(textOf(panel, "nandu"), "简单");
    push<msg::msgs12900>(state({100, 100, 20}));
    EXPECT_EQ(textOf(panel, "nandu"), "困难");
    EXPECT_EQ(textOf(panel, "numberjindu"), "20%");
    tap(panel, "tep4");
    EXPECT_EQ(tips(), std::vector<std::string>{"君主65级方可解锁"});
    // From here on the choice is the player's. The same scores arrive again below, and the
    // selection must stay at the first difficulty instead of jumping back to the third.
    tap(panel, "tep1");
    EXPECT_TRUE(isShown(panel, "yitongguan"));
    push<msg::msgs12900>(state({100, 100, 20}, "left_times: 0 reset_times: 2"));
    EXPECT_EQ(textOf(panel, "nandu"), "简单");
    tap(panel, "jiahaodi1");
    wait(1);
    tap(needDialog("CostConfirmPanel"), "ok");
    EXPECT_SENT("msgc12905", "copy_type: 5");
    // One challenge is left after the purchase, so the button for buying disappears although
    // another reset remains.
    reply<msg::msgs12905>("daily_copy { copy_type: 5 left_times: 1 reset_times: 1 }");
    EXPECT_FALSE(isShown(panel, "jiahaodi1"));
    panel.close();
    wait(1);
    EXPECT_EQ(textOf(*scene().openDialog("SingleDaily.SingleStagePanel", 6), "bar.title"), "南征蛮荒");
}

TEST_F(DailyCopyTest, PurchaseIsConfirmedAgainWhenPriceChanges) {
    push<msg::msgs12900>(state({100}, "left_times: 0 reset_times: 1"));
    Dialog& panel = openCopy();
    tap(panel, "jiahaodi1");
    wait(1);
    // Looks the dialog up at each use, because a changed price may bring a new dialog and a kept
    // reference could then dangle.
    const auto question = [this]() -> Dialog& { return needDialog("CostConfirmPanel"); };
    const std::string price = textOf(question(), "prices.price.cost");
    // The price depends on reset_times, so this push makes the open question outdated. Confirming
    // it must not spend the new price unseen: nothing is sent, and the question appears with the
    // new price.
    push<msg::msgs12900>(state({100}, "left_times: 0 reset_times: 2"));
    clearSent();
    tap(question(), "ok");
    wait(1);
    EXPECT_NOTHING_SENT();
    EXPECT_NE(textOf(question(), "prices.price.cost"), price);
    push<msg::msgs12900>(state({100}, "left_times: 2 reset_times: 2"));
    tap(question(), "ok");
    wait(1);
    EXPECT_NOTHING_SENT() << "there are free challenges again";
    EXPECT_EQ(scene().getDialog("CostConfirmPanel"), nullptr);
}

TEST_F(DailyCopyTest, HeroIsInOnlyOneLineUp) {
    push<msg::msgs12900>(state({100, 100}));
    auto& teams = scene().openDialog<SingleStageFightPanel>({.stageId = 53});
    wait(1);
    EXPECT_NOTHING_SENT();  // there is no line-up to save
    tap(teams, "button");
    EXPECT_EQ(tips(), std::vector<std::string>{"不能没有出战阵容"});
    // Fills one row automatically and returns the request that this caused. The request is read
    // before the server's reply is played.
    const auto fill = [&](const std::string& row) {
        tap(teams, "scrollView." + row + ".kaiqi.button");
        wait(1);
        tap(needDialog("SingleStageEmbattleHeroPanel"), "automaticbutton");
        const std::string sent = nextSent();
        reply<msg::msgs12901>("id: 53");
        tap(needDialog("SingleStageEmbattleHeroPanel"), "Battlebutton");
        wait(1);
        return sent;
    };
    EXPECT_TRUE(fill("updateItem1").starts_with("msgc12901 {id: 53 card_list1: "));
    EXPECT_EQ(stage(53).getTeam(1).size(), 6u);
    fill("updateItem2");
    // Six of the seven heroes already stand in the first line-up, so 7 - 6 = 1 is left for the
    // second.
    EXPECT_EQ(stage(53).getTeam(2).size(), 1u);  // the player has seven heroes
    EXPECT_TRUE(isShown(teams, "scrollView.updateItem3.weikaiqi"));

    // The client restores the line-ups, but without heroes who have become deputies.
    const int second = stage(53).getTeam(2).begin()->second;
    // Empties the client's line-ups, so that the heroes found below can come only from the
    // restoring.
    copies().getStage(53)->setAllTeam({});
    // The one hero of the second line-up becomes a deputy of 关羽. That line-up must therefore come
    // back empty, while the first keeps its six heroes.
    own(card(second, "primary: " + std::to_string(uidOf(kGuanYu))));
    copies().onGetStateInfoRequest();
    EXPECT_EQ(stage(53).getTeam(1).size(), 6u);
    EXPECT_TRUE(stage(53).getTeam(2).empty());
    EXPECT_EQ(stage(54).getTeam(1), stage(53).getTeam(1));  // the next difficulty begins with the same line-ups
}

TEST_F(DailyCopyTest, FirstFightOfDailyCopyIsReplayed) {
    push<msg::msgs12900>(state({40}));
    // Only line-up 1 gets a hero, which decides below which team is shown at the end.
    copies().setTeam(51, 1, {{2, kGuanYu}});
    clearSent();
    reply<msg::msgs12902>(
        "daily_copy { id: 51 score: 67 } damage_list { index: 1 damage: 100 } damage_list { index: 2 damage: 0 } "
        "reward_list { id: 101 num: 900 } challenge_times: 1 report_id_list: 8 report_id_list: 9");
    EXPECT_EQ(copies().getChapter(5)->challengeTimes, 1);
    // Report 9 is second in report_id_list. It arrives first, but must not start a replay or bring
    // up the result; that happens with report 8.
    push<msg::msgs12903>("report { id: 9 state: 1 }");
    wait(3);
    EXPECT_EQ(scene().getDialog("SingleStageEndPanel"), nullptr);
    push<msg::msgs12903>("report { id: 8 state: 2 attack { id: 1 } defence { id: 2 } }");
    wait(3);
    const Dialog& end = needDialog("SingleStageEndPanel");
    EXPECT_EQ(textOf(end, "number"), "67%");
    // The improvement over the best result so far: 67 - 40 = 27.
    EXPECT_EQ(textOf(end, "board.change.numbertisheng"), "27%");
    EXPECT_TRUE(isShown(end, "board.team1"));
    EXPECT_FALSE(isShown(end, "board.team2"));  // this line-up was empty
}
