/*
 * One row for a reward box: its prizes, its progress text and a button to take it. initNode fills
 * the caption and the prizes from the box passed to the constructor, while refresh stores a newer
 * box and updates only text and button. A tap sends the box's id to the activity of the stored
 * type.
 */
#include "NewActivity/ActivityHappyTurnDayItemView.h"

#include "Bag/ItemNodes.h"
#include "Registry.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"

REGISTER_VIEW(ActivityHappyTurnDayItemView, "NewActivity.ActivityHappyTurnDayItemView");

ActivityHappyTurnDayItemView::ActivityHappyTurnDayItemView(Args args) : m_args(std::move(args)) {
    fileName = "MenuScene/NodeUI/ActivityHappyTurnTableDayList";
}

void ActivityHappyTurnDayItemView::initData() { setContentSize(need("beijing.bg").getContentSize()); }

void ActivityHappyTurnDayItemView::initNode() {
    need<Label>("beijing.zhuandong").setString(captionText());
    refreshItemUI();
}

void ActivityHappyTurnDayItemView::initTouchEvent() {
    need("button").setTouch({.onEnded = [this](const Touch&) { onPickUpBtnClick(); }, .isScale = false});
}

void ActivityHappyTurnDayItemView::refreshItemUI() {
    constexpr float kScale = 0.9f;
    auto& strip = need<ScrollView>("scrollview");
    resetScoolItemNode(strip, m_args.box.reward);
    // Multiplies the scale that the cell already has: 0.8 becomes 0.72.
    for (const auto& cell : strip.getItems()) cell->setScale(cell->getScale() * kScale);
}

void ActivityHappyTurnDayItemView::refresh(const RewardBox& box) {
    m_args.box = box;
    need<Label>("numbercishu").setString(needText());
    setItemEnable(isOpening());
}

void ActivityHappyTurnDayItemView::setItemEnable(bool enable) {
    // A box that is neither open nor locked has been taken.
    const bool isTaken = !enable && !isLocked();
    Node& button = need("button");
    button.setVisible(!isTaken);
    button.setGray(isLocked());
    if (Node* mark = find("yilingqu")) mark->setVisible(isTaken);
}

void ActivityHappyTurnDayItemView::onPickUpBtnClick() {
    // A locked box keeps its button, only grey, so a tap must be checked here as well.
    if (!isOpening()) return;
    if (BoxActivity* activity = NewActivityManager::instance().getActivity(m_args.activityType))
        activity->onGetTurnBoxRequest(m_args.box.id);
}
