#pragma once

#include "Battle/BattlePlayer.h"

// Plays a fight that is computed while it is shown, one round at a time. Unlike the base class, it ignores the times of
// the actions: an action begins as soon as all troops are free. update() must be called in each frame.
class BattlePlay : public BattlePlayer {
public:
    BattlePlay() : BattlePlayer([] {}) {}
    void clear();

    void enterBattle(const BattleHeroes& attackers, const BattleHeroes& defenders);
    // Plays the actions of one round; 0 is the preparation. After the last action, onRoundEnd is called in each frame
    // until it starts the next round.
    void playBattle(std::vector<ActionPtr> actions, int round, std::function<void()> onRoundEnd);
    void update(double dt) override;

private:
    void playNext();

    std::vector<ActionPtr> m_actions;
    size_t m_actionIndex = 0;  // index of the next action
    std::function<void()> m_onRoundEnd;
};
