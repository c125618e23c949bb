#pragma once

#include "Battle/TroopsView.h"

// Troops that strike from where they stand: the blow lands when what they shot does.

class ShooterView : public TroopsView {
public:
    using TroopsView::TroopsView;
    void attack(const TroopsList& targets, Done onHit, Done onEnd) override;

protected:
    void onFire() override;
    void onAttackOver() override {}  // that is when the last one lands
    virtual void shoot();

    // Calls the handler when what flies there arrives, unless the attack is over by then.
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

// The men on the city wall. They shoot at all targets at once.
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
