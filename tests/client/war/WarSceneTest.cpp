/*
 * Runs the map of the legion war with taps, the mouse wheel, changes of the window's size and
 * server pushes, and checks menus, marches, red dots and drawings. enter() opens the scene and
 * waits until it has loaded, and march() sends an enemy's troop with its march. Cities and marches
 * are kept outside the scene, so a test can push them before or after entering. Two tests need no
 * running war map: one draws the areas of legions alone, the other opens the editor for two maps.
 */
#include <algorithm>
#include <cmath>
#include <set>

#include "Home/MenuScene.h"
#include "LegionWar/LegionCityView.h"
#include "LegionWar/LegionScene.h"
#include "LegionWar/YunKuangView.h"
#include "Tools/LegionEditScene.h"
#include "Util/NodeUtil.h"
#include "WarMap/LegionMinMapNode.h"
#include "WarMap/WarMapUI.h"
#include "platform/Input.h"
#include "platform/Renderer.h"
#include "platform/Sprite.h"
#include "proto/Achievement.pb.h"
#include "proto/LegionMap.pb.h"
#include "proto/LegionMap1.pb.h"
#include "support/ScreenPictures.h"
#include "support/WarTest.h"

// The scene with the map of the legion war.

namespace {

class WarSceneTest : public WarTest {
protected:
    LegionScene& enter() {
        // Set before the switch, so that no help lies over the map when a test taps on it.
        war().setShowHelpWhenEnterMap(false);
        switchScene<LegionScene>();
        wait(3);
        // The cast to a reference throws if another scene is open, so a failed switch ends the
        // test here.
        return dynamic_cast<LegionScene&>(scene());
    }
    static LegionCityView& cityView(const LegionScene& map, int city) {
        return map.getCityNode(city)->need<LegionCityView>("LegionCityView");
    }
    // An enemy's troop marches to a city.
    void march(int id, int to, int seconds = 60) {
        // The troop is sent first because the march refers to it by troop_id 90. A second call
        // uses the same troop again with another march.
        push<msg::msgs13001>(
            "update_troop_list { id: 90 role_id: 200 type: 1 state: 3 card_list { id: 1 pos: 1 hp: 5 } }");
        push<msg::msgs13010>("update_march_list { id: " + std::to_string(id) +
                             " troop_id: 90 from_city: 5 group_id: 8 to_city: " + std::to_string(to) + " starttime: " +
                             std::to_string(now()) + " endtime: " + std::to_string(now() + seconds) + " }");
    }
};

}  // namespace

TEST_F(WarSceneTest, TargetSelectionEndsWhenOriginIsLost) {
    LegionScene& map = enter();
    map.enterSelectMode({.biandui = 1, .resList = {300}, .fromCity = 3});
    EXPECT_TRUE(map.getTargets().contains(1));
    EXPECT_TRUE(isShown(map, "sceneUI.selectcity"));
    // The loss of city 2 must not matter, because the order starts at city 3. Only the next push
    // takes the origin away.
    push<msg::msgs13002>("city_list { city_id: 2 build_type: 3 group_id: 8 level: 1 }");
    EXPECT_EQ(map.getShowMode(), ShowMode::kSelect);
    push<msg::msgs13002>("city_list { city_id: 3 build_type: 2 group_id: 8 level: 1 }");
    EXPECT_EQ(map.getShowMode(), ShowMode::kNormal);
    EXPECT_FALSE(isShown(map, "sceneUI.selectcity"));
    EXPECT_FALSE(tips().empty());
}

// The menu keeps the list on the left closed, which would cover cities at the edge of the map.
TEST_F(WarSceneTest, CancelledMarchOpensMenuOfOriginAgain) {
    LegionScene& map = enter();
    const MarchOrder order{.biandui = 1, .resList = {300}, .fromCity = 3};
    // The two ways to cancel, the close button and the escape key, have to end in the same state.
    const std::function<void()> cancels[] = {[&] { tap(map, "sceneUI.selectcity.close"); }, [&] { map.onEscape(); }};
    for (const auto& cancel : cancels) {
        map.enterSelectMode(order);
        EXPECT_EQ(map.find("ownclick"), nullptr);
        cancel();
        EXPECT_EQ(map.getShowMode(), ShowMode::kNormal);
        EXPECT_NE(map.find("ownclick"), nullptr);
    }
    map.enterSelectMode(order);
    map.exitSelectMode();  // as after a march has been sent
    EXPECT_EQ(map.find("ownclick"), nullptr);
}

// At least one target must be visible, even if the legion owns many cities between the origin and the targets.
TEST_F(WarSceneTest, TargetsOfLargeLegionAreOnScreen) {
    LegionScene& map = enter();
    constexpr int kFirst = 4, kBarracks = 153;
    // The legion owns the cities 4 to 9 in the first round and 4 to 24 in the second, and the
    // barracks 153 in both.
    for (const int last : {9, 24}) {
        std::set<int> own{kBarracks};
        for (int id = kFirst; id <= last; ++id) own.insert(id);
        std::string news;
        for (const int id : own)
            news += "city_list { city_id: " + std::to_string(id) + " build_type: 2 group_id: 7 level: 1 }";
        push<msg::msgs13002>(news);
        map.enterSelectMode({.biandui = 1, .resList = {300}, .fromCity = 3});
        wait(0.5f);
        const Rect screen = Application::instance().visibleRect();
        // Targets up to last don't count, as they may lie near the origin. One beyond the row of
        // own cities must have its centre on the screen, and 153 is excluded because it is owned.
        EXPECT_TRUE(std::ranges::any_of(map.getTargets(), [&](int id) {
            return id > last && !own.contains(id) &&
                   screen.isContainsPoint(map.getCityNode(id)->worldBox().getCenterXY());
        })) << last;
        map.exitSelectMode();
        // No time passes after exitSelectMode(), so the map has to jump back at once.
        EXPECT_TRUE(screen.isContainsPoint(map.getCityNode(3)->worldBox().getCenterXY()))
            << "the map returns to the origin";
    }
}

TEST_F(WarSceneTest, ExitNoticeOpensAtHomeWhenMapWasLoading) {
    // enter() isn't used here, since it would wait until the map has loaded. After a single frame
    // it is still loading when the notice arrives.
    switchScene<LegionScene>();
    frame();
    ASSERT_TRUE(scene().isLoading());
    push<msg::msgs13024>(R"(group_id: 7 rank: 3 name: "桃园")");
    wait(3);
    push<msg::msgs11900>();  // the home scene needs this message
    wait(1);
    // The legion is out, so the player must end up in the home scene although the map was
    // requested.
    ASSERT_NE(dynamic_cast<MenuScene*>(&scene()), nullptr);
    Dialog* notice = scene().getDialog("LegionExitMapPanel");
    ASSERT_NE(notice, nullptr);
    EXPECT_EQ(textOf(*notice, "place"), "第 三 名");
    tap(*notice);
    wait(0.5f);
    EXPECT_EQ(scene().getDialog("LegionExitMapPanel"), nullptr);
}

TEST_F(WarSceneTest, ExitNoticeOpensAtHomeAfterOtherDialogs) {
    switchScene<MenuScene>();
    wait(1);
    push<msg::msgs11900>();
    wait(2);
    // The home scene may open dialogs by itself, one after the other. The pause lets a dialog
    // close and the next one appear before the loop looks again.
    while (Dialog* open = scene().getTopDialog()) {
        open->close();
        wait(1);
    }
    Dialog& bag = *scene().openDialog("Bag.DepotMainUI");
    push<msg::msgs13024>(R"(group_id: 7 rank: 2 name: "桃园")");
    wait(1);
    EXPECT_EQ(scene().getDialog("LegionExitMapPanel"), nullptr);  // not while another dialog is open
    bag.close();
    wait(1);
    Dialog* notice = scene().getDialog("LegionExitMapPanel");
    ASSERT_NE(notice, nullptr);
    EXPECT_EQ(textOf(*notice, "place"), "第 二 名");
    // The player is at home already, so a tap has only to close the notice.
    tap(*notice);
    wait(0.5f);
    EXPECT_EQ(scene().getDialog("LegionExitMapPanel"), nullptr);
}

TEST_F(WarSceneTest, LegionRewardIsShownAfterMissionTime) {
    load("", -3600);  // the time for the legion's missions is over
    LegionScene& map = enter();
    // State 1 is a finished mission whose reward hasn't been collected, and state 2 one whose
    // reward has been.
    const auto list = [this](const std::string& state) {
        reply<msg::msgs11900>("achievement { type: 9 progress_list { id: 10101 state: " + state +
                              " } group_arg { map_mission_list: 10101 } }");
    };
    list("1");
    EXPECT_TRUE(isShown(map, "sceneUI.target.item2.juntuandashi"));
    EXPECT_FALSE(isShown(map, "sceneUI.target.item2.zhanlingluoyang"));
    // The reply to collecting the reward must have the same effect on the button as a new list
    // with state 2.
    reply<msg::msgs11902>("type: 9 id: 10101");
    EXPECT_TRUE(isShown(map, "sceneUI.target.item2.zhanlingluoyang"));
    list("2");
    EXPECT_FALSE(isShown(map, "sceneUI.target.item2.juntuandashi"));
}

TEST_F(WarSceneTest, EnemyMarchDisappearsWhenItEnds) {
    // This march is older than the scene, which therefore has to create its effect from the stored
    // data when it opens.
    march(70, 3);
    LegionScene& map = enter();
    ASSERT_NE(map.getMarchPaoMaEffect(70), nullptr);
    EXPECT_TRUE(isShown(map, "sceneUI.Dangerous"));
    push<msg::msgs13010>("arrive_march_list: 70");
    EXPECT_EQ(map.getMarchPaoMaEffect(70), nullptr);
    EXPECT_FALSE(isShown(map, "sceneUI.Dangerous"));
    // The target gets another owner, and the troop is deleted before its march. The march must disappear, too.
    march(71, 3);
    push<msg::msgs13002>("city_list { city_id: 3 build_type: 2 group_id: 8 level: 1 }");
    push<msg::msgs13001>("delete_troop_list: 90");
    push<msg::msgs13010>("arrive_march_list: 71");
    EXPECT_EQ(map.getMarchPaoMaEffect(71), nullptr);
}

// The order changes on the way. One of these marches is older than the scene.
TEST_F(WarSceneTest, MarchIsBehindCitiesInTheSouth) {
    march(70, 3);
    const LegionScene& map = enter();
    march(71, 3);
    // Within 20 units of a city's centre the order isn't checked, because small differences in
    // height decide nothing there.
    constexpr float kSamePlace = 20;
    // The checks take place about 0, 25 and 50 seconds after the second march began. Both marches
    // need 60 seconds, and the first is only about three seconds ahead, so both are still on the
    // way each time.
    for (int time = 0; time < 3; ++time, wait(25)) {
        for (const int id : {70, 71}) {
            const Node& troop = *map.getMarchPaoMaEffect(id);
            for (const auto& [city, info] : war().getAllCitys()) {
                const Node& place = *map.getCityNode(city);
                // The y axis points up, so a positive value means that the city lies south of the
                // troop. It must then be drawn in front, with the higher order.
                const float south = troop.getPositionY() - place.getBoundingBox().getCenterXY().y;
                if (std::abs(south) > kSamePlace)
                    EXPECT_EQ(south > 0, place.getLocalZOrder() > troop.getLocalZOrder()) << id << " " << city;
            }
        }
    }
}

// A cart needs four seconds for this way. Its city has its name below it.
TEST_F(WarSceneTest, OreCartIsHiddenAtNameOfCity) {
    constexpr Vec kHole{100, 100}, kCity{300, 100};
    const Node& carts = enter().add(create<YunKuangView>(YunKuangView::Args{kHole, kCity}));
    std::set<const Node*> seen;
    // The start values make sure that the first visible cart replaces both.
    float nearest = INFINITY, farthest = 0;
    // Ten seconds in steps of 0.1 leave time for the way of four seconds in both directions.
    for (float time = 0; time < 10; time += 0.1f) {
        wait(0.1f);
        for (const auto& cart : carts.getChildren()) {
            // Carts that are hidden near the city are left out, so nearest becomes the distance at
            // which they disappear.
            if (!cart->isVisible()) continue;
            seen.insert(cart.get());
            nearest = std::min(nearest, Vec::getDistance(cart->getPosition(), kCity));
            farthest = std::max(farthest, Vec::getDistance(cart->getPosition(), kCity));
        }
    }
    EXPECT_EQ(seen.size(), 2u) << "one cart for each direction";
    // A cart disappears about 65 units before the city's centre. The other end is the hole itself,
    // at the full distance of 300 - 100 = 200.
    EXPECT_NEAR(nearest, 65, 10);
    EXPECT_NEAR(farthest, 200, 10);
}

TEST_F(WarSceneTest, MapLooksAsBefore) {
    const ScreenPictures pictures;
    load({}, 1200);  // ore carts still drive
    LegionScene& map = enter();
    // The same view, the same march and fixed waiting times make the picture repeatable.
    map.focuseCity(5);
    march(1, 3);
    wait(3);
    pictures.compare("legion-war");
}

TEST_F(WarSceneTest, AreasOfLegionsEndAtCoast) {
    // The picture shows the map at 540 / 4500 = 0.12 of its size, so column 522 stands for 4350
    // units on the map.
    constexpr float kMap = 4500, kPicture = 540, kCoast = 522;
    // These cells lie on both sides of the coast.
    const HeldLand land{.tones = "legion1", .cells = {-4969, -4968, -3969, -3968}};
    Renderer renderer(540, 540);
    Sprite picture(pictureOfLands({land}, {kMap, kMap}, kPicture));
    // With the anchor in the corner, the picture covers the target of 540 by 540 pixels exactly.
    picture.setAnchorPoint({0, 0});
    renderer.begin();
    // The matrix turns the picture upside down: y becomes 540 - y, so 0 lands on 540. Columns
    // aren't affected.
    picture.visit(renderer, {{1, 0, 0, -1, 0, 540}});
    const Pixels pixels = renderer.readPixels();
    std::vector<int> columns;
    for (int i = 0; i < pixels.width * pixels.height; ++i) {
        // There are four bytes for each pixel, and only the first is compared with that of pixel
        // 0. The corner must therefore be free of land. The remainder of i gives the column.
        if (pixels.rgba[size_t(i) * 4] != pixels.rgba[0]) columns.push_back(i % pixels.width);
    }
    // The largest element of an empty list is undefined, so the test has to stop here if nothing
    // was drawn.
    ASSERT_FALSE(columns.empty());
    // Six pixels of tolerance are 50 units on the map.
    EXPECT_NEAR(std::ranges::max(columns), kCoast, 6);
}

TEST_F(WarSceneTest, CityMenuClosesOnlyWhenOwnerChanges) {
    LegionScene& map = enter();
    const auto hasMenu = [&map](const char* button) { return map.find(button) != nullptr; };
    tap(cityView(map, 1), "city");
    ASSERT_TRUE(hasMenu("ownclick"));
    // Damage and technology change, but the owner is still legion 7, so the menu the player is
    // using must stay.
    push<msg::msgs13002>("city_list { city_id: 1 build_type: 1 group_id: 7 level: 1 damage: 5 tech_state: 1 }");
    EXPECT_TRUE(hasMenu("ownclick"));
    push<msg::msgs13002>("city_list { city_id: 1 build_type: 1 group_id: 8 level: 1 }");
    EXPECT_FALSE(hasMenu("ownclick"));
    tap(cityView(map, 1), "city");
    EXPECT_TRUE(hasMenu("see"));  // the menu for cities of others
}

TEST_F(WarSceneTest, OpenCityMenuStaysOnScreenWhenWindowGetsNarrower) {
    constexpr int kCity = 5;  // far enough from the edges of the map
    Application& app = Application::instance();
    app.resize(1400, 500);
    LegionScene& map = enter();
    map.focuseCity(kCity);
    tap(cityView(map, kCity), "city");
    wait(0.5f);
    const Node& menu = map.need("ownclick");
    for (const auto& [width, height] : {std::pair{1280, 720}, {600, 800}}) {
        Node& land = *map.getCityNode(kCity)->getParent();
        // The map is moved until the menu is 100 units from the right edge of the old window.
        // After the change it must be more than 300 units away from the new edge, so it can't just
        // keep its place.
        const float right = app.visibleRect().getMaxX() - 100;
        land.setPosition(land.getPosition() + Vec{right - menu.worldBox().x, 0});
        app.resize(width, height);
        wait(0.5f);
        EXPECT_LT(menu.worldBox().x, app.visibleRect().getMaxX() - 300) << width;
    }
    // The application is shared with other tests, some of which tap at fixed places.
    app.resize(1280, 720);
}

TEST_F(WarSceneTest, SideListReturnsAfterMenuEvenIfWindowHasChanged) {
    LegionScene& map = enter();
    auto& overlay = map.need<WarMapUI>("sceneUI");
    const Node& list = overlay.need("target");
    // The second call finds the list outside the screen already. It must not take that for the
    // normal place, or the list would never come back.
    overlay.makeRoom(0);
    overlay.makeRoom(0);  // after a change of the window's size
    wait(1);
    EXPECT_LT(list.worldBox().x, 0);
    overlay.makeRoom(INFINITY);
    wait(1);
    EXPECT_GE(list.worldBox().x, 0);
}

TEST_F(WarSceneTest, TapOnStoreDoesNotReachCityBehindIt) {
    LegionScene& map = enter();
    Node& land = *map.getCityNode(1)->getParent();
    const Vec store = map.need("sceneUI.res_info.food").getParent()->worldBox().getCenterXY();
    // Moves the whole map until city 1 is under the given place and then taps there. A menu shows
    // that the tap has reached the city.
    const auto tapCityAt = [&](Vec place) {
        land.setPosition(land.getPosition() + place - cityView(map, 1).need("city").worldBox().getCenterXY());
        tapAt(place);
        return map.find("ownclick") != nullptr;
    };
    // The store comes first because no menu may be open yet. The tap in the middle proves that the
    // same city does react where nothing covers it.
    EXPECT_FALSE(tapCityAt(store));
    EXPECT_TRUE(tapCityAt(Application::instance().visibleCenter()));
}

TEST_F(WarSceneTest, MerchantAppearsOnlyAtOwnBarracks) {
    LegionScene& map = enter();
    // The node for the shop exists at each of these cities, so only its children tell whether a
    // merchant is there.
    const auto hasMerchant = [&map](int city) { return !cityView(map, city).need("shop").getChildren().empty(); };
    EXPECT_TRUE(hasMerchant(3));
    EXPECT_FALSE(hasMerchant(1));
    // The city keeps its owner but is no longer a barracks, so the merchant has to leave.
    push<msg::msgs13002>("city_list { city_id: 3 build_type: 0 group_id: 7 level: 1 }");
    EXPECT_FALSE(hasMerchant(3));
    push<msg::msgs13002>("city_list { city_id: 153 build_type: 2 group_id: 7 level: 1 }");
    EXPECT_TRUE(hasMerchant(153));
}

TEST_F(WarSceneTest, FormationListHasRowForEachFormation) {
    push<msg::msgs13023>("geren { group_id: 7 max_count: 6 biandui_list { troop_id: 31 name: \"先锋\" pos: 1 } }");
    LegionScene& map = enter();
    const Node& strip = map.need("sceneUI.biandui.LegionBianDuiNode");
    // One formation exists and six are allowed. The rows run from Node_10 to Node_15, so the last
    // one must be there and empty.
    EXPECT_EQ(textOf(strip, "Text_25"), "1/6");
    EXPECT_EQ(textOf(strip, "Node_10.LegionBianDuiView.content.name"), "先锋");
    EXPECT_TRUE(isShown(strip, "Node_15.LegionBianDuiView.empty"));
}

TEST_F(WarSceneTest, MiniMapFrameFollowsZoom) {
    LegionScene& map = enter();
    const auto& miniMap = dynamic_cast<const LegionMinMapNode&>(*map.need("sceneUI.smallmap.map").getChildren().back());
    const Node& frame = *miniMap.getChildren().back();
    const Vec before = frame.getPosition();
    Input input;
    // The two turns cancel each other in strength but happen at opposite corners, so the view ends
    // up at another place.
    input.wheel(map, {1200, 650}, -2);
    input.wheel(map, {100, 100}, 2);
    const Vec ratio = map.getViewportCenterRatio(), middle = frame.getPosition();
    EXPECT_NE(middle.x, before.x);
    // The ratio gives the centre of the view as a share of the map. Multiplied by the size of the
    // small map it is the centre of the frame: 0.5 would be its middle.
    EXPECT_NEAR(middle.x, ratio.x * miniMap.getContentSize().width, 0.1);
    EXPECT_NEAR(middle.y, ratio.y * miniMap.getContentSize().height, 0.1);
}

// The button 军威 opens the player's own missions, 军团大势 opens those of his legion, and 积分 opens the boxes that
// need points of both.
TEST_F(WarSceneTest, RedDotsAppearForUncollectedRewards) {
    LegionScene& map = enter();
    // Both dots are read each time, so a reward that lights the wrong button is noticed as well.
    const auto dots = [&map] {
        return std::pair(hasRedDot(map.need("sceneUI.panel_btns.prestige")),
                         hasRedDot(map.need("sceneUI.target.item2.juntuandashi")));
    };
    EXPECT_EQ(dots(), std::pair(false, false));
    reply<msg::msgs11900>(
        "achievement { type: 10 progress_list { type: 10 id: 10110 state: 1 } role_arg { map_mission_list: 10110 } }");
    EXPECT_EQ(dots(), std::pair(true, false));
    reply<msg::msgs11900>(
        "achievement { type: 9 progress_list { type: 9 id: 10101 state: 1 } group_arg { map_mission_list: 10101 } }");
    EXPECT_EQ(dots(), std::pair(true, true));
    // Collecting the player's own reward must leave the dot for the legion's reward alone.
    reply<msg::msgs11902>("type: 10 id: 10110");
    EXPECT_EQ(dots(), std::pair(false, true));

    const auto hasBox = [&map] { return hasRedDot(map.need("sceneUI.target.item2.weiwang")); };
    // 2000 points are enough for the player's part of the first box, but the dot has to wait for
    // the legion's 20000.
    push<msg::msgs13068>("score: 2000");
    EXPECT_FALSE(hasBox());
    push<msg::msgs13030>("group_id: 7 jifen: 20000");
    EXPECT_TRUE(hasBox());
    reply<msg::msgs13065>("reward_id: 10101");
    EXPECT_FALSE(hasBox());
}

TEST_F(WarSceneTest, DrawingsOfLandLeaveCitiesMinesAndRoadsFree) {
    for (const auto& [map, passes] : {std::pair(GameMapType::kLegionMap, 5), std::pair(GameMapType::kRescueMap, 1)}) {
        switchScene<LegionEditScene>({map});
        wait(3);
        const WarGround ground = dynamic_cast<MapScene&>(scene()).getGround();
        std::vector<Vec> kept = ground.mines;
        for (const auto& [id, city] : ground.cities) {
            // These corners span 120 by 165 units around the centre, a little more above it than
            // below.
            for (const Vec corner : {Vec{-60, -80}, Vec{60, -80}, Vec{-60, 85}, Vec{60, 85}})
                kept.push_back(city + corner);
        }
        for (const auto& [from, to] : ground.roads) {
            // Roads are checked at steps of a twentieth of their length.
            for (float share = 0; share <= 1; share += 0.05f) kept.push_back(from + (to - from) * share);
        }
        std::map<std::string, int> counts;
        for (const auto& [picture, place] : ground.sights()) {
            // Counted before passes are skipped below, since their number is compared at the end.
            ++counts[picture.name];
            const auto texture = Art::texture({.name = picture.name});
            ASSERT_NE(texture, nullptr) << picture.name;
            // Passes are exempt from the distance check; only their number matters.
            if (picture.name == "land-pass") continue;
            // The radius is half the width as drawn: a texture of 200 at scale 0.5 keeps 50 units
            // free.
            const float radius = texture->size().width * picture.scale / 2;
            EXPECT_TRUE(std::ranges::none_of(kept, [&](Vec point) { return Vec::getDistance(point, place) < radius; }))
                << picture.name << " at " << place.x << ", " << place.y;
        }
        EXPECT_EQ(counts["land-pass"], passes);
        EXPECT_GT(counts["land-village"], 10);
    }
}
