#include "CrossServerBoss/CrossServerBossManager.h"
#include "Home/MenuButton.h"
#include "Metadatas/ArgConfig.h"
#include "Player/DayEvents.h"
#include "Player/GamePlayer.h"

// The home screen's way to the boss across servers, on his days.
class CrossServerBossBtn : public MenuButton {
public:
    explicit CrossServerBossBtn(Args = {}) {}

protected:
    void addCustomListener() override {
        listen(day_passed, [this] { refresh(); });
    }
    std::optional<bool> getDefaultVisible() const override {
        return GamePlayer::instance().getLevel() >= ArgConfig::getNumber("cross_server_boss_open_level") &&
               CrossServerBossManager::isShow();
    }
    int64_t getLeftTime() const override { return 0; }  // it is now
};
REGISTER_VIEW(CrossServerBossBtn, "CrossServerBoss.CrossServerBossBtn");
