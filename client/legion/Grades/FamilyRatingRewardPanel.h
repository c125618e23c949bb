#pragma once

#include "Grades/FamilyRatingManager.h"
#include "Rewards/RewardBoxesPanel.h"

// The rewards of a season: either those for the legion's grade (赛季奖励) or those for the member's own prestige
// (个人奖励).
class FamilyRatingRewardPanel : public RewardBoxesPanel, public FamilyObserver, public FamilyRatingObserver {
public:
    struct Args {
        FamilyRatingRewardType types = FamilyRatingRewardType::kSeason;
        FIELDS(types);
    };
    explicit FamilyRatingRewardPanel(Args args);
    void onGetTurnBox() override;

protected:
    void initNode() override;
    void addManager() override;
    std::vector<RewardBox> getBoxes() const override;
    std::shared_ptr<RewardBoxView> createItemView(const RewardBox& box) override;

private:
    void onGetRatingInfo() override { onGetTurnBox(); }
    void onGetRatingReward() override { onGetTurnBox(); }
    void onGetFamilyInfoChange(bool hasFamily) override {
        if (!hasFamily) close();
    }

    const FamilyRatingRewardType m_kind;
};
