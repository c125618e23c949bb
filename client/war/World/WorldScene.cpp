#include "World/WorldScene.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Dialog.h"
#include "Home/MenuScene.h"
#include "Looks/LookPictures.h"
#include "Serialize.h"
#include "World/CityUI.h"
#include "World/CityView.h"
#include "World/MarchTimeView.h"
#include "World/WorldEvents.h"
#include "World/WorldMapUI.h"
#include "platform/Palette.h"
#include "proto/Map.pb.h"
#include "shared/lord/AppearanceTables.h"
#include "shared/war/CityConfig.h"

REGISTER_SCENE(WorldScene, "World.WorldScene");

namespace {

constexpr int64_t kPlannedWay = -1;  // id of the planned march, which showWay() shows

void tell(const Event<>& event) { EventDispatcher::instance().dispatcher(event); }

}  // namespace

// ---------------------------------------------------------------- loading

void WorldScene::init() {
    MapScene::init();
    setType(SceneType::kWorldScene);
    auto map = std::make_unique<AsynchEvent>([] { worldMap().onGetMapInfoRequest(); });
    map->waitFor<msg::msgs11100>();
    addTask(std::move(map));
    addTask([this] {
        buildMap("GameScene/NodeUI/WorldMap");
        m_csNode->setName("mapLayer");
        observe(worldMap());
    });
    constexpr size_t kCitysInAStep = 8;
    for (size_t i = 0; i < CityConfig::rows().size(); i += kCitysInAStep) {
        addTask([this, i] {
            const auto rows = CityConfig::rows();
            for (size_t n = i; n < std::min(i + kCitysInAStep, rows.size()); ++n) addCity(create<CityView>(rows[n].id));
        });
    }
    addTask([this] {
        m_worldUI = &add(create<WorldMapUI>(), 1);
        for (const auto& [id, march] : worldMap().getAllMarchArmy()) onAddMarchArmy(march);
    });
}

void WorldScene::loadFinish() {
    MapScene::loadFinish();
    if (!worldMap().isInit()) {  // the player isn't on the map, for example because his match is over
        showTipByKey("World_notHere");
        return switchScene<MenuScene>();
    }
    const WorldRole* own = worldMap().getMainRole();
    focuseCity(m_args.focuseCityId > 0 ? m_args.focuseCityId : own ? own->mainCity : 0);
    m_isInit = true;
    tell(world_scene_enter);
    openNextDialog();
    if (getAllDialogs().empty() && worldMap().isInProtected() && worldMap().showsNextFightTimeTip())
        openDialog("Match.MatchFightTimeTipPanel", {{"time", worldMap().getFightTime()}});
}

void WorldScene::onExit() {
    m_isInit = false;
    MapScene::onExit();
}

bool WorldScene::removerDialog(Dialog& dialog) {
    const bool wasOpen = MapScene::removerDialog(dialog);
    if (m_isInit) openNextDialog();
    return wasOpen;
}
void WorldScene::openNextDialog() {
    if (getAllDialogs().empty()) checkDelayDialog();
}

// When a match or war is over for the player, the home screen opens as soon as no dialog has been open for a second. So
// he can read the result first.
void WorldScene::update(float dt) {
    MapScene::update(dt);
    if (!m_isOver || !m_isInit) return;
    constexpr float kUntilHome = 1;
    m_overTime = getAllDialogs().empty() ? m_overTime + dt : 0;
    if (m_overTime < kUntilHome) return;
    m_isOver = false;
    switchScene<MenuScene>();
}

void WorldScene::setUIVisible(bool visible) {
    if (m_worldUI) m_worldUI->setVisible(visible);
}

void WorldScene::renewOverlay() {
    if (!m_worldUI) return;
    const CityUI* town = m_worldUI->getCityUI();
    const int inside = town ? town->getCityId() : 0;
    m_worldUI->removeFromParent();
    m_worldUI = &add(create<WorldMapUI>(), 1);
    if (inside > 0) m_worldUI->enterCity(inside);
}

// ---------------------------------------------------------------- roads and areas

std::map<int, std::vector<int>> WorldScene::getRoads() const {
    std::map<int, std::vector<int>> roads;
    for (const CityConfig& row : CityConfig::rows()) roads[row.id] = row.neighborhood;
    return roads;
}

std::string WorldScene::getCityName(int cityId) const { return CityConfig::find(cityId)->name; }

WarGround WorldScene::getGround() const {
    WarGround ground = MapScene::getGround();
    ground.isSilk = true;
    return ground;
}

// The player's own area comes last, so that its border covers those of its neighbours.
std::vector<HeldLand> WorldScene::getLands() const {
    std::vector<HeldLand> lands;
    const Size size = m_csNode ? m_csNode->getContentSize() : Size{};
    for (const WorldRole& role : worldMap().getRoles()) {
        if (role.isOut()) continue;
        const bool isOwn = role.id == GamePlayer::instance().getPlayerID();
        HeldLand land{.tones = role.getTones(), .border = isOwn ? HeldLand::Border::kGolden : HeldLand::Border::kSewn};
        for (const int city : role.citys) {
            const auto row = WorldCeilsConfig::find(city);
            if (row) land.cells.insert(land.cells.end(), row->ceilList.begin(), row->ceilList.end());
            const Vec ratio = getPositionRatio(city);
            land.towns.push_back({ratio.x * size.width, ratio.y * size.height});
        }
        lands.insert(isOwn ? lands.end() : lands.begin(), std::move(land));
    }
    return lands;
}

void WorldScene::onViewportChanged() {
    if (m_worldUI) m_worldUI->updateMiniMap();
}

void WorldScene::onGetMapInfo() {
    refreshCitys();
    refreshLands();
}

void WorldScene::onCityChanged(int cityId, bool hasOwnerChanged) {
    const MapCityView* view = getCityView(cityId);
    if (!view) return;
    refreshCity(cityId);
    if (view == getSelected() && !hasOwnerChanged && m_worldUI) m_worldUI->showCity(cityId);
    if (!hasOwnerChanged) return;
    if (view == getSelected()) clearSelection();
    refreshLands();
    if (cityId == m_fromCity) exitSelectMode();
}

// A fight changes the buttons of the city's menu, so the menu closes.
void WorldScene::onCityFight(int cityId) {
    if (getSelected() && getSelected()->getCityId() == cityId) clearSelection();
}

// ---------------------------------------------------------------- menus, and the inside of a city

void WorldScene::onMenuChanged(int cityId) {
    if (m_worldUI) m_worldUI->showCity(cityId);
    if (cityId == 0) return;
    // The map moves unless the city is near the middle of the screen, where no panel covers the buttons of its menu.
    constexpr float kPanels = 330;  // width of the panels on the right, and of half the menu
    const float left = Application::instance().visibleCenter().x - 150;
    const Rect free{left, 150, Application::instance().visibleRect().getMaxX() - kPanels - left, 180};
    const Node* city = getCityNode(cityId);
    if (city && !free.isContainsPoint(city->worldBox().getCenterXY())) focuseCity(cityId);
    tell(city_nemu_open);
    tell(city_menu_open);
}

void WorldScene::enterCity(int cityId) {
    clearSelection();
    closeAllDialog();
    setShowMode(ShowMode::kBuild);
    m_csNode->setVisible(false);
    m_worldUI->enterCity(cityId);
    tell(enter_city);
}

void WorldScene::exitCity() {
    if (getShowMode() != ShowMode::kBuild) return;
    setShowMode(ShowMode::kNormal);
    m_csNode->setVisible(true);
    m_worldUI->exitCity();
    tell(exit_city);
}

// ---------------------------------------------------------------- choosing the target of a march

void WorldScene::enterSelectMode(int fromCity) {
    exitCity();
    closeAllDialog();
    m_fromCity = fromCity;
    findTargets();
    showTargets(fromCity);
}

void WorldScene::findTargets() {
    chooseTarget(m_fromCity, worldMap().getTargets(m_fromCity));
    m_worldUI->refreshModelVisible();
}

void WorldScene::onFightTimeStart() {
    refreshCitys();
    if (getShowMode() != ShowMode::kSelect) return;
    findTargets();
    if (getAllDialogs().empty()) showTargets(m_fromCity);
}

void WorldScene::exitSelectMode() {
    m_fromCity = 0;
    endChoice();
    m_worldUI->refreshModelVisible();
}

void WorldScene::onEscape() {
    if (getShowMode() == ShowMode::kSelect) return exitSelectMode();
    exitCity();
    clearSelection();
}

void WorldScene::onTouchTarget(int cityId) {
    if (!getTargets().contains(cityId)) return showTipByKey(worldMap().isInProtected() ? "11160" : "World_noWay");
    const WorldCity* from = worldMap().getCity(m_fromCity);
    if (from && from->isFighting()) return showTipByKey("11152");  // no troops can leave it
    openDialog("World.TroopEmbattlePanel", {{"fromCity", m_fromCity}, {"toCity", cityId}});
}

void WorldScene::showWay(int fromCity, int toCity) {
    removeMarch(kPlannedWay);
    const WorldCity* to = worldMap().getCity(toCity);
    // The dialog has closed without a march, so the player can choose another target.
    if (!to && getShowMode() == ShowMode::kSelect) return showTargets(m_fromCity);
    if (!to || !getCityNode(fromCity)) return;
    clearSelection();
    showMarch(kPlannedWay, {.fromCity = fromCity, .toCity = toCity, .color = Palette::jade1});
    getMarchPaoMaEffect(kPlannedWay)->setVisible(false);
    // Show the way in the upper part of the screen, above the dialog that is about to open.
    const Vec a = getPositionRatio(fromCity), b = getPositionRatio(toCity);
    constexpr float kLower = 0.03f;
    focusePoint({(a.x + b.x) / 2, (a.y + b.y) / 2 - kLower});
}

// ---------------------------------------------------------------- marches

// The line of a march is green if the player has sent it, red if it attacks one of his cities, and bronze otherwise.
void WorldScene::onAddMarchArmy(const MarchArmy& march) {
    const int64_t whole = std::max<int64_t>(march.endTime - march.startTime, 1);
    const WorldRole* owner = worldMap().getRole(march.ownerId);
    const bool isAgainstMe = march.isEnemyToMyCity();
    showMarch(march.id, {.fromCity = march.fromCity,
                         .toCity = march.toCity,
                         .color = march.isMy()  ? Palette::jade1
                                  : isAgainstMe ? Palette::cinnabar2
                                                : Palette::bronze1,
                         .tones = owner ? owner->getTones() : "",
                         .banner = owner ? owner->mark : "",
                         .progress = 1 - static_cast<double>(march.getLeftTime()) / static_cast<double>(whole),
                         .leftTime = march.getLeftTime()});
    Node* troop = getMarchPaoMaEffect(march.id);
    if (!troop || troop->find("time")) return;
    const bool goesLeft = getPositionRatio(march.toCity).x < getPositionRatio(march.fromCity).x;
    const Size size = troop->getContentSize();
    // The emperor's carriage is higher than soldiers, so his banner and the time are above it.
    const float raised = owner && owner->marchSkin == kEmperorMarch ? 22 : 0;
    troop->setAnchorPoint(troop->getAnchorPoint() - Vec{0, raised / size.height});
    const Vec foot{troop->getAnchorPoint().x * size.width, troop->getAnchorPoint().y * size.height};
    if (owner && owner->marchSkin > kDefaultSkin) {
        constexpr float kSmall = 0.5f;
        constexpr int kBehindBanner = -1;
        troop->need("soldier").setVisible(false);
        addMarchSkin(troop->add(std::make_shared<Node>(), kBehindBanner), foot, owner->marchSkin, kSmall,
                     {.tones = owner->getTones(), .isMirrored = goesLeft, .isMoving = true});
    }
    // The time is on the other side of the pole than the banner.
    constexpr float kBeside = 34, kUp = 35;
    troop->add(create<MarchTimeView>(march.id)).setPosition(foot + Vec{goesLeft ? -kBeside : kBeside, kUp + raised});
}

void WorldScene::onRemoveMarchArmy(int64_t armyId) { removeMarch(armyId); }
