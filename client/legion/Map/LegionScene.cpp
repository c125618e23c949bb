/*
 * Builds the map of the legion war in steps and keeps it in line with the war afterwards. The
 * ground comes first, then the cities, and the panel last; the map is observed from the end of the
 * first step, so the handlers must cope with cities and a panel that are not there yet. Events of
 * the war refresh city views, add or remove routes, and flag the picture of the lands for
 * repainting. A tap on a city either selects it or, while the player picks a goal for a march,
 * opens the dialog for sending it.
 */
#include "Map/LegionScene.h"

#include <nlohmann/json.hpp>

#include "Home/MenuScene.h"
#include "Map/LegionCityView.h"
#include "Map/LegionMarchPathView.h"
#include "Map/LegionUI.h"
#include "Map/MapPath.h"
#include "Map/WarGround.h"
#include "Map/YunKuangView.h"
#include "Metadatas/ArgConfig.h"
#include "Serialize.h"
#include "platform/Art.h"
#include "platform/Sprite.h"

REGISTER_SCENE(LegionScene, "Map.LegionScene");

namespace {

// The two factors cancel: 0.8 × 1.25 = 1, so at the first zoom figures on the map have their drawn
// size.
constexpr float kScale = 0.8f;          // of the map at first
constexpr float kFigures = 1 / kScale;  // what stands on it is then as large as it was drawn

// Cities are drawn at 2 plus their place number, so places up to 697 stay beneath the troops.
enum Order {
    kGround = -2,
    kLands = -1,
    kRoutes = 1,
    kCitys = 2,  // and their numbers
    kTroops = 700,
    kMenu = 702
};

}  // namespace

// ---------------------------------------------------------------- loading

void LegionScene::init() {
    LoadingScene::init();
    setType(SceneType::kLegionScene);
    addTask([this] { buildMap(); });
    constexpr int kCitysInAStep = 3;
    const auto [first, last] = m_map.getCityRange();
    // With cities 1 to 8 the steps are 1–3, 4–6 and 7–8; the min keeps the last step within the
    // range. These steps need the nodes that buildMap() loads, or addCity() finds no place and
    // leaves the city out.
    for (int id = first; id <= last; id += kCitysInAStep) {
        addTask([this, id, end = std::min(id + kCitysInAStep - 1, last)] {
            for (int city = id; city <= end; ++city) addCity(city);
        });
    }
    addTask([this] { m_ui = &add(create<LegionUI>()); });
}

void LegionScene::buildMap() {
    Node& map = loadLayout("LegionScene/NodeUI/LegionScene");
    map.setAnchorPoint({0, 0});
    map.add(std::make_shared<Sprite>(WarGround::of(*this).picture()), kGround).setAnchorPoint({0, 0});
    m_lands = &map.add(std::make_shared<Sprite>(pictureOfLands(m_map)), kLands);
    m_lands->setAnchorPoint({0, 0});
    // A tap beside the cities ends the selection, and so does a drag, which cancels what it began as.
    const auto leave = [this](const Touch&) {
        // The flag is used up by the first touch that ends here. Without it, the tap that has just
        // selected a city would clear that selection at once.
        if (!std::exchange(m_isTouchOnView, false)) clearSelection();
    };
    map.setTouch({.onEnded = leave, .onCancelled = leave, .isSwallow = false, .isScale = false});
    m_slideScale.emplace(map, kScale);
    m_slideScale->setSlideHandler([this](Vec) {
        // The panel is made in the last step, and the map can move before that.
        if (m_ui) m_ui->updateMiniMap();
    });
    focusePoint({0.5f, 0.5f});
    // Observing starts once the map and its lands exist, since the handlers add nodes to the one
    // and repaint the other. Marches already under way are then picked up by refreshRoutes().
    observe(m_map);
    refreshRoutes();
    addOreCarts();
}

void LegionScene::addOreCarts() {
    constexpr std::pair<int, int> kWays[] = {{1, 108}, {1, 22}, {2, 66}, {2, 32},  {3, 5},   {4, 39},
                                             {5, 75},  {5, 65}, {6, 99}, {6, 131}, {7, 104}, {8, 98}};
    if (!m_map.isInit()) return;
    const auto [smallEnd, end] = m_map.getKuangdongTime();
    const int64_t now = GamePlayer::instance().getServerTime();
    const std::vector<double> small = ArgConfig::getList("legion_war_small_ore_hole");
    for (const auto& [hole, city] : kWays) {
        Node &from = need("ore_hole" + std::to_string(hole)), &to = *getCityNode(city);
        // Some holes feed two cities, such as hole 1 with 108 and 22, so the mine is added only
        // the first time. It stands before the check of the time, and so remains when the carts
        // have stopped.
        if (from.getChildren().empty()) from.add(std::make_shared<Art>("mine")).setScale(kFigures);
        const bool isSmall = std::ranges::count(small, city) > 0;
        if (now >= (isSmall ? smallEnd : end)) continue;
        m_carts.push_back(
            &m_csNode->add(create<YunKuangView>(YunKuangView::Args{from.getBoundingBox().getCenterXY(),
                                                                   to.getBoundingBox().getCenterXY(), isSmall}),
                           kTroops));
    }
}

void LegionScene::refreshMapPaoMa(bool small) {
    std::erase_if(m_carts, [small](YunKuangView* cart) {
        if (cart->isSmall() == small) cart->removeFromParent();
        return cart->isSmall() == small;
    });
}

void LegionScene::addCity(int cityId) {
    Node* place = getCityNode(cityId);
    // A city without a place in the layout or without data gets no view; what looks for it in
    // m_citys later must allow for that.
    if (!place || !m_map.getCity(cityId)) return;
    place->setLocalZOrder(kCitys + LegionCityConfig::placeOf(cityId));
    LegionCityView& view = place->add(create<LegionCityView>(LegionCityView::Args{m_map.getMapType(), cityId}));
    const Size size = place->getContentSize();
    view.setPosition(size.width / 2, size.height / 2);
    view.setScale(kFigures);
    view.setTouchHandler([this, &view] { onTouchCity(view); });
    m_citys[cityId] = &view;
}

void LegionScene::loadFinish() {
    LoadingScene::loadFinish();
    // Put out of the war on the way here; the notice waits at home.
    if (m_map.getId() > 0 && !m_map.isInit()) return switchScene<MenuScene>();
    focuseCity(m_map.getMyLegionCityId());
    // Sent after the camera has moved to our city, and not at all when the scene is left above.
    EventDispatcher::instance().dispatcher(legion_init_finish);
}

void LegionScene::update(float dt) {
    LoadingScene::update(dt);
    // However many cities change hands between two frames, the picture is painted once.
    if (std::exchange(m_hasNewLands, false)) m_lands->setTexture(pictureOfLands(m_map));
}

// ---------------------------------------------------------------- the camera

void LegionScene::centre(Vec onMap) {
    // The map moves by the gap between the middle of the screen and where the point is now.
    // coverScreen() then decides the final position.
    const Vec way = Application::instance().visibleCenter() - m_csNode->convertToWorldSpace(onMap);
    m_csNode->setPosition(coverScreen(*m_csNode, m_csNode->getPosition() + way));
    if (m_ui) m_ui->updateMiniMap();
}

void LegionScene::focuseCity(int cityId) {
    if (const Node* city = getCityNode(cityId)) centre(city->getBoundingBox().getCenterXY());
}
void LegionScene::focuseMarch(int64_t marchId) {
    if (const Node* troop = getMarchPaoMaEffect(marchId)) centre(troop->getPosition());
}
void LegionScene::focusePoint(Vec ratio) {
    const Size size = m_csNode->getContentSize();
    centre({ratio.x * size.width, ratio.y * size.height});
}

Vec LegionScene::getViewportCenterRatio() const {
    // Going to node space takes out the position and zoom of the map, so the result fits its
    // unscaled size: the point (500, 250) on a map of 2000 by 1000 gives (0.25, 0.25).
    const Vec point = m_csNode->convertToNodeSpace(Application::instance().visibleCenter());
    const Size size = m_csNode->getContentSize();
    return {point.x / size.width, point.y / size.height};
}
Vec LegionScene::getPositionRatio(int cityId) const {
    const Node* city = getCityNode(cityId);
    if (!city) return {};
    const Vec place = city->getBoundingBox().getCenterXY();
    const Size size = m_csNode->getContentSize();
    return {place.x / size.width, place.y / size.height};
}

Node* LegionScene::getCityNode(int cityId) const {
    // Nodes are named by the place number of a city and not by its id. Before the layout is loaded
    // the answer is null.
    return m_csNode ? find(std::to_string(LegionCityConfig::placeOf(cityId))) : nullptr;
}

// ---------------------------------------------------------------- cities

void LegionScene::showMenu(std::shared_ptr<Node> menu, int cityId) {
    // There is one menu at a time, and passing null just takes the old one away.
    if (m_menu) m_menu->removeFromParent();
    m_menu = std::move(menu);
    const Node* city = getCityNode(cityId);
    if (!m_menu || !city) return;
    m_menu->setPosition(city->getBoundingBox().getCenterXY());
    m_menu->setScale(kFigures);
    m_csNode->addChild(m_menu, kMenu);
}

void LegionScene::onTouchCity(LegionCityView& view) {
    if (m_mode == ShowMode::kSelect) {
        const int city = view.getCityId();
        // A city out of reach gives a tip and leaves the mode on, so the player can pick again.
        if (!m_targets.contains(city)) {
            showTips(Serialize::text("LegionScene_noWay"));
            return;
        }
        openDialog("Map.LegionEmbattlePanel", {{"fromCity", m_order.fromCity},
                                               {"toCity", city},
                                               {"biandui", m_order.biandui},
                                               {"transType", static_cast<int>(m_order.transType)},
                                               {"resList", m_order.resList}});
        return;
    }
    clearSelection();
    m_isTouchOnView = true;  // the map hears of this tap next
    m_selected = &view;
    view.setSelected(true);
}

void LegionScene::clearSelection() {
    if (m_selected) std::exchange(m_selected, nullptr)->setSelected(false);
}

void LegionScene::enterSelectMode(const MarchOrder& order) {
    // The selection goes first, because in this mode a tap no longer selects.
    clearSelection();
    m_mode = ShowMode::kSelect;
    m_order = order;
    refreshTargets();
}

void LegionScene::exitSelectMode() {
    m_mode = ShowMode::kNormal;
    m_order = {};
    refreshTargets();
}

void LegionScene::refreshTargets() {
    // The goals are worked out afresh each time; outside the mode the set stays empty and all
    // cities lose their marks.
    m_targets.clear();
    if (m_mode == ShowMode::kSelect) {
        const bool isOre = m_order.transType == LegionTransType::kMineral;
        for (const int id : MapPath::getMapAroundCity(
                 m_map, m_order.fromCity, isOre ? std::optional(LegionBuildType::kWarehouse) : std::nullopt)) {
            const LegionCity* city = m_map.getCity(id);
            // Our own cities are goals even under protection, foreign ones only without it. If the
            // search from city 5 gives 5, our 6, a protected foreign 7 and an open foreign 8, the
            // goals are 6 and 8.
            if (city && id != m_order.fromCity && (city->isOur() || !city->isInProtected())) m_targets.insert(id);
        }
    }
    using Reach = LegionCityView::Reach;
    for (const auto& [id, view] : m_citys) {
        view->showReach(m_mode != ShowMode::kSelect ? Reach::kNone
                        : id == m_order.fromCity    ? Reach::kOrigin
                        : m_targets.contains(id)    ? Reach::kTarget
                                                    : Reach::kFar);
    }
    if (m_ui) m_ui->refreshModelVisible();
}

void LegionScene::refreshCity(int cityId) {
    if (const auto view = m_citys.find(cityId); view != m_citys.end()) view->second->refresh();
}
void LegionScene::refreshCitys() {
    for (const auto& [id, view] : m_citys) view->refresh();
}
void LegionScene::onLegionBoxInfo() { refreshCitys(); }

void LegionScene::onGetLegionMapInfo() {
    refreshCitys();
    refreshRoutes();
    m_hasNewLands = true;
}

void LegionScene::onLegionMapStartFight() {
    refreshCitys();
    if (m_mode == ShowMode::kSelect) refreshTargets();
}

void LegionScene::onCityInfoChanged(const CityChange& change) {
    const auto view = m_citys.find(change.cityId);
    if (view == m_citys.end()) return;  // it is still to come
    // A menu stays under the finger unless it is out of date.
    const bool isNew = change.isOwnerNew || change.isFightNew || change.isBuildingNew;
    if (isNew && view->second == m_selected) clearSelection();
    view->second->refresh();
    if (!change.isOwnerNew) return;
    m_hasNewLands = true;
    // A new owner can change the colour of a route as well as whether it is seen at all, so the
    // paths are recoloured first and then the set of routes is brought up to date.
    for (const auto& [id, route] : m_routes) route.path->refresh();
    refreshRoutes();
    if (m_mode != ShowMode::kSelect) return;
    if (change.cityId != m_order.fromCity) return refreshTargets();
    exitSelectMode();  // whoever was to march is beaten
    showTips(Serialize::format("LegionScene_lostOrigin", m_map.getCityName(change.cityId)));
}

void LegionScene::onLegionJunCeChanged(LegionStrategyType, int cityId) {
    refreshCity(cityId);
    if (cityId > 0 && m_mode == ShowMode::kSelect) refreshTargets();  // some open a way, some close it
}

// ---------------------------------------------------------------- marches

// Those that concern us, which changes with the owners of cities too.
void LegionScene::refreshRoutes() {
    // The ids are collected first, since removeRoute() takes entries out of the map that this loop
    // walks.
    std::vector<int64_t> gone;
    for (const auto& [id, route] : m_routes) {
        const LegionMarch* march = m_map.getMarch(id);
        if (!march || !march->isVisibleOnMap()) gone.push_back(id);
    }
    for (const int64_t id : gone) removeRoute(id);
    for (const LegionMarch* march : m_map.getMarchList()) onAddMarch(march->getId());
}

void LegionScene::onAddMarch(int64_t id) {
    const LegionMarch* march = m_map.getMarch(id);
    // A march that already has a route is passed over, so refreshRoutes() can offer the whole list
    // each time.
    if (!march || !march->isVisibleOnMap() || m_routes.contains(id)) return;
    const Node *from = getCityNode(march->getFromCity()), *to = getCityNode(march->getToCity());
    if (!from || !to) return;
    const Vec begin = from->getBoundingBox().getCenterXY(), end = to->getBoundingBox().getCenterXY();
    const GameMapType map = m_map.getMapType();
    auto& path =
        m_csNode->add(create<LegionMarchPathView>(LegionMarchPathView::Args{map, id, (end - begin) * kScale}), kRoutes);
    path.setPosition(begin);
    path.setScale(kFigures);
    auto& troop = m_csNode->add(create<MarchPaoTuView>(MarchPaoTuView::Args{map, id, begin, end}), kTroops);
    troop.setScale(kFigures);
    // The route is stored before the goal is refreshed.
    m_routes[id] = {&path, &troop, march->getToCity()};
    refreshCity(march->getToCity());
}

void LegionScene::onUpdateMarch(int64_t id) {
    const auto route = m_routes.find(id);
    // A march without a route may have become visible by this change, so it is treated as new.
    if (route == m_routes.end()) return onAddMarch(id);
    route->second.path->refresh();
    route->second.troop->updateSpeed();
}

void LegionScene::onDeleteMarch(int64_t id) { removeRoute(id); }

void LegionScene::removeRoute(int64_t marchId) {
    const auto route = m_routes.extract(marchId);
    if (route.empty()) return;
    route.mapped().path->removeFromParent();
    route.mapped().troop->removeFromParent();
    // The goal comes from the route, because the march itself may already be gone from the map.
    refreshCity(route.mapped().toCity);
}

Node* LegionScene::getMarchPaoMaEffect(int64_t marchId) const {
    const auto route = m_routes.find(marchId);
    return route == m_routes.end() ? nullptr : route->second.troop;
}
