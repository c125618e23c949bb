#include <algorithm>
#include <filesystem>
#include <nlohmann/json.hpp>

#include "Metadatas/Table.h"
#include "Player/GamePlayer.h"
#include "Registry.h"
#include "platform/Application.h"
#include "platform/Files.h"
#include "platform/LayoutCheck.h"
#include "platform/Widgets.h"
#include "support/GameTest.h"

// These tests open and close every registered dialog, view and scene, and load every table. So they cover new features
// without changes.

namespace {
// True for dialogs whose buttons can't be tapped in this test. Most of them need arguments, and the test opens dialogs
// without arguments.
bool isBare(std::string_view dialog) {
    constexpr std::string_view kBare[] = {
        "ItemSellUI",        "ItemSynthesizeUI",  "ItemUseUI",
        "ReportDetailPanel", "GeneralStorePanel", "LegionCityConstructePanel",
        "CrusadeHeroPanel",  "FamilyPanel"};  // FamilyPanel: before the player's first legion, another dialog covers it
    return std::ranges::count(kBare, dialog) > 0;
}

const Button* findGrey(const Node& node) {
    if (!node.isVisible()) return nullptr;
    if (const auto* button = dynamic_cast<const Button*>(&node)) return button->looksEnabled() ? nullptr : button;
    for (const auto& child : node.getChildren()) {
        if (const Button* found = findGrey(*child)) return found;
    }
    return nullptr;
}

void collectTabs(const Node& node, std::vector<const TabButton*>& tabs) {
    if (!node.isVisible()) return;
    if (const auto* tab = dynamic_cast<const TabButton*>(&node)) tabs.push_back(tab);
    for (const auto& child : node.getChildren()) collectTabs(*child, tabs);
}

int countDialogs(const Node& node) {
    int count = dynamic_cast<const Dialog*>(&node) ? 1 : 0;
    for (const auto& child : node.getChildren()) count += countDialogs(*child);
    return count;
}
}  // namespace

TEST_F(GameTest, EveryDialogOpensAndCloses) {
    for (const Registry::Entry* entry : Registry::all(Registry::Kind::Dialog)) {
        SCOPED_TRACE(entry->path);
        Dialog* dialog = scene().openDialog(entry->path);
        ASSERT_NE(dialog, nullptr);
        wait(1);
        // Some dialogs close themselves if there is nothing to show.
        if (scene().getDialog(entry->className)) {
            if (!isBare(entry->className)) {
                for (const std::string& deaf : findUntappableButtons(*dialog)) ADD_FAILURE() << deaf;
            }
            dialog->close();
            wait(1);
        }
        EXPECT_EQ(scene().getDialog(entry->className), nullptr);
        scene().closeAllDialog();
        wait(0.5f);
    }
}

TEST_F(GameTest, EscapeClosesEveryDialogWithoutAccepting) {
    constexpr std::string_view kEndByThemselves[] = {"BattleLoadingView", "RecruitView"};
    constexpr std::string_view kOnlyWay[] = {"LoginUI", "ReloginUI"};
    constexpr std::string_view kHarmless[] = {"msgc10432", "msgc11202"};  // asks for data, refuses an invitation
    GamePlayer::instance().setLevel(80);
    for (const Registry::Entry* entry : Registry::all(Registry::Kind::Dialog)) {
        SCOPED_TRACE(entry->path);
        const auto isAmong = [entry](const auto& names) { return std::ranges::count(names, entry->className) > 0; };
        if (isAmong(kEndByThemselves)) continue;
        Dialog* dialog = scene().openDialog(entry->path);
        wait(1);
        scene().unlockTouch();  // some dialogs lock touches until a reply arrives
        // Escape may first shorten an animation or close something above the dialog.
        constexpr int kMax = 3;
        for (int press = 0; press < kMax && scene().getDialog(entry->className); ++press) {
            link().sent.clear();
            scene().leaveTopDialog();
            for (const auto& sent : link().sent) EXPECT_EQ(std::ranges::count(kHarmless, sent.name), 1) << sent.name;
            wait(0.8f);
        }
        const bool isThere = scene().getDialog(entry->className);
        EXPECT_EQ(isThere, isAmong(kOnlyWay));
        if (isThere) dialog->close();
        if (scene().getName() == "MenuScene") switchScene("GameScene");  // the dialog returned to the home screen
        wait(1);
        scene().closeAllDialog();
        wait(0.5f);
    }
}

// A button for something that isn't possible yet is grey, and a tap on the button shows the reason.
class GreyButtonTest : public GameTest {
protected:
    void checkGrey(const Dialog& dialog, size_t tab) {
        const Button* grey = findGrey(dialog);
        // The test doesn't check these two pages.
        constexpr std::string_view kSilent[] = {"ArmyTacticalView", "DrumTab"};
        const std::string path = grey ? grey->getPath() : "";
        if (std::ranges::any_of(kSilent, [&](std::string_view page) { return path.find(page) != std::string::npos; }))
            return;
        if (!grey || findTouched(scene(), grey->worldBox().getCenterXY(), *grey) != grey) return;
        while (!tips().empty()) wait(0.5f);
        link().sent.clear();
        const std::string word = grey->getString();
        const int dialogs = countDialogs(scene());
        tapAt(grey->worldBox().getCenterXY());
        const bool isTold = !tips().empty() || !link().sent.empty();
        wait(0.5f);
        EXPECT_TRUE(isTold || countDialogs(scene()) != dialogs)
            << "no reason is shown by the button " << word << " of tab " << tab;
    }
};

TEST_F(GreyButtonTest, TapOnGreyButtonShowsReason) {
    constexpr std::string_view kWithoutTarget[] = {"LegionEmbattlePanel", "RescuEmbattlePanel"};
    GamePlayer::instance().setLevel(80);
    for (const Registry::Entry* entry : Registry::all(Registry::Kind::Dialog)) {
        SCOPED_TRACE(entry->path);
        if (std::ranges::count(kWithoutTarget, entry->className) > 0) continue;
        Dialog* dialog = scene().openDialog(entry->path);
        wait(1);
        // Checks the first page and then each tab. A tap can replace the buttons, so the test looks for them again.
        for (size_t tab = 0; scene().getDialog(entry->className); ++tab) {
            scene().unlockTouch();  // ends the wait for the replies to requests that the dialog has sent
            std::vector<const TabButton*> tabs;
            collectTabs(*dialog, tabs);
            if (tab > 0 && tab <= tabs.size()) {
                tapAt(tabs[tab - 1]->worldBox().getCenterXY());
                wait(0.7f);
            }
            if (tab > tabs.size()) break;
            if (scene().getTopDialog() == dialog) checkGrey(*dialog, tab);
        }
        if (scene().getDialog(entry->className)) dialog->close();
        scene().closeAllDialog();
        wait(0.5f);
    }
}

TEST_F(GameTest, EveryViewCanBeAddedAndRemoved) {
    for (const Registry::Entry* entry : Registry::all(Registry::Kind::View)) {
        SCOPED_TRACE(entry->path);
        const auto view = entry->make(nullptr);
        for (int i = 0; i < 2; ++i) {
            scene().addChild(view);
            wait(0.3f);
            view->removeFromParent();
            frame();
        }
    }
}

TEST_F(GameTest, EverySceneOpensAndCloses) {
    for (const Registry::Entry* entry : Registry::all(Registry::Kind::Scene)) {
        SCOPED_TRACE(entry->path);
        switchScene(entry->path);
        wait(1);
        ASSERT_NE(g_scene, nullptr);
    }
}

TEST_F(GameTest, EveryTableLoads) {
    ASSERT_FALSE(Tables::names().empty());
    for (const std::string& name : Tables::names()) {
        SCOPED_TRACE(name);
        EXPECT_GT(Tables::load(name), 0u);
    }
    for (const std::string& file : Files::list("tables")) {
        const nlohmann::json table = nlohmann::json::parse(*Files::read(file));
        if (!table.contains("rows")) continue;
        const std::string name = std::filesystem::path(file).stem();
        if (table.value("server", false)) {
            EXPECT_EQ(std::ranges::count(Tables::names(), name), 0)
                << file << " says \"server\": true, but the client reads it";
        } else {
            EXPECT_EQ(std::ranges::count(Tables::names(), name), 1) << "no REGISTER_TABLE for " << file;
        }
    }
}
