/*
 * Applies server replies to the bundle rows of two activities, one with daily bundles and one with
 * blessings. Each setCurNum() ignores replies of other types. The daily one rebuilds the state of
 * its rows with each reply, while the other just marks the listed rows as completed. Sending a
 * token changes nothing locally: the blessing value is set when a reply arrives.
 */
#include "Festivals/SpringFestival.h"

#include <algorithm>

#include "Bag/DepotManager.h"
#include "Metadatas/ArgConfig.h"
#include "proto/Activity1.pb.h"
#include "shared/activities/SpringTables.h"

static const QueueActivity<ActSpringFestivalBoxQueueModel> boxes("SpringFestivalBox");
static const QueueActivity<ActSpringFestivalFuQueueModel> blessings("SpringFestivalFu");

// ---------------------------------------------------------------- daily bundles

void ActSpringFestivalBoxQueueModel::initRows() { addRows<ActBoxModel, SpringFestivalBoxConfig>(); }

void ActSpringFestivalBoxQueueModel::setCurNum(const ActivityInfo& info) {
    const auto* reply = info.as<msg::msgs12041>();
    if (!reply) return;
    m_paid = reply->recharge_num();
    m_unlocked = {reply->ulock_list().begin(), reply->ulock_list().end()};
    // The cast relies on initRows(), which adds these rows as ActBoxModel. An unknown id gives
    // null.
    const auto boxOf = [this](int id) { return static_cast<ActBoxModel*>(getObject(id)); };
    // First reset each row, because the lists below name just some of them. Without this, claims
    // from an earlier reply would remain.
    for (const auto& [id, row] : getAllObjects()) {
        row->setState(m_unlocked.contains(id) ? ActObjectState::kCompleted : ActObjectState::kLocked);
        boxOf(id)->setClaimsLeft(0);
    }
    for (int i = 0; i < std::min(reply->reward_id_list_size(), reply->reward_times_list_size()); ++i) {
        ActBoxModel* box = boxOf(reply->reward_id_list(i));
        const int claims = reply->reward_times_list(i);
        // A bundle without claims keeps the state from the loop above, completed if it is unlocked
        // and locked if not.
        if (!box || claims <= 0) continue;
        box->setClaimsLeft(claims);
        box->setState(ActObjectState::kNormal);
    }
}

// ---------------------------------------------------------------- blessings

void ActSpringFestivalFuQueueModel::initRows() { addRows<ActBoxModel, SpringFestivalFuConfig>(); }

void ActSpringFestivalFuQueueModel::setCurNum(const ActivityInfo& info) {
    const auto* reply = info.as<msg::msgs12044>();
    if (!reply) return;
    m_blessing = reply->current_bless();
    for (const int id : reply->reward_id_list()) {
        if (ActivityBaseModel* row = getObject(id)) row->setState(ActObjectState::kCompleted);
    }
}

int64_t ActSpringFestivalFuQueueModel::getHeld() const {
    // The id of the token comes from the argument table, so the table decides which item is
    // counted.
    return DepotManager::instance().getItemOrResCount(static_cast<int>(ArgConfig::getNumber("activity_54_cost_item")));
}

void ActSpringFestivalFuQueueModel::requestUnlock() {
    ActivityManager::instance().onUnlockActRequest(getConfigOtherCmd(), getId(), 0);
}
