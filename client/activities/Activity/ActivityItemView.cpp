/*
 * Shows the rows of an activity and animates them when their order changes. A view keeps only the
 * ids of its row and looks the model up whenever it draws or is tapped, so a row that has
 * disappeared is simply ignored. The list keeps one view for each row it has shown and reuses it,
 * which lets it recognise an unchanged order and slide the views that have moved.
 */
#include "Activity/ActivityItemView.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Activity/ActivityManager.h"
#include "Item/ItemRow.h"
#include "Scene.h"
#include "UI/ShowItems.h"
#include "Util/FindIn.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

REGISTER_VIEW(ActivityItemView, "Activity.ActivityItemView");

ActivityItemView::ActivityItemView(Args args) : m_args(std::move(args)) { fileName = m_args.file; }

ActivityBaseModel* ActivityItemView::row() const {
    const ActivityQueueBaseModel* activity = ActivityManager::instance().getQueueById(m_args.activityId);
    return activity ? activity->getRow(m_args.kind, m_args.rowId) : nullptr;
}

void ActivityItemView::refresh() {
    const ActivityBaseModel* model = row();
    if (!model) return;
    need<Label>("condition").setString(model->getDesc());
    constexpr size_t kMax = 7;  // number of rewards that fit before the button in the standard layout
    // Only this copy is cut: of 10 rewards the row shows the first 7, while showRewardList() shows
    // all 10. The min() keeps resize() from padding a shorter list with empty rewards.
    RewardList rewards = model->getRewardList();
    rewards.resize(std::min(rewards.size(), kMax));
    need<ItemRow>("rewards").show(rewards);
    if (auto* number = find<Label>("cur")) {
        number->setString(model->getCurDescNum());
        number->setColorId(model->isLocked() ? "R0" : "A7");
        need<Label>("limit").setString("/" + model->getLimitNum());
    }
    auto& button = need<Button>("button");
    button.setVisible(!model->isCompleted());
    button.setEnabledLook(model->isOpening());
    need("pickuptext").setVisible(model->isCompleted());
}

void ActivityItemView::initNode() {
    need("button").onTap([this] { onPickUpBtnClick(); });
}

void ActivityItemView::onPickUpBtnClick() {
    if (ActivityBaseModel* model = row()) model->requestPickUp();
}

void ActivityItemView::showRewardList() const {
    if (const ActivityBaseModel* model = row()) g_scene->showReward(model->getRewardList());
}

// ---------------------------------------------------------------- the list

namespace {
std::shared_ptr<ActivityItemView> makeView(const ActivityQueueBaseModel& activity, const ActivityBaseModel& row) {
    nlohmann::json args{{"activityId", activity.getId()}, {"rowId", row.getId()}, {"kind", row.getKind()}};
    // The layout is passed only if the activity names one; otherwise the default in Args applies.
    if (const std::string file = activity.getSubCSFileName(row.getKind()); !file.empty()) args["file"] = file;
    return std::dynamic_pointer_cast<ActivityItemView>(Registry::find(activity.getItemName(row.getKind()))->make(args));
}
}  // namespace

void ActivityRowList::show(ScrollView& list, const ActivityQueueBaseModel& activity,
                           std::vector<ActivityBaseModel*> rows) {
    constexpr float kTime = 0.2f;
    // Sorted by state, then by id, so rows with the same state keep a fixed order: ids 3 and 1
    // become 1, 3.
    std::ranges::sort(rows, {}, [](const auto* row) { return std::pair(row->getState(), row->getId()); });
    std::vector<std::shared_ptr<Node>> views;
    for (const ActivityBaseModel* row : rows) {
        // The same row must get the same view in each call, because the comparison below is by
        // pointer.
        auto& view = m_views[{row->getKind(), row->getId()}];
        if (!view) view = makeView(activity, *row);
        view->setContentSize({list.getContentSize().width, view->getContentSize().height});
        views.push_back(view);
    }
    if (views == list.getItems()) {  // the same rows: they stay in the list, because the player may be touching one
        for (const ActivityBaseModel* row : rows) m_views[{row->getKind(), row->getId()}]->refresh();
        return;
    }
    // The next click at the same place must not exchange what the next row offers.
    if (!list.getItems().empty()) Application::instance().input().clicks().renewButtons();
    // The old positions must be read before showItems() lays out the list again.
    std::map<const Node*, Vec> places;
    for (const auto& view : list.getItems()) places[view.get()] = view->getPosition();
    showItems(list, views);  // also refreshes the views
    for (const auto& view : views) {
        // A slide from an earlier call may still be running and would carry the view to an
        // outdated place.
        view->stopAllActions();
        const auto before = places.find(view.get());
        const Vec place = view->getPosition();
        if (before == places.end() || before->second == place) continue;
        // A view that was at y = 300 and now belongs at 200 is put back to 300 and slides to 200.
        // New and unmoved views stay where showItems() put them.
        view->setPosition(before->second);
        view->runAction(moveTo(kTime, place).eased(Ease::CubicOut));
    }
}

// Works only for rows that show() has already been given; for others nothing happens.
void ActivityRowList::showRewardList(int rowId, ActRowKind kind) const {
    if (const ActivityItemView* view = findIn(m_views, std::pair(kind, rowId))) view->showRewardList();
}
