/*
 * Lists the rewards for points in one barracks shop and lets the player collect them. boxesOf
 * joins the shop's table rows with the rewards already taken; initNode makes a view of each box,
 * and a later reply refreshes those views in place. The shop and the score are fixed when the
 * dialog opens.
 */
#include "BarracksShop/BarracksSoreAwardPanel.h"

#include <algorithm>

#include "LegionWar/LegionMapManager.h"
#include "Rewards/RewardBoxView.h"
#include "platform/ScrollView.h"
#include "shared/war/LegionMapTables.h"

REGISTER_DIALOG(BarracksSoreAwardPanel, "Store.BarracksSoreAwardPanel");

namespace {

class ScoreAwardView : public RewardBoxView {
public:
    using RewardBoxView::RewardBoxView;

protected:
    std::string captionText() const override { return Serialize::text("Store_score"); }
    // For these boxes, times holds the points needed, as boxesOf puts jifen there.
    std::string needText() const override { return std::to_string(getBox().times); }
    void onPickUpBtnClick() override { LegionMapManager::instance().onGetBarracksScoreAwardRequest(getBox().id); }
};

std::vector<RewardBox> boxesOf(int store, int score) {
    std::vector<RewardBox> boxes;
    for (const LegionWarShopJifenConfig& row : LegionWarShopJifenConfig::rows()) {
        if (row.share_shop_num == store)
            boxes.push_back({.id = row.id, .reward = rewardsOf(row.reward), .times = row.jifen});
    }
    std::vector<int> taken;
    for (const auto& reward : LegionMapManager::instance().getGameWarShopData().getRoleScoreReward()) {
        // Entries that aren't collected yet are left out, so taken holds just the ids of collected
        // rewards.
        if (reward.isGet) taken.push_back(reward.id);
    }
    refreshRewardList(boxes, score, taken);
    return boxes;
}

}  // namespace

void BarracksSoreAwardPanel::initNode() {
    auto& list = need<ScrollView>("scrollView");
    for (RewardBox& box : boxesOf(m_args.storeNumber, m_args.myScore)) {
        // The box is moved into its view, which is why the loop takes it by non-const reference.
        const auto row = create<ScoreAwardView>(ScoreAwardView::Args{.box = std::move(box)});
        list.pushNode(row, row->getContentSize());
    }
    observe<WarMap>(LegionMapManager::instance());
}

// The dialog closes when the next shop of the war opens, because each shop has its own points and rewards.
void BarracksSoreAwardPanel::onWarShopStart() {
    if (LegionMapManager::instance().getGameWarShopData().getWarShopId() != m_args.storeNumber) close();
}

void BarracksSoreAwardPanel::onReceiveBarracksScoreAwards() {
    const auto boxes = boxesOf(m_args.storeNumber, m_args.myScore);
    const auto& rows = need<ScrollView>("scrollView").getItems();
    // Boxes and views are matched by position, which holds because both come from boxesOf for the
    // same store. The cast relies on initNode putting nothing but ScoreAwardView in the list.
    for (size_t i = 0; i < std::min(boxes.size(), rows.size()); ++i)
        static_cast<ScoreAwardView&>(*rows[i]).refresh(boxes[i]);
}
