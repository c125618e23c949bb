#pragma once

#include <map>
#include <memory>
#include <set>
#include <vector>

#include "Activity/ActivityBase.h"
#include "proto/Achievement.names.h"

struct DecreeRewardConfig;

// The decree pass. Tasks that are accepted and done in time bring points, points bring levels, and each level has a
// reward. Who buys the second track gets two, and may have more tasks at once.
class ActivitykDecreeTask : public ActivityBase {
public:
    static constexpr int kTasksADay = 10;
    enum Track {
        kFree = 1,
        kBought = 2
    };
    // In the order of the list.
    enum class TaskState {
        kFinished,  // its reward waits
        kRunning,
        kOffered,
        kOverTime,
        kTaken
    };

    explicit ActivitykDecreeTask(int id);
    ~ActivitykDecreeTask() override;

    std::string getPanelName() const override { return "NewActivity.ActivityDecreeMainPanel"; }
    std::string getClosedReason() const override;  // it opens so many days after the server
    std::optional<bool> getAllObjectState() const override;
    void onGetActivityInfoRequest(int activityId) override;
    void everySecond() override;

    // --- levels
    int getDecreeNum() const;    // points
    int getOfficeNum() const;    // those that the lord's office has brought
    int getDecreeStage() const;  // the level; 0 below the first
    int getMaxStage() const;
    int getLostNum() const;   // the points at which the next level begins; at the last one, this
    bool hasBought() const;   // the second track
    static int getProduct();  // that opens it
    static int rewardOf(Track track, int level) { return 1000 * track + level; }
    bool isDecreeRewardReceive(int reward) const;  // it was taken
    bool canReceive(Track track, int level) const;
    bool hasDecreeRewardCanReceive() const;
    void onGetDecreeRewardRequest(int reward);

    // --- tasks
    std::vector<int> getTurnDatas() const;  // those on offer whose rewards weren't taken
    TaskState getTaskState(int task) const;
    int getTaskProgress(int task) const;
    int64_t getTaskEndTime(int task) const;  // of one that was accepted
    int getHasFinishTaskNum() const;         // today
    int getTaskCanReceiveNum() const;        // how many more may run
    bool hasTask(TaskState state) const;
    void onReceiveTaskRequest(int task);  // accepts it
    void onGetTaskRewardRequest(int task);

    // --- other tasks in their place
    int getRefreshTimes() const;         // free ones held
    int64_t getRefreshLeftTime() const;  // until there is one more
    static int getMaxRefreshTimes();
    int getRefreshCost() const;  // without a free one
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

    int64_t m_openTime = 0;  // until it has come
    const std::unique_ptr<msg::msgdecreearg> m_state;
    std::map<int, int> m_progress;  // by task
    std::set<int> m_finished, m_taken;
};
