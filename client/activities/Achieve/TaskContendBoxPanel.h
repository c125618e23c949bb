#pragma once

#include <optional>
#include <vector>

#include "Achieve/AchieveManager.h"
#include "Dialog.h"
#include "Match/MatchManager.h"
#include "NodeUI.h"
#include "NodeView.h"

// A slot for a war box: empty, locked, counting down or ready.
class TaskContendBoxItem : public NodeView {
public:
    explicit TaskContendBoxItem(int index) : m_index(index) { fileName = "MenuScene/NodeUI/TaskContendBoxItem"; }
    void refresh();
    void addBoxAnim();  // a new box flies in

protected:
    void initData() override;

private:
    const int m_index;
    bool m_isArriving = false;
};

// A mission of the political record.
class TaskContendBoxTaskItem : public NodeView {
public:
    TaskContendBoxTaskItem() { fileName = "MenuScene/NodeUI/TaskContendBoxTask"; }
    void setModel(const Achieve& achieve);

protected:
    void initData() override;

private:
    std::optional<Achieve> m_achieve;
};

// The page of the political record: its missions pay in war boxes, which take their time to open.
class TaskContendBoxPanel : public NodeUI, public AchieveObserver, public MatchObserver {
public:
    TaskContendBoxPanel() { fileName = "MenuScene/NodeUI/TaskContendBox"; }
    void onEnter() override;
    void onRefreshAchieve(AchieveType type) override;
    void onAchieveChanged(AchieveType type, const std::vector<int>&) override { onRefreshAchieve(type); }
    void onGetAchieveReward(AchieveType type, int) override { onRefreshAchieve(type); }
    void getBoxInfo() override { refreshBoxes(); }
    void onAddBox(const MatchBox& box) override;
    void onOpenBox(const MatchBox&) override { refreshBoxes(); }
    void onUnlockBox(const MatchBox&) override { refreshBoxes(); }
    void onFinishBoxCD(const MatchBox&) override { refreshBoxes(); }

protected:
    void initNode() override;

private:
    void refreshBoxes();

    std::vector<TaskContendBoxItem*> m_slots;
};

// A war box from near: the ways to have it open.
class TaskContendBoxItemInfoPanel : public Dialog, public MatchObserver {
public:
    struct Args {
        int index = 0;  // its slot
    };
    explicit TaskContendBoxItemInfoPanel(Args args) : m_args(args) {
        fileName = "MenuScene/NodeUI/TaskContendBoxItemInfo";
    }
    void onEnter() override;
    void onFinishBoxCD(const MatchBox&) override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
    void finish();
    const Args m_args;
};
