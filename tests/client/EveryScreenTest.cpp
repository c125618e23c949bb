#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <nlohmann/json.hpp>
#include <regex>

#include "Beasts/GameBeast.h"
#include "Elements/Marks.h"
#include "Figures/SkillCell.h"
#include "Figures/Warlord.h"
#include "Hero/HeroDisplay.h"
#include "Item/ItemNode.h"
#include "Looks/LookPictures.h"
#include "Looks/PlayerPictures.h"
#include "Match/MatchTier.h"
#include "Metadatas/Table.h"
#include "Nobility/NobilityNode.h"
#include "Player/GamePlayer.h"
#include "Registry.h"
#include "Troops/TroopStand.h"
#include "platform/Application.h"
#include "platform/Files.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/LayoutCheck.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "proto/Bag.pb.h"
#include "proto/Hero.pb.h"
#include "proto/Player.pb.h"
#include "shared/contests/MatchingConfig.h"
#include "shared/heroes/ArmTables.h"
#include "shared/heroes/BeastTables.h"
#include "shared/heroes/FabaoTables.h"
#include "shared/heroes/FabaoUtil.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroUtil.h"
#include "shared/heroes/RefineTables.h"
#include "shared/items/ItemConfig.h"
#include "shared/legion/RatingTables.h"
#include "shared/lord/AppearanceTables.h"
#include "shared/lord/PlayerAttr.h"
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

// A lord who owns all heroes, and some of each item and currency.
class RichLordTest : public GameTest {
protected:
    using Texts = std::map<std::string, std::string>;  // by path

    void SetUp() override {
        GameTest::SetUp();
        push<msg::msgs10200>("id: 1 name: 'me' level: 60");
        std::string cards;
        for (const HeroConfig& row : HeroConfig::rows()) {
            const std::string id = std::to_string(row.id);
            if (row.country > 0) cards += "hero_list { id: 70" + id + " type_id: " + id + " level: 30 starLv: 5 } ";
        }
        push<msg::msgs10400>(cards);
        push<msg::msgs10420>();
    }
    // Sets the count of each item and currency.
    void own(int count) {
        const std::string num = std::to_string(count);
        std::string values, items;
        for (const ItemConfig& row : ItemConfig::rows()) {
            const std::string id = std::to_string(row.id);
            if (const auto attr = attrOfCurrency(row.id))
                values += "type: " + std::to_string(static_cast<int>(*attr)) + " value: " + num + " ";
            else if (row.itype != ItemCommonType::kGameRes)
                items += "bag_item_list { id: " + id + " type_id: " + id + " num: " + num + " } ";
        }
        push<msg::msgs10201>(values);
        push<msg::msgs10601>(items);
    }
    void collectButtons(Node& node, std::vector<Button*>& buttons) {
        if (!node.isVisible()) return;
        auto* button = dynamic_cast<Button*>(&node);
        if (button && findTouched(scene(), button->worldBox().getCenterXY(), *button) == button)
            buttons.push_back(button);
        for (const auto& child : node.getChildren()) collectButtons(*child, buttons);
    }
    void checkEffect(Button& button) {
        const std::string path = button.getPath(), before = scene().getName();
        const Vec place = button.worldBox().getCenterXY();
        const DialogOwner& owner = dialogOwnerOf(button);
        while (!tips().empty()) wait(0.5f);
        Texts old, now;
        collectTexts(scene(), old);
        link().sent.clear();
        tapAt(place);
        const bool isTold = !link().sent.empty() || !tips().empty();
        wait(0.5f);
        collectTexts(scene(), now);
        EXPECT_TRUE(isTold || old != now) << path;
        std::vector<Button*> buttons;
        collectButtons(scene(), buttons);
        for (Button* next : buttons) {
            const Node* price = next->find("price");
            const bool pays = (price && price->isVisible()) || next->getName() == "ok";
            EXPECT_FALSE(pays && next->worldBox().isContainsPoint(place) && &dialogOwnerOf(*next) != &owner &&
                         !Application::instance().input().isIgnored(scene(), place))
                << path << ": a second click presses " << next->getPath();
        }
        if (scene().getName() != before) switchScene("GameScene");
    }
    static void collectTexts(const Node& node, Texts& texts) {
        if (!node.isVisible()) return;
        if (const auto* label = dynamic_cast<const Label*>(&node)) texts[label->getPath()] += label->getString() + " ";
        for (const auto& child : node.getChildren()) collectTexts(*child, texts);
    }
    static void collectBoxes(const Node& node, Texts& boxes) {
        if (!node.isVisible()) return;
        const Rect box = node.worldBox();
        boxes[node.getPath()] += fmt::format("{:.0f} {:.0f} {:.0f} {:.0f}, ", box.x, box.y, box.width, box.height);
        if (dynamic_cast<const Warlord*>(&node)) return;  // the final picture of a boss has the shape of a card
        if (dynamic_cast<const Badge*>(&node)) return;    // a final picture of a small badge has halberds, too
        for (const auto& child : node.getChildren()) collectBoxes(*child, boxes);
    }
    // Opens each dialog, view and scene, and returns the boxes of all nodes.
    Texts openAll() {
        Texts boxes;
        for (const Registry::Entry* entry : Registry::all(Registry::Kind::Dialog)) {
            scene().openDialog(entry->path);
            wait(1);
            if (const Dialog* dialog = scene().getDialog(entry->className)) collectBoxes(*dialog, boxes);
            scene().closeAllDialog();
            wait(0.5f);
        }
        for (const Registry::Entry* entry : Registry::all(Registry::Kind::View)) {
            const auto view = entry->make(nullptr);
            scene().addChild(view);
            wait(0.3f);
            collectBoxes(*view, boxes);
            view->removeFromParent();
        }
        for (const Registry::Entry* entry : Registry::all(Registry::Kind::Scene)) {
            switchScene(entry->path);
            wait(1);
            collectBoxes(scene(), boxes);
        }
        switchScene("GameScene");
        return boxes;
    }
    // Asks for the pictures of all items, heroes, troops, skills, towns, lords, titles and badges, and for those that
    // files of the game name. Many of them aren't visible when a screen opens.
    static void askForPictures() {
        for (const ItemConfig& row : ItemConfig::rows()) create<ItemNode>(row.id, std::nullopt);
        for (const HeroConfig& row : HeroConfig::rows()) {
            if (row.country == 0) continue;  // the city wall, which has the card of a hero
            Sprite card, head;
            card.setFixedSize({230, 358});
            head.setFixedSize({186, 186});  // as large as a boss in the boss hall
            showHeroPicture(card, row, 0);
            showHeroPortrait(head, row.id);
        }
        for (const ArmDetailsConfig& row : ArmDetailsConfig::rows()) TroopStand().show(TroopStand::infoOf(row));
        const auto cell = create<SkillCell>();
        const auto showSkill = [&cell](const std::string& name, int icon) {
            if (icon > 0) cell->show(name, Quality::kOrange, getSkillIcon(icon));
        };
        for (const ArmDetailsConfig& row : ArmDetailsConfig::rows()) showSkill(row.arm_skill_name, row.arm_skill_icon);
        for (const StarUpConfig& row : StarUpConfig::rows()) showSkill(row.name, row.icon);
        for (const RefinementSkillTypeConfig& row : RefinementSkillTypeConfig::rows()) showSkill(row.name, row.icon_id);
        for (const MagicWeaponStartConfig& row : MagicWeaponStartConfig::rows())
            showSkill(FabaoUtil::getSkillName(row.skill), row.skill_icon);
        for (const MythicalAnimalsStarConfig& row : MythicalAnimalsStarConfig::rows())
            showSkill(GameBeastStar(row).getSkillDes().first, row.skill_icon);
        for (int level = 1; level <= 5; ++level) {
            Art::Picture town = getCityPicture(kDefaultSkin, level, "");
            town.scale = 2.6f;
            Art::texture(town);
        }
        for (int portrait = 1; portrait <= 102; ++portrait) {
            if (!Art::exists("lord-" + std::to_string(portrait))) continue;
            Sprite head;
            head.setFixedSize({148, 148});  // as large as in 换装
            setPlayerIconNodeImage(head, portrait, "");
            Art::texture(getPlayerFigure(portrait, 1.3f));
        }
        const auto seal = Layout::load("MenuScene/NodeUI/KingWayNobilityNode");
        seal->need("icon").setContentSize({220, 242});  // as after a promotion
        for (const NobilityTitleConfig& row : NobilityTitleConfig::rows()) showNobility(*seal, row);
        Badge badge;
        for (int tier = 1; tier <= kMaxMatchRankLv; ++tier) MatchTier::showBadge(badge, tier);
        for (const LegionRankScoreConfig& row : LegionRankScoreConfig::rows())
            badge.show(row.tier(), row.character(), row.icon);
        const auto stage = std::make_shared<Node>();
        for (const TitleConfig& row : TitleConfig::rows()) showLook(*stage, PlayerEffectType::title, row.id);
        std::vector<std::string> files = Files::list("tables");
        files.emplace_back("art/drawings.json");
        static const std::regex kPicture("\"([^\"*]+\\.(png|jpg))\"");
        for (const std::string& file : files) {
            const std::string text = Files::read(file).value_or("");
            for (std::sregex_iterator name(text.begin(), text.end(), kPicture), end; name != end; ++name)
                pictureOf((*name)[1]);
        }
    }
    // Opens a dialog, sets the counts once or twice, and returns what the dialog then shows.
    Texts textsAfter(const Registry::Entry& dialog, const std::vector<int>& counts) {
        Texts texts;
        own(counts.front());
        scene().openDialog(dialog.path);
        wait(1);
        own(counts.back());
        wait(1.1f);  // some dialogs refresh their numbers once per second
        if (const Dialog* open = scene().getDialog(dialog.className)) collectTexts(*open, texts);
        scene().closeAllDialog();
        wait(0.5f);
        return texts;
    }
};

// Items and currencies can change while a dialog is open, for example because of a purchase in another dialog.
TEST_F(RichLordTest, OpenDialogShowsSameNumbersAsNewOne) {
    // Nothing can change while the player chooses an item or a number. RegisterUI suggests a new name each time.
    constexpr std::string_view kFixed[] = {"PropChoosePanel", "EquipChoosePanel", "ItemBuyPanel", "UsePlanPanel",
                                           "RegisterUI"};
    for (const Registry::Entry* entry : Registry::all(Registry::Kind::Dialog)) {
        if (std::ranges::count(kFixed, entry->className) > 0) continue;
        const Texts changed = textsAfter(*entry, {60, 7000}), anew = textsAfter(*entry, {7000});
        for (const auto& [path, text] : changed) {
            if (const auto now = anew.find(path); now != anew.end()) EXPECT_EQ(text, now->second) << path;
        }
    }
}

// The first round saves the drawings of missing pictures as templates. In the second round, these are the final
// pictures. The environment variable TEMPLATES sets the folder and keeps the templates, also of rarer pictures, for
// artists.
TEST_F(RichLordTest, FinalPicturesMoveNothing) {
    const std::vector<std::string> usual = Files::searchPaths();
    const bool isForArtists = std::getenv("TEMPLATES");
    const std::string temporary = std::filesystem::temp_directory_path() / ("warlords-" + std::to_string(getpid()));
    setenv("TEMPLATES", temporary.c_str(), 0);
    const std::string folder = std::getenv("TEMPLATES");
    own(60);
    const Texts drawn = openAll();
    if (isForArtists) askForPictures();
    std::vector<std::string> folders = usual;
    folders.insert(folders.begin(), folder);
    Files::setSearchPaths(folders);
    TextureCache::removeUnused();
    Texts final = openAll();
    for (const auto& [path, boxes] : drawn) EXPECT_EQ(boxes, final[path]) << path;
    Files::setSearchPaths(usual);
    TextureCache::removeUnused();
    if (isForArtists) return;
    unsetenv("TEMPLATES");
    std::filesystem::remove_all(folder);
}

// A tap sends a request, shows a tip, or changes a text on the screen. If it asks before a payment, a second tap
// at the same place doesn't confirm it.
TEST_F(RichLordTest, EveryButtonHasEffect) {
    // Without arguments or the server's data, some buttons of these dialogs do nothing.
    constexpr std::string_view kBare[] = {"MainLineAchievePanel",
                                          "TaskContendBoxItemInfoPanel",
                                          "ActivityAssassinsPanel",
                                          "ActivitySeparatedPanel",
                                          "ItemBuyPanel",
                                          "BetsBuyPanel",
                                          "RecyclePreviewPanel",
                                          "EquipTips",
                                          "BossEmbattlePanel",
                                          "FamilyJoinRequestPanel",
                                          "FamilyWarShopPanel",
                                          "MythicalAnimalsItemInfoPanel",
                                          "HeroSetCollocationPanel",
                                          "BoxDescPanel",
                                          "BuildRoomPanel",
                                          "DecreeTaskItemGetPanel",
                                          "OfficialPersonPanel",
                                          "RuneResetPanel",
                                          "RuneSkillPanel",
                                          "StoreLegionWarPanel",
                                          "BuildLvUpPanel"};
    // These copy a text or restart the client.
    constexpr std::string_view kOther[] = {"TouristAccountTips", "LoginUI", "ReloginUI", "SettingPanel"};
    own(7000);
    for (const Registry::Entry* entry : Registry::all(Registry::Kind::Dialog)) {
        const auto isAmong = [entry](const auto& names) { return std::ranges::count(names, entry->className) > 0; };
        if (isAmong(kBare) || isAmong(kOther)) continue;
        for (size_t number = 0, count = 1; number < count; ++number) {
            scene().openDialog(entry->path);
            wait(1);
            scene().unlockTouch();  // ends the wait for the replies to requests that the dialog has sent
            std::vector<Button*> buttons;
            if (Dialog* dialog = scene().getDialog(entry->className)) collectButtons(*dialog, buttons);
            count = buttons.size();
            if (number < count) checkEffect(*buttons[number]);
            scene().unlockTouch();
            scene().closeAllDialog();
            wait(0.5f);
        }
    }
}

TEST_F(GameTest, ScreenForTypingHasCursorFromStart) {
    Input& keys = Application::instance().input();
    const auto check = [&] {
        wait(0.5f);
        ASSERT_NE(keys.focus(), nullptr);
        EXPECT_FALSE(keys.key("Escape", true)) << "Escape must close the dialog at once";
        keys.text("刘");
        EXPECT_TRUE(keys.key("Escape", true)) << "Escape must only end the input";
    };
    for (const char* path : {"Login.LoginUI", "Chat.ChatPanel", "List.QueueRenamePanel", "Login.RegisterUI",
                             "Family.FamilyCreatePanel", "Family.FamilyMailPanel", "Official.OfficialEdictPanel"}) {
        SCOPED_TRACE(path);
        ASSERT_NE(scene().openDialog(path), nullptr);
        check();
        scene().closeAllDialog();
        wait(0.5f);
    }
    switchScene("Login.CreateRoleScene");
    frame();
    check();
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
