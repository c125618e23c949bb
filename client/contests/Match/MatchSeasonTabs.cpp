/*
 * Builds two pages about the rewards of a season. The first lists the tiers from the highest down,
 * with one reward each, and opens at the player's own tier. The second shows the recharge activity
 * with its steps, or a placeholder while the activity isn't running. Its observer callbacks lead
 * to refresh() for the whole page or to onUpdateActivity() for the timer text alone.
 */
#include <ranges>

#include "Activity/ActivityManager.h"
#include "Gifts/SumActivity.h"
#include "Gifts/SumItemView.h"
#include "Item/ItemNode.h"
#include "Match/MatchManager.h"
#include "Match/MatchTier.h"
#include "NodeUI.h"
#include "NodeView.h"
#include "Player/SecondsUntil.h"
#include "Registry.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/RankPageListLayer.h"
#include "UI/ShowRows.h"
#include "Util/TimeText.h"
#include "platform/Label.h"
#include "platform/Theme.h"
#include "shared/contests/MatchTables.h"
#include "shared/contests/MatchingConfig.h"

// A list of all tiers. Each row shows one of the rewards that the tier brings at the end of the season.
class MatchingLevelListRewardPanel : public NodeUI {
public:
    MatchingLevelListRewardPanel() { fileName = "MenuScene/NodeUI/MatchingLevelListReward"; }

protected:
    void initNode() override;
};

class MatchingLevelListRewardItemView : public NodeView {
public:
    MatchingLevelListRewardItemView() { fileName = "MenuScene/NodeUI/MatchingLevelListRewardItem"; }
    void setModel(int tier);
};

// Rewards for recharges during the season.
class MatchingLevelListRechargePanel : public NodeUI, public ActivityManagerObserver, public ActivityObserver {
public:
    MatchingLevelListRechargePanel() { fileName = "MenuScene/NodeUI/MatchingLevelListRecharge"; }
    void onEnter() override;
    void onGetActivityOrder() override { refresh(); }
    void onActivityChanged(int activityId) override;
    void onUpdateActivity(int activityId) override;

protected:
    void initNode() override;

private:
    // Looked up at each use, so the page stores no pointer to the activity. The result can be
    // null, and both callers check it.
    static SumActivity* activity() {
        return NewActivityManager::instance().getActivity<SumActivity>(NewActivityType::kSeasonRecharge);
    }
    void refresh();
};
REGISTER_VIEW(MatchingLevelListRewardPanel, "Match.MatchingLevelListRewardPanel");
REGISTER_VIEW(MatchingLevelListRechargePanel, "Match.MatchingLevelListRechargePanel");

void MatchingLevelListRewardPanel::initNode() {
    // iota leaves out its upper bound, hence the + 1: the rows run from 25 down to 1. The position
    // counts from 1 at the top, so tier 25 opens at 1 and tier 1 at 25.
    showRows<MatchingLevelListRewardItemView>(need("tray.ScrollView"),
                                              std::views::iota(1, kMaxMatchRankLv + 1) | std::views::reverse)
        .openAt(kMaxMatchRankLv + 1 - MatchTier::rowOf(MatchManager::instance().getRankLv()).id);
}

void MatchingLevelListRewardItemView::setModel(int tier) {
    const MatchManager& match = MatchManager::instance();
    // rowOf() limits the rank level to existing tiers. A player with level 0 therefore gets the
    // row of tier 1 highlighted.
    const bool isOwn = tier == MatchTier::rowOf(match.getRankLv()).id;
    need<ThemeBox>("bg").setLook(isOwn ? Look::ListRowSelected : Look::ListRow);
    MatchTier::show(*this, tier);
    need<Label>("marquis").setColorId(isOwn ? "G2" : "A0");
    need<Label>("des").setString(Serialize::format("Match_tierReward", MatchTier::nameOf(tier)));
    const auto reward = SeasonRewardConfig::firstOf(match.getSeasonId(), tier);
    // The node is hidden if the season has no row for this tier or the row lists no items.
    // initItem() then isn't called.
    need("season_item").setVisible(reward.has_value());
    if (reward) need<ItemNode>("season_item").initItem(reward->first, reward->second);
}

// ---------------------------------------------------------------- recharges

void MatchingLevelListRechargePanel::initNode() {
    need<Label>("page.act_title").setString(Serialize::text("Match_seasonRecharge"));
    // The second button is visible only while no activity is running, see refresh().
    for (const char* door : {"page.bg1.button", "recharge"})
        need(door).onTap([] { g_scene->openDialog("System.RechargeMainUI"); });
}

void MatchingLevelListRechargePanel::onEnter() {
    NodeUI::onEnter();
    // The manager is observed even if there is no activity yet, so that onGetActivityOrder() can
    // still fill the page later.
    observe(ActivityManager::instance());
    if (SumActivity* model = activity()) observe(*model);
    refresh();
}

void MatchingLevelListRechargePanel::onActivityChanged(int activityId) {
    if (activityId == NewActivityType::kSeasonRecharge) refresh();
}

void MatchingLevelListRechargePanel::refresh() {
    const SumActivity* model = activity();
    // A running activity implies a model, so the lines after the early return use it without
    // another check.
    const bool isRunning = model && model->isUpdating();
    need("page").setVisible(isRunning);
    for (const char* name : {"none", "recharge"}) need(name).setVisible(!isRunning);
    if (!isRunning) return;
    need<Label>("page.bg1.chongzhi").setRichText(Serialize::format("Activity_paid", model->getMyConsumption()));
    showRows<SumItemView>(need("page.scrollView"), model->getTurnDatas(), model->getId());
    // Sets the timer text at once instead of leaving it empty until the next update.
    onUpdateActivity(model->getId());
}

// Shows the time until the end of the season. The activity's own end time isn't used.
void MatchingLevelListRechargePanel::onUpdateActivity(int) {
    // The text depends only on the season, so the id in the parameter is ignored.
    need<Label>("page.timer.time")
        .setString(formatDTime(Serialize::text("activity_BaseTabs_1_c"),
                               secondsUntil(MatchManager::instance().getSeasonEndTime())));
}
