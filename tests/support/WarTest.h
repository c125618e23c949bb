/*
 * Sets up a war between two legions in a known state, and turns the events of its map into text
 * that a test can compare as a whole. WarTest::load() passes a complete map to the game as the
 * reply to a message, with the start of the fight relative to the server time. WarLog observes a
 * map from its construction to its destruction and collects events in order. Because take() also
 * empties the text, a test can call it before an action to drop what came earlier.
 */
#pragma once

#include "LegionWar/LegionMapManager.h"
#include "Player/GamePlayer.h"
#include "support/GameTest.h"

// A legion war (军团战) whose fighting began an hour ago. The player (id 100) is in legion 7, which owns cities 1 to 3.
// Legion 8 owns cities 5 and 6. The other cities, such as 4 and 153, have no owner. LegionCityConfig contains the roads
// between the cities.
class WarTest : public GameTest {
protected:
    // The player's id is set before the map arrives, so that role 100 in the map is already the
    // player.
    void SetUp() override {
        GameTest::SetUp();
        GamePlayer::instance().setPlayerID(100);
        load();
    }

    static LegionMapManager& war() { return LegionMapManager::instance(); }
    static int64_t now() { return GamePlayer::instance().getServerTime(); }

    // Sends the state of the map. `more` contains other fields.
    void load(const std::string& more = {}, int64_t fightIn = -3600) {
        // The start is the server time plus `fightIn` in seconds: -3600 is an hour ago, and 600 is
        // in ten minutes. Troop 31 occurs as a guard of city 3, in the list of troops and in the
        // player's own list, so a new id has to be changed in all three. `more` is placed before
        // the bracket that closes the map, so it can only contain fields of the map, for example
        // another city_list.
        reply<msg::msgs13000>("map { id: 55 map_type: 1 map_level: 1 fight_time: " + std::to_string(now() + fightIn) +
                              R"(
            group_list { group_id: 7 group_name: "桃园" main_city: 1 group_jifen: 500 trick_value: 900
                         role_list { base { id: 100 name: "刘备" } group_id: 7 group_office: 1 score: 40 }
                         role_list { base { id: 101 name: "简雍" } group_id: 7 group_office: 5 } }
            group_list { group_id: 8 group_name: "江东" main_city: 72
                         role_list { base { id: 200 name: "孙权" } group_id: 8 group_office: 1 } }
            city_list { city_id: 1 build_type: 1 group_id: 7 level: 1 tech_state: 1 }
            city_list { city_id: 2 build_type: 3 group_id: 7 level: 1 tech_state: 1 }
            city_list { city_id: 3 build_type: 2 group_id: 7 level: 1 force_num: 5000 tech_state: 1 guard_troop_list: 31 }
            city_list { city_id: 5 build_type: 8 group_id: 8 level: 1 tech_state: 1 }
            city_list { city_id: 6 build_type: 4 group_id: 8 level: 1 tech_state: 1 }
            troop_list { id: 31 role_id: 100 city_id: 3 state: 2 type: 1
                         card_list { id: 7001 card_type: 10001 level: 9 pos: 1 hp: 300 max_hp: 900 fight_power: 50 } }
            geren { group_id: 7 max_count: 3 food: 1000 coin: 2000 ore: 30 score: 40
                    biandui_list { troop_id: 31 name: "先锋" pos: 1 }
                    junce_list { type: 3002 count: 5 } junce_list { type: 3008 count: 10 } }
            )" + more + " }");
    }
};

// Writes events of the war map as short texts. Some kinds of events are left out.
class WarLog : public WarMapObserver {
public:
    // Keeps a reference that the destructor still uses, so the map must live longer than the log.
    explicit WarLog(WarMap& map) : m_map(map) { map.addObserver(*this); }
    virtual ~WarLog() { m_map.removeObserver(*this); }
    // Returns the events since the last call.
    std::string take() { return std::exchange(m_told, {}); }

    void onGetLegionMapInfo() override { add("loaded"); }
    void onGetMapInfoFail(int code) override { add("refused " + std::to_string(code)); }
    void onLegionMapStartFight() override { add("fight"); }
    void onLegionMapStartJueZhan() override { add("decisive"); }
    void refreshMapPaoMa(bool small) override { add(small ? "small holes" : "holes"); }
    void onCityInfoChanged(const CityChange& city) override {
        // The changes follow the id in a fixed order. If the owner and the fight of city 4 change
        // together, the text is "city 4 owner fight"; without any of the three changes, it is just
        // "city 4".
        add("city " + std::to_string(city.cityId) + (city.hasOwnerChanged ? " owner" : "") +
            (city.hasFightChanged ? " fight" : "") + (city.hasBuildingChanged ? " building" : ""));
    }
    void onUpdateTroop(int64_t id) override { add("troop " + std::to_string(id)); }
    void onDeleteTroop(int64_t id) override { add("no troop " + std::to_string(id)); }
    void onAddMarch(int64_t id) override { add("march " + std::to_string(id)); }
    void onUpdateMarch(int64_t id) override { add("same march " + std::to_string(id)); }
    void onDeleteMarch(int64_t id) override { add("no march " + std::to_string(id)); }
    // This is a different event from onAddMarch(), so it has its own word. A test can then tell
    // "sent 31" from "march 31".
    void onCreateMarch(int64_t id) override { add("sent " + std::to_string(id)); }
    void onMarchAddSpeed(int64_t id) override { add("faster " + std::to_string(id)); }
    void onUpdateBianDuiTroop(int pos) override { add("saved " + std::to_string(pos)); }
    void onAddBianDuiRes(int pos) override { add("refill " + std::to_string(pos)); }
    void onAddHpFinish(int pos) override { add("refilled " + std::to_string(pos)); }
    void onGarrison(int pos) override { add("posted " + std::to_string(pos)); }
    void onInvestigateCity(int id) override { add("looked at " + std::to_string(id)); }
    void onUpgradeCity(int id) override { add("raise " + std::to_string(id)); }
    void onLegionExitMap(const QuitLegion& legion) override {
        // Asks the map during the event, so the text shows whether the legion can still be found
        // at that moment: "exit 8 known" if so, otherwise "exit 8".
        add("exit " + std::to_string(legion.id) + (m_map.getLegion(legion.id) ? " known" : ""));
    }
    void onLegionExitMapAfter() override { add("out"); }
    void onLegionScoreChanged(int64_t id) override { add("score " + std::to_string(id)); }
    void onGeRenInfoChanged() override { add("own"); }
    // Types are written as the numbers of their enum values, so a changed number also changes the
    // texts that tests expect.
    void onLegionResChanged(LegionMapResType type) override { add("store " + std::to_string(static_cast<int>(type))); }
    void onLegionJunCeChanged(LegionStrategyType type, int city) override {
        // A type with the number 2 and city 5 give "plan 2@5".
        add("plan " + std::to_string(static_cast<int>(type)) + "@" + std::to_string(city));
    }
    void onLegionBoxInfo() override { add("box"); }
    void onWarShopStart() override { add("open"); }
    void onWarShopEnd() override { add("closed"); }
    void onWarShopOver() override { add("for good"); }
    void onShopItem(FamilyWarShopType type) override { add("bought " + std::to_string(static_cast<int>(type))); }
    void onPickupJifenBox() override { add("claimed"); }

private:
    // Only an empty text gets no comma, which is the case at the start and after take(). "fight"
    // and then "troop 31" become "fight, troop 31".
    void add(const std::string& text) { m_told += (m_told.empty() ? "" : ", ") + text; }
    WarMap& m_map;
    std::string m_told;
};
