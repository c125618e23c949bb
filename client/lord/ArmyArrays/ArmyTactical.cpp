/*
 * Works out an array's lock, fight power, conditions for the next stage and attributes from what
 * setModel stored last, the tables, and the player's level, heroes and depot. Nothing is cached,
 * so each call follows the present state of those sources.
 */
#include "ArmyArrays/ArmyTactical.h"

#include <algorithm>

#include "Bag/DepotManager.h"
#include "Hero/HeroManager.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"

std::vector<const Hero*> ArmyTactical::getHeroList() const {
    std::vector<const Hero*> heroes;
    for (const int64_t uid : m_heroUidList) {
        if (const Hero* hero = HeroManager::instance().getHeroByUid(uid)) heroes.push_back(hero);
    }
    return heroes;
}

bool ArmyTactical::isLock() const { return m_config.open_level > GamePlayer::instance().getLevel(); }
std::string ArmyTactical::getLockStr() const { return Serialize::format("ArmyTactical_lock", m_config.open_level); }

int64_t ArmyTactical::getCurFightPower() const {
    int64_t now = 0;
    for (const Hero* hero : getHeroList()) now += hero->getFightPower();
    return std::max(m_fightPower, now);
}

int64_t ArmyTactical::getMaxFightPower() const {
    const auto row = getLevelConfig(m_level);
    // The upper end of the band still belongs to the present level: with a maximum of 999, the
    // next level takes 1000. Without a row the result is 1, so that it can serve as a divisor.
    return row ? row->levelup_fightpower_max + 1 : 1;
}

int ArmyTactical::getUpStageNeedLevel() const {
    const auto next = getStageConfig(m_stage + 1);
    return next ? next->stageup_level : 0;
}

std::vector<std::pair<int, int>> ArmyTactical::getUpStageNeedCost() const {
    const auto next = getStageConfig(m_stage + 1);
    return next ? next->stageup_cost : std::vector<std::pair<int, int>>();
}

bool ArmyTactical::isCanUpStage() const {
    // isMaxStage has to be asked too, because without a next stage the needed level is 0 and the
    // level check would pass.
    return !isMaxStage() && GamePlayer::instance().getLevel() >= getUpStageNeedLevel() &&
           DepotManager::instance().getItemOrResEnought(rewardsOf(getUpStageNeedCost()));
}

AttributeMap ArmyTactical::getTotalAttr() const {
    return isLock() ? AttributeMap() : armyArrayAttr(getId(), m_level, m_stage);
}
