#pragma once

#include "Dialog.h"
#include "Patrol/TerrBuildingJiangJunFu.h"
#include "Util/FindIn.h"

// The patrol dialog (巡逻). It shows which heroes are on patrol and what they have found, and it starts new patrols.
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
    TerrPatrolQueue& getQueue(int queueId) const { return mustExist(m_build.getPatrolQueueBy(queueId)); }
    void initQueue(int queueId, Node& cell);
    void refreshQueue(int queueId);
    void select(int queueId);
    void refreshSection();
    void refreshGains(const TerrPatrolQueue& queue);
    void refreshEvents();
    void refreshPlan();
    bool selectTime(int timeType);
    void setHero(int queueId, int heroId);  // heroId 0: no hero
    void chooseHero(int queueId);
    void begin();

    TerrBuildingJiangJunFu& m_build;
    int m_selected;
    // By queue. When the player collects the finds of a patrol in this dialog, the same hero stays selected for the
    // next patrol.
    std::map<int, Plan> m_plans;
    std::map<int, Node*> m_cells;
    size_t m_listedEvents = 0;  // events are never removed, so a larger number means new events
    TerrTabGroupBehaviour m_times;
};

// Lets the player choose the type of a patrol (巡逻方式). The duration of the patrol decides which types are possible.
class TerrPatrolSelectModePanel : public Dialog {
public:
    struct Args {
        int timeType = kTerrDefaultPatrolTimeType, patrolType = 0;  // patrolType: the selected type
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
