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
    virtual void onLegionAbossChange() {}  // the server has told something, or another phase has begun
    // The player has drawn; the hoard is without it already.
    virtual void onLegionAbossLuckyDrawReply(int /*rewardId*/) {}

protected:
    ~LegionAbossObserver() = default;
};

inline constexpr Event<> legion_aboss_change{"legion_aboss_change"};  // for red dots

// The boss of the legion's activity, from his call to what is drawn from his hoard.
class LegionAbossManager : public BaseModel<LegionAbossObserver>,
                           public Singleton<LegionAbossManager>,
                           public FamilyObserver {
public:
    LegionAbossManager();
    const LegionAbossData& getDataModel() const { return m_dataModel; }

    // --- why he can't be called, or fought, now; empty: he can
    std::string getOpenRefusal() const;
    std::string getChallengeRefusal() const;

    // --- what waits for the player
    bool isOpenAbossRedDot() const;
    bool isChallengeRedDot() const;
    bool isFreeDrawRedDot() const;
    bool isRedDot() const;

    void request();  // quietly: how it stands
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
    std::optional<LegionAbossPhase> m_phase;  // none: nobody has looked yet
    bool m_isAsked = false;
    StageFight m_fight;
    SecondTick m_tick;
};

inline const LegionAbossData& invasion() { return LegionAbossManager::instance().getDataModel(); }
