#include "ArmyTactical/ArmyTacticalManager.h"

#include "Metadatas/ArgConfig.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Player/InitData.h"
#include "proto/Armytactical.pb.h"

ArmyTacticalManager::ArmyTacticalManager() { listen(init_data_finish, &ArmyTacticalManager::onArmyTactInfoRequest); }

void ArmyTacticalManager::onArmyTactInfoRequest() {
    if (!(GamePlayer::instance().getLevel() >= ArgConfig::getNumber("armytactical_openlevel"))) return;
    Socket::instance().send(msg::msgc14400());
}
