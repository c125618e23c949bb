/*
 * Keeps the player's floor, box and cooldown in the river tower, and who holds the masters' seats.
 * The seats are created once from TowerMasterConfig, and server messages then change just their
 * holders. updateMasterList() applies such a message and afterwards brings the player's queues
 * into line with the seats he holds, so the queries about seats and heroes read from one state.
 */
#include "RiverTower/GameTowerData.h"

#include <algorithm>

#include "DrillGround/WarfareManager.h"
#include "Player/GamePlayer.h"
#include "Util/FindIn.h"
#include "Util/Number.h"

bool GameTowerMaster::isMyHeroList() const {
    // A vacant seat has role_id 0, so it is ruled out first and can't match a player id of 0.
    return isHaveTower() && m_holder.role_id() == GamePlayer::instance().getPlayerID();
}

LineUp GameTowerMaster::getLineUp() const {
    LineUp lineUp;
    // Positions count from 1 and cards from 0. Cards beyond kLineUpSize are ignored, and a card
    // without a hero leaves its position empty.
    for (int pos = 1; pos <= std::min(kLineUpSize, m_holder.card_list_size()); ++pos) {
        const int heroId = static_cast<int>(m_holder.card_list(pos - 1).card_type());
        if (heroId > 0) lineUp[pos] = heroId;
    }
    return lineUp;
}

GameTowerData::GameTowerData() : m_masters(TowerMasterConfig::rows().begin(), TowerMasterConfig::rows().end()) {}

// ---------------------------------------------------------------- floors

std::vector<const TierRewardConfig*> GameTowerData::getChaperList(int chapter) {
    std::vector<const TierRewardConfig*> floors;
    for (const auto& row : TierRewardConfig::rows()) {
        if (row.layer == chapter) floors.push_back(&row);
    }
    return floors;
}

void GameTowerData::setLevelNum(int floor) {
    if (floor <= 1) return;
    // A change of floor drops the box of the old one, while the same floor again keeps it. So the
    // floor has to be set before setIsHaveBoxReward(), or a new floor would clear the flag just
    // set.
    if (std::exchange(m_levelNum, Number::toCount(floor)) != floor) m_hasBox = false;
}

bool GameTowerData::isHaveBoxReward() const {
    const auto floor = TierRewardConfig::find(m_levelNum);
    return m_hasBox && floor && !floor->passreward.empty();
}

int GameTowerData::getCurentChapter() const {
    // Rounds up: floors 1 to 5 give chapter 1, and floor 6 gives (6 + 4) / 5 = 2.
    const int chapter = (getShownLevel() + kSingleTowerCengNum - 1) / kSingleTowerCengNum;
    return std::min(chapter, TierRewardConfig::rows().back().layer);
}

bool GameTowerData::isNotHaveTeam() { return !WarfareManager::instance().hasTeam(TeamType::kTowerTeam); }
bool GameTowerData::myNotTeamLeader() {
    return !isNotHaveTeam() && !WarfareManager::instance().isTeamLeader(TeamType::kTowerTeam);
}

// ---------------------------------------------------------------- seats

GameTowerMaster* GameTowerData::getMaster(int id) { return findIn(m_masters, id, &GameTowerMaster::getId); }
const GameTowerMaster* GameTowerData::getMaster(int id) const { return findIn(m_masters, id, &GameTowerMaster::getId); }

std::vector<const GameTowerMaster*> GameTowerData::getMyMasters() const {
    std::vector<const GameTowerMaster*> mine;
    for (const GameTowerMaster& master : m_masters) {
        if (master.isMyHeroList()) mine.push_back(&master);
    }
    return mine;
}

const GameTowerMaster* GameTowerData::getHighestMaster() const {
    const GameTowerMaster* highest = nullptr;
    for (const GameTowerMaster& master : m_masters) {
        // Later seats overwrite earlier ones, so the result is the highest only if the table lists
        // the seats from the lowest up.
        if (master.isHaveTower()) highest = &master;
    }
    return highest;
}

std::set<int> GameTowerData::getMasterAllHeroList(int except) const {
    std::set<int> heroes;
    for (const GameTowerMaster* master : getMyMasters()) {
        if (master->getId() == except) continue;
        for (const auto& [pos, heroId] : master->getLineUp()) heroes.insert(heroId);
    }
    return heroes;
}

// An empty list changes nothing.
void GameTowerData::updateMasterList(const Masters& masters) {
    if (masters.empty()) return;
    // All seats are vacated first, so a seat that the message doesn't mention ends up without a
    // holder.
    for (GameTowerMaster& master : m_masters) master.updateInfor();
    for (const msg::msgtowermaster& holder : masters) {
        if (GameTowerMaster* master = getMaster(holder.level())) master->updateInfor(holder);
    }
    // Lost seats are set to 0, not erased, so the other queues keep their numbers. This comes
    // before the new seats are placed, which can then fill the gap: with queues {3, 5}, losing
    // seat 3 and winning seat 7 gives {7, 5}.
    for (int& seat : m_queues) {
        if (seat > 0 && !getMaster(seat)->isMyHeroList()) seat = 0;
    }
    for (const GameTowerMaster* master : getMyMasters()) {
        if (std::ranges::count(m_queues, master->getId()) > 0) continue;
        const auto free = std::ranges::find(m_queues, 0);
        free != m_queues.end() ? void(*free = master->getId()) : m_queues.push_back(master->getId());
    }
}

void GameTowerData::setCoolingTime(int64_t seconds) {
    // The remaining seconds become a point in server time, so the value needs no counting down.
    // Zero or less means no cooldown.
    m_coolingEnd = seconds > 0 ? serverTime() + Number::toCount(seconds) : 0;
}
