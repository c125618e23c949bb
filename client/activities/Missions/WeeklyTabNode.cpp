/*
 * Shows the lord's own vitality and keeps no state, since all values come from VitalityManager.
 * initNode sets up the two groups of boxes once, onEnter subscribes and fills the page, and later
 * notices from the manager lead to refresh or, for a taken box, just to refreshBoxes. Claiming a
 * box only sends a request; its look changes when onGetBoxReward arrives.
 */
#include "Missions/AchieveItemView.h"
#include "Missions/VitalityManager.h"
#include "NodeUI.h"
#include "Rewards/CommonBox.h"
#include "Serialize.h"
#include "UI/ShowRows.h"

// The page of vitality (活跃): reward boxes for today and this week, and the missions.
class WeeklyTabNode : public NodeUI, public VitalityObserver {
public:
    WeeklyTabNode() { fileName = "MenuScene/NodeUI/TakeForWeekBg"; }
    void onEnter() override;
    void onGetAchieveInfo(AchieveType) override { refresh(); }
    void onAchieveChanged(AchieveType, int) override { refresh(); }
    void onGetAchieveReward(AchieveType, int) override { refresh(); }
    void onGetBoxReward(int, VitalityBoxType) override { refreshBoxes(); }

protected:
    void initNode() override;

private:
    void refresh();
    void refreshBoxes();
};
REGISTER_VIEW(WeeklyTabNode, "Achieve.WeeklyTabNode");

void WeeklyTabNode::initNode() {
    const auto claim = [](VitalityBoxType type) {
        return [type](const BoxRow& box) { VitalityManager::instance().onGetBoxRewardRequest(box.id, type); };
    };
    showBoxes(
        need<CommonBox>("day"), boxesOf<DayMissionBoxConfig>(),
        [](const BoxRow& box) { return Serialize::format("achieve_vitality_day", box.points); },
        claim(VitalityBoxType::kDaily));
    showBoxes(
        need<CommonBox>("week"), boxesOf<WeekMissionBoxConfig>(),
        [](const BoxRow& box) { return Serialize::format("achieve_vitality_week", box.points); },
        claim(VitalityBoxType::kWeekly));
}

void WeeklyTabNode::onEnter() {
    NodeUI::onEnter();
    observe(VitalityManager::instance());
    // The page observes the manager before it asks, so the reply can't be missed. Until then
    // refresh shows what the manager already holds.
    if (!VitalityManager::instance().isInited()) VitalityManager::instance().onGetAchieveInfoRequest();
    refresh();
}

void WeeklyTabNode::refresh() {
    refreshBoxes();
    showRows<AchieveItemView>(need("scrollView"), VitalityManager::instance().getAchieveWithSort(AchieveType::kWeekly));
}

void WeeklyTabNode::refreshBoxes() {
    const VitalityManager& vitality = VitalityManager::instance();
    // setValue gets no ids, only one flag per config row in table order, so a flag belongs to its
    // box by position.
    std::vector<bool> days, weeks;
    for (const auto& box : DayMissionBoxConfig::rows()) days.push_back(vitality.isDailyBoxReward(box.id));
    for (const auto& box : WeekMissionBoxConfig::rows()) weeks.push_back(vitality.isBoxReward(box.id));
    need<CommonBox>("day").setValue(vitality.getVitalityInDay(), days);
    need<CommonBox>("week").setValue(vitality.getVitalityInWeek(), weeks);
}
