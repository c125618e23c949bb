#pragma once

#include <set>
#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Missions/Achieve.h"
#include "proto/Nobilitytitle.names.h"
#include "shared/account/Privilege.h"
#include "shared/heroes/AttributeMap.h"
#include "shared/lord/NobilityTables.h"

enum class JiCeType;
enum class RewardState;

// Sent when the title, the conditions for the next title or a reward may have changed.
inline constexpr Event<> nobility_refresh{"nobility_refresh"};

struct NobilityObserver {
    virtual void onNobilityAchieveChange() {}
    virtual void onNobilityUpgradeReply() {}
    virtual void onNobilityRewardReply(int /*title*/) {}

protected:
    ~NobilityObserver() = default;
};

// The lord's title of nobility (爵位), and the missions that he must finish to get the next one.
class NobilityManager : public BaseModel<NobilityObserver>, public Singleton<NobilityManager>, public AchieveStore {
public:
    NobilityManager();

    int getNobility() const { return m_nobility; }  // 0 if he has no title
    static int getMaxNobility();
    bool isMaxNobility() const { return m_nobility >= getMaxNobility(); }
    AttributeMap getNoblityAttr() const;
    // Returns how many more seconds of an upgrade the player can skip for free thanks to the title (kBuildTime).
    // Returns 0 for other privileges.
    double getPrivilegeNumBy(Privilege privilege) const;

    RewardState getNobRewardState(int title) const;
    bool isHasReward() const;

    // Returns the conditions for the next title, unfinished ones first.
    std::vector<Achieve> getCurAchieves() const;
    static bool isFinish(const Achieve& condition);
    bool isFinishAllAchieves() const;  // false until the server has sent the conditions
    bool isCanUpgradeNobility() const { return !isMaxNobility() && isFinishAllAchieves(); }
    // True if the player can get a title or take a reward.
    bool checkNobility() const { return isCanUpgradeNobility() || isHasReward(); }

    bool checkPlanUnlock(JiCeType plan) const;  // true if the lord's title allows him to study the stratagem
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
    std::set<int> m_rewards;  // titles whose reward has been taken
};
