/*
 * Asks the server for the missions of five types once init_data_finish fires, and keeps the
 * current main mission with its steps for the observers.
 */
#include "Achieve/AchieveManager.h"

#include "Net/Socket.h"
#include "Player/InitData.h"
#include "proto/Achievement.pb.h"

AchieveManager::AchieveManager() {
    listen(init_data_finish, [this] {
        for (const AchieveType type : {AchieveType::kMainLine, AchieveType::kGongXun, AchieveType::kWeiWang,
                                       AchieveType::kZhengJi, AchieveType::kGrowGift})
            onGetAchieveInfoRequest(type);
    });
}

void AchieveManager::onGetAchieveInfoRequest(AchieveType type) {
    msg::msgc11900 request;
    request.set_type(static_cast<int>(type));
    Socket::instance().send(request);
}

// Both members are replaced before the observers run, so none sees a new mission with old steps.
// Without the second argument the steps become empty.
void AchieveManager::setCurMainAchieve(std::optional<Achieve> achieve, std::vector<Achieve> steps) {
    m_main = std::move(achieve);
    m_steps = std::move(steps);
    notifyObservers(&AchieveObserver::onAchieveChanged, AchieveType::kMainLine);
}
