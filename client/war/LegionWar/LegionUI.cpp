/*
 * Builds the overlay of the legion war's map and keeps it up to date. init arranges the layout and
 * connects buttons, tabs and the side panel. onEnter subscribes to the missions, requests them and
 * fills all parts with what is known so far. Later events rerun only the refresh functions for the
 * parts they affect. These take no arguments and read the current state from the managers, so
 * repeating them does no harm.
 */
#include "LegionWar/LegionUI.h"

#include "Item/ItemUtil.h"
#include "LegionWar/LegionScene.h"
#include "LegionWar/LegionStateUI.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "Util/NodeUtil.h"
#include "Util/ServerDate.h"
#include "Util/Text.h"
#include "WarMap/LegionBianDuiNode.h"
#include "WarMap/LegionMarchView.h"
#include "WarMap/MapPart.h"
#include "WarWeek/EntrantManager.h"
#include "World/MarchCards.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

namespace {
constexpr int kTabs = 3;
// The labels that refreshResources writes to. Placement and cover use their parents instead, so
// that a whole entry is affected and not just its number.
constexpr const char* kStores[] = {"res_info.food", "res_info.copper", "res_info.mine"};
}  // namespace

void LegionUI::init() {
    WarMapUI::init();
    fitNarrowScreen();
    initButtons();
    initSidePanel();
    cover({"march", "target"});
    for (const char* store : kStores) cover(*need(store).getParent());
    m_csNode->addChild(create<LegionStateUI>(need("state")));
    addMapPart(need("boxtip"), "LegionWarBoxTip");
}

std::shared_ptr<Node> LegionUI::createFormationList() const {
    constexpr float kTeams = 0.8f;
    auto teams = create<LegionBianDuiNode>(LegionBianDuiNode::Args{});
    teams->setScale(kTeams);
    return teams;
}

// On tablets, the stores are below each other, with the warnings below them. The message about the box, the marches and
// the side panel are on the left, so that the middle stays free.
void LegionUI::fitNarrowScreen() {
    if (!isNarrow()) return;
    constexpr float kStep = 33;
    float top = 0;
    for (const char* store : kStores) {
        // The three stores get the tops 0, 33 and 66.
        need(store).getParent()->setPlacement({.left = 0, .top = top});
        top += kStep;
    }
    // getWidthBesideDangers uses the same 220 as kMap, so the two numbers should change together.
    need("Dangerous").setPlacement({.right = 220, .top = 114});
    need("broadcast").setPlacement({.left = 206, .right = 228, .top = 158});
    need("boxtip").setPlacement({.left = 8, .top = 86});
    need("march").setPlacement({.left = 8, .top = 156});
    need("target").setPlacement({.left = 8, .top = 228});
    need("state").setPlacement({.left = 12, .top = 388});
    need("chat_node").setContentSize({230, 50});
    need("chat_node").setPlacement({.left = 8, .bottom = 2});
}

void LegionUI::initButtons() {
    const auto opens = [this](const char* button, const char* dialog) {
        // Only the pointer to the dialog's name is captured. The callers must pass string
        // literals, which outlive this function.
        need(button).onTap([dialog] { g_scene->openDialog(dialog); });
    };
    opens("smallmap.battlelog", "Map.LegionBattleReportPanel");
    opens("smallmap.help", "Map.LegionHelpPanel");
    opens("march.bg", "Map.LegionMarchListPanel");
    opens("target.item2.weiwang", "Map.LegionIntegralPanel");
    opens("target.item2.juntuandashi", "Achieve.JunTuanAchievePanel");
    opens("target.item2.zhanlingluoyang", "Achieve.LegionWarSpecificActivityPanel");
}

void LegionUI::initSidePanel() {
    constexpr int kTrend = 2;
    Node &panel = need("target"), &handle = panel.need("jiantoubg");
    // Tabs 1 and 3 get their content from separate views. That of tab 2, with its mission buttons,
    // is looked up directly under target.item2.
    addMapPart(panel.need("item1"), "LegionRankingView");
    addMapPart(panel.need("item3"), "LegionPersonalRankingController");
    for (int tab = 1; tab <= kTabs; ++tab) panel.need("tep" + std::to_string(tab)).onTap([this, tab] { showTab(tab); });
    showTab(kTrend);
    // The panel slides left by its own width plus 6, so a width of 200 gives -206.
    ViewUtil::slideOnTap(handle, panel, {-panel.getContentSize().width - 6, 0}, &handle.need("jiantou"));
}

void LegionUI::showTab(int tab) {
    Node& panel = need("target");
    // Visits all tabs, so that the previous one goes dark and its content disappears. Tabs count
    // from 1 to kTabs, and another number would hide everything.
    for (int i = 1; i <= kTabs; ++i) {
        panel.need<TabButton>("tep" + std::to_string(i)).setLight(i == tab);
        panel.need("item" + std::to_string(i)).setVisible(i == tab);
    }
}

void LegionUI::onEnter() {
    WarMapUI::onEnter();
    // Observing comes before the request, so that its answer can't be missed. Until then the
    // refresh below shows the data already there.
    observe(AchieveManager::instance());
    AchieveManager::instance().onGetAchieveInfoRequest(AchieveType::kJunTuanDaShi);
    refreshMissions();
    refreshResources();
    refreshTime();
    refreshMarches();
    listen(legion_init_finish, [this] {
        if (m_map.isInit() && m_map.needShowHelpWhenEnterMap())
            g_scene->openDialog("Map.LegionHelpPanel", {{"showLoginHintOption", true}});
    });
}

void LegionUI::onGetLegionMapInfo() {
    // New map information can affect every part, so this repeats the four refreshes of onEnter.
    WarMapUI::onGetLegionMapInfo();
    refreshMissions();
    refreshResources();
    refreshTime();
    refreshMarches();
}

void LegionUI::onCityInfoChanged(const CityChange& change) {
    WarMapUI::onCityInfoChanged(change);
    if (change.hasOwnerChanged) refreshResources();
}

void LegionUI::onAddMarch(int64_t id) {
    WarMapUI::onAddMarch(id);
    refreshMarches();
}
void LegionUI::onUpdateMarch(int64_t id) {
    WarMapUI::onUpdateMarch(id);
    refreshMarches();
}
void LegionUI::onDeleteMarch(int64_t id) {
    WarMapUI::onDeleteMarch(id);
    refreshMarches();
}

// ---------------------------------------------------------------- content

// When the legion's missions are over and all rewards are claimed, the button for the capital replaces theirs.
void LegionUI::refreshMissions() {
    const AchieveManager& missions = AchieveManager::instance();
    const bool hasReward = missions.hasAchieveFinish(AchieveType::kJunTuanDaShi);
    // An unclaimed reward keeps the mission button visible, with its red dot, even after the
    // missions have ended. Otherwise the player could no longer reach the reward from here.
    const bool isOver = missions.getJtdsIsEnd() && !hasReward;
    need("target.item2.juntuandashi").setVisible(!isOver);
    need("target.item2.zhanlingluoyang").setVisible(isOver);
    refreshRedDot(need("target.item2.juntuandashi"), hasReward);
    refreshRedDot(need("target.item2.weiwang"), hasReadyIntegralBox());
    refreshRedDot(need("panel_btns.prestige"), missions.canGongXunReward(AchieveType::kWeiWang));
}

void LegionUI::refreshResources() {
    const auto show = [this](const char* name, LegionMapResType type) {
        constexpr int64_t kShortened = 100000;
        const int64_t max = m_map.getRoleMaxRes(type), has = m_map.getRes(type);
        const std::string full = ItemUtil::customFormatCount(max, kShortened);
        need<Label>(std::string("res_info.") + name)
            .setRichText(has < max ? ItemUtil::customFormatCount(has, kShortened) + "/" + full
                                   : "<R0>" + full + "/" + full);
    };
    show("food", LegionMapResType::kFood);
    show("copper", LegionMapResType::kCopper);
    show("mine", LegionMapResType::kOre);
}

void LegionUI::refreshTime() {
    const int64_t now = serverTime();
    // Compares server days, not the hours left: at 23:00, a time two hours ahead already gets the
    // text for tomorrow.
    const auto at = [now](int64_t time, const char* today, const char* tomorrow) {
        const ServerDate date(time);
        return Serialize::format(serverDay(time) == serverDay(now) ? today : tomorrow, date.hour, date.min, date.sec);
    };
    std::string text;
    // The order of the checks gives the phase: before the fight its start is shown, then the start
    // of the decisive battle, and after that the end with its weekday.
    if (now < m_map.getFightTime()) {
        text = at(m_map.getFightTime(), "LegionScene_fightAt", "LegionScene_fightTomorrow");
    } else if (now < m_map.getJueZhanTime()) {
        text = at(m_map.getJueZhanTime(), "LegionScene_decisiveAt", "LegionScene_decisiveTomorrow");
    } else {
        const ServerDate end(EntrantManager::getFightTime(m_map.getMapType(), EntrantState::kFinish));
        text = Serialize::format("LegionScene_endAt",
                                 Text::getChar(Serialize::text("LegionScene_weekdays"), end.weekdayFromMonday()),
                                 end.hour, end.min, end.sec);
    }
    need<Label>("smallmap.timetips.time").setString(text);
}

// Compares rows with marches by id and keeps the rows that still fit. With own marches 1, 2 and 3
// and rows for 2 and 5, row 5 is removed, row 2 stays, and rows for 1 and 3 are added at the end.
void LegionUI::refreshMarches() {
    auto& list = need<ScrollView>("march.ScrollView");
    const auto own = m_map.getMarchList([](const LegionMarch& march) { return march.isMy(); });
    std::vector<int64_t> missing;
    for (const LegionMarch* march : own) missing.push_back(march->getId());
    // A copy of the items, because removeNode changes the list during the loop.
    const auto rows = list.getItems();
    for (const auto& row : rows) {
        // The cast relies on this list holding nothing but the LegionMarchView rows added below.
        const int64_t id = static_cast<LegionMarchView&>(*row).getMarchId();
        // erase returns 0 if the row's march is no longer among the player's own. Otherwise it
        // strikes the id from missing, so no second row is made.
        if (std::erase(missing, id) == 0) list.removeNode(*row);
    }
    constexpr Size kRow{160, 30};
    for (const int64_t id : missing) {
        const auto row = create<LegionMarchView>(id);
        // The list covers the button that opens this dialog, so its rows must open it, too.
        row->onTap([] { g_scene->openDialog("Map.LegionMarchListPanel"); });
        list.pushNode(row, kRow);
    }
    constexpr size_t kRows = 2;  // the side panel is below the list
    fitMarchStrip(need("march"), own.size(), kRows);
    need("march").setVisible(!own.empty());
}

std::vector<const char*> LegionUI::getNormalGroups() const {
    return {"player_info", "res_info", "chat_node", "panel_btns", "goto",
            "smallmap",    "biandui",  "target",    "state",      "boxtip"};
}

// Normally 264 + 220 = 484. On tablets it is 220, or 220 + 248 = 468 as long as the box's state
// isn't kEnd.
float LegionUI::getWidthBesideDangers() const {
    constexpr float kLord = 264, kMap = 220, kBox = 248;
    if (!isNarrow()) return kLord + kMap;
    // On tablets, the message about the box is in the same line as the warnings.
    const bool hasBox = legionWar().getWarBoxLeftTime().state != LegionBoxState::kEnd;
    return kMap + (hasBox ? kBox : 0);
}
