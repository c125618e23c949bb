/*
 * Builds the task page and the exchange page of a festival, and the row view for a single
 * exchange. Both pages share one refresh() for period, description and recharge button, and differ
 * in getRows(), which picks the rows to list. The settings of the tab in m_args.tab decide the
 * text, the header and which progress types appear. An exchange row watches the depot by itself,
 * so a bag change redraws the row without the page taking part.
 */
#include "Activity/ActivityBaseUI.h"
#include "Activity/ActivityRows.h"
#include "Bag/DepotManager.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Scene.h"
#include "Serialize.h"
#include "platform/Widgets.h"

// The pages of festivals: period, description, and the rows of the current day.

// The page with the tasks of a festival. If the festival has several such tabs, each can show different types of
// progress.
class ActivityNewYearUI : public ActivityOneGroupUI {
public:
    explicit ActivityNewYearUI(Args args) : ActivityOneGroupUI(args, "MenuScene/NodeUI/ActivityFestivalTask") {}
    void refresh() override;

protected:
    std::vector<ActivityBaseModel*> getRows(const ActivityQueueBaseModel& model) const override;
};
REGISTER_VIEW(ActivityNewYearUI, "Activity.ActivityNewYearUI");

// The page where the tokens of a festival are exchanged. It shows the exchanges of the current day.
class ActivityNewYearExchangeUI : public ActivityNewYearUI {
public:
    using ActivityNewYearUI::ActivityNewYearUI;

protected:
    // Replaces the selection of the task page completely, so the tab's filter by progress type
    // isn't applied to exchanges.
    std::vector<ActivityBaseModel*> getRows(const ActivityQueueBaseModel& model) const override {
        return model.getGroupListBy(model.getActivityCreateDays(), true);
    }
};
REGISTER_VIEW(ActivityNewYearExchangeUI, "Activity.ActivityNewYearExchangeUI");

void ActivityNewYearUI::refresh() {
    ActivityOneGroupUI::refresh();
    const ActivityBase* model = activity();
    if (!model) return;
    // Null if the tab has no settings of its own. The description is then blank, and the refresh
    // type comes from the activity's config.
    const ActivityUIRuleConfig* tab = model->getUIConfig(m_args.tab);
    need<Label>("time").setString(model->getPeriod());
    need<Label>("text1").setString(tab ? tab->des : "");
    // The tab's type wins over that of the activity. The parentheses matter because & binds more
    // tightly than ?:, so without them the mask would apply to the activity's type alone, and a
    // tab with any nonzero type would count as a recharge tab.
    const bool isForPay = (tab ? tab->refresh_type : model->getConfig().refresh_type) & ActDirtyReasonType::kRecharge;
    need("button").setVisible(isForPay);
    if (auto* head = find<Field>("head")) head->setArt(isForPay ? "head-feast-pay" : "head-feast-tasks");
}

std::vector<ActivityBaseModel*> ActivityNewYearUI::getRows(const ActivityQueueBaseModel& model) const {
    auto rows = ActivityOneGroupUI::getRows(model);
    // Without settings for the tab, the rows of the day stay unfiltered.
    if (const ActivityUIRuleConfig* tab = model.getUIConfig(m_args.tab))
        std::erase_if(rows, [tab](const auto* row) { return !tab->shows(row->getProgressType()); });
    return rows;
}

// ---------------------------------------------------------------- exchanges

// A row with an exchange. It is updated when the bag changes.
class ActivityNewYearExchangeItemView : public ActivityItemView, public DepotObserver {
public:
    struct Args : ActivityItemView::Args {
        // Presets the layout and the row kind. The kind has to stay kExchange, because exchange()
        // casts the row without a check.
        Args() {
            file = "MenuScene/NodeUI/ActivityFestivalItem";
            kind = ActRowKind::kExchange;
        }
    };
    explicit ActivityNewYearExchangeItemView(Args args) : ActivityItemView(std::move(args)) {}
    void onEnter() override;
    void refresh() override;
    void itemUpdate(const RewardList&) override { refresh(); }

protected:
    void onPickUpBtnClick() override;

private:
    // The cast is unchecked, so this view may only be used for rows that are
    // ActivityExchangeModel. A null row stays null, which is what the callers test for.
    ActivityExchangeModel* exchange() const { return static_cast<ActivityExchangeModel*>(row()); }
};
REGISTER_VIEW(ActivityNewYearExchangeItemView, "Activity.ActivityNewYearExchangeItemView");

void ActivityNewYearExchangeItemView::onEnter() {
    ActivityItemView::onEnter();
    // Needed for itemUpdate() to be called, so that the row follows what the player owns.
    observe(DepotManager::instance());
}

void ActivityNewYearExchangeItemView::refresh() {
    constexpr float kCell = 66;
    ActivityExchangeModel* model = exchange();
    if (!model) return;
    // Brings the state up to date before isCompleted() and isOpening() are read for the button
    // below. A bag change can alter what is possible without the model having been told.
    model->updateState();
    // Shows just the first reward. With no reward, the holder is left untouched.
    if (const RewardList rewards = model->getRewardList(); !rewards.empty())
        creatItemNode(need("item"), rewards.front()).setCellSize(kCell);
    const RewardList needs = model->getNeedItemList();
    // The layout sets the number of holders, and the loop ends at the first name that is missing.
    // With three holders and two needed items, i = 1 and 2 show needs[0] and needs[1], and the
    // third holder is hidden.
    for (size_t i = 1; Node* holder = find("need.item" + std::to_string(i)); ++i) {
        holder->setVisible(i <= needs.size());
        if (i <= needs.size()) creatItemNode(*holder, needs[i - 1], true).setCellSize(kCell);
    }
    if (auto* condition = find<Label>("condition")) condition->setString(model->getDesc());
    need<Label>("times").setString(Serialize::format("Activity_exchangeTimes", model->getWholeDescNum()));
    // The button and the pickup text exclude each other: a completed exchange shows the text, any
    // other shows the button.
    need("button").setVisible(!model->isCompleted());
    need<Button>("button").setEnabledLook(model->isOpening());
    need("pickuptext").setVisible(model->isCompleted());
}

void ActivityNewYearExchangeItemView::onPickUpBtnClick() {
    if (ActivityExchangeModel* model = exchange()) model->requestExchange();
}
