#pragma once

#include <cstdint>
#include <optional>

#include "Base/BaseModel.h"
#include "Base/SecondTick.h"
#include "Base/Singleton.h"
#include "RewardItem.h"
#include "Stratagems/PlanShopUtil.h"
#include "proto/Shop.names.h"

// Sent when the server has sent the cooldown of the studies, when the cooldown becomes longer, and when it ends.
inline constexpr Event<> plan_shop_cd_changed{"plan_shop_cd_changed"};

// Prices in diamonds for skipping a cooldown.
namespace PlanFormula {
constexpr int64_t kSkipShopCdCost(int64_t seconds) { return (seconds + 599) / 600 * 100; }  // cooldown of the studies
// Price for skipping the waiting time after the use of a stratagem.
constexpr int64_t kSkipCdCost(int64_t seconds) { return (seconds + 119) / 120 * 100; }
}  // namespace PlanFormula

// The result of using stratagems: the food or silver that the player received. Other stratagems have no rewards.
struct PlanUse {
    int planId = 0;  // 0: the used item isn't a stratagem
    RewardList rewards;
};

struct PlanShopObserver {
    virtual void updateTime() {}  // the cooldown of the studies has changed; also called every second while it runs
    virtual void onStudyPlan(JiCeType) {}
    virtual void onUsePlan(const PlanUse&) {}
    virtual void onClearUseCD(JiCeType) {}

protected:
    ~PlanShopObserver() = default;
};

// Studying and using stratagems (计策). All studies share one cooldown, and each study makes it longer.
class PlanShopManager : public BaseModel<PlanShopObserver>, public Singleton<PlanShopManager> {
public:
    PlanShopManager();

    // Remaining seconds of the cooldown of the studies; empty until the server has sent it.
    std::optional<int64_t> getLeftTime() const;
    bool canStudy() const;
    int64_t getCostForClearCD() const { return PlanFormula::kSkipShopCdCost(getLeftTime().value_or(0)); }

    void onGetPlanShopRequest();  // does nothing if the server has already sent the cooldown
    void onStudyPlanRequest(JiCeType plan);
    void onClearCDRequest();
    // With `useGold`, the player pays diamonds instead of stratagems from his bag. `argId` is the city or army on which
    // the stratagem is used.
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
