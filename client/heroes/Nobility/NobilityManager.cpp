/*
 * Requests the nobility data once the initial data has arrived, if the feature is open, and
 * compares the stored title with the one a plan needs.
 */
#include "Nobility/NobilityManager.h"

#include "Function/FunctionNoticeManager.h"
#include "Net/Socket.h"
#include "PlanShop/PlanShopUtil.h"
#include "Player/InitData.h"
#include "proto/Nobilitytitle.pb.h"

NobilityManager::NobilityManager() { listen(init_data_finish, &NobilityManager::onAllRequest); }

void NobilityManager::onAllRequest() {
    if (!FunctionNoticeManager::instance().checkOpen(FunctionOpenId::kJueWei)) return;
    Socket::instance().send(msg::msgc14100());
}

bool NobilityManager::checkPlanUnlock(JiCeType plan) const {
    const PlanShopConfig* row = PlanShopConfig::find(static_cast<int>(plan));
    // A plan without a table row counts as locked.
    return row && m_title >= row->unlock_nobilitytitle;
}
