/*
 * Plays the weekly expedition, in which heroes fight guards chapter by chapter, keep their losses,
 * and complete the events that beaten guards leave behind. Test commands jump to a chapter, set a
 * hero's state or choose an event, and ordinary requests then exercise the rule. The helpers fetch
 * the expedition's state anew on each call, so their results reflect the latest request. Gifts not
 * taken before a chapter or week ends are followed into the mail.
 */
#include <set>

#include "ServerTest.h"
#include "heroes/Heroes.h"
#include "proto/Hero.pb.h"
#include "proto/Shop.pb.h"
#include "proto/expedition.pb.h"
#include "shared/campaigns/ExpeditionTables.h"

namespace {

class ExpeditionRulesTest : public ServerTest {
protected:
    // The last number for a hero is his steps, from which his stars follow. The relics command
    // takes the chapter and the number of guards already beaten, so tests begin in the third
    // chapter with no guard beaten.
    ExpeditionRulesTest() {
        setAttrs(player, {{PlayerAttr::level, 40}});
        command("hero 10001 60 20");
        command("relics 3 0");
    }
    msg::msgs14900 relics() { return get<msg::msgs14900, msg::msgc14900>(); }
    // Returns the share of soldiers that a hero has left, or -1 if the server's reply doesn't contain him.
    double hp(int heroId) {
        // The reply needs a name: looping directly over a field of the returned temporary could
        // leave the loop with a destroyed message.
        const msg::msgs14900 state = relics();
        for (const msg::msg_card_info& card : state.card_info()) {
            if (card.id() == uid(heroId)) return card.hp();
        }
        return -1;
    }
    // Requests name a hero by his uid, while the tests know his type. The result is 0 if the
    // player doesn't have him.
    int64_t uid(int heroId) {
        for (const msg::msghero& hero : heroesOf(player)) {
            if (hero.type_id() == heroId) return hero.id();
        }
        return 0;
    }
    // Level 0 means the boss, and 31 is the first guard of chapter 3.
    std::string fight(int heroId, int level) {
        return ask<msg::msgc14901>("card_id: " + std::to_string(uid(heroId)) +
                                   " level_config_id: " + std::to_string(level));
    }
    // Depending on the item, the target is a hero's uid or a guard's number, and it stays 0 for
    // items that need none.
    std::string use(int itemId, int64_t target = 0) {
        return ask<msg::msgc14903>("item_id: " + std::to_string(itemId) + " target: " + std::to_string(target));
    }
    // Defeats the first guard of the third chapter and puts an event of this kind in his place.
    void leave(int kind, int turn = 0) {
        // The first command has to come first, since it makes the guard count as beaten and so
        // gives the event a place. For caves, which are kind 3, the turn selects which heroes may
        // enter.
        command("relics 3 1");
        command("relic_event " + std::to_string(kind) + " " + std::to_string(turn));
    }
    // Looks at the first guard only, where leave puts its event, so 0 means that the event is
    // completed.
    int events() { return relics().chapter_info().normal_level_list(0).event_list_size(); }
    // Ends with a space, so that callers can append further fields directly.
    static constexpr const char* kEvent = "level_config_id: 31 event_index: 1 ";
};

}  // namespace

TEST_F(ExpeditionRulesTest, SoldierLossesAreKeptBetweenExpeditionFights) {
    EXPECT_EQ(fight(10001, 0), "err_code: 请先击败所有守卫");  // the boss comes after the other guards
    EXPECT_EQ(fight(10001, 21), "err_code: 目标无效");         // this guard belongs to another chapter
    command("relic_hero 10005 100");
    fight(10005, 31);  // the hero is far too weak
    EXPECT_EQ(hp(10005), 0);
    EXPECT_EQ(fight(10005, 31), "err_code: 该武将已经阵亡");
    // The guard won but may have lost soldiers, so his share lies above 0 and can still be 1.
    const double left = relics().chapter_info().normal_level_list(0).npc_hp_left();
    EXPECT_GT(left, 0);
    EXPECT_LE(left, 1);
    fight(10001, 31);
    EXPECT_EQ(gains(), "金币 +8500, 遗迹币 +60, 金创药 +1");
    EXPECT_EQ(relics().chapter_info().normal_level_list(0).npc_hp_left(), 0);
    EXPECT_EQ(relics().kill_npc_count(), 1);
    EXPECT_GE(events(), 1);
}

TEST_F(ExpeditionRulesTest, ExpeditionRefusesDeputies) {
    // Makes a hero the deputy of 10001, and an id of 0 clears the place again.
    const auto name = [this](int64_t deputy) {
        ask<msg::msgc10405>("id: " + std::to_string(uid(10001)) + " pos: 1 card_id: " + std::to_string(deputy));
    };
    name(uid(10005));
    EXPECT_EQ(fight(10005, 31), "err_code: 没有这位武将");
    // A deputy is refused in caves as well as in fights. This also beats guard 31, which is why
    // the last fight of the test is against 32.
    leave(3);
    EXPECT_EQ(ask<msg::msgc14913>(kEvent + ("card_id: " + std::to_string(uid(10005)))), "err_code: 没有这位武将");
    name(0);
    EXPECT_TRUE(has(fight(10005, 32), "fight_report"));
}

TEST_F(ExpeditionRulesTest, NextChapterRequiresDefeatedBossOrItem) {
    EXPECT_EQ(ask<msg::msgc14902>(), "err_code: 请先击败本章首领");
    // Five beaten guards include the boss, so the way to the next chapter is open.
    command("relics 3 5");
    EXPECT_EQ(ask<msg::msgc14902>(), "");
    EXPECT_EQ(relics().chapter_info().chapter_index(), 4);
    // Two are given, so that the second use fails because of the weekly limit and not for want of
    // the item. The first use works although the boss of chapter 4 still stands.
    setItems(9014, 2);
    EXPECT_EQ(use(9014), "item_id: 9014");
    EXPECT_EQ(gains(), "凌霄羽 -1");
    EXPECT_EQ(relics().chapter_info().chapter_index(), 5);
    EXPECT_EQ(use(9014), "err_code: 本轮的使用次数达到上限");  // this item can be used once a week
    pass(7 * 86400);                                           // the expedition starts again each week
    EXPECT_EQ(relics().chapter_info().chapter_index(), 1);
    EXPECT_EQ(relics().item_use_info_size(), 0);
}

TEST_F(ExpeditionRulesTest, HealingItemsAreRefusedForHealthyHeroes) {
    for (const int item : {9011, 9012, 9013}) setItems(item, 2);
    EXPECT_EQ(use(9011, uid(10001)), "err_code: 目标无效");
    EXPECT_EQ(use(9012, uid(10001)), "err_code: 目标无效");
    // The hero now has no soldiers left. Item 9011 brings him back with half of them, and 9012
    // then heals him from 0.5 to 1.
    command("relic_hero 10001 0");
    use(9011, uid(10001));
    EXPECT_EQ(hp(10001), 0.5);
    use(9012, uid(10001));
    EXPECT_EQ(hp(10001), 1);
    // This item beats a guard without a fight, so its target is the guard's number instead of a
    // hero.
    use(9013, 31);
    EXPECT_EQ(relics().kill_npc_count(), 1);
    // One of two is left in both cases, so the refused use of 9011 cost nothing.
    EXPECT_EQ(std::tuple(countOf(player, 9011), countOf(player, 9013)), std::tuple(1, 1));
    EXPECT_EQ(ask<msg::msgc14919>("reward_id: 1"), "reward_id: 1");
    EXPECT_EQ(gains(), "技能卷轴 +10, 遗迹币 +50, 金创药 +1");
    EXPECT_EQ(ask<msg::msgc14919>("reward_id: 1"), "err_code: 尚未达到领取条件");
    use(9013, 32);
    // Copies the list, because the reply it comes from ends with this statement.
    const auto guards = relics().chapter_info().normal_level_list();
    EXPECT_EQ(std::pair(guards[0].event_list_size(), guards[1].event_list_size()), std::pair(1, 2))
        << "every second guard leaves two events";
}

TEST_F(ExpeditionRulesTest, ExpeditionEventsDisappearWhenCompleted) {
    leave(1);
    ask<msg::msgc14904>(kEvent);
    // The event's details arrive before the reply itself, which is why the checks read the first
    // text.
    EXPECT_EQ(received(), (std::vector<std::string>{"msgs14905", "msgs14904"}));
    EXPECT_TRUE(has(player.texts.front(), kEvent));
    const std::string answer = std::string(kEvent) + "question_id: ";
    EXPECT_TRUE(has(ask<msg::msgc14912>(answer + "1 choose: 3"), "result: 1"));
    EXPECT_EQ(gains(), "金币 +5000, 遗迹币 +15");
    // A wrong answer brings nothing but still uses up the question, and the event ends after the
    // third question even so.
    EXPECT_TRUE(has(ask<msg::msgc14912>(answer + "2 choose: 2"), "result: 2"));
    EXPECT_EQ(gains(), "");
    EXPECT_EQ(ask<msg::msgc14912>(answer + "2 choose: 1"), "err_code: 事件已经消失");  // answered already
    ask<msg::msgc14912>(answer + "3 choose: 1");
    EXPECT_EQ(events(), 0);

    leave(2);  // the offer costs 60 diamonds
    // One diamond short of the price, to test the exact limit.
    setItems(Item::diamond, 59);
    EXPECT_EQ(ask<msg::msgc14911>(std::string(kEvent) + "choose: 1"), "err_code: 3");
    setItems(Item::diamond, 60);
    ask<msg::msgc14911>(std::string(kEvent) + "choose: 1");
    EXPECT_EQ(gains(), "元宝 -60, 升星石 +6, 遗迹币 +80, 金创药 +3");
    EXPECT_EQ(events(), 0);

    leave(3, 1);  // the cave is for heroes of Shu
    const auto send = [&](int heroId) {
        return ask<msg::msgc14913>(std::string(kEvent) + "card_id: " + std::to_string(uid(heroId)));
    };
    EXPECT_EQ(send(10106), "err_code: 该武将不符合条件");
    // The hermit's gift has to be fetched with a second request. Until then the event stays and
    // shows the hermit again when it is opened.
    EXPECT_TRUE(has(send(10001), "hole_event_id: 4"));
    ask<msg::msgc14904>(kEvent);
    EXPECT_TRUE(has(player.texts.front(), "hole_event_id: 4"));
    EXPECT_EQ(ask<msg::msgc14914>(kEvent), std::string("level_config_id: 31 event_index: 1"));
    EXPECT_EQ(gains(), "遗迹币 +200, 战谱残页 +20, 还魂丹 +1");
    EXPECT_EQ(events(), 0);

    leave(3, 1);
    send(10001);  // finds something without a hermit
    EXPECT_EQ(gains(), "遗迹币 +80, 遗迹钥匙 +1");
    // The same hero enters the same kind of cave, yet each visit ends differently, so the order of
    // the visits above and here matters. He keeps 0.7 of his soldiers after the third and none
    // after the fourth.
    for (const double left : {0.7, 0.0}) {  // the third cave wounds the hero, and he falls in the fourth
        leave(3, 1);
        send(10001);
        EXPECT_NEAR(hp(10001), left, 1e-6);
    }

    leave(3, 0);  // requires two stars, which are ten steps
    command("hero 10005 60 9");
    EXPECT_EQ(send(10005), "err_code: 该武将不符合条件");
    command("hero 10005 60 10");
    EXPECT_TRUE(has(send(10005), "hole_event_id"));
    // This hero has 20 steps, twice what the cave above asked for, so he is refused for who he is.
    for (const int turn : {3, 4}) {  // a certain hero, or an orange one
        leave(3, turn);
        command("hero 10038 60 20");
        EXPECT_EQ(send(10038), "err_code: 该武将不符合条件") << turn;
    }
}

TEST_F(ExpeditionRulesTest, MerchantGiftRequiresEnoughPurchases) {
    leave(4);
    const auto buy = [&](int position) {
        return ask<msg::msgc14915>(std::string(kEvent) + "shop_item_id: " + std::to_string(position));
    };
    const auto choose = [&] { return ask<msg::msgc14916>(std::string(kEvent) + "reward_id: 1"); };
    setItems(Item::diamond, 2000);
    setItems(178, 2000);
    // Three purchases exhaust the limit of this position. Each costs 80 diamonds, but gains shows
    // 80 and not 240, since it covers the latest request alone.
    for (int times = 0; times < 3; ++times) buy(3);  // position 3 sells keys
    EXPECT_EQ(gains(), "元宝 -80, 遗迹钥匙 +2");
    EXPECT_EQ(buy(3), "err_code: 已达限购次数");
    EXPECT_EQ(choose(), "err_code: 好感度不足");
    // Brings the spending to 3 * 80 + 320 = 560 diamonds. The next purchase makes it 880 and the
    // favour 100, which is enough for the gift, but still below the 1200 for reward 5.
    buy(5);
    EXPECT_EQ(choose(), "err_code: 好感度不足") << "4 purchases and 560 diamonds bring a favour of only 96";
    buy(5);
    EXPECT_FALSE(has(choose(), "err_code"));
    EXPECT_EQ(gains(), "遗迹币 +100, 金创药 +3");
    EXPECT_EQ(choose(), "err_code: 尚未达到领取条件");
    EXPECT_EQ(countOf(player, Item::diamond), 2000 - 3 * 80 - 2 * 320);
    EXPECT_EQ(ask<msg::msgc14916>(std::string(kEvent) + "reward_id: 5"), "err_code: 尚未达到领取条件")
        << "requires 1200 diamonds";
    ask<msg::msgc14904>(kEvent);
    EXPECT_TRUE(has(player.texts.front(), "super_reward_list: 1 favorable_value: 100 gold_cost: 880"));
    EXPECT_TRUE(has(player.texts.front(), "{ id: 3 buy_times: 3 }"));
}

TEST_F(ExpeditionRulesTest, UnclaimedMerchantGiftArrivesByMail) {
    setItems(Item::diamond, 9000);
    setItems(9014, 1);
    // Four purchases at 320 make 1280 diamonds, which passes the 1200 needed for reward 5. Only
    // reward 1 is taken, so the other is left for the mail.
    const auto spend = [&] {
        command("relic_event 4 0");
        for (int times = 0; times < 4; ++times) ask<msg::msgc14915>(std::string(kEvent) + "shop_item_id: 5");
        ask<msg::msgc14916>(std::string(kEvent) + "reward_id: 1");
    };
    command("relics 3 5");
    spend();
    use(9014);  // goes to the next chapter
    const int64_t swords = lettersBrought("奖励补发", 9013);
    EXPECT_EQ(swords, 2);
    EXPECT_EQ(lettersBrought("奖励补发", 9012), 0) << "he has already taken this gift";
    command("relics 3 5");
    spend();
    // The end of the week closes the merchant just as the next chapter did. The count covers both
    // letters, hence the sum.
    pass(7 * 86400);
    EXPECT_EQ(lettersBrought("奖励补发", 9013), swords + 2);
}

TEST_F(ExpeditionRulesTest, HermitsGiftArrivesByMailWhenChapterOrWeekEnds) {
    // Meets the hermit without fetching his gift. He comes with the first cave visit, so the test
    // waits for a new week before it meets him again. The boss counts as beaten, which lets the
    // next chapter begin.
    const auto meetHermit = [&] {
        command("relics 3 5");
        command("relic_event 3 1");
        EXPECT_TRUE(has(ask<msg::msgc14913>(std::string(kEvent) + "card_id: " + std::to_string(uid(10001))),
                        "hole_event_id: 4"));
    };
    meetHermit();
    ask<msg::msgc14902>();
    EXPECT_EQ(lettersBrought("奖励补发", 9011), 1);
    pass(7 * 86400);
    EXPECT_EQ(lettersBrought("奖励补发", 9011), 1) << "the gift should arrive only once";
    meetHermit();  // another hermit, in the second week
    pass(7 * 86400);
    EXPECT_EQ(lettersBrought("奖励补发", 9011), 2);
}

TEST_F(ExpeditionRulesTest, FirstBoxIsFreeAndOthersCostKeys) {
    leave(5);
    std::set<int> prizes;
    // An error is returned before parsing, since it isn't a msgs14917. Otherwise the prize's
    // number goes into the set, where a repeated one makes insert report false.
    const auto open = [&](int box) {
        const std::string reply = ask<msg::msgc14917>(std::string(kEvent) + "box_index: " + std::to_string(box));
        if (has(reply, "err_code")) return reply;
        msg::msgs14917 opened;
        google::protobuf::TextFormat::ParseFromString(reply, &opened);
        EXPECT_TRUE(prizes.insert(opened.reward_id()).second) << "each prize comes once";
        return reply;
    };
    setItems(9015, 2);
    EXPECT_FALSE(has(open(1), "err_code"));
    EXPECT_NE(gains(), "");
    // A box that is already open can't be opened again, and the two keys counted below show that
    // the first one cost none.
    EXPECT_EQ(open(1), "err_code: 目标无效");
    ask<msg::msgc14904>(kEvent);
    EXPECT_TRUE(has(player.texts.front(), "box_state_list: 1 box_state_list: 0 "));
    EXPECT_TRUE(has(player.texts.front(), "reward_state_list: 1"));
    EXPECT_EQ(countOf(player, 9015), 2);
    open(2);
    // Sets the keys to 9 whatever box 2 cost. Boxes 3 and 4 take two of them, and the fifth is
    // refused although 7 are left, so the limit is four boxes.
    setItems(9015, 9);
    for (const int box : {3, 4}) open(box);
    EXPECT_EQ(open(5), "err_code: 抽奖次数不足");
    EXPECT_EQ(countOf(player, 9015), 7);
}

TEST_F(ExpeditionRulesTest, RuinsShopRefreshesBecomeMoreExpensive) {
    const auto shop = [&] { return get<msg::msgs11305, msg::msgc11305>("shop_type: 35"); };
    const msg::msgs11305 first = shop();
    for (const auto& goods : first.queue_list()) EXPECT_EQ(goods.cost_id(), 178);
    // The free refreshes are used up first, as they would otherwise shift the prices counted
    // below.
    const auto free = first.refresh_time();
    for (int times = 0; times < free; ++times) ask<msg::msgc11307>("shop_type: 35");
    // Without item 119, the refreshes have to be paid with diamonds.
    setItems(119, 0);
    setItems(Item::diamond, 1000);
    // Five refreshes cost 50 each and the sixth 100, which leaves 650 of the 1000 diamonds.
    for (int times = 0; times < 6; ++times) ask<msg::msgc11307>("shop_type: 35");
    EXPECT_EQ(countOf(player, Item::diamond), 1000 - 5 * 50 - 100);
}
