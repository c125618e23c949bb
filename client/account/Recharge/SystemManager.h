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
// Sent after a purchase for real money, and after the use of a recharge card. The argument is the product, or null if
// ShopConfig doesn't contain it.
inline constexpr Event<const ShopConfig*> after_recharge{"after_recharge"};

struct SystemObserver {
    virtual void onBuyShopItem(int /*productId*/) {}
    virtual void onGetGlodChangeInfo() {}
    virtual void onUseGlodChange(const msg::msgs11314&) {}

protected:
    ~SystemObserver() = default;
};

// The next rebate (返利). When the total recharge reaches `target`, one recharge brings `multiple` times as many
// diamonds.
struct DiamondBuyReward {
    int multiple = 0;  // 0 if no rebate is left
    int64_t progress = 0, target = 0;
    bool isReady() const { return multiple > 0 && progress >= target; }
};

// A pack of diamonds in the recharge shop, with the bonus that it would bring now.
struct ShopItem {
    const ShopConfig* row = nullptr;
    int remainDoubleCount = 0;  // how many of the first ShopConfig::doubleCount purchases are left; 0 or less: none
    bool isTriple = false;
    int64_t bonus = 0;  // diamonds in addition to those of the pack
    int cycle = 0;      // purchases in the current round, see RechargeBonus::getCycle()
};

// Manages recharges, the purchase of stamina (军令), and the exchange of diamonds for gold.
class SystemManager : public BaseModel<SystemObserver>, public Singleton<SystemManager> {
public:
    SystemManager();
    ~SystemManager() override;

    // True if stamina is full and the next purchase would be free.
    bool getPowerIsFull() const;
    static constexpr int kBuyPowerPerTime = 60;
    static int getMaxBuyPowerTimes();  // purchases of stamina per day
    bool canBuyPower() const;          // false when today's purchases are used up
    int getBuyPowerDiamondCost() const;
    void onBuyPowerRequest();

    // Returns how much gold a normal exchange brings at the lord's current level.
    int getCurCoinHilt() const;
    // Returns the price of the next `times` exchanges. Empty until the server has sent the number of today's exchanges.
    std::optional<int> getGoldChangeCost(int times = 1) const;
    // Returns the last known number of exchanges on a day, or 0 if unknown. After midnight, this is the old number
    // until the server has sent the new one.
    int getGoldChangeTimes() const { return m_exchanges.value_or(0); }
    void onGetGlodChangeInfoRequest();
    void onUseGlodChangeRequest(int times = 1);

    // --- recharges and their bonus
    DiamondBuyReward getCurDiamondBuyReward() const;
    // True if the next recharge can bring a rebate, or the triple bonus after a full round of purchases.
    bool hasBuyReward() const;
    bool hasHighPhaseBuyReward() const;  // true if some packs bring a triple bonus regularly when no rebate is left
    int getDiamondBuyTime(int productId) const;
    int64_t getBonus(const ShopConfig& product) const;  // diamonds in addition to those of the product
    std::vector<ShopItem> getShopItemList() const;      // sorted by price, cheapest first
    int64_t getTotalRecharge() const;                   // in yuan; products without `heap` don't count
    // Stores the recharge fields of the player info.
    void setDiamondBuyInfo(const msg::msgs10200& info);

private:
    void onBuyPowerReply(const msg::msgs10204& reply);
    void onBuyShopItemReply(const msg::msgs10205& reply);
    void onGetGlodChangeInfoReply(const msg::msgs11313& reply);
    void onUseGlodChangeReply(const msg::msgs11314& reply);
    std::unique_ptr<msg::msgs10200> m_info;  // only the fields about recharges are kept up to date
    std::optional<int> m_exchanges;          // number of exchanges on the day m_exchangeDay
    int64_t m_exchangeDay = 0;               // as a number of serverDay()
};
