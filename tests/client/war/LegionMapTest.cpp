/*
 * Checks how the reply with the map fills the war data, how later pushes change it, and how it is
 * dropped when the player's legion is out. WarLog records what observers are told, and take()
 * empties it, so each expectation covers the messages since the one before. Ids that the map
 * doesn't know, such as city 999 or legion 9, leave no log entry.
 */
#include "WarMap/GameMapManager.h"
#include "platform/Clock.h"
#include "proto/Achievement.pb.h"
#include "proto/LegionMap.pb.h"
#include "support/WarTest.h"

// The map of the legion war: how it is loaded, and how pushes change it.

TEST_F(WarTest, MapReplyLoadsAllData) {
    EXPECT_TRUE(war().isInit());
    EXPECT_EQ(GamePlayer::instance().getLegionMapId(), 55);
    EXPECT_EQ(war().getAllCitys().size(), 153u);
    EXPECT_EQ(war().getCity(154), nullptr);
    EXPECT_TRUE(war().getCity(3)->isOur());
    EXPECT_EQ(war().getCity(3)->getHp(), 5000);
    EXPECT_EQ(war().getCity(3)->getAddHpSpeed(), 1000);
    EXPECT_EQ(war().getMyLegion()->getMainCity(), war().getCity(1));
    EXPECT_EQ(war().getLegion(8)->getMainCity(), nullptr);  // the legion doesn't own its main city
    EXPECT_EQ(war().getBianDuiCount(), 1);
    EXPECT_EQ(war().getBianDui(1)->getTotalHp(), 300);
    EXPECT_EQ(war().getBianDui(4), nullptr);
    EXPECT_EQ(war().getLegionColor(8), "legion2");
    EXPECT_EQ(war().getRoleMaxRes(LegionMapResType::kOre), 100000);  // the legion has one warehouse
}

TEST_F(WarTest, PushNotifiesObserversOfChangedParts) {
    WarLog log(war());
    push<msg::msgs13002>("city_list { city_id: 6 build_type: 4 group_id: 7 state: 1 level: 1 }");
    EXPECT_EQ(log.take(), "city 6 owner fight");
    // Fields that are left out count as 0, so this push ends the fight and removes the building.
    // The owner stays the same and isn't reported.
    push<msg::msgs13002>("city_list { city_id: 6 group_id: 7 level: 1 } city_list { city_id: 999 }");
    EXPECT_EQ(log.take(), "city 6 fight building");
    push<msg::msgs13031>("res_type: 1 res_value: 1000");
    push<msg::msgs13031>("res_type: 3 res_value: 31");
    push<msg::msgs13031>("res_type: 9 res_value: 31");
    EXPECT_EQ(log.take(), "store 3");
    push<msg::msgs13030>("group_id: 8 jifen: 70");
    push<msg::msgs13030>("group_id: 9 jifen: 70");
    EXPECT_EQ(log.take(), "score 8");
    push<msg::msgs13023>(
        "geren { group_id: 7 max_count: 4 junce_list { type: 3002 count: 4 } junce_list { type: 3008 count: 10 } }");
    EXPECT_EQ(log.take(), "plan 3002@0, own");
    EXPECT_EQ(war().getMaxBianDuiCount(), 4);
}

TEST_F(WarTest, MarchAndTroopPushesWorkInAnyOrder) {
    WarLog log(war());
    const std::string end = " endtime: " + std::to_string(now() + 60);
    // March 1 comes before its troop, and the client has to accept that. March 3 names no cities
    // and its end time has long passed, so it gets no log entry.
    push<msg::msgs13010>("update_march_list { id: 1 troop_id: 90 from_city: 6 to_city: 3 res_type: 1" + end + "}" +
                         "update_march_list { id: 2 troop_id: 31 from_city: 3 to_city: 6 res_type: 1" + end + "}" +
                         "update_march_list { id: 3 troop_id: 31 endtime: 5 }");
    EXPECT_EQ(log.take(), "march 1, march 2");
    EXPECT_TRUE(war().getMarch(1)->isEnemyToOur());  // the troop of this march is still unknown
    EXPECT_TRUE(war().getMarch(2)->isMy());
    EXPECT_EQ(war().getBianDui(1)->getTroop()->getMarch(), war().getMarch(2));
    EXPECT_TRUE(war().getCity(6)->isAlertMarch(*war().getMarch(2)));
    push<msg::msgs13001>("update_troop_list { id: 90 role_id: 101 }");
    // The late troop is joined to the waiting march. Observers are told about the march again,
    // because role 101 turns it from an enemy's into a friendly one.
    EXPECT_EQ(log.take(), "troop 90, same march 1");
    EXPECT_FALSE(war().getMarch(1)->isEnemyToOur());

    push<msg::msgs13001>("delete_troop_list: 31");
    EXPECT_TRUE(war().getBianDui(1)->isEmpty());
    // Without troop 31, the march stays on the map but no longer counts as the player's.
    EXPECT_FALSE(war().getMarch(2)->isMy());
    push<msg::msgs13010>(
        "update_march_list { id: 1 troop_id: 90 from_city: 6 to_city: 3 } arrive_march_list: 2 arrive_march_list: 9");
    EXPECT_EQ(log.take(), "no troop 31, same march 1, no march 2");
}

TEST_F(WarTest, StartOfFightIsReportedOnce) {
    load("", 100);
    WarLog log(war());
    wait(95);
    EXPECT_EQ(log.take(), "");
    // The clock jumps from about second 95 to 115, over the start at 100. A test for the exact
    // second would miss it.
    Clock::advance(20);  // a very long frame
    wait(2);
    EXPECT_EQ(log.take(), "fight");
    wait(2);
    EXPECT_EQ(log.take(), "");
}

TEST_F(WarTest, WarDataIsClearedWhenLegionIsOut) {
    WarLog log(war());
    push<msg::msgs13024>("group_id: 8 rank: 4 name: '江东'");
    EXPECT_EQ(log.take(), "exit 8 known, out");
    EXPECT_EQ(war().getQuitLegionList().at(4).name, "江东");
    // The exit of legion 8 left the war running. The exit of the player's own legion clears it,
    // and later pushes are ignored until a new map is loaded.
    push<msg::msgs13024>("group_id: 7 rank: 3 name: '桃园'");
    EXPECT_EQ(log.take(), "exit 7 known, out");
    EXPECT_FALSE(war().isInit());
    EXPECT_EQ(war().getMyLegion(), nullptr);
    EXPECT_FALSE(GamePlayer::instance().isInLegionMap());
    push<msg::msgs13031>("res_type: 3 res_value: 31");
    EXPECT_EQ(log.take(), "");
    // In the next war, a legion that is out before the player enters still has its own colour.
    reply<msg::msgs13000>(
        "map { id: 56 map_type: 1 map_level: 1 group_list { group_id: 9 } group_list { group_id: 7 }"
        "quit_group_list { group_id: 8 rank: 4 } }");
    // Colours follow the sorted ids of all legions, including those that are out: 7, 8 and 9 get
    // legion1, legion2 and legion3. If legion 8 were left out, 9 would get legion2. The order in
    // the message doesn't matter.
    EXPECT_EQ(war().getLegionColor(7), "legion1");
    EXPECT_EQ(war().getLegionColor(9), "legion3");
}

TEST_F(WarTest, HomeSceneShowsErrorWhenMapIsRefused) {
    GameMapManager::instance().enterMap(55);
    EXPECT_SENT("msgc13000", "");
    // The refusal leads back to the home scene, and the tip has to survive this change of scene.
    reply<msg::msgs13000>("err_code: 10216");
    wait(0.5f);
    reply<msg::msgs11900>();  // the home scene needs this reply
    wait(1);
    EXPECT_EQ(scene().getType(), SceneType::kHomeScene);
    EXPECT_EQ(tips(), std::vector<std::string>{"功能尚未开启"});
}
