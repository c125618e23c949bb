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

// Goods were bought, are others, or there is a free refresh more.
inline constexpr Event<> store_state_changed{"store_state_changed"};

struct StoreObserver {
    virtual void onGetStoreInfo(StoreType) {}  // its goods are there
    virtual void onBuyStoreItem(StoreType, int /*slot*/) {}
    virtual void onFavourChange(StoreType, int /*gained*/) {}
    virtual void onStoreNewUpdateStart(StoreType) {}  // its goods are no longer those of the server
    virtual void onLeaveMysteryStore(StoreType) {}    // it has closed
    virtual void updateTime() {}                      // every second
    // Slots of the tournament's shop.
    virtual void onRefreshCompetionStore(const std::vector<ContestSlot>&) {}

protected:
    ~StoreObserver() = default;
};

// The shops of the game: their goods as the server has told them, and every request about them.
class StoreManager : public BaseModel<StoreObserver>,
                     public Singleton<StoreManager>,
                     private FamilyObserver,
                     private FamilyBuildObserver {
public:
    StoreManager();

    // Null while its goods are not known.
    StoreBaseModel* getStoreBy(StoreType type) const;
    StoreCommonModel* getCommonStore(StoreType type) const;
    const StoreSlot* getSlot(StoreType type, int slot) const;
    // The shop, or the mystery shop that has taken its place.
    StoreType getOpenStore(StoreType type) const;
    bool hasStoreRedDot(StoreType type) const;

    // Quietly: by itself, not for a tap.
    void onGetStoreInfoRequest(StoreType type, bool quietly = false);
    void refreshExpiredStore(StoreType type);  // asks for the goods if those that are known are old
    void refreshExpiredFamilyStores();
    void onBuyStoreItemRequest(const StoreSlot& slot);
    void onRefreshCommonStoreRequest(StoreType type);
    void onLeaveMysteryStoreRequest(StoreType type);
    void onGetJinLianJifenStoreInfoRequest();
    void onBuyJinLianJifenStoreItemRequest(int slot);

private:
    template <class Reply, StoreType kType = StoreType{}>  // for replies that don't name their shop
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
