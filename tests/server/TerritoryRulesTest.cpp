/*
 * Sends territory requests to a test server as protobuf text and compares the replies, the
 * messages the server pushes by itself, the item changes and the progress counters with expected
 * values. `ask` gives a reply as text, which suits error codes and fragments, while `get` gives it
 * as a message whose fields can feed a later request. Simulated time moves on with pass(), so
 * upgrades, studies and patrols finish during such calls. The steps of a test build on one
 * another: many checks count on the levels, purchases or elapsed time left by the lines above
 * them.
 */
#include <fmt/format.h>

#include <algorithm>
#include <numeric>

#include "ServerTest.h"
#include "account/Vip.h"
#include "activities/Missions.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "platform/Clock.h"
#include "proto/Building.pb.h"
#include "shared/territory/TerrAltarConfig.h"
#include "shared/territory/TerrTables.h"

namespace {

constexpr int kDay = 86400;
// The trailing space lets a test append another field, such as "pos_id: 1", directly.
const std::string kSix =
    "card_list: 7001 card_list: 7002 card_list: 7003 card_list: 7005 card_list: 7006 card_list: 7007 ";

}  // namespace

TEST_F(ServerTest, BanditsLoseToSixHeroesButBeatSingleHero) {
    const std::string victory = ask<msg::msgc11516>(kSix + "pos_id: 1");
    EXPECT_TRUE(has(victory, "item { id: 101"));
    EXPECT_TRUE(has(victory, "card_list: 7001 card_list: 7002 "));
    EXPECT_TRUE(has(victory, "pos_id: 1"));
    EXPECT_TRUE(has(gains(), "金币 +"));
    EXPECT_EQ(timesDone(player, ProgressType::kBanditBeaten), 1);
    EXPECT_EQ(received().back(), "msgs11515");  // the new list, without the beaten bandits
    EXPECT_TRUE(has(ask<msg::msgc11516>(kSix + "pos_id: 1"), "err_code: 这伙贼寇已不在此地"));
    // A defeat brings no items, and the bandits at this position are still unbeaten, unlike those
    // at position 1.
    EXPECT_FALSE(has(ask<msg::msgc11516>("card_list: 7007 pos_id: 3"), "item {"));
    const auto list = get<msg::msgs11515, msg::msgc11515>();
    // Integer division rounds down to the full hour: at 7500, 7500 / 3600 is 2, so the expected
    // time is 7200. The bandits belong to the clock hour, not to the moment of the request.
    EXPECT_EQ(list.last_zeikou_time(), now() / 3600 * 3600);
    EXPECT_EQ(list.zeikou(0).walk_start_time(), list.last_zeikou_time());
    EXPECT_EQ(list.boss_list(0).pos_id(), 1);
    clearReceived();
    // A span of 3600 seconds reaches exactly one full hour, wherever in the hour it starts. That
    // is why exactly one new list is expected.
    pass(3600);
    EXPECT_EQ(std::ranges::count(received(), "msgs11515"), 1) << "the client is told about the new bandits";
    EXPECT_FALSE(has(ask<msg::msgc11516>(kSix + "pos_id: 1"), "err_code"));
}

// The fragments are a matter of luck, so the test fights until one turns up and gives up after 300
// victories.
TEST_F(ServerTest, BanditsSometimesHaveFragmentsOfOrangeHeroes) {
    command("level 60");
    command("heroes 60 6");
    const std::string six = cards();
    int victories = 0;
    // The counter stays below 300 only if the loop is left by the break, so the check after the
    // loop means that a fragment was found.
    for (; victories < 300; ++victories) {
        const auto won = get<msg::msgs11516, msg::msgc11516>(six + "pos_id: 1");
        ASSERT_EQ(won.report().state(), 1);
        const msg::msgitemreward& last = *won.item().rbegin();
        // Subtracting pieceOf(0) turns the id of a fragment into the id of its hero. For other
        // items the lookup finds no hero, and the loop goes on.
        if (const auto hero = HeroConfig::find(last.id() - pieceOf(0))) {
            EXPECT_EQ(hero->quality, 5);
            EXPECT_GT(countOf(player, last.id()), 0);
            break;
        }
        // The beaten bandits are gone, so the next round needs the ones that arrive with the next
        // hour.
        pass(3600);
    }
    EXPECT_LT(victories, 300);
}

TEST_F(ServerTest, AltarSlotGetsGoodsWhenTierIsReached) {
    command("tier 8");
    const auto before = get<msg::msgs11519, msg::msgc11519>();
    ASSERT_EQ(before.queue_list_size(), 3);
    command("tier 9");
    // Forgets the messages so far, so that the count below covers just what the server sends
    // during the next second.
    player.names.clear();
    pass(1);
    EXPECT_EQ(std::ranges::count(received(), "msgs11519"), 1);  // without a request
    const auto after = get<msg::msgs11519, msg::msgc11519>();
    ASSERT_EQ(after.queue_list_size(), 4);
    // Opening the fourth slot must not reroll the goods that the first three slots already offer.
    for (int place = 0; place < 3; ++place)
        EXPECT_EQ(after.queue_list(place).award_id(), before.queue_list(place).award_id());
}

TEST_F(ServerTest, AltarPurchaseCountsForShoppingTasks) {
    command("tier 8");
    // The item that pays for goods has the id 100 + price_type. Items 102 and 107 therefore cover
    // the price types 2 and 7.
    command("give 102 100000");
    command("give 107 100000000");
    const auto goods = get<msg::msgs11519, msg::msgc11519>().queue_list(0);
    const int64_t purchases = timesDone(player, ProgressType::kShopping);
    ASSERT_FALSE(has(ask<msg::msgc11520>("trench_id: " + std::to_string(goods.index()) +
                                         " prop_id: " + std::to_string(goods.award_id())),
                     "err_code"));
    const TerrAltarShopConfig& row = *TerrAltarShopConfig::find(goods.award_id());
    // The first purchase costs the first entry of the price list. The change text names the
    // payment before the goods.
    EXPECT_EQ(gains(), changeOf(100 + row.price_type, -row.prop_price1[0]) + ", " + changeOf(row.id, row.item_num));
    EXPECT_EQ(timesDone(player, ProgressType::kShopping), purchases + 1);
    EXPECT_EQ(timesDone(player, ProgressType::kAltarTrade), 1);
    EXPECT_TRUE(has(ask<msg::msgc11519>(), "buy_times: 1"));
    pass(86400);
    EXPECT_FALSE(has(ask<msg::msgc11519>(), "buy_times: 1")) << "each day brings new goods";
}

// Buys each offer until it is sold out, then uses up the refreshes.
TEST_F(ServerTest, AltarPriceRisesUntilGoodsAreSoldOut) {
    command("tier 8");
    setItems(Item::gold, 10'000'000);
    setItems(Item::diamond, 10'000);
    const auto offer = get<msg::msgs11519, msg::msgc11519>();
    for (const auto& goods : offer.queue_list()) {
        const TerrAltarShopConfig& row = *TerrAltarShopConfig::find(goods.award_id());
        const std::string order = fmt::format("trench_id: {} prop_id: {}", goods.index(), row.id);
        for (size_t bought = 0; bought < static_cast<size_t>(row.buy_num); ++bought) {
            EXPECT_TRUE(has(ask<msg::msgc11520>(order), fmt::format("buy_times: {}", bought + 1)));
            // After the end of the price list, its last price stays in force. With three prices
            // and five purchases, the indices are 0, 1, 2, 2, 2. The list must not be empty,
            // because size() - 1 would wrap around.
            const int price = row.prop_price1[std::min(bought, row.prop_price1.size() - 1)];
            // The comma after the amount keeps a price of 10 from matching a price of 100.
            EXPECT_TRUE(has(gains(), changeOf(100 + row.price_type, -price) + ", "));
        }
        // One order beyond buy_num must be refused. If buy_num is 0, the loop above buys nothing
        // and this first order must not get that error.
        EXPECT_EQ(ask<msg::msgc11520>(order) == "err_code: 商品已经更换", row.buy_num > 0) << row.id;
    }
    int refreshes = 0;
    // Each successful refresh also resets the purchase counts. The request that is finally refused
    // ends the loop without being counted.
    for (std::string reply = ask<msg::msgc11522>(); !has(reply, "err_code"); reply = ask<msg::msgc11522>()) {
        ++refreshes;
        EXPECT_TRUE(has(reply, "queue_list { index: 1 "));
        EXPECT_FALSE(has(reply, "buy_times"));
    }
    EXPECT_EQ(refreshes, privilegeOf(player, Privilege::kAltarRefreshTimes));
}

TEST_F(ServerTest, OfflineIncomeStartsWhenPlayerLeaves) {
    // Needs a name so that it lives until the end of the test; a temporary would be destroyed at
    // once. The sums below are exact and depend on how much time goes by.
    const FrozenClock clock;
    RoleRule::runLogin(player);
    // Collects the income of a building, checks that the reply agrees with the items the player
    // really got, and returns the gold. With no income, the change text must be empty.
    const auto collect = [this](int building) {
        const auto reply = get<msg::msgs11507, msg::msgc11507>("id: " + std::to_string(building));
        const int64_t gold = reply.item_num(0);
        EXPECT_EQ(reply.item_id(0), Item::gold);
        EXPECT_EQ(gains(), gold > 0 ? fmt::format("金币 +{}", gold) : "");
        return gold;
    };
    constexpr int kHouse = 4;
    // Empties the house, so that the amounts below count from this moment.
    collect(kHouse);
    pass(1800);
    // The report covers these 3600 seconds, while the house also holds the 1800 before them. If an
    // hour brings 6000 gold, the report says 6000 and the house holds 9000, hence 2 * 9000 == 3 *
    // 6000 below.
    World::instance().pass(3600);  // the player is offline
    clearReceived();
    RoleRule::runLogin(player);
    // The entries of names and texts belong together by position, so the index of the name also
    // finds the text. If the message is absent, the index equals the size and the next line stops
    // the test.
    const auto told = std::ranges::find(player.names, "msgs11517") - player.names.begin();
    ASSERT_LT(told, std::ssize(player.names));
    msg::msgs11517 income;
    google::protobuf::TextFormat::ParseFromString(player.texts[static_cast<size_t>(told)], &income);
    const auto& houses = income.reward();
    const auto house = std::ranges::find(houses, kHouse, &msg::msgofflinereward::id);
    ASSERT_NE(house, houses.end());
    const TerrBuildTypeConfig& type = *TerrBuildTypeConfig::find(kHouse);
    EXPECT_EQ(std::tuple(house->type(), house->index()), std::tuple(static_cast<int>(type.build_type), type.index));
    EXPECT_EQ(house->item_id(0), Item::gold);
    // The income from before the absence is still there, too.
    EXPECT_EQ(2 * collect(kHouse), 3 * house->item_num(0));
    EXPECT_EQ(collect(kHouse), 0);

    // After a short absence, the server doesn't report the income.
    World::instance().pass(9 * 60);
    clearReceived();
    RoleRule::runLogin(player);
    EXPECT_EQ(std::ranges::count(player.names, "msgs11517"), 0);
    collect(kHouse);

    // If the client ends before the player has collected this income, the buildings contain it at the next login.
    pass(1800);
    World::instance().pass(3600);
    RoleRule::runLogin(player);
    World::instance().pass(60);
    clearReceived();
    RoleRule::runLogin(player);
    const auto record =
        player.texts[static_cast<size_t>(std::ranges::find(player.names, "msgs11500") - player.names.begin())];
    msg::msgs11500 territory;
    google::protobuf::TextFormat::ParseFromString(record, &territory);
    const auto shown = std::ranges::find(territory.building_list(), kHouse, &msg::msglandbuild::id)->reward_item_num();
    // Starting with int64_t{0} makes the whole sum 64 bits wide, like the result of collect().
    EXPECT_EQ(std::accumulate(shown.begin(), shown.end(), int64_t{0}), collect(kHouse));

    // Only the income of an absence has a limit. A player who stays online gets income for the whole time.
    pass(3600);
    // This online hour is the unit for the comparisons that follow.
    const int64_t anHour = collect(kHouse);
    pass(20 * 3600);
    EXPECT_EQ(collect(kHouse), 20 * anHour);
    // Of these 20 hours, eight are paid.
    World::instance().pass(20 * 3600);
    RoleRule::runLogin(player);
    EXPECT_EQ(collect(kHouse), 8 * anHour);
    ask<msg::msgc11521>();  // adds an hour to the limit
    World::instance().pass(20 * 3600);
    RoleRule::runLogin(player);
    EXPECT_EQ(collect(kHouse), 9 * anHour);
    // With the request above, this makes eight accepted extensions; the ninth is refused.
    for (int more = 2; more <= 8; ++more) EXPECT_FALSE(has(ask<msg::msgc11521>(), "err_code")) << more;
    EXPECT_EQ(ask<msg::msgc11521>(), "err_code: 尚未达到条件");
}

TEST_F(ServerTest, BuildingQueueIsRentedOnlyForOfferedDays) {
    EXPECT_EQ(ask<msg::msgc11503>("days: 30"), "err_code: 尚未达到条件");
    // Doubled braces are literal braces for fmt. The rental ends 7 * 86400 = 604800 seconds from
    // now.
    EXPECT_EQ(ask<msg::msgc11503>("days: 7"),
              fmt::format("days: 7 queue {{ index: 2 start_time: {} end_time: {} }}", now(), now() + 7 * kDay));
    EXPECT_EQ(gains(), "元宝 -300");
    // After its last day, only the first queue is left.
    EXPECT_TRUE(has(ask<msg::msgc11503>("days: 1"), "queue { index: 2"));
    EXPECT_EQ(gains(), "元宝 -50");
    command("building 1 30");
    setItems(Item::gold, 1'000'000);
    // The rounds are a day apart. In the second one, queue 1 is free again because its upgrade is
    // finished, but queue 2 is gone: the one-day rental has set a new end instead of adding to the
    // seven days.
    for (const char* second : {"queue { index: 2", "err_code: 尚未达到条件"}) {
        EXPECT_TRUE(has(ask<msg::msgc11501>("id: 4"), "queue { index: 1"));
        EXPECT_TRUE(has(ask<msg::msgc11501>("id: 5"), second));
        pass(kDay);
    }
}

TEST_F(ServerTest, BuildingQueueIsFreeWhileOtherQueueUpgradesItsLastBuilding) {
    command("building 1 30");
    ask<msg::msgc11503>("days: 7");
    // Starts an upgrade and returns the number of the queue that took it.
    const auto raise = [this](int building) {
        return get<msg::msgs11501, msg::msgc11501>("id: " + std::to_string(building)).queue().index();
    };
    constexpr int kHouses = 4, kFields = 5, kInfantry = 2;
    EXPECT_EQ(raise(kHouses), 1);
    EXPECT_EQ(gains(), "金币 -8000");
    EXPECT_EQ(raise(kFields), 2);
    EXPECT_TRUE(has(ask<msg::msgc11502>("queue: 2"), "queue { index: 2"));
    EXPECT_EQ(gains(), "元宝 -11");  // for 16 minutes, but five are free
    // Two upgrades have been started, but just the one that was paid for is finished.
    EXPECT_EQ(timesDone(player, ProgressType::kBuildingWork), 1);
    pass(kDay);
    EXPECT_TRUE(player.hasReceived("id: 4 } queue { index: 1 ")) << "the client is told about the finished upgrade";
    // Both queues are free after a day. The houses were in queue 1 before, yet now they go to
    // queue 2, as a building isn't tied to a queue.
    EXPECT_EQ(raise(kInfantry), 1);
    EXPECT_EQ(raise(kHouses), 2);
    pass(kDay);
    EXPECT_EQ(raise(kHouses), 1);
    // The last building of queue 2 was the houses, which queue 1 is upgrading now. A check that
    // only asks whether a queue's last building is under construction would wrongly find queue 2
    // busy.
    EXPECT_EQ(raise(kFields), 2);
}

// Level 1 is the altar's limit here, even with building 1 at level 30. Both kinds of upgrade
// request must respect it.
TEST_F(ServerTest, BuildingUpgradeIsRefusedAtHighestLevel) {
    constexpr const char* kAltar = "id: 6";
    command("building 1 30");
    command("building 6 1");
    EXPECT_EQ(ask<msg::msgc11501>(kAltar), "err_code: 尚未达到条件");
    EXPECT_EQ(ask<msg::msgc11524>(kAltar), "err_code: 尚未达到条件");
}

// Covers three ways to study: waiting for the end, paying diamonds to finish a running study, and
// paying gold and diamonds to study at once.
TEST_F(ServerTest, AcademyStudiesOneTechnologyAtATime) {
    EXPECT_EQ(ask<msg::msgc11511>("tech_id: 10101"), "tech_id: 10101");
    EXPECT_EQ(gains(), "金币 -2000");
    // The reply must arrive before the pushed update, so their positions in the list of messages
    // are compared.
    EXPECT_GT(std::ranges::find(received(), "msgs11513"), std::ranges::find(received(), "msgs11511"));
    EXPECT_TRUE(player.hasReceived(fmt::format("start_time: {} end_time: {} state: 1 }}", now(), now() + 60)));
    EXPECT_EQ(ask<msg::msgc11511>("tech_id: 10102"), "err_code: 太学院正在研究其他科技");
    EXPECT_EQ(ask<msg::msgc11525>("tech_id: 10201"), "err_code: 尚未达到研究条件");
    EXPECT_EQ(ask<msg::msgc11525>("tech_id: 10101"), "err_code: 尚未达到研究条件") << "the technology is being studied";
    pass(50);
    EXPECT_EQ(ask<msg::msgc11511>("tech_id: 10102"), "err_code: 太学院正在研究其他科技");
    // Together with the 50 seconds above, this makes 61, just past the 60 that the study takes.
    pass(11);
    EXPECT_EQ(ask<msg::msgc11511>("tech_id: 10102"), "tech_id: 10102");
    EXPECT_EQ(ask<msg::msgc11514>("tech_id: 10102"), "tech_id: 10102");
    EXPECT_EQ(gains(), "元宝 -1");  // one diamond per minute
    EXPECT_TRUE(has(ask<msg::msgc11512>(), "tech_list { id: 10101 level: 1"));
    EXPECT_EQ(ask<msg::msgc11525>("tech_id: 10101"), "tech_id: 10101");
    EXPECT_EQ(gains(), "金币 -4000, 元宝 -2");
    EXPECT_TRUE(player.hasReceived("tech_list { id: 10101 level: 2"));
    // Technology 10101 was studied twice and 10102 once; the refused requests don't count.
    EXPECT_EQ(timesDone(player, ProgressType::kStudied), 3);
    command("building 9 10");
    setItems(Item::gold, 10'000'000);
    // The two technologies start at levels 2 and 1. Four rounds raise them to 6 and 5, which makes
    // 11, one short of the 12 that 10201 requires. The single study after the check supplies the
    // last level.
    for (int i = 0; i < 4; ++i) {
        for (const char* first : {"tech_id: 10101", "tech_id: 10102"}) EXPECT_EQ(ask<msg::msgc11525>(first), first);
    }
    EXPECT_EQ(ask<msg::msgc11525>("tech_id: 10201"), "err_code: 尚未达到研究条件")
        << "needs 12 levels of the first layer";
    ask<msg::msgc11525>("tech_id: 10102");
    EXPECT_EQ(ask<msg::msgc11525>("tech_id: 10201"), "tech_id: 10201");
}

TEST_F(ServerTest, PaidPatrolFindsMoreThanFreeOne) {
    EXPECT_EQ(ask<msg::msgc11504>("card_id: 7001 index: 1 type: 1 reward_level: 1"),
              "card_id: 7001 index: 1 type: 1 reward_level: 1");
    // The hero is already on patrol in the first queue.
    EXPECT_EQ(ask<msg::msgc11504>("card_id: 7001 index: 2 type: 1 reward_level: 1"), "err_code: 该武将或队列无法巡逻");
    ask<msg::msgc11504>("card_id: 7002 index: 2 type: 1 reward_level: 3");
    EXPECT_EQ(gains(), "元宝 -100");
    pass(1801);
    EXPECT_GT(std::ranges::count(received(), "msgs11508"), 0) << "the client is told about the items that were found";
    const std::string list = ask<msg::msgc11508>();
    // Cuts the text where the second queue begins, so that the finds of each patrol can be counted
    // separately.
    const size_t paid = list.find("index: 2");
    const auto findsIn = [](const std::string& queue) {
        int finds = 0;
        // Moving on by one character keeps the search from finding the same entry again.
        for (size_t at = 0; (at = queue.find("info_time", at)) != std::string::npos; ++at) ++finds;
        return finds;
    };
    EXPECT_EQ(findsIn(list.substr(0, paid)), 1) << list;
    EXPECT_EQ(findsIn(list.substr(paid)), 2) << list;
    EXPECT_EQ(ask<msg::msgc11509>("index: 1"), "err_code: 巡逻尚未结束");
    pass(4 * 3600);
    const auto patrol = get<msg::msgs11508, msg::msgc11508>().queue_list(0);
    // Remembers what the player owns before collecting. Each item must then grow by exactly the
    // reported number, which requires that the report lists an item id once.
    std::vector<int64_t> counts;
    for (const auto item : patrol.item_id()) counts.push_back(countOf(player, static_cast<int>(item)));
    ASSERT_EQ(patrol.info_size(), patrol.info_time_size());
    EXPECT_TRUE(has(patrol.info(0), "关羽")) << "the report names the hero";
    EXPECT_EQ(ask<msg::msgc11509>("index: 1"), "index: 1");
    EXPECT_NE(gains(), "");
    for (int i = 0; i < patrol.item_id_size(); ++i)
        EXPECT_EQ(countOf(player, static_cast<int>(patrol.item_id(i))),
                  counts[static_cast<size_t>(i)] + patrol.item_num(i));
    EXPECT_EQ(ask<msg::msgc11509>("index: 1"), "err_code: 巡逻尚未结束");
    const std::string fourth = "card_id: 7001 index: 4 type: 1 reward_level: 1";
    EXPECT_EQ(ask<msg::msgc11504>(fourth), "err_code: 该武将或队列无法巡逻");
    ask<msg::msgc11523>("index: 4");  // opens another patrol
    EXPECT_EQ(gains(), "元宝 -500");
    EXPECT_EQ(ask<msg::msgc11523>("index: 4"), "err_code: 该武将或队列无法巡逻");
    EXPECT_EQ(ask<msg::msgc11504>(fourth), fourth);
    // Patrols 1, 2 and 4 were sent; refused requests don't count.
    EXPECT_EQ(timesDone(player, ProgressType::kPatrolSent), 3);
    pass(4 * 3600);
    EXPECT_EQ(ask<msg::msgc11509>("index: 4"), "index: 4");
    EXPECT_EQ(ask<msg::msgc11504>(fourth), fourth) << "the bought patrol can be sent again";
}
