/*
 * Sends an empty msgc14600 request when init_data_finish fires, or when onGetSelfInfoRequest() is
 * called directly.
 */
#include "Competition/CompetitionManager.h"

#include "Net/Socket.h"
#include "Player/InitData.h"
#include "proto/CrossServerBattle.pb.h"

CompetitionManager::CompetitionManager() { listen(init_data_finish, &CompetitionManager::onGetSelfInfoRequest); }

void CompetitionManager::onGetSelfInfoRequest() { Socket::instance().send(msg::msgc14600()); }
