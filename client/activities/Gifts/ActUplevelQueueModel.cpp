/*
 * Ties each reward to the lord's current level, which the client already knows, so the queue
 * stores no progress and handles no reply of its own.
 */
#include "Activity/ActivityManager.h"
#include "Metadatas/Table.h"
#include "Player/GamePlayer.h"
#include "shared/activities/QueueTables.h"

// Rewards for the lord's level (冲级有礼).

namespace {

class ActUplevelModel : public ActivityRowModel<UplevelConfig> {
public:
    using ActivityRowModel::ActivityRowModel;
    // Read from the player at each call, so a level gained in the meantime counts at the next
    // evaluation of the row.
    int64_t getCurNum() const override { return GamePlayer::instance().getLevel(); }
    std::vector<ActCondition> getCondition() const override { return {{ActCondition::kOwn, m_row.level}}; }
};

class ActUplevelQueueModel : public ActivityQueueBaseModel {
public:
    using ActivityQueueBaseModel::ActivityQueueBaseModel;
    void initRows() override { addRows<ActUplevelModel, UplevelConfig>(); }
    const char* getLimitText() const override { return "Activity_limitLevel"; }
};
const QueueActivity<ActUplevelQueueModel> uplevel("Uplevel");

}  // namespace

REGISTER_TABLE(UplevelConfig);
