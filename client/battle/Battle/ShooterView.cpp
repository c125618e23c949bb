/*
 * Runs the ranged attacks of archers, siege cars and the wall. attack() records the targets after
 * beginAttack() has taken the two callbacks, and onFire() launches the volley through shoot().
 * Each projectile goes through fly(), which counts it in m_flying until it lands; when the count
 * is back at zero, the last landing leads to finishAttack(). Landings from an earlier attack are
 * ignored by comparing the value of getAttack().
 */
#include "Battle/ShooterView.h"

#include <algorithm>

#include "Battle/BattlePlayer.h"
#include "Battle/TroopsPlace.h"
#include "Obj/ArrowNode.h"
#include "Util/NodeUtil.h"
#include "platform/Sprite.h"
#include "shared/heroes/HeroUtil.h"

namespace {

constexpr const char* kArrow = "WarScene/Buttlet.png";
constexpr Vec kBow{0, 14};  // position of the bow relative to the archer

// Prefers the place where the troop is drawn now. If its view isn't a TroopsView, the cast gives
// null and the configured position is used.
Vec placeOf(const BattlePerformer& troops) {
    const auto* view = dynamic_cast<const TroopsView*>(&troops.getView());
    return view ? view->getPosition() : TroopsPlace::getConfigPosition(troops);
}

}  // namespace

void ShooterView::fly(Vec from, Vec to, float time, float pull, std::shared_ptr<Node> what, float delay, Done onEnd) {
    const auto flight = ::create<ArrowNode>(ArrowNode::Info{
        .path = {.bx = from.x, .by = from.y, .ex = to.x, .ey = to.y, .time = time, .av = pull, .arrowNode = {}},
        .delay = delay,
        .node = std::move(what)});
    ++m_flying;
    flight->setEndHandler([view = weak_from_this(), this, attack = getAttack(), onEnd = std::move(onEnd)] {
        // The view may be gone when the projectile lands, so expired() is tested before anything
        // is read through this. A flight of an earlier attack must not lower m_flying, because
        // attack() has set it back to 0. The count drops before onEnd(), so the last landing sees
        // 0 there.
        if (view.expired() || attack != getAttack()) return;
        --m_flying;
        onEnd();
    });
    addToField(flight);
}

// ---------------------------------------------------------------- archers

void ShooterView::attack(const TroopsList& targets, Done onHit, Done onEnd) {
    const bool shoots = !targets.empty() && targets.front()->isEnemy() != getModel().isEnemy();
    if (!shoots) {
        // Without an enemy to shoot at, both callbacks still run, so whoever waits for the end of
        // the attack isn't held up.
        onHit();
        return onEnd();
    }
    beginAttack(std::move(onHit), std::move(onEnd));
    if (getRider()) getRider()->play("Cheer");  // a sign to shoot, because no enemy is near him
    m_target = targets.front();
    m_flying = 0;
}

void ShooterView::onFire() {
    playAttackSound();
    shoot();
}

void ShooterView::shoot() {
    constexpr float kPull = 2100;
    const auto& stands = getConfig().stand_format;
    const auto& shots = getConfig().attack_format;
    const Vec aim = placeOf(*m_target);
    const float side = getModel().isEnemy() ? -1 : 1;
    for (size_t i = 0; i < countSoilders(); ++i) {
        const auto& place = i < shots.size() ? shots[i] : stands[i];
        placeSoilder(i, place);
        // The same offset is added to start and aim, so the arrows fly in parallel. For an enemy
        // at scale 1, the place {30, 10} becomes {-30, 24} with the bow.
        const Vec offset = Vec{side * place.x, place.y} * getScale() + kBow;
        fly(getPosition() + offset, aim + offset, kGongBingComAttackTime, kPull, std::make_shared<Sprite>(kArrow), 0,
            [this, i, &stands] {
                placeSoilder(i, stands[i]);
                if (m_flying > 0) return;
                getModel().getPlayer().shake(5, 5, 0.05f);
                finishAttack();
            });
    }
}

// ---------------------------------------------------------------- siege cars

void StoneThrowerView::shoot() {
    constexpr float kPull = 7000, kBetween = 0.1f;
    const bool isMirrored = m_target->isEnemy();
    for (size_t i = 0; i < countSoilders(); ++i) {
        const auto& place = getConfig().stand_format[i];
        const Vec offset = Vec{getModel().isEnemy() ? -place.x : place.x, place.y} * getScale();
        // fly() counts a stone at once, even if its start is delayed by 0.1 s per car, so m_flying
        // reaches 0 only with the last landing.
        fly(getPosition() + offset, placeOf(*m_target) + offset, kCheBingComAttackTime, kPull,
            createEffect("ChuFa5", {.isLoop = true, .isMirrored = isMirrored}), kBetween * static_cast<float>(i),
            [this] {
                const auto* view = dynamic_cast<const TroopsView*>(&m_target->getView());
                burst(view ? view->getHittedPoint() : placeOf(*m_target));
            });
    }
}

// The explosion of the first stone is the moment of the hit. The explosion of the last one ends the attack.
void StoneThrowerView::burst(Vec point) {
    // The listener needs the effect before createEffect() has returned it, so a shared holder is
    // captured empty and filled below.
    const auto effect = std::make_shared<Skeleton*>();
    const auto node = createEffect(
        "Bomb2",
        {.listener = {.onAnimationComplete =
                          [view = weak_from_this(), this, attack = getAttack(), isLast = m_flying == 0, effect] {
                              (*effect)->removeFromParent();
                              if (!view.expired() && attack == getAttack() && isLast) finishAttack();
                          },
                      .onAnimationEvent =
                          [view = weak_from_this(), this, attack = getAttack()](const std::string& event) {
                              if (event != "Fire" || view.expired()) return;
                              getModel().getPlayer().shake(5, 10, 0.1f);
                              if (attack == getAttack()) land();
                          }}});
    *effect = node.get();
    node->setPosition(point);
    addToField(node);
}

// ---------------------------------------------------------------- the wall

void WallSoilderView::initCharactor() {
    const auto& places = getConfig().stand_format;
    for (size_t i = 0; i < places.size(); ++i) {
        Skeleton& soilder = addSoilder("GongBing4", places[i]);
        if (i + 1 == std::min<size_t>(kWallSoilderCount, places.size())) setLeader(soilder);
    }
}

void WallSoilderView::attack(const TroopsList& targets, Done onHit, Done onEnd) {
    if (targets.empty()) {
        onHit();
        return onEnd();
    }
    beginAttack(std::move(onHit), std::move(onEnd));
    m_targets = targets;
    m_flying = 0;
}

void WallSoilderView::onFire() {
    playSound(SoilderAttackSound(SoilderType::kArcher));
    shoot();
}

void WallSoilderView::shoot() {
    constexpr float kPull = 5000, kSize = 0.75f;
    constexpr int kArrows = 9;
    // Where a volley starts, relative to the wall, by the position of its target.
    constexpr Vec kFrom[] = {{85, 20}, {125, -20}, {165, -60}, {-35, 140}, {5, 100}, {45, 60}};
    for (const auto& target : m_targets) {
        // Index 0 uses the first start and 7 the sixth. A negative index becomes huge as size_t
        // and also uses the sixth.
        const size_t index = std::clamp<size_t>(static_cast<size_t>(target->getIndex()), 1, std::size(kFrom));
        const Vec from = getPosition() + kFrom[index - 1], aim = placeOf(*target);
        for (int i = 1; i <= kArrows; ++i) {
            // Every third arrow goes to the other side of the centre: 1, 2, -3, 4, 5, -6, 7, 8,
            // -9. Arrow 8 starts {40, -40} away but aims only {24, -24} away, so the volley closes
            // up in flight.
            const float apart = static_cast<float>(i % 3 == 0 ? -i : i);
            auto arrow = std::make_shared<Sprite>(kArrow);
            arrow->setScale(kSize);
            fly(from + Vec{5, -5} * apart, aim + Vec{3, -3} * apart, kWallSoilderComAttackTime, kPull, arrow, 0,
                [this] {
                    if (m_flying == 0) finishAttack();
                });
        }
    }
}
