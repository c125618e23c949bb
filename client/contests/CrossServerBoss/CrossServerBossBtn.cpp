#include "CrossServerBoss/CrossServerBossManager.h"
#include "Home/MenuButton.h"
#include "Metadatas/ArgConfig.h"
#include "Player/DayEvents.h"
#include "Player/GamePlayer.h"

// The button of the cross-server boss (跨服首领) on the home screen. It is visible on the days on which the boss comes,
// if the lord has the required level.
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
    // Keeps the button out of the drawer.
    int64_t getLeftTime() const override { return 0; }
};
REGISTER_VIEW(CrossServerBossBtn, "CrossServerBoss.CrossServerBossBtn");
