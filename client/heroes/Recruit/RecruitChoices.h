#pragma once

#include <functional>

#include "Recruit/RecruitManager.h"
#include "Rewards/RewardBoxesPanel.h"

// Selects the country whose heroes the player recruits.
class SelectCountryPanel : public Dialog {
public:
    struct Args {
        int country = 1;
        std::function<void(int)> handler;
    };
    explicit SelectCountryPanel(Args args);

protected:
    void initNode() override;
    virtual bool isOpen(int country) const { return RecruitManager::isCountryOpen(country); }
    virtual void confirm();

    Args m_args;

private:
    void select(int country);
    void refresh();
};

// Selects the country of the card pack that the player gets for full fortune (天运值).
class SelectFavourCardPanel : public SelectCountryPanel {
public:
    SelectFavourCardPanel();

protected:
    void initNode() override;
    bool isOpen(int) const override { return true; }
    void confirm() override;
};

// The reward boxes (招募宝箱) for the score of today's special draws.
class RecruitRewardPanel : public RewardBoxesPanel, public RecruitObserver {
public:
    struct Args {};
    void onGetBoxReward() override { onGetTurnBox(); }
    void onGetTurnBox() override;

protected:
    void initNode() override;
    void addManager() override { observe(RecruitManager::instance()); }
    std::vector<RewardBox> getBoxes() const override { return RecruitManager::instance().getRewardList(); }
    std::shared_ptr<RewardBoxView> createItemView(const RewardBox& box) override;
};

class RecruitRewardItemView : public RewardBoxView {
public:
    using RewardBoxView::RewardBoxView;

protected:
    std::string captionText() const override { return Serialize::text("Recruit_score"); }
    std::string needText() const override { return std::to_string(getBox().times); }
    void onPickUpBtnClick() override;
};
