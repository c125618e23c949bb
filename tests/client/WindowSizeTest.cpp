/*
 * Checks that screens rearrange themselves properly when the window's size changes.
 * expectSamePlaces() opens a screen twice, once at the usual size with a resize afterwards and
 * once at the new size, and compares the boxes of the visible nodes. The fixtures enter the home
 * scene, a fight or the war map for this. The other tests check what must survive a resize, such
 * as open dialogs, red dots, the map's zoom and the drawer. They leave the arrangement to the
 * scene and look nodes up again afterwards, because the home scene replaces its interface.
 */
#include <fmt/format.h>

#include <map>

#include "Battle/BattleLoadingScene.h"
#include "Home/MenuScene.h"
#include "LegionWar/LegionScene.h"
#include "RedDot/RedDotManager.h"
#include "Util/NodeUtil.h"
#include "platform/Random.h"
#include "proto/Achievement.pb.h"
#include "proto/Building.pb.h"
#include "proto/LegionMap.pb.h"
#include "proto/Mail.pb.h"
#include "proto/Player.pb.h"
#include "support/FightTest.h"
#include "support/WarTest.h"

// After a change of the window's size, all nodes must be where they would be if the screen had been opened at this
// size.

namespace {

// One size is much narrower than the usual one at the same height, the other is wider and lower,
// so both directions of a change are covered.
constexpr std::pair<int, int> kUsual{1280, 720}, kTall{600, 720}, kWide{1400, 500};

void resize(std::pair<int, int> size) { Application::instance().resize(size.first, size.second); }

// The boxes of all visible nodes on the screen, by path. The children with the same name are counted.
using Places = std::map<std::string, Rect>;
void readPlaces(const Node& node, const std::string& path, Places& places) {
    // An invisible node hides its whole subtree, so nothing below it is compared.
    if (!node.isVisible()) return;
    places[path] = node.worldBox();
    std::map<std::string, int> seen;
    for (const auto& child : node.getChildren()) {
        // Two children named "icon" become "icon#1" and "icon#2". Invisible children are counted
        // too, so hiding the first one doesn't rename the second.
        const std::string name = child->getName() + "#" + std::to_string(++seen[child->getName()]);
        readPlaces(*child, path + "." + name, places);
    }
}

bool isSame(const Rect& one, const Rect& other) {
    constexpr float kPulse = 3;  // some texts and buttons pulse
    // The largest of the four differences decides. 2.9 still passes, 3 doesn't.
    return std::max({std::abs(one.x - other.x), std::abs(one.y - other.y), std::abs(one.width - other.width),
                     std::abs(one.height - other.height)}) < kPulse;
}

// `open` opens a screen, at 1280x720 before the resize and at the new size. `find` returns the node to compare, or
// null.
void expectSamePlaces(const std::function<void()>& open, const std::function<Node*()>& find) {
    for (const auto& size : {kTall, kWide}) {
        SCOPED_TRACE(fmt::format("{}x{}", size.first, size.second));
        const auto read = [&](std::pair<int, int> before) {
            Places places;
            resize(before);
            // Both openings start from the same seed, so whatever is placed at random comes out
            // the same in both.
            randomSource().seed(1);
            open();
            // For the expected places, this is the size that the window already has. Both readings
            // still go through the same calls.
            resize(size);
            Application::instance().frame(1 / 60.f);
            if (const Node* screen = find()) readPlaces(*screen, screen->getName(), places);
            return places;
        };
        // The two readings run one after the other, and each opens the screen anew. The second
        // result is the measure for the first.
        const Places after = read(kUsual), expected = read(size);
        for (const auto& [path, box] : expected) {
            const auto found = after.find(path);
            if (found == after.end()) {
                ADD_FAILURE() << path << " is missing";
            } else if (!isSame(found->second, box)) {
                ADD_FAILURE() << path << " is at " << found->second.x << ", " << found->second.y << " instead of "
                              << box.x << ", " << box.y;
                break;  // usually, other nodes are wrong, too
            }
        }
        // The loop above finds nodes that are missing or misplaced. This one finds those that
        // exist only after a resize.
        for (const auto& [path, box] : after) EXPECT_TRUE(expected.contains(path)) << path << " is left over";
    }
    // The window is shared, so the next check has to find it at its usual size.
    resize(kUsual);
}

class HomeSizeTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        push<msg::msgs10200>("id: 1 name: '刘备' level: 60 gold: 1000000 diamond: 500");
        push<msg::msgs11500>(
            "building_list { id: 1 type: 1 index: 1 level: 5 } building_list { id: 4 type: 3 index: 1 level: 3 }"
            "queue_list { index: 1 start_time: -1 end_time: -1 }");
    }
    MenuScene& enter() {
        switchScene<MenuScene>();
        wait(0.2f);
        push<msg::msgs11900>();
        wait(2);
        // The cast to a reference throws if another scene is on the screen, so a failed change of
        // scene is noticed here.
        return dynamic_cast<MenuScene&>(scene());
    }
};

class FightSizeTest : public FightTest {
protected:
    void enter() {
        // A fight of one round with one blow is enough to fill the scene with heroes of both
        // sides.
        const auto duel = report(
            card(kGuanYu, 1) + card(kZhangFei, 2), card(kCaoCao, 1) + card(kWall, 7),
            "fight { round: 1 " + action(kFriends, kGuanYu, 60, "skill_id: 1 " + hit(kFoes, kCaoCao, 500, 500)) + "}");
        switchScene<BattleLoadingScene>({.report = std::make_shared<const msg::MSGReport>(duel)});
        wait(1);
    }
};

class WarSizeTest : public WarTest {};

// Counts the taps on its mask.
class MaskedDialog : public Dialog {
public:
    MaskedDialog() { fileName = "UI/ConfirmPanel"; }
    int taps = 0;

protected:
    void onTouchMask(const Touch&) override { ++taps; }
};

}  // namespace

TEST_F(HomeSizeTest, HomeFollowsWindow) {
    // g_scene is read only when the places are read, because enter() puts a new scene there each
    // time.
    expectSamePlaces([this] { enter(); }, [] { return g_scene; });
}

TEST_F(FightSizeTest, FightFollowsWindow) {
    expectSamePlaces([this] { enter(); }, [] { return g_scene; });
}

TEST_F(WarSizeTest, WarMapOverlayFollowsWindow) {
    war().setShowHelpWhenEnterMap(false);
    expectSamePlaces(
        [this] {
            switchScene<LegionScene>();
            wait(3);
        },
        [] {
            Node* overlay = g_scene->find("sceneUI");
            overlay->need("smallmap.map").setVisible(false);  // shows which part of the map is visible
            return overlay;
        });
}

TEST_F(HomeSizeTest, MaskCoversCornersAfterResize) {
    auto& dialog = scene().openDialog<MaskedDialog>();
    wait(1);
    // The usual size comes last, so the window is left as it was found.
    for (const auto& size : {kTall, kWide, kUsual}) {
        resize(size);
        dialog.taps = 0;
        const Size screen = Application::instance().visibleSize();
        // Two columns and two rows, each one unit inside the edge, give the four corners and so
        // four taps. A mask that kept its old size would miss some of them.
        for (const float x : {1.f, screen.width - 1}) {
            for (const float y : {1.f, screen.height - 1}) tapAt({x, y});
        }
        EXPECT_EQ(dialog.taps, 4) << size.first;
    }
}

TEST_F(HomeSizeTest, DialogStaysOpenWhenHomeIsArrangedAgain) {
    push<msg::msgs11001>("mail_list { id: 2 title: '新' state: 0 }");
    RedDotManager::instance().initRedDots();
    MenuScene& home = enter();
    auto& dialog = scene().openDialog<MaskedDialog>();
    wait(1);
    // The icon is looked up on each call, because a resize replaces the interface and a stored
    // reference would belong to the old one.
    const auto mail = [&]() -> const Node& { return home.need("sceneUI.res_info.email"); };
    ASSERT_TRUE(hasRedDot(mail()));
    const Node* before = &home.need("sceneUI");
    for (const auto& size : {kTall, kWide}) {
        resize(size);
        wait(0.5f);
        // exchange() returns the old interface and stores the new one in `before`. The second
        // argument is passed by reference and compared afterwards, so this compares old with new,
        // and `before` is ready for the next size.
        EXPECT_NE(std::exchange(before, &home.need("sceneUI")), before);
        EXPECT_EQ(home.getTopDialog(), &dialog);
        EXPECT_TRUE(hasRedDot(mail()));
        dialog.taps = 0;
        // The tap goes to the place of the new mail icon. It has to land on the dialog's mask.
        tapAt(mail().worldBox().getCenterXY());
        EXPECT_EQ(dialog.taps, 1) << "the dialog is above the new interface";
    }
}

// In a wide window, the map has to be larger to cover the screen.
TEST_F(HomeSizeTest, HomeMapIsZoomedOutAgainAfterWideWindow) {
    constexpr float kZoomedOut = 0.4f;
    Node& map = enter().need("m_csNode");
    map.setScale(kZoomedOut);
    resize(kWide);
    EXPECT_GT(map.getScale(), kZoomedOut);
    resize(kUsual);
    // The comparison is exact: the player's own zoom has to come back, not the larger one that the
    // wide window needed.
    EXPECT_EQ(map.getScale(), kZoomedOut);
}

TEST_F(HomeSizeTest, DrawerOfActivitiesStaysOpenWhenHomeIsArrangedAgain) {
    GamePlayer::instance().setLevel(60);
    MenuScene& home = enter();
    // The arrow is turned to a negative angle while the drawer is open. It is looked up each time,
    // since the interface is replaced.
    const auto isOpen = [&] { return home.need("sceneUI.huodong_button.arrow").getRotation() < 0; };
    tap(home, "sceneUI.huodong_button");
    wait(0.5f);
    ASSERT_TRUE(isOpen());
    for (const auto& size : {kTall, kWide}) {
        resize(size);
        wait(0.5f);
        EXPECT_TRUE(isOpen()) << size.first;
    }
}

TEST_F(HomeSizeTest, EveryDialogFollowsWindow) {
    // Explanations and menus beside a node close. The cards of new heroes are visible only for seconds.
    constexpr std::string_view kLeave[] = {"HelpTips", "ItemTips", "MemberControlPanel", "RecruitView"};
    // The dialogs come from the registry, so a newly registered one is tested without a change
    // here. Each has to open without an argument, or be listed in kLeave by its class name.
    for (const Registry::Entry* entry : Registry::all(Registry::Kind::Dialog)) {
        if (std::ranges::count(kLeave, entry->className) > 0) continue;
        SCOPED_TRACE(entry->path);
        expectSamePlaces(
            [&] {
                // This runs four times for each dialog, twice for each size, so the copy from the
                // run before has to be closed first.
                scene().closeAllDialog();
                wait(0.5f);
                scene().openDialog(entry->path);
                wait(1);
            },
            [&]() -> Node* { return g_scene->getDialog(entry->className); });
        scene().closeAllDialog();
        wait(0.5f);
    }
}
