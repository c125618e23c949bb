#pragma once

#include <cstdint>
#include <optional>

#include "Base/BaseModel.h"
#include "Base/SecondTick.h"
#include "Base/Singleton.h"
#include "RewardItem.h"
#include "Stratagems/PlanShopUtil.h"
#include "proto/Shop.names.h"

// The cooldown of the studies begins or ends.
inline constexpr Event<> plan_shop_cd_changed{"plan_shop_cd_changed"};

// Diamonds for what is left of a wait.
namespace PlanFormula {
constexpr int64_t kSkipShopCdCost(int64_t seconds) { return (seconds + 599) / 600 * 100; }  // between studies
constexpr int64_t kSkipCdCost(int64_t seconds) { return (seconds + 119) / 120 * 100; }      // before the next use
}  // namespace PlanFormula

// Stratagems that were used, and the food or copper that they brought.
struct PlanUse {
    int planId = 0;  // 0: what was used is none
    RewardList rewards;
};

struct PlanShopObserver {
    virtual void updateTime() {}  // of the cooldown: every second while it runs, and when the server has told it
    virtual void onStudyPlan(JiCeType) {}
    virtual void onUsePlan(const PlanUse&) {}
    virtual void onClearUseCD(JiCeType) {}

protected:
    ~PlanShopObserver() = default;
};

// Studying and using stratagems. All studies share one cooldown, which each makes longer.
class PlanShopManager : public BaseModel<PlanShopObserver>, public Singleton<PlanShopManager> {
public:
    PlanShopManager();

    std::optional<int64_t> getLeftTime() const;  // none until the server has told it
    bool canStudy() const;
    int64_t getCostForClearCD() const { return PlanFormula::kSkipShopCdCost(getLeftTime().value_or(0)); }

    void onGetPlanShopRequest();  // asks once
    void onStudyPlanRequest(JiCeType plan);
    void onClearCDRequest();
    // With `useGold` they are bought for diamonds on the way. `argId`: the city or army that it is used on.
    void onUsePlanRequest(JiCeType plan, int num, bool useGold, int64_t argId = 0);
    void onClearUseCDRequest(JiCeType plan);

private:
    void setLeftTime(int64_t seconds);
    void tick();
    void onUsePlanReply(const msg::msgs11303& reply);

    std::optional<int64_t> m_endTime;
    bool m_isCounting = false;
    SecondTick m_tick{[this] { tick(); }};
};
