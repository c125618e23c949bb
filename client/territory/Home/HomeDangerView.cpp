/*
 * Keeps one warning for each city that enemies march to. A full rebuild in onGetMapInfo() takes
 * the marches from WorldMapManager, and the later march events extend or shrink single warnings.
 * m_views holds plain pointers to nodes that are also children of m_group, so a warning must leave
 * both together, which remove() does.
 */
#include "Home/HomeDangerView.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Player/GamePlayer.h"
#include "Scene.h"
#include "WarMap/MapScene.h"
#include "World/MarchDangerView.h"

void HomeDangerView::onEnter() {
    observe(WorldMapManager::instance());
    onGetMapInfo();
}

// Creates all warnings again, because marches may have begun or ended without an event.
void HomeDangerView::onGetMapInfo() {
    while (!m_views.empty()) remove(m_views.front()->getCityId());
    // The old warnings are gone before this check, so outside the world none stay behind.
    if (!GamePlayer::instance().isInWorld()) return;
    auto marches = WorldMapManager::instance().getEnemyMarchArmyToMyCity();
    std::ranges::stable_sort(marches, {}, &MarchArmy::startTime);
    while (!marches.empty()) {
        const int city = marches.front().toCity;
        // Moves the marches to `city` to the front and keeps their order; `others` is the rest.
        // With the cities 7, 3, 7 the first round passes both marches to 7, and the second round
        // the one to 3.
        const auto others = std::ranges::stable_partition(marches, [city](const auto& m) { return m.toCity == city; });
        addDangerView({marches.begin(), others.begin()});
        marches.erase(marches.begin(), others.begin());
    }
}

void HomeDangerView::onAddMarchArmy(const MarchArmy& march) {
    if (!march.isEnemyToMyCity()) return;
    const auto known = std::ranges::find(m_views, march.toCity, &MarchDangerView::getCityId);
    if (known != m_views.end()) return (*known)->addArmy(march);
    addDangerView({march});
}

void HomeDangerView::onRemoveMarchArmy(int64_t armyId) {
    // Loops over a copy, because the remove handler of a view erases it from m_views, which would
    // invalidate the iterators of a loop over the member itself.
    for (MarchDangerView* view : std::vector(m_views)) view->removeArmy(armyId);
}

// Adds a warning. A tap on it shows the city on the map.
void HomeDangerView::addDangerView(std::vector<MarchArmy> armyList) {
    const int cityId = armyList.front().toCity;
    // At the limit the oldest warning makes room for the new one.
    if (m_views.size() == MaxDangerNum) remove(m_views.front()->getCityId());
    const bool isOnMap = MapScene::running() != nullptr;
    const auto view = create<MarchDangerView>(MarchDangerView::Args{std::move(armyList), cityId, isOnMap});
    view->setRemoveHandler([this](int city) { remove(city); });
    view->setTouchHandler([](int city) {
        if (MapScene* map = MapScene::running())
            map->focuseCity(city);
        else
            switchScene("World.WorldScene", {{"focuseCityId", city}});
    });
    m_views.push_back(view.get());
    m_group.addChild(view, -++m_added);  // above the older warnings
}

void HomeDangerView::remove(int cityId) {
    const auto view = std::ranges::find(m_views, cityId, &MarchDangerView::getCityId);
    if (view == m_views.end()) return;
    (*view)->removeFromParent();
    m_views.erase(view);
}
