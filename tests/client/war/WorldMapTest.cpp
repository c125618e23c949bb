/*
 * Drives the client's war map as the game server would: protobuf messages in text form are pushed
 * in, and the tests then check the map manager's state, the texts and dialogs on screen, and the
 * orders that the client sends back. A common fixture loads one small match into the manager and
 * is itself registered as an observer, so notifications end up in a string that a test takes and
 * compares. Tests that need the drawn map switch to its scene first and then load the match again.
 * Player, map and link are shared objects, so a test often clears the sent orders before the step
 * it checks. Waits move the game on, so that protection, animations and closing dialogs can run
 * their course.
 */
#include <algorithm>
#include <array>
#include <nlohmann/json.hpp>
#include <set>

#include "Looks/LookPictures.h"
#include "Player/GamePlayer.h"
#include "Player/InitData.h"
#include "Util/NodeUtil.h"
#include "World/CitySlip.h"
#include "World/CityUI.h"
#include "World/WorldMapManager.h"
#include "World/WorldScene.h"
#include "platform/DrawnNodes.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "proto/Achievement.pb.h"
#include "proto/Hero.pb.h"
#include "proto/Map.pb.h"
#include "proto/Match.pb.h"
#include "proto/Player.pb.h"
#include "proto/Shop.pb.h"
#include "shared/lord/AppearanceTables.h"
#include "shared/lord/PlayerAttr.h"
#include "shared/war/CityConfig.h"
#include "support/GameTest.h"
#include "support/ScreenPictures.h"

namespace {

// The player is lord 1 and owns the towns 33, his main town, and 5. Lord 2 owns 40 and has a vassal, lord 3, who owns
// 34. Lord 3 has another look for his marches. Town 86 is neutral.
class WorldMapTest : public GameTest, public WorldMapObserver {
protected:
    // The player's id has to arrive before the match, because the lords are sorted and related
    // from his point of view. The observer is added last, so nothing reported by this first load
    // gets into m_told, and the requests sent so far are dropped for the same reason.
    void SetUp() override {
        GameTest::SetUp();
        push<msg::msgs10200>("id: 1 map_id: 7");
        load();
        link().sent.clear();
        map().addObserver(*this);
    }
    // The manager is reached through a static instance and not owned by the fixture. The observer
    // is taken out before the base class tears down, so no late notification can reach a fixture
    // that is being destroyed.
    void TearDown() override {
        map().removeObserver(*this);
        GameTest::TearDown();
    }
    static WorldMapManager& map() { return WorldMapManager::instance(); }
    static int64_t now() { return GamePlayer::instance().getServerTime(); }
    // Shows the map and enters the player's main town.
    void enterTown() {
        // The match is loaded again once the scene has had time to appear, and the wait after it
        // lets the map settle before the town is entered. The cast to a reference throws if the
        // current scene is not the map, so a failed switch ends the test here.
        switchScene("World.WorldScene");
        wait(0.5f);
        load();
        wait(3);
        dynamic_cast<WorldScene&>(scene()).enterCity(33);
    }
    // fightIn is counted in seconds from the current server time: the default of -60 means that
    // fighting began a minute ago, while a positive value leaves that much protection. Many
    // expected numbers below come from this text, such as 700 soldiers in reserve, hero 71 with
    // 300 of 400, and buildings of levels 3, 2 and 1 in town 33. The lords are listed as 3, 1, 2
    // on purpose for the tests of their order, so keep that sequence.
    void load(int64_t fightIn = -60, PlayerMapType type = {}) {
        push<msg::msgs11100>("map_type: " + std::to_string(static_cast<int>(type)) + " start_time: " +
                             std::to_string(now()) + " fight_time: " + std::to_string(now() + fightIn) + R"(
            food: 5000 coin: 3000
            role_list { id: 3 name: 'c' master: 2 main_city: 34 city_list: 34 mount_skin: 2 }
            role_list { id: 1 name: 'a' main_city: 33 city_list: [5, 33] }
            role_list { id: 2 name: 'b' colleague_list: 3 main_city: 40 city_list: 40 }
            city_list { city_id: 33 owner_id: 1 level: 3 reserve_force_num: 700
                        building_list { pos: 11 level: 3 building_type: 4 } building_list { pos: 1 level: 2 building_type: 1 }
                        building_list { pos: 2 level: 1 building_type: 3 }
                        army_list { id: 71 card_type: 10001 pos: 1 cur_hp: 300 max_hp: 400 owner_id: 1 } }
            city_list { city_id: 5 owner_id: 1 level: 1 } city_list { city_id: 40 owner_id: 2 level: 2 }
            city_list { city_id: 34 owner_id: 3 } city_list { city_id: 86 level: 1 })");
    }
    // Returns the collected text and empties it in one step, so each check covers only what was
    // told since the previous one.
    std::string take() { return std::exchange(m_told, {}); }

    // The exclamation mark stands for a change of owner, so "city 33!" and "city 33" are different
    // results in a comparison.
    void onCityChanged(int city, bool hasOwnerChanged) override {
        tell("city " + std::to_string(city) + (hasOwnerChanged ? "!" : ""));
    }
    void onCityLost(int city) override { tell("lost " + std::to_string(city)); }
    void onAddMarchArmy(const MarchArmy& march) override { tell("march " + std::to_string(march.id)); }
    void onUpdateMarchArmy(const MarchArmy& march) override { tell("faster " + std::to_string(march.id)); }
    void onRemoveMarchArmy(int64_t id) override { tell("gone " + std::to_string(id)); }
    void onFightTimeStart() override { tell("fight"); }
    void onExitWorldMap() override { tell("over"); }

private:
    // All notifications go into one string, separated by commas. A single comparison thus checks
    // their content, their order and that there are no extra ones.
    void tell(const std::string& text) { m_told += (m_told.empty() ? "" : ", ") + text; }
    std::string m_told;
};

}  // namespace

TEST_F(WorldMapTest, TownAndMarchPushesNotifyObservers) {
    // The lord's own list says 5, 33, but the main town has to come first.
    EXPECT_EQ(map().getMyCitys(), (std::vector{33, 5}));
    push<msg::msgs11117>(
        "object { id: 9 owner_id: 2 from_city: 40 to_city: 33 end_time: " + std::to_string(now() + 60) + " }");
    // The same march id with 30 seconds left in place of 60. Observers must hear of an update and
    // not of a second march, and the list of enemies still holds one entry.
    push<msg::msgs11129>(
        "object { id: 9 owner_id: 2 from_city: 40 to_city: 33 end_time: " + std::to_string(now() + 30) + " }");
    ASSERT_EQ(map().getEnemyMarchArmyToMyCity().size(), 1u);
    push<msg::msgs11118>("city { city_id: 33 owner_id: 2 }");
    EXPECT_TRUE(map().getEnemyMarchArmyToMyCity().empty());  // the town belongs to the attacker now
    // The same march is removed twice, but "gone 9" may be told only once. The unknown town after
    // it must not add anything to the text either.
    push<msg::msgs11127>("id: 9");
    push<msg::msgs11127>("id: 9");
    push<msg::msgs11118>("city { city_id: 999 owner_id: 2 }");  // an unknown town
    EXPECT_EQ(take(), "march 9, faster 9, city 33!, lost 33, gone 9");
}

// The match lists the lords as 3, 1, 2. The manager has to sort them so that the player leads and
// a vassal stands directly behind his master, which gives "abc".
TEST_F(WorldMapTest, AlliedLordsAreListedTogether) {
    const auto order = [] {
        std::string names;
        for (const WorldRole& role : map().getRoles()) names += role.name;
        return names;
    };
    EXPECT_EQ(order(), "abc");  // the vassal follows his master
    EXPECT_FALSE(map().isOur(2));
    // The player becomes a vassal of lord 2, who already has lord 3. So lord 2 is now his master,
    // lord 3 is a fellow vassal of the same master, and the fellow's town 34 counts as friendly.
    push<msg::msgs11124>("role { id: 1 name: 'a' master: 2 main_city: 33 city_list: 33 }");
    EXPECT_EQ(map().getRole(2)->relation, MatchRelationType::kJun);
    EXPECT_EQ(map().getRole(3)->relation, MatchRelationType::kTongPao);
    EXPECT_TRUE(map().getCity(34)->isOur());
    EXPECT_EQ(map().getRole(55), nullptr);
    EXPECT_FALSE(map().hasRecvRelationRequest());
    push<msg::msgs11114>("add_request_list { target_id: 3 relation_type: 3 }");
    EXPECT_TRUE(map().hasRecvRelationRequest());
    push<msg::msgs11114>("del_request_list { target_id: 3 }");
    EXPECT_FALSE(map().hasRecvRelationRequest());
    // Now lord 3 is the player. The new load also takes away the master that lord 1 got above, so
    // the master 2 and his vassal 3 form the player's group, and lord 1 comes last although his id
    // is the lowest.
    push<msg::msgs10200>("id: 3 map_id: 7");
    load();
    EXPECT_EQ(order(), "bca") << "the player and his allies come first";
}

TEST_F(WorldMapTest, LordsHaveDifferentMarksIfTheirNamesAllowIt) {
    // Gives the names to lords 1, 2 and 3 in this order and returns their marks joined in the same
    // order. The marks are read after all three names have arrived, since the choice for one lord
    // depends on the names of the others.
    const auto marksOf = [this](const std::array<const char*, 3>& names) {
        for (size_t i = 0; i < names.size(); ++i)
            push<msg::msgs11124>("role { id: " + std::to_string(i + 1) + " name: '" + names[i] + "' }");
        std::string marks;
        for (int id = 1; id <= 3; ++id) marks += map().getRole(id)->mark;
        return marks;
    };
    EXPECT_EQ(marksOf({"孙权", "孙策", "曹操"}), "孙策曹") << "the player keeps his first character";
    EXPECT_EQ(marksOf({"刘备", "孙权", "孙策"}), "刘孙策");
    // The third lord can't use 孙, which belongs to the player, so 策 is all he has left. If the
    // second lord simply took the first free character of his name, he would take 策 as well, so he
    // has to use 马.
    EXPECT_EQ(marksOf({"孙权", "策马", "策孙"}), "孙马策") << "the second lord leaves his first character to the third";
    // Three lords share only the two characters 孙 and 权. The player has 孙 and the second lord 权,
    // so the third one repeats 孙 and still gets a mark.
    EXPECT_EQ(marksOf({"孙权", "权孙", "孙权"}), "孙权孙") << "the last lord has no free character";
}

TEST_F(WorldMapTest, LoginDuringEmperorWarLoadsTheMap) {
    // The flag is compared with the number of requests: false stands for 0 and true for 1. Asking
    // twice for the map would therefore fail as well.
    for (const auto& [type, isAsked] : {std::pair("3", false), std::pair("100", true)}) {
        push<msg::msgs10200>("id: 1 map_id: 7 map_type: " + std::string(type));
        // Only requests caused by the event below may count, so whatever the push has sent is
        // dropped first.
        link().sent.clear();
        EventDispatcher::instance().dispatcher(init_data_finish);
        EXPECT_EQ(std::ranges::count(link().sent, "msgc11100", &FakeLink::Sent::name), isAsked) << type;
    }
}

// The first value is the player's place, the second one tells whether he shares it. At the start
// he has two towns and the lords 2 and 3 have one each, so he is first alone, even if the towns of
// master and vassal were added to a tie.
TEST_F(WorldMapTest, RankInEmperorWarCountsWholeTeam) {
    EXPECT_EQ(map().getPlace(), std::pair(1, false)) << "in a match, vassals count separately";
    // Lord 3 now lists three towns against the player's two. With this lord as an ally in the next
    // step, the player's side has 2 + 3 = 5 and leads again.
    push<msg::msgs11124>("role { id: 3 name: 'c' main_city: 34 city_list: [34, 86, 87] }");
    EXPECT_EQ(map().getPlace(), std::pair(2, false));
    push<msg::msgs11124>("role { id: 1 name: 'a' ally: 3 main_city: 33 city_list: [5, 33] }");
    EXPECT_EQ(map().getPlace(), std::pair(1, false)) << "the towns of an ally count";
    // The load resets the alliance and the town lists. Now the towns of lords 2 and 3 are added
    // up, 1 + 1 = 2, which equals the player's two, so the first place is shared. One more town
    // for lord 3 then makes it 3 against 2.
    load(-60, PlayerMapType::kKing);
    EXPECT_EQ(map().getPlace(), std::pair(1, true)) << "lords 2 and 3 together have the same number";
    push<msg::msgs11124>("role { id: 3 name: 'c' master: 2 main_city: 34 city_list: [34, 86] }");
    EXPECT_EQ(map().getPlace(), std::pair(2, false));
}

TEST_F(WorldMapTest, OtherLordsAreTargetsAfterProtectionEnds) {
    // Five seconds of protection remain, so a march can only go to the player's other town, and
    // the origin 0 says that there is no town from which lord 2 could be attacked.
    load(5);
    EXPECT_EQ(map().getTargets(33), std::set{5});
    EXPECT_EQ(map().getOrigin(40), 0);
    wait(7);
    // The load at the start of this test happened with the observer attached. The text holds
    // nothing but the start of the fight, so loading a match must not report its towns one by one.
    EXPECT_EQ(take(), "fight");
    EXPECT_EQ(map().getTargets(33), (std::set{5, 34, 40, 86}));
    EXPECT_EQ(map().getOrigin(40), 33);
    // A bonus of 20 percent turns the factor from 1 into 1.2. The comparison is exact, without a
    // tolerance, so the way the factor is calculated must yield the same double as the literal.
    push<msg::msgs11130>("attr_list { building_type: 1 percent: 20 }");
    EXPECT_EQ(map().getOutputFactor(BuildType::kDwelling), 1.2);
    push<msg::msgs10201>("type: 11 value: 0");  // the player leaves the map
    EXPECT_EQ(take(), "over");
    EXPECT_FALSE(map().isInit());
    EXPECT_EQ(map().getOutputFactor(BuildType::kDwelling), 1);  // the bonus belonged to that map
}

// The selection is opened during protection and never opened again. After 3 + 20 = 23 seconds the
// 20 seconds of protection are over, and the open selection has to accept lord 2's town by itself.
TEST_F(WorldMapTest, TargetSelectionAddsEnemiesWhenFightBegins) {
    switchScene("World.WorldScene");
    wait(0.5f);
    load(20);
    wait(3);
    auto& world = dynamic_cast<WorldScene&>(scene());
    world.enterSelectMode(33);
    EXPECT_EQ(world.getTargets(), std::set{5});
    wait(20);
    tap(scene(), "mapLayer.40.CityView.city");
    EXPECT_NE(scene().getDialog("TroopEmbattlePanel"), nullptr);
}

TEST_F(WorldMapTest, MapMarksTownThatEnemyAttacks) {
    switchScene("World.WorldScene");
    wait(0.5f);
    load();
    wait(3);
    // The mark is recognised by its type: the town's name plate has a RectOutline among its direct
    // children only while an enemy march is heading there. If the mark is drawn with another kind
    // of node or moves deeper into the tree, this search has to change too.
    const auto isMarked = [this](int city) {
        const Node& plate = scene().need("mapLayer." + std::to_string(city) + ".CityView.plate");
        return std::ranges::any_of(plate.getChildren(),
                                   [](const auto& part) { return dynamic_cast<const RectOutline*>(part.get()); });
    };
    push<msg::msgs11117>("object { id: 9 owner_id: 2 from_city: 40 to_city: 33 end_time: " + std::to_string(now() + 9) +
                         " }");
    EXPECT_TRUE(isMarked(33));
    EXPECT_FALSE(isMarked(40));
    push<msg::msgs11127>("id: 9");
    EXPECT_FALSE(isMarked(33));
}

TEST_F(WorldMapTest, OrdersNameTownAndPlace) {
    map().onSearchCityRequest(40);
    EXPECT_SENT("msgc11101", "city_id: 40");
    // The order for the main building names only the town. Other buildings go out in another
    // message, msgc11102, together with their place.
    map().onUpgradeBuildRequest(33, kMainBuild);
    EXPECT_SENT("msgc11104", "city_id: 33");
    map().onCreateBuildRequest(33, 3, BuildType::kFarmland);
    EXPECT_SENT("msgc11103", "city_id: 33 pos: 3 building_type: 2");
    map().onAutoUpgradeRequest(33, 10);
    EXPECT_SENT("msgc11111", "city_id: 33 times: 10");
    map().onAutoFillRequest(33, true);
    EXPECT_SENT("msgc11120", "auto: true city_id: 33");
    // The order carries the place in the town and the hero's id, in this sequence of arguments:
    // town, place, hero. The last two are both plain numbers, so a mix-up would show only in the
    // text checked here.
    map().onStationHeroRequest(33, 2, 71);
    EXPECT_SENT("msgc11108", "city_id: 33 pos: 2 card_id: 71");
}

// The slip has two halves of which one is visible: own troops for the player's towns, and owner,
// guard and marching time for the others. It is added to the current scene directly and needs no
// map scene.
TEST_F(WorldMapTest, TownDetailsShowOwnTroopsOrMarchingTime) {
    auto& slip = static_cast<CitySlip&>(scene().add(create<CitySlip>()));
    const auto show = [&slip](int city) { slip.show(*map().getCity(city)); };
    show(33);
    EXPECT_FALSE(isShown(slip, "other"));
    EXPECT_EQ(textOf(slip, "own.reserve") + " " + textOf(slip, "own.troop1.hp"), "700 300");
    // Hero 71 has 300 of 400 soldiers, which is 75 percent.
    EXPECT_EQ(slip.need<ProgressBar>("own.troop1.bar").getPercent(), 75);
    EXPECT_FALSE(isShown(slip, "own.troop2"));
    const auto other = [&](const char* label) { return textOf(slip, std::string("other.") + label); };
    show(40);
    EXPECT_FALSE(isShown(slip, "own"));
    EXPECT_EQ(other("lord") + " " + other("guard") + " " + other("time"), "b ？ 00:01:00");
    // The player becomes a vassal of lord 2. The guard of town 40, a question mark before, is now
    // shown as a number of squads and soldiers, and the way takes 30 seconds where it took 60.
    push<msg::msgs11124>("role { id: 1 name: 'a' master: 2 main_city: 33 city_list: [5, 33] }");
    show(40);
    EXPECT_EQ(other("guard") + " " + other("time"), "0队 0 00:00:30") << "the way between allied towns is shorter";
    show(86);
    EXPECT_FALSE(isShown(slip, "other.lord"));
    EXPECT_EQ(other("family") + " " + other("time"), "无主之城 00:01:00");
}

TEST_F(WorldMapTest, TownUnderAttackSendsNoMarch) {
    switchScene("World.WorldScene");
    wait(0.5f);
    load();
    wait(3);
    auto& world = dynamic_cast<WorldScene&>(scene());
    world.enterSelectMode(33);
    push<msg::msgs11118>("city { city_id: 33 owner_id: 1 fighting_state: 1 }");
    // The selection must survive the start of the fight. Otherwise the tap below would meet the
    // normal map, and the missing march dialog would prove nothing.
    ASSERT_EQ(world.getShowMode(), ShowMode::kSelect);
    tap(scene(), "mapLayer.40.CityView.city");
    EXPECT_EQ(tips(), std::vector<std::string>{"城中正在交战"});
    EXPECT_EQ(scene().getDialog("TroopEmbattlePanel"), nullptr);
}

TEST_F(WorldMapTest, TownsAndBuildingsHavePicturesForEachLevel) {
    for (int level = 1; level <= 6; ++level) {
        for (const char* owner : {"", "lord1"}) {
            // Picture names are put together from the level, so a missing file would show up only
            // when some town reaches that level. The loop therefore tries each level, with and
            // without an owner.
            const std::string town = getCityPicture(kDefaultSkin, level, owner).name;
            EXPECT_TRUE(Art::exists(town)) << town;
        }
        for (const BuildType type :
             {BuildType::kGovernment, BuildType::kDwelling, BuildType::kFarmland, BuildType::kMarket}) {
            const std::string building = pictureOf(WorldBuild{.level = level, .type = type});
            EXPECT_TRUE(Art::exists(building)) << building;
        }
    }
}

// The first building has an unknown type, and the second one has an unknown level.
TEST_F(WorldMapTest, UnknownBuildingHasNoYield) {
    for (const char* strange : {"level: 2 building_type: 2000000000", "level: 100 building_type: 3"}) {
        // The push replaces all buildings of town 33, so the strange one stands alone. With the
        // buildings from load() still in place the yield would not be 0.
        push<msg::msgs11118>("city { city_id: 33 owner_id: 1 building_list { pos: 1 " + std::string(strange) + " } }");
        const WorldCity::Product yield = map().getCity(33)->getProduct();
        EXPECT_EQ(yield.soldiers + yield.food + yield.copper, 0) << strange;
    }
}

TEST_F(WorldMapTest, MarchLeavesDefendersInMainTown) {
    push<msg::msgs10400>(
        "hero_list { id: 71 type_id: 10031 } hero_list { id: 72 type_id: 10051 }"
        "hero_list { id: 73 type_id: 10112 } hero_list { id: 74 type_id: 10071 }");
    // The list of heroes makes the client send this request. It is checked off here, so that
    // EXPECT_NOTHING_SENT further down sees only what the march dialog does.
    EXPECT_SENT("msgc10420", "");
    // Gives town 33 a new garrison, which always contains hero 71 with 100 soldiers, and then
    // opens the march dialog towards lord 2's town. The returned reference is good only until that
    // dialog is closed, so each part of the test opens its own.
    const auto open = [this](const std::string& others) -> Dialog& {
        push<msg::msgs11118>(
            "city { city_id: 33 owner_id: 1 army_list { id: 71 card_type: 10031 pos: 1 cur_hp: 100 max_hp: 400"
            " owner_id: 1 }" +
            others + "}");
        return *scene().openDialog("World.TroopEmbattlePanel", {{"fromCity", 33}, {"toCity", 40}});
    };
    Dialog& panel = open(R"(army_list { id: 72 card_type: 10051 pos: 2 cur_hp: 400 max_hp: 400 owner_id: 1 }
                            army_list { id: 73 card_type: 10112 pos: 3 cur_hp: 200 max_hp: 400 owner_id: 1 }
                            army_list { id: 74 card_type: 10071 pos: 4 cur_hp: 300 max_hp: 400 owner_id: 1 })");
    // Heroes 72 and 74 are chosen at the start, 400 + 300 = 700. The picker below confirms it,
    // because it offers the two others, with 100 and 200 soldiers.
    EXPECT_EQ(textOf(panel, "bg3.totalhp"), "700");
    // In this dialog, the button never has a red dot, because heroes may stay in the town as defenders.
    EXPECT_FALSE(hasRedDot(panel.need("automaticbutton")));
    tap(panel, "bg2.Cardbg6.need");
    wait(0.5f);
    Dialog& picker = needDialog("StageSelectHeroPanel");
    // A multiset compares the rows without fixing their order and would still notice if the same
    // hero appeared twice.
    std::multiset<std::string> soldiers;
    for (const char* row : {"updateItem1", "updateItem2"})
        soldiers.insert(textOf(picker, "CardScrollView." + std::string(row) + ".hp"));
    EXPECT_EQ(soldiers, (std::multiset<std::string>{"100/400", "200/400"}));
    picker.close();
    wait(0.5f);
    tap(panel, "automaticbutton");
    // The button takes 400 + 200 + 300 and leaves hero 71 with his 100 soldiers behind, so the
    // main town is not left empty.
    EXPECT_EQ(textOf(panel, "bg3.totalhp"), "900") << "the weakest hero stays";
    panel.close();
    wait(0.5f);

    Dialog& last = open(
        "army_list { id: 72 card_type: 10051 pos: 2 cur_hp: 400 max_hp: 400 owner_id: 1 }"
        "army_list { id: 73 card_type: 10112 pos: 3 cur_hp: 200 max_hp: 400 owner_id: 1 }");
    // With three heroes nobody is chosen at first. Confirming then sends no order but names the
    // three who guard the town. The automatic choice takes 400 + 200 = 600, and hero 71 stays
    // again.
    EXPECT_EQ(textOf(last, "bg3.totalhp"), "0");
    tap(last, "Battlebutton");
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(tips(), std::vector<std::string>{"主城只剩徐庶、曹操、小乔把守"});
    tap(last, "automaticbutton");
    EXPECT_EQ(textOf(last, "bg3.totalhp"), "600");
    last.close();
    wait(3);

    // The player's hero with 100 soldiers and the friend's squad with 500 make 600. The friend
    // leaves while the dialog is open, so the number has to follow the push.
    Dialog& only = open("army_list { id: 9 card_type: 10031 pos: 2 cur_hp: 500 owner_id: 2 }");
    EXPECT_EQ(textOf(only, "stays"), "600") << "a friend's squad stays, too";
    push<msg::msgs11118>(
        "city { city_id: 33 owner_id: 1 army_list { id: 71 card_type: 10031 pos: 1 cur_hp: 100 owner_id: 1 } }");
    EXPECT_EQ(textOf(only, "stays"), "100") << "the friend has left";
    // Hero 71 is the last one in the main town, so the automatic choice can't send him and only
    // the tip appears.
    tap(only, "automaticbutton");
    EXPECT_EQ(tips(), std::vector<std::string>{"主城只剩徐庶把守"});
}

// The player can't send more heroes to an own town than it has free places. When the town is lost, the same march is an
// attack.
TEST_F(WorldMapTest, MarchDialogFollowsStateOfTarget) {
    push<msg::msgs10400>(
        "hero_list { id: 71 type_id: 10031 } hero_list { id: 72 type_id: 10051 } hero_list { id: 73 type_id: 10112 }");
    push<msg::msgs11118>(
        "city { city_id: 33 owner_id: 1 army_list { id: 71 card_type: 10031 pos: 1 cur_hp: 9 owner_id: 1 }"
        "army_list { id: 72 card_type: 10051 pos: 2 cur_hp: 8 owner_id: 1 }"
        "army_list { id: 73 card_type: 10112 pos: 3 cur_hp: 7 owner_id: 1 } }");
    // Replaces owner and garrison of the target town while the dialog stays open. The squads take
    // the places from 1 upwards, so with 5 of them one of the six places is free.
    const auto change = [this](int64_t owner, int armies) {
        std::string town = "city { city_id: 5 owner_id: " + std::to_string(owner);
        for (int pos = 1; pos <= armies; ++pos)
            town += " army_list { pos: " + std::to_string(pos) + " cur_hp: 9 owner_id: " + std::to_string(owner) + " }";
        push<msg::msgs11118>(town + " }");
    };
    change(1, 5);
    Dialog& panel = *scene().openDialog("World.TroopEmbattlePanel", {{"fromCity", 33}, {"toCity", 5}});
    // The heroes have 9, 8 and 7 soldiers. The weakest, 73, stays at home, and 71 and 72 remain
    // chosen through all the changes below until the march is finally sent.
    tap(panel, "automaticbutton");
    // The reference is kept across the pushes, so the dialog must change the label of the existing
    // button and not build a new one.
    const auto& button = panel.need<Button>("Battlebutton");
    EXPECT_EQ(button.getString(), "增援");
    EXPECT_EQ(textOf(panel, "title"), "增援");
    // The pushed list of heroes has caused a request, which would make EXPECT_NOTHING_SENT fail
    // later.
    link().sent.clear();
    tap(panel, "Battlebutton");
    EXPECT_EQ(tips(), std::vector<std::string>{"城中只剩1个空位"});
    wait(3);
    change(1, 6);
    tap(panel, "Battlebutton");
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(tips(), std::vector<std::string>{"城中已没有空位"});
    // Owner 0 makes the town neutral. All six places are taken, but this limit holds only for
    // reinforcements, so the same two heroes can now go as an attack.
    change(0, 6);
    EXPECT_EQ(button.getString(), "出征");
    tap(panel, "Battlebutton");
    EXPECT_SENT("msgc11107",
                "from_city_id: 33 to_city_id: 5 army_id_list: 71 army_id_list: 72 pos_list: 1 pos_list: 2"
                " reserve_force_num: 0");
    wait(3);
    // A fight in the town of origin makes any march impossible. The dialog tells the reason and
    // closes without a tap.
    push<msg::msgs11118>("city { city_id: 33 owner_id: 1 fighting_state: 1 }");
    EXPECT_EQ(tips(), std::vector<std::string>{"城中正在交战"});
    wait(0.5f);
    EXPECT_EQ(scene().getDialog("TroopEmbattlePanel"), nullptr);
}

TEST_F(WorldMapTest, MarchDialogClosesWhenOwnMarchBegins) {
    scene().openDialog("World.TroopEmbattlePanel", {{"fromCity", 33}, {"toCity", 40}});
    const std::string march = " from_city: 33 to_city: 40 end_time: " + std::to_string(now() + 60) + " }";
    // Another lord's march on the very same route comes first and must leave the dialog open. Only
    // the player's own march closes it, so his has to be the second one. The lord's id also serves
    // as march id, which keeps the two marches apart.
    for (const int lord : {3, 1}) {
        push<msg::msgs11117>("object { id: " + std::to_string(lord) + " owner_id: " + std::to_string(lord) + march);
        wait(0.5f);
        EXPECT_EQ(scene().getDialog("TroopEmbattlePanel") != nullptr, lord == 3);
    }
}

TEST_F(WorldMapTest, HeroOfAllyCanBeSentHome) {
    push<msg::msgs10400>("hero_list { id: 71 type_id: 10031 level: 9 }");
    // Both squads have the hero id 71 but different owners. The level of the player's hero comes
    // from his list of heroes, as his squad gives none, while the ally's level of 50 comes from
    // the squad. Looking heroes up by id alone would mix them up.
    push<msg::msgs11118>(
        "city { city_id: 33 owner_id: 1 army_list { id: 71 card_type: 10031 pos: 1 cur_hp: 9 max_hp: 9 owner_id: 1 }"
        "army_list { id: 71 card_type: 10031 level: 50 pos: 2 cur_hp: 8 max_hp: 9 owner_id: 2 } }");
    Dialog& panel = *scene().openDialog("World.TroopPanel", {{"city", 33}});
    EXPECT_EQ(textOf(panel, "Cardbg1.level"), "9");
    EXPECT_EQ(textOf(panel, "Cardbg2.level"), "50");
    // The ally's hero lacks one soldier, 8 of 9, but he doesn't count here: the player can refill
    // only his own heroes, and his only one is full.
    tap(panel, "creepsbutton");
    EXPECT_EQ(tips(), std::vector<std::string>{"部队已经满员"}) << "the player's hero has all his soldiers";
    link().sent.clear();
    // The order names the place in the town. The hero's id would not tell the two squads apart.
    tap(panel, "Cardbg2.cancel");
    EXPECT_SENT("msgc11109", "city_id: 33 pos: 2");
}

// One of the two heroes lacks 100 soldiers, the other one 200.
TEST_F(WorldMapTest, HeroesShareReserveOfTown) {
    push<msg::msgs10400>("hero_list { id: 71 type_id: 10031 } hero_list { id: 72 type_id: 10051 }");
    Dialog& panel = *scene().openDialog("World.TroopPanel", {{"city", 33}});
    link().sent.clear();
    // The numbers in the order are new totals, not additions. A reserve of 100 goes entirely to
    // hero 71, 300 + 100 = 400, and hero 72 is left out of the order. With 150, hero 71 takes 100
    // and the remaining 50 bring hero 72 to 200 + 50 = 250.
    for (const auto& [reserve, order] : {std::pair("100", "card_id: 71 force_num: 400"),
                                         std::pair("150", "card_id: 71 card_id: 72 force_num: 400 force_num: 250")}) {
        push<msg::msgs11118>("city { city_id: 33 owner_id: 1 reserve_force_num: " + std::string(reserve) +
                             " army_list { id: 71 card_type: 10031 pos: 1 cur_hp: 300 max_hp: 400 owner_id: 1 }"
                             "army_list { id: 72 card_type: 10051 pos: 2 cur_hp: 200 max_hp: 400 owner_id: 1 } }");
        tap(panel, "creepsbutton");
        EXPECT_SENT("msgc11106", "city_id: 33 " + std::string(order));
        reply<msg::msgs11106>("city_id: 33");
    }
}

// First the player gets another town, which is listed before the chosen one. Then he loses the chosen one.
TEST_F(WorldMapTest, TransportKeepsChosenTownWhenListChanges) {
    push<msg::msgs11118>("city { city_id: 40 owner_id: 1 }");
    Dialog& panel = *scene().openDialog("World.TroopHpTransPanel", {{"city", 33}});
    tap(panel, "right");
    const std::string chosen = textOf(panel, "to");
    tap(panel, "Maxbutton");
    // Each change is followed by a push of the resources, so the choice has to survive both
    // updates and not only the first one.
    const auto change = [this](const std::string& town) {
        push<msg::msgs11118>("city { " + town + " }");
        push<msg::msgs11110>("food: 5000");
    };
    // The new town moves the chosen one to another position in the list. A panel that remembers
    // only the position would now show a different town.
    change("city_id: 34 owner_id: 1");
    EXPECT_EQ(textOf(panel, "to"), chosen);
    link().sent.clear();
    change("city_id: 40 owner_id: 2");
    EXPECT_NE(textOf(panel, "to"), chosen);
    // The full amount was picked for the town that has just been lost. It must not go to the town
    // that has taken its place in the panel.
    tap(panel, "confirmbutton");
    EXPECT_NOTHING_SENT();
}

// The dialogs must close, because the result of the match waits until no other dialog is open.
TEST_F(WorldMapTest, MapDialogsCloseWhenPlayerLeavesMap) {
    // The type is written out because nested braces with JSON in them can't be deduced. A null
    // argument opens the dialog without parameters, and a pair that starts with a string becomes a
    // JSON object.
    for (const auto& [panel, arg] :
         std::initializer_list<std::pair<const char*, nlohmann::json>>{{"World.CityStatisticPanel", nullptr},
                                                                       {"World.MarchArmyListPanel", nullptr},
                                                                       {"Foreign.ForeignRelationPanel", nullptr},
                                                                       {"World.StgPanel", {{"city", 5}}},
                                                                       {"World.TroopPanel", {{"city", 33}}}}) {
        SCOPED_TRACE(panel);
        scene().openDialog(panel, arg);
        wait(1);
        push<msg::msgs10201>("type: 11 value: 0");
        wait(1);
        EXPECT_TRUE(scene().getAllDialogs().empty());
        // The player returns to map 7 and the match is loaded again, because the next dialog of
        // the loop needs the towns that were dropped when he left.
        push<msg::msgs10201>("type: 11 value: 7");
        load();
    }
}

TEST_F(WorldMapTest, StratagemRevealsWhetherTownIsMainTown) {
    // Lord 2 now has two towns: 86, which is an ordinary one, and his main town 40. One stratagem
    // can so be tried on both kinds.
    push<msg::msgs11118>("city { city_id: 86 owner_id: 2 }");
    for (const int city : {86, 40}) {
        SCOPED_TRACE(city);
        Dialog& panel = *scene().openDialog("World.StgPanel", {{"city", city}});
        wait(0.5f);
        EXPECT_FALSE(isShown(panel, "list.updateItem1.usable")) << "works only in own towns";
        // The answer for another item must have no effect in this dialog. Only item 2009 leads to
        // an outcome: a tip for the ordinary town and a dialog of its own for the main town.
        reply<msg::msgs11303>("item_id: 2010 item_num: 1");  // another stratagem
        EXPECT_TRUE(tips().empty());
        EXPECT_FALSE(scene().getDialog("MainCityShowPanel"));
        reply<msg::msgs11303>("item_id: 2009 item_num: 1");
        EXPECT_EQ(tips().size(), city == 86 ? 1u : 0u);
        EXPECT_EQ(scene().getDialog("MainCityShowPanel") != nullptr, city == 40);
        panel.close();
        wait(3);
    }
}

TEST_F(WorldMapTest, PauseOfStratagemIsNotForSaleWhereStratagemIsUseless) {
    // The stratagem has been used at this moment, so its pause is running and the row shows the
    // time in both towns. In the player's town 5 a tap offers to buy the rest of the pause. In the
    // neutral town 86 this would be money for nothing, so there is only a tip.
    push<msg::msgs11128>("item_use_list { item_id: 2003 last_use_time: " + std::to_string(now()) + " }");  // 招兵买马
    for (const int city : {86, 5}) {
        SCOPED_TRACE(city);
        Dialog& panel = *scene().openDialog("World.StgPanel", {{"city", city}});
        wait(0.5f);
        EXPECT_TRUE(isShown(panel, "list.updateItem1.time"));
        tap(panel, "list.updateItem1");
        EXPECT_EQ(tips().size(), city == 86 ? 1u : 0u);
        EXPECT_EQ(scene().getDialog("CostConfirmPanel") != nullptr, city == 5) << "works only in own towns";
        panel.close();
        wait(3);
    }
}

TEST_F(WorldMapTest, StatisticsCountBuildingsAndSoldiers) {
    auto& panel = *scene().openDialog("World.CityStatisticPanel");
    wait(0.5f);
    const auto figures = [&](const char* list, int row, std::initializer_list<const char*> labels) {
        std::string all;
        for (const char* label : labels)
            all +=
                textOf(panel, std::string(list) + ".ScrollView.updateItem" + std::to_string(row) + "." + label) + " ";
        return all;
    };
    const auto builds = {"space", "home", "shop", "cropland", "citylevel", "average"};
    // Town 33 uses 3 of 11 places, so 8 are free, and its buildings of levels 3, 2 and 1 have an
    // average of 2. The column citylevel shows 3 here but 0 for town 5 below, which has level 1
    // and no buildings, so it does not show the level of the town itself.
    EXPECT_EQ(figures("BattleCityInformation", 1, builds), "8 1 1 0 3 2级 ");
    EXPECT_EQ(figures("BattleCityInformation", 2, builds), "11 0 0 0 0 0级 ");
    tap(panel, "tab1");
    wait(0.5f);
    EXPECT_EQ(figures("BattleMilitaryInformation", 1, {"troops", "hero", "herotroops"}), "700 1 300 ");
    // The first tap must only ask. The order leaves after the confirmation and sets the soldiers
    // of each hero to 0.
    tap(panel, "dissolve");
    EXPECT_NOTHING_SENT();
    tap(needDialog("ChallengeConfirmPanel"), "ok");
    EXPECT_SENT("msgc11106", "city_id: 33 card_id: 71 force_num: 0");
    EXPECT_NOTHING_SENT();  // town 5 has no heroes
    reply<msg::msgs11106>("city_id: 33");
    EXPECT_EQ(tips(), std::vector<std::string>{"一键解散成功"});
    wait(2);
    tap(panel, "dissolve");
    // No push about the town has arrived since the reply, so the client must have noted by itself
    // that hero 71 has no soldiers left.
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(tips(), std::vector<std::string>{"当前无可解散武将"});
}

TEST_F(WorldMapTest, MarchHasFigureOfItsLordAndTimeBesideBanner) {
    switchScene("World.WorldScene");
    wait(0.5f);
    load();
    wait(3);
    const std::string times = " start_time: " + std::to_string(now()) + " end_time: " + std::to_string(now() + 100);
    // Lord 2 has no special look, so his march shows the soldier. Lord 3 has mount_skin 2 and a
    // figure of another kind, so the soldier is hidden, though its box still serves to measure the
    // place of the time.
    for (const auto& [owner, from] : {std::pair{"2", "40"}, {"3", "34"}}) {
        SCOPED_TRACE(owner);
        push<msg::msgs11117>("object { id: " + std::string(owner) + " owner_id: " + owner + " from_city: " + from +
                             " to_city: 33" + times + " }");
        const Node* march = dynamic_cast<WorldScene&>(scene()).getMarchPaoMaEffect(std::stoi(owner));
        ASSERT_NE(march, nullptr);
        // The owner is a C string, and comparing two of those would compare addresses. The
        // std::string on the right makes it a comparison of text.
        EXPECT_EQ(isShown(*march, "soldier"), owner == std::string("2"));
        const Rect time = march->need("time").worldBox(), soldier = march->need("soldier").worldBox();
        EXPECT_GT(time.y, soldier.y + soldier.height / 2) << "the time covers the men";
        // The braces matter: minmax of a list returns copies, while minmax of two temporary values
        // would return references to objects that are gone after this line. The town with the
        // lower order is drawn first, and the march has to lie strictly between the two.
        const auto [north, south] = std::minmax({scene().need("mapLayer." + std::string(from)).getLocalZOrder(),
                                                 scene().need("mapLayer.33").getLocalZOrder()});
        EXPECT_GT(march->getLocalZOrder(), north);
        EXPECT_LT(march->getLocalZOrder(), south) << "the march covers the roofs of the southern town";
    }
}

TEST_F(WorldMapTest, MapLooksAsBefore) {
    const ScreenPictures pictures;
    switchScene("World.WorldScene");
    wait(0.5f);
    load();
    // The march is halfway when it is pushed, and after the wait 53 of its 100 seconds have
    // passed. It therefore appears well between the two towns and not hidden at one of them.
    const std::string times = " start_time: " + std::to_string(now() - 50) + " end_time: " + std::to_string(now() + 50);
    push<msg::msgs11117>("object { id: 2 owner_id: 2 from_city: 40 to_city: 33" + times + " }");
    wait(3);
    pictures.compare("world");
}

TEST_F(WorldMapTest, PeopleInTownWalkAndReturn) {
    switchScene("World.WorldScene");
    wait(0.5f);
    load();
    wait(3);
    dynamic_cast<WorldScene&>(scene()).enterCity(33);
    // The first of the people stands for all. After 6 seconds he must be 60 units to the left, and
    // after 13.5 seconds back where he started. The tolerance of 1 allows for the length of a
    // frame.
    const Node& person = *scene().need("sceneUI.CityUI.people").getChildren().front();
    const float home = person.getPositionX();
    wait(6);
    EXPECT_NEAR(person.getPositionX(), home - 60, 1);
    wait(7.5f);
    EXPECT_NEAR(person.getPositionX(), home, 1);
}

TEST_F(WorldMapTest, MapShowsResourcesRankingMarchesAndYield) {
    switchScene("World.WorldScene");
    wait(0.5f);
    load(10);
    wait(3);
    const auto shown = [this](const std::string& part) { return textOf(scene(), "sceneUI." + part); };
    EXPECT_EQ(shown("smallmap.title"), "保护");
    // 3 + 10 = 13 seconds have passed since the load, so the 10 seconds of protection are over and
    // the title changes to the player's rank. He is first with two towns against one each.
    wait(10);
    EXPECT_EQ(shown("smallmap.title"), "城池第1名");
    EXPECT_EQ(shown("res_info.food"), "5千");
    EXPECT_EQ(shown("res_info.copper"), "3千");
    EXPECT_EQ(shown("lords.ScrollView.updateItem1.count"), "2");
    EXPECT_EQ(shown("lords.ScrollView.updateItem2.count"), "1");
    // The list of marches is hidden as long as the player has none. His own march below makes it
    // appear with the name of the target.
    EXPECT_FALSE(isShown(scene(), "sceneUI.march"));
    push<msg::msgs11117>("object { id: 9 owner_id: 1 from_city: 33 to_city: 5 end_time: " + std::to_string(now() + 60) +
                         " }");
    EXPECT_EQ(shown("march.ScrollView.updateItem1.target"), WorldCity::getNameOf(5));
    auto& world = dynamic_cast<WorldScene&>(scene());
    world.enterCity(33);
    EXPECT_EQ(shown("cityres.level"), "3级");
    EXPECT_EQ(shown("cityres.soldiers"), "+17,800/时");
    EXPECT_EQ(shown("cityres.food"), "+14,300/时");
    EXPECT_EQ(shown("cityres.copper"), "+17,000/时");
    world.exitCity();
    // Losing a town that is not open at the moment must still reach the player, as a line of news
    // on the map.
    push<msg::msgs11118>("city { city_id: 5 owner_id: 2 }");
    EXPECT_EQ(shown("warnings.news.text"), WorldCity::getNameOf(5) + "失守");
}

TEST_F(WorldMapTest, ThirdClickAtSamePlaceDoesNotPay) {
    // The player gets plenty of diamonds, so that a payment could really go out. Otherwise the
    // test might pass just because he can't afford anything.
    push<msg::msgs10200>("id: 1 map_id: 7 diamond: 9000");
    enterTown();
    // Opens a dialog with a tap and then clicks again at the same spot 1.4 seconds later, when the
    // dialog may have a button there. That click may close the dialog, so it is looked up again
    // before closing instead of keeping a reference.
    const auto check = [&](Vec place, const char* dialog) {
        tapAt(place);
        EXPECT_NE(scene().getDialog(dialog), nullptr);
        wait(1.4f);
        link().sent.clear();
        clickAgain();
        EXPECT_NOTHING_SENT();
        if (Dialog* open = scene().getDialog(dialog)) open->close();
        wait(1.5f);
    };
    // The match has buildings at places 1 and 2, so the empty plots, where a tap offers a choice
    // of buildings, begin at 3.
    for (int pos = 3; pos <= kBuild10; ++pos) {
        SCOPED_TRACE(pos);
        check(scene().need("sceneUI.CityUI.click" + std::to_string(pos)).worldBox().getCenterXY(), "BuildCreatePanel");
    }
    const Dialog& plans = *scene().openDialog("World.StgPanel", {{"city", 40}});
    wait(1);
    for (const char* plan : {"list.updateItem6", "list.updateItem8"}) {
        const Rect row = plans.need(plan).worldBox();
        // The points lie 4 units inside the two opposite edges of the row, because the dialog that
        // opens may have a button over one end of the row only.
        for (const float y : {row.y + 4, row.getMaxY() - 4}) check({row.x + 40, y}, "UsePlanPanel");
    }
}

TEST_F(WorldMapTest, BuildingChoiceLeavesItsPlotVisible) {
    enterTown();
    for (int pos = 3; pos <= kBuild10; ++pos) {
        // The dialog is opened anew for each plot, because it has to make way for a different one
        // each time.
        Dialog& choices = *scene().openDialog("World.BuildCreatePanel", {{"city", 33}, {"pos", pos}});
        const Rect plot = scene().need("sceneUI.CityUI.click" + std::to_string(pos)).worldBox();
        EXPECT_FALSE(choices.need("bg").worldBox().isIntersectRect(plot)) << pos;
        choices.close();
    }
}

TEST_F(WorldMapTest, SecondClickOnNewBuildingOpensNoOtherChoice) {
    enterTown();
    const auto isChoosing = [this] { return scene().getDialog("BuildCreatePanel") != nullptr; };
    tapAt(scene().need("sceneUI.CityUI.click5").worldBox().getCenterXY());
    wait(1.5f);
    // The choice for plot 5 lies over plot 9.
    const Rect choice = needDialog("BuildCreatePanel").need("dessss").worldBox();
    const Rect below = scene().need("sceneUI.CityUI.click9").worldBox();
    // Takes the larger of the two lower bounds on each axis and goes 5 units further, which gives
    // a point near the corner of the overlap. The assertion below makes sure that it lies in both
    // boxes; without an overlap the test would not check anything.
    const Vec both{std::max(choice.x, below.x) + 5, std::max(choice.y, below.y) + 5};
    ASSERT_TRUE(choice.isContainsPoint(both) && below.isContainsPoint(both));
    tapAt(both);
    reply<msg::msgs11103>("city_id: 33 building_list { building_type: 2 pos: 5 level: 1 }");
    wait(0.6f);
    EXPECT_FALSE(isChoosing());
    // The choice has just gone and plot 9 now lies open under the pointer. A double click meant
    // for the new building must not open the choice for that plot.
    clickAgain();
    wait(0.1f);
    EXPECT_FALSE(isChoosing());
    wait(0.9f);
    // 0.6 + 0.1 + 0.9 = 1.6 seconds after the reply, the same click counts as a new one. The plot
    // must not stay blocked any longer.
    clickAgain();
    EXPECT_TRUE(isChoosing());
}

TEST_F(WorldMapTest, BuildingCanReachLevelOfItsTown) {
    // Place 2 holds a building of level 1 in a town of level 3, so it may still grow, and the
    // price equals the 3000 coins from load().
    Dialog& panel = *scene().openDialog("World.BuildLvUpPanel", {{"city", 33}, {"pos", 2}});
    wait(0.5f);
    EXPECT_EQ(textOf(panel, "copper.value"), "4800  <A7>+5300");
    const std::string name = "bulidinglevelup.batchlevelupbutton";
    const auto& button = panel.need<Button>(name);
    EXPECT_TRUE(button.looksEnabled()) << "the player has exactly the price";
    link().sent.clear();
    tap(panel, name);
    EXPECT_SENT("msgc11102", "city_id: 33 pos: 2");
    reply<msg::msgs11102>();
    // Town and building now both have level 1, so the upper limit is reached. The button only
    // looks disabled: a tap on it must still explain the reason, but send nothing.
    push<msg::msgs11118>(
        "city { city_id: 33 owner_id: 1 level: 1 building_list { pos: 2 level: 1 building_type: 3 } }");
    wait(1.1f);
    EXPECT_FALSE(button.looksEnabled());
    tap(panel, name);
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(tips(), std::vector<std::string>{"建筑等级不能超过太守府"});
}

TEST_F(WorldMapTest, TownMenuOpensMarchAndReplay) {
    switchScene("World.WorldScene");
    wait(0.5f);
    load();
    wait(3);
    Node& city = scene().need("mapLayer.40.CityView");
    tap(city, "city");
    wait(0.5f);
    tap(scene(), "mapLayer.m_menu.otherclick.march");
    Dialog* panel = scene().getDialog("TroopEmbattlePanel");
    ASSERT_NE(panel, nullptr);
    panel->close();
    wait(0.5f);
    // The menu closes when a fight begins, because its buttons have changed.
    tap(city, "city");
    push<msg::msgs11118>("city { city_id: 40 owner_id: 2 fighting_state: 1 }");
    wait(0.1f);
    EXPECT_EQ(scene().find("mapLayer.m_menu"), nullptr);
    // A fight can be watched only if it has a report.
    tap(city, "city");
    wait(0.5f);
    EXPECT_FALSE(isShown(scene(), "mapLayer.m_menu.otherclick.watch"));
    tap(city, "city");
    // The fight now has a report, so the menu offers to watch it, and the order must carry the
    // number of that report.
    push<msg::msgs11118>("city { city_id: 40 owner_id: 2 fighting_state: 1 report_id: 9 }");
    tap(city, "city");
    wait(0.5f);
    link().sent.clear();
    tap(scene(), "mapLayer.m_menu.otherclick.watch");
    EXPECT_SENT("msgc10302", "report_id: 9");
}

// The map must show all possible targets, also those that are far apart, and again after a march dialog has been
// closed.
TEST_F(WorldMapTest, AllTargetsCanBeTapped) {
    switchScene("World.WorldScene");
    wait(0.5f);
    std::string towns;
    for (const CityConfig& row : CityConfig::rows())
        towns += "city_list { city_id: " + std::to_string(row.id) + " level: 3 } ";
    // No town has an owner and no fight time is given, so protection is over and the selection is
    // not limited to own towns. All towns of the configuration take part, which covers the
    // outermost ones.
    push<msg::msgs11100>("start_time: " + std::to_string(now()) + " role_list { id: 1 } " + towns);
    wait(3);
    // This local name hides the fixture's map(), so in this test it means the scene and not the
    // manager.
    auto& map = dynamic_cast<WorldScene&>(scene());
    const float scale = map.need("mapLayer").getScale();
    const Rect screen = Application::instance().visibleRect();
    // Checks the centre of each target after the map has had half a second to move: it has to be
    // on the screen and must not lie under the bar of the selection, where a tap would miss the
    // town.
    const auto check = [&](int from) {
        wait(0.5f);
        const Rect bar = map.need("sceneUI.selectcity").worldBox();
        for (const int id : map.getTargets()) {
            const Rect town = map.getCityNode(id)->need("CityView.city").worldBox();
            const bool isFree = screen.isContainsPoint(town.getCenterXY()) && !bar.isContainsPoint(town.getCenterXY());
            EXPECT_TRUE(isFree) << "from " << from << " to " << id;
        }
    };
    for (const CityConfig& row : CityConfig::rows()) {
        map.enterSelectMode(row.id);
        ASSERT_FALSE(map.getTargets().empty());
        check(row.id);
        // Only ids divisible by 20, such as 20 or 40, also go through the march dialog. Closing it
        // must leave all targets within reach as before.
        if (row.id % 20 == 0) {
            map.openDialog("World.TroopEmbattlePanel", {{"fromCity", row.id}, {"toCity", *map.getTargets().begin()}})
                ->close();
            check(row.id);
        }
        map.exitSelectMode();
        // The selection may change the zoom to fit the targets in, but leaving it has to restore
        // the old one. Otherwise the change would be carried on from town to town.
        EXPECT_FLOAT_EQ(map.need("mapLayer").getScale(), scale);
    }
}

TEST_F(WorldMapTest, EscapeClosesTownMenuAndTargetSelection) {
    switchScene("World.WorldScene");
    wait(0.5f);
    load();
    wait(3);
    auto& world = dynamic_cast<WorldScene&>(scene());
    world.enterCity(33);
    // No dialog is open in any of the three cases, so the same call has to leave the town, then
    // the selection, and finally close the menu of a town.
    scene().leaveTopDialog();
    EXPECT_EQ(world.getShowMode(), ShowMode::kNormal);
    world.enterSelectMode(33);
    scene().leaveTopDialog();
    EXPECT_EQ(world.getShowMode(), ShowMode::kNormal);
    EXPECT_TRUE(isShown(scene(), "sceneUI.panel_btns"));
    tap(scene(), "mapLayer.40.CityView.city");
    wait(0.5f);
    scene().leaveTopDialog();
    wait(0.5f);
    EXPECT_EQ(scene().find("mapLayer.m_menu"), nullptr);
}

TEST_F(WorldMapTest, HomeScreenOpensAfterMatchWhenResultIsClosed) {
    switchScene("World.WorldScene");
    wait(0.5f);
    load();
    wait(3);
    push<msg::msgs11132>("id: 1 name: 'a' kill_id: 2 kill_name: 'b' city_name: '洛阳'");
    push<msg::msgs10201>("type: 11 value: 0");
    wait(3);
    needDialog("LoserShowPanel").close();
    // The player has already left the map, but the scene stays as long as the defeat is shown and
    // changes only some time after it is closed. An earlier change would take the dialog away
    // before he could read it.
    EXPECT_NE(dynamic_cast<WorldScene*>(&scene()), nullptr);
    wait(3);
    EXPECT_EQ(dynamic_cast<WorldScene*>(&scene()), nullptr);
}

TEST_F(WorldMapTest, ConqueredTownGetsColourOfItsNewOwner) {
    switchScene("World.WorldScene");
    wait(0.5f);
    load();
    wait(3);
    // Collects the textures of all sprites that lie directly on the map layer. Only their identity
    // is compared, so the test does not depend on a certain colour, just on at least one sprite
    // getting another texture.
    const auto lands = [this] {
        std::vector<const Texture*> pictures;
        for (const auto& child : scene().need("mapLayer").getChildren()) {
            if (const auto* sprite = dynamic_cast<const Sprite*>(child.get()))
                pictures.push_back(sprite->getTexture().get());
        }
        return pictures;
    };
    const auto before = lands();
    push<msg::msgs11118>("city { city_id: 40 owner_id: 1 }");
    frame();
    EXPECT_NE(lands(), before);
}

TEST_F(WorldMapTest, VictoryOverLordShowsSpoils) {
    switchScene("World.WorldScene");
    wait(0.5f);
    load();
    wait(3);
    // id is the defeated lord and kill_id the conqueror, here the player himself. The same message
    // with the roles swapped announces the player's own defeat in the tests before and after this
    // one.
    push<msg::msgs11132>("id: 2 name: 'b' kill_id: 1 kill_name: 'a' city_name: '洛阳' food: 300 coin: 200 city_num: 4");
    wait(1);
    const Dialog& victory = needDialog("LoserShowPanel");
    EXPECT_EQ(textOf(victory, "title") + " " + textOf(victory, "name"), "b 败亡 a攻陷洛阳");
    EXPECT_EQ(textOf(victory, "spoils"), "缴获 粮草 300  银币 200  城池 4");
}

TEST_F(WorldMapTest, DefeatDialogOpensBeforeMatchResult) {
    GamePlayer::instance().onGameDataLoadFinishNotify();
    wait(1);
    switchScene("Home.MenuScene");
    wait(1);
    push<msg::msgs11900>();  // the home scene needs this message
    wait(1);
    push<msg::msgs11132>("id: 1 name: 'a' kill_id: 2 kill_name: 'b' city_name: '洛阳'");
    // The result of the match arrives directly after the defeat, before anything could be shown.
    // It must wait its turn: the first dialog is alone on the screen, and the result opens only
    // when a tap near the corner has closed it.
    push<msg::msgs11207>("map_result { map_id: 7 }");
    wait(1);
    Dialog* end = scene().getDialog("LoserShowPanel");
    ASSERT_NE(end, nullptr);
    EXPECT_EQ(textOf(*end, "name"), "b攻陷洛阳");
    EXPECT_EQ(scene().getDialog("MatchBattleEndPanel"), nullptr);
    tapAt({20, 20});
    wait(1);
    EXPECT_NE(scene().getDialog("MatchBattleEndPanel"), nullptr);
}
