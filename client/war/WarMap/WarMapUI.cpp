#include "WarMap/WarMapUI.h"

#include <algorithm>

#include "Serialize.h"
#include "WarMap/GameMapManager.h"
#include "WarMap/LegionMarchView.h"
#include "WarMap/LegionMinMapNode.h"
#include "WarMap/WarMapScene.h"
#include "World/MarchDangerView.h"
#include "platform/Label.h"

void WarMapUI::init() {
    WorldUI::init();
    Node& map = need("smallmap.map");
    m_miniMap = &map.add(std::make_shared<LegionMinMapNode>(map.getContentSize().width, getMapFrame()));
    Node& teams = need("biandui").add(createFormationList());
    teams.setAnchorPoint({1, 1});  // the list grows downwards
    teams.setPlacement({.right = 0, .top = 0});
    cover({"player_info", "chat_node", "smallmap", "selectcity"});
    cover(teams);
    need("smallmap.map.map_bg").onTap([] { g_scene->openDialog("Map.LegionMiniMapPanel"); });
    need("smallmap.search").onTap([map = m_mapType] {
        g_scene->openDialog("Map.LegionSearchCityPanel", {{"map", static_cast<int>(map)}});
    });
    need("selectcity.close").onTap([] {
        if (WarMapScene* scene = WarMapScene::running()) scene->cancelSelectMode();
    });
    initVoice(GamePlayer::instance().getLegionMapId());
}

void WarMapUI::onEnter() {
    WorldUI::onEnter();
    observe(warMap(m_mapType));
    refreshDangers();
    refreshModelVisible();
}

void WarMapUI::setContentSize(Size size) {
    WorldUI::setContentSize(size);
    if (isRunning()) refreshDangers();  // a wider screen has space for more of them
}

void WarMapUI::updateMiniMap() { m_miniMap->updateViewport(); }

constexpr float kList = 200;  // space for the list on the left, from the edge of the screen

Rect WarMapUI::getFreeArea() const {
    constexpr float kEdge = 24, kMap = 220, kBottom = 60, kTop = 158;
    const float left = isNarrow() ? kEdge : kList;
    const Rect screen = Application::instance().visibleRect();
    return {screen.x + left, screen.y + kBottom, screen.width - left - kMap, screen.height - kBottom - kTop};
}

bool WarMapUI::isSideListThere() const {
    constexpr float kInwards = 180;  // angle of the handle's arrow while the list is open
    return need(getSideList()).need("jiantoubg.jiantou").getRotation() == kInwards;
}

Rect WarMapUI::getFreeAreaBesideList() const {
    Rect free = getFreeArea();
    if (!isSideListThere()) return free;
    const float hidden = std::max(0.f, need(getSideList()).worldBox().getMaxX() - free.x);
    return {free.x + hidden, free.y, free.width - hidden, free.height};
}

// Closes the list on the left if it is in the way, and opens it again afterwards. If the player has closed the list
// himself, it stays closed.
void WarMapUI::makeRoom(float left) {
    const bool isNeeded = left < kList, isThere = isSideListThere();
    if (isNeeded == isThere && (isNeeded || m_hasMadeRoom))
        need(getSideList()).need("jiantoubg").getTouch()->onEnded({});
    // After a change of the window's size, the same menu can need the room again.
    m_hasMadeRoom = isNeeded && (isThere || m_hasMadeRoom);
}

void WarMapUI::onGetLegionMapInfo() {
    m_miniMap->refresh();
    refreshDangers();
}

void WarMapUI::onCityInfoChanged(const CityChange& change) {
    if (!change.hasOwnerChanged) return;
    m_miniMap->refresh();
    refreshDangers();
}

// Shows a warning for each of our cities to which enemies march. If there are too many, the cities with the oldest
// marches are left out.
void WarMapUI::refreshDangers() {
    std::vector<int> cities;
    for (const LegionMarch* march : warMap(m_mapType).getEnemyMarchArmyToMyCity()) {
        if (std::ranges::count(cities, march->getToCity()) == 0) cities.push_back(march->getToCity());
    }
    constexpr float kStep = 192;
    const float room = Application::instance().visibleSize().width - getWidthBesideDangers();
    const size_t max = std::clamp<size_t>(static_cast<size_t>(std::max(room, 0.f) / kStep), 1, MaxDangerNum);
    if (cities.size() > max) cities.erase(cities.begin(), cities.end() - static_cast<std::ptrdiff_t>(max));
    std::erase_if(m_dangers, [&](LegionMarchDangerView* view) {
        const bool isOver = std::erase(cities, view->getCityId()) == 0;
        if (isOver)
            view->removeFromParent();
        else
            view->refreshNode();
        return isOver;
    });
    for (const int city : cities)
        m_dangers.push_back(&need("Dangerous").add(create<LegionMarchDangerView>(m_mapType, city), -++m_added));
    need("Dangerous").setVisible(!m_dangers.empty());
}

void WarMapUI::refreshModelVisible() {
    const MapScene* scene = MapScene::running();
    const bool isChoosing = scene && scene->getShowMode() == ShowMode::kSelect;
    for (const char* group : getNormalGroups()) need(group).setVisible(!isChoosing);
    need("selectcity").setVisible(isChoosing);
    if (isChoosing)
        need<Label>("selectcity.text")
            .setString(Serialize::text(!scene->getTargets().empty()                      ? "LegionScene_choose"
                                       : warMap(m_mapType).getFightTime() > serverTime() ? "LegionScene_peace"
                                                                                         : "LegionScene_noTarget"));
}
