#pragma once

#include <functional>
#include <map>
#include <memory>

#include "Activity/ActivityBase.h"
#include "Activity/ActivityBaseModel.h"
#include "Activity/ActivityRows.h"

class ActivityExchangeModel;
namespace google::protobuf {
class Message;
}

// The state of an activity, as the server has sent it. The fields are those that the replies of several activities
// share. An activity reads its special fields from the message: info.as<msg::msgs12003>().
struct ActivityInfo {
    using Numbers = std::vector<std::pair<int, int>>;  // id of the row and a number
    const google::protobuf::Message* message = nullptr;
    std::optional<int64_t> startTime, endTime;
    std::optional<std::vector<int>> rewards;  // ids of the rows that the player has taken
    std::optional<Numbers> indexes, numbers, exchanges;

    template <class Reply>
    const Reply* as() const {
        return dynamic_cast<const Reply*>(message);
    }
};

// An activity whose rewards the player claims one by one. ActivityManager creates it when the server lists the
// activity, and requests its state. ActivityBase.h explains how to add an activity.
class ActivityQueueBaseModel : public ActivityBase {
public:
    using ActivityBase::ActivityBase;

    // --- state
    // Stores the state from a message. `isWhole` is false if the message is a push with only a part of the state.
    virtual void applyInfo(const ActivityInfo& info, bool isWhole = true);
    virtual bool isDirty() const { return m_isDirty; }
    bool isAllwaysDirty() const { return getConfig().refresh_type & ActDirtyReasonType::kAllWays; }
    // Marks the state as outdated if refresh_type contains this reason (see ActDirtyReasonType).
    void setDirty(int reason);
    void updateTimeInfo(const msg::msgactivity& entry) override;
    void updateInfo() override;

    int getCommand() const { return getConfig().cmd; }
    int getConfigOtherCmd() const;
    std::string getUITypeName(int tab) const override;
    std::string getCSFileName(int tab) const override;
    std::string getPanelName() const override;

    // --- numbers
    // Reads the activity's own numbers from a message.
    virtual void setCurNum(const ActivityInfo&) {}
    virtual std::optional<int64_t> getCurNum(int /*index*/ = 0) const { return {}; }
    virtual std::optional<int64_t> getPayNum() const { return {}; }   // recharged amount in yuan
    virtual std::optional<int64_t> getCostNum() const { return {}; }  // spent diamonds
    virtual void updateCurNum() {}  // for numbers that change without a message; not overridden so far
    // The key of the text for a row's goal, such as "%d级".
    virtual const char* getLimitText() const { return "Activity_limit"; }

    // --- rows, by id
    using Rows = std::map<int, std::shared_ptr<ActivityBaseModel>>;
    virtual void initRows() {}
    void buildRows();
    void refreshRows();  // updates which rows can be taken
    const Rows& getAllObjects() const { return m_rewards; }
    const Rows& getAllExchangeObjects() const { return m_exchanges; }
    const Rows& getAllRankObjects() const { return m_ranks; }
    ActivityBaseModel* getObject(int rowId) const;  // null if the row doesn't exist
    ActivityExchangeModel* getExchange(int rowId) const;
    ActivityBaseModel* getRow(ActRowKind kind, int rowId) const;
    ActivityBaseModel* getNextObject() const;  // the first row that isn't taken; null if all are
    std::optional<bool> getAllObjectState() const override;
    bool getAllExchangeObjectState() const;  // an exchange is possible now
    std::optional<bool> getObjectStateByRuleIndex(int tab) const override;
    // Returns the rows of a tab. Some tabs show only certain types of progress.
    std::vector<ActivityBaseModel*> getObjectsOfTab(int tab) const;

    // --- groups of rows
    // Some pages show each group on a tab. The parameter `index` counts from 1 in the order of the group numbers, which
    // come from ActivityBaseModel::getGroup().
    struct Group {
        int number = 0;
        std::vector<ActivityBaseModel*> rows;
    };
    std::vector<Group> getGroups(bool ofExchanges = false) const;
    std::vector<ActivityBaseModel*> getGroupListBy(int index, bool ofExchanges = false) const;
    // Adds up the rewards of a group. Returns the number of items by item id.
    std::map<int, int64_t> getGroupRewardListBy(int index, bool ofExchanges = false) const;
    virtual bool getObjectStateByGroupIndex(int index, bool ofExchanges = false) const;
    virtual std::string getGroupName(int number) const { return std::to_string(number); }
    virtual int getDefaultGroup() const { return 1; }

    // --- page
    // Registered name of the row's view, see ActivityItemView.h.
    virtual std::string getItemName(ActRowKind kind) const;
    virtual std::string getSubCSFileName(ActRowKind kind) const;  // layout of the row; empty for the view's own
    virtual bool showTimer() const { return false; }
    virtual std::string getConditionDesc(int /*group*/ = 0) const { return {}; }

    // --- for activities with their own dialog (ActivitySeparatedPanel), by group
    virtual bool showExchangeBehaviour() const { return false; }  // the dialog shows the exchanges as its tabs
    // For groups that the player buys: the day since the purchase, from 1. No value if the group isn't bought.
    virtual std::optional<int> getProgressByIndex(int /*group*/) const { return {}; }
    virtual RewardItem getCost(int /*group*/) const { return {}; }
    virtual std::string getPriceText(int /*group*/) const { return {}; }  // text of the button that buys the group
    virtual std::string getCostDesc() const { return {}; }
    virtual std::string getActivateDesc() const { return {}; }
    virtual void requestRecharge(int group);  // opens the recharge screen, unless overridden

protected:
    // For getAllObjectState(): returns no value instead of false while more rewards can follow. The activity's own
    // button on the home screen then stays visible or hidden as it is.
    std::optional<bool> getStateOrMore() const;

    template <class Model, class Config>
    void addRows() {
        fill<Model, Config>(m_rewards);
    }
    template <class Model, class Config>
    void addExchanges() {
        fill<Model, Config>(m_exchanges);
    }
    template <class Model, class Config>
    void addRanks() {
        fill<Model, Config>(m_ranks);
    }

private:
    template <class Model, class Config>
    void fill(Rows& rows) {
        for (const Config& config : Config::rows()) {
            if (config.isSuitable(getId(), getOriginalLevel()))
                rows[config.id] = std::make_shared<Model>(*this, config);
        }
    }
    Rows m_rewards, m_exchanges, m_ranks;
    bool m_isDirty = true;
};
