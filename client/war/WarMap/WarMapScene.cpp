#include "WarMap/WarMapScene.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Home/MenuScene.h"
#include "Serialize.h"
#include "Util/Text.h"
#include "WarMap/WarCityView.h"
#include "WarMap/WarMapUI.h"
#include "platform/Palette.h"

// ---------------------------------------------------------------- loading

void WarMapScene::init() {
    MapScene::init();
    addTask([this] {
        buildMap(getLayoutFile());
        observe(getMap());
        refreshRoutes();
    });
    constexpr int kCitysInAStep = 8;
    const auto [first, last] = getMap().getCityRange();
    for (int id = first; id <= last; id += kCitysInAStep) {
        addTask([this, id, end = std::min(id + kCitysInAStep - 1, last)] {
            for (int city = id; city <= end; ++city) {
                if (getMap().getCity(city)) addCity(makeCity(city));
            }
        });
    }
    addTask([this] { m_ui = &add(makeOverlay()); });
}

void WarMapScene::renewOverlay() {
    if (!m_ui) return;
    m_ui->removeFromParent();
    m_ui = &add(makeOverlay());
}

void WarMapScene::loadFinish() {
    constexpr float kOnTablet = 0.7f;  // narrow screens, such as those of tablets, show more of the map
    if (WorldUI::isNarrow()) m_csNode->setScale(kOnTablet);
    MapScene::loadFinish();
    // This happens if the player's legion has left the war during the loading. PopDialogManager shows the message on
    // the home screen.
    if (getMap().getId() > 0 && !getMap().isInit()) return switchScene<MenuScene>();
    const int home = getMap().getMyLegionCityId();
    focuseCity(home);
    if (const LegionCity* city = getMap().getCity(home); city && m_ui) {
        // Show our own cities beside the main city, or all cities beside it if none of them is ours.
        const std::vector<int>& all = city->getNeighborhood();
        std::set<int> beside(all.begin(), all.end());
        const auto isOurs = [this](int id) { return getMap().getCity(id) && getMap().getCity(id)->isOur(); };
        if (std::ranges::any_of(beside, isOurs)) std::erase_if(beside, std::not_fn(isOurs));
        constexpr float kSide = 60, kNotes = 50, kAbove = 80;  // space that a city needs around its centre
        Rect free = m_ui->getFreeAreaBesideList();
        free = {free.x + kSide, free.y + kNotes, free.width - 2 * kSide, free.height - kNotes - kAbove};
        showAround(home, beside, free);
    }
    EventDispatcher::instance().dispatcher(getLoadedEvent());
}

// ---------------------------------------------------------------- roads and areas

std::map<int, std::vector<int>> WarMapScene::getRoads() const {
    std::map<int, std::vector<int>> roads;
    for (const auto& [id, city] : getMap().getAllCitys()) roads[id] = city->getNeighborhood();
    return roads;
}

std::vector<HeldLand> WarMapScene::getLands() const {
    const WarMap& map = getMap();
    std::map<std::string, HeldLand> lands;
    for (const auto& [id, city] : map.getAllCitys()) {
        const std::string tones = map.getLegionColor(city->getLegionId());
        if (tones.empty()) continue;
        HeldLand& land = lands[tones];
        land.tones = tones;
        const std::vector<int>& cells = map.getCityCeils(id);
        land.cells.insert(land.cells.end(), cells.begin(), cells.end());
    }
    std::vector<HeldLand> all;
    for (auto& [tones, land] : lands) all.push_back(std::move(land));
    return all;
}

void WarMapScene::onViewportChanged() {
    if (m_ui) m_ui->updateMiniMap();
}

// Moves the map until the city, its labels and its menu are visible, and closes the list on the left if it covers them.
void WarMapScene::onMenuChanged(int cityId) {
    if (!m_ui) return;
    if (cityId == 0) return m_ui->makeRoom(INFINITY);
    constexpr float kSide = 180, kNotes = 88, kOrders = 190;
    const Vec city = getCityNode(cityId)->worldBox().getCenterXY();
    const float zoom = m_csNode->getScale() * kFigures;
    const Rect box{city.x - kSide * zoom, city.y - kNotes * zoom, 2 * kSide * zoom, (kNotes + kOrders) * zoom};
    m_ui->makeRoom(box.x + bringInto(m_ui->getFreeArea(), box).x);
}

void WarMapScene::onGetLegionMapInfo() {
    refreshCitys();
    refreshRoutes();
    refreshLands();
}

void WarMapScene::onLegionMapStartFight() {
    refreshCitys();
    refreshTargets();
    if (getShowMode() == ShowMode::kSelect && getAllDialogs().empty()) showTargets(m_order.fromCity);
}

void WarMapScene::onCityInfoChanged(const CityChange& change) {
    const MapCityView* view = getCityView(change.cityId);
    if (!view) return;  // the view hasn't been created yet
    // The menu stays open if the change doesn't affect it, so that the buttons don't disappear under the player's
    // finger.
    const bool isNew = change.hasOwnerChanged || change.hasFightChanged || change.hasBuildingChanged;
    if (isNew && view == getSelected()) clearSelection();
    refreshCity(change.cityId);
    if (!change.hasOwnerChanged) return;
    refreshLands();
    refreshRoutes();
    if (getShowMode() != ShowMode::kSelect) return;
    if (change.cityId != m_order.fromCity) return refreshTargets();
    exitSelectMode();  // the start of the march has a new owner
    showTips(Serialize::format("LegionScene_lostOrigin", getMap().getCityName(change.cityId)));
}

// ---------------------------------------------------------------- choosing the target of a march

void WarMapScene::enterSelectMode(const MarchOrder& order) {
    m_order = order;
    chooseTarget(order.fromCity, {});
    refreshTargets();
    showTargets(order.fromCity);
}

void WarMapScene::exitSelectMode() {
    const int origin = std::exchange(m_order, {}).fromCity;
    endChoice();
    if (m_ui) m_ui->refreshModelVisible();
    focuseCity(origin);  // the choice of the target has moved the map
}

void WarMapScene::cancelSelectMode() {
    const int origin = m_order.fromCity;
    exitSelectMode();
    select(origin);
}

void WarMapScene::onEscape() {
    if (getShowMode() == ShowMode::kSelect) return cancelSelectMode();
    clearSelection();
}

void WarMapScene::refreshTargets() {
    if (getShowMode() != ShowMode::kSelect) return;
    const bool isOre = m_order.transType == LegionTransType::kMineral;
    std::set<int> targets;
    for (const int id : MapPath::getMapAroundCity(getMap(), m_order.fromCity,
                                                  isOre ? std::optional(LegionBuildType::kWarehouse) : std::nullopt)) {
        const LegionCity* city = getMap().getCity(id);
        if (city && id != m_order.fromCity && isTarget(*city)) targets.insert(id);
    }
    chooseTarget(m_order.fromCity, std::move(targets));
    if (m_ui) m_ui->refreshModelVisible();
}

void WarMapScene::onTouchTarget(int cityId) {
    if (!getTargets().contains(cityId)) {
        const LegionCity* city = cityId == m_order.fromCity ? nullptr : getMap().getCity(cityId);
        showTipByKey(city && city->isInProtected() ? "legion_junce_protected" : "LegionScene_noWay");
        return;
    }
    openDialog(getMarchPanel(), {{"fromCity", m_order.fromCity},
                                 {"toCity", cityId},
                                 {"biandui", m_order.biandui},
                                 {"transType", static_cast<int>(m_order.transType)},
                                 {"resList", m_order.resList}});
}

// ---------------------------------------------------------------- marches

namespace {

// Marches with ore are bronze. Other marches are red if exactly one of the two cities is ours, and otherwise green. But
// our own marches to our cities are never red.
Color colorOf(const WarMap& map, const LegionMarch& march) {
    if (march.getTransType() == LegionTransType::kMineral) return Palette::bronze2;
    const LegionCity *from = map.getCity(march.getFromCity()), *to = map.getCity(march.getToCity());
    const bool isFromOurs = from && from->isOur(), isToOurs = to && to->isOur();
    return isFromOurs == isToOurs || (march.isOur() && isToOurs) ? Palette::jade1 : Palette::cinnabar2;
}

// Returns our legion for our marches. For other marches, returns the owner of the city from which they come.
int64_t legionOf(const WarMap& map, const LegionMarch& march) {
    const LegionCity* from = map.getCity(march.getFromCity());
    return march.isOur() ? map.getMyLegionId() : from ? from->getLegionId() : 0;
}

}  // namespace

// Shows the marches that concern our legion. This can change when a city gets a new owner.
void WarMapScene::refreshRoutes() {
    for (const int64_t id : getShownMarchs()) {
        const LegionMarch* march = getMap().getMarch(id);
        if (!march || !march->isVisibleOnMap()) removeMarch(id);
    }
    for (const LegionMarch* march : getMap().getMarchList()) onAddMarch(march->getId());
}

void WarMapScene::onAddMarch(int64_t id) {
    const WarMap& map = getMap();
    const LegionMarch* march = map.getMarch(id);
    if (!march || !march->isVisibleOnMap()) return;
    const int64_t legionId = legionOf(map, *march);
    const LegionGroup* legion = map.getLegion(legionId);
    showMarch(id, {.fromCity = march->getFromCity(),
                   .toCity = march->getToCity(),
                   .color = colorOf(map, *march),
                   .tones = map.getLegionColor(legionId),
                   .banner = legion ? Text::getChar(legion->getName(), 1) : std::string(),
                   .progress = march->getProgress(),
                   .leftTime = march->getLeftTime()});
}
