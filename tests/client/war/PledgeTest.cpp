/*
 * Tests the panel in which a legion's leaders choose a pledge, follow its progress and collect the
 * reward. SetUp puts the player into the state in which choosing works: post 2, 18 o'clock, signed
 * up. A tap in the panel sends a request, and the test supplies the server's reply, which updates
 * the open panel.
 */
#include <nlohmann/json.hpp>

#include "WarWeek/EntrantManager.h"
#include "client/legion/FamilyTest.h"
#include "proto/Achievement.pb.h"
#include "proto/Group1.pb.h"
#include "proto/KingWarSignUp.pb.h"
#include "shared/items/ItemIds.h"

// The pledge (投名状) of a legion for the legion war.

namespace {

class PledgeTest : public FamilyTest {
protected:
    static constexpr int64_t kThursday = 1699804800 + 3 * 86400, kHour = 3600;
    void SetUp() override {
        FamilyTest::SetUp();
        GamePlayer::instance().setOpenServerTime(1699000000);
        enter(2, 18, true);
    }
    // The player has this post at the given hour on Thursday, the day of the legion war.
    void enter(int post, int hour, bool isSignedUp) {
        // The clock is set first, so that all that follows happens at this hour. Forgetting the
        // sent messages comes last, so that a test sees only the requests it causes itself.
        setTime(kThursday + hour * kHour);
        enterFamily(post);
        reply<msg::msgs13517>(isSignedUp ? "fight_flag: 1" : "fight_flag: 0");
        tell("");
        forgetSent();
    }
    // An empty state means that no pledge is chosen. The tasks fill the cards in this order, so
    // card 2 holds task 6.
    void tell(const std::string& state) { reply<msg::msgs12150>(state + " task_list: 1 task_list: 6 task_list: 11"); }
    Dialog& open() {
        Dialog& dialog = *scene().openDialog("FamilyRating.FamilWarlordPanel", {{"warType", 1}});
        wait(1);
        return dialog;
    }
    static std::string card(int place, const char* child) {
        return "card" + std::to_string(place) + ".FamilWarlordItemView." + child;
    }
};

}  // namespace

TEST_F(PledgeTest, PledgeCanBeChosenOnlyByLeadersBeforeTheFight) {
    const struct {
        int post, hour;
        bool isSignedUp;
        const char* tip;
    } cases[] = {{5, 16, false, "只有军团长或者副团长才可选择"},
                 {2, 16, true, "报名结束后才可选择"},
                 {1, 20, true, "当前阶段已无法选择"},
                 {1, 18, false, "只有报名成功才能选择"}};
    for (const auto& [post, hour, isSignedUp, tip] : cases) {
        SCOPED_TRACE(tip);
        enter(post, hour, isSignedUp);
        Dialog& panel = open();
        tap(panel, card(2, "choose"));
        // Compares the whole list, so the tip of the previous case must be gone by now.
        EXPECT_EQ(tips(), std::vector<std::string>{tip});
        panel.close();
        wait(4);
    }
    EXPECT_EQ(scene().getDialog("FamilWarlordConfirm"), nullptr);
}

TEST_F(PledgeTest, ChosenPledgeShowsProgressAndReward) {
    Dialog& panel = open();
    EXPECT_EQ(textOf(panel, card(2, "task")), "拥有兵营3个");
    EXPECT_FALSE(isShown(panel, card(1, "mask")));
    tap(panel, card(2, "choose"));
    wait(1);
    Dialog* question = scene().getDialog("FamilWarlordConfirm");
    ASSERT_NE(question, nullptr);
    tap(*question, "ok");
    EXPECT_SENT("msgc12151", "id: 6");
    reply<msg::msgs12151>("id: 6");
    // The message brings only the 2; the 3 comes from the task, which asks for three barracks.
    reply<msg::msgs11900>("achievement { type: 11 progress_list { type: 11 id: 6 num: 2 } }");
    wait(1);
    EXPECT_EQ(textOf(panel, card(2, "progress.num")), "2/3");
    EXPECT_TRUE(isShown(panel, card(1, "mask")) && isShown(panel, card(3, "mask")));
    for (int place = 1; place <= 3; ++place) EXPECT_FALSE(isShown(panel, card(place, "choose")));

    // The task is finished while the panel is open.
    tell("id: 6 reward_state: 1");
    tap(panel, card(2, "box"));
    wait(1);
    tap(needDialog("FamilyRatingWeeklyRewardPanel"), "lingqu");
    EXPECT_SENT("msgc12152", "type: 1");
    reply<msg::msgs12152>("reward_state: 3");

    // Group 0 means that the player is no longer in a legion, so the panel has to close itself.
    push<msg::msgs12109>("group_id: 0");
    EXPECT_TRUE(panel.isClosing());
}
