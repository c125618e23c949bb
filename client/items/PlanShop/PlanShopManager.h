#pragma once

#include "Base/BaseModel.h"
#include "Base/Singleton.h"

namespace msg {
class msgs11303;
}
class Scene;
struct ErrorOptions;
enum class JiCeType;

struct PlanShopObserver {
    virtual void onUsePlan(const msg::msgs11303& /*reply*/) {}

protected:
    ~PlanShopObserver() = default;
};

// Using stratagems.
class PlanShopManager : public BaseModel<PlanShopObserver>, public Singleton<PlanShopManager> {
public:
    PlanShopManager();
    // With `useGold` they are bought for diamonds on the way.
    void onUsePlanRequest(JiCeType plan, int num, bool useGold);

private:
    void onUsePlanReply(const msg::msgs11303& reply);
};
