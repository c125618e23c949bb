/*
 * Shows the fight that the BattlePlayer replays. onEnter() builds the layers, registers the scene
 * as the player's field and observer, and adds views for troops that already exist. After that,
 * update() drives the player, whose calls come back here to add or remove views, shake the map and
 * darken it during hero skills. The troop views and the dark mask are children of the map layer,
 * so they move and scale together. The layers and the player share the speed in m_clock, which
 * keeps animations and actions in step.
 */
#include "Battle/BattleSceneView.h"

#include <algorithm>

#include "Battle/BattleDataManager.h"
#include "Battle/BattleUI.h"
#include "Battle/TroopsPlace.h"
#include "Battle/TroopsView.h"
#include "Setting.h"
#include "Skill/SkillCommon.h"
#include "Util/NodeUtil.h"
#include "platform/Audio.h"
#include "platform/Files.h"
#include "platform/Log.h"
#include "platform/Sprite.h"

REGISTER_SCENE(BattleTestSceneView, "Battle.BattleTestSceneView");

namespace {

constexpr float kDarkness = 210;  // opacity of the dark mask, from 0 to 255
constexpr float kDarkenTime = 0.15f, kLightenTime = 0.25f;

// How the battlefield is moved and scaled if the screen is too narrow for all troops.
struct Fit {
    float shift = 0, scale = 1;
};
// Finds the smallest change that brings the outer troops onto the screen. Moving is preferred, and
// the layers are only scaled down if the troops need more than the whole width.
Fit fitOf(const BattleSceneConfig& config, float width) {
    constexpr float kHalfTroop = 70;
    const float middle = AppCofing::designSize.width / 2;
    float left = 0, right = 0;  // the outermost troops, as offsets from the middle of the screen
    for (const auto& [id, slot] : config.troop) {
        // The last two digits of an id are the position within the side. The wall, higher
        // positions and places outside the design width don't count.
        if (id % 100 >= kWallSoilderIndex || slot.x < 0 || slot.x > 2 * middle) continue;
        left = std::min(left, slot.x - middle - kHalfTroop);
        right = std::max(right, slot.x - middle + kHalfTroop);
    }
    // The bounds are the shifts at which the outermost troop touches the left or right border.
    // With width 800, left -450 and right 300 they are 50 and 100, so the shift is 50. The
    // condition also guarantees that the lower bound isn't above the upper one, which std::clamp
    // requires.
    if (right - left <= width) return {.shift = std::clamp(0.f, -width / 2 - left, width / 2 - right)};
    const float scale = width / (right - left);
    // Centers the scaled troops. With width 800, left -400 and right 500, the scale is 0.89 and
    // the shift about -44, so the troops reach from -400 to 400.
    return {.shift = -scale * (left + right) / 2, .scale = scale};
}

}  // namespace

// ---------------------------------------------------------------- the scene

BattlePlayer& BattleSceneView::getPlayer() const { return BattleDataManager::instance().getPlayer(); }
void BattleSceneView::addBattleUI() { add(create<BattleUI>(*this), kUiLayer); }

void BattleSceneView::onEnter() {
    // Must come first, because onAddTroops() puts its views into the map layer.
    initLayer();
    addBattleUI();
    getPlayer().setField(this);
    observe(getPlayer());
    // These troops were added before the scene observed the player, so their views are created
    // here. Positions above the wall have no view.
    for (const bool isEnemy : {false, true}) {
        for (int pos = 1; pos <= kWallSoilderIndex; ++pos) {
            if (const auto troops = getPlayer().getTroops(pos, isEnemy)) onAddTroops(*troops);
        }
    }
    scheduleUpdate();
    Audio::playMusic("Bg_Fighting.mp3");
    // Runs last, when the scene is complete. The exchange makes sure that the handler is called
    // only once.
    if (const auto handler = std::exchange(m_initHandler, nullptr)) handler();
}

void BattleSceneView::onExit() {
    Scene::onExit();
    // Detached before the player is cleared, so that it no longer uses this scene for delays or
    // shaking.
    getPlayer().setField(nullptr);
    BattleDataManager::instance().clear();
    Audio::stopMusic();
}

void BattleSceneView::initLayer() {
    const BattleSceneConfig& config = TroopsPlace::sceneOf(getPlayer().getMapInfoId());
    const auto addLayer = [&](const char* name, int order) {
        Node& layer = add(std::make_shared<Node>(), order);
        layer.setName(name);
        layer.setContentSize(AppCofing::designSize);
        // Scaling has to happen around the middle, because fitOf() measures its offsets from
        // there.
        layer.setAnchorPoint({0.5f, 0.5f});
        layer.setTimeScale(m_clock);
        return &layer;
    };
    m_mapLayer = addLayer("map", kMapLayer);
    m_effectLayer = addLayer("effects", kEffectLayer);

    const auto addGround = [](Node& layer, const std::string& file) {
        return &layer.add(std::make_shared<Sprite>(file), -1);
    };
    const std::string ground = config.image.fileIn(m_land);
    m_grounds = {addGround(*m_mapLayer, ground)};
    if (!config.image.dixing.empty()) m_grounds.push_back(addGround(*m_mapLayer, config.image.dixing));
    // A second copy of the ground, placed in the scene itself. It doesn't shake with the map and
    // so fills the borders that the shaking map uncovers.
    m_edge = addGround(*this, ground);
    m_edge->setVisible(false);
    // Belongs to the map layer so that single troops can be drawn above or below it by their
    // order.
    m_maskLayer = &m_mapLayer->add(std::make_shared<ColorLayer>(kBlack, kDarkness), kMaskLayer);
    m_maskLayer->setVisible(false);
    fitLayers();

    // The smoke is only decoration. If its figure is missing, the scene shows no drawing.
    constexpr const char* kSmoke = "ZhanDou";
    if (!Files::exists("figures/" + std::string(kSmoke) + ".json")) return;
    const bool isStage = getPlayer().getPlayMode() == PlayMode::kStage;
    m_effectLayer
        ->add(createEffect(kSmoke, {.isLoop = true, .action = isStage ? "animation" : "animation2"}), kZhanHuoLayer)
        .setPosition(AppCofing::designSize.width / 2, AppCofing::designSize.height / 2);
}

void BattleSceneView::setContentSize(Size size) {
    Scene::setContentSize(size);
    // The size can be set before the layers exist. initLayer() fits them itself when it has built
    // them.
    if (m_maskLayer) fitLayers();
}

void BattleSceneView::fitLayers() {
    const BattleSceneConfig& config = TroopsPlace::sceneOf(getPlayer().getMapInfoId());
    const Size screen = getContentSize();
    const Fit fit = fitOf(config, screen.width);
    for (Node* layer : {m_mapLayer, m_effectLayer}) {
        layer->setScale(fit.scale);
        layer->setPlacement({.shift = {fit.shift, 0}});
    }
    const auto& image = config.image;
    const auto fitGround = [&](Sprite& ground, float shift) {
        // The ground shrinks with its layer, so it has to be larger by the same factor. At width
        // 800 and scale 0.8 it covers 1000, which is 800 on the screen.
        ground.cover({screen.width / fit.scale, screen.height / fit.scale});
        ground.setPlacement({.shift = {image.x + shift, image.y}});
    };
    for (Sprite* ground : m_grounds) fitGround(*ground, 0);
    // The other grounds are moved by their layer, but the edge is outside it and needs the shift
    // itself.
    fitGround(*m_edge, fit.shift);
    // The mask is larger than the screen, because the map shakes during hits.
    m_maskLayer->setContentSize({2 * screen.width, 2 * screen.height});
    m_maskLayer->setPlacement({});
}

void BattleSceneView::update(float dt) {
    // The layers get their speed from m_clock through setTimeScale(), but the player isn't a node,
    // so its time is multiplied here.
    getPlayer().update(dt * m_clock->factor);
    m_edge->setVisible(m_mapLayer->getShake() != Vec{});
}

void BattleSceneView::after(float seconds, std::function<void()> listener) {
    // The timer belongs to the map layer, so the delay follows the speed of the replay.
    m_mapLayer->setTimer(seconds, std::move(listener));
}

// While a stronger shake is running, a weaker one is ignored.
void BattleSceneView::shake(float x, float y, float seconds) {
    const float size = std::max(x, y);
    // While a shake of size 10 is running, one of size 6 is ignored, and one of size 10 or more
    // replaces it.
    if (m_mapLayer->hasRunningActions() && size < m_shakeSize) return;
    m_shakeSize = size;
    m_mapLayer->stopAllActions();
    // The `::` is needed, because this method hides the global function with the same name.
    m_mapLayer->runAction(::shake(seconds, x, y));
}

void BattleSceneView::addBanner(std::shared_ptr<Node> banner) {
    // The banner is a child of the scene, not of the map layer, so it doesn't inherit the replay
    // speed.
    banner->setTimeScale(m_clock);
    addChild(std::move(banner), kMapLayer);
}

// ---------------------------------------------------------------- troops

void BattleSceneView::onAddTroops(BattlePerformer& troops) {
    // Takes back what onTroopsDead() may have set, because with a new troop the fight goes on.
    for (const auto& [id, view] : m_troopsViews) view->setWinner(false);
    if (!troops.isAlive() || troops.isMonster() || troops.getIndex() > kWallSoilderIndex) return;
    // A revived or replaced troop can still have a view under this id. Overwriting the map entry
    // alone would leave the old view in the layer.
    onRemoveTroops(troops);
    const auto* slot = TroopsPlace::slotOf(troops);
    if (!slot) return logLine("battle: no place for troop " + std::to_string(troops.getId()));
    const auto view = TroopsView::create(troops);
    view->setAnchorPoint({0.5f, 0.5f});
    view->setPosition(TroopsPlace::getConfigPosition(troops));
    view->setScale(slot->scale);
    m_mapLayer->addChild(view, slot->zorder);
    m_troopsViews[troops.getId()] = view;
}

void BattleSceneView::onRemoveTroops(BattlePerformer& troops) {
    // Does nothing if the troop has no view, so it can be called for beasts or repeatedly.
    if (const auto view = m_troopsViews.extract(troops.getId())) view.mapped()->removeFromParent();
}

void BattleSceneView::onTroopsDead(BattlePerformer& troops) {
    // The count ignores the wall, so a side has lost as soon as its last ordinary troop is dead.
    if (getPlayer().getTroopsCount(troops.isEnemy()) > 0) return;
    for (const auto& [id, view] : m_troopsViews) view->setWinner(view->getModel().isEnemy() != troops.isEnemy());
}

// ---------------------------------------------------------------- skills: the mask darkens all other troops

void BattleSceneView::onSkillActived(BattlePerformer& troops, SkillCommon& skill, const BattleAction& action) {
    if (skill.isPassive()) return;
    // The common attack and buffs are shown in full light.
    if (skill.getId() <= 1) return lighten();
    endHighlights();  // the mask of the previous skill may still be fading out
    // Also drops the call at the end of a running lighten(), which would lower the troops
    // highlighted below.
    m_maskLayer->stopAllActions();
    // If the mask is still visible, it darkens from its present opacity without a jump.
    if (!m_maskLayer->isVisible()) m_maskLayer->setOpacity(0);
    m_maskLayer->setVisible(true);
    m_maskLayer->runAction(fadeTo(kDarkenTime, kDarkness));
    for (const BattleEffect& effect : action.effect) {
        for (const BattleTarget& target : effect.target) highlight(getPlayer().getTroops(target).get());
    }
    highlight(&troops);
}

// Draws a troop above the dark mask. Highlighted troops keep their order among each other.
void BattleSceneView::highlight(const BattlePerformer* troops) {
    const auto view = m_troopsViews.find(troops ? troops->getId() : 0);
    // A troop can be the target of several effects, or both actor and target, but must be raised
    // only once.
    if (view == m_troopsViews.end() || view->second->getLocalZOrder() > kMaskLayer) return;
    // A troop with order 3 gets kMaskLayer + 3, and endHighlights() subtracts the same amount.
    // Both rely on orders from 1 to kMaskLayer in the table, since an order of 0 wouldn't be
    // recognized as raised.
    view->second->setLocalZOrder(kMaskLayer + view->second->getLocalZOrder());
}

void BattleSceneView::endHighlights() {
    for (const auto& [id, view] : m_troopsViews) {
        if (view->getLocalZOrder() > kMaskLayer) view->setLocalZOrder(view->getLocalZOrder() - kMaskLayer);
    }
}

// Ends the darkness after a hero skill.
void BattleSceneView::onTroopsBack(BattlePerformer& troops) {
    if (troops.getSkill() && troops.getSkill()->getId() > 1) lighten();
}

void BattleSceneView::lighten() {
    if (!m_maskLayer->isVisible()) return;
    m_maskLayer->stopAllActions();
    // The troops are lowered only when the mask has faded out, otherwise they would suddenly turn
    // dark.
    m_maskLayer->runAction(sequence(fadeTo(kLightenTime, 0), hide(), call([this] { endHighlights(); })));
}

// ---------------------------------------------------------------- keys for developers

void BattleTestSceneView::onEnter() {
    BattleSceneView::onEnter();
    Application::instance().addListener(*this);
    if (!g_setting.isDebug) return;
    setTouch({
        .onEnded =
            [this](const Touch& touch) {
                // Touches name a troop only after some key has been pressed, because m_key starts
                // empty and isn't reset here.
                if (m_key.empty()) return;
                for (const auto& [id, view] : getTroopsViews()) {
                    if (view->worldBox().isContainsPoint(touch.location))
                        return logLine("battle: troop " + std::to_string(id));
                }
            },
        .isScale = false,
    });
}

void BattleTestSceneView::onExit() {
    Application::instance().removeListener(*this);
    BattleSceneView::onExit();
}

void BattleTestSceneView::onKeyDown(const std::string& key) {
    if (!g_setting.isDebug) return;
    if (key == "1") openDialog("Stage.StagePanel");
    m_key = key;
}
