#pragma once

#include "Player/GamePlayer.h"
#include "RescueWar/RescueEmperorScene.h"
#include "support/GameTest.h"

// A rescue war (勤王战) whose fighting began an hour ago. The player (id 100) is in legion 7, and his first formation
// defends city 1.
// - Legion 7 owns cities 1 (its main city), 2 and 6.
// - Legion 8 owns cities 5 (its main city) and 7, which is next to a city of legion 7.
// - The other cities have no owner, and city 3 is protected.
// RescueEmperorCityConfig contains the roads between the cities.
class RescueTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        GamePlayer::instance().setPlayerID(100);
        load();
        link().sent.clear();  // removes the request for the player's kills
    }

    static RescueMapManager& war() { return RescueMapManager::instance(); }
    static int64_t now() { return GamePlayer::instance().getServerTime(); }

    RescueEmperorScene& enter() {
        switchScene<RescueEmperorScene>();
        wait(3);
        return dynamic_cast<RescueEmperorScene&>(scene());
    }

    // Sends the state of the map. `more` contains other fields.
    void load(const std::string& more = {}, int64_t fightIn = -3600) {
        reply<msg::msgs14000>("map { id: 77 map_type: 3 map_level: 1 fight_time: " + std::to_string(now() + fightIn) +
                              R"(
            group_list { group_id: 7 group_name: "桃园" main_city: 1
                         role_list { base { id: 100 name: "刘备" } group_id: 7 group_office: 1 } }
            group_list { group_id: 8 group_name: "江东" main_city: 5
                         role_list { base { id: 200 name: "孙权" } group_id: 8 group_office: 1 } }
            city_list { city_id: 1 group_id: 7 level: 1 guard_troop_list: 31 }
            city_list { city_id: 2 group_id: 7 level: 1 }
            city_list { city_id: 3 level: 1 state: 2 }
            city_list { city_id: 5 group_id: 8 level: 1 }
            city_list { city_id: 6 group_id: 7 level: 1 }
            city_list { city_id: 7 group_id: 8 level: 1 }
            troop_list { id: 31 role_id: 100 city_id: 1 state: 2 type: 1
                         card_list { id: 7001 card_type: 10001 level: 9 pos: 1 hp: 300 max_hp: 900 fight_power: 50 } }
            geren { group_id: 7 max_count: 3 biandui_list { troop_id: 31 name: "先锋" pos: 1 } }
            )" + more + " }");
    }
};
