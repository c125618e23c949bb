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

constexpr std::pair<int, int> kUsual{1280, 720}, kTall{600, 720}, kWide{1400, 500};

void resize(std::pair<int, int> size) { Application::instance().resize(size.first, size.second); }

// The positions and sizes of all visible nodes, by path. Nodes without a name are counted.
using Places = std::map<std::string, std::string>;
void readPlaces(const Node& node, const std::string& path, Places& places) {
    if (!node.isVisible()) return;
    const Rect box = node.worldBox();
    places[path] = fmt::format("{:.0f} {:.0f}, {:.0f} x {:.0f}", std::round(box.x) + 0.f, std::round(box.y) + 0.f,
                               box.width, box.height);
    std::map<std::string, int> seen;
    for (const auto& child : node.getChildren()) {
        const std::string name = child->getName() + "#" + std::to_string(++seen[child->getName()]);
        readPlaces(*child, path + "." + name, places);
    }
}

// `open` opens a screen and returns its topmost node. It runs at 1280x720 before the resize, and at the new size.
template <class Open>
void expectSamePlaces(const Open& open) {
    for (const auto& size : {kTall, kWide}) {
        SCOPED_TRACE(fmt::format("{}x{}", size.first, size.second));
        const auto read = [&](std::pair<int, int> before) {
            Places places;
            resize(before);
            randomSource().seed(1);
            const Node* screen = open();
            if (!screen) return places;
            resize(size);
            Application::instance().frame(1 / 60.f);
            readPlaces(*screen, screen->getName(), places);
            return places;
        };
        const Places after = read(kUsual), expected = read(size);
        int wrong = 0;
        constexpr int kTold = 6;
        for (const auto& [path, place] : expected) {
            const auto found = after.find(path);
            if (found != after.end() && found->second == place) continue;
            if (++wrong <= kTold)
                ADD_FAILURE() << path << ": " << (found == after.end() ? "missing" : found->second) << " instead of "
                              << place;
        }
        EXPECT_EQ(after.size(), expected.size());
    }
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
        return dynamic_cast<MenuScene&>(scene());
    }
};

class FightSizeTest : public FightTest {
protected:
    Node* enter() {
        const auto duel = report(
            card(kGuanYu, 1) + card(kZhangFei, 2), card(kCaoCao, 1) + card(kWall, 7),
            "fight { round: 1 " + action(kFriends, kGuanYu, 60, "skill_id: 1 " + hit(kFoes, kCaoCao, 500, 500)) + "}");
        switchScene<BattleLoadingScene>({.report = std::make_shared<const msg::MSGReport>(duel)});
        wait(1);
        return &scene();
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
    expectSamePlaces([this] { return &enter().need("sceneUI"); });
}

TEST_F(FightSizeTest, FightFollowsWindow) {
    expectSamePlaces([this] { return enter(); });
}

TEST_F(WarSizeTest, WarMapOverlayFollowsWindow) {
    war().setShowHelpWhenEnterMap(false);
    expectSamePlaces([this] {
        switchScene<LegionScene>();
        wait(3);
        return &scene().need("sceneUI");
    });
}

TEST_F(HomeSizeTest, MaskCoversCornersAfterResize) {
    auto& dialog = scene().openDialog<MaskedDialog>();
    wait(1);
    for (const auto& size : {kTall, kWide, kUsual}) {
        resize(size);
        dialog.taps = 0;
        const Size screen = Application::instance().visibleSize();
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
    const auto mail = [&]() -> const Node& { return home.need("sceneUI.res_info.email"); };
    ASSERT_TRUE(hasRedDot(mail()));
    const Node* before = &home.need("sceneUI");
    for (const auto& size : {kTall, kWide}) {
        resize(size);
        wait(0.5f);
        EXPECT_NE(std::exchange(before, &home.need("sceneUI")), before);
        EXPECT_EQ(home.getTopDialog(), &dialog);
        EXPECT_TRUE(hasRedDot(mail()));
        dialog.taps = 0;
        tapAt(mail().worldBox().getCenterXY());
        EXPECT_EQ(dialog.taps, 1) << "the dialog is above the new interface";
    }
}

TEST_F(HomeSizeTest, EveryDialogFollowsWindow) {
    for (const Registry::Entry* entry : Registry::all(Registry::Kind::Dialog)) {
        SCOPED_TRACE(entry->path);
        expectSamePlaces([&]() -> Node* {
            scene().closeAllDialog();
            wait(0.5f);
            scene().openDialog(entry->path);
            wait(1);
            return scene().getDialog(entry->className);
        });
        scene().closeAllDialog();
        wait(0.5f);
    }
}
