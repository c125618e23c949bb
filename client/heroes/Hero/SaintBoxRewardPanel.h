#pragma once

#include <deque>
#include <map>

#include "Dialog.h"
#include "Hero/HeroManager.h"
#include "NodeView.h"

// A reward box of the saint level.
class RewardItemView : public NodeView {
public:
    struct Args {
        int boxId = 1;
    };
    explicit RewardItemView(const Args& args);
    void refresh();

protected:
    void initData() override;

private:
    const int m_boxId;
};

// The boxes: what can be claimed stands first, what was claimed last.
class SaintBoxRewardPanel : public Dialog, public HeroObserver {
public:
    SaintBoxRewardPanel();
    void onPickupSaintLevReward() override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
    void addRow();
    std::map<int, std::shared_ptr<RewardItemView>> m_rows;  // by box
    std::deque<int> m_waiting;                              // boxes whose rows are still to come
};
