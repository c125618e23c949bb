#pragma once

#include <memory>
#include <optional>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "proto/Player.names.h"
#include "proto/Shop.names.h"

struct ShopConfig;
inline constexpr Event<> init_role_info{"init_role_info"};
inline constexpr Event<const ShopConfig*> after_recharge{"after_recharge"};  // what was bought; null when it's unknown

struct SystemObserver {
    virtual void onBuyShopItem(int /*productId*/) {}
    virtual void onGetGlodChangeInfo() {}
    virtual void onUseGlodChange(const msg::msgs11314&) {}

protected:
    ~SystemObserver() = default;
};

// Recharging, buying stamina, and exchanging diamonds for gold.
class SystemManager : public BaseModel<SystemObserver>, public Singleton<SystemManager> {
public:
    SystemManager();
    ~SystemManager() override;

    // Stamina is full and the next purchase would cost nothing.
    bool getPowerIsFull() const;
    bool canBuyPower() const;  // today
    void onBuyPowerRequest();

    bool hasBuyReward() const { return false; }  // the next recharge brings more than its price

    // The gold of one exchange at the lord's level.
    int getCurCoinHilt() const;
    // The price of the next exchange; unknown until the server has told how many there were today.
    std::optional<int> getGoldChangeCost() const;
    void onGetGlodChangeInfoRequest();
    void onUseGlodChangeRequest(int times = 1);

    int64_t getTotalRecharge() const;  // ever, in yuan
    // The recharge fields of the player info.
    void setDiamondBuyInfo(const msg::msgs10200& info);

private:
    void onBuyPowerReply(const msg::msgs10204& reply);
    void onBuyShopItemReply(const msg::msgs10205& reply);
    void onGetGlodChangeInfoReply(const msg::msgs11313& reply);
    void onUseGlodChangeReply(const msg::msgs11314& reply);
    std::unique_ptr<msg::msgs10200> m_info;
    std::optional<int> m_exchanges;  // today's
    int64_t m_exchangeDay = 0;
};
