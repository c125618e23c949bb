/*
 * Puts cities, marches and menus on a map that the player can move and scale. buildMap() has to
 * run before addCity(), because the views hang in nodes of the layout. Depending on `m_mode`, a
 * tap on a city selects it or goes to the subclass as a target. A choice runs from chooseTarget()
 * through showTargets(), if wanted, to endChoice(), which restores the scale and the look of the
 * cities. `m_citys` and `m_routes` hold plain pointers, as the node tree owns the views.
 */
#include "WarMap/MapScene.h"

#include <algorithm>

#include "Home/HomeUI.h"
#include "Util/FindIn.h"
#include "WarMap/LegionMarchPathView.h"
#include "WarMap/MapCityView.h"
#include "WarMap/SightsView.h"
#include "platform/Sprite.h"
#include "shared/war/LegionMapTables.h"

void MapScene::buildMap(const std::string& layout) {
    Node& map = loadLayout(layout);
    map.setAnchorPoint({0, 0});
    const WarGround ground = getGround();
    map.add(std::make_shared<Sprite>(ground.picture()), kGround).setAnchorPoint({0, 0});
    map.addChild(std::make_shared<SightsView>(ground.sights()), kSights);
    m_lands = &map.add(std::make_shared<Sprite>(pictureOfLands(getLands(), map.getContentSize())), kLands);
    m_lands->setAnchorPoint({0, 0});
    // A tap beside the cities closes the menu of the selected city, and so does moving the map.
    const auto leave = [this](const Touch&) {
        // A city that handled the tap has set the flag. Taking it back here lets the next tap
        // beside the cities close the menu again.
        if (!std::exchange(m_isTouchOnView, false)) clearSelection();
    };
    map.setTouch({.onEnded = leave, .onCancelled = leave, .isSwallow = false, .isScale = false});
    m_slideScale.emplace(map, kScale);
    m_slideScale->setSlideHandler([this](Vec) { onViewportChanged(); });
    m_slideScale->setScaleHandler([this](float) { onViewportChanged(); });
    focusePoint({0.5f, 0.5f});
}

WarGround MapScene::getGround() const {
    WarGround ground{.isRealm = isRealm()};
    if (m_csNode) {
        ground.size = m_csNode->getContentSize();
        // The numbers must have no gap: with ore_hole1, ore_hole2 and ore_hole4, only the first
        // two are found.
        for (int i = 1; const Node* mine = m_csNode->find("ore_hole" + std::to_string(i)); ++i)
            ground.mines.push_back(mine->getPosition());
    }
    const auto roads = getRoads();
    for (const auto& [id, ends] : roads) {
        const Vec ratio = getPositionRatio(id);
        const Vec city = ground.cities[id] = {ratio.x * ground.size.width, ratio.y * ground.size.height};
        if (getCityName(id).ends_with("关")) ground.passes.push_back(city);
    }
    ground.addRoads(roads);
    return ground;
}

int MapScene::getOrder(float y) const {
    constexpr float kRows = 690;
    // The height y grows upwards, so low cities get high numbers: the upper edge gives 2, the
    // middle 347 and the lower edge 692. With the extra 1 for a march, this stays below kTroops.
    return kCitys + static_cast<int>((1 - y / m_csNode->getContentSize().height) * kRows);
}

void MapScene::updateOrder(MarchPaoTuView& troop) const {
    troop.setLocalZOrder(getOrder(troop.getPositionY()) + 1);  // in front of the city that it leaves
}

void MapScene::addCity(std::shared_ptr<MapCityView> view) {
    const int id = view->getCityId();
    Node* place = getCityNode(id);
    if (!place) return;
    place->setLocalZOrder(getOrder(place->getBoundingBox().getCenterXY().y));
    const Size size = place->getContentSize();
    view->setPosition(size.width / 2, size.height / 2);
    view->setScale(kFigures);
    // The handler is stored in the view that it points to. A shared pointer here would keep the
    // view alive forever.
    view->setTouchHandler([this, city = view.get()] { onTouchCity(*city); });
    m_citys[id] = view.get();
    place->addChild(std::move(view));
}

void MapScene::update(float dt) {
    LoadingScene::update(dt);
    for (const auto& [id, route] : m_routes) updateOrder(*route.troop);
    // However often refreshLands() is called between two frames, the picture is drawn once. The
    // flag is cleared even without `m_lands`, which loses nothing, as buildMap() draws the current
    // areas.
    if (std::exchange(m_hasNewLands, false) && m_lands)
        m_lands->setTexture(pictureOfLands(getLands(), m_csNode->getContentSize()));
}

void MapScene::setContentSize(Size size) {
    const Size before = getContentSize();
    LoadingScene::setContentSize(size);
    if (!m_slideScale) return;
    m_slideScale->fitScreen(before);
    if (HomeUI::isNarrow(before) != HomeUI::isNarrow(size)) {
        renewOverlay();
        EventDispatcher::instance().dispatcher(home_ui_renewed);
    }
    onViewportChanged();
    if (m_selected) onMenuChanged(m_selected->getCityId());
}

// ---------------------------------------------------------------- moving the map

// Changes the scale of the map. If possible, `point` stays at the same place on the screen. A running movement is
// stopped, because its target was calculated for the old scale.
static void zoom(Node& map, Vec point, float scale) {
    map.stopAllActions();
    DragScale(map, map.getScale()).refreshNode(point, scale);
}

void MapScene::centre(Vec onMap) {
    m_csNode->stopAllActions();
    // If the point is at x = 900 on the screen and the centre at 640, the map should move by -260.
    // coverScreen() can change this at the edge of the map.
    const Vec way = Application::instance().visibleCenter() - m_csNode->convertToWorldSpace(onMap);
    m_csNode->setPosition(coverScreen(*m_csNode, m_csNode->getPosition() + way));
    onViewportChanged();
}

void MapScene::focuseCity(int cityId) {
    if (const Node* city = getCityNode(cityId)) centre(city->getBoundingBox().getCenterXY());
}
void MapScene::focuseMarch(int64_t marchId) {
    if (const Node* troop = getMarchPaoMaEffect(marchId)) centre(troop->getPosition());
}
void MapScene::focusePoint(Vec ratio) {
    const Size size = m_csNode->getContentSize();
    centre({ratio.x * size.width, ratio.y * size.height});
}

Vec MapScene::bringInto(Rect free, Rect box) {
    constexpr float kTime = 0.2f;
    // The two limits align the left and the right edges. With `free` from 60 to 1220 and a box
    // from 1300 to 1400, they are -1240 and -180, so the map moves by -180, the smaller step. If
    // the box is wider than `free`, std::max makes both limits equal, as std::clamp() needs them
    // in order, and the left edges align.
    const Vec way{std::clamp(0.f, free.x - box.x, std::max(free.x - box.x, free.getMaxX() - box.getMaxX())),
                  std::clamp(0.f, free.y - box.y, std::max(free.y - box.y, free.getMaxY() - box.getMaxY()))};
    const Vec now = m_csNode->getPosition(), place = coverScreen(*m_csNode, now + way);
    m_csNode->runAction(sequence(moveTo(kTime, place).eased(Ease::SineOut), call([this] { onViewportChanged(); })));
    return place - now;
}

Vec MapScene::getViewportCenterRatio() const {
    const Vec point = m_csNode->convertToNodeSpace(Application::instance().visibleCenter());
    const Size size = m_csNode->getContentSize();
    return {point.x / size.width, point.y / size.height};
}
Vec MapScene::getPositionRatio(int cityId) const {
    const Node* city = getCityNode(cityId);
    if (!city) return {};
    const Vec place = city->getBoundingBox().getCenterXY();
    const Size size = m_csNode->getContentSize();
    return {place.x / size.width, place.y / size.height};
}

Node* MapScene::getCityNode(int cityId) const {
    return m_csNode ? m_csNode->find(std::to_string(LegionCityConfig::placeOf(cityId))) : nullptr;
}

// ---------------------------------------------------------------- cities

MapCityView* MapScene::getCityView(int cityId) const { return findIn(m_citys, cityId); }

void MapScene::refreshCity(int cityId) {
    if (MapCityView* view = getCityView(cityId)) view->refresh();
}
void MapScene::refreshCitys() {
    for (const auto& [id, view] : m_citys) view->refresh();
}

void MapScene::showMenu(std::shared_ptr<Node> menu, int cityId) {
    if (m_menu) m_menu->removeFromParent();
    m_menu = std::move(menu);
    const Node* city = getCityNode(cityId);
    if (!m_menu || !city) return onMenuChanged(0);
    m_menu->setPosition(city->getBoundingBox().getCenterXY());
    m_menu->setScale(kFigures);
    m_csNode->addChild(m_menu, kMenu);
    onMenuChanged(cityId);
}

void MapScene::onTouchCity(const MapCityView& view) {
    // If two cities overlap, both receive the tap, the front one first. Only the front one reacts.
    if (std::exchange(m_isTouchOnView, true)) return;
    if (m_mode == ShowMode::kSelect) return onTouchTarget(view.getCityId());
    select(view.getCityId());
}

void MapScene::select(int cityId) {
    // The old menu closes first, so a subclass gets onMenuChanged(0) before the new id. A second
    // tap on the same city builds its menu again instead of closing it.
    clearSelection();
    m_selected = getCityView(cityId);
    if (m_selected) m_selected->setSelected(true);
}

void MapScene::clearSelection() {
    // `m_selected` is null before the view reacts, so that onMenuChanged(0) already finds no
    // selected city.
    if (m_selected) std::exchange(m_selected, nullptr)->setSelected(false);
}

void MapScene::chooseTarget(int fromCity, std::set<int> targets) {
    clearSelection();
    m_mode = ShowMode::kSelect;
    m_targets = std::move(targets);
    using Reach = MapCityView::Reach;
    for (const auto& [id, view] : m_citys)
        view->showReach(id == fromCity ? Reach::kOrigin : m_targets.contains(id) ? Reach::kTarget : Reach::kFar);
}

void MapScene::showTargets(int fromCity) {
    // Space between the targets and the edges of the screen. The button to cancel is at the bottom, and the warnings
    // are at the top.
    constexpr float kSide = 60, kFoot = 100, kHead = 90;
    constexpr float kSmallest = 0.5f;  // the map doesn't shrink below this scale here
    const Rect screen = Application::instance().visibleRect();
    const Rect free{screen.x + kSide, screen.y + kFoot, screen.width - 2 * kSide, screen.height - kFoot - kHead};
    const Node* origin = getCityNode(fromCity);
    if (!origin) return;
    Rect all = origin->worldBox();
    for (const int id : m_targets) {
        if (const Node* city = getCityNode(id)) all.merge(city->worldBox());
    }
    const float now = m_csNode->getScale();
    // Scale at which all boxes would fit. At 0.8, with a width of 1160 free and 1450 needed, it's
    // 0.64. With 3000 needed, it's about 0.31, so the map stops at kSmallest.
    const float fitting = now * std::min(free.width / all.width, free.height / all.height);
    const float scale = std::max(kSmallest, fitting);
    if (scale < now) {
        // Only the scale before the first call is kept. If repeated calls shrink the map from 0.8
        // to 0.64 and then to 0.5, endChoice() still goes back to 0.8.
        if (m_scaleBefore == 0) m_scaleBefore = now;
        zoom(*m_csNode, all.getCenterXY(), scale);
    }
    std::set<int> shown = m_targets;
    // Dropping cities without a view guarantees a node for each of the rest, because addCity()
    // enters no view without one. The search for the nearest city relies on this.
    std::erase_if(shown, [this](int id) { return !getCityView(id) || getCityView(id)->isOur(); });
    if (fitting >= kSmallest || shown.empty()) return showAround(fromCity, m_targets, free);
    const int nearest = *std::ranges::min_element(shown, {}, [&](int id) {
        return Vec::getDistance(origin->worldBox().getCenterXY(), getCityNode(id)->worldBox().getCenterXY());
    });
    shown.insert(fromCity);
    showAround(nearest, shown, free);
}

void MapScene::showAround(int cityId, const std::set<int>& others, Rect free) {
    const Node* origin = getCityNode(cityId);
    if (!origin) return;
    const Vec from = origin->worldBox().getCenterXY();
    std::vector<Vec> places;
    for (const int id : others) {
        if (const Node* city = getCityNode(id)) places.push_back(city->worldBox().getCenterXY());
    }
    std::ranges::sort(places, {}, [from](Vec place) { return Vec::getDistance(from, place); });
    Rect shown{from.x, from.y, 0, 0};
    for (const Vec place : places) {
        Rect wider = shown;
        wider.merge({place.x, place.y, 0, 0});
        // A place that doesn't fit is skipped, and a later one in another direction can still fit.
        // With a width of 1000 free and the city at x = 0, places at 300 and -400 need 700, but
        // one at 800 would need 1200 and is left out.
        if (wider.width <= free.width && wider.height <= free.height) shown = wider;
    }
    bringInto(free, shown);
}

void MapScene::endChoice() {
    m_mode = ShowMode::kNormal;
    m_targets.clear();
    // Setting it back to 0 lets the next choice remember its own scale. zoom() reports nothing, so
    // the change is announced here.
    if (const float scale = std::exchange(m_scaleBefore, 0); scale > 0) {
        zoom(*m_csNode, Application::instance().visibleCenter(), scale);
        onViewportChanged();
    }
    for (const auto& [id, view] : m_citys) view->showReach(MapCityView::Reach::kNone);
}

// ---------------------------------------------------------------- marches

void MapScene::showMarch(int64_t id, const MapMarch& march) {
    const auto known = m_routes.find(id);
    // Only the colour and the remaining time of a known march are updated. Other cities, tones or
    // banners for the same id have no effect until removeMarch() has run.
    if (known != m_routes.end()) {
        known->second.path->setWayColor(march.color);
        known->second.troop->continueMarch(march.leftTime);
        return;
    }
    const Node *from = getCityNode(march.fromCity), *to = getCityNode(march.toCity);
    if (!from || !to) return;
    const Vec begin = from->getBoundingBox().getCenterXY(), end = to->getBoundingBox().getCenterXY();
    // The two scales cancel out: a way of 400 is created as 320 and enlarged by 1.25 to 400 again.
    auto& path = m_csNode->add(create<LegionMarchPathView>((end - begin) * kScale, march.color), kRoutes);
    path.setPosition(begin);
    path.setScale(kFigures);
    // The figure keeps away from the southern city, whose roofs would hide it.
    constexpr float kBeside = 80, kAbove = 74;
    // For a way of (400, 300), the factors are 0.5, 0.2 and about 0.25, so the figure keeps (80,
    // 60) away. On a short way, 0.5 limits this to half the way. A vertical way divides by zero,
    // which gives infinity and drops out of the minimum.
    const Vec way = end - begin, apart = way * std::min({0.5f, kBeside / std::abs(way.x), kAbove / std::abs(way.y)});
    auto& troop =
        m_csNode->add(create<MarchPaoTuView>(march, way.y > 0 ? begin + apart : begin, way.y > 0 ? end : end - apart));
    updateOrder(troop);
    troop.setScale(kFigures);
    m_routes[id] = {&path, &troop, march.toCity};
    refreshCity(march.toCity);
}

void MapScene::removeMarch(int64_t id) {
    // The entry goes first, so the march is no longer known when its target city is refreshed at
    // the end.
    const auto route = m_routes.extract(id);
    if (route.empty()) return;
    route.mapped().path->removeFromParent();
    route.mapped().troop->removeFromParent();
    refreshCity(route.mapped().toCity);
}

// Returns a copy of the ids, so the caller can remove marches while going through them.
std::vector<int64_t> MapScene::getShownMarchs() const {
    std::vector<int64_t> shown;
    for (const auto& [id, route] : m_routes) shown.push_back(id);
    return shown;
}

Node* MapScene::getMarchPaoMaEffect(int64_t marchId) const {
    const Route* route = findIn(m_routes, marchId);
    return route ? route->troop : nullptr;
}
