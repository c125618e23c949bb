#pragma once

#include "Activity/ActivityManager.h"

// Rewards for the player's online time, one after another. Used for the daily rewards (在线礼包) and for the free hero
// of new players (赠将).
class ActOnlineTimeQueueModel : public ActivityQueueBaseModel {
public:
    using ActivityQueueBaseModel::ActivityQueueBaseModel;
    static ActOnlineTimeQueueModel* find(int activityId) {  // null if the lord doesn't have the activity
        return dynamic_cast<ActOnlineTimeQueueModel*>(ActivityManager::instance().getQueueById(activityId));
    }
    void initRows() override;
    void setCurNum(const ActivityInfo& info) override;
    // The online time in seconds. No value before the server's first reply.
    std::optional<int64_t> getCurNum(int index = 0) const override;
    void everySecond() override;
    std::optional<bool> getAllObjectState() const override { return getStateOrMore(); }
    // The reward that can be taken, or the next one. Null if there are no more, and before the server's first reply.
    ActivityBaseModel* getCurObj() const;
    // Remaining time until the next reward, such as "04:59"; empty if a reward can be taken.
    std::string getCurDescNum() const;

private:
    std::optional<int64_t> m_seconds;  // online time in the last reply
    int64_t m_time = 0;                // server time of this reply
};
