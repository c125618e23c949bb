#pragma once

#include <memory>

#include "Base/Singleton.h"
#include "EventDispatcher.h"

namespace msg {
class msgs10200;
class msgs10204;
}  // namespace msg

inline constexpr Event<> init_role_info{"init_role_info"};

// Recharging, and buying stamina.
class SystemManager : public Listener, public Singleton<SystemManager> {
public:
    SystemManager();
    ~SystemManager() override;

    // Stamina is full and the next purchase would cost nothing.
    bool getPowerIsFull() const;
    bool canBuyPower() const;  // today
    void onBuyPowerRequest();
    // The recharge fields of the player info.
    void setDiamondBuyInfo(const msg::msgs10200& info);

private:
    void onBuyPowerReply(const msg::msgs10204& reply);
    std::unique_ptr<msg::msgs10200> m_info;
};
