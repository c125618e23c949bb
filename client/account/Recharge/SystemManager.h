#pragma once

#include <memory>
#include <optional>
#include <vector>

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

// The next rebate: one recharge brings so many times as much once the total has reached the target.
struct DiamondBuyReward {
    int multiple = 0;  // 0 behind the last one
    int64_t progress = 0, target = 0;
    bool isReady() const { return multiple > 0 && progress >= target; }
};

// A pack of the recharge shop, as it would be bought now.
struct ShopItem {
    const ShopConfig* row = nullptr;
    int remainDoubleCount = 0;  // so many purchases still bring twice as much
    bool isTriple = false;
    int64_t bonus = 0;  // the diamonds on top
    int cycle = 0;      // purchases since the last triple one; counts behind the last rebate
};

// Recharging, buying stamina, and exchanging diamonds for gold.
class SystemManager : public BaseModel<SystemObserver>, public Singleton<SystemManager> {
public:
    SystemManager();
    ~SystemManager() override;

    // Stamina is full and the next purchase would cost nothing.
    bool getPowerIsFull() const;
    static constexpr int kBuyPowerPerTime = 60;
    static int getMaxBuyPowerTimes();  // a day
    bool canBuyPower() const;          // today
    int getBuyPowerDiamondCost() const;
    void onBuyPowerRequest();

    // The gold of one exchange at the lord's level.
    int getCurCoinHilt() const;
    // The price of the next exchanges; unknown until the server has told how many there were today.
    std::optional<int> getGoldChangeCost(int times = 1) const;
    int getGoldChangeTimes() const { return m_exchanges.value_or(0); }  // today
    void onGetGlodChangeInfoRequest();
    void onUseGlodChangeRequest(int times = 1);

    // --- what was recharged, and what the next recharge brings
    DiamondBuyReward getCurDiamondBuyReward() const;
    bool hasBuyReward() const;           // a rebate or a triple pack waits
    bool hasHighPhaseBuyReward() const;  // some packs are triple now and then behind the last rebate
    int getDiamondBuyTime(int productId) const;
    std::vector<ShopItem> getShopItemList() const;  // cheapest first
    int64_t getTotalRecharge() const;               // ever, in yuan
    // The recharge fields of the player info.
    void setDiamondBuyInfo(const msg::msgs10200& info);

private:
    void onBuyPowerReply(const msg::msgs10204& reply);
    void onBuyShopItemReply(const msg::msgs10205& reply);
    void onGetGlodChangeInfoReply(const msg::msgs11313& reply);
    void onUseGlodChangeReply(const msg::msgs11314& reply);
    std::unique_ptr<msg::msgs10200> m_info;  // only what belongs to recharging is kept up to date
    std::optional<int> m_exchanges;          // today's
    int64_t m_exchangeDay = 0;
};
