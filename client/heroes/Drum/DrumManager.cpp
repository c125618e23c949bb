/*
 * Sends the drum request when init_data_finish is reported, and on direct calls. Both pass the
 * same test of the lord's level, so nothing is sent below drum_open_level.
 */
#include "Drum/DrumManager.h"

#include "Metadatas/ArgConfig.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Player/InitData.h"
#include "Serialize.h"
#include "proto/Drum.pb.h"

DrumManager::DrumManager() { listen(init_data_finish, &DrumManager::onGetDrumRequest); }

bool DrumManager::checkOpen() { return GamePlayer::instance().getLevel() >= ArgConfig::getNumber("drum_open_level"); }

std::string DrumManager::getOpenTips() {
    return Serialize::format("Function_lordLevel", static_cast<int>(ArgConfig::getNumber("drum_open_level")));
}

void DrumManager::onGetDrumRequest() {
    if (!checkOpen()) return;
    Socket::instance().send(msg::msgc14700());
}
