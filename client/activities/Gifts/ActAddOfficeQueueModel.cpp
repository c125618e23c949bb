/*
 * Rows compare their tier with the highest tier that the player has ever reached, so a later drop
 * doesn't take progress away. The text for the next reward, however, is computed from his current
 * tier and score, since that is where he has to climb from. Both come from MatchManager at each
 * call, and nothing is stored here.
 */
#include <algorithm>

#include "Activity/ActivityManager.h"
#include "Match/MatchManager.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "shared/activities/QueueTables.h"
#include "shared/contests/MatchingConfig.h"

// Rewards for reaching a match tier for the first time (加官进爵).

namespace {

class ActAddOfficeModel : public ActivityRowModel<AddOfficeConfig> {
public:
    using ActivityRowModel::ActivityRowModel;
    int getOffice() const { return m_row.office; }
    // The goal is a tier number, in the same unit as getCurNum() of the queue.
    std::vector<ActCondition> getCondition() const override { return {{ActCondition::kNumber, m_row.office}}; }
};

class ActAddOfficeQueueModel : public ActivityQueueBaseModel {
public:
    using ActivityQueueBaseModel::ActivityQueueBaseModel;
    void initRows() override { addRows<ActAddOfficeModel, AddOfficeConfig>(); }
    std::optional<int64_t> getCurNum(int) const override { return MatchManager::instance().getMaxRankLvInHistory(); }
    std::optional<bool> getAllObjectState() const override { return getStateOrMore(); }
    std::string getCSFileName(int) const override { return "MenuScene/NodeUI/ActivityOffice"; }
    std::string getConditionDesc(int) const override;
    // Opens the match, where the player earns points.
    void requestRecharge(int) override { ViewUtil::jumpToPanel("JinRuZhengBa", nullptr); }
    bool showTimer() const override { return true; }
};
const QueueActivity<ActAddOfficeQueueModel> addOffice("AddOffice");

// Tells the player how many points he still needs for the next reward.
std::string ActAddOfficeQueueModel::getConditionDesc(int) const {
    const MatchManager& match = MatchManager::instance();
    const auto* next = static_cast<const ActAddOfficeModel*>(getNextObject());
    if (!next || !next->isLocked()) return Serialize::text("Activity_reached");
    int64_t points = 0;
    // Adds up the scores of the tiers from the current one to the one below the goal. From tier 3
    // to 5, with scores of 100 and 200, that is 300. A rank of 0 starts at tier 1.
    for (int tier = std::max(match.getRankLv(), 1); tier < next->getOffice(); ++tier) {
        if (const auto row = MatchingConfig::find(tier)) points += row->score;
    }
    // Points already earned are subtracted: 300 less a score of 40 leaves 260. The result never
    // goes below 0.
    return Serialize::format("Activity_points", std::max<int64_t>(points - match.getScore(), 0));
}

}  // namespace
