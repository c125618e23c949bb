/*
 * Fills the page a single time, in initNode(), from the reward table: rows for places go into the
 * scroll list, and a row for members goes into a separate panel.
 */
#include "Activity/ActivityHall.h"
#include "Elements/Rows.h"
#include "Item/ItemRow.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/ScrollView.h"
#include "shared/activities/QueueTables.h"

// The page of the legion ranking (军团有礼). It shows the rewards, and a button that opens the dialog of the legions
// (军团).
class ActivityFamilyUI : public ActivityPage {
public:
    explicit ActivityFamilyUI(Args args) : ActivityPage(args) { fileName = "MenuScene/NodeUI/ActivityfamilyBg"; }

protected:
    void initNode() override;
};
REGISTER_VIEW(ActivityFamilyUI, "Activity.ActivityFamilyUI");

namespace {
std::shared_ptr<Node> rowOf(const RewardConfig& reward) {
    constexpr int kLastWithRibbon = 3;
    const auto row = Layout::load("MenuScene/NodeUI/ActivityFamilyrank");
    auto& ground = row->need<RankRow>("bg");
    ground.setPlace(reward.place());
    // The first three places keep what setPlace() shows; from place 4 on, the label gets one
    // shared text instead.
    if (reward.place() > kLastWithRibbon) ground.need<Label>("place").setString(Serialize::text("activity_FamilyUI_2"));
    row->need<ItemRow>("item").show(rewardsOf(reward.rewardlist));
    row->need<ItemRow>("reward").show(rewardsOf(reward.add_reward));
    return row;
}
}  // namespace

void ActivityFamilyUI::initNode() {
    // Without an activity, the title and period are left alone, but the rewards are still filled
    // in, since they come from the table.
    if (const ActivityBase* model = activity()) {
        need<Label>("act_title").setString(model->getName());
        need<Label>("time").setString(model->getPeriod());
    }
    auto& list = need<ScrollView>("scrollView");
    bool hasMembers = false;
    for (const RewardConfig& row : RewardConfig::rows()) {
        if (row.rewardid == RewardConfig::kPlaces) list.pushNode(rowOf(row));
        // std::exchange() returns the old flag and sets it, so the first members row is shown and
        // later ones are skipped. The test of the row's kind stands first, so a row for places
        // can't use up the flag.
        if (row.rewardid == RewardConfig::kMembers && !std::exchange(hasMembers, true))
            need<ItemRow>("memberBg.item").show(rewardsOf(row.rewardlist));
    }
}
