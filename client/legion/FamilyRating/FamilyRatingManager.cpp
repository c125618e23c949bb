/*
 * Requests msgc12150 once init_data_finish is dispatched, or whenever called, but sends nothing
 * for a player without a legion.
 */
#include "FamilyRating/FamilyRatingManager.h"

#include "Family/FamilyManager.h"
#include "Net/Socket.h"
#include "Player/InitData.h"
#include "proto/Group1.pb.h"

FamilyRatingManager::FamilyRatingManager() { listen(init_data_finish, &FamilyRatingManager::onGetCastInfoRequest); }

void FamilyRatingManager::onGetCastInfoRequest() {
    if (!(FamilyManager::instance().hasFamily())) return;
    Socket::instance().send(msg::msgc12150());
}
