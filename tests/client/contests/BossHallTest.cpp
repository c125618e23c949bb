/*
 * Tests the hall of bosses from the server's messages up to the widgets. Each test feeds protobuf
 * text through reply() or push(), which changes the state of PrincipalBossManager, then taps
 * widgets and compares shown texts, tips and sent requests. National bosses (wn_boss_list) and
 * exclusive bosses (ex_boss_list) have separate ids, limits and reasons for refusal. Times are
 * given relative to kNow, so the expected results depend on the clock that the fixture sets first.
 */
#include "BossHall/PrincipalBossDialogs.h"
#include "BossHall/PrincipalBossPanel.h"
#include "Fight/StageFailedPanel.h"
#include "Fight/StageVictoryPanel.h"
#include "Net/Socket.h"
#include "Player/DayEvents.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "proto/Building.pb.h"
#include "support/HeroTest.h"

namespace {

class BossHallTest : public HeroTest {
protected:
    // Seven heroes are one more than the six that a boss fight requires, so the automatic line-up
    // has enough to choose from.
    void SetUp() override {
        HeroTest::SetUp();
        setLord(70);
        setTime(kNow);
        std::string cards;
        for (const int heroId : {kGuanYu, kZhangFei, kLiuBei, kZhaoYun, kHuangZhong, kCaoCao, kLuBu})
            cards += card(heroId, "level: 10");
        own(cards);
    }
    PrincipalBossManager& bosses() { return PrincipalBossManager::instance(); }
    // The message carries milliseconds, while kNow and the times of bosses are in seconds.
    void setTime(int64_t time) { push<msg::msgs10202>("cur_time: " + std::to_string(time * 1000)); }
    static std::string at(int64_t time) { return std::to_string(time); }
    // Three national bosses. The second one is dead. The third one was dead, too, but has appeared again.
    void setBosses(const std::string& more = {}) {
        // A national boss returns 1800 seconds after its death: boss 2 died at kNow - 1000 and
        // returns at kNow + 800, whereas boss 3 died at kNow - 3000 and has been back for 1200
        // seconds. The entries in `more` come last, so a test can add exclusive bosses or a second
        // entry for a national boss.
        reply<msg::msgs12408>(
            "wn_boss_list { boss_id: 1 challenge_times: 3 } wn_boss_list { boss_id: 2 "
            "challenge_times: 10 deadtime: " +
            at(kNow - 1000) + " } wn_boss_list { boss_id: 3 challenge_times: 10 deadtime: " + at(kNow - 3000) + " } " +
            more);
    }
    // `refreshedAt` is the moment from which the client counts the 7200 seconds until the next
    // free try.
    void setSelf(int tries, int64_t refreshedAt = kNow) {
        reply<msg::msgs12407>("challenge_times: " + std::to_string(tries) + " refresh_time: " + at(refreshedAt));
    }
    // Drops the requests that the opening itself causes, so that a test sees just those of its own
    // steps. A test of the opening requests has to open the dialog directly.
    PrincipalBossPanel& open() {
        auto& panel = scene().openDialog<PrincipalBossPanel>();
        wait(1);
        clearSent();
        return panel;
    }
    // Empties the queue of requests and joins them in the order of sending, each followed by a
    // space. An empty string from nextSent() marks the end.
    std::string allSent() {
        std::string all;
        for (std::string next = nextSent(); !next.empty(); next = nextSent()) all += next + " ";
        return all;
    }
    // Returns the text if exactly one tip is shown. Otherwise it returns a count such as "0 tips",
    // so the failed comparison tells what happened.
    std::string tip() {
        const std::vector<std::string> shown = tips();
        wait(5);
        return shown.size() == 1 ? shown.front() : std::to_string(shown.size()) + " tips";
    }
};

}  // namespace

TEST_F(BossHallTest, HallRequestsDataWithoutBlockingTouches) {
    scene().openDialog<PrincipalBossPanel>();
    EXPECT_EQ(allSent(), "msgc12408 {} msgc12407 {} ");
    setBosses();
    // The list of bosses causes one request for a damage ranking per national boss, even for the
    // dead one.
    EXPECT_EQ(allSent(), "msgc12411 {id: 1} msgc12411 {id: 2} msgc12411 {id: 3} ");
    EXPECT_FALSE(Socket::instance().isMasked());
}

TEST_F(BossHallTest, EqualDamageGetsDifferentPlaces) {
    // The reply isn't sorted by damage: the values are 7, 9 and 9. The lords 1 (the player) and 6
    // share the highest value, yet they must get the places 1 and 2.
    reply<msg::msgs12411>(
        "id: 1 rankinfo { role_id: 5 value: 7 } rankinfo { role_id: 1 value: 9 } "
        "rankinfo { role_id: 6 value: 9 }");
    EXPECT_EQ(bosses().getSelfRank(1), 1);
    EXPECT_EQ(bosses().getRankList(1)->at(1).role_id(), 6);
    // A new reply replaces the ranking of this boss. The player is missing in it, which gives
    // place 0, while a boss without any ranking gives a null pointer.
    reply<msg::msgs12411>("id: 1 rankinfo { role_id: 5 value: 7 }");
    EXPECT_EQ(bosses().getSelfRank(1), 0);
    EXPECT_EQ(bosses().getRankList(2), nullptr);
}

TEST_F(BossHallTest, HallRequestsNewDataOnceWhenTimeIsOver) {
    PrincipalBossPanel& panel = open();
    // The owner has held the boss for 250 of 300 seconds, so this time is over 50 seconds after
    // kNow.
    setBosses("ex_boss_list { boss_id: 1 hp: 90 lift_time: " + at(kNow) +
              " roleinfo { role_id: 9 value: " + at(kNow - 250) + " } }");
    // The next try comes 7200 seconds after the refresh, which is 20 seconds after kNow. The waits
    // below add up to 10, 25 and 55 seconds, so each of the two moments falls between two checks.
    setSelf(4, kNow - 7200 + 20);
    clearSent();
    wait(10);
    EXPECT_NOTHING_SENT();
    wait(15);
    EXPECT_EQ(allSent(), "msgc12407 {} ");  // the next try is available
    wait(30);
    EXPECT_EQ(allSent(), "msgc12408 {} ");  // the owner's time is over
    // No answer has arrived for either request. The client must not repeat them while it waits.
    wait(200);
    EXPECT_NOTHING_SENT();
    // A boss that the player has selected stays selected when new data arrives.
    tap(panel, "list.updateItem3");
    setSelf(5);
    EXPECT_EQ(textOf(panel, "page.name"), "颜良");
    EXPECT_EQ(textOf(panel, "page.whole.tries"), "活动次数：5/10");
}

TEST_F(BossHallTest, RefusalNamesFirstReasonWhyFightIsImpossible) {
    const auto refusal = [this](BossKind kind, int id) { return bosses().getRefusal({kind, id}); };
    setSelf(1);
    // This exclusive boss has the same id as the first national boss. Its death must not affect
    // the national one.
    setBosses("ex_boss_list { boss_id: 1 dead: true lift_time: " + at(kNow) + " }");
    EXPECT_EQ(refusal(BossKind::kAllBoss, 1), "");
    EXPECT_EQ(refusal(BossKind::kAllBoss, 2), "Boss已阵亡！");
    EXPECT_EQ(refusal(BossKind::kAllBoss, 3), "");  // the boss has appeared again
    // The lord has level 70, two levels short of what this boss requires.
    EXPECT_EQ(refusal(BossKind::kAllBoss, 4), "玩家72级解锁");
    // The boss is dead as well, but the level of the building is checked earlier and gives the
    // text.
    EXPECT_EQ(refusal(BossKind::kExclusiveBoss, 1), "官府28级解锁");
    // Three of the ten challenges of this boss are used.
    EXPECT_EQ(bosses().getLeftChallenges(1), 7);
    EXPECT_EQ(bosses().getReturnTime(2), kNow + 800);
    for (const auto& [tries, text] : {std::pair(1, ""), std::pair(2, "该首领本轮已挑战2次，重生后可再次挑战")}) {
        // The message now has two entries for boss 1, the one from setBosses() and this one. The
        // count of the later entry must take effect.
        setBosses("wn_boss_list { boss_id: 1 role_challenge_times: " + std::to_string(tries) + " }");
        EXPECT_EQ(refusal(BossKind::kAllBoss, 1), text);
    }
    // The player has still fought boss 1 twice at this point, so the lack of tries is named before
    // the limit for a single boss.
    setSelf(0);
    EXPECT_EQ(refusal(BossKind::kAllBoss, 1), "当前无挑战次数！");

    // Level 30 satisfies the building requirement of 28, so the check gets as far as the missing
    // orders.
    push<msg::msgs11500>("building_list { id: 1 type: 1 level: 30 }");
    EXPECT_EQ(refusal(BossKind::kExclusiveBoss, 2), "所需讨伐令不足");
    // Lord 1 is the player. Holding a boss is named before the lack of orders, while a boss held
    // by lord 9 doesn't matter for another boss.
    for (const int owner : {1, 9}) {
        setBosses("ex_boss_list { boss_id: 1 lift_time: " + at(kNow) + " roleinfo { role_id: " + std::to_string(owner) +
                  " value: " + at(kNow) + " } }");
        EXPECT_EQ(refusal(BossKind::kExclusiveBoss, 2), owner == 1 ? "同一时间只能占领一个首领" : "所需讨伐令不足");
    }

    // The player's five minutes with the first boss are over. The fourth boss costs two orders.
    setBosses("ex_boss_list { boss_id: 1 lift_time: " + at(kNow) + " roleinfo { role_id: 1 value: " + at(kNow - 300) +
              " } } ex_boss_list { boss_id: 3 dead: true lift_time: " + at(kNow) + " }");
    push<msg::msgs11500>("building_list { id: 1 type: 1 level: 35 }");
    for (const int orders : {1, 2}) {
        push<msg::msgs10600>("bag_item_list { id: 9 type_id: 306 num: " + std::to_string(orders) + " }");
        EXPECT_EQ(refusal(BossKind::kExclusiveBoss, 2), "");
        EXPECT_EQ(refusal(BossKind::kExclusiveBoss, 4), orders == 2 ? "" : "所需讨伐令不足");
    }
    // For a dead exclusive boss the text contains the time of its next appearance.
    EXPECT_EQ(refusal(BossKind::kExclusiveBoss, 3), "下次出现:06:13:20");
}

// A tab first selects a boss that can be fought. When the player has opened the line-up for a boss, this boss stays
// selected.
TEST_F(BossHallTest, TabSelectsBossThatCanBeFought) {
    push<msg::msgs11500>("building_list { id: 1 type: 1 level: 30 }");
    push<msg::msgs10600>("bag_item_list { id: 9 type_id: 306 num: 5 }");
    PrincipalBossPanel& panel = open();
    // Each call sends a complete list, so the boss of the previous call is no longer dead
    // afterwards.
    const auto setAway = [&](int id) {
        setBosses("ex_boss_list { boss_id: " + std::to_string(id) + " dead: true lift_time: " + at(kNow) + " }");
    };
    tap(panel, "tab2");
    setAway(1);
    EXPECT_EQ(textOf(panel, "page.name"), "张辽");
    tap(panel, "page.fight");
    needDialog<PrincipalBossEmbattlePanel>().close();
    // Boss 1 can be fought again and boss 2 can't. Without the opened line-up the selection would
    // have a reason to move back to boss 1.
    setAway(2);
    EXPECT_EQ(textOf(panel, "page.name"), "张辽");
}

TEST_F(BossHallTest, SelectedBossIsVisibleAfterChangeOfTab) {
    PrincipalBossPanel& panel = open();
    // The position in the list of national bosses must not carry over to the other tab, where it
    // would hide the selected first boss.
    panel.need<ScrollView>("list").scrollToBottom();
    tap(panel, "tab2");
    EXPECT_EQ(textOf(panel, "list.updateItem1.name"), textOf(panel, "page.name"));
}

TEST_F(BossHallTest, OpenHallShowsThatBossHasFallen) {
    PrincipalBossPanel& panel = open();
    setBosses();
    setSelf(3);
    tap(panel, "page.fight");
    needDialog<PrincipalBossEmbattlePanel>().close();
    wait(1);
    // The news comes as a push, not as an answer to a request, and must reach the hall that is
    // already open.
    push<msg::msgs12408>("wn_boss_list { boss_id: 1 challenge_times: 10 deadtime: " + at(kNow) + " }");
    // The button looks disabled but still reacts to a tap, because the tip has to explain the
    // reason.
    EXPECT_FALSE(panel.need<Button>("page.fight").looksEnabled());
    tap(panel, "page.fight");
    EXPECT_EQ(tip(), "Boss已阵亡！");
}

TEST_F(BossHallTest, TriesCanBeBoughtOnlyWhenNoneAreLeft) {
    PrincipalBossPanel& panel = open();
    setSelf(1);
    tap(panel, "page.whole.buy");
    EXPECT_EQ(tip(), "当前还有挑战次数，无需购买！");
    // The currency of type 10 pays for the try. It must arrive before the tap on the button that
    // asks for confirmation.
    push<msg::msgs10201>("type: 10 value: 1000");
    setSelf(0);
    tap(panel, "page.whole.buy");
    auto* question = scene().getDialog<CostConfirmPanel>();
    ASSERT_NE(question, nullptr);
    clearSent();
    tap(*question, "ok");
    EXPECT_SENT("msgc12409", "");
    // The reply contains the new number of tries, and the manager must use it without another
    // msgs12407.
    reply<msg::msgs12409>("challenge_times: 1");
    EXPECT_EQ(bosses().getRefusal({BossKind::kAllBoss, 1}), "");
}

TEST_F(BossHallTest, BossFightRequiresSixHeroes) {
    PrincipalBossPanel& panel = open();
    setBosses();
    setSelf(3);
    clearSent();
    tap(panel, "page.fight");
    auto* lineUp = panel.getDialog<PrincipalBossEmbattlePanel>();
    ASSERT_NE(lineUp, nullptr);
    // The line-up starts empty, so this tap is refused before anything is sent.
    tap(*lineUp, "Battlebutton");
    EXPECT_EQ(tip(), "进攻部队数量必须为6");
    tap(*lineUp, "automaticbutton");
    EXPECT_NOTHING_SENT();
    tap(*lineUp, "Battlebutton");
    // Compares just the beginning of the request: the boss and the first card. The other cards may
    // follow in any order.
    EXPECT_EQ(nextSent().find("msgc12410 {id: 1 card_list: 7010"), 0u);
    // The manager remembers the boss of the fight by kind and id, since the id alone is ambiguous.
    EXPECT_EQ(bosses().getLastState(), (BossKey{BossKind::kAllBoss, 1}));
}

TEST_F(BossHallTest, FightIsNotSentWhenAnotherLordTakesBossMeanwhile) {
    push<msg::msgs11500>("building_list { id: 1 type: 1 level: 30 }");
    push<msg::msgs10600>("bag_item_list { id: 9 type_id: 306 num: 5 }");
    // The closing brace is left out on purpose, so that the same entry can end with or without an
    // owner.
    const std::string boss = "ex_boss_list { boss_id: 1 hp: 100 lift_time: " + at(kNow);
    PrincipalBossPanel& panel = open();
    tap(panel, "tab2");
    setBosses(boss + " }");
    tap(panel, "page.fight");
    auto& lineUp = needDialog<PrincipalBossEmbattlePanel>();
    tap(lineUp, "automaticbutton");
    // The boss was free when the line-up opened. The owner arrives afterwards, so the check must
    // run again when the player taps the button to fight.
    setBosses(boss + " roleinfo { role_id: 9 value: " + at(kNow) + " } }");
    clearSent();
    tap(lineUp, "Battlebutton");
    EXPECT_EQ(tip(), "已被他人抢先占据");
    EXPECT_NOTHING_SENT();
}

// Only 张飞 can fight here: 关羽 isn't allowed, and 曹操 is a deputy.
TEST_F(BossHallTest, FirstLineUpContainsOnlyAllowedHeroes) {
    own(card(kGuanYu) + card(kZhangFei) + card(kCaoCao, "primary: " + std::to_string(uidOf(kGuanYu))));
    LineUp sent;
    // The stage allows 张飞 and 曹操, so 曹操 is left out for being a deputy and not because of the
    // stage.
    auto& panel = scene().openDialog<BossEmbattlePanel>(
        {.stage = {.name = "左先锋", .troops = 5000, .heroes = std::vector{kZhangFei, kCaoCao}},
         .battleHandler = [&](const LineUp& lineUp) { sent = lineUp; }});
    wait(1);
    EXPECT_EQ(textOf(panel, "bg3.taget"), "左先锋");
    EXPECT_EQ(textOf(panel, "bg3.cost"), "5000");
    tap(panel, "Battlebutton");
    EXPECT_TRUE(sent.empty());
    // A total other than 0 shows that the dialog has placed a hero by itself.
    EXPECT_NE(textOf(panel, "bg3.totalhp"), "0");
}

TEST_F(BossHallTest, VictoryDialogShowsDamageOfThisFight) {
    struct Case {
        // The damage is the growth of the player's value in the ranking: 2200 - 900 = 1300. If the
        // player is missing in the new ranking, the soldiers lost in the report count instead: 100
        // - 60 = 40.
        std::string ranking, damage;
    } const cases[] = {{"rankinfo { role_id: 1 value: 2200 }", "1300"},
                       {"rankinfo { role_id: 5 value: 9000 }", "40"}};  // the player isn't in the ranking
    setBosses();
    setSelf(5);
    for (const Case& one : cases) {
        // This ranking must arrive before the fight is requested, because its 900 is the value to
        // compare with.
        reply<msg::msgs12411>("id: 1 rankinfo { role_id: 1 value: 900 }");
        bosses().onFightBossRequest({BossKind::kAllBoss, 1}, {});
        const std::string side =
            " { id: 1 card_list { card_type: 10001 init_pos: 1 force_num: 100 owner_id: 1 } "
            "force_num_init: 100 force_num_result: 60 } ";
        reply<msg::msgs12410>("id: 1 report { id: 49 state: 2 start_time: " + at(kNow) + " end_time: " + at(kNow + 9) +
                              " attack" + side + "defence" + side + "}");
        // The new ranking comes after the report but before the battle ends, so the dialog can
        // already use it.
        reply<msg::msgs12411>("id: 1 " + one.ranking);
        wait(2);
        BattleDataManager::instance().exitBattle(true);
        wait(1);
        auto* end = scene().getDialog<StageVictoryPanel>();
        ASSERT_NE(end, nullptr);
        EXPECT_EQ(textOf(*end, "damage.number"), one.damage);
        scene().closeAllDialog();
        wait(1);
    }
    // The list of bosses hasn't been sent again since the loop, so the client itself must have
    // counted the two fights.
    EXPECT_EQ(bosses().getRefusal({BossKind::kAllBoss, 1}), "该首领本轮已挑战2次，重生后可再次挑战");
}

TEST_F(BossHallTest, ExclusiveFightIsLostOnlyWhenAnotherLordOwnsBoss) {
    struct Case {
        // 0 means that nobody owns the boss, 1 is the player and 9 is another lord.
        int owner;
        bool isSkipped, isWon;
    };
    int id = 50;
    for (const Case& c : {Case{0, false, true}, Case{1, false, true}, Case{1, true, true}, Case{9, false, false},
                          Case{9, true, false}}) {
        SCOPED_TRACE(std::to_string(c.owner) + (c.isSkipped ? " skipped" : ""));
        const std::string side = " { id: 1 card_list { card_type: 10001 init_pos: 1 force_num: 100 owner_id: 1 } } ";
        // The state is 2 in all cases, so the result can't come from the report and has to follow
        // from the owner in boss_info. Each report gets an id of its own, from 51 to 55.
        reply<msg::msgs12412>("report { id: " + std::to_string(++id) + " state: 2 start_time: " + at(kNow + 500) +
                              " end_time: " + at(kNow + 509) + " attack" + side + "defence" + side +
                              "} boss_info { boss_id: 1 roleinfo { role_id: " + std::to_string(c.owner) + " } }");
        wait(2);
        BattleDataManager::instance().exitBattle(c.isSkipped);
        EXPECT_EQ(scene().getDialog<StageVictoryPanel>() != nullptr, c.isWon);
        EXPECT_EQ(scene().getDialog<StageFailedPanel>() != nullptr, !c.isWon);
    }
}

TEST_F(BossHallTest, CrusadeOrdersCostMoreWithEachPurchase) {
    struct Case {
        int number, price;
    };
    // The cases lie at the edges of the price steps: the third order is the first to cost 200, and
    // the eleventh is the first to cost 500.
    for (const Case& c :
         {Case{1, 100}, Case{2, 100}, Case{3, 200}, Case{6, 300}, Case{10, 300}, Case{11, 500}, Case{99, 500}})
        EXPECT_EQ(BossHall::orderPrice(c.number), c.price) << c.number;
    push<msg::msgs10201>("type: 10 value: 700");
    // One order has been bought today, so the next ones are the second to the fifth. They cost 100
    // + 200 + 200 + 200 = 700, which is all that the player has.
    reply<msg::msgs12407>("ex_boss_buy_times: 1");
    auto& panel = scene().openDialog<ItemBuyPanel>({});
    wait(1);
    tap(panel, "selector.add10");  // the player can pay for only four
    EXPECT_EQ(textOf(panel, "selector.count"), "1");
    EXPECT_EQ(tips(), std::vector<std::string>{"元宝不足"});
    tap(panel, "selector.max");
    clearSent();
    tap(panel, "confirm");
    EXPECT_SENT("msgc12413", "id: 306 num: 4");
    reply<msg::msgs12413>("ex_boss_buy_times: 5");
    EXPECT_EQ(bosses().getExclusiveBossChallegeTime(), 5);

    open();
    // open() has emptied the queue, so the request found below comes from this event.
    EventDispatcher::instance().dispatcher(day_passed);  // the prices start again each day
    EXPECT_NE(allSent().find("msgc12407"), std::string::npos);
}

TEST_F(BossHallTest, BossBoxCanBeOpenedOnce) {
    // The player has taken the first box. The second one needs 5 fights and can be opened with 6,
    // while the third one needs 10.
    reply<msg::msgs12407>("all_times: 6 reward_list: 1");
    EXPECT_EQ(bosses().getLestReceiveTimes(), 5);
    auto& panel = scene().openDialog<PrincipalRewardPanel>();
    wait(1);
    clearSent();
    // The first entry of the list sends the id 2, so a box that has been taken doesn't keep the
    // first place.
    tap(panel, "scrollView.scrollNode0.button");
    EXPECT_SENT("msgc12414", "id: 2");
    reply<msg::msgs12414>("id: 2 reward_list: [1, 2]");
    EXPECT_EQ(bosses().getLestReceiveTimes(), 10);
    wait(1);
    tap(panel, "scrollView.scrollNode0.button");
    EXPECT_NOTHING_SENT();
}
