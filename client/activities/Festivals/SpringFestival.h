#pragma once

#include <set>

#include "Activity/ActivityManager.h"
#include "Activity/ActivityRows.h"

// Base class of the two activities with bundles in the spring festival: 新春宝箱 and 新春祈福.
class ActSpringFestivalQueueModel : public ActivityQueueBaseModel {
public:
    using ActivityQueueBaseModel::ActivityQueueBaseModel;

    std::string getUITypeName(int) const override { return "Activity.ActivityNewSpringUI"; }
    bool showTimer() const override { return true; }
    virtual std::string getHelpTips() const = 0;   // key of the help text
    virtual int64_t getHeld() const { return 0; }  // number of tokens that the player can send
    virtual void requestUnlock() {}                // sends a token
};

// The daily bundles (新春宝箱). The player gets one of each bundle per day. Bundles that he doesn't take accumulate,
// also while they are locked.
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
    std::set<int> m_unlocked;  // ids of the unlocked bundles
    int64_t m_paid = 0;
};

// The blessings (新春祈福). The player sends tokens, and each token raises the blessing value that opens the bundles.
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
