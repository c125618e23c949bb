/*
 * Turns the server's progress into the virtue levels of one stage and works out from them, the
 * lord's level and the bag which steps are possible.
 */
#include "KingWay/GameKingWay.h"

#include "Bag/DepotManager.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "proto/Kingly.pb.h"

using namespace KingWayWorth;

void GameKingWay::setData(const msg::msgkinglywayinfo& info) {
    m_isPass = info.break_stage() >= getId();
    // A break_stage of 3 passes stages 1 to 3, whose virtues all count as being at their highest
    // level.
    for (int virtue = 1; m_isPass && virtue <= kVirtues; ++virtue) m_levels[virtue] = getLvMaxLv(virtue);
    // The id list describes the info's own stage, so other stages stop here.
    if (info.stage() != getId()) return;
    for (const int id : info.id_list()) {
        const auto row = MoralityLevelConfig::find(id);
        if (row && row->stage == getId()) m_levels[row->morality_id] = row->morality_level;
    }
}

bool GameKingWay::isLock() const { return GamePlayer::instance().getLevel() < m_config->open_level; }

std::string GameKingWay::getTitle() const {
    return m_config->talent_title + "(" + (m_isPass ? Serialize::text("KingWay_unlocked") : m_config->unlook) + ")";
}

const MoralityLevelConfig& GameKingWay::getNextLv(int virtue) const {
    // The limit keeps the row valid: with a top of 5, levels 4 and 5 both give row 5.
    return *MoralityLevelConfig::of(getId(), virtue, std::min(getLvCurrent(virtue) + 1, getLvMaxLv(virtue)));
}

int GameKingWay::getLvMaxCanLock() const {
    int virtue = 1;
    while (virtue < kVirtues && getLvCurrent(virtue) > 0) ++virtue;
    // Levels 3, 1, 0 give virtue 3.
    return virtue;
}

bool GameKingWay::isHeldBack(int virtue) const {
    return virtue > 1 && getLvCurrent(virtue) >= getLvCurrent(virtue - 1);
}

bool GameKingWay::getlvCanUpdate(int virtue) const {
    return canRise(getId(), m_levels, virtue) &&
           DepotManager::instance().getItemOrResEnought(rewardsOf(getNextLv(virtue).need_item));
}

bool GameKingWay::isCanUp() const {
    // With all virtues complete, the breakthrough is the one step left, so its cost alone decides.
    if (isCanPo()) return DepotManager::instance().getItemOrResEnought(rewardsOf(m_config->need_item));
    for (int virtue = 1; virtue <= kVirtues; ++virtue) {
        if (getlvCanUpdate(virtue)) return true;
    }
    return false;
}
