#pragma once

#include <functional>
#include <map>
#include <memory>

#include "Activity/ActivityBase.h"
#include "Activity/ActivityBaseModel.h"

class ActivityExchangeModel;
namespace google::protobuf {
class Message;
}

// What the server says of an activity. The replies of all kinds share these fields, those that they have; what only one
// kind has it reads from the message itself: info.as<msg::msgs12003>().
struct ActivityInfo {
    using Numbers = std::vector<std::pair<int, int>>;  // by row
    const google::protobuf::Message* message = nullptr;
    std::optional<int64_t> startTime, endTime;
    std::optional<std::vector<int>> rewards;  // that were taken
    std::optional<Numbers> indexes, numbers, exchanges;

    template <class Reply>
    const Reply* as() const {
        return dynamic_cast<const Reply*>(message);
    }
};

// An activity whose rows are claimed one by one. The manager makes it when the server lists it, asks for its state, and
// carries all requests. See ActivityBase.h for how one is added.
class ActivityQueueBaseModel : public ActivityBase {
public:
    using ActivityBase::ActivityBase;

    // --- its state
    // After a message about it; `isWhole`: the answer to what was asked, not a part that was pushed.
    virtual void applyInfo(const ActivityInfo& info, bool isWhole = true);
    virtual bool isDirty() const { return m_isDirty; }
    bool isAllwaysDirty() const { return getConfig().refresh_type & ActDirtyReasonType::kAllWays; }
    // It has to be asked for again, if it depends on this.
    void setDirty(int reason);
    void updateTimeInfo(const msg::msgactivity& entry) override;
    void updateInfo() override;

    int getCommand() const { return getConfig().cmd; }
    int getConfigOtherCmd() const;
    std::string getUITypeName(int tab) const override;
    std::string getCSFileName(int tab) const override;
    std::string getPanelName() const override;

    // --- its numbers
    // Takes from a message what this kind needs.
    virtual void setCurNum(const ActivityInfo&) {}
    virtual std::optional<int64_t> getCurNum(int /*index*/ = 0) const { return {}; }
    virtual std::optional<int64_t> getPayNum() const { return {}; }   // recharged, in yuan
    virtual std::optional<int64_t> getCostNum() const { return {}; }  // diamonds spent
    virtual void updateCurNum() {}                                    // what runs on by itself, as time does
    // The text of a row's goal: "%d级".
    virtual const char* getLimitText() const { return "Activity_limit"; }

    // --- its rows, by their ids
    using Rows = std::map<int, std::shared_ptr<ActivityBaseModel>>;
    virtual void initRows() {}
    void buildRows();
    void refreshRows();  // which of them can be taken now
    const Rows& getAllObjects() const { return m_rewards; }
    const Rows& getAllExchangeObjects() const { return m_exchanges; }
    const Rows& getAllRankObjects() const { return m_ranks; }
    ActivityBaseModel* getObject(int rowId) const;  // null for an unknown one
    ActivityExchangeModel* getExchange(int rowId) const;
    ActivityBaseModel* getRow(ActRowKind kind, int rowId) const;
    ActivityBaseModel* getNextObject() const;  // the first that wasn't taken; null when all are
    std::optional<bool> getAllObjectState() const override;
    bool getAllExchangeObjectState() const;  // something can be exchanged now
    std::optional<bool> getObjectStateByRuleIndex(int tab) const override;
    // Those of a page's tab: of one kind of progress, if it shows one.
    std::vector<ActivityBaseModel*> getObjectsOfTab(int tab) const;

    // --- the groups that its rows form, one a tab of the page, from 1, by their numbers; rows say where they belong
    struct Group {
        int number = 0;
        std::vector<ActivityBaseModel*> rows;
    };
    std::vector<Group> getGroups(bool ofExchanges = false) const;
    std::vector<ActivityBaseModel*> getGroupListBy(int index, bool ofExchanges = false) const;
    std::map<int, int64_t> getGroupRewardListBy(int index, bool ofExchanges = false) const;  // summed by item
    virtual bool getObjectStateByGroupIndex(int index, bool ofExchanges = false) const;
    virtual std::string getGroupName(int number) const { return std::to_string(number); }
    virtual int getDefaultGroup() const { return 1; }

    // --- what its page shows
    virtual std::string getItemName(ActRowKind kind) const;       // the view of a row, see ActivityItemView.h
    virtual std::string getSubCSFileName(ActRowKind kind) const;  // its layout; empty for the view's own
    virtual bool showTimer() const { return false; }
    virtual std::string getConditionDesc(int /*group*/ = 0) const { return {}; }

    // --- in a dialog of its own, by group
    virtual bool showExchangeBehaviour() const { return false; }                       // its exchanges are the tabs
    virtual std::optional<int> getProgressByIndex(int /*group*/) const { return {}; }  // null: it is to be bought
    virtual RewardItem getCost(int /*group*/) const { return {}; }
    virtual std::string getPriceText(int /*group*/) const { return {}; }  // on the button that buys it
    virtual std::string getCostDesc() const { return {}; }
    virtual std::string getActivateDesc() const { return {}; }
    virtual void requestRecharge(int group);  // by default the player is led to the recharge screen

protected:
    // For getAllObjectState() of kinds whose own button stays while more can be earned: no answer in place of "none".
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
