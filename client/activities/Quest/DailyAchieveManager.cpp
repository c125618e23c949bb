/*
 * Requests the daily quests and the crusades once the player's initial data is complete. Players
 * below the level "open_level" send no crusade request.
 */
#include "Quest/DailyAchieveManager.h"

#include "Metadatas/ArgConfig.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Player/InitData.h"
#include "proto/Quest.pb.h"

DailyAchieveManager::DailyAchieveManager() {
    listen(init_data_finish, [this] {
        onGetDailyAchieveRequest();
        onGetCrusadeInfoRequest();
    });
}

void DailyAchieveManager::onGetDailyAchieveRequest() { Socket::instance().send(msg::msgc10500()); }

void DailyAchieveManager::onGetCrusadeInfoRequest() {
    if (GamePlayer::instance().getLevel() >= ArgConfig::getNumber("open_level"))
        Socket::instance().send(msg::msgc10505());
}
