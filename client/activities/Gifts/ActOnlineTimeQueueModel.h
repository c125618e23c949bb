#pragma once

#include "Activity/ActivityManager.h"

// Gifts for the time that the player is there, one after another: those of each day, and a hero on the first.
class ActOnlineTimeQueueModel : public ActivityQueueBaseModel {
public:
    using ActivityQueueBaseModel::ActivityQueueBaseModel;
    static ActOnlineTimeQueueModel* find(int activityId) {  // null: the lord doesn't have it
        return dynamic_cast<ActOnlineTimeQueueModel*>(ActivityManager::instance().getQueueById(activityId));
    }
    void initRows() override;
    void setCurNum(const ActivityInfo& info) override;
    std::optional<int64_t> getCurNum(int index = 0) const override;  // in seconds; null before the server has told
    void everySecond() override;
    std::optional<bool> getAllObjectState() const override { return getStateOrMore(); }
    ActivityBaseModel* getCurObj() const;  // that can be taken, else the next one; null when none is left
    std::string getCurDescNum() const;     // how long the player waits for it: "04:59"; empty when he doesn't

private:
    std::optional<int64_t> m_seconds;
    int64_t m_time = 0;  // of the server, when it said so
};
