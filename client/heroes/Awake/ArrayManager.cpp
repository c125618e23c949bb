/*
 * Requests the country arrays from the server once the initial data has arrived, without any
 * condition.
 */
#include "Awake/ArrayManager.h"

#include "Net/Socket.h"
#include "Player/InitData.h"
#include "proto/CampsHalo.pb.h"

ArrayManager::ArrayManager() { listen(init_data_finish, &ArrayManager::onGetArrayInfoRequest); }

void ArrayManager::onGetArrayInfoRequest() { Socket::instance().send(msg::msgc13600()); }
