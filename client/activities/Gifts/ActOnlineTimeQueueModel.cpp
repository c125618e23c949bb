/*
 * Keeps the player's online time running between two replies of the server and derives the
 * rewards' states and countdown from it. A reply sets a base value and the moment it belongs to,
 * and later reads add the server time that has passed since then. The tick of each second works
 * only while the current reward is locked, and ends by telling the observers to show the new
 * remaining time.
 */
#include "Gifts/ActOnlineTimeQueueModel.h"

#include <algorithm>

#include "Player/GamePlayer.h"
#include "Util/TimeText.h"
#include "proto/Activity.pb.h"
#include "shared/activities/QueueTables.h"

namespace {

class ActOnlineTimeModel : public ActivityRowModel<OnlineTimeConfig> {
public:
    using ActivityRowModel::ActivityRowModel;
    std::vector<ActCondition> getCondition() const override { return {{ActCondition::kNumber, m_row.online_time}}; }
    std::string getCurDescNum() const override {
        // Before the first reply the elapsed time counts as 0, so the row's whole time remains.
        // With 300 seconds required and 290 elapsed, 10 are left.
        const int64_t left = m_row.online_time - getQueue().getCurNum().value_or(0);
        return left > 0 ? formatShortTime(left) : "";
    }
};
const QueueActivity<ActOnlineTimeQueueModel> onlineTime("OnlineTime");

}  // namespace

void ActOnlineTimeQueueModel::initRows() { addRows<ActOnlineTimeModel, OnlineTimeConfig>(); }

void ActOnlineTimeQueueModel::setCurNum(const ActivityInfo& info) {
    const auto* reply = info.as<msg::msgs12005>();
    if (!reply) return;
    m_seconds = reply->online_seconds();
    m_time = serverTime();
}

std::optional<int64_t> ActOnlineTimeQueueModel::getCurNum(int) const {
    if (!m_seconds) return {};
    // A reply of 100 seconds that is 30 seconds old gives 130. The lower bound of 0 keeps the
    // result from falling below the reply if the server time is set back.
    return *m_seconds + std::max<int64_t>(serverTime() - m_time, 0);
}

void ActOnlineTimeQueueModel::everySecond() {
    ActivityQueueBaseModel::everySecond();
    const ActivityBaseModel* next = getCurObj();
    if (!isUpdating() || !next || !next->isLocked()) return;
    refreshRows();
    // The row was locked before refreshRows(), so this holds only in the second in which it opens.
    if (next->isOpening()) changed();
    notifyObservers(&ActivityObserver::onUpdateActivity, getId());
}

ActivityBaseModel* ActOnlineTimeQueueModel::getCurObj() const {
    if (!m_seconds) return nullptr;
    const auto& rows = getAllObjects();
    // Searches all rows for an open one before it looks for a locked one, so a reward that can be
    // taken wins even if a locked row comes earlier.
    for (const auto state : {&ActivityBaseModel::isOpening, &ActivityBaseModel::isLocked}) {
        const auto row = std::ranges::find_if(rows, [state](const auto& each) { return (*each.second.*state)(); });
        if (row != rows.end()) return row->second.get();
    }
    return nullptr;
}

std::string ActOnlineTimeQueueModel::getCurDescNum() const {
    const ActivityBaseModel* gift = getCurObj();
    return gift && gift->isLocked() ? gift->getCurDescNum() : "";
}
