#pragma once

#include "Battle/BattlePlayer.h"

// Plays the actions of a fight round by round, each as soon as all troops are free: it has no clock. Whoever has the
// actions gives a round when the one before is used up, and calls update() every frame.
class BattlePlay : public BattlePlayer {
public:
    BattlePlay() : BattlePlayer([] {}) {}
    void clear();

    void enterBattle(const BattleHeroes& attackers, const BattleHeroes& defenders);
    // Round 0 is the preparation. Once the round is used up, the handler is called until there is another one.
    void playBattle(std::vector<ActionPtr> actions, int round, std::function<void()> onRoundEnd);
    void update(double dt) override;

private:
    void playNext();

    std::vector<ActionPtr> m_actions;
    size_t m_actionIndex = 0;  // the next action
    std::function<void()> m_onRoundEnd;
};
