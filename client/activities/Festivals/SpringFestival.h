#pragma once

#include <set>

#include "Activity/ActivityManager.h"
#include "Activity/ActivityRows.h"

// The bundles of the spring festival, whose page is a cloth on which they stand.
class ActSpringFestivalQueueModel : public ActivityQueueBaseModel {
public:
    using ActivityQueueBaseModel::ActivityQueueBaseModel;

    std::string getUITypeName(int) const override { return "Activity.ActivityNewSpringUI"; }
    bool showTimer() const override { return true; }
    virtual std::string getHelpTips() const = 0;   // the key of its text
    virtual int64_t getHeld() const { return 0; }  // what can be sent
    virtual void requestUnlock() {}                // sends it
};

// One of each a day. Those that have to be unlocked gather until then.
class ActSpringFestivalBoxQueueModel : public ActSpringFestivalQueueModel {
public:
    using ActSpringFestivalQueueModel::ActSpringFestivalQueueModel;

    void initRows() override;
    void setCurNum(const ActivityInfo& info) override;
    std::optional<int64_t> getCurNum(int rowId) const override { return m_unlocked.contains(std::max(rowId, 1)); }
    std::optional<int64_t> getPayNum() const override { return m_paid; }
    std::string getCSFileName(int) const override { return "MenuScene/NodeUI/ActivitySpringFestivalDailyReward"; }
    std::string getSubCSFileName(ActRowKind) const override {
        return "MenuScene/NodeUI/ActivitySpringFestivalDailyItem";
    }
    std::string getHelpTips() const override { return "activity_newspring_box_help_tips"; }

private:
    std::set<int> m_unlocked;  // those with nothing to take count as taken
    int64_t m_paid = 0;
};

// Each blessing that is sent brings the next one nearer.
class ActSpringFestivalFuQueueModel : public ActSpringFestivalQueueModel {
public:
    using ActSpringFestivalQueueModel::ActSpringFestivalQueueModel;

    void initRows() override;
    void setCurNum(const ActivityInfo& info) override;
    std::optional<int64_t> getCurNum(int) const override { return m_blessing; }
    std::string getCSFileName(int) const override { return "MenuScene/NodeUI/ActivitySpringFestivalFu"; }
    std::string getSubCSFileName(ActRowKind) const override { return "MenuScene/NodeUI/ActivitySpringFestivalFuItem"; }
    std::string getHelpTips() const override { return "activity_newspring_wish_help_tips"; }
    int64_t getHeld() const override;
    void requestUnlock() override;

private:
    int64_t m_blessing = 0;
};
