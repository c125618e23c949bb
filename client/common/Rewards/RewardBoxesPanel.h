#pragma once

#include <map>

#include "Dialog.h"
#include "Rewards/RewardBoxView.h"

// Boxes with rewards for progress, those that are ready first. Whoever has them derives from it.
class RewardBoxesPanel : public Dialog, public RewardBoxObserver {
public:
    void initListener() override;
    void onExit() override;
    void onGetTurnBox() override;

protected:
    RewardBoxesPanel();
    void initNode() override;
    void initTouchEvent() override;
    // Follows whoever owns the boxes.
    virtual void addManager() = 0;
    virtual std::vector<RewardBox> getBoxes() const = 0;  // from the first goal to the last
    virtual bool keepsOrder() const { return false; }
    virtual std::shared_ptr<RewardBoxView> createItemView(const RewardBox& box) = 0;

private:
    std::map<int, std::shared_ptr<RewardBoxView>> m_itemViews;  // by box
};
