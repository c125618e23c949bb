#pragma once

#include "Dialog.h"
#include "Patrol/TerrBuildingJiangJunFu.h"

// The patrols: who is out and what he has found, and the plans for those who could go.
class TerrPatrolPanel : public Dialog, public TerrQueueObserver {
public:
    struct Args {
        int patrolIndex = 1;
        FIELDS(patrolIndex);
    };
    explicit TerrPatrolPanel(Args args);
    void onQueueInfoChanged(int queueId) override;
    void onQueueUpdateEnd(int queueId) override { onQueueInfoChanged(queueId); }
    void updateQueueTime(int64_t leftTime, int queueId) override;

protected:
    void initNode() override;

private:
    using Plan = TerrBuildingJiangJunFu::Plan;
    Plan& getPlan() { return m_plans[m_selected]; }
    TerrPatrolQueue& getQueue(int queueId) const { return *m_build.getPatrolQueueBy(queueId); }
    void initQueue(int queueId, Node& cell);
    void refreshQueue(int queueId);
    void select(int queueId);
    void refreshSection();
    void refreshGains(const TerrPatrolQueue& queue);
    void refreshEvents();
    void refreshPlan();
    bool selectTime(int timeType);
    void setHero(int queueId, int heroId);  // 0: none
    void chooseHero(int queueId);
    void begin();

    TerrBuildingJiangJunFu& m_build;
    int m_selected;
    std::map<int, Plan> m_plans;  // by queue; who is out stays in it, to be sent again
    std::map<int, Node*> m_cells;
    size_t m_listedEvents = 0;  // none is ever forgotten, so their number tells of new ones
    TerrTabGroupBehaviour m_times;
};

// The ways of patrolling for so long.
class TerrPatrolSelectModePanel : public Dialog {
public:
    struct Args {
        int timeType = kTerrDefaultPatrolTimeType, patrolType = 0;  // the present one
        std::function<void(int patrolType)> callback;
    };
    explicit TerrPatrolSelectModePanel(Args args) : m_args(std::move(args)) {
        fileName = "MenuScene/NodeUI/TerrPatrolMode";
    }

protected:
    void initNode() override;

private:
    const Args m_args;
};
