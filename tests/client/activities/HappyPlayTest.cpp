/*
 * Checks the two draw activities, the roulette with its three reels and the limited recruit, and
 * how they behave once they are over. For the roulette, open() prepares a player with four tickets
 * and chooses whether the animation is skipped; spins are then simulated by replying with won
 * items. The recruit tests build their own state on GameTest, because they need no roulette page.
 * Replies carry an activity id or card id, and the tests check that results reach the right
 * activity and are shown at the right time.
 */
#include "Draws/ActivityHappyPlay.h"

#include "Activity/ActivityManager.h"
#include "Activity/NewActivityManager.h"
#include "Dialog.h"
#include "Draws/ActivityHappyTurnNode.h"
#include "Draws/ActivityLimitRecruit.h"
#include "Item/ItemNode.h"
#include "Player/GamePlayer.h"
#include "platform/Widgets.h"
#include "proto/Activity.pb.h"
#include "proto/Activity1.pb.h"
#include "proto/Bag.pb.h"
#include "proto/Hero.pb.h"
#include "support/Activities.h"
#include "support/GameTest.h"

namespace {

constexpr int kRoulette = NewActivityType::kBingFaRoulette;
constexpr const char* kPage = "page.ActivityHappyTurnTabNode.";

class HappyPlayTest : public GameTest {
protected:
    Dialog& open(bool skips) {
        // The level is set before the activity is listed and the panel opened.
        GamePlayer::instance().setLevel(60);
        push<msg::msgs12009>(listed(kRoulette, 1));
        // Four tickets are enough for one spin but not for ten.
        push<msg::msgs10600>("bag_item_list { id: 1 type_id: 9002 num: 4 }");
        link().sent.clear();
        Dialog& panel = *scene().openDialog("Activity.ActivityBingFaPanel");
        EXPECT_SENT("msgc12038", "activity_id: 110");
        // With the box checked the reels do not turn. Tests that depend on the timing of a spin
        // must pass false.
        panel.need<CheckBox>(std::string(kPage) + "weigouxuan").setSelected(skips);
        frame();
        link().sent.clear();
        return panel;
    }
    static ActivityHappyPlay& roulette() {
        return *NewActivityManager::instance().getActivity<ActivityHappyPlay>(kRoulette);
    }
};

// Returns the item in the middle of a reel.
const ItemNode& middleOf(const Node& reel) {
    const ItemNode* middle = nullptr;
    const float height = reel.getContentSize().height / 2;
    for (const auto& child : reel.getChildren()) {
        const auto* cell = dynamic_cast<const ItemNode*>(child.get());
        // Accepts an item whose centre is less than one unit from the middle of the reel. Call
        // this only when the reel has stopped, because an item has to be there for the result.
        if (cell && std::abs(cell->getPositionY() - height) < 1) middle = cell;
    }
    return *middle;
}

}  // namespace

TEST_F(HappyPlayTest, SpinBuysMissingTickets) {
    Dialog& panel = open(true);
    const std::string page = kPage;
    tap(panel, page + "button1");
    EXPECT_SENT("msgc12039", "activity_id: 110 draw_times: 1");
    // The error ends the first request without a spin, so the second button can be used right
    // away.
    reply<msg::msgs12039>("err_code: 10712");
    GamePlayer::instance().setDiamond(600);
    // Ten spins need ten tickets and the player has four, hence the question about 6 tickets.
    tap(panel, page + "button2");
    Dialog* question = scene().getDialog("CostConfirmPanel");
    ASSERT_NE(question, nullptr);
    EXPECT_EQ(textOf(*question, "prices.note"), "购买6张兵法券，并直接转动藏兵阁转盘");
    tap(*question, "ok");
    EXPECT_SENT("msgc12039", "activity_id: 110 draw_times: 10");
}

TEST_F(HappyPlayTest, ReelsStopAtWonItems) {
    Dialog& panel = open(false);
    const std::string page = kPage;
    const std::string triple = "item_list { id: 266 num: 30 } ";
    // The last spin is incomplete. The player gets its item, but the reels don't turn for it.
    reply<msg::msgs12039>("activity_id: 110 draw_times: 2 " + triple + triple + triple +
                          "item_list { id: 112 num: 5 }");
    // The timing matters: at 3.8 seconds the reels still turn and block the button, at 4.8 the
    // multiplier is visible, and at 5.4 the next spin is possible.
    wait(3.8f);
    tap(panel, page + "button1");
    EXPECT_NOTHING_SENT();
    EXPECT_FALSE(isShown(panel, page + "ItemPanel1.times"));
    wait(1);
    EXPECT_TRUE(isShown(panel, page + "ItemPanel1.times"));
    // All three reels show item 266, which gives the multiplier 3.
    EXPECT_EQ(textOf(panel, page + "ItemPanel3.times.text"), "3倍");
    EXPECT_EQ(middleOf(panel.need(page + "ItemPanel2")).getItemId(), 266);
    wait(0.6f);
    tap(panel, page + "button1");
    EXPECT_SENT("msgc12039", "activity_id: 110 draw_times: 1");
}

TEST_F(HappyPlayTest, ClosingPanelDuringSpinShowsReward) {
    Dialog& panel = open(false);
    reply<msg::msgs12039>(
        "activity_id: 110 draw_times: 1 item_list { id: 266 num: 1 } item_list { id: 112 num: 5 } "
        "item_list { id: 101 num: 9 }");
    wait(1);
    // The reward is held back while the reels turn, so that it doesn't give the result away.
    // Closing the panel must not lose it.
    EXPECT_EQ(scene().getDialog("RewardPanel"), nullptr);
    tap(panel, "close");
    wait(1);
    EXPECT_EQ(scene().getDialog("ActivityBingFaPanel"), nullptr);
    EXPECT_NE(scene().getDialog("RewardPanel"), nullptr);
}

TEST_F(HappyPlayTest, PanelShowsFirstBoxThatIsNotTaken) {
    Dialog& panel = open(true);
    const auto progress = [&panel] { return panel.need<Label>(std::string(kPage) + "box11.text").getString(); };
    // Both roulettes use the same message, so a reply with id 46 must leave this page at 0.
    reply<msg::msgs12038>("activity_id: 46 times: 90");  // for the other roulette
    EXPECT_EQ(progress(), "每日转盘：0/5");
    // Boxes 1 and 2 are taken, so the page shows box 3, which needs 30 spins. 37 spins are enough,
    // and the box can be claimed.
    reply<msg::msgs12038>("activity_id: 110 times: 37 reward_list: [1, 2]");
    EXPECT_EQ(progress(), "每日转盘：37/30");
    EXPECT_TRUE(roulette().isCanReward());
    // The order of the ids in the list must not matter: 3, 1, 2 still leads to box 4 with 60
    // spins.
    reply<msg::msgs12040>("activity_id: 110 box_id: 3 reward_list: [3, 1, 2]");
    EXPECT_EQ(progress(), "每日转盘：37/60");
    // With all five boxes taken there is no target left, and only the number of spins is shown.
    reply<msg::msgs12038>("activity_id: 110 times: 137 reward_list: [1, 2, 3, 4, 5]");
    EXPECT_EQ(progress(), "每日转盘：137");
}

TEST_F(GameTest, LimitRecruitEndsAfterLastRecruit) {
    constexpr int kId = NewActivityType::kLimitRecruit, kZhaoYun = 10005;
    // Records for each recruited hero whether the player already owned it, in the order of the
    // replies.
    struct Witness final : LimitRecruitObserver {
        std::vector<bool> got;
        void onLimitRecruitHero(const HeroCard& hero) override { got.push_back(hero.isGot); }
    } witness;
    GamePlayer::instance().setLevel(30);
    push<msg::msgs12009>(listed(kId, 1));
    const auto recruit = [] {
        return NewActivityManager::instance().getActivity<ActivityLimitRecruit>(NewActivityType::kLimitRecruit);
    };
    // The observer is a local object, so it has to be removed before the test ends.
    recruit()->recruits().addObserver(witness);
    reply<msg::msgs12015>("activity_id: 111 recruit_time: 3 show_card_id: 10005 favours: 40");
    // The hero arrives before the reply, but still counts as new.
    recruit()->onRecruitHeroRequest();
    push<msg::msgs10400>("hero_list { id: 7 type_id: " + std::to_string(kZhaoYun) + " level: 1 }");
    reply<msg::msgs12016>("card_id: 10005 favours: 0 recruit_time: 4");
    // Five recruits are allowed: after the fourth, one is left, and the fifth ends the activity.
    EXPECT_EQ(recruit()->getLeftRecruits(), 1);
    recruit()->onRecruitHeroRequest();
    reply<msg::msgs12016>("card_id: 10005 favours: 5 recruit_time: 5");
    // The second recruit gives the same hero, which the player owns by now.
    EXPECT_EQ(witness.got, (std::vector<bool>{false, true}));
    const auto isListed = [] {
        const auto hall = ActivityManager::instance().getActivityOrderList(ActFreshMode::kNormal);
        return hall && !hall->empty();
    };
    EXPECT_FALSE(isListed());
    // The same start time means the same run, so the used-up activity must not come back. A new
    // start time, as below, begins a new run.
    push<msg::msgs12009>(listed(kId, 1));
    EXPECT_FALSE(isListed());
    push<msg::msgs12009>(listed(kId, 2));  // the activity begins again
    EXPECT_TRUE(isListed());
    recruit()->recruits().removeObserver(witness);
}

TEST_F(GameTest, LimitRecruitButtonsGiveReasonWhenPlayerOwnsAllExclusiveHeroes) {
    GamePlayer::instance().setLevel(60);
    push<msg::msgs12009>(listed(NewActivityType::kLimitRecruit, 1));
    Node& page = scene().add(
        Registry::find("NewActivity.LimitRecruitTabNode")->make({{"activityId", NewActivityType::kLimitRecruit}}));
    EXPECT_FALSE(isShown(page, "haogandu")) << "the server hasn't named a hero yet";
    // The reply has no show_card_id, which is how the client learns that no exclusive hero is
    // left.
    reply<msg::msgs12015>("activity_id: 111 recruit_time: 3");
    EXPECT_EQ(textOf(page, "haogandu"), "专属武将均已拥有");
    link().sent.clear();
    for (const char* button : {"recruit", "shuaxin"}) {
        // The buttons only look disabled. They still accept taps, because the tip with the reason
        // depends on it.
        EXPECT_FALSE(page.need<Button>(button).looksEnabled());
        tap(page, button);
        EXPECT_EQ(tips(), std::vector<std::string>{"专属武将均已拥有"});
    }
    EXPECT_EQ(scene().getTopDialog(), nullptr) << "the player must not be asked to pay";
    EXPECT_NOTHING_SENT();
}

// The activities end while their pages are open.
TEST_F(GameTest, EndedDrawActivityShowsTipAndSendsNothing) {
    GamePlayer::instance().setLevel(60);
    // The first element is written as a std::tuple so that the type of the list can be deduced;
    // the second is then converted from plain braces.
    for (const auto& [id, view, buttons] :
         {std::tuple(NewActivityType::kLuckyRoulette, "NewActivity.ActivityHappyTurnTabNode",
                     std::pair("button1", "button2")),
          {NewActivityType::kLimitRecruit, "NewActivity.LimitRecruitTabNode", {"recruit", "shuaxin"}}}) {
        push<msg::msgs12009>(listed(id, 1));
        Node& page = scene().add(Registry::find(view)->make({{"activityId", id}}));
        // The start time stays 1, but the end time 2 is long past, so the open page has to notice
        // the end by itself.
        push<msg::msgs12009>(listed(id, 1, 2));
        link().sent.clear();
        for (const char* button : {buttons.first, buttons.second}) {
            tap(page, button);
            EXPECT_EQ(tips(), std::vector<std::string>{"活动已结束"}) << view;
        }
        EXPECT_NOTHING_SENT();
        // The page is removed before the next activity is tried, so that taps and tips concern one
        // page at a time.
        page.removeFromParent();
        frame();
    }
}
