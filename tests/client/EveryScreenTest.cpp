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

// Everything that a table, the tutorial or a button can open does open, works for a while and goes again. New screens
// join by being registered.

namespace {
// Those whose buttons need what the dialog is about, which it isn't told here.
bool isBare(std::string_view dialog) {
    constexpr std::string_view kBare[] = {
        "ItemSellUI",        "ItemSynthesizeUI",  "ItemUseUI",
        "ReportDetailPanel", "GeneralStorePanel", "LegionCityConstructePanel",
        "CrusadeHeroPanel",  "FamilyPanel"};  // the first time its invitation lies over it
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
        // Some close themselves when there is nothing to show.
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

TEST_F(GameTest, EscapeLeavesEveryDialogAndAcceptsNothing) {
    constexpr std::string_view kEndByThemselves[] = {"BattleLoadingView", "RecruitView"};
    constexpr std::string_view kOnlyWay[] = {"LoginUI", "ReloginUI"};
    constexpr std::string_view kHarmless[] = {"msgc10432", "msgc11202"};  // asks for news, refuses an invitation
    GamePlayer::instance().setLevel(80);
    for (const Registry::Entry* entry : Registry::all(Registry::Kind::Dialog)) {
        SCOPED_TRACE(entry->path);
        const auto isAmong = [entry](const auto& names) { return std::ranges::count(names, entry->className) > 0; };
        if (isAmong(kEndByThemselves)) continue;
        Dialog* dialog = scene().openDialog(entry->path);
        wait(1);
        scene().unlockTouch();  // some wait for a reply
        // It may hurry a motion first, or close what lies over the dialog.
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
        if (scene().getName() == "MenuScene") switchScene("GameScene");  // it led home
        wait(1);
        scene().closeAllDialog();
        wait(0.5f);
    }
}

// What can't be done yet is grey, and says why.
class GreyButtonTest : public GameTest {
protected:
    void checkGrey(const Dialog& dialog, size_t tab) {
        const Button* grey = findGrey(dialog);
        // These two say nothing on purpose.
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
        EXPECT_TRUE(isTold || countDialogs(scene()) != dialogs) << "nothing is said by " << word << " of tab " << tab;
    }
};

TEST_F(GreyButtonTest, AGreyButtonAnswers) {
    constexpr std::string_view kWithoutTarget[] = {"LegionEmbattlePanel", "RescuEmbattlePanel"};
    GamePlayer::instance().setLevel(80);
    for (const Registry::Entry* entry : Registry::all(Registry::Kind::Dialog)) {
        SCOPED_TRACE(entry->path);
        if (std::ranges::count(kWithoutTarget, entry->className) > 0) continue;
        Dialog* dialog = scene().openDialog(entry->path);
        wait(1);
        // Its first page, then each tab: a tap may replace the buttons, so they are looked for again.
        for (size_t tab = 0; scene().getDialog(entry->className); ++tab) {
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

TEST_F(GameTest, EveryViewEntersAndLeaves) {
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

TEST_F(GameTest, EverySceneEntersAndLeaves) {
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
            EXPECT_EQ(std::ranges::count(Tables::names(), name), 0) << file << " is not for the server alone";
        } else {
            EXPECT_EQ(std::ranges::count(Tables::names(), name), 1) << "nobody reads " << file << ": no REGISTER_TABLE";
        }
    }
}
