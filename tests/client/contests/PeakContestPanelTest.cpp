/*
 * Runs the peak contest panel against pushed server states and checks its labels, tips, dialogs
 * and requests. Each test builds a state as protobuf text, which open shows in a new panel and
 * tell replaces while the panel stays open. Both helpers end with an empty queue of sent messages,
 * so a later check sees only what the test's own taps have caused.
 */
#include "Player/GamePlayer.h"
#include "platform/Widgets.h"
#include "proto/Hero.pb.h"
#include "proto/Player.pb.h"
#include "proto/SuperCompete.pb.h"
#include "support/GameTest.h"

namespace {

class PeakContestPanelTest : public GameTest {
protected:
    // Adds the same two opponents to each state, so the rows of the panel are filled. The half
    // second it waits also counts against a pause in the state: pause(3) has about 2.5 seconds
    // left afterwards.
    void tell(const std::string& state) {
        push<msg::msgs13200>(state + R"( challenge_member_list { role_id: 7 rank_id: 9 power: 50 }
                                         challenge_member_list { role_id: 8 rank_id: 5 power: 900 })");
        wait(0.5f);
        clearSent();
    }
    Dialog& open(const std::string& state) {
        push<msg::msgs10400>("hero_list { id: 1 type_id: 10001 }");
        Dialog& panel = *scene().openDialog("PeakContest.PeakContestPanel");
        tell(state);
        return panel;
    }
    void clearSent() {
        while (!nextSent().empty()) {
        }
    }
    // The end of the pause is computed from the server time at the moment of the call, so each new
    // state needs a fresh call. The spaces at both ends let it stand between other fields.
    static std::string pause(int seconds) {
        return " next_refresh_time: " + std::to_string(GamePlayer::instance().getServerTime() + seconds) + " ";
    }
    // This is a plain char pointer. It can be joined to the string from pause(), but joining it to
    // a literal needs std::string(kDefence) first.
    static constexpr const char* kDefence = "power: 100 defened_lineup { card_list: 1 } ";
    static constexpr const char* kFight = "players.updateItem1.fight";
};

}  // namespace

TEST_F(PeakContestPanelTest, ChallengeRequiresDefenceAndEndOfPause) {
    Dialog& panel = open("defened_lineup { }" + pause(95));  // the defence has no heroes
    EXPECT_FALSE(panel.need<Button>(kFight).looksEnabled());
    // The button only looks disabled. It still takes the tap and answers with a tip.
    tap(panel, kFight);
    EXPECT_EQ(tips(), std::vector<std::string>{"请先设置防守阵容再进行挑战"});

    push<msg::msgs10200>("id: 1 level: 60 gold: 1000 diamond: 1000");
    clearSent();
    // Without challenge_times the number of challenges is zero, so the button keeps its normal
    // label even during the pause. With two challenges, the same pause turns it into the button
    // that clears the pause.
    tell(kDefence + pause(95));
    EXPECT_EQ(panel.need<Button>(kFight).getString(), "挑战") << "without a challenge, the end of the pause is useless";
    tell(kDefence + pause(95) + "challenge_times: 2");
    EXPECT_EQ(panel.need<Button>(kFight).getString(), "清除");
    tap(panel, kFight);
    Dialog* question = scene().getDialog("CostConfirmPanel");
    ASSERT_NE(question, nullptr);
    question->close();
    wait(1);

    // A state without next_refresh_time has no pause, so the same button now leads to the fight
    // and no longer to the question about the price.
    tell(std::string(kDefence) + "challenge_times: 2");
    EXPECT_FALSE(isShown(panel, "pause"));
    tap(panel, kFight);
    EXPECT_NE(scene().getDialog("PeakContestDefenseFightPanel"), nullptr);
}

TEST_F(PeakContestPanelTest, NoPaymentWhenPauseEndsDuringConfirmation) {
    push<msg::msgs10200>("id: 1 level: 60");
    Dialog& panel = open(kDefence + pause(3) + "challenge_times: 2");
    tap(panel, kFight);
    Dialog* question = scene().getDialog("CostConfirmPanel");
    ASSERT_NE(question, nullptr);
    // Pushed directly and not through tell, so the clock doesn't move between the question and the
    // new state. The pause is gone when "ok" is tapped, and there is nothing left to pay for.
    push<msg::msgs13200>(std::string(kDefence) + "challenge_times: 2");
    clearSent();
    tap(*question, "ok");
    EXPECT_NOTHING_SENT();
}

TEST_F(PeakContestPanelTest, RefreshSendsOnlyEveryThreeSeconds) {
    Dialog& panel = open(kDefence);
    tap(panel, "refresh");
    EXPECT_SENT("msgc13201", "");
    // The reply also proves that the ignored second tap doesn't disturb the list: the first row
    // shows the new opponent.
    reply<msg::msgs13201>("challenge_member_list { rank_id: 3 name: \"马孟起\" }");
    tap(panel, "refresh");
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(textOf(panel, "players.updateItem1.name"), "马孟起");
    // Four seconds are more than the interval of three, so the next tap sends again.
    wait(4);
    tap(panel, "refresh");
    EXPECT_SENT("msgc13201", "");
}

TEST_F(PeakContestPanelTest, ChallengesCanBeBoughtOnlyWhenNoneAreLeft) {
    Dialog& panel = open(std::string(kDefence) + "challenge_times: 1");
    tap(panel, "buy");
    EXPECT_EQ(tips(), std::vector<std::string>{"今日还有挑战次数，无需购买"});
    // New challenges at midnight, while the question about the price is open.
    push<msg::msgs10200>("id: 1 level: 60 diamond: 10000");
    // With no challenge_times in the state, none are left and the purchase is offered. The next
    // state brings five, so confirming the old question must not send the purchase.
    tell(kDefence);
    tap(panel, "buy");
    Dialog* question = scene().getDialog("CostConfirmPanel");
    ASSERT_NE(question, nullptr);
    tell(std::string(kDefence) + "challenge_times: 5");
    tap(*question, "ok");
    EXPECT_NOTHING_SENT();
    wait(1);
    // The player can't buy more challenges today, so the client offers a membership card.
    tell(std::string(kDefence) + "buy_times: 99");
    tap(panel, "buy");
    EXPECT_NE(scene().getDialog("ConfirmPanel"), nullptr);
}
