/*
 * Draws a city on the legion war map, keeps its countdowns, box, merchant and tower shots current,
 * and builds its menu. refresh() updates the base view first and then each part in turn.
 * Strategies and the box renew themselves with timers of one second, while the tower relies on
 * m_marchs: refreshTower() fills it, update() counts the time for each march, and shoot() draws
 * the arrow. makeMenu() depends on none of this and reads the city directly.
 */
#include "LegionWar/LegionCityView.h"

#include <cmath>

#include "LegionWar/LegionMapManager.h"
#include "Obj/ArrowNode.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "Util/TimeText.h"
#include "WarMap/GameMapManager.h"
#include "WarMap/MapPart.h"
#include "WarMap/WarMapScene.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/Sprite.h"

void LegionCityView::init() {
    WarCityView::init();
    loadCity("LegionScene/NodeUI/LegionCity");
    need("boxNode.box").onTap([] { g_scene->openDialog("Map.LegionWarBoxPanel"); });
}

void LegionCityView::refresh() {
    WarCityView::refresh();
    const LegionCity* shown = city();
    // The methods called below use city() without a check of their own, so they must not run
    // without a city.
    if (!shown) return;
    need<Label>("buildname").setString(Serialize::format("LegionScene_number", shown->getId(), shown->getBuildName()));
    // A city at its highest level shows no effect, even if isInBuilding() is true: level 2 of 3
    // can show it, level 3 of 3 can't.
    showEffect("BuildImpact", {0, 20}, shown->isInBuilding() && shown->getLevel() < shown->getMaxLevel());
    refreshStrategies();
    refreshBox();
    refreshShop();
    refreshTower();
}

// ---------------------------------------------------------------- legion strategies, box and merchant

void LegionCityView::refreshStrategies() {
    // The whole list decides which effects are shown, but the countdown and the legion's name come
    // from its `first` entry alone.
    const auto strategies = LegionMapManager::instance().getEffectJunCesInCity(getCityId());
    const auto holds = [&strategies](LegionStrategyType type) {
        return std::ranges::any_of(strategies.all, [type](const auto* strategy) { return strategy->getId() == type; });
    };
    showEffect("Huo", {-20, 24}, holds(LegionStrategyType::kTuCheng));
    showEffect("JiHuo", {20, 24}, holds(LegionStrategyType::kQiangXi));
    showEffect("BaGua2", {0, 0}, holds(LegionStrategyType::kBaGua));
    // Refreshed here, because the protection can end with a legion strategy.
    refreshEffect(need("city"), "Protection", city()->isInProtected());
    const LegionStrategy* first = strategies.first;
    need("time").setVisible(first != nullptr);
    // Stays null without a strategy, and also if the map doesn't know the legion. In the second
    // case the countdown is shown without a name.
    const LegionGroup* legion = first ? warMap(getMapType()).getLegion(first->getUsedLegionId(getCityId())) : nullptr;
    need("user").setVisible(legion != nullptr);
    if (legion) need<Label>("user").setString(legion->getName());
    if (!first) return;
    need<Label>("time").setString(
        Serialize::format("LegionScene_holds", formatTime("H:M:S", first->getLeftHoldTime(getCityId()))));
    // Calls this method again after a second, so that the countdown moves and effects disappear
    // when their strategy ends. Without a first strategy the method has already returned, and no
    // new timer is set.
    setTimer(1, [this] { refreshStrategies(); }, "strategies");
}

void LegionCityView::refreshBox() {
    const LegionMapManager& war = LegionMapManager::instance();
    const LegionMapManager::BoxTime time = war.getWarBoxLeftTime();
    const bool isHere =
        time.state == LegionBoxState::kAppear && std::ranges::count(war.getAppearCitys(), getCityId()) > 0;
    Node &holder = need("boxNode"), &box = holder.need("box");
    // The animation is touched only when the box appears or disappears. Going up and down takes
    // 0.8 + 0.8 = 1.6 seconds, but the timer calls this method every second, so a restart on each
    // call would never let the box finish its way.
    if (holder.isVisible() != isHere) {
        constexpr float kRise = 5, kTime = 0.8f;
        holder.setVisible(isHere);
        box.stopAllActions();
        // Stopping can leave the box halfway up, so it goes back to its resting height before a
        // new animation starts.
        box.setPositionY(0);
        const float x = box.getPositionX();
        if (isHere)
            box.runAction(repeatForever(sequence(moveTo(kTime, {x, kRise}).eased(Ease::SineInOut),
                                                 moveTo(kTime, {x, 0}).eased(Ease::SineInOut))));
    }
    if (!isHere) return;
    holder.need<Label>("boxtime").setString(formatTime("H:M:S", time.seconds));
    // Set only while the box is here. After it has gone, the next refresh() of the view has to
    // discover a new one.
    setTimer(1, [this] { refreshBox(); }, "box");
}

// Our barracks have a merchant. TerrBarrackShopView hides him when the last shop of the war has closed.
void LegionCityView::refreshShop() {
    Node& place = need("shop");
    const bool isOurs = city()->isOur() && city()->isBarracks();
    // The children of the node serve as the state: nothing happens if the merchant is wanted and
    // present, or unwanted and absent. This keeps repeated refreshes from adding a second
    // merchant.
    if (isOurs == !place.getChildren().empty()) return;
    if (isOurs)
        addMapPart(place, "TerrBarrackShopView", {{"city", getCityId()}});
    else
        place.removeAllChildren();
}

// ---------------------------------------------------------------- the tower

double LegionCityView::getAttackInterval() const {
    // Every building type except the bolt tower uses the arrow tower's tech here, so
    // refreshTower() asks isAlertBuilding() first. Without the tech the interval is 0 and no march
    // is tracked.
    const bool isBolt = city()->getBuildType() == LegionBuildType::kBoltTower;
    const LegionTech* tech = city()->getTech(isBolt ? LegionTechType::kReduceBoltDamageInterval
                                                    : LegionTechType::kReduceArrowDamageInterval);
    return tech ? tech->getTechAttrValue(isBolt ? LegionTechAttrType::kReduceBoltAttackInterval
                                                : LegionTechAttrType::kReduceArrowAttackInterval)
                : 0;
}

void LegionCityView::refreshTower() {
    // A new map is built, so marches that have arrived or no longer count as a threat drop out.
    // Known marches keep their time: with an interval of 3 seconds, one that has waited 1.2 stays
    // at 1.2, while a new one starts at 3 and is shot at in the next update().
    std::map<int64_t, double> marchs;
    if (city()->isAlertBuilding() && getAttackInterval() > 0) {
        for (const LegionMarch* march :
             warMap(getMapType()).getMarchList([this](const LegionMarch& m) { return city()->isAlertMarch(m); })) {
            const auto known = m_marchs.find(march->getId());
            marchs[march->getId()] = known == m_marchs.end() ? getAttackInterval() : known->second;
        }
    }
    m_marchs = std::move(marchs);
    scheduleUpdate(!m_marchs.empty());
}

void LegionCityView::update(float dt) {
    const double interval = getAttackInterval();
    for (auto& [march, time] : m_marchs) {
        time += static_cast<double>(dt);
        if (time < interval) continue;
        // Subtracts the interval instead of setting 0, so that late frames don't add up to a
        // slower tower: with an interval of 2, a time of 2.03 leaves 0.03. A march gets at most
        // one shot per frame, even after a long one.
        time -= interval;
        shoot(march);
    }
}

// Only draws the shot; no damage is calculated here. Nothing is drawn if the map scene isn't
// running, the march has no troop on it, or the troop is within 10 units of the city's centre.
void LegionCityView::shoot(int64_t marchId) {
    constexpr float kNear = 10;
    constexpr int kAboveTroops = 701;
    const WarMapScene* scene = WarMapScene::running();
    const Node* troop = scene ? scene->getMarchPaoMaEffect(marchId) : nullptr;
    if (!troop) return;
    const Vec from = scene->getCityNode(getCityId())->getBoundingBox().getCenterXY(), to = troop->getPosition();
    const float distance = Vec::getDistance(from, to);
    if (distance <= kNear) return;
    const auto arrow = create<ArrowNode>(
        ArrowNode::Info{.path = {.bx = from.x, .by = from.y, .ex = to.x, .ey = to.y, .time = 1, .av = distance},
                        .node = std::make_shared<Sprite>("WarScene/Buttlet.png")});
    // Keeps the march's id instead of the node, because the troop or the whole scene can be gone
    // when the arrow lands. Both are looked up again.
    arrow->setEndHandler([marchId] {
        constexpr float kFlash = 0.1f;
        const WarMapScene* running = WarMapScene::running();
        Node* hit = running ? running->getMarchPaoMaEffect(marchId) : nullptr;
        if (!hit) return;
        hit->setColor({255, 0, 0});
        hit->setTimer(kFlash, [hit] { hit->setColor(kWhite); }, "hit");
    });
    troop->getParent()->addChild(arrow, kAboveTroops);
}

// ---------------------------------------------------------------- the menu

std::shared_ptr<Node> LegionCityView::makeMenu() const {
    if (!city()) return nullptr;
    const LegionCity& shown = *city();
    const auto opens = [this](Node& button, const char* dialog) {
        // The handler keeps the city's id and not the view. It also keeps the bare pointer to the
        // dialog's name, which must therefore outlive the menu, as the string literals below do.
        button.onTap([dialog, id = getCityId()] { g_scene->openDialog(dialog, {{"city", id}}); });
    };
    constexpr const char* kFight = "Map.LegionBattleLogPanel";
    if (!shown.isOur()) {
        auto menu = Layout::load(shown.isEmpty() ? "LegionScene/NodeUI/LegionOtherSelect"
                                                 : "LegionScene/NodeUI/LegionEnemySelect");
        // Both layouts offer the same two actions under different node names, so the test that
        // chose the layout must also choose the names.
        opensFight(menu->need(shown.isEmpty() ? "otherclick.see" : "see"), kFight);
        opens(menu->need(shown.isEmpty() ? "otherclick.plan" : "ownclick.jice"), "Map.JunCeUsePanel");
        return menu;
    }
    auto menu = Layout::load("LegionScene/NodeUI/LegionMySelect");
    Node& buttons = menu->need("ownclick");
    // Two pairs of buttons exclude each other. A city that is fighting and has no building shows
    // "guanzhan" and "gaizao", but neither "troops" nor "keji".
    const bool isBuilt = shown.getBuildType() != LegionBuildType::kNone;
    buttons.need("troops").setVisible(!shown.isFighting());
    buttons.need("guanzhan").setVisible(shown.isFighting());
    buttons.need("keji").setVisible(isBuilt);
    buttons.need("gaizao").setVisible(!isBuilt);
    opens(buttons.need("troops"), "Map.LegionTroopsPanel");
    opens(buttons.need("jice"), "Map.JunCeUsePanel");
    opens(buttons.need("keji"), "Map.LegionCityConstructePanel");
    opens(buttons.need("gaizao"), "Map.LegionCityRemakePanel");
    opensFight(buttons.need("guanzhan"), kFight);
    return menu;
}
