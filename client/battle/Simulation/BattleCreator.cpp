/*
 * Computes a fight as a series of single turns and records them. enterBattle() seats the troops
 * and decides who begins. After that, nextRound() picks one living troop and starts its attack,
 * and the troop reports what happens through the onTroops callbacks, which fill the record. A
 * side's map holds the living troops and drives the turn order, while m_fighters also keeps the
 * dead.
 */
#include "Simulation/BattleCreator.h"

#include <fmt/format.h>

#include <tuple>

#include "platform/Log.h"

void BattleCreator::enterBattle(const InitData& initData) {
    if (!m_fighters.empty()) exitBattle();
    logLine("*********************战斗生成器进入战斗********************");
    // Cleared here and not in exitBattle(), so the record of a fight can still be read after
    // leaving it.
    m_record.clear();
    for (const TroopsActor::Info& info : initData.troopsInfo) addTroops(std::make_shared<TroopsActor>(*this, info));
    m_record.setAttackerBaseInfo(initData.attackerBaseInfo);
    m_record.setDefenderBaseInfo(initData.defenderBaseInfo);
    m_wallHp = initData.wallHp;
    // Must come after the troops and both base infos are set, because it compares them.
    m_isEnemyNext = isDefenderFirst();
    m_roundIndex = 0;
    m_roundCount = 1;
}

bool BattleCreator::isDefenderFirst() const {
    // Speed decides first, then total hit points, and a full tie goes to the defenders. With
    // speeds 50 and 50 and totals of 1200 for the defenders and 1000 for the attackers, the
    // defenders begin.
    return std::tuple(m_record.getDefenderBaseInfo().speed, getTroopsTotalHp(true)) >=
           std::tuple(m_record.getAttackerBaseInfo().speed, getTroopsTotalHp(false));
}

void BattleCreator::exitBattle() {
    for (Army& side : m_sides) side = {};
    m_fighters.clear();
    m_observers->clear();
    m_wallHp = 0;
    m_isWarEnd = m_isPause = m_isEnemyNext = false;
    logLine("*********************战斗生成器退出战斗********************");
}

// ---------------------------------------------------------------- turns

void BattleCreator::nextRound() {
    if (m_isPause) return;
    if (getTroopsCount(false) == 0 || m_roundCount > kMaxRounds) return battleEnd(false);
    if (getTroopsCount(true) == 0) return battleEnd(true);
    const auto troops = nextTroops();
    ++m_roundIndex;
    // Set from the troop that really acts. If the other side has finished this round, it is asked
    // again next time, has nobody, and the turn falls back to this side.
    m_isEnemyNext = !troops->isEnemy();
    troops->enterAttack();
}

std::shared_ptr<TroopsActor> BattleCreator::nextTroops(bool isEnemy) {
    Army& side = m_sides[isEnemy];
    // Finds the first living position after the cursor, so gaps left by dead troops are skipped.
    // With troops at 1, 2 and 5 and the cursor at 2, troop 5 acts.
    const auto next = side.troops.upper_bound(side.cursor);
    side.cursor = next == side.troops.end() ? kCountPerTroops : next->first;
    return next == side.troops.end() ? nullptr : next->second;
}

std::shared_ptr<TroopsActor> BattleCreator::nextTroops() {
    for (const bool isEnemy : {m_isEnemyNext, !m_isEnemyNext}) {
        if (auto troops = nextTroops(isEnemy)) return troops;
    }
    // Both sides have finished, so a new round begins.
    for (Army& side : m_sides) side.cursor = 0;
    ++m_roundCount;
    return nextTroops(m_isEnemyNext);
}

void BattleCreator::resumeBattle() {
    m_isPause = false;
    nextRound();
}

void BattleCreator::battleEnd(bool isWin) {
    m_isWarEnd = true;
    m_record.battleEnd(isWin);
    logLine(isWin ? "战斗胜利" : "战斗失败");
}

// ---------------------------------------------------------------- troops

double BattleCreator::getTroopsLeftHp(bool isEnemy) const {
    double hp = isEnemy ? m_wallHp : 0;
    for (const auto& [position, troops] : getAllTroops(isEnemy)) hp += troops->getAttr(AttrType::kHp);
    return hp;
}

void BattleCreator::addTroops(std::shared_ptr<TroopsActor> troops) {
    const int position = troops->getIndex();
    const double hp = troops->getAttr(AttrType::kHp);
    if (position < 1 || position > kCountPerTroops || hp <= 0)
        return reportError("troop " + std::to_string(troops->getId()) + " has no place or no hit points");
    Army& side = m_sides[troops->isEnemy()];
    side.total += hp;
    side.troops[position] = troops;
    // The troop must already be in its side, because readTroops() searches the sides for the
    // attackers of its buffs.
    m_record.readTroops(*troops);
    m_fighters.push_back(std::move(troops));
}

void BattleCreator::removeTroops(const TroopsActor& troops) {
    m_sides[troops.isEnemy()].troops.erase(troops.getIndex());
}

void BattleCreator::onTroopsDead(TroopsActor& troops, double) {
    // Removed first, so that the troops and observers told below no longer find it among the
    // living.
    removeTroops(troops);
    m_record.troopsDeadth(troops);
    for (const auto& other : m_fighters) other->troopsDead(troops);
    notifyObservers(&BattleCreatorObserver::onTroopsDead, troops);
}

void BattleCreator::onWallHitted(double damage) {
    logLine(fmt::format("城墙受击 {:.0f}->{:.0f}", m_wallHp, m_wallHp - damage));
    m_wallHp -= damage;
    m_record.addWallHitter(damage);
}
