/*
 * Provides the pages of the second-week dialog: daily tasks with the leader of a ranking, recharge
 * rewards, exchanges and the ranking. The daily page takes today's group from the model, asks the
 * server for the leader once per day number, and draws the leader block from what the model knows
 * at that time. The other three pages share one refresh() for the amount paid and the player's
 * rank, and differ in the rows they list. Their rows come as raw pointers to objects that the
 * model owns. One row view serves both recharge rewards and ranking places, and hides what a
 * ranking place has no use for.
 */
#include "Activity/ActivityBaseUI.h"
#include "Festivals/ActivityFestivalPanel.h"
#include "Festivals/SecondWeek.h"
#include "Item/ItemRow.h"
#include "Scene.h"
#include "Serialize.h"
#include "platform/Widgets.h"

// The dialog of a lord's second week, with its pages (次周目标 and 次周庆典).

struct ActivitySecondWeekPanel : ActivityFestivalPanel {
    using ActivityFestivalPanel::ActivityFestivalPanel;
};
// The dialog adds nothing to ActivityFestivalPanel; it exists to be opened under a name of its
// own.
REGISTER_DIALOG(ActivitySecondWeekPanel, "Activity.ActivitySecondWeekPanel");

// ---------------------------------------------------------------- daily tasks

// The page with today's tasks. Above them is the leader of today's ranking. The tabs of the other days can't be opened.
class ActivitySecondWeekTabsUI : public ActivityBaseUI {
public:
    explicit ActivitySecondWeekTabsUI(Args args) : ActivityBaseUI(args, "MenuScene/NodeUI/PlayerCompeteNode") {}
    void refresh() override;

protected:
    void initNode() override;
    // Takes the group that refresh() also treats as today, so the list and the highlighted tab
    // agree.
    std::vector<ActivityBaseModel*> getRows(const ActivityQueueBaseModel& model) const override {
        return model.getGroupListBy(model.getDefaultGroup());
    }

private:
    void refreshLeader();
    // Starts at 0, so the first refresh with a ranking for a day from 1 on sends a request.
    int m_day = 0;  // the day whose leader was requested last
};
REGISTER_VIEW(ActivitySecondWeekTabsUI, "Activity.ActivitySecondWeekTabsUI");

void ActivitySecondWeekTabsUI::initNode() {
    const auto* model = activity<ActSecondWeekTaskQueueModel>();
    if (!model) return;
    const auto groups = model->getGroups();
    // Runs over the tabs of the layout, not over the groups, so surplus tabs get hidden. With
    // seven tabs and five groups, tabs 6 and 7 disappear and their labels stay untouched.
    for (size_t i = 1; Node* tab = find("btnList.day" + std::to_string(i)); ++i) {
        tab->setVisible(i <= groups.size());
        if (i > groups.size()) continue;
        const int day = groups[i - 1].number;
        // Each tab carries two sets of labels, one per state, and both need the text because
        // selecting a tab merely switches between them.
        for (const char* state : {"normal", "light"}) {
            tab->need<Label>(std::string(state) + ".day").setString(Serialize::format("activity_ActOpen_1_c", day));
            tab->need<Label>(std::string(state) + ".text").setString(model->getGroupName(day));
        }
    }
}

void ActivitySecondWeekTabsUI::refresh() {
    ActivityBaseUI::refresh();
    const auto* model = activity<ActSecondWeekTaskQueueModel>();
    if (!model) return;
    const int today = model->getDefaultGroup();
    // Compares the position of the tab with the group number, so the highlight relies on the
    // groups being numbered 1, 2, 3 in order.
    for (int i = 1; Node* tab = find("btnList.day" + std::to_string(i)); ++i) setButtonSelected(*tab, i == today);
    const auto ranking = model->getHighestObject(today);
    // Sends one request per day instead of one per refresh. If m_day is 2 and today is 3,
    // exchange() stores 3 and returns 2, so the request goes out; the next refresh gets 3 back and
    // sends nothing. The ranking is tested first, so a day without one isn't marked as requested.
    if (ranking && std::exchange(m_day, today) != today)
        ActivityManager::instance().onGetActivityHighestInfoRequest(ranking->activity_id);
    // Has to follow the update of m_day, because the leader block is drawn for that day.
    refreshLeader();
}

void ActivitySecondWeekTabsUI::refreshLeader() {
    const auto* model = activity<ActSecondWeekTaskQueueModel>();
    const auto ranking = model ? model->getHighestObject(m_day) : nullptr;
    // Hides the whole block if the day has no ranking. The labels inside aren't touched in that
    // case.
    need("winer").setVisible(ranking);
    if (!ranking) return;
    // Can be empty although the ranking exists. Condition and rewards are shown all the same, with
    // the text for nobody as the name and no value.
    const auto leader = model->getHighestDesc(m_day);
    need<Label>("winer.condition").setString(ranking->desc);
    need<ItemRow>("winer.rewards").show(rewardsOf(ranking->reward));
    need<Label>("winer.name").setString(leader ? leader->name : Serialize::text("Activity_nobody"));
    need<Label>("winer.num").setString(leader ? leader->value : "");
}

// ---------------------------------------------------------------- festival (次周庆典)

// The page with rewards for recharging. The pages for exchanges and for the ranking derive from this class.
class ActivitySecondWeekBaseUI : public ActivityBaseUI {
public:
    using ActivityBaseUI::ActivityBaseUI;
    void refresh() override;

protected:
    // Drops the ids and hands out plain pointers in the order of the container. The model keeps
    // ownership, so the result must not outlive its rows.
    static std::vector<ActivityBaseModel*> rowsOf(const ActivityQueueBaseModel::Rows& all);
};
REGISTER_VIEW(ActivitySecondWeekBaseUI, "Activity.ActivitySecondWeekBaseUI");

void ActivitySecondWeekBaseUI::refresh() {
    ActivityBaseUI::refresh();
    const auto* model = activity<ActSecondWeekQueueModel>();
    if (!model) return;
    // This label and the next are optional, because the derived pages run the same refresh(). An
    // unknown amount is shown as 0.
    if (auto* paid = find<Label>("rechargevalue"))
        paid->setRichText(Serialize::format("Activity_paid", model->getCurNum(0).value_or(0)));
    // Ranks count from 1, so 0 or less means the player has no place and gets a text instead of a
    // number.
    if (auto* rank = find<Label>("rankvalue"))
        rank->setString(model->getCurRank() > 0 ? std::to_string(model->getCurRank())
                                                : Serialize::text("Activity_noPlace"));
}

std::vector<ActivityBaseModel*> ActivitySecondWeekBaseUI::rowsOf(const ActivityQueueBaseModel::Rows& all) {
    std::vector<ActivityBaseModel*> rows;
    for (const auto& [id, row] : all) rows.push_back(row.get());
    return rows;
}

// Lists the exchanges of the same activity. Header values come from the inherited refresh().
class ActivitySecondWeekExchangeUI : public ActivitySecondWeekBaseUI {
public:
    using ActivitySecondWeekBaseUI::ActivitySecondWeekBaseUI;

protected:
    std::vector<ActivityBaseModel*> getRows(const ActivityQueueBaseModel& model) const override {
        return rowsOf(model.getAllExchangeObjects());
    }
};
REGISTER_VIEW(ActivitySecondWeekExchangeUI, "Activity.ActivitySecondWeekExchangeUI");

// Lists the places of the ranking with their rewards, below the same header values.
class ActivitySecondWeekRankUI : public ActivitySecondWeekBaseUI {
public:
    using ActivitySecondWeekBaseUI::ActivitySecondWeekBaseUI;

protected:
    std::vector<ActivityBaseModel*> getRows(const ActivityQueueBaseModel& model) const override {
        return rowsOf(model.getAllRankObjects());
    }
};
REGISTER_VIEW(ActivitySecondWeekRankUI, "Activity.ActivitySecondWeekRankUI");

// ---------------------------------------------------------------- row

// A row with a reward for recharging, or with the reward for places in the ranking.
class ActivitySecondWeekItemView : public ActivityItemView {
public:
    struct Args : ActivityItemView::Args {
        Args() { file = "MenuScene/NodeUI/PlayerCompeteItem"; }
    };
    explicit ActivitySecondWeekItemView(Args args) : ActivityItemView(std::move(args)) {}
    void refresh() override;
};
REGISTER_VIEW(ActivitySecondWeekItemView, "Activity.ActivitySecondWeekItemView");

void ActivitySecondWeekItemView::refresh() {
    const ActivityBaseModel* model = row();
    if (!model) return;
    // Separates the two uses of the row. A recharge reward has a limit, a button and a pickup
    // state; a ranking place shows just its rewards and description.
    const bool isGift = model->getKind() == ActRowKind::kReward;
    need<ItemRow>("rewards").show(model->getRewardList());
    need<Label>("condition")
        .setString(isGift ? Serialize::format("Activity_paysAt", model->getLimitNum()) : model->getDesc());
    // The description moves here for a recharge reward, since the condition label then holds the
    // amount. It is cleared otherwise, so the same text doesn't appear twice.
    need<Label>("jindu").setString(isGift ? model->getDesc() : "");
    auto& button = need<Button>("button");
    // For a recharge reward either the button or the pickup text is visible, depending on
    // completion. A ranking place shows neither.
    button.setVisible(isGift && !model->isCompleted());
    button.setEnabledLook(model->isOpening());
    need("pickuptext").setVisible(isGift && model->isCompleted());
}
