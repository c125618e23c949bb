/*
 * Keeps the shared cooldown of the studies and exchanges messages with the server about studying
 * and using stratagems. Requests leave through Socket, the handlers registered in the constructor
 * take the replies, and screens learn the results as PlanShopObserver calls. The cooldown is
 * stored as an end time that setLeftTime() alone writes, while tick() recomputes the rest from it.
 * The constructor also makes two shortage errors open the dialog for the matching stratagem.
 */
#include "Stratagems/PlanShopManager.h"

#include <algorithm>

#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Player/InitData.h"
#include "Player/SecondsUntil.h"
#include "RedDot/RedDotManager.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/Number.h"
#include "World/WorldMapManager.h"
#include "proto/Shop.pb.h"

namespace {

// Returns a handler for the errors 11102 (粮草不足) and 11103 (银币不足). It offers the stratagem that brings food or
// silver, except on the map of a legion war.
ErrorFlows::Flow offer(int code, JiCeType plan) {
    // The error number is also the key of its text. `notips` suppresses only the tip; the dialog
    // still opens.
    return [code, plan](Scene& scene, const ErrorOptions& options) {
        if (!options.notips) scene.showTips(Serialize::text(std::to_string(code)));
        if (scene.getType() != SceneType::kLegionScene) PlanShopUtil::usePlan(plan);
    };
}

// An unknown cooldown counts as 0, so the check also holds before the server has answered.
const RedDot doorDot({
    .node = "sceneUI.panel_btns.jice",
    .events = {plan_shop_cd_changed},
    .check = [] { return PlanShopManager::instance().getLeftTime().value_or(0) == 0; },
});

}  // namespace

PlanShopManager::PlanShopManager() {
    listen(init_data_finish, &PlanShopManager::onGetPlanShopRequest);
    listen<msg::msgs11300>([this](const auto& reply) { setLeftTime(reply.last_refresh_time()); });
    listenReply<msg::msgs11301>([this](const auto& reply) {
        // The new cooldown is stored first, so that onStudyPlan observers already read it.
        setLeftTime(reply.last_refresh_time());
        notifyObservers(&PlanShopObserver::onStudyPlan, static_cast<JiCeType>(reply.id()));
    });
    listenReply<msg::msgs11302>([this](const auto&) { setLeftTime(0); });
    listenReply(&PlanShopManager::onUsePlanReply);
    listenReply<msg::msgs11304>([this](const auto& reply) {
        notifyObservers(&PlanShopObserver::onClearUseCD, static_cast<JiCeType>(reply.index()));
    });
    ErrorFlows::add(11102, offer(11102, JiCeType::kWuGuFengDeng));
    ErrorFlows::add(11103, offer(11103, JiCeType::kCaiYuanGunGun));
}

// ---------------------------------------------------------------- the cooldown

std::optional<int64_t> PlanShopManager::getLeftTime() const {
    if (!m_endTime) return {};
    return secondsUntil(*m_endTime);
}

bool PlanShopManager::canStudy() const {
    // A study may start with 35999 seconds left but not with 36000. An unknown cooldown doesn't
    // block it.
    constexpr int64_t kMaxCooldown = 36000;
    return getLeftTime().value_or(0) < kMaxCooldown;
}

void PlanShopManager::setLeftTime(int64_t seconds) {
    m_endTime = serverTime() + Number::toAmount(seconds);
    // Both fields are set before the notifications, because observers read getLeftTime() at once.
    // Zero stops the counting, so tick() announces the end once and not every second.
    m_isCounting = seconds > 0;
    notifyObservers(&PlanShopObserver::updateTime);
    EventDispatcher::instance().dispatcher(plan_shop_cd_changed);
}

void PlanShopManager::tick() {
    if (!m_isCounting) return;
    if (getLeftTime() == 0) return setLeftTime(0);
    notifyObservers(&PlanShopObserver::updateTime);
}

// ---------------------------------------------------------------- requests

void PlanShopManager::onGetPlanShopRequest() {
    if (!m_endTime) Socket::instance().send(msg::msgc11300());
}

void PlanShopManager::onStudyPlanRequest(JiCeType plan) {
    Socket::instance().sendAndLock<msg::msgc11301>([plan](auto& request) { request.set_id(static_cast<int>(plan)); });
}

void PlanShopManager::onClearCDRequest() { Socket::instance().sendAndLock(msg::msgc11302()); }

void PlanShopManager::onUsePlanRequest(JiCeType plan, int num, bool useGold, int64_t argId) {
    const auto row = PlanShopConfig::find(static_cast<int>(plan));
    msg::msgc11303 request;
    request.set_index(static_cast<int>(plan));
    request.set_item_num(num);
    // Without diamonds the amount sent is 0; 3 stratagems at 50 each send 150.
    request.set_gold(useGold && row ? num * row->gold : 0);
    // Depends on the numeric order of JiCeType: only values after kWuGuFengDeng carry a target.
    if (plan > JiCeType::kWuGuFengDeng) request.add_arg_list(argId);
    Socket::instance().sendAndLock(request);
}

void PlanShopManager::onClearUseCDRequest(JiCeType plan) {
    Socket::instance().sendAndLock<msg::msgc11304>(
        [plan](auto& request) { request.set_index(static_cast<int>(plan)); });
}

void PlanShopManager::onUsePlanReply(const msg::msgs11303& reply) {
    constexpr int kSilver = 108, kFood = 109;  // rows of ItemConfig
    PlanUse use{.planId = PlanShopUtil::getPlanIdByItemId(reply.item_id())};
    const auto plan = static_cast<JiCeType>(use.planId);
    // Widened to 64 bits before multiplying: 3 items worth 5000 each give 15000. A value of 0
    // leaves the rewards empty.
    const int64_t gained = int64_t{WorldMapManager::instance().getValueByUsingJice(plan)} * reply.item_num();
    if (gained > 0) use.rewards = {{plan == JiCeType::kWuGuFengDeng ? kFood : kSilver, gained}};
    notifyObservers(&PlanShopObserver::onUsePlan, use);
}
