/*
 * Tests the wish wheels for beasts and red heroes: paying for draws, collecting prizes, ranking,
 * blessings, boxes of luck and the exchange of souls. The fixture raises the level and lists both
 * activities, and a dialog opens with an empty record of sent messages. Taps then lead to
 * requests, and replies pushed by hand update the models, whose state is read directly or through
 * the page. Some steps need a wait, because the wheel, a tip or a closing dialog must finish
 * first.
 */
#include "Draws/WishActivity.h"

#include "Activity/NewActivityManager.h"
#include "Dialog.h"
#include "Item/ItemNode.h"
#include "Player/GamePlayer.h"
#include "platform/Widgets.h"
#include "proto/Activity.pb.h"
#include "proto/Activity1.pb.h"
#include "proto/Activity2.pb.h"
#include "proto/Monster.pb.h"
#include "proto/Player.pb.h"
#include "support/Activities.h"
#include "support/GameTest.h"

namespace {

constexpr int kBeasts = NewActivityType::kAnimalTable, kTicket = 299;
constexpr const char* kWishPage = "page.AnimalsTurnTableNode.";

class WishTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        GamePlayer::instance().setLevel(70);
        push<msg::msgs12009>(listed(kBeasts, 1) + listed(NewActivityType::kRedHeroTable, 1));
    }
    Dialog& open(const std::string& name = "AnimalsTurnTableMainPanel") {
        Dialog& panel = *scene().openDialog("Activity." + name);
        // Lets the page finish its first frame, so that the requests it sends on opening are
        // cleared with the rest.
        frame();
        link().sent.clear();
        return panel;
    }
    static void skip(Dialog& panel) { panel.need<CheckBox>(std::string(kWishPage) + "weigouxuan").setSelected(true); }
    static ActivitykAnimalTable& beasts() {
        return *NewActivityManager::instance().getActivity<ActivitykAnimalTable>(kBeasts);
    }
};

}  // namespace

// Ten draws with three tickets leave seven to buy. At 8000 diamonds each that is 56000, exactly
// what the player owns, so the limit itself must still be accepted.
TEST_F(WishTest, WishUsesTicketsFirstAndDiamondsForMissingOnes) {
    Dialog& panel = open();
    skip(panel);
    const std::string ten = std::string(kWishPage) + "button2";
    setItems(kTicket, 3);
    GamePlayer::instance().setDiamond(56'000);
    tap(panel, ten);
    Dialog* question = scene().getDialog("CostConfirmPanel");
    ASSERT_NE(question, nullptr);
    EXPECT_EQ(textOf(*question, "text"), "祈愿券不足，是否花费");
    EXPECT_EQ(textOf(*question, "prices.note"), "购买7张祈愿券,并直接祈愿");
    EXPECT_EQ(textOf(*question, "prices.price.cost"), "56000");
    tap(*question, "ok");
    EXPECT_SENT("msgc12053", "draw_times: 10");
    // After a refusal, the player can draw again. With enough tickets, no question opens.
    reply<msg::msgs12053>("err_code: 10712");
    setItems(kTicket, 10);
    // Gives the question and the refusal time to go before the next tap.
    wait(1);
    tap(panel, ten);
    EXPECT_SENT("msgc12053", "draw_times: 10");
}

TEST_F(WishTest, WheelStopsOncePerDrawAndAddsUpEqualItems) {
    struct Witness final : PrizeDrawObserver {
        PrizeDraw last;
        // Copies the draw, because the test reads it after the call has returned.
        void onActivityPrizeDraw(int, const PrizeDraw* draw) override { last = *draw; }
    } witness;
    beasts().draws().addObserver(witness);
    reply<msg::msgs12053>("item_list: [302, 302, 299, 777] count_list: [500, 100, 5]");  // item 777 has no count
    // Three entries have a count, so the light stops three times. The prizes are merged by item:
    // 500 + 100 = 600 of item 302, and 5 of item 299.
    EXPECT_EQ(witness.last.places, (std::vector<int>{2, 3, 8}));
    ASSERT_EQ(witness.last.prizes.size(), 2U);
    EXPECT_EQ(witness.last.prizes[0].count, 600);
    // The player also gets prizes that aren't on the wheel.
    reply<msg::msgs12053>("item_list: [301] count_list: [1]");
    // Item 301 has no place on the wheel, so there is no stop, but it must still be listed as a
    // prize.
    EXPECT_TRUE(witness.last.places.empty());
    EXPECT_EQ(witness.last.prizes.size(), 1U);
    // The witness lives only in this test, so it must leave the activity before it goes out of
    // scope.
    beasts().draws().removeObserver(witness);
}

TEST_F(WishTest, NewBeastIsShownAfterWheelStops) {
    Dialog& panel = open();
    setItems(kTicket, 1);
    tap(panel, std::string(kWishPage) + "button1");
    reply<msg::msgs12053>("item_list: 100009 count_list: 1");
    // The new beast arrives while the wheel is still turning. Its dialog must be held back, or it
    // would give away the result: it is absent after 2 seconds and present after 6.
    push<msg::msgs14306>("monster { type_id: 100009 level: 1 }");
    wait(2);
    EXPECT_EQ(scene().getDialog("MythicalAnimalsGetPanel"), nullptr);
    wait(4);
    EXPECT_NE(scene().getDialog("ActivityPrizeDrawRewardPanel"), nullptr);
    EXPECT_NE(scene().getDialog("MythicalAnimalsGetPanel"), nullptr);
}

TEST_F(WishTest, TapOnBeastOpensItsDetails) {
    Dialog& panel = open();
    // Returns the name of the beast's skill, which serves to tell beasts apart, or an empty string
    // if no details opened. It closes the details and waits, so that the next tap reaches the page
    // again.
    const auto tapBeast = [&](const std::string& path) {
        tap(panel, path);
        Dialog* details = scene().getDialog("MythicalAnimalsDetailsPanel");
        const std::string skill = details ? textOf(*details, "about.jineng.name") : "";
        if (details) details->close();
        wait(1);
        return skill;
    };
    const std::string onWheel = tapBeast(std::string(kWishPage) + "wheel.hub");
    EXPECT_NE(onWheel, "");
    tap(panel, "tep2");
    const std::string page = "page.AnimalsTurnTableExchangeNode.";
    EXPECT_EQ(tapBeast(page + "leaf"), onWheel);
    const std::string other = tapBeast(page + "scrollView.updateItem1.leaf");
    EXPECT_TRUE(other != "" && other != onWheel) << other;
}

TEST_F(WishTest, DevotionRankingShowsSharesAndSendsBlessings) {
    // Makes the player role 7, the second entry in the ranking below.
    push<msg::msgs10200>("id: 7 level: 70");
    Dialog& panel = open();
    const std::string page = kWishPage;
    EXPECT_EQ(textOf(panel, page + "rank1.name"), "暂无玩家上榜");
    reply<msg::msgs12056>(
        "pool_id: 2 buy_times: 55 bened_times: 1 lucky_value: 300 reward_list: 1 "
        "rank_role_list { id: 9 name: '关云长' value: 75 bened_value: 0 } "
        "rank_role_list { id: 7 name: '刘玄德' value: 25 bened_value: 4 } "
        "record_list { name: '<R1>张翼德' item_name: '白虎' item_count: 1 }");
    // A colour tag in a player's name is shown as text.
    EXPECT_NE(textOf(panel, page + "records.updateItem1.text").find(Label::escape("<R1>张翼德")), std::string::npos);
    // The devotion values 75 and 25 add up to 100, so the first share is 75. The blessings are 0
    // and 4, so role 9 has no share in them.
    EXPECT_EQ(beasts().getRanking()[0].devotionShare, 75);
    EXPECT_EQ(beasts().getRanking()[0].blessingShare, 0);
    // The 4 is the bened_value of the player's own entry, role 7.
    EXPECT_EQ(textOf(panel, page + "blessing"), "我的祝福 <A2>4");
    EXPECT_EQ(textOf(panel, page + "rank1.name"), "关云长");
    // Only two roles are ranked, so the third place gives a tip and no request.
    tap(panel, page + "rank3.bless");
    EXPECT_EQ(tips(), std::vector<std::string>{"该排名无玩家"});
    tap(panel, page + "rank1.bless");
    EXPECT_SENT("msgc12055", "target_role_id: 9");
    reply<msg::msgs12055>();
    EXPECT_SENT("msgc12056", "");  // the ranking has changed
    // The second box of luck is ready, the first was taken.
    tap(panel, page + "box2");
    Dialog* box = scene().getDialog("RewardShowPanel");
    ASSERT_NE(box, nullptr);
    tap(*box, "lingqu");
    EXPECT_SENT("msgc12054", "box_id: 2");
    reply<msg::msgs12054>("box_id: 2");
    // Box 2 stands at index 1. The reply alone marks it as taken, without a new ranking message.
    EXPECT_EQ(beasts().getRewardList()[1].state, RewardBox::State::kClose);
}

TEST_F(WishTest, BeastSoulsCanBeExchanged) {
    Dialog& panel = open();
    tap(panel, "tep2");
    const std::string choose = "page.AnimalsTurnTableExchangeNode.scrollView.updateItem1.buybutton";
    tap(panel, choose);
    EXPECT_EQ(tips(), std::vector<std::string>{"碎片不足，前往神兽圣殿祈愿可获得"});
    EXPECT_EQ(scene().getDialog("AnimalsExchangePanel"), nullptr);
    // Waits until the first tip has vanished, so that the later check finds only its own.
    wait(4);
    setItems(101009, 7);
    tap(panel, choose);
    Dialog* exchange = scene().getDialog("AnimalsExchangePanel");
    ASSERT_NE(exchange, nullptr);
    EXPECT_EQ(textOf(*exchange, "text"), "1个尸鲲残魂兑换1个火麒麟残魂");
    // The count starts at zero, which must be refused with a tip while the dialog stays open.
    tap(*exchange, "exchange");
    EXPECT_EQ(tips(), std::vector<std::string>{"请选择兑换数量"});
    tap(*exchange, "jia10");
    // Adding ten is limited by the stock: with seven souls at one for one, the count stops at 7.
    EXPECT_EQ(textOf(*exchange, "changecount"), "7");
    link().sent.clear();
    tap(*exchange, "exchange");
    // The request names the soul that the player receives, 101008, and not 101009, which is paid.
    EXPECT_SENT("msgc12064", "excharge_itemid: 101008 count: 7");
    reply<msg::msgs12064>("excharge_itemid: 101008");
    wait(1);
    EXPECT_EQ(scene().getDialog("AnimalsExchangePanel"), nullptr);
}

TEST_F(WishTest, RedHeroWheelShowsOnlyBoxesOfItsPool) {
    auto& heroes = *NewActivityManager::instance().getActivity<ActivitykRedHeroTable>(NewActivityType::kRedHeroTable);
    // Box 6 is already claimed and stands first in the list of five, so boxes of another pool are
    // left out. With 30 draws box 7 is ready, and once it is claimed nothing more can be taken.
    reply<msg::msgs12061>("pool_id: 2 buy_times: 30 reward_list: 6");
    EXPECT_TRUE(heroes.hasRewardCanReceive());
    ASSERT_EQ(heroes.getRewardList().size(), 5U);
    EXPECT_EQ(heroes.getRewardList()[0].state, RewardBox::State::kClose);
    reply<msg::msgs12063>("reward_id: 7");
    EXPECT_FALSE(heroes.hasRewardCanReceive());
}
