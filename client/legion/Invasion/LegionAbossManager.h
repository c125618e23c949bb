#pragma once

#include <optional>

#include "Base/BaseModel.h"
#include "Base/SecondTick.h"
#include "Base/Singleton.h"
#include "Fight/StageFight.h"
#include "Invasion/LegionAbossData.h"
#include "Legion/FamilyManager.h"
#include "LineUp/LineUp.h"

struct LegionAbossObserver {
    virtual void onLegionAbossChange() {}  // the data of the boss or the phase of the day has changed
    // Called instead of onLegionAbossChange() when the player has drawn a reward. The reward pool is already updated.
    virtual void onLegionAbossLuckyDrawReply(int /*rewardId*/) {}

protected:
    ~LegionAbossObserver() = default;
};

inline constexpr Event<> legion_aboss_change{"legion_aboss_change"};  // red dots listen to it

// Sends the requests for the activity boss of the legion (活动首领) and stores his data: summoning, fights and draws.
class LegionAbossManager : public BaseModel<LegionAbossObserver>,
                           public Singleton<LegionAbossManager>,
                           public FamilyObserver {
public:
    LegionAbossManager();
    const LegionAbossData& getDataModel() const { return m_dataModel; }

    // Both functions return the reason why the player can't summon or fight the boss now, or an empty text. They don't
    // check whether the boss is already summoned.
    std::string getOpenRefusal() const;
    std::string getChallengeRefusal() const;

    // --- red dots
    bool isOpenAbossRedDot() const;
    bool isChallengeRedDot() const;
    bool isFreeDrawRedDot() const;
    bool isRedDot() const;

    void request();  // asks for the current state without blocking touches
    void onLegionAbossOpenRequest() const;
    void onLegionAbossChallengeRequest(const LineUp& lineUp) const;
    void onLegionAbossLuckyDrawRequest(bool isPaid) const;

    void onGetFamilyInfoChange(bool hasFamily) override;
    void onGetMyFamilyInfo() override;

private:
    void notifyChange();
    void onLegionAbossInfoReply(const msg::msgs12160& info);
    void onLegionAbossRoleInfoReply(const msg::msgs12161& info);
    void onLegionAbossOpenReply(const msg::msgs12162& reply);
    void onLegionAbossChallengeReply(const msg::msgs12163& reply);
    void onLegionAbossLuckyDrawReply(const msg::msgs12164& reply);

    LegionAbossData m_dataModel;
    std::optional<LegionAbossPhase> m_phase;  // empty until the first check
    bool m_isAsked = false;
    StageFight m_fight;
    SecondTick m_tick;
};

inline const LegionAbossData& invasion() { return LegionAbossManager::instance().getDataModel(); }
