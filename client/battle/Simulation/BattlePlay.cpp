/*
 * Shows a fight whose turns are delivered one batch at a time. playBattle() stores the actions and
 * starts the first one, and update() starts the next when the troops are free. When the batch is
 * used up, the handler passed to playBattle() runs and can deliver the next batch.
 */
#include "Simulation/BattlePlay.h"

#include <limits>

void BattlePlay::clear() {
    BattlePlayer::clear();
    m_observers->clear();
    m_actions.clear();
    m_actionIndex = 0;
    m_onRoundEnd = nullptr;
}

void BattlePlay::enterBattle(const BattleHeroes& attackers, const BattleHeroes& defenders) {
    prepare(PlayMode::kReport, 1);
    for (const BattleHeroes* side : {&attackers, &defenders}) {
        for (const auto& [position, hero] : *side) addTroops(std::make_shared<BattlePerformer>(*this, hero));
    }
    continuePlay(0, std::numeric_limits<int64_t>::max());
}

void BattlePlay::playBattle(std::vector<ActionPtr> actions, int round, std::function<void()> onRoundEnd) {
    logLine("\n第" + std::to_string(round) + "回合开始");
    m_actions = std::move(actions);
    m_actionIndex = 0;
    m_onRoundEnd = std::move(onRoundEnd);
    setInPrepare(round == 0);
    tell(&BattlePlayerObserver::onNextRound, round);  // before playNext(), because an empty round ends immediately
    playNext();
}

void BattlePlay::playNext() {
    // There is no handler before the first playBattle() and after clear(), so update() does
    // nothing here then.
    if (!m_onRoundEnd) return;
    if (m_actionIndex == m_actions.size()) {
        const auto onRoundEnd = m_onRoundEnd;  // a copy, because the handler can start the next round
        return onRoundEnd();
    }
    // The index moves on before the check, so an action without its troop is logged once and
    // skipped.
    const ActionPtr action = m_actions[m_actionIndex++];
    logLine("\n第" + std::to_string(m_actionIndex) + "次攻击...");
    if (getTroops(*action))
        perform(action);
    else
        logLine("缺少的heroid11111======" + std::to_string(action->heroId));
}

void BattlePlay::update(double dt) {
    BattlePlayer::update(dt);
    if (!isPause() && isAllTroopsFree()) playNext();
}
