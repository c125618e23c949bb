/*
 * Turns a server record into a group of bandits with a name, difficulty, reward and period. The
 * constructor and updateInfo share one path: kindOf looks the id up in the table of the chiefs or
 * of the ordinary bandits, and a group never changes between the two.
 */
#include "Bandits/TerrRobber.h"

#include <algorithm>

#include "Metadatas/Table.h"
#include "Serialize.h"
#include "proto/Building.pb.h"
#include "shared/territory/TerrRobberConfig.h"

REGISTER_TABLE(TerrRobberConfig);
REGISTER_TABLE(PersonalBossConfig);

namespace {

// The panel and the map view use the difficulty minus 1 as an index into arrays of three, so a
// value outside 1 to 3 must not get through.
constexpr int toHard(int value) { return std::clamp(value, 1, 3); }

TerrRobber::Kind kindOf(int id, bool isBoss) {
    if (isBoss) {
        const auto row = PersonalBossConfig::find(id);
        return row ? TerrRobber::Kind{id, row->name, toHard(row->difficulty), rewardsOf(row->reward)}
                   : TerrRobber::Kind{id};
    }
    const auto row = TerrRobberConfig::find(id);
    // An id without a row gives a nameless kind of difficulty 1 without a reward.
    if (!row) return {id};
    const int hard = toHard(row->hard);
    return {id, Serialize::text("Robber_name" + std::to_string(hard)), hard, rewardsOf(row->reward), row->scene};
}

}  // namespace

TerrRobber::TerrRobber(const msg::msgzeikou& record, bool isBoss) : TerrQueue(record.pos_id()), m_isBoss(isBoss) {
    updateInfo(record);
}

bool TerrRobber::updateInfo(const msg::msgzeikou& record) {
    // Must be compared before the fields are overwritten. The same kind with another start time is
    // also a new group.
    const bool isNew = m_kind.id != record.id() || getStartTime() != record.walk_start_time();
    m_kind = kindOf(record.id(), m_isBoss);
    setPeriod(record.walk_start_time(), record.walk_end_time());
    return isNew;
}

std::string TerrRobber::getHardDesc() const { return Serialize::text("Robber_hard" + std::to_string(m_kind.hard)); }
