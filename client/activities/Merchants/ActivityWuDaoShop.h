#pragma once

#include <optional>
#include <vector>

#include "Activity/ActivityBase.h"
#include "RewardItem.h"
#include "proto/Activity1.names.h"

// A skill book on sale. The price is the same for everybody on the server, and rises with each that is sold.
struct WuDaoGoods {
    int place = 0, configId = 0, book = 0;
    RewardItem item, price;  // what one purchase gives and takes
    int discount = 10;       // in tenths: 8 is 80 % of the full price; 10: none
    int64_t endTime = 0;     // of an offer; 0: it has none
    int64_t getLeftTime() const;
};

struct WuDaoShopObserver {
    virtual void onRefreshActivityInfo() {}  // the goods are as the server has just said
    virtual void onBuyShopItem(const WuDaoGoods& /*one*/) {}

protected:
    ~WuDaoShopObserver() = default;
};

// The martial-way shop: one object for its four evenings of the week, each of which is an activity to the server.
class ActivityWuDaoShop : public ActivityBase {
public:
    explicit ActivityWuDaoShop(int id);
    Observers<WuDaoShopObserver>& shop() { return m_shop; }
    // The activity of today's evening; nothing on the other three days.
    static std::optional<int> getConfigId();

    bool isKept() const override { return true; }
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

    std::map<int, Window> m_windows;  // by activity
    std::optional<int> m_evening;     // the activity that runs, or will today
    std::vector<WuDaoGoods> m_goods;
    Observers<WuDaoShopObserver> m_shop;
};
