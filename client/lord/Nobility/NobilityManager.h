#pragma once

#include <set>
#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Hero/AttributeMap.h"
#include "Missions/Achieve.h"
#include "Nobility/NobilityTables.h"
#include "Vip/Privilege.h"
#include "proto/Nobilitytitle.names.h"

enum class JiCeType;
enum class RewardState;

// His title, what it asks for, or a reward has changed.
inline constexpr Event<> nobility_refresh{"nobility_refresh"};

struct NobilityObserver {
    virtual void onNobilityAchieveChange() {}
    virtual void onNobilityUpgradeReply() {}
    virtual void onNobilityRewardReply(int /*title*/) {}

protected:
    ~NobilityObserver() = default;
};

// The lord's title of nobility, 0 for none, and the missions that lead to the next one.
class NobilityManager : public BaseModel<NobilityObserver>, public Singleton<NobilityManager>, public AchieveStore {
public:
    NobilityManager();

    int getNobility() const { return m_nobility; }
    static int getMaxNobility();
    bool isMaxNobility() const { return m_nobility >= getMaxNobility(); }
    AttributeMap getNoblityAttr() const;
    double getPrivilegeNumBy(Privilege privilege) const;  // his title's share of it

    RewardState getNobRewardState(int title) const;
    bool isHasReward() const;

    // Those that the next title asks for. Unfinished ones come first.
    std::vector<Achieve> getCurAchieves() const;
    static bool isFinish(const Achieve& condition);
    bool isFinishAllAchieves() const;  // not before the server has told them
    bool isCanUpgradeNobility() const { return !isMaxNobility() && isFinishAllAchieves(); }
    bool checkNobility() const { return isCanUpgradeNobility() || isHasReward(); }  // there is something to do

    bool checkPlanUnlock(JiCeType plan) const;  // whether the lord's title lets him study it
    static std::string getLockedNobilityName(JiCeType plan);

    void onAllRequest();
    void onNobilityUpgradeRequest();
    void onNobilityRewardRequest(int title);

private:
    void onGetAchieveInfoRequest();
    void onGetAchieveInfoReply(const msg::msgs11900& reply);
    void onAchieveChangeNotify(const msg::msgs11901& push);
    void onNobilityInfoReply(const msg::msgs14100& reply);
    void onNobilityUpgradeReply(const msg::msgs14101& reply);
    void onNobilityRewardReply(const msg::msgs14102& reply);
    void notifyAchieves();

    int m_nobility = 0;
    std::set<int> m_rewards;  // titles whose reward was taken
};
