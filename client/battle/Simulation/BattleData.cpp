/*
 * Fills the record of a fight while it is computed, and reads it back for a replay. A turn is
 * built in m_current: setAttacker() begins it, the other writing methods add to it, and
 * pushBattleData() appends it to the finished turns. readTroops() and writeTroops() are
 * counterparts: the first turns the pointers in a troop's buffs into ids, the second looks the ids
 * up again and creates the buffs anew. The methods that read a turn depend on the cursor that
 * nextRoundData() moves.
 */
#include "Simulation/BattleData.h"

#include <algorithm>

#include "Simulation/TroopsActor.h"
#include "platform/Log.h"

// ---------------------------------------------------------------- troops

void BattleData::readTroops(TroopsActor& troops) {
    Troops state{.id = troops.getId(), .heroId = troops.getHeroId(), .attr = troops.getAttribute().getAllAttr()};
    for (const auto& [id, buff] : troops.getBuffs()) {
        const BuffBase::AttackInfo& info = buff->getInfo();
        Buff& entry = state.buffs.emplace_back(Buff{.id = id, .roundCount = buff->getRoundCount()});
        entry.receiverId = troops.getId();
        // A buff knows its attacker just by the address of the attributes, so both sides are
        // searched for the owner. If none matches, attackerId stays 0.
        for (const bool isEnemy : {false, true}) {
            for (const auto& [position, other] : troops.getGameScene().getAllTroops(isEnemy)) {
                if (&other->getAttribute() == info.attacker) entry.attackerId = other->getId();
            }
        }
        // The cast requires that the hitters are troops. SkillActor::putBuffs() and writeTroops()
        // put in nothing else.
        for (const BuffCarrier* hitter : info.hitters)
            entry.hitterIds.push_back(static_cast<const TroopsActor*>(hitter)->getId());
    }
    m_initTroops[state.id] = std::move(state);
}

// The other troops must be in the scene before this call, because attackers and hitters are looked
// up there by id. A missing attacker becomes null, and a missing hitter is left out.
void BattleData::writeTroops(TroopsActor& troops) const {
    const auto state = m_initTroops.find(troops.getId());
    if (state == m_initTroops.end()) return reportError("没有找到该部队的初始化信息");
    troops.getAttribute().setAllAttr(state->second.attr);
    const TroopsScene& scene = troops.getGameScene();
    for (const Buff& entry : state->second.buffs) {
        const auto row = BuffConfig::find(entry.id);
        TroopsActor* attacker = scene.getTroopsById(entry.attackerId);
        if (!row) continue;
        BuffBase::AttackInfo info{.receiver = troops, .attacker = attacker ? &attacker->getAttribute() : nullptr};
        for (const int id : entry.hitterIds) {
            if (TroopsActor* hitter = scene.getTroopsById(id)) info.hitters.push_back(hitter);
        }
        if (const auto buff = BuffBase::create(*row, std::move(info))) buff->work();
    }
}

void BattleData::troopsDeadth(const TroopsActor& troops) {
    ++(troops.isEnemy() ? m_enemyDeadCount : m_friendDeadCount);
}

// ---------------------------------------------------------------- writing a turn

void BattleData::setAttacker(const TroopsActor& troops) {
    // Replaces the whole turn, so skillId starts as kNoSkill and stays so if the troop uses no
    // skill.
    m_current = {.attackerId = troops.getId(), .heroId = troops.getHeroId()};
}

void BattleData::setAttackerBehavior(const TroopsActor& troops, BehaviorType behavior) {
    // Behavior of the attacker, such as a crit, belongs to the turn and not to a target, so no
    // other troop may set it.
    if (troops.getId() != m_current.attackerId)
        return reportError("it is not the turn of troop " + std::to_string(troops.getId()));
    m_current.behavior = behavior;
}

BattleData::Hitter& BattleData::addHitter(const TroopsActor& troops, double damage) {
    const auto known = std::ranges::find(m_current.hitters, troops.getId(), &Hitter::id);
    // The first damage stays. If troop 103 was entered with 250 and then gets a behavior through
    // setHitterBehavior(), which passes 0, the entry still says 250. The reference is valid until
    // the next hitter is added.
    if (known != m_current.hitters.end()) return *known;
    return m_current.hitters.emplace_back(Hitter{.id = troops.getId(), .damage = damage});
}

void BattleData::addBuffWithHitter(const TroopsActor& troops, int buffId) {
    const auto known = std::ranges::find(m_current.buffs, buffId, &Landed::id);
    // One entry per buff: if buff 7 lands on 101 and then on 102, its targets are {101, 102}.
    if (known == m_current.buffs.end()) return m_current.buffs.push_back({.id = buffId, .targets = {troops.getId()}});
    known->targets.push_back(troops.getId());
}

// ---------------------------------------------------------------- reading the turns

const BattleData::Round* BattleData::nextRoundData() {
    // The cursor stops one past the last turn. With 3 turns it goes 1, 2, 3, 4 and then stays at
    // 4, where getRoundData() returns null.
    m_cursor = std::min(m_cursor, m_rounds.size()) + 1;
    return getRoundData();
}

const BattleData::Round* BattleData::getRoundData() const {
    return m_cursor >= 1 && m_cursor <= m_rounds.size() ? &m_rounds[m_cursor - 1] : nullptr;
}

const BattleData::Hitter* BattleData::getHitter(const TroopsActor& troops) const {
    const Round* round = getRoundData();
    if (!round) return nullptr;
    const auto hitter = std::ranges::find(round->hitters, troops.getId(), &Hitter::id);
    return hitter == round->hitters.end() ? nullptr : &*hitter;
}

bool BattleData::isExistWallHitter() const {
    const Round* round = getRoundData();
    // kWall is 0, which can't be mistaken for a troop, because their ids begin at 1.
    return round && std::ranges::count(round->hitters, kWall, &Hitter::id) > 0;
}

std::vector<int> BattleData::getBuffTargets(int buffId) const {
    const Round* round = getRoundData();
    if (!round) return {};
    const auto buff = std::ranges::find(round->buffs, buffId, &Landed::id);
    return buff == round->buffs.end() ? std::vector<int>() : buff->targets;
}
