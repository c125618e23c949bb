/*
 * Sends the use of a stratagem to the server and passes the reply on to the observers. It also
 * registers what happens on two error codes: a tip, then the matching stratagem. Those flows are
 * added by the constructor, so they don't exist before the manager does.
 */
#include "PlanShop/PlanShopManager.h"

#include "Net/Socket.h"
#include "PlanShop/PlanShopUtil.h"
#include "Scene.h"
#include "Serialize.h"
#include "proto/Shop.pb.h"

namespace {
// Food and copper can be had at once by a stratagem; not in the midst of a legion's war.
ErrorFlows::Flow offer(int code, JiCeType plan) {
    return [code, plan](Scene& scene, const ErrorOptions& options) {
        if (!options.notips) scene.showTips(Serialize::text(std::to_string(code)));
        if (scene.getType() != SceneType::kLegionScene) PlanShopUtil::usePlan(plan);
    };
}
}  // namespace

PlanShopManager::PlanShopManager() {
    listenReply(&PlanShopManager::onUsePlanReply);
    // The code is given twice: as the key of the flow and, inside offer(), as the key of the tip's
    // text.
    ErrorFlows::add(11102, offer(11102, JiCeType::kWuGuFengDeng));
    ErrorFlows::add(11103, offer(11103, JiCeType::kCaiYuanGunGun));
}

void PlanShopManager::onUsePlanRequest(JiCeType plan, int num, bool useGold) {
    const PlanShopConfig* row = PlanShopConfig::find(static_cast<int>(plan));
    msg::msgc11303 request;
    request.set_index(static_cast<int>(plan));
    request.set_item_num(num);
    // The gold is the price of all units: 3 at 20 each give 60. It's 0 if the player doesn't pay
    // with gold or the table has no row for the plan.
    request.set_gold(useGold && row ? num * row->gold : 0);
    Socket::instance().sendAndLock(request);
}

void PlanShopManager::onUsePlanReply(const msg::msgs11303& reply) {
    notifyObservers(&PlanShopObserver::onUsePlan, reply);
}
