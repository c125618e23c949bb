/*
 * Replays a fight report against a clock. deducteBattle() creates the troops of both sides,
 * startPlay() or continuePlay() starts the clock, and update() adds the frame time, frees stuck
 * troops and hands due actions to their troops. The place in the report is the pair m_roundIndex
 * and m_actionIndex. windForward() and playAction() both advance it, so a replay that joins late
 * goes on where the fast-forward has stopped.
 */
#include "Battle/BattlePlayer.h"

#include <algorithm>

#include "Player/GamePlayer.h"
#include "Util/FindIn.h"

BattlePlayer::~BattlePlayer() { forgetTroops(); }

void BattlePlayer::clear() {
    prepare(PlayMode::kNone, 1);
    exitBattle();
    // prepare() has just set this to true, so the reset has to come after it.
    m_isInPrepare = false;
    m_escape = 0;
}

// Doesn't call the observers, because the scene can still show the troops for a while.
void BattlePlayer::forgetTroops() {
    // The listeners are dropped without being called. The entries also share ownership of their
    // troops, which would otherwise outlive the sides.
    m_waiting.clear();
    for (Side* side : {&m_friendTroops, &m_enemyTroops}) {
        // The exchange empties the side before the first troop is cleared, so code that runs
        // during clear() finds no half-cleared troops in it.
        for (const auto& [index, troops] : std::exchange(*side, {})) troops->clear();
    }
}

// --- preparing

void BattlePlayer::prepare(PlayMode playMode, int mapInfoId) {
    forgetTroops();
    m_rounds = nullptr;
    m_attackerInfo = m_defenderInfo = {};
    m_roundIndex = 0;
    m_actionIndex = 0;
    m_isInPrepare = true;
    m_isPlaying = m_isPause = false;
    m_startTime = m_endTime = 0;
    m_playMode = playMode;
    m_mapInfoId = mapInfoId;
}

void BattlePlayer::setSides(const BattleSide& attacker, const BattleSide& defender) {
    m_attackerInfo = attacker;
    m_defenderInfo = defender;
}

void BattlePlayer::setBattleTime(int64_t startTime, int64_t endTime) {
    // The times are kept as double, because windForward() sets the start to the millisecond of an
    // action.
    m_startTime = static_cast<double>(startTime);
    m_endTime = static_cast<double>(endTime);
}

void BattlePlayer::deducteBattle(std::shared_ptr<const BattleRounds> rounds, const BattleHeroes& attackers,
                                 const BattleHeroes& defenders, bool isImmediate) {
    m_isInPrepare = true;
    // This has to precede forgetTroops(), which empties the sides without a word to the observers.
    for (const Side* side : {&m_friendTroops, &m_enemyTroops}) {
        for (const auto& [index, troops] : *side) tell(&BattlePlayerObserver::onRemoveTroops, *troops);
    }
    forgetTroops();
    m_rounds = std::move(rounds);
    for (const BattleHeroes* side : {&attackers, &defenders}) {
        for (const auto& [pos, hero] : *side) {
            if (pos < 1) {
                logLine("battle: hero " + std::to_string(hero.heroId) + " has no position");
            } else if (hero.isEnemy && pos == kWallSoilderIndex) {
                addTroops(std::make_shared<WallSoilder>(*this, hero));
            } else {
                addTroops(std::make_shared<BattlePerformer>(*this, hero));
            }
        }
    }
    // Starts with the preparation round if the report has one. If round 1 is missing too,
    // currentRound() moves on to the next existing round.
    m_roundIndex = m_rounds && m_rounds->contains(0) ? 0 : 1;
    m_actionIndex = 0;
    // Runs before the observers hear of the start, so they get the round that the fast-forward has
    // reached.
    if (isImmediate) windForward(serverTime() * 1000);
    tell(&BattlePlayerObserver::onStartPlayBattle, m_roundIndex);
}

// Performs all actions that start before `now` (in milliseconds), without waiting for free troops.
// With actions at 48000, 49500 and 52300 and `now` at 50000, the first two are performed and
// m_startTime becomes 52.3, so the replay begins right at the third.
void BattlePlayer::windForward(int64_t now) {
    while (const auto* round = currentRound()) {
        if (m_actionIndex == round->size()) {
            nextRound();
            continue;
        }
        const ActionPtr action = (*round)[m_actionIndex];
        if (action->startTime >= now) {
            m_startTime = static_cast<double>(action->startTime) / 1000;
            return;
        }
        // Advances before the call, so this action can't be performed twice, whatever happens in
        // perform().
        ++m_actionIndex;
        guarded([&] { perform(action); });
    }
    // The whole report is in the past, so the clock starts at its end.
    m_startTime = m_endTime;
}

// --- playing

void BattlePlayer::startPlay(int64_t startTime, int64_t endTime) {
    m_isInPrepare = false;
    m_isPlaying = true;
    // Keeps a later start that windForward() has set: with 130.5 there and 100 given here, the
    // replay starts at 130.5.
    m_startTime = std::max(m_startTime, static_cast<double>(startTime));
    m_endTime = static_cast<double>(endTime);
    m_escape = 0;
}

void BattlePlayer::continuePlay(int64_t startTime, int64_t endTime) {
    m_isInPrepare = m_isPause = false;
    m_isPlaying = true;
    m_escape = 0;
    // Unlike startPlay(), this takes the given start even if it is earlier than the present one.
    setBattleTime(startTime, endTime);
}

void BattlePlayer::exitBattle() {
    m_isPlaying = false;
    m_startTime = m_endTime = 0;
}

void BattlePlayer::update(double dt) {
    if (!m_isPlaying || m_isPause) return;
    m_escape += dt;
    // Collected first, so that release() runs after the loops and can't disturb them if it changes
    // the sides.
    std::vector<TroopsPtr> stuck;
    for (const Side* side : {&m_friendTroops, &m_enemyTroops}) {
        for (const auto& [index, troops] : *side) {
            if (troops->isStuck(dt)) stuck.push_back(troops);
        }
    }
    for (const TroopsPtr& troops : stuck) troops->release();
    // Waiting listeners go first, because they must run before the next action of the report.
    callWaiting();

    if (currentRound()) {
        const bool hasDrum = m_attackerInfo.drumLevel > 0 || m_defenderInfo.drumLevel > 0;
        // Converts the clock to the milliseconds of the report: start 100 and 2.5 seconds played
        // give 102500. If either side has a drum, the result is kDrumTime seconds smaller, so all
        // actions are played that much later.
        playAction(static_cast<int64_t>((m_startTime - (hasDrum ? kDrumTime : 0) + m_escape) * 1000));
    } else if (m_escape + m_startTime > m_endTime && isFinish()) {
        // The clock isn't stopped here, so this is called again in the next frame unless the
        // listener ends or pauses the battle.
        m_onEnd();
    }
}

const std::vector<ActionPtr>* BattlePlayer::currentRound() {
    if (!m_rounds) return nullptr;
    // With rounds 0, 1 and 3 and m_roundIndex at 2, this finds round 3 and m_roundIndex becomes 3.
    const auto round = m_rounds->lower_bound(m_roundIndex);
    if (round == m_rounds->end()) return nullptr;
    m_roundIndex = round->first;  // skips missing round numbers
    return &round->second;
}

bool BattlePlayer::nextRound() {
    ++m_roundIndex;
    m_actionIndex = 0;
    return currentRound() != nullptr;
}

void BattlePlayer::playAction(int64_t time) {
    while (const auto* round = currentRound()) {
        if (m_actionIndex < round->size()) {
            const ActionPtr action = (*round)[m_actionIndex];
            // An action that is due still waits for the running animations, so a slow animation
            // delays the rest of the report instead of overlapping with it.
            if (action->startTime > time || !isAllTroopsFree()) return;
            ++m_actionIndex;
            guarded([&] { perform(action); });
            // The action may have paused or ended the replay. If it was the last of its round, the
            // next call finds m_actionIndex at the end and changes the round then.
            if (!m_isPlaying || m_isPause) return;
            if (m_actionIndex < round->size()) continue;
        }
        if (nextRound()) tell(&BattlePlayerObserver::onNextRound, m_roundIndex);
    }
}

void BattlePlayer::perform(const ActionPtr& action) {
    if (const TroopsPtr troops = getTroops(*action))
        troops->performAction(action);
    else
        logLine("battle: no troop of hero " + std::to_string(action->heroId) + " for its action");
    // The action may have killed a troop or left both free. During windForward() no update() runs,
    // so waiting listeners depend on this call.
    callWaiting();
}

bool BattlePlayer::isFinish() const {
    const auto isIdle = [](const auto& entry) { return entry.second->isIdle(); };
    // Repeats the lookup of currentRound(), which can't be used in a const method because it moves
    // m_roundIndex.
    return (!m_rounds || m_rounds->lower_bound(m_roundIndex) == m_rounds->end()) && isAllTroopsFree() &&
           m_waiting.empty() && std::ranges::all_of(m_friendTroops, isIdle) &&
           std::ranges::all_of(m_enemyTroops, isIdle);
}

void BattlePlayer::after(float seconds, std::function<void()> listener) {
    if (m_field)
        m_field->after(seconds, std::move(listener));
    else
        listener();
}

void BattlePlayer::whenFree(TroopsPtr one, TroopsPtr other, std::function<void()> listener) {
    // Only stores the listener. Even if both troops are free already, it waits for the next
    // callWaiting().
    m_waiting.push_back({std::move(one), std::move(other), std::move(listener)});
}

void BattlePlayer::callWaiting() {
    const auto isReady = [](const Waiting& waiting) {
        return !waiting.one->isAlive() || !waiting.other->isAlive() ||
               (waiting.one->getState() == TroopsState::kFree && waiting.other->getState() == TroopsState::kFree);
    };
    for (auto next = std::ranges::find_if(m_waiting, isReady); next != m_waiting.end();
         next = std::ranges::find_if(m_waiting, isReady)) {
        // The entry is moved out and erased before the call, because the listener may call
        // whenFree() and so change the vector. For the same reason the search starts again from
        // the beginning each time.
        const Waiting ready = std::move(*next);
        m_waiting.erase(next);
        ready.listener();
    }
}

// --- the troops

BattlePlayer::TroopsPtr BattlePlayer::getTroops(int index, bool isEnemy) const {
    return valueIn(sideOf(isEnemy), index);
}

BattlePlayer::TroopsPtr BattlePlayer::getTroopsByHeroId(bool isEnemy, int heroId) const {
    for (const auto& [index, troops] : sideOf(isEnemy)) {
        if (troops->getHeroId() == heroId) return troops;
    }
    return nullptr;
}

bool BattlePlayer::isAllTroopsFree() const {
    const auto isFree = [](const auto& entry) {
        // A dead troop counts as free, otherwise it could hold up all later actions.
        return !entry.second->isAlive() || entry.second->getState() == TroopsState::kFree;
    };
    return std::ranges::all_of(m_friendTroops, isFree) && std::ranges::all_of(m_enemyTroops, isFree);
}

int64_t BattlePlayer::sumOf(bool isEnemy, int attrId) const {
    double sum = 0;
    for (const auto& [index, troops] : sideOf(isEnemy)) {
        // No position is tested here, so the wall isn't left out as it is in getTroopsCount().
        if (troops->isAlive() && !troops->isMonster()) sum += troops->getAttr(attrId);
    }
    return static_cast<int64_t>(sum);
}

int BattlePlayer::getTroopsCount(bool isEnemy) const {
    return static_cast<int>(std::ranges::count_if(
        sideOf(isEnemy), [](const auto& entry) { return entry.first < kWallSoilderIndex && entry.second->isAlive(); }));
}

void BattlePlayer::addTroops(TroopsPtr troops) {
    constexpr int kWall = 1000;  // row of HeroConfig
    if (!troops->isEnemy() && troops->getHeroId() == kWall) return;
    Side& side = troops->isEnemy() ? m_enemyTroops : m_friendTroops;
    // Actions identify a troop by its hero, so a side can have only one troop with the same hero.
    const TroopsPtr twin = getTroopsByHeroId(troops->isEnemy(), troops->getHeroId());
    // A revived troop is its own twin and stays in place. Another troop with the same hero is
    // taken out first, even if it stands at a different position.
    if (twin && twin != troops) {
        side.erase(twin->getIndex());
        tell(&BattlePlayerObserver::onRemoveTroops, *twin);
    }
    side[troops->getIndex()] = troops;
    // The troop is stored before this call, so observers can already find it with getTroops().
    tell(&BattlePlayerObserver::onAddTroops, *troops);
}

void BattlePlayer::removeTroops(BattlePerformer& troops) {
    // The troop stays in its side, so the dead can still be found. The test ignores a troop whose
    // position has been taken by another one, because observers would otherwise remove the
    // successor's picture.
    if (getTroops(troops.getIndex(), troops.isEnemy()).get() == &troops)
        tell(&BattlePlayerObserver::onRemoveTroops, troops);
}

void BattlePlayer::troopsResurgence(BattlePerformer& troops) {
    // Has to come before addTroops(), because the scene creates no view for a dead troop.
    troops.resurgence();
    addTroops(troops.shared_from_this());
    tell(&BattlePlayerObserver::onResurgenceTroops, troops);
}
