/*
 * Shows the legion's daily missions with their two reward bars, and lights the red dot of the tab.
 * initNode sets up the boxes and their tap handlers, and refresh then fills in points, taken boxes
 * and missions from VitalityManager. The observer methods all end in refresh, so the page keeps no
 * state of its own. A tap on a box only sends a request, and the bar changes when the manager
 * reports back.
 */
#include <algorithm>

#include "Legion/FamilyManager.h"
#include "Legion/FamilyTabDot.h"
#include "Missions/AchieveItemView.h"
#include "Missions/VitalityManager.h"
#include "NodeView.h"
#include "Rewards/CommonBox.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "UI/RankPageListLayer.h"
#include "UI/ShowRows.h"
#include "shared/activities/AchieveTables.h"

// The page 活动 of the legion: the daily missions, and two bars with reward boxes: one for the member's own activity
// points, the other for those of the whole legion.
class FamilyTaskNode : public NodeView, public VitalityObserver {
public:
    FamilyTaskNode() { fileName = "MenuScene/NodeUI/FamilyActive"; }

protected:
    void initNode() override;
    void refreshNode() override;

private:
    // The arguments are ignored: a change of any type draws the whole page again.
    void onGetAchieveInfo(AchieveType) override { refresh(); }
    void onAchieveChanged(AchieveType, int) override { refresh(); }
    void onGetAchieveReward(AchieveType, int) override { refresh(); }
    void onGetFamilyTaskInfo() override;
    void onGetFamilyBoxReward(int, VitalityBoxType) override { refresh(); }
    void refresh();
};
REGISTER_VIEW(FamilyTaskNode, "Family.FamilyTaskNode");

namespace {

// Keeps the order of the table. initBoxes and refreshBoxes both rely on it, because the taken
// flags are matched to the boxes by position.
std::vector<const LegionTaskBoxConfig*> boxesOf(VitalityBoxType type) {
    std::vector<const LegionTaskBoxConfig*> boxes;
    for (const LegionTaskBoxConfig& box : LegionTaskBoxConfig::rows()) {
        if (box.type == static_cast<int>(type)) boxes.push_back(&box);
    }
    return boxes;
}

int getVitality(VitalityBoxType type) {
    const VitalityManager& vitality = VitalityManager::instance();
    // Any type other than kMember reads the points of the whole legion.
    return type == VitalityBoxType::kMember ? vitality.getVitalityInFamilyMember() : vitality.getVitalityInFamily();
}

// The handlers keep `condition` as a bare pointer, so it must outlive the bar, as a string literal
// does.
void initBoxes(CommonBox& bar, VitalityBoxType type, const char* condition) {
    const auto boxes = boxesOf(type);
    showBoxes(
        bar, {boxes.begin(), boxes.end()},
        [condition](const BoxRow& box) { return Serialize::format(condition, box.points); },
        [type](const BoxRow& box) { VitalityManager::instance().onGetFamilyBoxRewardRequest(box.id, type); });
}

void refreshBoxes(CommonBox& bar, VitalityBoxType type) {
    std::vector<bool> taken;
    for (const auto* box : boxesOf(type)) taken.push_back(VitalityManager::instance().isFamilyBoxReward(box->id));
    bar.setValue(getVitality(type), taken);
}

bool isSomethingWaiting() {
    const VitalityManager& vitality = VitalityManager::instance();
    return vitality.hasAchieveFinish(AchieveType::kFamilyActive) ||
           std::ranges::any_of(LegionTaskBoxConfig::rows(), [&](const LegionTaskBoxConfig& box) {
               // A box counts from exactly its number of points: one that needs 60 is waiting at
               // 60, not at 59, until its reward is taken.
               return getVitality(static_cast<VitalityBoxType>(box.type)) >= box.points &&
                      !vitality.isFamilyBoxReward(box.id);
           });
}
const FamilyTabDot tabDot("active", {family_achieve_changed}, isSomethingWaiting);

}  // namespace

void FamilyTaskNode::initNode() {
    initBoxes(need<CommonBox>("member"), VitalityBoxType::kMember, "family_memberBox");
    initBoxes(need<CommonBox>("family"), VitalityBoxType::kFamily, "family_familyBox");
    HelpTips::explainOnTap(need("help"), Serialize::text("family_achieve_help"));
}

void FamilyTaskNode::refreshNode() {
    observe(VitalityManager::instance());
    refresh();
}

// Also updates the player's activity in the list of members.
void FamilyTaskNode::onGetFamilyTaskInfo() {
    // The member list reads the points from FamilyModel, not from VitalityManager, so they are
    // copied over here.
    const int own = getVitality(VitalityBoxType::kMember);
    FamilyManager::instance().changeFamily([own](FamilyModel& family) { family.setSelfVitality(own); });
    refresh();
}

void FamilyTaskNode::refresh() {
    refreshBoxes(need<CommonBox>("member"), VitalityBoxType::kMember);
    refreshBoxes(need<CommonBox>("family"), VitalityBoxType::kFamily);
    showRows<AchieveItemView>(need("scrollView"),
                              VitalityManager::instance().getAchieveWithSort(AchieveType::kFamilyActive));
}
