/*
 * Shows one reward of a SumActivity and sends the request when the player takes it. The view keeps
 * only the activity's id and the row, and looks the activity up on each use, because it can end
 * while the view is still there.
 */
#include "Gifts/SumItemView.h"

#include <algorithm>

#include "Activity/NewActivityManager.h"
#include "Gifts/SumActivity.h"
#include "Item/ItemRow.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "platform/Widgets.h"
#include "shared/activities/OpenTaskConfig.h"

SumActivity* SumItemView::activity() const {
    return NewActivityManager::instance().getActivity<SumActivity>(m_activityId);
}

void SumItemView::setModel(const OpenTaskConfig* row) {
    m_row = row;
    const SumActivity* model = activity();
    if (!model) return;
    const bool isReached = model->isReached(*row), isTaken = model->hasTaskComplete(row->id);
    need<Label>("condition").setString(model->getDesc(*row));
    auto& current = need<Label>("cur");
    // The shown progress stops at the needed amount: a sum of 800 for a reward at 500 reads 500,
    // not 800.
    current.setString(Serialize::format("Activity_limit", std::min<int64_t>(model->getMyConsumption(), row->progress)));
    current.setColorId(isReached ? "A7" : "R0");
    need<Label>("limit").setString("/" + Serialize::format("Activity_limit", row->progress));
    constexpr float kRoom = 470;
    auto& rewards = need<ItemRow>("rewards");
    rewards.show(rewardsOf(row->reward));
    ViewUtil::shrinkToWidth(rewards, kRoom);
    auto& button = need<Button>("button");
    button.setVisible(!isTaken);
    // This follows isReached only. A tap on a reward that isn't reached still gets an answer, the
    // tip in initNode.
    button.setEnabledLook(isReached);
    need("pickuptext").setVisible(isTaken);
}

void SumItemView::initNode() {
    need("button").onTap([this] {
        SumActivity* model = activity();
        // The row is null until setModel has run, and the reward may have been taken since the
        // view was filled.
        if (!model || !m_row || model->hasTaskComplete(m_row->id)) return;
        if (model->isReached(*m_row))
            model->onPickupActRewardRequest(m_row->id);
        else
            g_scene->showTipByKey("Activity_notReached");
    });
}
