/*
 * Shows two reward boxes, one for the player's own rank and one for his legion, both drawn by
 * showBox(). The take buttons only send a request; the panel changes when the manager notifies it
 * as an observer and refresh() reads the data again. Once a reward is taken, a help button
 * replaces the take button and tells how to keep or improve the standing.
 */
#include "Dialog.h"
#include "Elements/Marks.h"
#include "Item/ItemNodes.h"
#include "PeakArena/PeakContestManager.h"
#include "Serialize.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "proto/SuperCompete.pb.h"
#include "shared/contests/PeakContestTables.h"

// The rewards for the player's rank and for the rank of his legion (排名奖励).
class PeakContestBoxPanel : public Dialog, public PeakContestObserver {
public:
    PeakContestBoxPanel() { fileName = "MenuScene/NodeUI/PeakContestBox"; }
    void updateBoxData() override { refresh(); }
    void setMyPeakContestData() override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
    void showBox(const char* box, const RewardList& rewards, bool isWaiting, const std::string& standing);
};
REGISTER_DIALOG(PeakContestBoxPanel, "PeakContest.PeakContestBoxPanel");

namespace {

// Returns the rewards of a row. If there is no such row, for example because the player has no rank, returns the
// rewards of the last row.
template <class Row>
RewardList rewardsOfTier(int id) {
    // An id without a row falls back to the last one, so the table's order matters. The check for
    // an empty table must stay, since back() needs at least one row; without rows the list of
    // rewards is empty.
    auto row = Row::find(id);
    if (!row && !Row::rows().empty()) row = &Row::rows().back();
    return row ? rewardsOf(row->rewardlist) : RewardList();
}

// Tells the player what to do for his reward. Place 0 means no rank. With a last rewarded place of
// 500, place 500 is told to keep it, while place 620 is told to rise by 120.
std::string placeHint(int place) {
    const auto& tiers = TopArenaRewardConfig::rows();
    const int last = tiers.empty() ? 0 : tiers.back().min;
    if (place == 0) return Serialize::format("PeakReward_enter", last);
    if (place <= last) return Serialize::text("PeakReward_keep");
    return Serialize::format("PeakReward_rise", place - last);
}

// Returns how the legion can get a reward. Legions below the last rank of the table get nothing, even if enough members
// have a rank.
std::string legionHint(const msg::msgs13200& data) {
    // The required number of members comes from the last row, the lowest tier. With a minimum of
    // 3, a legion with 4 ranked members but a group_reward of 0 still gets the text about needed
    // members.
    const auto& tiers = TopArenaLegionRewardConfig::rows();
    const int min = tiers.empty() ? 0 : tiers.back().rank_number;
    return data.group_reward() > 0 && data.group_num_on_rank() >= min
               ? Serialize::text("PeakReward_keepMembers")
               : Serialize::format("PeakReward_needMembers", min);
}

}  // namespace

void PeakContestBoxPanel::initNode() {
    observe(peakArena());
    const auto name = [this](const std::string& box, const char* title, const char* caption) {
        need<Label>(box + ".name").setString(Serialize::text(title));
        need<Label>(box + ".caption").setString(Serialize::text(caption));
    };
    name("personal", "PeakReward_personal", "PeakReward_myPlace");
    name("legion", "PeakReward_legion", "PeakReward_members");
    need("personal.take").onTap([] { peakArena().reqReceiveRoleReward(); });
    need("legion.take").onTap([] { peakArena().reqReceiveGroupReward(); });
    // The hints are made at the tap and not here, so they fit the data of that moment.
    need("personal.help").onTap([] { g_scene->showTips(placeHint(peakArena().getMyRank())); });
    need("legion.help").onTap([] { g_scene->showTips(legionHint(peakArena().getMyData())); });
    refresh();
}

void PeakContestBoxPanel::refresh() {
    const msg::msgs13200& data = peakArena().getMyData();
    // The reward's row and the shown place are separate values: role_reward() selects the row,
    // rank_id() is only displayed. A rank_id() of 0 appears as the text for unranked.
    showBox("personal", rewardsOfTier<TopArenaRewardConfig>(data.role_reward()), data.is_get_role_reward() == 0,
            data.rank_id() > 0 ? std::to_string(data.rank_id()) : Serialize::text("PeakFight_unranked"));
    // The legion's box shows how many of its members have a rank, not a rank of the legion.
    showBox("legion", rewardsOfTier<TopArenaLegionRewardConfig>(data.group_reward()), data.is_get_group_reward() == 0,
            std::to_string(data.group_num_on_rank()));
}

// `isWaiting` means that the reward hasn't been taken yet. It switches between take and help, so
// exactly one of them is visible, and it opens or closes the chest.
void PeakContestBoxPanel::showBox(const char* box, const RewardList& rewards, bool isWaiting,
                                  const std::string& standing) {
    Node& view = need(box);
    view.need<Label>("value").setString(standing);
    resetScoolItemNode(view.need<ScrollView>("rewards"), rewards, false, 20);
    view.need("take").setVisible(isWaiting);
    view.need("help").setVisible(!isWaiting);
    view.need("rays").setVisible(isWaiting);
    view.need<Chest>("chest").setState(isWaiting ? Chest::State::Ready : Chest::State::Closed);
}
