/*
 * Plays the steps of a troop with a group of skeletons. A step stores its handler in a member or
 * in m_effects and starts an animation or a movement; the end of that takes the handler out and
 * calls it. Because a handler can start the next step at once, it is taken out before the call,
 * and the view's own state is settled first. One soldier, the leader, reports animation events for
 * the whole troop. onExit() passes on whatever is still stored.
 */
#include "Battle/TroopsView.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "Battle/BattlePlayer.h"
#include "Battle/HpFigureChangeView.h"
#include "Battle/ShooterView.h"
#include "Battle/TroopsInfo.h"
#include "Battle/TroopsPlace.h"
#include "Skill/AttrBuff.h"
#include "Util/NodeUtil.h"
#include "platform/Application.h"
#include "platform/Art.h"
#include "platform/Audio.h"
#include "platform/Canvas.h"
#include "platform/Sprite.h"
#include "shared/battle/SkillConfig.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroUtil.h"

namespace {

constexpr Size kBox{130, 130};
constexpr Vec kMiddle{kBox.width / 2, kBox.height / 2};
constexpr const char *kStand = "Stand", *kMove = "Move", *kAttack = "Attack", *kHit = "Hit", *kDead = "Dead",
                     *kCheer = "Cheer";

constexpr float kFallTime = 0.5f, kFadeTime = 1;  // of dead soldiers

const char* tonesOf(const BattlePerformer& troops) { return troops.isEnemy() ? "defenders" : "attackers"; }

// A word that appears above the troop's flag. While a number is shown there, the word appears over the soldiers
// instead.
struct Mark {
    const char* image;
    float scale, time;
    bool hasNumber;  // a number usually appears at the same time
};
Mark markOf(TroopsMark mark) {
    switch (mark) {
        case TroopsMark::kFantan: return {"GameScene/fantan.png", 1, 0.5f, true};
        case TroopsMark::kFenTan: return {"GameScene/fentan.png", 1, 0.5f, true};
        case TroopsMark::kLianHuan: return {"GameScene/lianhuan.png", 1, 0.5f, true};
        case TroopsMark::kFanji: return {"GameScene/fanji.png", 1.2f, 1, false};
        case TroopsMark::kLianJi: return {"GameScene/lianji.png", 1.2f, 1, false};
        case TroopsMark::kFuHuo: return {"GameScene/fuhuo.png", 1.2f, 1, false};
        case TroopsMark::kImmune: return {"GameScene/immune.png", 1, 0.5f, false};
        case TroopsMark::kDodge: return {"GameScene/dodge.png", 1, 0.5f, false};
        case TroopsMark::kPenetrate: return {"GameScene/penetrate.png", 1, 0.5f, false};
        case TroopsMark::kKeZhi: break;
    }
    return {"Fonts/kezhi.png", 1, 0.8f, true};
}

// Returns the name of the figure for an effect. Usually it is the same as the name of the effect.
std::string figureOf(const std::string& effect) {
    const auto row = EffectConfig::find(effect);
    return row && !row->name.empty() ? row->name : effect;
}

}  // namespace

// The wall is tested first, so its soldier type doesn't matter here.
std::shared_ptr<TroopsView> TroopsView::create(BattlePerformer& troops) {
    if (troops.isWall()) return ::create<WallSoilderView>(troops);
    if (troops.getSoilderId() == SoilderType::kArcher) return ::create<ShooterView>(troops);
    if (troops.getSoilderId() == SoilderType::kSapperCar) return ::create<StoneThrowerView>(troops);
    return ::create<TroopsView>(troops);
}

// The model must already be owned by a shared_ptr, because shared_from_this() is called here. A
// troop without a place gets a default slot. The layers are drawn in the order below, crowd, flag
// (added at 1), above.
TroopsView::TroopsView(BattlePerformer& troops)
    : m_model(troops.shared_from_this()),
      m_config(TroopsPlace::formationOf(troops)),
      m_slot(TroopsPlace::slotOf(troops) ? *TroopsPlace::slotOf(troops) : BattleSceneConfig::Troop()),
      m_below(&add(std::make_shared<Node>(), -1)),
      m_crowd(&add(std::make_shared<Node>())),
      m_above(&add(std::make_shared<Node>(), 100)) {
    setAnchorPoint({0.5f, 0.5f});
}

TroopsView::~TroopsView() = default;

void TroopsView::init() {
    // Must come first, because it sets the content size that centres the layers.
    initCharactor();
    const Size size = getContentSize();
    for (Node* layer : {m_below, m_crowd, m_above}) layer->setPosition(size.width / 2, size.height / 2);
    // With a slot scale of 0.8 the layer grows by 1.25, while addSoilder() multiplies sizes and
    // places by 0.8, so the two cancel out within this view.
    m_crowd->setScale(1 / m_slot.scale);
    stand();
}

void TroopsView::onEnter() {
    m_model->setView(*this);
    // Buffs that the troop already has when its view appears would otherwise have no figure.
    for (const auto& [id, buff] : m_model->getBuffs()) {
        const BuffConfig& config = buff->getConfig();
        if (!config.effect_name.empty()) addBuffEffect(id, config.effect_name, config.timetype);
    }
}

// Calls the handlers of unfinished steps and effects a moment later. If the whole battle scene is removed, they are
// never called.
void TroopsView::onExit() {
    m_model->removeView(*this);
    // Flags that this troop has hidden belong to other troops and would stay invisible.
    uncoverFlags();
    // Taking the handlers out of the members ensures that a late callback of this view can't call
    // them a second time.
    std::vector<Done> waiting{std::exchange(m_onWalkEnd, nullptr), std::exchange(m_onHit, nullptr),
                              std::exchange(m_onAttackEnd, nullptr)};
    for (auto& [effect, onEnd] : std::exchange(m_effects, {})) waiting.push_back(std::move(onEnd));
    std::erase(waiting, nullptr);
    if (waiting.empty()) return;
    // The lambda holds only the handlers and not `this`, because the view may be gone when it
    // runs.
    m_model->getPlayer().after(0, [waiting = std::move(waiting)] {
        for (const Done& onEnd : waiting) guarded(onEnd);
    });
}

// ---------------------------------------------------------------- soldiers

void TroopsView::initCharactor() {
    setContentSize(kBox);
    constexpr size_t kHero = 2;  // index of the soldier whose place the hero takes
    const auto arm = m_model->getSoilderConfig();
    const std::string rider = "people/rider-" + std::to_string(m_model->getHeroId());
    for (const auto& place : m_config.stand_format) {
        // The final figures of the soldiers have no hero among them.
        const bool isHero = m_soilders.size() == kHero && m_soilders.front()->isDrawn() && Art::exists(rider);
        Skeleton& soilder = addSoilder(isHero ? rider : arm ? arm->arms_model : "BuBing1", place);
        if (isHero) m_rider = &soilder;
    }
    // The formation needs at least one place. The last soldier has the largest delay.
    setLeader(*m_soilders.back());
    m_info = &add(::create<TroopsInfo>(*m_model, 0.8f * m_slot.scale), 1);
    m_info->setPosition(kMiddle);
    m_info->setScale(1 / m_slot.scale);
}

Skeleton& TroopsView::addSoilder(const std::string& model, const BattleSoilderConfig::Soilder& place) {
    auto soilder = std::make_shared<Skeleton>(model);
    soilder->setMirrored(m_model->isEnemy());
    soilder->setTones(tonesOf(*m_model));
    soilder->setSize(place.scale * m_slot.scale);
    const size_t index = m_soilders.size();
    soilder->setDelay(0.005f * static_cast<float>(index));
    m_soilders.push_back(soilder.get());
    m_crowd->addChild(soilder, -static_cast<int>(place.y));  // soldiers in front cover those behind them
    placeSoilder(index, place);
    return *soilder;
}

void TroopsView::placeSoilder(size_t index, const BattleSoilderConfig::Soilder& place) {
    // An enemy's soldier at x = 30 with scale 0.5 is placed at -15. The places of wall soldiers
    // are used as they are.
    const float side = m_model->isEnemy() && !m_model->isWall() ? -1 : 1;
    m_soilders[index]->setPosition(side * place.x * m_slot.scale, place.y * m_slot.scale);
}

void TroopsView::setLeader(Skeleton& soilder) {
    soilder.setListener({
        .onAnimationComplete = [this] { onAnimationComplete(); },
        .onAnimationEvent =
            [this](const std::string& event) {
                // Only the first "Fire" of an attack counts. m_hasFired is tested last, so that an
                // event during another action doesn't set it.
                if (event == "Fire" && m_action == kAttack && !std::exchange(m_hasFired, true)) onFire();
            },
    });
}

void TroopsView::playAnimation(const std::string& action, bool isLoop) {
    m_action = action;
    for (Skeleton* soilder : m_soilders) soilder->play(action, isLoop);
}

void TroopsView::stand() { playAnimation(m_hasWon ? kCheer : kStand, true); }

void TroopsView::setWinner(bool hasWon) {
    // Changes the pose only while the troop is idle. After any other action, the next stand()
    // picks the right one.
    if (std::exchange(m_hasWon, hasWon) != hasWon && (m_action == kStand || m_action == kCheer)) stand();
}

void TroopsView::onAnimationComplete() {
    // A troop that is hit while walking goes on walking. The cheer of a skill ends here too,
    // unless the troop has won. Dead soldiers reach the return below and keep their last pose.
    if (m_action == kHit || (m_action == kCheer && !m_hasWon))
        return m_isWalking ? playAnimation(kMove, true) : stand();
    if (m_action != kAttack) return;
    // onFire() can lead to a new attack, which also has the action kAttack. Only the number tells
    // that this animation belongs to the earlier one, which must not end the new one.
    const int attack = m_attack;
    // If the animation has no "Fire" event, onFire() is called at its end.
    if (!std::exchange(m_hasFired, true)) onFire();
    if (m_attack != attack || m_action != kAttack) return;
    // Comes before onAttackOver(), so that it can't replace an animation that the next step
    // starts.
    stand();
    onAttackOver();
}

// ---------------------------------------------------------------- steps

void TroopsView::forward(Vec point, Done onEnd) {
    // Must come before coverFlags(), because walk() shows the flags hidden by the previous walk.
    walk(point, std::move(onEnd));
    setOrder(orderAt(point.y));
    coverFlags(point);
    playSound("Move.mp3");
}

void TroopsView::back(Done onEnd) {
    walk(TroopsPlace::getConfigPosition(*m_model), std::move(onEnd));
    // Must follow walk(), because finishWalk() inside it turns the soldiers towards the enemy.
    turn(true);
    setOrder(m_slot.zorder);
    playSound("Walkback.mp3");
}

// Lets the soldiers look at their own side of the battlefield, or at the enemy.
void TroopsView::turn(bool isGoingHome) {
    // Attackers are mirrored only on the way home, enemies only when they face the attackers.
    for (Skeleton* soilder : m_soilders) soilder->setMirrored(m_model->isEnemy() != isGoingHome);
}

void TroopsView::walk(Vec point, Done onEnd) {
    stopAllActions();
    uncoverFlags();
    // stopAllActions() has dropped the end of a previous walk, so its handler is called here,
    // before the new one takes its place.
    finishWalk();
    m_onWalkEnd = std::move(onEnd);
    m_isWalking = true;
    playAnimation(kMove, true);
    // The time is the same for every distance, so longer ways are walked faster.
    runAction(sequence(moveTo(kCommonAttackTime / 2, point).eased(Ease::SineInOut), call([this] { finishWalk(); })));
}

void TroopsView::finishWalk() {
    m_isWalking = false;
    turn(false);
    // Another animation, such as an attack or a death, has already replaced kMove and must not be
    // interrupted.
    if (m_action == kMove) stand();
    if (const Done onEnd = std::exchange(m_onWalkEnd, nullptr)) onEnd();
}

// Fades out the flags of other troops near the point where this one will stop. A troop 30 to the
// side and 45 above keeps its flag, because both distances must be within kNear.
void TroopsView::coverFlags(Vec point) {
    constexpr Vec kNear{50, 40};
    const Node* ground = getParent();
    if (!ground) return;
    for (const auto& child : ground->getChildren()) {
        const auto* other = dynamic_cast<const TroopsView*>(child.get());
        if (!other || other == this || !other->m_info) continue;
        const Vec apart = other->getPosition() - point;
        if (std::abs(apart.x) > kNear.x || std::abs(apart.y) > kNear.y) continue;
        other->m_info->stopAllActions();
        other->m_info->runAction(fadeTo(0.2f, 0));
        // Weak, because the other troop can be removed before this one leaves.
        m_covered.push_back(other->m_info->weak_from_this());
    }
}

void TroopsView::uncoverFlags() {
    for (const auto& covered : std::exchange(m_covered, {})) {
        const auto info = covered.lock();
        if (!info) continue;
        info->stopAllActions();
        info->runAction(fadeTo(0.2f, 255));
    }
}

// Returns the drawing order of the place whose height is nearest. With places at y = 200 and y =
// 300, y = 270 takes the order of the second. If none is closer than the height of kBox, the troop
// keeps its own order.
int TroopsView::orderAt(float y) const {
    float nearest = kBox.height;
    int order = m_slot.zorder;
    for (const auto& [id, slot] : TroopsPlace::sceneOf(m_model->getPlayer().getMapInfoId()).troop) {
        const float distance = std::abs(slot.y - y);
        if (distance < nearest) nearest = distance, order = slot.zorder;
    }
    return order;
}

void TroopsView::setOrder(int order) {
    constexpr int kRaised = 100;  // BattleSceneView adds 100 to draw a troop above the dark mask
    // Integer division keeps the raised hundred: with order 5, 103 becomes 105 and 3 becomes 5.
    // This works for orders from 0 to 99.
    setLocalZOrder(getLocalZOrder() / kRaised * kRaised + order);
}

void TroopsView::attack(const TroopsList&, Done onHit, Done onEnd) { beginAttack(std::move(onHit), std::move(onEnd)); }

void TroopsView::beginAttack(Done onHit, Done onEnd) {
    // An attack that is still running reports its hit and its end before its handlers are
    // replaced.
    finishAttack();
    ++m_attack;
    m_onHit = std::move(onHit);
    m_onAttackEnd = std::move(onEnd);
    m_hasFired = false;
    playAnimation(kAttack);
    playAttackSound();
}

// Can be called repeatedly, but reports the hit only once per attack.
void TroopsView::land() {
    if (const Done onHit = std::exchange(m_onHit, nullptr)) onHit();
}

void TroopsView::finishAttack() {
    // Taken out before land(), because onHit can begin a new attack, whose end handler would
    // otherwise be called here. Calling land() first also guarantees that the hit is reported
    // before the end.
    const Done onEnd = std::exchange(m_onAttackEnd, nullptr);
    land();
    if (onEnd) onEnd();
}

void TroopsView::hitted(bool isHurt) {
    const bool standsFirm = !isHurt && m_soilders.front()->isDrawn();
    // An attack isn't interrupted, because its hit and its end depend on its animation. A hit
    // animation that is already playing isn't restarted.
    if (m_action != kAttack && m_action != kHit && !standsFirm) playAnimation(kHit);
    refresh();
    // These actions belong to the soldiers, because a walk stops the actions of the troop.
    constexpr Color kRed{200, 0, 0};
    for (Skeleton* soilder : m_soilders) {
        // Ends the fade of an earlier hit, which would otherwise change the colour at the same
        // time.
        soilder->stopAllActions();
        soilder->setColor(kRed);
        soilder->runAction(tween(0.2f, [=](float share) { soilder->setColor(mix(kRed, kWhite, share)); }));
    }
}

void TroopsView::dead(Done onEnd) {
    stopAllActions();  // a rebound can kill a troop on its way home
    refresh();
    uncoverFlags();
    playAnimation(kDead);
    if (!m_model->isWall()) leaveRemains();
    // onEnd follows after 0.5 + 1 = 1.5 seconds. The handler of an interrupted walk stays stored
    // until onExit().
    runAction(sequence(delay(kFallTime), fadeOut(kFadeTime), call(std::move(onEnd))));
}

// Leaves weapons on the ground, but only once at the same place.
void TroopsView::leaveRemains() const {
    Node* ground = getParent();
    const Vec place = getPosition();
    // The rounded position serves as the key for finding remains that already lie here. They
    // belong to the ground, so they outlast this view.
    const std::string name = fmt::format("remains {:.0f} {:.0f}", place.x, place.y);
    if (!ground || ground->getChildByName(name)) return;
    Art& remains = ground->add(
        std::make_shared<Art>(Art::Picture{"soldier-remains", tonesOf(*m_model), m_slot.scale, m_model->isEnemy()}));
    remains.setName(name);
    remains.setPosition(place);
    remains.setOpacity(0);
    // The same times as in dead(), so the weapons appear while the soldiers fade.
    remains.runAction(sequence(delay(kFallTime), fadeIn(kFadeTime)));
}

// ---------------------------------------------------------------- effects

void TroopsView::skillActived(Done onEnd) {
    playAnimation(kCheer);
    // The step ends with this effect and not with the cheer. Its events are ignored.
    addEffect("BaoQi", false, [] {}, std::move(onEnd));
    playSound("Skill_Zb.mp3");
}

// Each event of the figure is one hit. With three events, onHit receives (3, 1), (3, 2) and (3,
// 3). An effect without a figure hits once, immediately.
void TroopsView::addSkillEffect(int effectId, std::function<void(int, int)> onHit, Done onEnd) {
    const auto row = EffectTimeConfig::find(effectId);
    if (!row || row->effect_name.empty()) {
        onHit(1, 1);
        return onEnd();
    }
    // Shared by the event handler and the end handler, so that both continue the same count.
    struct Blows {
        std::function<void(int, int)> onHit;
        int count = 1, index = 0;
        void next() {
            if (index >= count) return;
            ++index;
            onHit(count, index);
        }
    };
    auto blows = std::make_shared<Blows>(Blows{std::move(onHit)});
    const Skeleton& effect = addEffect(
        row->effect_name, !m_model->isEnemy(),
        [this, blows, strength = row->shake_factor] {
            if (strength > 0) m_model->getPlayer().shake(10 * strength, 10 * strength, 0.06f * strength);
            blows->next();
        },
        [blows, onEnd = std::move(onEnd)] {
            while (blows->index < blows->count) blows->next();  // hits that no event has triggered yet
            onEnd();
        });
    // The events can be counted only once the figure exists. A figure without events counts as one
    // hit, which the end handler delivers.
    blows->count = std::max(1, effect.countEvents("animation"));
    playSound(row->sound);
}

Skeleton& TroopsView::addEffect(const std::string& name, bool isMirrored, std::function<void()> onEvent, Done onEnd) {
    // The listener is needed to create the skeleton but must also know it, so the pointer is
    // filled in afterwards.
    const auto self = std::make_shared<Skeleton*>();
    const auto finish = [this, self] {
        // Empty if onExit() has already taken the handler. It is moved into a local variable
        // because removing the skeleton can destroy this lambda too; nothing captured is used
        // after that.
        const auto waiting = m_effects.extract(*self);
        (*self)->removeFromParent();
        if (waiting) waiting.mapped()();
    };
    const auto effect = createEffect(
        figureOf(name),
        {.isMirrored = isMirrored,
         .listener = {.onAnimationComplete = finish,
                      .onAnimationEvent = [onEvent = std::move(onEvent)](const std::string&) { onEvent(); }}});
    *self = effect.get();
    m_effects[effect.get()] = std::move(onEnd);
    return placeEffect(effect, name, true);
}

Skeleton& TroopsView::placeEffect(const std::shared_ptr<Skeleton>& effect, const std::string& name, bool isCentred) {
    const auto row = EffectConfig::find(name);
    // Only effects from addEffect() use the offset. Lasting buffs stay at the origin of their
    // layer.
    if (row && isCentred) effect->setPosition(row->offset.x, row->offset.y);
    effect->setScale((row ? row->scale : 1) * TroopsPlace::sceneOf(m_model->getPlayer().getMapInfoId()).effect.scale);
    // Negative orders go below the soldiers, others above them. A name without a row gets scale 1
    // and order 0.
    const int order = row ? row->Hierarchy : 0;
    (order < 0 ? m_below : m_above)->addChild(effect, order);
    return *effect;
}

void TroopsView::addBuffEffect(int buffId, const std::string& name, bool isLoop) {
    if (!isLoop) {
        // Not stored in m_buffEffects, because it removes itself at its end.
        addEffect(name, m_model->isEnemy(), [] {}, [] {});
        return;
    }
    // A buff that is applied again replaces its figure. Otherwise the first one would lose its
    // entry and never be removed.
    removeBuffEffect(buffId);
    const auto effect = createEffect(figureOf(name), {.isLoop = true, .isMirrored = m_model->isEnemy()});
    m_buffEffects[buffId] = &placeEffect(effect, name, false);
}

void TroopsView::removeBuffEffect(int buffId) {
    if (const auto effect = m_buffEffects.extract(buffId)) effect.mapped()->removeFromParent();
}

// ---------------------------------------------------------------- numbers and words

void TroopsView::addToField(const std::shared_ptr<Node>& node) const {
    // Without an effect layer the node joins the troop's own parent. If there is none either, it
    // isn't shown.
    Node* layer = m_model->getPlayer().getEffectLayer();
    if (!layer) layer = getParent();
    if (layer) layer->addChild(node);
}

void TroopsView::showFigure(int64_t number, FigureType type, float x) {
    refresh();
    // Numbers that appear at the same time are placed beside each other.
    constexpr Vec kSteps[] = {{0, 0}, {34, 22}, {-34, 40}};
    // The first three numbers get different places, and the fourth is back at the first. The count
    // restarts through the timer below.
    Vec step = kSteps[m_figures++ % 3];
    // A troop that has walked to its target stands beside it. Its numbers appear higher and further to the side,
    // because the target's numbers are large after a critical hit.
    constexpr Vec kFromTarget{34, 40};
    // An exact comparison: any distance from its own place counts as being away. Enemies shift to
    // the right, attackers to the left.
    if (getPosition() != TroopsPlace::getConfigPosition(*m_model))
        step = step + Vec{m_model->isEnemy() ? kFromTarget.x : -kFromTarget.x, kFromTarget.y};
    setTimer(0.8f, [this] { m_figures = 0; }, "figures");
    const auto figure = std::make_shared<HpFigureChangeView>(number, type);
    figure->setPosition(toFieldPosition({x, getContentSize().height / 2}) + step);
    addToField(figure);
}

void TroopsView::showAddHp(int64_t value) { showFigure(value, FigureType::kAddHp, -10); }

void TroopsView::showReduceHp(int64_t damage, bool isCrit) {
    showFigure(-damage, isCrit ? FigureType::kCrit : FigureType::kDamage, 0);
}

void TroopsView::showMark(TroopsMark which) {
    const Mark mark = markOf(which);
    const auto sprite = std::make_shared<Sprite>(mark.image);
    constexpr float kOverFlag = 105, kOnSoilders = -30, kAtFeet = -66, kAbove = 18;
    // The word 反弹 belongs to the attacker. The word 克制 of his target can cover his soldiers at the same time.
    const bool isRebound = which == TroopsMark::kFantan;
    // A counter-attack word appears at 105 + 18 = 123 over the flag, or at -30 + 18 = -12 while
    // numbers are shown. A rebound is always at the feet.
    const Vec place{0, isRebound ? kAtFeet : mark.hasNumber || m_figures > 0 ? kOnSoilders : kOverFlag};
    sprite->setPosition(toFieldPosition(place) + Vec{0, kAbove});
    sprite->setScale(0.5f * mark.scale);
    const Action arrive = scaleTo(0.14f, mark.scale).eased(Ease::BackOut);
    if (which == TroopsMark::kKeZhi) {
        sprite->runAction(arrive);
        // The steps take 0.2 + 0.3 + 0.3 = 0.8 seconds, the time given in markOf(). This word
        // doesn't follow the troop, because its own movement sets the position.
        sprite->runAction(sequence(moveBy(0.2f, {0, 20}).eased(Ease::SineInOut), delay(0.3f),
                                   parallel(moveBy(0.3f, {0, 20}), fadeOut(0.3f)), removeSelf()));
    } else {
        sprite->runAction(sequence(arrive, delay(mark.time - 0.14f), removeSelf()));
        // The word follows its troop, which can be on its way home, for example after a rebound.
        const auto follow = [word = sprite.get(), troop = weak_from_this(),
                             apart = sprite->getPosition() - getPosition()](float) {
            if (const auto there = troop.lock()) word->setPosition(there->getPosition() + apart);
        };
        sprite->runAction(tween(mark.time, follow));
    }
    addToField(sprite);
    // The conversion below needs a parent, and addToField() may have found no layer.
    if (which != TroopsMark::kKeZhi || !sprite->getParent()) return;
    // The word 克制 is placed beside the number, because the number of a critical hit would cover it.
    constexpr float kBeside = 100, kEdge = 32;
    const Rect screen = Application::instance().visibleRect();
    const float left = sprite->getParent()->convertToNodeSpace({screen.x + kEdge, screen.y}).x;
    // If the word would move to 20 and the limit is 32, it stops at 32, so it isn't pushed past
    // the left edge.
    sprite->setPositionX(std::max(sprite->getPositionX() - kBeside, left));
}

void TroopsView::refresh() {
    if (m_info) m_info->refresh();
    // The observers are told even if the view has no flag.
    m_model->getPlayer().tell(&BattlePlayerObserver::onTroopsHitted, *m_model);
}

void TroopsView::refreshAnger() {
    if (m_info) m_info->refreshAnger();
}

Vec TroopsView::getHittedPoint() const { return getPosition() + Vec{m_config.hitted_point.x, m_config.hitted_point.y}; }

// ---------------------------------------------------------------- sounds

void TroopsView::playSound(const std::string& name) const {
    if (name.empty()) return;
    const float factor = m_model->getPlayer().getAccelerateFactor();
    // Speeds above 1 raise the value only slightly: factor 2 gives 1.4. Factors up to 1 are passed
    // on unchanged.
    Audio::playEffect(name, false, factor > 1 ? 1 + factor / 5 : factor);
}

void TroopsView::playBuffSound(bool isHelpful) const { playSound(isHelpful ? "Skill_Up.mp3" : "Skill_Down.mp3"); }
void TroopsView::playAttackSound() const { playSound(SoilderAttackSound(m_model->getSoilderId())); }
