#include "CrossServerBoss/CrossServerBossManager.h"
#include "Home/MenuButton.h"
#include "Player/DayEvents.h"

// The home screen's way to the boss across servers, on his days.
class CrossServerBossBtn : public MenuButton {
public:
    explicit CrossServerBossBtn(Args = {}) {}

protected:
    void addCustomListener() override {
        listen(day_passed, [this] { refresh(); });
    }
    std::optional<bool> getDefaultVisible() const override { return CrossServerBossManager::isShow(); }
};
REGISTER_VIEW(CrossServerBossBtn, "CrossServerBoss.CrossServerBossBtn");
