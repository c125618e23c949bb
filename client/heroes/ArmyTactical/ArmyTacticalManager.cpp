/*
 * Requests the army arrays from the server as soon as the initial data has arrived, provided that
 * the player has reached the level set in ArgConfig.
 */
#include "ArmyTactical/ArmyTacticalManager.h"

#include "Metadatas/ArgConfig.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Player/InitData.h"
#include "Serialize.h"
#include "proto/Armytactical.pb.h"

ArmyTacticalManager::ArmyTacticalManager() { listen(init_data_finish, &ArmyTacticalManager::onArmyTactInfoRequest); }

bool ArmyTacticalManager::checkOpen() {
    return GamePlayer::instance().getLevel() >= ArgConfig::getNumber("armytactical_openlevel");
}

std::string ArmyTacticalManager::getOpenTips() {
    return Serialize::format("Function_lordLevel", static_cast<int>(ArgConfig::getNumber("armytactical_openlevel")));
}

void ArmyTacticalManager::onArmyTactInfoRequest() {
    // Callers needn't check the level themselves: below it nothing is sent. The constructor waits
    // for init_data_finish, so that the player's level is known here.
    if (!checkOpen()) return;
    Socket::instance().send(msg::msgc14400());
}
