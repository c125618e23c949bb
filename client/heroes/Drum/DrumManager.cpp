#include "Drum/DrumManager.h"

#include "Metadatas/ArgConfig.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Player/InitData.h"
#include "proto/Drum.pb.h"

DrumManager::DrumManager() { listen(init_data_finish, &DrumManager::onGetDrumRequest); }

void DrumManager::onGetDrumRequest() {
    if (!(GamePlayer::instance().getLevel() >= ArgConfig::getNumber("drum_open_level"))) return;
    Socket::instance().send(msg::msgc14700());
}
