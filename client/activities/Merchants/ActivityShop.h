#pragma once

#include <map>

#include "Activity/ActivityBase.h"
#include "Altar/TerrAltarItemView.h"
#include "proto/Activity1.names.h"
#include "proto/type.names.h"
#include "shared/activities/ActivityShopTables.h"

// Base class of the western merchant (西域游商) and the score shop (积分商店). The server selects the goods for each
// place of the shop. Places count from 1.
class ActivityShop : public ActivityBase {
public:
    using ActivityBase::ActivityBase;

    std::vector<int> getPlaces() const;
    ShopGoods getGoods(int place) const;
    void requestBuy(int place);
    virtual int getMoney() const = 0;  // the item for prices that aren't in diamonds

protected:
    virtual Found<ActivityGoods> findGoods(int configId) const = 0;
    virtual bool canBuy() const { return true; }
    virtual void onBuyActShopItemRequest(int place) = 0;
    template <class List>
    void updateSlots(const List& entries) {
        for (const msg::msgactivityshop& entry : entries) updateSlot(entry);
    }
    void clearSlots() { m_slots.clear(); }
    void onBought(int place);

private:
    struct Slot {
        Found<ActivityGoods> row;
        int itemId = 0, priceType = 0, buyTimes = 0;
    };
    void updateSlot(const msg::msgactivityshop& entry);

    std::map<int, Slot> m_slots;
};

// The western merchant (西域游商), who comes three times a week. The number of purchases is limited. The player can pay
// diamonds for a new selection of goods.
class ActivityWestShop : public ActivityShop {
public:
    explicit ActivityWestShop(int id);
    // Returns the visit that is running now. Otherwise returns one that starts later today, has ended, or is on another
    // day, in this order. Null if there is none, for example because the lord's level is too low.
    static ActivityWestShop* getCurrent();

    // After the end, the sign of the building says when the merchant has left.
    bool staysAfterEnd() const override { return true; }
    NewActivityState getState() const override;
    int getMoney() const override;
    int getRefreshCost() const;
    int getLeftTotalBuyTime() const;
    bool canBuy() const override { return getLeftTotalBuyTime() > 0; }

    void onGetActivityInfoRequest(int activityId) override;
    void onRefreshWestShopRequest();

protected:
    Found<ActivityGoods> findGoods(int configId) const override { return WestShopConfig::find(configId); }
    void onBuyActShopItemRequest(int place) override;

private:
    int m_maxPurchases = 10, m_purchases = 0, m_refreshes = 0;
};

// The score shop (积分商店), a tab beside the slot roulette 珍宝转盘.
class ActivityScoreShop : public ActivityShop {
public:
    explicit ActivityScoreShop(int id);
    std::string getUITypeName(int) const override { return "NewActivity.ScoreShopTabNode"; }
    int getMoney() const override { return kScoreShopCostItemId; }
    void onGetActivityInfoRequest(int activityId) override;

protected:
    Found<ActivityGoods> findGoods(int configId) const override { return ScoreShopConfig::find(configId); }
    void onBuyActShopItemRequest(int place) override;
};
