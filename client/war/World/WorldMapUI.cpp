/*
 * Fills and updates the display over the world map: mini map, stores, time, marches, ranking of
 * lords, short messages and the panel of an entered city. The data stays in the world map manager;
 * init builds the fixed parts once, onEnter starts a one-second timer and fills everything, and
 * later change callbacks redraw what they affect. What is visible follows the mode of the running
 * map scene, which refreshModelVisible reads. Two members carry state between calls: the open city
 * panel, which hides the march strip, and the city of the slip, which is redrawn with the stores.
 */
#include "World/WorldMapUI.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Elements/Marks.h"
#include "Home/HomeDangerView.h"
#include "Home/MenuScene.h"
#include "Item/ItemUtil.h"
#include "Player/SecondsUntil.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "Util/TimeText.h"
#include "WarMap/CityPicture.h"
#include "WarMap/LegionMinMapNode.h"
#include "World/CitySlip.h"
#include "World/CityUI.h"
#include "World/MarchCards.h"
#include "World/WorldScene.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "shared/lord/PlayerAttr.h"

namespace {

// Null while another kind of scene is running, so callers must check the result before they use
// it.
WorldScene* scene() { return dynamic_cast<WorldScene*>(g_scene); }

// One of the player's marches: target, its owner and the remaining time.
class MarchArmyView : public NodeView {
public:
    MarchArmyView() { fileName = "GameScene/NodeUI/WorldMarch"; }
    // The target can be absent from the loaded map. Then the plate of the owner is hidden, as it
    // is for a city whose owner isn't a known lord, but the name is still shown because getNameOf
    // needs only the id.
    void setModel(const MarchArmy& march) {
        m_endTime = march.endTime;
        const WorldCity* to = worldMap().getCity(march.toCity);
        const WorldRole* owner = to ? worldMap().getRole(to->getOwnerId()) : nullptr;
        need("owner").setVisible(owner != nullptr);
        if (owner) need<CityPlate>("owner").show(owner);
        need<Label>("target").setString(WorldCity::getNameOf(march.toCity));
        refreshNode();
    }

protected:
    void initNode() override {
        // The rows cover the button behind the list, so a tap on a row must open the same dialog.
        onTap([] { g_scene->openDialog("World.MarchArmyListPanel"); });
        setTimer(1, [this] { refreshNode(); }, "time", Timer::kForever);
    }
    void refreshNode() override { need<Label>("costtime").setString(formatTime("H:M:S", secondsUntil(m_endTime))); }

private:
    // A point in time, not a duration: refreshNode computes the rest anew each time, so a late or
    // skipped tick causes no drift.
    int64_t m_endTime = 0;
};

// A lord in the ranking: his banner, the number of his cities and his relation to the player.
class WorldLordView : public NodeView {
public:
    WorldLordView() { fileName = "GameScene/NodeUI/WorldLord"; }
    void setModel(const WorldRole& role) {
        constexpr const char* kBeaten = "6A625A";
        constexpr float kBanner = 0.48f;
        const bool isOwn = role.id == GamePlayer::instance().getPlayerID();
        // A lord without cities gets a fixed colour in place of his own. Otherwise the colours
        // repeat after 16 lords: index 17 gives (17 - 1) % 16 + 1 = 1, the same as index 1.
        need<Art>("banner").setArt(
            {.name = "banner", .tones = role.isOut() ? kBeaten : role.getTones(), .scale = kBanner});
        need<Label>("mark").setString(role.mark);
        // In the emperor war, the cities of a team are counted together, and the number is shown only for its leader.
        const bool isCounted = role.master == 0 || !worldMap().isEmperorWar();
        // For a vassal in the emperor war, this takes his own cities, just to find out whether he
        // is beaten. With 3 cities his number stays empty, with 0 he is marked as lost.
        const size_t towns = isCounted ? worldMap().getTowns(role) : role.citys.size();
        auto& count = need<Label>("count");
        count.setString(towns == 0 ? Serialize::text("World_lost") : isCounted ? std::to_string(towns) : "");
        // The player's own colour takes precedence, even when he is out. Grey depends on the
        // lord's own cities, not on the number shown beside it.
        count.setColorId(isOwn ? "A2" : role.isOut() ? "Gray" : "A0");
        auto& tie = need<TextBadge>("tie");
        tie.setVisible(role.relation != MatchRelationType::kSingle);
        // The last case also catches kSingle, but the badge is hidden then.
        tie.setString(Serialize::text(role.relation == MatchRelationType::kJun    ? "World_lord"
                                      : role.relation == MatchRelationType::kAlly ? "World_ally"
                                                                                  : "World_vassal"));
    }

protected:
    void initNode() override {
        onTap([] { g_scene->openDialog("Foreign.ForeignRelationPanel"); });
    }
};

}  // namespace

// Must run before onEnter, because refreshAll uses m_miniMap without checking it.
void WorldMapUI::init() {
    constexpr Size kFrame{42, 30};
    constexpr float kFlat = 0.66f;
    WorldUI::init();
    Node& map = need("smallmap.map");
    m_miniMap = &map.add(std::make_shared<LegionMinMapNode>(map.getContentSize().width, kFrame, kFlat));
    m_miniMap->setAnchorPoint({0, 0});
    map.setTouch(
        {.onEnded =
             [this](const Touch& touch) { m_miniMap->focusePoint(m_miniMap->convertToNodeSpace(touch.location)); },
         .isScale = false});
    m_csNode->addChild(create<HomeDangerView>(need("warnings.Dangerous")));
    cover({"player_info", "chat_node", "smallmap", "selectcity", "march", "townslip", "lords", "res_info"});
    initVoice(GamePlayer::instance().getMapId());
    fitNarrowScreen();
    initButtons();
}

// On tablets, the stores are below each other, and the warnings are on the left, so that the middle stays free.
void WorldMapUI::fitNarrowScreen() {
    if (!isNarrow()) return;
    need("res_info.copper").getParent()->setPlacement({.left = 0, .top = 33});
    need("res_info.help").setPlacement({.left = 166, .top = -2});
    need("broadcast").setPlacement({.left = 256, .right = 220, .top = 84});
    need("warnings").setAnchorPoint({0, 1});  // so that they grow to the right
    need("warnings").setPlacement({.left = 8, .top = 236});
}

void WorldMapUI::initButtons() {
    // The tap handler keeps only the pointer to the dialog's name, so pass string literals or
    // other text that outlives the button.
    const auto opens = [this](const char* button, const char* dialog) {
        need(button).onTap([dialog] { g_scene->openDialog(dialog); });
    };
    opens("smallmap.battlelog", "Report.ReportPanel");
    opens("smallmap.city", "World.CityStatisticPanel");
    opens("march.bg", "World.MarchArmyListPanel");
    need("smallmap.search").onTap([] {
        g_scene->openDialog("Map.LegionSearchCityPanel", {{"map", static_cast<int>(GameMapType::kEmperorMap)}});
    });
    // The text is chosen once, so the player's map must already be known when the display is
    // built.
    HelpTips::explainOnTap(need("res_info.help"),
                           Serialize::text(GamePlayer::instance().isInKingMap() ? "World_helpKing" : "World_help"));
    need("box").onTap([] { worldMap().onOpenBoxRequest(); });
    need("selectcity.close").onTap([] {
        if (scene()) scene()->exitSelectMode();
    });
    // Goes through the scene because the mode belongs to it. Calling exitCity() of this class
    // directly would remove the panel but leave the mode that refreshModelVisible reads unchanged.
    need("cityres.close").onTap([] {
        if (scene()) scene()->exitCity();
    });
}

void WorldMapUI::onEnter() {
    WorldUI::onEnter();
    observe(ReportManager::instance());
    setTimer(1, [this] { refreshTime(); }, "time", Timer::kForever);
    refreshAll();
    refreshModelVisible();
    refreshReportEffect();
}

// ---------------------------------------------------------------- content

void WorldMapUI::refreshAll() {
    m_miniMap->refresh();
    refreshResources();
    refreshTime();
    refreshMarches();
    refreshLords();
}

void WorldMapUI::refreshResources() {
    need<Label>("res_info.food").setString(ItemUtil::formatItemCount(worldMap().getFood()));
    need<Label>("res_info.copper").setString(ItemUtil::formatItemCount(worldMap().getCopper()));
    // Depends on the visibility of the mini map's group, so refreshModelVisible has to set that
    // group before it calls this method.
    need("box").setVisible(worldMap().getBoxCount() > 0 && need("smallmap").isVisible());
    if (m_cityUI) m_cityUI->refresh();
    // Draws the slip again for the same city, or hides it if the city is no longer on the map.
    // showCity doesn't call back here, so there is no loop.
    if (m_city > 0) showCity(m_city);
}

void WorldMapUI::refreshTime() {
    if (!worldMap().isInit()) return;  // no map is loaded, for example after the end of the match
    const bool isProtected = worldMap().isInProtected();
    const bool isEmperorWar = worldMap().isEmperorWar();
    // A shared place has the same text in both kinds of war, so it is tested first. As a lambda,
    // the place is computed only when the title needs it.
    const auto place = [isEmperorWar] {
        const auto [number, isShared] = worldMap().getPlace();
        return Serialize::format(isShared       ? "World_placeShared"
                                 : isEmperorWar ? "World_kingPlace"
                                                : "World_place",
                                 number);
    };
    need<Label>("smallmap.title")
        .setString(isProtected && !isEmperorWar ? Serialize::text("World_protected") : place());
    // Counts down to the end of the protection first, then to the end of the match.
    need<Label>("smallmap.time")
        .setString(
            formatTime("H:M:S", secondsUntil(isProtected ? worldMap().getFightTime() : worldMap().getEndTime())));
}

void WorldMapUI::refreshMarches() {
    const auto own = worldMap().getMarchArmyList(GamePlayer::instance().getPlayerID());
    constexpr size_t kRows = 3;
    Node& strip = need("march");
    const bool isChoosing = scene() && scene()->getShowMode() == ShowMode::kSelect;
    // An open city panel or the choice of a target hides the strip even if there are marches, so
    // whoever changes one of these states must call this method again.
    strip.setVisible(!own.empty() && !m_cityUI && !isChoosing);
    fitMarchStrip(strip, own.size(), kRows);
    showRows<MarchArmyView>(need("march.ScrollView"), own);
}

// Sorts the lords by their number of cities. In the emperor war, this is the number of the whole team, so that its
// members stay together.
void WorldMapUI::refreshLords() {
    // A copy, because sorting must not change the order in the manager.
    std::vector<WorldRole> roles = worldMap().getRoles();
    // The sort must be stable: lords with equal numbers keep the order of getRoles(), where those
    // with the same master are together. If two teams both have 5 cities, an unstable sort could
    // mix their members. Lords with 4, 6 and 4 cities become 6, 4, 4, with the first 4 still ahead
    // of the second.
    std::ranges::stable_sort(roles, std::greater(), [](const WorldRole& role) { return worldMap().getTowns(role); });
    showRows<WorldLordView>(need("lords.ScrollView"), roles);
}

void WorldMapUI::refreshReportEffect() {
    need("smallmap.battlelog.hongdian").setVisible(ReportManager::instance().hasNoRead());
}

// Does nothing until init has created the mini map.
void WorldMapUI::updateMiniMap() {
    if (m_miniMap) m_miniMap->updateViewport();
}

void WorldMapUI::refreshModelVisible() {
    const MapScene* map = MapScene::running();
    // Without a running map scene, the normal mode applies. So `map` can't be null below where the
    // mode is kSelect.
    const ShowMode mode = map ? map->getShowMode() : ShowMode::kNormal;
    for (const char* group : {"chat_node", "panel_btns", "goto", "smallmap", "lords", "Recommend", "warnings"})
        need(group).setVisible(mode == ShowMode::kNormal);
    for (const char* group : {"player_info", "res_info"}) need(group).setVisible(mode != ShowMode::kSelect);
    need("res_info.help").setVisible(mode == ShowMode::kNormal);
    need("cityres").setVisible(mode == ShowMode::kBuild);
    need("selectcity").setVisible(mode == ShowMode::kSelect);
    // If there is nothing to choose, the text depends on whether the protection still lasts, since
    // it limits the possible targets.
    if (mode == ShowMode::kSelect)
        need<Label>("selectcity.text")
            .setString(Serialize::text(!map->getTargets().empty()   ? "World_choose"
                                       : worldMap().isInProtected() ? "11160"
                                                                    : "World_noTarget"));
    // These come last because the battle boxes depend on the mini map's visibility, which was set
    // above.
    refreshMarches();
    refreshResources();
}

// ---------------------------------------------------------------- cities

void WorldMapUI::showCity(int cityId) {
    // Stored even if the city isn't found, so that later refreshes try it again. An id of 0 hides
    // the slip and ends these refreshes.
    m_city = cityId;
    Node& holder = need("townslip");
    const WorldCity* city = worldMap().getCity(cityId);
    holder.setVisible(city != nullptr);
    if (!city) return;
    // The slip is created on first use and then reused. The cast below relies on it being the
    // first child, so nothing else may be put into this holder before it.
    if (holder.getChildren().empty()) holder.add(create<CitySlip>()).setPlacement({.left = 0, .top = 0});
    static_cast<CitySlip&>(*holder.getChildren().front()).show(*city);
}

void WorldMapUI::enterCity(int cityId) {
    // Removes a panel that is still open, so there is at most one.
    exitCity();
    m_cityUI = &add(create<CityUI>(cityId), -1);
    refreshModelVisible();
}

void WorldMapUI::exitCity() {
    if (!m_cityUI) return;
    // The pointer is cleared before the panel goes, so neither code that runs during the removal
    // nor the refresh afterwards can reach the old panel through it.
    std::exchange(m_cityUI, nullptr)->removeFromParent();
    refreshModelVisible();
}

// ---------------------------------------------------------------- changes and short messages

void WorldMapUI::onCityChanged(int cityId, bool hasOwnerChanged) {
    if (m_cityUI && m_cityUI->getCityId() == cityId) {
        const WorldCity* city = worldMap().getCity(cityId);
        if (!city || !city->isMy()) {
            // The city has left the map or the player's hands, so its panel must close. Don't use
            // m_cityUI after this call, which can remove the panel.
            if (scene()) scene()->exitCity();
        } else {
            m_cityUI->refresh();
        }
    }
    // Other changes, such as to buildings or troops, leave the owners on the mini map and on the
    // march rows as they are.
    if (!hasOwnerChanged) return;
    m_miniMap->refresh();
    refreshMarches();
}

void WorldMapUI::onMapRoleChanged() {
    refreshLords();
    m_miniMap->refresh();
}

void WorldMapUI::onAddMarchArmy(const MarchArmy& march) {
    WorldUI::onAddMarchArmy(march);
    refreshMarches();
}

void WorldMapUI::onFightTimeStart() {
    WorldUI::onFightTimeStart();
    // Switches the title and the countdown at once instead of at the next tick of the timer.
    refreshTime();
}

// Shows a short message for ten seconds, below the warnings of enemies. A tap on it calls `onTap`.
void WorldMapUI::showNews(const char* mark, const std::string& text, std::function<void()> onTap) {
    constexpr float kTime = 10;
    // There is a single node for messages, so a new one overwrites the text of the one before it.
    Node& news = need("warnings.news");
    news.setVisible(true);
    news.need<TextBadge>("result").setString(Serialize::text(mark));
    news.need<Label>("text").setString(text);
    news.onTap([this, onTap = std::move(onTap)] {
        // Hides the message before calling the handler. In the opposite order, a handler that
        // shows another message would have it hidden at once.
        need("warnings.news").setVisible(false);
        onTap();
    });
    setTimer(kTime, [this] { need("warnings.news").setVisible(false); }, "news");
}

// Shows the result of one of the player's fights as a short message.
void WorldMapUI::onFightEnded(const Report& report) {
    // Stands before the early returns, because reports that give no message can still change the
    // unread mark.
    refreshReportEffect();
    if (!report.isMy() || report.getCityId() <= 0) return;
    const auto isOur = [](const ReportSide& side) { return worldMap().isOur(side.id); };
    // The fight ended because the two lords became allies.
    if (isOur(report.getAttackerInfo()) && isOur(report.getDefencerInfo())) return;
    // The handler keeps the id and not the report, since the tap can come seconds later, when the
    // reference may no longer be valid.
    showNews(
        report.isWon() ? "World_won" : "World_lost",
        Serialize::format(report.isWon() ? "World_wonAt" : "World_lostAt", WorldCity::getNameOf(report.getCityId())),
        [id = report.getId()] {
            ReportManager::instance().setIsRead(id);
            g_scene->openDialog("Report.ReportDetailPanel", {{"reportId", id}});
        });
}

void WorldMapUI::onRoleBeaten(const std::string& name) {
    showNews("World_lost", Serialize::format("World_beaten", name),
             [] { g_scene->openDialog("Foreign.ForeignRelationPanel"); });
}

// The message doesn't name the new owner, because the chat does.
void WorldMapUI::onCityLost(int cityId) {
    showNews("World_lost", Serialize::format("World_cityLost", WorldCity::getNameOf(cityId)), [cityId] {
        // The scene is looked up at the time of the tap, because it can have changed since the
        // message appeared.
        if (scene()) scene()->focuseCity(cityId);
    });
}
