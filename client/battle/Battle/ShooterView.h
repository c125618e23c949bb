#pragma once

#include "Battle/TroopsView.h"

// Views of troops that shoot. They attack from their places, and the hit follows when their projectiles arrive.

class ShooterView : public TroopsView {
public:
    using TroopsView::TroopsView;
    void attack(const TroopsList& targets, Done onHit, Done onEnd) override;

protected:
    void onFire() override;
    void onAttackOver() override {}  // does nothing, because the attack ends with its last projectile
    virtual void shoot();

    // Lets a projectile fly from one point to another. Calls onEnd when it arrives, unless the troop has begun another
    // attack by then.
    void fly(Vec from, Vec to, float time, float pull, std::shared_ptr<Node> what, float delay, Done onEnd);
    std::shared_ptr<BattlePerformer> m_target;
    int m_flying = 0;
};

class StoneThrowerView : public ShooterView {
public:
    using ShooterView::ShooterView;

protected:
    void shoot() override;

private:
    void burst(Vec point);
};

// The soldiers on the city wall. They shoot at all targets at the same time.
class WallSoilderView : public ShooterView {
public:
    using ShooterView::ShooterView;
    Vec getHittedPoint() const override { return getPosition(); }
    void attack(const TroopsList& targets, Done onHit, Done onEnd) override;

protected:
    void initCharactor() override;
    void onFire() override;
    void shoot() override;

private:
    TroopsList m_targets;
};
