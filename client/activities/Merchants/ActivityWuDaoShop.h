#pragma once

#include <optional>
#include <vector>

#include "Activity/ActivityBase.h"
#include "RewardItem.h"
#include "proto/Activity1.names.h"

// A skill book in the martial-way shop. The price is the same for all players of the server. It rises with the number
// of copies that were sold on this day.
struct WuDaoGoods {
    int place = 0, configId = 0, book = 0;
    RewardItem item, price;  // what the player gets and pays for one purchase
    int discount = 10;       // in tenths: 8 means 80 % of the full price; 10: no discount
    int64_t endTime = 0;     // end of a limited offer; 0: not limited
    int64_t getLeftTime() const;
};

struct WuDaoShopObserver {
    virtual void onRefreshActivityInfo() {}  // the server has sent the current goods
    virtual void onBuyShopItem(const WuDaoGoods& /*one*/) {}

protected:
    ~WuDaoShopObserver() = default;
};

// The martial-way shop (武道商店), which opens on four evenings of the week. The server lists each evening as an
// activity of its own, but all of them share this object.
class ActivityWuDaoShop : public ActivityBase {
public:
    explicit ActivityWuDaoShop(int id);
    Observers<WuDaoShopObserver>& shop() { return m_shop; }
    // Returns the id of today's activity. No value on days without the shop.
    static std::optional<int> getConfigId();

    bool staysAfterEnd() const override { return true; }
    void preWork() override { m_windows.clear(); }
    void setTime(int64_t startTime, int64_t endTime, int activityId) override;
    void work() override;
    std::string getClosedReason() const override;

    const std::vector<WuDaoGoods>& getItemList() const { return m_goods; }
    void onGetActivityInfoRequest(int activityId) override;
    void updateInfo() override;
    void onBuyShowItemRequest(const WuDaoGoods& goods);

private:
    struct Window {
        int64_t start = 0, end = 0;
    };
    void onBuyShowItemReply(const msg::msgs12034& reply);

    std::map<int, Window> m_windows;  // by activity id
    std::optional<int> m_evening;     // the activity that runs now, otherwise today's
    std::vector<WuDaoGoods> m_goods;
    Observers<WuDaoShopObserver> m_shop;
};
