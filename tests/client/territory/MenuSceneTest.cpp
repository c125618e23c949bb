/*
 * Tests the home screen with the territory map: how it is entered, how touches reach buildings,
 * buttons and dialogs, and what strips, bubbles and signs show after server messages. Most tests
 * follow one path: SetUp() supplies a player and two buildings, enter() opens the scene and
 * delivers the missions it waits for, and then messages, manager calls or simulated touches are
 * checked against nodes found by their path. Animations and delayed steps need simulated time, so
 * a wait() usually stands between an action and its check. OwnButtonsTest does the same with its
 * own table of menu buttons.
 */
#include "Home/MenuScene.h"

#include <nlohmann/json.hpp>
#include <set>

#include "Buildings/TerrBuildUpgradePanel.h"
#include "Chat/ChatManager.h"
#include "DrillGround/TerrBuildingJiaoChang.h"
#include "DrillGround/WarfareManager.h"
#include "Home/HomeTaskView.h"
#include "Home/HomeUI.h"
#include "RedDot/RedDotManager.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "Util/NodeUtil.h"
#include "World/MarchDangerView.h"
#include "platform/Label.h"
#include "platform/Widgets.h"
#include "proto/Achievement.pb.h"
#include "proto/Building.pb.h"
#include "proto/DailyCopy.pb.h"
#include "proto/Map.pb.h"
#include "proto/Match.pb.h"
#include "proto/OfficialPosition.pb.h"
#include "proto/Player.pb.h"
#include "proto/SuperCompete.pb.h"
#include "proto/TeamFight.pb.h"
#include "shared/lord/PlayerTables.h"
#include "support/GameTest.h"
#include "support/OwnFiles.h"
#include "support/ScreenPictures.h"

namespace {

struct Ear : Listener {};

// A menu button with a class of its own.
class WarButton : public MenuButton {
public:
    // Filled from the uiclass entry of a button's table row. In OwnButtonsTest, "map_type": 2
    // arrives here as mapType.
    struct Args {
        int mapType = 0;
        FIELDS(named("map_type", mapType));
    };
    explicit WarButton(Args args) : m_args(args) {}
    int getMapType() const { return m_args.mapType; }

private:
    Args m_args;
};
// Makes the class available to table rows. The row in OwnButtonsTest names it without the part
// before the dot.
REGISTER_VIEW(WarButton, "Test.WarButton");

class HomeTest : public GameTest {
protected:
    // Many tests rely on these values: level 12 is below several thresholds that they cross
    // themselves, building 4 has level 3, and queue 1 is free.
    void SetUp() override {
        GameTest::SetUp();
        push<msg::msgs10200>("id: 1 name: '刘备' level: 12 gold: 1000000 diamond: 500");
        push<msg::msgs11500>(
            "building_list { id: 1 type: 1 index: 1 level: 5 } building_list { id: 4 type: 3 index: 1 level: 3 }"
            "queue_list { index: 1 start_time: -1 end_time: -1 }");
    }
    // Opens a new home scene and brings it to the point where a test can begin. The scene isn't
    // entered before msgs11900 has come, so the message follows the switch, and the second wait
    // covers the entry. The loop then takes out the messages sent so far, so that nextSent() gives
    // only later ones. A second call in the same test builds the scene anew, so references to its
    // old nodes must not be used afterwards.
    MenuScene& enter(MenuScene::Args args = {}) {
        switchScene<MenuScene>(std::move(args));
        wait(0.2f);
        push<msg::msgs11900>();
        wait(1);
        while (!nextSent().empty()) {
        }
        return static_cast<MenuScene&>(scene());
    }
    // Gives a point in world coordinates, as tapAt() and drag() need it. The path must exist. The
    // point is a snapshot, so it has to be asked for again after the map or a button has moved.
    Vec centre(const char* path) { return scene().getChildByName(path)->worldBox().getCenterXY(); }
    // Shows so many activity buttons that some of them are in the drawer, for example 首领.
    void enterWithFullLine() {
        GamePlayer::instance().setLevel(60);
        enter();
        for (int id = 30; id <= 36; ++id) MenuBtnHelper::forceOpen(id);
        wait(0.2f);
    }
    // Sets the dot on the button and then sends the event, after which the line can be arranged
    // anew. A button with a dot can come out of the drawer, so positions must be read after this
    // call and not before.
    void mark(const std::string& button, bool hasDot) {
        refreshRedDot(scene().need("sceneUI.huodong").need(button), hasDot);
        EventDispatcher::instance().dispatcher(red_dot_changed);
        wait(0.2f);
    }
};

}  // namespace

TEST_F(HomeTest, TerritoryOpensWhenMissionsHaveArrived) {
    int entered = 0, ready = 0;
    Ear ear;
    ear.listen(menu_scene_enter, [&] { ++entered; });
    // Stores the number of entries so far plus one. If the event came first, entered would already
    // be 1 and ready would become 2, so the value 1 at the end proves the order.
    switchScene<MenuScene>({.initHandler = [&] { ready = entered + 1; }});
    wait(2);
    EXPECT_EQ(entered, 0);
    push<msg::msgs11900>();
    wait(1);
    EXPECT_EQ(entered, 1);
    EXPECT_EQ(ready, 1);  // initHandler is called before the event
    EXPECT_NE(scene().find("sceneUI.panel_btns.hero"), nullptr);
    EXPECT_NE(scene().find("m_csNode.menuView3.m_csNode.roll.mianfei"), nullptr);
}

TEST_F(HomeTest, HomeLooksAsBefore) {
    const ScreenPictures pictures;
    enter();
    pictures.compare("home");
}

TEST_F(HomeTest, ConnectionIsLostIfMissionsNeverArrive) {
    Ear ear;
    int answered = 0;
    ear.listen(connect_lost, [&] { scene().openDialog<ConfirmPanel>({.okHandler = [&] { ++answered; }}); });
    switchScene<MenuScene>();
    // Five rounds of 10 seconds make 50 seconds without a dialog. The 11 seconds after the loop
    // bring the total to 61, which is enough for connect_lost. The messages in between must not
    // extend the time, because they aren't the missions.
    for (int seconds = 0; seconds < 50; seconds += 10) {
        wait(10);
        push<msg::msgs10202>();  // other messages still arrive
    }
    EXPECT_EQ(scene().getTopDialog(), nullptr);
    wait(11);
    tap(needDialog("ConfirmPanel"), "ok");
    EXPECT_EQ(answered, 1);
    EXPECT_FALSE(link().isConnected());
}

TEST_F(HomeTest, DelayedDialogOpensOnlyInNextScene) {
    enter().openDialog<TerrBuildUpgradePanel>();
    wait(0.5f);
    Scene::addDelayDialog("UI.RewardPanel", nlohmann::json{{101, 5}});
    switchScene("GameScene");
    frame();
    // Asks the new scene by hand, so the result doesn't depend on when the scene checks by itself.
    scene().checkDelayDialog();
    EXPECT_NE(scene().getDialog("RewardPanel"), nullptr);
}

TEST_F(HomeTest, DelayedDialogOpensWhenOtherDialogIsClosed) {
    Scene::addDelayDialog("UI.RewardPanel", nlohmann::json{{101, 5}});
    // The reward is already waiting when the scene starts, but initHandler opens HelpPanel first.
    // The reward must neither cover that dialog nor get lost, so it appears after HelpPanel is
    // closed.
    switchScene<MenuScene>({.initHandler = [] { g_scene->openDialog("HelpPanel"); }});
    wait(0.2f);
    push<msg::msgs11900>();
    wait(1);
    ASSERT_NE(scene().getDialog("HelpPanel"), nullptr);
    EXPECT_EQ(scene().getDialog("RewardPanel"), nullptr);
    needDialog("HelpPanel").close();
    wait(1);
    EXPECT_NE(scene().getDialog("RewardPanel"), nullptr);
}

TEST_F(HomeTest, DelayedDialogOpensEvenWithSlowFrames) {
    // With 0.25 seconds per frame, 60 frames make 15 seconds. Short steps of the entry can begin
    // and end within a single frame, and the waiting dialog must not be missed because of that.
    constexpr float kSlow = 0.25f;  // seconds per frame
    switchScene<MenuScene>({.initHandler = [] { Scene::addDelayDialog("UI.RewardPanel", nlohmann::json{{101, 5}}); }});
    wait(0.2f);
    push<msg::msgs11900>();
    for (int frames = 0; frames < 60; ++frames) Application::instance().frame(kSlow);
    EXPECT_NE(scene().getDialog("RewardPanel"), nullptr);
}

TEST_F(HomeTest, BuildingOpensByTapButNotByDrag) {
    MenuScene& home = enter();
    const Vec hall = centre("m_csNode.click1");
    drag(hall, hall + Vec{60, 0});
    wait(1);
    EXPECT_EQ(home.getTopDialog(), nullptr);
    // The drag has moved the map, so the centre is asked for again. The point in hall may now lie
    // beside the building.
    tapAt(centre("m_csNode.click1"));
    EXPECT_NE(home.getDialog<TerrBuildUpgradePanel>(), nullptr);
}

TEST_F(HomeTest, TapBetweenButtonsDoesNotOpenBuildingBehind) {
    GamePlayer::instance().setLevel(60);
    enter();
    for (const Vec gap : {Vec{705, 22}, Vec{840, 22}}) tapAt(gap);  // between the buttons at the bottom of the screen
    const Rect lord = scene().need("sceneUI.player_info").worldBox();
    // This point is 5 units inside the right edge of the player's panel, at half its height. The
    // panel must stop the tap there, too.
    tapAt({lord.getMaxX() - 5, lord.y + lord.height / 2});
    wait(1);
    EXPECT_EQ(scene().getTopDialog(), nullptr);
    tap(scene(), "sceneUI.close_bg");
    wait(1);
    // The distance between these two neighbours serves as the step for the whole row. Half a step
    // is added to land between buttons: gap 0 is 0.5 steps from the first button, and gap 5 is 5.5
    // steps from it.
    const Vec first = centre("sceneUI.panel_btns.friend"), second = centre("sceneUI.panel_btns.zhenfa");
    for (int gap = 0; gap < 6; ++gap) {
        tapAt(first + (second - first) * (static_cast<float>(gap) + 0.5f));
        wait(1);
        EXPECT_EQ(scene().getTopDialog(), nullptr) << gap;
        // A dialog that opened by mistake is closed, so that it can't spoil the check of the next
        // gap.
        scene().closeAllDialog();
        wait(1);
    }
}

TEST_F(HomeTest, TapOnMapClosesLowerDrawer) {
    enter();
    tap(scene(), "sceneUI.close_bg");
    EXPECT_TRUE(isShown(scene(), "sceneUI.panel_btns.friend"));
    // The middle of the screen belongs to the map. The tap must be used up by closing the drawer,
    // so no dialog of a building may open.
    tapAt(Application::instance().visibleCenter());
    wait(1);
    EXPECT_FALSE(isShown(scene(), "sceneUI.panel_btns.friend"));
    EXPECT_EQ(scene().getTopDialog(), nullptr);
}

TEST_F(HomeTest, BuildingMenuClosesWithNextTapOrDrag) {
    enter();
    const auto menu = [this] { return isShown(scene(), "m_csNode.menuView8.m_csNode.GongNeng"); };
    // While one building shows its menu, the names of the others are hidden. The title of building
    // 1 stands for them, and it must come back when the menu closes.
    const auto otherName = [this] { return isShown(scene(), "m_csNode.menuView1.m_csNode.title"); };
    const Vec ground{765, 190};
    // Both ways to leave are combined with both places that open the menu, which makes four
    // rounds. The tap and the drag begin at the same point of empty ground.
    const std::function<void()> leaves[] = {[&] { tapAt(ground); }, [&] { drag(ground, ground + Vec{30, 0}); }};
    for (const char* touched : {"m_csNode.click8", "m_csNode.menuView8.m_csNode.title.bg"}) {
        for (const auto& leave : leaves) {
            tapAt(centre(touched));
            wait(0.5f);
            EXPECT_TRUE(menu()) << touched;
            EXPECT_FALSE(otherName()) << touched;
            leave();
            wait(0.5f);
            EXPECT_FALSE(menu()) << touched;
            EXPECT_TRUE(otherName()) << touched;
        }
    }
}

// A building shows at most one bubble. Of the bubbles for its feature, finished tasks such as patrols come first, then
// requests for help, then running tasks.
TEST_F(HomeTest, BuildingShowsMostImportantSignOfItsFeature) {
    // A building whose bubbles the test controls. calls is the number of requests for help, and
    // patrolEnd decides whether the queue item is running or finished. A tap on the help bubble
    // sets calls to 0, and a tap on the other bubble stores the queue's id in taken. The
    // additional node "flag" shows that the screen really uses the view from this class's
    // createView().
    struct DrillGround : TerrBuild {
        using TerrBuild::TerrBuild;
        int calls = 0, taken = 0;
        int64_t patrolEnd = 0;
        int getHelpListCount() const override { return calls; }
        std::string getHelpListText() const override { return "可挑战"; }
        void onHelpFuncionEvent() override { calls = 0; }
        std::optional<FuncItem> getFuncQueueItem() const override {
            return FuncItem{.queueId = 2, .count = 30, .endTime = patrolEnd};
        }
        void onFunctionEvent(int queueId) override { taken = queueId; }
        std::shared_ptr<TerrBuildView> createView() const override {
            auto view = TerrBuild::createView();
            view->add(std::make_shared<Node>()).setName("flag");
            return view;
        }
    };
    // The class must be registered before the restart, so that the building is made from it. The
    // last line of the test registers the usual class again for the tests that follow.
    TerrBuildManager::addClass<DrillGround>("JiaoChang");
    Application::instance().restart();
    frame();
    push<msg::msgs11500>("building_list { id: 8 type: 7 index: 1 level: 3 }");
    enter();
    // A cast to a reference throws if the building has another class, so the test can't go on with
    // the usual building by mistake.
    auto& ground = dynamic_cast<DrillGround&>(*TerrBuildManager::instance().getBuildByType(TerrBuildType::kJiaoChang));
    const auto shown = [this](const char* bubble) {
        return isShown(scene(), std::string("m_csNode.menuView8.m_csNode.roll.") + bubble);
    };
    EXPECT_TRUE(isShown(scene(), "m_csNode.menuView8.flag"));
    // patrolEnd is still 0, so the queue item counts as finished and its bubble wins over the
    // request for help. With an end 60 seconds ahead, the item is only running, and then the
    // request comes first.
    ground.calls = 1;
    ground.notifyObservers(&TerrUpgradeObserver::onInfoChanged, ground);
    EXPECT_TRUE(shown("func"));
    ground.patrolEnd = GamePlayer::instance().getServerTime() + 60;
    ground.notifyObservers(&TerrUpgradeObserver::onInfoChanged, ground);
    EXPECT_TRUE(shown("help"));
    EXPECT_EQ(textOf(scene(), "m_csNode.menuView8.m_csNode.roll.help.text"), "可挑战");
    EXPECT_FALSE(shown("func"));
    // The tap sets calls to 0 through onHelpFuncionEvent(). After the next notification only the
    // running item is left, so its bubble returns, and a tap on it hands queueId 2 to
    // onFunctionEvent().
    tap(scene(), "m_csNode.menuView8.m_csNode.roll.help");
    ground.notifyObservers(&TerrUpgradeObserver::onInfoChanged, ground);
    tap(scene(), "m_csNode.menuView8.m_csNode.roll.func");
    EXPECT_EQ(ground.taken, 2);
    TerrBuildManager::addClass<TerrBuildingJiaoChang>("JiaoChang");
}

TEST_F(HomeTest, MapMovesWhenBuildingMenuIsBelowOtherButtons) {
    MenuScene& home = enter();
    const Node &ground = home.need("click8"), &match = home.need("sceneUI.paiwei");
    Node& map = *ground.getParent();
    const Vec beside = match.worldBox().getCenterXY() + Vec{0, 90};
    // Adding the difference between the two points to the map's position puts building 8 exactly
    // at "beside", 90 units above the match button. Its menu would then lie under that button, so
    // the tap on bg2 succeeds only if the map moves out of the way.
    map.setPosition(map.getPosition() + beside - ground.worldBox().getCenterXY());
    tapAt(beside);
    wait(0.5f);
    tap(scene(), "m_csNode.menuView8.m_csNode.GongNeng.bg2");
    EXPECT_NE(home.getDialog("WarfarePanel"), nullptr);
}

TEST_F(HomeTest, BuildingMenuClosesWhenDialogOpens) {
    enter();
    tapAt(centre("m_csNode.click8"));
    wait(0.5f);
    tap(scene(), "sceneUI.res_info.help");
    wait(0.5f);
    EXPECT_FALSE(isShown(scene(), "m_csNode.menuView8.m_csNode.GongNeng"));
    // The names of other buildings are hidden during the menu. That they are back shows that the
    // menu was really closed and not merely covered by the dialog.
    EXPECT_TRUE(isShown(scene(), "m_csNode.menuView1.m_csNode.title"));
}

TEST_F(HomeTest, BuildingMenuOpensFeatureOrUpgrade) {
    MenuScene& home = enter();
    tapAt(centre("m_csNode.click8"));
    tap(home, "m_csNode.menuView8.m_csNode.GongNeng.bg2");
    ASSERT_NE(home.getDialog("WarfarePanel"), nullptr);
    needDialog("WarfarePanel").close();
    wait(1);
    // The first choice has closed the menu, so the building must be tapped again before the other
    // button, bg1, can be tried. The centre is also read again, in case the map has moved.
    tapAt(centre("m_csNode.click8"));
    tap(home, "m_csNode.menuView8.m_csNode.GongNeng.bg1");
    EXPECT_NE(home.getDialog<TerrBuildUpgradePanel>(), nullptr);
}

// An upgrade whose time is over still counts as running until the clock's next tick.
TEST_F(HomeTest, BuildingCanBeRefreshedInLastSecondOfUpgrade) {
    enter();
    wait(0.5f);
    const int64_t now = GamePlayer::instance().getServerTime();
    // Starts an upgrade that lasts two seconds. The 240 frames below must run past its end,
    // because the progress bar has to be gone after them.
    push<msg::msgs11500>("building_list { id: 4 type: 3 index: 1 level: 3 state: 1 start_time: " + std::to_string(now) +
                         " end_time: " + std::to_string(now + 2) + " }");
    const TerrBuild& house = *TerrBuildManager::instance().getBuildBy(4);
    int moments = 0;
    for (int i = 0; i < 240; ++i) {
        // Adds 1 for each frame in which no time is left but the building still counts as
        // upgrading. The notification is sent in every frame, so it also falls into these moments.
        // If moments stayed 0, the test would have missed the case it exists for.
        moments += house.isUpgrading() && house.getLeftTime() == 0;
        TerrBuildManager::instance().notifyObservers(&TerrBuildObserver::onGetBuildGeneralReward, 4);
        frame();
    }
    EXPECT_GT(moments, 0);
    EXPECT_FALSE(isShown(scene(), "m_csNode.menuView4.m_csNode.JinDu"));
}

// A dialog can be hidden until the map has arrived, so the handler must always be called.
TEST_F(HomeTest, FocusHandlerIsCalledOnceWhenMapArrives) {
    MenuScene& home = enter();
    int arrived = 0;
    // The map has to travel to building 17, so the handler can't be called yet. The drag during
    // the journey must neither swallow the call nor lead to a second one.
    MenuScene::focuse(17, [&] { ++arrived; });
    EXPECT_EQ(arrived, 0);
    drag({300, 300}, {500, 300}, 0.1f);
    wait(1.2f);
    EXPECT_EQ(arrived, 1);
    MenuScene::focuse(17, [&] { ++arrived; });  // the map is already there
    EXPECT_EQ(arrived, 2);
    MenuScene::focuse(999, [&] { ++arrived; });
    EXPECT_EQ(arrived, 3);
    std::string order;
    // The second focus interrupts the first. The first handler is called at that moment, so order
    // is "1" before any time has passed, and "12" when the map has reached building 19.
    MenuScene::focuse(1, [&] { order += "1"; });
    MenuScene::focuse(19, [&] { order += "2"; });
    EXPECT_EQ(order, "1");
    wait(1);
    EXPECT_EQ(order, "12");
    Ear ear;
    // Starts at -1, so that an event with the id 0 differs from no event at all. focuseRobber()
    // reports 0, because its target isn't a building.
    int shown = -1;
    ear.listen(menu_scene_focuse, [&](int buildId) { shown = buildId; });
    home.focuseRobber(2);
    wait(1);
    EXPECT_EQ(shown, 0);
    // The plain scene has no territory map that could move. The handler must still be called at
    // once, or a dialog that waits for it would stay hidden.
    switchScene<Scene>();
    frame();
    MenuScene::focuse(1, [&] { ++arrived; });
    EXPECT_EQ(arrived, 4);
}

// Buildings pass under the mouse while the map moves.
TEST_F(HomeTest, ClicksOnMapDoNothingUntilItHasArrived) {
    MenuScene& home = enter();
    // Taps building 1 and tells whether a dialog has opened. It closes the dialogs before it
    // returns, so each call begins without one and the results don't influence each other.
    const auto clickHall = [&] {
        tap(home, "m_csNode.click1");
        const bool hasOpened = home.getTopDialog() != nullptr;
        home.closeAllDialog();
        return hasOpened;
    };
    MenuScene::focuse(8, nullptr);
    EXPECT_FALSE(clickHall());
    MenuScene::focuse(4, nullptr);  // interrupts the first movement
    EXPECT_FALSE(clickHall());
    wait(1);
    EXPECT_TRUE(clickHall());
    wait(1);
    MenuScene::focuse(8, nullptr);
    home.setContentSize(home.getContentSize());  // also ends the movement
    EXPECT_TRUE(clickHall());
}

TEST_F(HomeTest, MapStopsGlidingWhenItFocusesBuilding) {
    MenuScene& home = enter();
    drag({300, 300}, {420, 330}, 0.05f);  // the map glides on after the drag
    // The drag covered about 124 units in 0.05 seconds, so the map still has speed when the
    // movement to building 8 starts.
    home.focuseBuild(8, true);
    wait(0.9f);
    const Vec there = centre("m_csNode.building8");
    EXPECT_LT(Vec::getDistance(there, Application::instance().visibleCenter()), 1);
    wait(1);
    // After 0.9 seconds the building was less than 1 unit from the middle. A second later it must
    // be at exactly the same point, as a rest of the glide would carry it away again.
    EXPECT_EQ(centre("m_csNode.building8"), there);
}

TEST_F(HomeTest, TapOnFreeQueueOpensUpgradeOfRecommendedBuilding) {
    enter();
    // Queue 1 is free after SetUp(). The panel can exist while it is still hidden, because it
    // waits for the map to reach the building. Therefore the wait is longer here, and isVisible()
    // is checked as well.
    tap(scene(), "sceneUI.build_queue.TerrBuildQueueView.bg2");
    wait(1.5f);
    auto* panel = scene().getDialog<TerrBuildUpgradePanel>();
    ASSERT_NE(panel, nullptr);
    EXPECT_TRUE(panel->isVisible());
}

// A queue that opens becomes larger, because a locked queue is only a padlock.
TEST_F(HomeTest, BuildQueuesDoNotOverlap) {
    enter();
    const Node& strips = *scene().need("sceneUI.build_queue").getChildren().front();
    ASSERT_EQ(strips.getChildren().size(), 3u);
    // Compares each strip with the two others, so there are at most six comparisons for three
    // strips. A strip is skipped when it meets itself, since it would overlap itself.
    const auto areApart = [&] {
        for (const auto& one : strips.getChildren()) {
            for (const auto& other : strips.getChildren()) {
                if (one != other && one->worldBox().isIntersectRect(other->worldBox())) return false;
            }
        }
        return true;
    };
    EXPECT_TRUE(areApart());
    push<msg::msgs11500>("queue_list { index: 2 start_time: -1 end_time: -1 }");
    wait(0.5f);
    EXPECT_TRUE(areApart());
}

TEST_F(HomeTest, GotoButtonOpensUpgradeOfMainHall) {
    enter();
    // Lowers the main hall from level 5 to 3. Building 4 has level 3 as well, so its upgrade now
    // needs a higher hall first, and the panel offers goto1.
    push<msg::msgs11500>("building_list { id: 1 type: 1 index: 1 level: 3 }");
    auto& panel = scene().openDialog<TerrBuildUpgradePanel>({.buildId = 4});
    tap(panel, "goto1");
    // The same panel stays open and hides while the map moves to the hall. It then returns with
    // the hall's title, and there goto1 has no use any more.
    EXPECT_FALSE(panel.isVisible());
    wait(1);
    EXPECT_TRUE(panel.isVisible());
    EXPECT_EQ(textOf(panel, "title"), "官府");
    EXPECT_FALSE(isShown(panel, "goto1"));
}

TEST_F(HomeTest, MenuButtonsAppearAtTheirLevel) {
    enter();
    const auto shown = [this](const char* button) { return isShown(scene(), std::string("sceneUI.") + button); };
    EXPECT_TRUE(shown("panel_btns.hero"));
    EXPECT_FALSE(shown("panel_btns.friend"));  // the drawer is closed, so its buttons are hidden
    tap(scene(), "sceneUI.close_bg");
    EXPECT_TRUE(shown("panel_btns.friend"));
    EXPECT_FALSE(shown("panel_btns.empero"));  // needs level 20
    // The level changes while the drawer is open, and the button must appear without the drawer
    // being closed and opened again.
    GamePlayer::instance().setLevel(20);
    EXPECT_TRUE(shown("panel_btns.empero"));
    tap(scene(), "sceneUI.close_bg");
    EXPECT_FALSE(shown("panel_btns.empero"));
    EXPECT_TRUE(shown("panel_btns.hero"));
    // The tutorial opens the drawer with a notification instead of a tap, and the same buttons
    // must appear.
    GuideManager::instance().notifyObservers(&GuideObserver::showBottomButton);
    EXPECT_TRUE(shown("panel_btns.empero"));
}

TEST_F(HomeTest, NewButtonAppearsWhenDialogsAreClosed) {
    enter();
    tap(scene(), "sceneUI.close_bg");
    Dialog* help = scene().openDialog("HelpPanel");
    // Level 20 is reached while HelpPanel is open, so the button's animation has to wait. It is
    // running half a second after the dialog is closed and is over five seconds later, when the
    // icon must be visible.
    GamePlayer::instance().setLevel(20);
    const MenuButton* lord = MenuBtnHelper::getButtonByName("empero");
    wait(1);
    EXPECT_FALSE(lord->isPlaying());
    help->close();
    wait(0.5f);
    EXPECT_TRUE(lord->isPlaying());
    wait(5);
    EXPECT_FALSE(lord->isPlaying());
    EXPECT_TRUE(isShown(scene(), "sceneUI.panel_btns.empero.icon"));
}

// The player takes a gift, and the red dot of its button disappears. Then another button must not take its place.
TEST_F(HomeTest, ActivityButtonsKeepTheirPlacesAfterFirstTap) {
    enterWithFullLine();
    EXPECT_FALSE(isShown(scene(), "sceneUI.huodong.boss")) << "in the drawer";
    mark("boss", true);
    const Vec place = centre("sceneUI.huodong.boss");
    // The dot has brought the button from the drawer into the line. This tap is the player's
    // first, and from then on places are kept: the button stays where it is without its dot, even
    // though "gift" has one now.
    tapAt(Application::instance().visibleCenter());
    mark("boss", false);
    mark("gift", true);
    EXPECT_TRUE(isShown(scene(), "sceneUI.huodong.boss"));
    EXPECT_EQ(centre("sceneUI.huodong.boss").x, place.x);
    enterWithFullLine();
    EXPECT_FALSE(isShown(scene(), "sceneUI.huodong.boss")) << "the order is made anew";
}

TEST_F(HomeTest, FullLineContainsCountdownsToOnlineGifts) {
    enterWithFullLine();
    // Seven buttons get a dot and so compete for the places in the line. The two countdowns must
    // keep theirs without a dot of their own.
    for (const char* other : {"activity", "gift", "event", "sevendays", "firstpay", "invest", "boss"})
        mark(other, true);
    for (const char* button : {"online", "givehero"})
        EXPECT_TRUE(isShown(scene(), std::string("sceneUI.huodong.") + button)) << button;
}

TEST_F(HomeTest, NewActivityButtonsAppearLeftOfOthersAfterFirstTap) {
    GamePlayer::instance().setLevel(3);
    enter();
    const Vec place = centre("sceneUI.saint_btns.saint");
    tapAt(Application::instance().visibleCenter());
    // Level 4 brings the activity button, which level 3 didn't have yet. The first tap is over, so
    // it has to appear at a smaller x than the saint button, which itself may not move.
    GamePlayer::instance().setLevel(4);
    wait(3);
    EXPECT_EQ(centre("sceneUI.saint_btns.saint").x, place.x);
    EXPECT_LT(centre("sceneUI.huodong.activity").x, place.x);
}

// The picture says nothing about clicks, but players close it with one.
TEST_F(HomeTest, ClickOnPictureOfNewLevelOpensNothing) {
    GamePlayer::instance().onGameDataLoadFinishNotify();
    enter();
    // Level 13 is one more than SetUp() gives, so the picture appears. The first tap at building 1
    // may only close it. The second tap at the same building opens a dialog, which proves that the
    // first one was really aimed at something.
    push<msg::msgs10201>("type: 4 value: 13");
    wait(0.5f);
    ASSERT_NE(scene().getChildByName("LordRiseView"), nullptr);
    tapAt(centre("m_csNode.click1"));
    wait(1);
    EXPECT_EQ(scene().getChildByName("LordRiseView"), nullptr);
    EXPECT_EQ(scene().getTopDialog(), nullptr);
    tapAt(centre("m_csNode.click1"));
    wait(1);
    EXPECT_NE(scene().getTopDialog(), nullptr);
}

TEST_F(HomeTest, ActivityButtonsMoveUpWhenActivityEndsAfterFirstTap) {
    GamePlayer::instance().setLevel(3);
    enter();
    tapAt(Application::instance().visibleCenter());
    GamePlayer::instance().setLevel(4);
    wait(3);
    MenuBtnHelper::forceOpen(32);
    wait(0.2f);
    // The button "givehero" came after the first tap, so it stands left of this place. When the
    // activity button is hidden, it must close the gap and take over exactly this x. The ASSERT
    // makes sure that it stood elsewhere before.
    const Vec place = centre("sceneUI.huodong.activity");
    ASSERT_LT(centre("sceneUI.huodong.givehero").x, place.x);
    MenuBtnHelper::getButtonByName("activity")->setButtonVisible(false);
    wait(0.2f);
    EXPECT_EQ(centre("sceneUI.huodong.givehero").x, place.x);
}

// A new button in the drawer must not push another one under the finger.
TEST_F(HomeTest, ActivityButtonsInDrawerDoNotMoveDuringTouch) {
    enterWithFullLine();
    tap(scene(), "sceneUI.huodong_button");
    const Vec place = centre("sceneUI.huodong.boss");
    Input& input = Application::instance().input();
    // Press and release are sent separately, so that a new button can open while the finger is
    // down. The touched button must stay until the release, which still opens its dialog. It moves
    // to its new place after that.
    input.push(Input::Phase::Began, 0, place);
    frame();
    MenuBtnHelper::forceOpen(40);
    wait(0.2f);
    EXPECT_EQ(centre("sceneUI.huodong.boss").x, place.x);
    input.push(Input::Phase::Ended, 0, place);
    wait(0.1f);
    EXPECT_NE(scene().getDialog("PrincipalBossPanel"), nullptr);
    EXPECT_NE(centre("sceneUI.huodong.boss").x, place.x);
}

// The game with other menu buttons.
class OwnButtonsTest : public HomeTest {
protected:
    // The table is written in the constructor, which runs before SetUp(). The ids are 1, 2 and 4
    // on purpose: the missing 3 is the gap that keeps the last row from getting a button.
    OwnButtonsTest() {
        m_files.write("tables/OpenLevelConfig.json", R"({"rows": [
            {"id": 1, "name": "huodong.war", "group": 3, "priority": 1, "scence": 0, "opens": "HelpPanel",
             "note": "国战", "character": "战", "uiclass": {"name": "WarButton", "map_type": 2}},
            {"id": 2, "name": "huodong.strip", "group": 4, "priority": 1, "scence": 1,
             "layout": "GameScene/NodeUI/MarchDanger"},
            {"id": 4, "name": "huodong.late", "group": 3, "priority": 2, "scence": 0}]})");
    }

private:
    OwnFiles m_files;
};

TEST_F(OwnButtonsTest, MenuButtonNeedsOnlyTableRow) {
    enter();
    // The cast gives null if the button was made from another class than the one in uiclass. The
    // map type then shows that the arguments of the row have arrived, too.
    const auto* war = dynamic_cast<WarButton*>(MenuBtnHelper::getButtonByName("war"));
    ASSERT_NE(war, nullptr);
    EXPECT_EQ(war->getMapType(), 2);
    EXPECT_LT(centre("sceneUI.huodong.strip").x, centre("sceneUI.huodong.war").x);
    EXPECT_EQ(scene().find("sceneUI.huodong.late"), nullptr);  // not shown, because there is a gap before its id
    tap(scene(), "sceneUI.huodong.war");
    EXPECT_NE(scene().getDialog("HelpPanel"), nullptr);
}

// Buttons after a gap in the ids or priorities aren't shown, and two buttons can't have the same place.
TEST_F(HomeTest, EveryTableRowOfHomeScreenHasButton) {
    enter();
    for (const OpenLevelConfig& row : OpenLevelConfig::rows()) {
        // Rows for other scenes can't have a button here. Rows with a scence of 0 are checked
        // together with those of the home screen.
        if (row.scence != 0 && row.scence != static_cast<int>(SceneType::kHomeScene)) continue;
        // A button is known by the part of its name after the last dot, so "huodong.war" gives
        // "war". Without a dot, rfind() gives npos, and npos + 1 is 0, so the whole name is used.
        const MenuButton* button = MenuBtnHelper::getButtonByName(row.name.substr(row.name.rfind('.') + 1));
        // The id is compared as well, because two rows with the same short name would lead to one
        // button, and the search alone would succeed for both.
        EXPECT_TRUE(button && button->getId() == row.id) << row.id << " " << row.note;
    }
}

TEST_F(HomeTest, ResourceBarsShowCurrentValues) {
    enter();
    GamePlayer::instance().setGold(20000);
    EXPECT_EQ(textOf(scene(), "sceneUI.res_info.money"), "20000");
    push<msg::msgs10200>("id: 1 level: 12 exp: 90");  // the next level needs 180
    enter();
    // 90 of 180 points are one half, so the bar stands at 50 percent.
    EXPECT_NEAR(scene().need<ProgressBar>("sceneUI.player_info.exp").getPercent(), 50, 0.1);
}

TEST_F(HomeTest, BoxesFlyToTheirButtonOneAfterAnother) {
    enter();
    MenuButton* bag = MenuBtnHelper::getButtonByName("prop");
    ASSERT_NE(bag, nullptr);
    const size_t before = scene().getChildren().size();
    int done = 0;
    // The whole flight uses one additional child of the scene, whatever the number of boxes. The
    // handler is called once for the sequence and not once for each box, and afterwards the child
    // must be gone.
    bag->playSequenceAnimation({1, 3}, 0.5f, [&] { ++done; });
    EXPECT_TRUE(bag->isPlaying());
    EXPECT_EQ(scene().getChildren().size(), before + 1);
    wait(3);
    EXPECT_EQ(done, 1);
    EXPECT_FALSE(bag->isPlaying());
    EXPECT_EQ(scene().getChildren().size(), before);
}

// A player must not be able to write a line that looks like one of the system.
TEST_F(HomeTest, ChatStripShowsLatestMessagesWithoutReadingColourTags) {
    enter();
    // Reads the labels as raw text, with their colour tags, because the test is about these tags.
    // The first child of chatbg contains one label for each line, and the cast throws if a child
    // is anything else.
    const auto lines = [this] {
        std::vector<std::string> texts;
        for (const auto& line :
             scene().getChildByName("sceneUI.chat_node.chatbg")->getChildren().front()->getChildren())
            texts.push_back(dynamic_cast<const Label&>(*line).getString());
        return texts;
    };
    const auto say = [](const ChatLine& line) {
        ChatManager::instance().notifyObservers(&ChatObserver::onAddChat, line);
    };
    const auto said = [](ChatChannelType channel, const std::string& name, const std::string& content) {
        ChatLine line;
        line.channel = channel;
        line.sender.name = name;
        line.content = content;
        return line;
    };
    EXPECT_TRUE(isShown(scene(), "sceneUI.chat_door"));  // opens the chat while there are no messages
    say(said(ChatChannelType::kWorld, "云长", "一"));
    EXPECT_FALSE(isShown(scene(), "sceneUI.chat_door"));
    say(said(ChatChannelType::kWorld, "", "<A1>二"));  // a player without a name doesn't count as the system
    say(said(ChatChannelType::kSystem, "", "<A2>三"));
    ASSERT_EQ(lines().size(), 2u);  // there is space for two lines
    // The third message has pushed out the first. The tag in the player's text is escaped and so
    // appears as plain characters, while the tag in the system's text remains a tag.
    EXPECT_EQ(lines()[0], "<A1>[世界]<A6>:<A0>" + Label::escape("<A1>二"));
    EXPECT_EQ(lines()[1], "<A1>[系统]:<A0><A2>三");
}

// The chat is beside the row of buttons. At higher levels, there are more buttons and less space for the chat.
TEST_F(HomeTest, ChatStripDoesNotOverlapMenuButtons) {
    // Enters the scene at the given level, checks that the strip ends left of the hero button, and
    // gives the strip's width.
    const auto roomAtLevel = [this](int level) {
        GamePlayer::instance().setLevel(level);
        enter();
        const Rect chat = scene().need("sceneUI.chat_node.chatbg.HomeChatView").worldBox();
        EXPECT_LT(chat.getMaxX(), scene().need("sceneUI.panel_btns.hero").worldBox().x);
        return chat.width;
    };
    const float room = roomAtLevel(1);
    EXPECT_GT(room, roomAtLevel(60));
    ChatLine line;
    line.channel = ChatChannelType::kWorld;
    line.content = std::string(300, 'a');
    ChatManager::instance().notifyObservers(&ChatObserver::onAddChat, line);
    const Node &strip = scene().need("sceneUI.chat_node.chatbg.HomeChatView"), &text = *strip.getChildren().front();
    const float before = text.getContentSize().width;
    // The scene is the one of level 60 now, where the strip is narrow and the 300 letters are cut.
    // With the width of level 1, more of them must fit without a new message.
    scene().need("sceneUI.chat_node").setContentSize({room, 48});
    EXPECT_GT(text.getContentSize().width, before + 100);
    // A long message is cut at the same distance from both ends of the strip.
    const Rect box = strip.worldBox(), textBox = text.worldBox();
    // The left margin is textBox.x - box.x, and the right one may be smaller by less than 1 unit.
    // In a strip from 0 to 200 with a left margin of 10, the text has to end before 191.
    EXPECT_LT(textBox.getMaxX(), box.getMaxX() - (textBox.x - box.x) + 1);
}

// A covered bubble is hardly visible, and a tap on it opens the menu of another building.
TEST_F(HomeTest, NamesOfBuildingsDoNotCoverBubbles) {
    enter();
    const auto& builds = TerrBuildManager::instance().getAllBuildings();
    const auto viewOf = [this](const TerrBuild& build) -> Node& {
        return scene().need("m_csNode.menuView" + std::to_string(build.getConfigId()) + ".m_csNode");
    };
    for (const auto& build : builds) {
        if (build->isEntry()) continue;  // has no bubbles
        const Vec bubble = viewOf(*build).need("roll.mianfei").worldBox().getCenterXY();
        // A building is also compared with itself, because its own name must not cover its bubble
        // either. Buildings without bubbles take part here as well, since they still have a name.
        for (const auto& other : builds) {
            EXPECT_FALSE(viewOf(*other).need("title").worldBox().isContainsPoint(bubble))
                << "the name of " << other->getName() << " covers the bubble of " << build->getName();
        }
    }
}

// The other channels don't contain the message. The chat of new players normally opens in the channel of their server.
TEST_F(HomeTest, TapOnChatStripOpensChannelOfMessage) {
    const std::tuple<ChatChannelType, ChatType, const char*> cases[] = {
        {ChatChannelType::kWorld, ChatType::kApplyMatch, "tab1"},
        {ChatChannelType::kServer, ChatType::kText, "tab2"},
        {ChatChannelType::kFamily, ChatType::kText, "tab3"},
        {ChatChannelType::kSystem, ChatType::kBroadcast, "tab4"}};
    for (const auto& [channel, type, tab] : cases) {
        // Each case begins with a new scene, so neither the open chat nor the message of the case
        // before can decide which tab is chosen.
        enter();
        ChatLine line;
        line.channel = channel;
        line.type = type;
        line.sender.name = "云长";
        ChatManager::instance().notifyObservers(&ChatObserver::onAddChat, line);
        tap(scene(), "sceneUI.chat_node.chatbg.HomeChatView.call");
        Dialog* chat = scene().getDialog("ChatPanel");
        ASSERT_NE(chat, nullptr);
        EXPECT_EQ(chat->getCurSelectTab(), tab);
    }
}

// Everything that can be tapped must open something, change the screen or show a reason.
TEST_F(HomeTest, EveryButtonOfHomeScreenReacts) {
    GamePlayer::instance().setLevel(60);
    enter();
    tap(scene(), "sceneUI.close_bg");
    std::vector<std::string> paths;
    // Walks down from a node and notes the path of each visible one that reacts to a tap. A hidden
    // node ends the walk, since nothing below it can be seen. The path starts with the scene's
    // name and a separator, and both are cut off, because the search below begins at the scene.
    const std::function<void(const Node&)> collect = [&](const Node& node) {
        if (!node.isVisible()) return;
        // Nodes with touch but without onEnded only block taps on what is below them.
        const bool isButton = node.hasTouch() && node.getTouch()->onEnded;
        if (isButton) paths.push_back(node.getPath().substr(scene().getName().size() + 1));
        for (const auto& child : node.getChildren()) collect(*child);
    };
    collect(scene().need("sceneUI"));
    for (const auto& build : TerrBuildManager::instance().getAllBuildings())
        paths.push_back("m_csNode.click" + std::to_string(build->getConfigId()));
    // With an empty or very short list, the loop would pass without having tested much.
    EXPECT_GT(paths.size(), 50u);
    const auto allShown = [this] {
        // Collects the addresses of the visible nodes. A new dialog, a tip or a node that appears
        // or disappears changes this set, but a moved node or a new text doesn't.
        std::set<const Node*> shown;
        const std::function<void(const Node&)> add = [&](const Node& node) {
            if (!node.isVisible()) return;
            shown.insert(&node);
            for (const auto& child : node.getChildren()) add(*child);
        };
        add(scene());
        return shown;
    };
    for (const std::string& path : paths) {
        SCOPED_TRACE(path);
        // The node is searched for by its path each time, because the reaction to an earlier
        // button may have replaced it.
        Node* node = scene().getChildByName(path);
        ASSERT_NE(node, nullptr);
        const auto before = allShown();
        // The test doesn't tap, because some buildings are below other nodes or outside of the screen.
        node->getTouch()->onEnded({});
        wait(1);
        EXPECT_NE(allShown(), before);
        // Removes what the button left behind, dialogs as well as a lock on touches, so that the
        // next button starts from the normal screen.
        scene().closeAllDialog();
        scene().unlockTouch();
        wait(1);
    }
}

TEST_F(HomeTest, ButtonHasRedDotWhileFeatureReportsIds) {
    const auto value = [] { return MenuBtnStore::instance().getRedDotValue("activity"); };
    // With '+' or '-', the ids are added to or taken from the button's list, and the value tells
    // whether the list still has any. Without an operation, a plain bool is sent.
    const auto tell = [](std::variant<bool, std::vector<int>> ids, char operate = 0) {
        EventDispatcher::instance().dispatcher(on_menu_visible_change, {"activity", std::move(ids), operate});
    };
    using Ids = std::vector<int>;
    EXPECT_EQ(value(), std::nullopt);
    tell(Ids{5}, '-');
    EXPECT_EQ(value(), false);
    // The list is now 5 and 6, and adding 5 again must not store it twice. So one '-' for 5 leaves
    // only 6 and the value stays true. It becomes false at the end, when 6 is taken out, too.
    tell(Ids{5, 6}, '+');
    tell(Ids{5}, '+');
    tell(Ids{5}, '-');
    EXPECT_EQ(value(), true);
    tell(false);  // this doesn't change the list of ids
    // Adding nothing makes the value follow the list again. The list still contains 6, so the
    // plain false from the line above is replaced by true.
    tell(Ids{}, '+');
    EXPECT_EQ(value(), true);
    tell(Ids{6}, '-');
    EXPECT_EQ(value(), false);
}

TEST_F(HomeTest, ButtonVisibilityDependsOnLevelTutorialAndFeature) {
    // The player has level 12, so an open_level of 13 is one too high, and no report from the
    // feature can change that. A guide_id whose step is over opens the button in spite of the
    // level. Reports count in rows that set "visible", and that value applies until the first
    // report arrives. Rows without it ignore reports.
    const struct {
        const char* what;
        OpenLevelConfig row;
        // What the feature sends before the button exists. Empty means that it sends nothing.
        std::optional<bool> said;
        bool atFirst, thenYes, thenNo;  // at first, after the feature has sent true, and after it has sent false
    } cases[] = {
        {"by level", {.open_level = 12}, {}, true, true, true},
        {"too early", {.open_level = 13}, {}, false, false, false},
        {"too early, whatever the feature says",
         {.open_level = 13, .reddot = 1, .visible = 1},
         true,
         false,
         false,
         false},
        {"the tutorial is over", {.guide_id = 5, .open_level = 13}, {}, true, true, true},
        {"usually shown", {.reddot = 1, .visible = 1}, {}, true, true, false},
        {"usually hidden", {.reddot = 1, .visible = 0}, {}, false, true, false},
        {"hidden before it came", {.reddot = 1, .visible = 1}, false, false, true, false},
        {"nothing usual", {.reddot = 1}, false, true, true, true},
    };
    enter();
    for (const auto& [what, row, said, atFirst, thenYes, thenNo] : cases) {
        SCOPED_TRACE(what);
        OpenLevelConfig own = row;
        // The part after the dot becomes the button's name, under which the events reach it. Each
        // case has a different text, so a value reported in one case can't affect another.
        own.name = std::string("panel_btns.") + what;
        const std::string name = what;
        const auto say = [&](bool value) {
            EventDispatcher::instance().dispatcher(on_menu_visible_change, {name, value});
        };
        if (said) say(*said);
        // The button shows and hides its parent and not just itself. Therefore each one gets a
        // node of its own, and the checks look at this node.
        const auto node = std::make_shared<Node>();
        const auto button = create<MenuButton>();
        button->setConfig(own);
        node->addChild(button);
        scene().addChild(node);
        EXPECT_EQ(node->isVisible(), atFirst);
        say(true);
        EXPECT_EQ(node->isVisible(), thenYes);
        say(false);
        EXPECT_EQ(node->isVisible(), thenNo);
        node->removeFromParent();
    }
}

TEST_F(HomeTest, ButtonAppearsAtItsTutorialStep) {
    // Step 3 is before the row's guide_id of 5, and level 12 is below 13, so neither condition
    // opens the button. Reaching step 5 is enough, although the level is still too low.
    GuideManager::instance().setGuideStep(3);
    enter();
    Node& node = scene().add(std::make_shared<Node>());
    const auto button = create<MenuButton>();
    const OpenLevelConfig row{.guide_id = 5, .open_level = 13};
    button->setConfig(row);
    node.addChild(button);
    EXPECT_FALSE(node.isVisible());
    GuideManager::instance().setGuideStep(5);
    EXPECT_TRUE(node.isVisible());
    node.removeFromParent();
}

TEST_F(HomeTest, SignsShowNewNamesOfCountryAndFirstLegion) {
    const MenuScene& home = enter();
    // Two rounds with different names show that a sign is written again and not just filled the
    // first time.
    for (const std::string name : {"魏", "蜀"}) {
        push<msg::msgs13300>("emperor_info { time: 5 contry_code_info { country_code: '" + name + "' } }");
        push<msg::msgs13213>("group_name: '" + name + "'");
        for (const char* sign : {"qizhi.name", "firstGroud.text"})
            EXPECT_EQ(textOf(home, "m_csNode." + std::string(sign)), name) << sign;
    }
}

TEST_F(HomeTest, BanditsAreShownOnTerritoryMap) {
    switchScene<MenuScene>();
    frame();
    push<msg::msgs11515>("zeikou { pos_id: 1 id: 7 }");  // before the map exists
    wait(0.2f);
    push<msg::msgs11900>();
    wait(1);
    // The bandits came before the map existed, so they are placed when the scene is entered, but
    // they aren't announced as new.
    EXPECT_TRUE(tips().empty());
    const auto figures = [this](const char* place) {
        return scene().need(std::string("m_csNode.") + place).getChildren().size();
    };
    EXPECT_EQ(figures("zeikou1"), 1u);
    push<msg::msgs11515>("zeikou { pos_id: 2 id: 7 } zeikou { pos_id: 3 id: 7 } boss_list { pos_id: 1 id: 1 }");
    EXPECT_EQ(tips(), std::vector<std::string>{"封地叛军已刷新！"});
    EXPECT_EQ(figures("zeikou2"), 1u);
    EXPECT_EQ(figures("kingboss.1"), 1u);
    // Each message contains the complete state. Place 3 is in both lists and keeps exactly one
    // figure, while place 2 and the boss are no longer mentioned and must be emptied.
    push<msg::msgs11515>("zeikou { pos_id: 3 id: 7 }");
    EXPECT_EQ(figures("zeikou2"), 0u);
    EXPECT_EQ(figures("zeikou3"), 1u);
    EXPECT_EQ(figures("kingboss.1"), 0u);
}

TEST_F(HomeTest, HomeScreenShowsWhichCitiesEnemiesMarchTo) {
    push<msg::msgs10200>("id: 1 level: 12 map_id: 1");
    enter();
    std::string map = "role_list { id: 1 }";
    // All the cities used below belong to the player, because marches to other cities wouldn't
    // concern him.
    for (const int city : {1, 2, 3, 4, 9}) map += " city_list { owner_id: 1 city_id: " + std::to_string(city) + " }";
    push<msg::msgs11100>(map);
    // Sends a march that starts now and arrives after the given seconds. The static counter gives
    // each march a new id, so that it doesn't replace an earlier one. Owner 1 is the player
    // himself, whose marches cause no warning.
    const auto march = [this](int city, int seconds, bool isEnemy = true) {
        static int id = 0;
        const int64_t now = GamePlayer::instance().getServerTime();
        push<msg::msgs11117>("object { id: " + std::to_string(++id) + " owner_id: " + (isEnemy ? "2" : "1") +
                             " to_city: " + std::to_string(city) + " start_time: " + std::to_string(now) +
                             " end_time: " + std::to_string(now + seconds) + " }");
    };
    // The cities with a warning, from top to bottom.
    const auto cities = [this] {
        std::vector<int> shown;
        for (const auto& view : scene().need("sceneUI.Dangerous").getChildren())
            shown.push_back(dynamic_cast<const MarchDangerView&>(*view).getCityId());
        return shown;
    };
    march(9, 60, false);
    // These missions bring up the speaking guide, who must then make room for the warnings.
    push<msg::msgs11900>("achievement { type: 1 progress_list { id: 1 state: 2 } progress_list { id: 102 state: 2 } }");
    wait(5);  // the announcement of the chapter is over
    EXPECT_TRUE(isShown(scene(), "sceneUI.people"));
    march(1, 60);
    march(2, 5);
    march(1, 90);
    // A new city is added at the top. The second march to city 1 neither adds another entry nor
    // moves the existing one.
    EXPECT_EQ(cities(), (std::vector{2, 1}));
    EXPECT_FALSE(isShown(scene(), "sceneUI.people"));  // hidden, because the warnings are at the same place
    march(3, 60);
    march(4, 60);  // there is space for three cities
    // City 1 was the oldest entry and has given way to city 4.
    EXPECT_EQ(cities(), (std::vector{4, 3, 2}));
    wait(7);  // the enemies have reached city 2
    // Only the march to city 2 is over, since it took 5 seconds. City 1 is still under threat but
    // returns only when the scene is built anew and there is space again.
    EXPECT_EQ(cities(), (std::vector{4, 3}));
    enter();  // the other enemies are still marching
    EXPECT_EQ(cities(), (std::vector{4, 3, 1}));
    // After a lost connection, the server sends everything again.
    push<msg::msgs11100>(map + " object_list { id: 70 owner_id: 2 to_city: 9 end_time: " +
                         std::to_string(GamePlayer::instance().getServerTime() + 60) + " }");
    // The full message replaces the earlier marches, so the warnings that came from them are gone.
    EXPECT_EQ(cities(), std::vector{9});
}

TEST_F(HomeTest, MatchButtonGlowsWhenFightingBegins) {
    // Seconds until the fighting begins. It must be more than the 1.2 seconds that enter() waits,
    // or the button would already glow at the first check.
    constexpr int kPeace = 20;
    push<msg::msgs10200>("id: 1 level: 12 map_id: 1");
    push<msg::msgs11100>("city_list { city_id: 1 } fight_time: " +
                         std::to_string(GamePlayer::instance().getServerTime() + kPeace));
    enter();
    const auto glows = [this] { return scene().find("sceneUI.paiwei.ZhengBa") != nullptr; };
    EXPECT_FALSE(glows());
    wait(kPeace);
    EXPECT_TRUE(glows());
}

TEST_F(HomeTest, TeamStripGlowsWhenTeamIsComplete) {
    enter();
    const auto shown = [this](const char* part) {
        return isShown(scene(), std::string("sceneUI.Recommend.fuben") + part);
    };
    EXPECT_FALSE(shown(""));
    WarfareManager::instance().createMyTeam(TeamType::kTowerTeam, true);
    push<msg::msgs12505>("");
    EXPECT_FALSE(shown(""));  // a room from createMyTeam() exists only for the tower's dialog
    // Writes one record for each member and then closes the brace that the caller has opened with
    // "team_info {". So the strings at the calls look unbalanced on purpose.
    const auto people = [](const char* list, int count) {
        std::string records;
        for (int id = 1; id <= count; ++id) records += std::string(list) + " { role_id: " + std::to_string(id) + " } ";
        return records + "}";
    };
    for (const int count : {1, 2}) {
        push<msg::msgs13709>("team_info { team_id: 5 team_type: 2 " + people("member_list", count));
        EXPECT_EQ(shown(".ready"), count == 2);
    }
    // Campaigns for teams of different sizes. Two members complete the first and three the second,
    // while three aren't enough for the last.
    constexpr int kForTwo = 1, kForThree = 8, kChief = 12;
    const struct {
        int campaign, people;
        bool glows;
    } cases[] = {{kForThree, 2, false}, {kForThree, 3, true}, {kForTwo, 2, true}, {kChief, 3, false}};
    for (const auto& [campaign, count, glows] : cases) {
        push<msg::msgs12505>("team_info { team_id: 7 copy_id: " + std::to_string(campaign) + " " +
                             people("role_list", count));
        EXPECT_TRUE(shown(".roleNum"));
        EXPECT_EQ(shown(".ready"), glows) << campaign << " " << count;
    }
    push<msg::msgs12511>("");
    EXPECT_TRUE(shown(".ready"));  // the tower's team is still complete
    // Without a team_id, the player no longer has a tower team. The campaign's room is gone
    // already, so nothing is left to show.
    push<msg::msgs13709>("team_info { team_type: 2 }");
    EXPECT_FALSE(shown(""));
    push<msg::msgs13709>("team_info { team_id: 6 team_type: 3 " + people("member_list", 2));
    EXPECT_TRUE(shown(".ready"));  // the team of the war tower is complete
    // This tap folds the strip. Its text disappears, and so does the glow, although the team is
    // still complete.
    tap(scene(), "sceneUI.Recommend.fuben.bg6");
    EXPECT_FALSE(shown(".ready"));
    EXPECT_FALSE(shown(".text_0"));
}

TEST_F(HomeTest, TeamStripOpensRoomOfMatch) {
    enter();
    const auto shown = [this] { return isShown(scene(), "sceneUI.Recommend.fuben"); };
    push<msg::msgs10200>("id: 1 level: 40");
    // The player has the id 1 and is a guest in the room of player 2. Both places are taken, which
    // gives "2/2".
    push<msg::msgs11200>(
        "room { room_id: 3 owner_id: 2 relation_type: 3 role_list { role_id: 2 } role_list { role_id: 1 } }");
    ASSERT_TRUE(shown());
    EXPECT_EQ(textOf(scene(), "sceneUI.Recommend.fuben.text_0"), "同盟组队");
    EXPECT_EQ(textOf(scene(), "sceneUI.Recommend.fuben.roleNum"), "2/2");
    tap(scene(), "sceneUI.Recommend.fuben.bg5");
    EXPECT_NE(scene().getDialog("BuildRoomPanel"), nullptr);
    // The message names the player as both source and target. After it he is no longer in the
    // room, and the strip disappears.
    push<msg::msgs11206>("source_id: 1 target_id: 1");
    EXPECT_FALSE(shown());
}

TEST_F(HomeTest, TeamStripShowsTeamWithMostMembers) {
    enter();
    const auto people = [this] { return textOf(scene(), "sceneUI.Recommend.fuben.roleNum"); };
    push<msg::msgs10200>("id: 1 level: 40");
    // This campaign is for three players, as in the test of the complete team. So "1/2" below
    // can't come from it and must belong to the match's room.
    push<msg::msgs12505>("team_info { team_id: 7 copy_id: 8 role_list { role_id: 1 } }");
    push<msg::msgs11200>("room { room_id: 3 owner_id: 1 relation_type: 3 role_list { role_id: 1 } }");
    EXPECT_EQ(people(), "1/2") << "with equal members, the match's team comes first";
    push<msg::msgs13709>("team_info { team_id: 5 team_type: 2 member_list { role_id: 1 } member_list { role_id: 2 } }");
    EXPECT_EQ(people(), "2/2") << "the room has more members";
    tap(scene(), "sceneUI.Recommend.fuben.bg5");
    // BuildRoomPanel belongs to the match. The tap must follow the team that the strip shows now,
    // and that is the tower's.
    EXPECT_EQ(scene().getDialog("BuildRoomPanel"), nullptr);
}

// The replay waits until the player has closed his dialogs.
TEST_F(HomeTest, TeamFightIsRequestedWhenDialogsAreClosed) {
    MenuScene& home = enter();
    Dialog& bag = *home.openDialog("Bag.DepotMainUI");
    push<msg::msgs12505>("team_info { team_id: 3 copy_id: 8 role_list { role_id: 1 } }");
    push<msg::msgs12504>("iswin: true during_time: 2 report_id_list: 5");
    // Looks through everything that was sent, so other messages before or after the request don't
    // matter.
    const auto isAskedFor = [this] {
        return std::ranges::count(link().sent, std::string("msgc10302"), &FakeLink::Sent::name) > 0;
    };
    // Four seconds are longer than the fight's during_time of 2, so only the open dialog can still
    // hold the request back.
    wait(4);
    EXPECT_FALSE(isAskedFor());
    bag.close();
    wait(1);
    EXPECT_TRUE(isAskedFor());
}

TEST_F(HomeTest, MissionStripShowsProgressOfMainMission) {
    enter();
    const auto shown = [this](const char* part) {
        return isShown(scene(), std::string("sceneUI.Recommend.main") + part);
    };
    const auto state = [this] { return textOf(scene(), "sceneUI.Recommend.main.state"); };
    EXPECT_FALSE(shown(""));
    // Of the two missions in the list, the strip shows 602. State 2 with 2 of 30 is a running
    // mission, and state 1 further down is a finished one.
    push<msg::msgs11900>("achievement { type: 1 progress_list { id: 602 num: 2 state: 2 } progress_list { id: 6 } }");
    wait(5);  // the announcement of the chapter is over
    EXPECT_EQ(textOf(scene(), "sceneUI.Recommend.main.text"), RoleMissionConfig::find(602)->des);
    EXPECT_EQ(state(), "2/30");
    EXPECT_FALSE(shown(".ready"));
    push<msg::msgs11901>("progress_list { type: 1 id: 602 num: 30 state: 1 }");
    EXPECT_EQ(state(), "<New9>已完成");
    EXPECT_TRUE(shown(".ready"));

    std::vector<bool> told;
    Ear ear;
    // The event tells whether the strip is open after the tap. Folding it sends a single false.
    ear.listen(task_switch_click, [&](bool visible) { told.push_back(visible); });
    tap(scene(), "sceneUI.Recommend.main.bg1");
    EXPECT_EQ(told, std::vector{false});
    EXPECT_FALSE(shown(".text"));
    push<msg::msgs11901>("progress_list { type: 1 id: 602 num: 31 state: 1 }");
    EXPECT_FALSE(shown(".ready"));  // a folded strip never glows
    // The tutorial unfolds the strip. The mission is still finished, so the glow that was held
    // back must return without a new message.
    GuideManager::instance().notifyObservers(&GuideObserver::showRecommend);
    EXPECT_TRUE(shown(".text"));
    EXPECT_TRUE(shown(".ready"));
}

TEST_F(HomeTest, MeritStripGlowsUntilAllBoxesAreClaimed) {
    enter();
    // Joins both texts of the strip into one string, with "!" at the end while it glows, so one
    // comparison covers all three parts.
    const auto shown = [this] {
        return textOf(scene(), "sceneUI.Recommend.gongxun.text_0") +
               textOf(scene(), "sceneUI.Recommend.gongxun.state") +
               (isShown(scene(), "sceneUI.Recommend.gongxun.ready") ? "!" : "");
    };
    const int max = AchieveManager::instance().getMaxGongXun();
    push<msg::msgs11900>("achievement { type: 7 gongxun_arg { gongxun: " + std::to_string(max) + " } }");
    // With the highest merit, all boxes can be claimed from the start. The strip is checked before
    // each claim, so it must glow until the last box is taken. After that, the text changes and
    // the "!" is missing.
    for (const auto& box : MeritoriousMissionBoxConfig::rows()) {
        EXPECT_EQ(shown(), "功勋值<New9>宝箱可领取!");
        reply<msg::msgs11908>("box_id: " + std::to_string(box.id));
    }
    EXPECT_EQ(shown(), "功勋任务已全部完成");
}

TEST_F(HomeTest, GuideSpeaksToNewPlayers) {
    enter();
    const auto speaks = [this] { return isShown(scene(), "sceneUI.people"); };
    // Sends the complete list of missions. Mission 1 is running in each of them, and the argument
    // adds the ones that the guide should speak about.
    const auto tell = [this](const std::string& states) {
        push<msg::msgs11900>("achievement { type: 1 progress_list { id: 1 state: 2 } " + states + " }");
    };
    tell("progress_list { id: 104 state: 2 }");
    wait(5);  // the announcement of the chapter is over
    EXPECT_TRUE(speaks());
    EXPECT_EQ(textOf(scene(), "sceneUI.people.content.text"), RoleMissionConfig::find(104)->guide.front());
    EXPECT_FALSE(isShown(scene(), "sceneUI.people.content.fresh"));
    tell("progress_list { id: 101 state: 2 }");
    const Node& speech = scene().need("sceneUI.people.content");  // the text has two lines
    EXPECT_LE(speech.need("text").getContentSize().height, speech.getContentSize().height);
    // Mission 103 is finished and its reward is waiting. The guide must speak about that first,
    // although 104 is still running and has a text of its own.
    tell("progress_list { id: 104 state: 2 } progress_list { id: 103 state: 1 }");
    EXPECT_EQ(textOf(scene(), "sceneUI.people.content.text"), Serialize::text("Home_taskReward"));
    tap(scene(), "sceneUI.people.content");
    ASSERT_NE(scene().getDialog("MainLineAchievePanel"), nullptr) << "this dialog contains the reward";
    needDialog("MainLineAchievePanel").close();
    wait(1);
    // The icon only closes the speech. The guide himself stays until the player has reached level
    // 21.
    tap(scene(), "sceneUI.people.icon");
    EXPECT_FALSE(isShown(scene(), "sceneUI.people.content"));
    push<msg::msgs10201>("type: 4 value: 21");
    EXPECT_FALSE(speaks());
}

TEST_F(HomeTest, BuildingSignsKeepTheirSizeWhenMapIsZoomed) {
    enter();
    Input& input = Application::instance().input();
    // The size on the screen is the map's scale times the sign's own scale. If the map shrinks to
    // 0.8, a sign must grow to 1.25 to keep a size of 1.
    const auto sizeOf = [this](int build) {
        return scene().need("m_csNode").getScale() *
               scene().need("m_csNode.menuView" + std::to_string(build)).getScale();
    };
    const float before = sizeOf(19);
    // Puts two fingers at the same distance left and right of x = 480. Both are sent before the
    // frame, so that the map sees them together. Their distance goes from 400 down to 240, which
    // is 0.6 of the start.
    const auto pinch = [&input, this](Input::Phase phase, float half) {
        input.push(phase, 0, {480 - half, 270});
        input.push(phase, 1, {480 + half, 270});
        frame();
    };
    pinch(Input::Phase::Began, 200);
    for (const float half : {180.f, 150.f, 120.f}) pinch(Input::Phase::Moved, half);
    pinch(Input::Phase::Ended, 120);
    EXPECT_LT(scene().need("m_csNode").getScale(), 0.9f);
    for (const int build : {1, 14, 19}) EXPECT_NEAR(sizeOf(build), before, 0.01f);
    // The names are hidden now, and the discs stand below the buildings.
    const auto middleOf = [this](const char* node) { return scene().need(node).worldBox().getCenterXY().x; };
    // Only x is compared, because the disc is below the building and so has another y.
    EXPECT_NEAR(middleOf("m_csNode.menuView1.m_csNode.title.levelbg"), middleOf("m_csNode.building1"), 1);
}
