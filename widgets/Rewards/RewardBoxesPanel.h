#pragma once

#include <map>

#include "Dialog.h"
#include "Rewards/RewardBoxView.h"

// Base class of the dialogs with a list of reward boxes, such as 进度宝箱. Boxes that can be taken come first, unless
// keepsOrder() returns true.
class RewardBoxesPanel : public Dialog, public RewardBoxObserver {
public:
    void initListener() override;
    void onExit() override;
    void onGetTurnBox() override;

protected:
    RewardBoxesPanel();
    void initNode() override;
    // Observes the manager that stores the boxes.
    virtual void addManager() = 0;
    virtual std::vector<RewardBox> getBoxes() const = 0;  // later boxes have better pictures
    virtual bool keepsOrder() const { return false; }     // true: boxes that can be taken don't move to the top
    virtual std::shared_ptr<RewardBoxView> createItemView(const RewardBox& box) = 0;

private:
    std::map<int, std::shared_ptr<RewardBoxView>> m_itemViews;  // key: id of the box
};
