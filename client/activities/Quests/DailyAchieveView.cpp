/*
 * Shows one quest or crusade as a row and turns its buttons into requests to the manager.
 * setModel() keeps a copy of the entry, fills the widgets from it and ends with onAchieveUpdate(),
 * which the manager also calls every second to move the bar and the countdown. The tap handlers
 * read the same copy, so setModel() has to run before a tap can be handled.
 */
#include "Quests/DailyAchieveView.h"

#include "Elements/Marks.h"
#include "Item/ItemRow.h"
#include "Questions/CostConfirmPanel.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "Util/TimeText.h"
#include "platform/Label.h"
#include "platform/Widgets.h"

void DailyAchieveView::initNode() {
    need("taskfinish").onTap([this] { finish(); });
    // With 6 seconds left the dialog opens, with 5 to 1 a tip asks for patience, and at 0 the tap
    // does nothing.
    need("accelerate").onTap([this] {
        constexpr int kSoon = 5;
        const int64_t left = achieve().getLeftTime();
        if (left > kSoon)
            accelerate();
        else if (left > 0)
            g_scene->showTipByKey("achieve_soon");
    });
}

void DailyAchieveView::onEnter() {
    NodeView::onEnter();
    observe(DailyAchieveManager::instance());
}

void DailyAchieveView::onAchieveUpdate() {
    // The row observes the manager from onEnter() on, which can be before setModel() has filled
    // the optional that achieve() dereferences.
    if (!m_achieve) return;
    need<ProgressBar>("process").setPercent(achieve().getProgress() * 100);
    // An entry that isn't running shows its whole duration, without fractions of a second, instead
    // of a countdown.
    const int64_t time = achieve().isRunning() ? achieve().getLeftTime() : static_cast<int64_t>(achieve().duration);
    need<Label>("duration.time").setString(formatTime("H:M:S", time));
}

void DailyAchieveView::setModel(const DailyAchieve& achieve) {
    // A copy stays valid when the manager replaces its list. Its `config` must not be null, since
    // the next line dereferences it.
    m_achieve = achieve;
    const DispatchRow& row = *achieve.config;
    need<Label>("title").setString(row.title);
    if (Node* chosen = find("chosen")) {  // null for crusades, whose titles keep their dark colour
        need<Label>("title").setColorId("Q" + std::to_string(row.quality));
        chosen->setVisible(achieve.isRunning());
    }
    need<Label>("desc").setString(row.desc);
    need<Badge>("quality").show(row.quality, Serialize::text("achieve_rank" + std::to_string(row.quality)));
    need<ItemRow>("items").show(rewardsOf(row.reward));
    const bool isNew = achieve.state == DailyAchieveState::kNotStart;
    need("taskbegin").setVisible(isNew);
    onTapIf(need<Button>("taskbegin"), [this] { return getRefusal(); }, [this] { begin(); });
    need("duration").setVisible(isNew || achieve.isRunning());
    need("taskfinish").setVisible(achieve.state == DailyAchieveState::kFinish);
    need("process").setVisible(achieve.isRunning());
    need("accelerate").setVisible(achieve.isRunning());
    if (Node* taken = find("taken")) taken->setVisible(achieve.state == DailyAchieveState::kHasReward);
    onAchieveUpdate();
}

// A running quest is named as the reason before the daily limit. Until the server has sent the
// list, both counts are 0, and 0 >= 0 refuses too.
std::string DailyAchieveView::getRefusal() const {
    const DailyAchieveManager& quests = DailyAchieveManager::instance();
    if (!quests.isCanStartAchieve()) return Serialize::text("achieve_oneAtATime");
    return quests.getFinishCount() >= quests.getMaxFinishCount() ? Serialize::text("achieve_countLack") : "";
}

void DailyAchieveView::begin() { DailyAchieveManager::instance().onStartDailyAchieveRequest(achieve().id); }

void DailyAchieveView::finish() { DailyAchieveManager::instance().onGetDailyAchieveRewardRequest(achieve().id); }

// The price is fixed when the dialog opens, for example 11 for 3600 seconds. The handlers capture
// the id and a copy of the quest, so they don't depend on this row, which may get another model
// meanwhile.
void DailyAchieveView::accelerate() {
    const int64_t left = achieve().getLeftTime();
    dialogOwnerOf(*this).openDialog<CostConfirmPanel>(
        {.cost = questPrice(left),
         .desc = Serialize::text("achieve_finishNow"),
         .note = Serialize::format("achieve_leftTime", formatTime("H:M:S", left)),
         .okHandler = [id = achieve().id] { DailyAchieveManager::instance().onFinishAchieveFastlyRequest(id); },
         .check = [quest = achieve()] { return quest.getLeftTime() > 0; }});
}
