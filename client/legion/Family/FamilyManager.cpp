/*
 * Sends msgc12102 to ask for the player's legion whenever init_data_finish is dispatched.
 */
#include "Family/FamilyManager.h"

#include "Net/Socket.h"
#include "Player/InitData.h"
#include "proto/Group.pb.h"

FamilyManager::FamilyManager() { listen(init_data_finish, &FamilyManager::onGetMyFamilyInfoRequest); }

void FamilyManager::onGetMyFamilyInfoRequest() { Socket::instance().send(msg::msgc12102()); }
