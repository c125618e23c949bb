#pragma once

#include <map>
#include <memory>
#include <set>
#include <vector>

#include "Activity/ActivityBase.h"
#include "proto/Achievement.names.h"

struct DecreeRewardConfig;

// The decree pass (政令). The player accepts tasks and completes them in time for points. Points raise the level, and
// each level has a reward. If the player buys the paid track (尊享), each level has a second reward, and at higher
// levels he can do more tasks at the same time.
class ActivitykDecreeTask : public ActivityBase {
public:
    static constexpr int kTasksADay = 10;
    enum Track {
        kFree = 1,
        kBought = 2
    };
    // In the order in which the list shows the tasks.
    enum class TaskState {
        kFinished,  // the reward can be taken
        kRunning,
        kOffered,
        kOverTime,
        kTaken
    };

    explicit ActivitykDecreeTask(int id);
    ~ActivitykDecreeTask() override;

    std::string getPanelName() const override { return "NewActivity.ActivityDecreeMainPanel"; }
    std::string getClosedReason() const override;  // the pass opens some days after the server's opening
    std::optional<bool> getAllObjectState() const override;
    void onGetActivityInfoRequest(int activityId) override;
    void everySecond() override;

    // --- levels
    int getDecreeNum() const;    // points
    int getOfficeNum() const;    // points from office and matches (官职积分), included in getDecreeNum()
    int getDecreeStage() const;  // the current level; 0 before the first
    int getMaxStage() const;
    int getLostNum() const;   // total points for the next level; at the last level, the points of that level
    bool hasBought() const;   // the player has bought the paid track
    static int getProduct();  // id of the product that opens the paid track
    static int rewardOf(Track track, int level) { return 1000 * track + level; }
    bool isDecreeRewardReceive(int reward) const;  // the reward has been taken
    bool canReceive(Track track, int level) const;
    bool hasDecreeRewardCanReceive() const;
    void onGetDecreeRewardRequest(int reward);

    // --- tasks
    std::vector<int> getTurnDatas() const;  // the tasks of the current list whose rewards haven't been taken
    TaskState getTaskState(int task) const;
    int getTaskProgress(int task) const;
    int64_t getTaskEndTime(int task) const;  // 0 if the task isn't accepted
    int getHasFinishTaskNum() const;         // tasks whose rewards were taken today
    int getTaskCanReceiveNum() const;        // how many more tasks the player can do at the same time
    bool hasTask(TaskState state) const;
    void onReceiveTaskRequest(int task);  // accepts the task
    void onGetTaskRewardRequest(int task);

    // --- new tasks
    int getRefreshTimes() const;         // number of free refreshes
    int64_t getRefreshLeftTime() const;  // seconds until the next free refresh
    static int getMaxRefreshTimes();
    int getRefreshCost() const;  // price in diamonds if there is no free refresh
    void onRefreshTaskRequest();

private:
    int pointsOf(int level) const;
    const msg::msgdecreemisson* accepted(int task) const;
    template <class Reply>
    void takeState(const Reply& reply);
    void takeProgress(const msg::msgprogress& record);
    void onTaskChange(const msg::msgs11901& push);
    void onGetTaskRewardReply(const msg::msgs11902& reply);
    void onGetDecreeRewardReply(const msg::msgs11914& reply);
    void onReceiveTaskReply(const msg::msgs11915& reply);
    int64_t getOpenTime() const;

    int64_t m_openTime = 0;  // when the pass opens; 0 if it is open
    const std::unique_ptr<msg::msgdecreearg> m_state;
    std::map<int, int> m_progress;  // by task id
    std::set<int> m_finished, m_taken;
};
