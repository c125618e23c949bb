#pragma once

#include "Buildings/TerrBuildManager.h"
#include "Util/FindIn.h"
#include "View.h"

// A build queue (建筑队列) on the home screen. It shows whether the queue is locked or free, or the remaining time of
// the upgrade.
class TerrBuildQueueView : public View, public TerrQueueObserver, public TerrBuildObserver {
public:
    struct Args {
        int queueId = 1;
    };
    explicit TerrBuildQueueView(Args args)
        : m_queue(mustExist(TerrBuildManager::instance().getBuildQueueBy(args.queueId))) {}
    void init() override;
    void onEnter() override;
    void refresh();

    void updateTime(int64_t leftTime, float shareLeft) override;
    void onQueueUpgradeFree() override { showFree(true); }
    void onUpgradeEnd(int) override { refreshSoon(0.1f); }
    void onQueueUpdateEnd(int) override { refreshSoon(float(m_queue.getBuildLeftTime()) + 0.1f); }
    void updateBuildQueue(const TerrBuildQueue& queue) override;

private:
    void fit(bool isLocked);
    void refreshSoon(float time);
    void showFree(bool isFree);
    void onTouch();
    void speedUp(TerrBuild& build);
    void upgradeNext();
    void showRentalTime(const std::string& text);

    TerrBuildQueue& m_queue;
    bool m_isBlocking = false;   // the map is still moving to the building
    bool m_doingAction = false;  // the notice with the remaining time of the queue is being shown
};

// Arranges the build queues below each other. Locked queues are only padlocks, side by side at the bottom, so that they
// hide little of the map.
class TerrBuildQueueStrips : public Node {
protected:
    void onChildChanged() override;
};
