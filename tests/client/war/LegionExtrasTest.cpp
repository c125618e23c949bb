/*
 * Feeds server messages to the client's legion war data and compares its answers, the
 * notifications it gives and the requests it sends. The tests start from the map that WarTest
 * loads, where legion 7 is the player's. Messages are written in protobuf text format, in which a
 * field that is left out has its default value. WarLog collects what observers are told, and
 * take() returns this and empties the log. Strategies, boxes and shops end while wait() lets time
 * pass.
 */
#include "proto/LegionMap.pb.h"
#include "proto/LegionMap1.pb.h"
#include "support/WarTest.h"

// The legion strategies, the war box, the shop and the points of the legion war. Also the requests, and the data of a
// city.

namespace {

// Returns one list element in text format, with a blank at the end so that several can be joined
// with +. The end is an absolute time in seconds.
std::string entry(const char* list, int id, int type, int city, int64_t end, int legion = 7) {
    return std::string(list) + " { id: " + std::to_string(id) + " type: " + std::to_string(type) +
           " city_id: " + std::to_string(city) + " group_id: " + std::to_string(legion) +
           " hold_endtime: " + std::to_string(end) + " } ";
}

// Returns the effects that LegionStateUI shows on the map, as TYPE@CITY, for example "51009@149 3007@3 3002@5". Type
// 51009 is the effect of owning the capital. The others are legion strategies, the newest first.
std::string states() {
    std::string all;
    // The list may contain empty slots, which are skipped.
    for (const auto& slot : LegionMapManager::instance().getStateEntryController().getEntryList())
        if (slot) all += (all.empty() ? "" : " ") + std::to_string(slot->type) + "@" + std::to_string(slot->cityId);
    return all;
}

}  // namespace

TEST_F(WarTest, ActiveStrategiesAreListedUntilTheyEnd) {
    // Entry 4 is missing from the expected list. Like entry 3 it comes from legion 8, but its city
    // 6 doesn't belong to legion 7.
    push<msg::msgs13027>(entry("update_entry_list", 1, 3008, 1, now() + 100) +
                         entry("update_entry_list", 2, 3002, 5, now() + 100) +
                         entry("update_entry_list", 3, 3007, 3, now() + 5, 8) +  // of an enemy, on an own city
                         entry("update_entry_list", 4, 3007, 6, now() + 5, 8));
    push<msg::msgs13070>("owner_group_id: 7");
    EXPECT_EQ(states(), "51009@149 3007@3 3002@5 3008@1");
    EXPECT_EQ(war().getLuoyangOwnerName(), "桃园");
    // One message renews a strategy and deletes its old entry. The strategy stays and counts as the newest one.
    push<msg::msgs13027>(entry("update_entry_list", 5, 3008, 1, now() + 200) +
                         entry("del_entry_list", 1, 3008, 1, now() + 100));
    // A deletion must not go by type and city alone. Entry 5 has the same ones as entry 1, so the
    // renewed strategy would be removed too.
    EXPECT_EQ(states(), "51009@149 3008@1 3007@3 3002@5");
    EXPECT_TRUE(war().isUsedOnCity(LegionStrategyType::kQuanJunChuJi, 1));
    EXPECT_TRUE(war().isJunceEffectInLegion(LegionStrategyType::kQuanJunChuJi));
    // Entry 3 holds for 5 seconds and runs out without a message. The other two have 100 and 200
    // seconds.
    wait(8);
    EXPECT_EQ(states(), "51009@149 3008@1 3002@5");
    // A strategy for the whole legion ends early.
    push<msg::msgs13027>(entry("update_entry_list", 6, 3009, 0, now() + 100));
    EXPECT_TRUE(war().isJunceEffectInLegion(LegionStrategyType::kPoFu));
    push<msg::msgs13027>(entry("del_entry_list", 6, 3009, 0, now() + 100));
    EXPECT_FALSE(war().isJunceEffectInLegion(LegionStrategyType::kPoFu));
    push<msg::msgs13024>("group_id: 7 rank: 2");
    EXPECT_EQ(states(), "");
}

TEST_F(WarTest, WarBoxStateFollowsTimeAndCities) {
    // load() takes the seconds until the fight, so the value is negated. At second 1000 the box is
    // 200 seconds away, which puts its appearance at second 1200.
    const auto box = [this](int64_t sinceFight, const std::string& more = {}) {
        load(more, -sinceFight);
        const LegionMapManager::BoxTime time = war().getWarBoxLeftTime();
        return std::pair(time.state, time.seconds);
    };
    const std::string cities = "box_id: 1011 box_city_list: 136 box_city_list: 137";
    using enum LegionBoxState;
    EXPECT_EQ(box(800), std::pair(kEnd, int64_t{0}));
    EXPECT_EQ(box(1000), std::pair(kFuture, int64_t{200}));
    // Second 1500 is past the appearance, but with two cities the state remains kFuture with no
    // time left. With a third city it is kAppear, and 1500 + 300 puts the end at second 1800.
    EXPECT_EQ(box(1500, cities), std::pair(kFuture, int64_t{0}));
    EXPECT_EQ(box(1500, cities + " box_city_list: 145"), std::pair(kAppear, int64_t{300}));
    WarLog log(war());
    wait(302);
    EXPECT_EQ(log.take(), "decisive, box");
    EXPECT_TRUE(war().getAppearCitys().empty());

    // The flag doesn't follow the state of the box: it is still false after the box has come and
    // gone.
    EXPECT_FALSE(war().getBoxIsHaveAppear());
    war().setBoxIsHaveAppear(true);
    EXPECT_TRUE(war().getBoxIsHaveAppear());
    load("", -10);  // another war
    EXPECT_FALSE(war().getBoxIsHaveAppear());
}

TEST_F(WarTest, ShopIsRequestedAgainWhenItCloses) {
    WarLog log(war());
    using enum FamilyWarShopType;
    const std::string rewards = "role_jifen_rewarded { id: 201 is_get: true } role_jifen_rewarded { id: 202 }";
    reply<msg::msgs13060>("shop_key: 1012 jifen: 250 role_solt_list { solt: 3 num: 2 } " + rewards +
                          " over_time: " + std::to_string(now() + 20));
    EXPECT_EQ(log.take(), "open");
    // The reference is kept across both replies, so the last check reads the updated object and
    // not a copy.
    const GameWarShopData& shop = war().getGameWarShopData();
    EXPECT_EQ(shop.getWarShopId(), 2);
    EXPECT_EQ(shop.getWarShopList(kPersonal).size(), 6u);
    EXPECT_EQ(std::pair(shop.getBuyNum(kPersonal, 3), shop.getBuyNum(kPersonal, 1)), std::pair(2, 0));
    EXPECT_EQ(shop.getWarShareShopIntegral(), 200);
    EXPECT_TRUE(shop.hasReward());
    EXPECT_EQ(std::pair(GameWarShopData::getScore(180), GameWarShopData::getScore(300)), std::pair(280, 280));
    EXPECT_NOTHING_SENT();
    // over_time is 20 seconds ahead. After it, the client asks for the shop by itself, and such a
    // request must not lock the player's touches.
    wait(22);
    EXPECT_SENT("msgc13060", "");
    EXPECT_FALSE(scene().isTouchLocked());
    reply<msg::msgs13060>("shop_key: 0");
    EXPECT_EQ(log.take(), "closed, for good");
    EXPECT_EQ(shop.getWarShopId(), 1);
}

TEST_F(WarTest, PointBoxesAndRankFollowServerMessages) {
    EXPECT_EQ(war().getJifenBoxList().size(), 9u);
    push<msg::msgs13023>("geren { group_id: 7 max_count: 3 score: 70 scorereward_list: 10102 }");
    EXPECT_TRUE(war().getJifenBoxList()[1].getState());
    WarLog log(war());
    reply<msg::msgs13065>("reward_id: 10101");
    // No box has this reward, so two replies leave one log entry.
    reply<msg::msgs13065>("reward_id: 99");
    EXPECT_EQ(log.take(), "claimed");
    EXPECT_TRUE(war().getJifenBoxList()[0].getState());
    push<msg::msgs13069>("rank_info { list { roleid: 200 value: 9 } list { roleid: 100 value: 5 } }");
    // The entries carry no rank. It is the place in the list, where the player's role 100 comes
    // after role 200.
    EXPECT_EQ(war().getJiFenRank(), 2);
    load();  // the map is loaded again after a replay
    EXPECT_EQ(war().getJiFenRank(), 2);
}

TEST_F(WarTest, WarRequestsContainExpectedFields) {
    war().onUpdateBianDuiRequest(2, {7001, 7002}, "后卫");
    // Text format writes UTF-8 bytes outside ASCII as octal escapes, three for each of these
    // characters. The backslashes are doubled because they belong to the expected text.
    EXPECT_SENT("msgc13004", "index: 2 card_list: 7001 card_list: 7002 name: \"\\345\\220\\216\\345\\215\\253\"");
    // The caller passes amounts but no heroes. Card 7001 is taken from formation 1, so the amounts
    // must match its heroes in number.
    war().onAddBianDuiResRequest(1, {200}, 3);
    EXPECT_SENT("msgc13005", "index: 1 card_list: 7001 hp_list: 200 res_type: 1 city_id: 3 to_city_id: 0");
    war().onAddBianDuiResRequest(1, {200, 5}, 3);  // not sent, because the formation has only one hero
    // The request always has six resource values here: the one that is given and five zeros.
    war().onCreateMarchRequest({.biandui = 1, .resList = {300}, .fromCity = 3, .toCity = 6});
    EXPECT_SENT("msgc13009",
                "index: 1 res_type: 1 res_list: 300 res_list: 0 res_list: 0 res_list: 0 res_list: 0 res_list: 0 "
                "from_city: 3 to_city: 6");
    war().onCityUpgradeAddSpeedRequest(3, 2, 1, 3, false);
    EXPECT_SENT("msgc13019", "city_id: 3 tech_type: 0 biandui_index: 1 add_speed_id: 3 pos: 2 is_rate: false");
    war().onWarShopBuyRequest(249, 1, FamilyWarShopType::kShare, 3);
    EXPECT_SENT("msgc13062", "solt: 1 item_id: 249 city_id: 3");
    war().onTrainChengFangRequest(3, 2);
    EXPECT_SENT("msgc13013", "city_id: 3 pos: 2");
    war().onRebuildCityRequest(2, LegionBuildType::kArrowTower);
    EXPECT_SENT("msgc13017", "city_id: 2 build_type: 4");
    war().onClearJunceUseCDRequest(LegionStrategyType::kFuBing);
    EXPECT_SENT("msgc13029", "type: 3007");

    WarLog log(war());
    reply<msg::msgs13020>("err_code: 13084");
    EXPECT_EQ(tips(), std::vector<std::string>{"矿产不足"});
    EXPECT_FALSE(war().getCity(3)->isInBuilding());
    reply<msg::msgs13020>("city_id: 3");
    EXPECT_TRUE(war().getCity(3)->isInBuilding());
    // The client has no formation 9, so this reply leaves no log entry. "raise 3" comes from the
    // reply for city 3 above.
    reply<msg::msgs13005>("index: 9");
    reply<msg::msgs13009>("march_id: 77");  // the map doesn't contain this march
    EXPECT_EQ(log.take(), "raise 3, sent 77");
}

TEST_F(WarTest, CityDataIsUpdatedByPush) {
    const LegionCity& city = *war().getCity(3);
    push<msg::msgs13002>(R"(city_list { city_id: 3 build_type: 2 group_id: 7 level: 9 tech_state: 2 jianshedu: 240
        cf_list { config_id: 10111 quality: 1 } cf_list { config_id: 10141 quality: 4 } cf_next_time: )" +
                         std::to_string(now() + 10) + R"(
        tech_list { tech_type: 4 level: 2 } troop_list { troop_id: 31 pos: 2 endtime: 99 } troop_list { pos: 7 } })");
    EXPECT_EQ(city.getLevel(), 2);  // the highest level on this map
    EXPECT_EQ(city.getAddHpSpeed(), 1200);
    EXPECT_EQ(city.getCostWithClearCfTime(), 2);
    EXPECT_EQ(city.getCfTrainCostWithOnceKey(), 6000);
    EXPECT_EQ(city.getTroopInfo(1), nullptr);
    EXPECT_EQ(city.getAddSpeedEndTime(31), 99);
    // 10000 points at 1200 per second take 8.33 seconds, doubled 16.67, which gives 17. Rounding
    // up before doubling would give 18.
    EXPECT_EQ(war().getAddHpCostTime(10000, 3), 17);  // in the decisive phase twice as long
    // City 999 doesn't exist. The result is that of a speed of 1: 1000 seconds, doubled.
    EXPECT_EQ(war().getAddHpCostTime(1000, 999), 2000);
    // A new building replaces the technologies. A city without a building keeps its old ones.
    push<msg::msgs13002>("city_list { city_id: 3 build_type: 3 group_id: 7 level: 1 }");
    EXPECT_EQ(std::pair(city.getAddHpSpeed(), city.getMaxOre()), std::pair(0.0, int64_t{100000}));
    push<msg::msgs13002>("city_list { city_id: 3 build_type: 0 group_id: 7 level: 1 }");
    // Build type 0 brings no technologies, so the one found here is left over from type 3.
    EXPECT_NE(city.getTech(LegionTechType::kAddMaxMineral), nullptr);
}
