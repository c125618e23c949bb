#pragma once

#include <map>
#include <memory>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/SecondTick.h"
#include "Base/Singleton.h"
#include "Legion/FamilyManager.h"
#include "LegionBuildings/FamilyBuildManager.h"
#include "Store/StoreModels.h"

struct ContestSlot;

// Sent when a shop has changed, for example when its new items have arrived. The red dots of the shops listen to it.
inline constexpr Event<> store_state_changed{"store_state_changed"};

struct StoreObserver {
    virtual void onGetStoreInfo(StoreType) {}  // the items of the shop have arrived
    virtual void onBuyStoreItem(StoreType, int /*slot*/) {}
    virtual void onFavourChange(StoreType, int /*gained*/) {}
    virtual void onStoreNewUpdateStart(StoreType) {}  // the items are outdated and must be requested again
    virtual void onLeaveMysteryStore(StoreType) {}    // the mystery shop has closed
    virtual void updateTime() {}                      // every second
    // The server has sent the items of the tournament's shop. It also does so after a purchase.
    virtual void onRefreshCompetionStore(const std::vector<ContestSlot>&) {}

protected:
    ~StoreObserver() = default;
};

// Stores the items of most shops (商店) in StoreType, and sends the requests of these shops and of the tournament's
// shop.
class StoreManager : public BaseModel<StoreObserver>,
                     public Singleton<StoreManager>,
                     private FamilyObserver,
                     private FamilyBuildObserver {
public:
    StoreManager();

    // Null until the server has sent the items of the shop. The shop for the lord's equipment always exists.
    StoreBaseModel* getStoreBy(StoreType type) const;
    StoreCommonModel* getCommonStore(StoreType type) const;
    const StoreSlot* getSlot(StoreType type, int slot) const;
    // Returns the mystery shop while it replaces this shop, otherwise the shop itself.
    StoreType getOpenStore(StoreType type) const;
    bool hasStoreRedDot(StoreType type) const;

    // With `quietly`, the request doesn't block touches. Use it for requests that don't follow a tap.
    void onGetStoreInfoRequest(StoreType type, bool quietly = false);
    void refreshExpiredStore(StoreType type);  // requests the items again if they are outdated
    void refreshExpiredFamilyStores();
    void onBuyStoreItemRequest(const StoreSlot& slot);
    void onRefreshCommonStoreRequest(StoreType type);
    void onLeaveMysteryStoreRequest(StoreType type);
    void onGetJinLianJifenStoreInfoRequest();
    void onBuyJinLianJifenStoreItemRequest(int slot);

private:
    template <class Reply, StoreType kType = StoreType{}>  // replies without a shop type need the type as a parameter
    void listenInfo();
    template <class Reply, StoreType kType = StoreType{}>
    void listenPurchase();
    template <class Reply>
    void listenCompetition();

    StoreBaseModel* addStore(const StoreInfo& info);
    void onInfo(const StoreInfo& info);
    void onPurchase(const StoreInfo& info);
    void setFavour(StoreType type, int favour);
    void leaveMysteryStore(StoreType type);
    void tick();
    void onDayPassed();
    void onGetFamilyInfoChange(bool hasFamily) override;
    void onGetFamilyBuildInfo() override;

    std::map<StoreType, std::unique_ptr<StoreBaseModel>> m_stores;
    SecondTick m_tick{[this] { tick(); }};
};
