/*
 * Fills one row of a box list in two stages. initNode() sets up what stays the same: the size, the
 * caption, the item cells and the touch handler. refresh() stores a new box in m_args and redraws
 * the counter, button, background and chest from its state. The touch handler asks isOpening() at
 * the time of the tap, so it follows the latest refresh().
 */
#include "Rewards/RewardBoxView.h"

#include <algorithm>

#include "Elements/Marks.h"
#include "Item/ItemNode.h"
#include "Registry.h"
#include "Scene.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

RewardBoxView::RewardBoxView(Args args) : m_args(std::move(args)) {
    fileName = "MenuScene/NodeUI/ActivityHappyTurnTableDayList";
}

void RewardBoxView::initNode() {
    setContentSize(need("beijing.bg").getContentSize());
    need<Label>("beijing.zhuandong").setString(captionText());
    refreshItemUI();
    need("button").setTouch({
        .onEnded =
            [this](const Touch&) {
                if (isOpening())
                    onPickUpBtnClick();
                else
                    g_scene->showTipByKey("Activity_notReached");
            },
        .isScale = false,
    });
}

void RewardBoxView::refreshItemUI() {
    constexpr float kMax = 78, kMin = 56, kGap = 6;
    auto& strip = need<ScrollView>("scrollview");
    // The cells shrink until all of them are visible, but only down to kMin.
    const Size room = strip.getContentSize();
    // n cells and n - 1 gaps fill the width exactly: a width of 414 and 6 items give 420 / 6 - 6 =
    // 64. Three items would give 134 and get kMax, ten would give 36 and get kMin. The max()
    // avoids a division by zero for a box without items.
    const float share = (room.width + kGap) / static_cast<float>(std::max<size_t>(1, m_args.box.reward.size())) - kGap;
    // The height is applied last, so cells in a low strip can be smaller than kMin.
    const float cellSize = std::min(std::clamp(share, kMin, kMax), room.height);
    strip.clear();
    for (const RewardItem& item : m_args.box.reward) {
        auto cell = create<ItemNode>(item);
        cell->setCellSize(cellSize);
        strip.pushNode(cell, {cellSize, cellSize});
    }
}

void RewardBoxView::refresh(const RewardBox& box) {
    m_args.box = box;
    need<Label>("numbercishu").setString(needText());
    setItemEnable(isOpening());
}

void RewardBoxView::setItemEnable(bool enable) {
    // A state that is neither open nor locked counts as taken.
    const bool isTaken = !enable && !isLocked();
    auto& button = need<Button>("button");
    button.setVisible(!isTaken);
    button.setKind(enable ? Button::Kind::Primary : Button::Kind::Secondary);
    button.setEnabledLook(enable);
    need("yilingqu").setVisible(isTaken);
    need<ThemeBox>("beijing.bg").setLook(enable ? Look::ListRowSelected : Look::ListRow);
    need<Label>("numbercishu").setColorId(enable ? "A2" : "A0");
    constexpr int kFirstQuality = 3, kBestQuality = 7;
    // Places 1 to 5 get the qualities 3 to 7, and later places stay at 7.
    need<Chest>("box").show(std::min(kFirstQuality + m_args.box.place - 1, kBestQuality), enable ? Chest::State::Ready
                                                                                          : isTaken
                                                                                              ? Chest::State::Taken
                                                                                              : Chest::State::Closed);
}

void RewardBoxView::onPickUpBtnClick() {
    if (m_args.take) m_args.take(m_args.box.id);
}
