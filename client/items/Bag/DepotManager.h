#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Bag/ItemModel.h"
#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "RewardItem.h"
#include "proto/Bag.names.h"
#include "proto/hero2.names.h"
#include "shared/items/ItemTables.h"

inline constexpr Event<> bag_changed{"bag_changed"};            // items of the bag have changed; red dots listen to it
inline constexpr Event<> item_CZK_changed{"item_CZK_changed"};  // recharge cards or turntable tickets have changed
// The number of recruit tokens has changed. The parameter is the new number.
inline constexpr Event<int64_t> item_zml_changed{"item_zml_changed"};

inline constexpr int kRecruitToken = 116;  // row of ItemConfig

enum class ItemOperation {
    kReborn = 98,
    kSell = 99
};

struct DepotObserver {
    virtual void loadData() {}  // the server has sent the whole bag
    // Items have changed; gains: the items that were added. The list is empty when the server has sent the whole bag.
    virtual void itemUpdate(const RewardList& /*gains*/) {}
    virtual void sellItem(const RewardList& /*proceeds*/) {}
    virtual void useItem(const RewardList& /*gains*/) {}
    virtual void synthesizeSpall(const RewardList& /*made*/) {}
    virtual void onRecieveWarming() {}
    // All replies to a batch of rebirths or decompositions have arrived. Called only if at least one succeeded, with
    // the uids of those items.
    virtual void onSellItemNew(const std::vector<int64_t>& /*uids*/) {}
    virtual void onReceiveUniversalStorePurchaseResult(const msg::msgs10607&) {}
    virtual void onReceiveUniversalStoreItemInfo(const msg::msgs10608&) {}

protected:
    ~DepotObserver() = default;
};

// Stores the player's items and sends the requests of the bag (背包). It also returns the amounts of currencies, which
// are stored in GamePlayer and other managers.
class DepotManager : public BaseModel<DepotObserver>, public Singleton<DepotManager> {
public:
    using ItemPtr = std::shared_ptr<BaseItemModel>;
    using ItemList = std::vector<ItemPtr>;
    using Order = std::function<bool(const BaseItemModel&, const BaseItemModel&)>;

    DepotManager();

    // --- counts
    // Returns the amount of a currency or the number of items in the first stack with this id. For tactics items, it
    // returns the number of copies that no hero wears; for equipment, always 0.
    int64_t getItemOrResCount(int itemId) const;
    int64_t getItemCount(int itemId) const;
    int64_t getHeroSpallCount(int heroId) const { return getItemCount(heroId + 10000); }
    // Returns how many fragments the next step needs: the next star if the player owns the hero or beast, otherwise the
    // hero, beast or item that the fragments make. 0: there is no next step.
    static int64_t getSpallNeed(int spallId);
    struct Enough {
        bool isEnough = false;
        // Error code for handleErrorCode() if gold or diamonds are missing; valid only if isEnough is false.
        std::string error;
        explicit operator bool() const { return isEnough; }
    };
    Enough isItemOrResEnough(int itemId, int64_t count) const;
    // True if the player has all items of a list. With showTip, a tip names the first item that is missing.
    bool getItemOrResEnought(const RewardList& costs, bool showTip = false) const;

    // --- search
    ItemPtr getItem(int itemId) const;        // the first item with this id, or null
    ItemPtr getItemByUid(int64_t uid) const;  // null if the item is no longer in the bag
    int64_t getUidByItemId(int itemId) const;
    ItemList getItemList(int itemId) const;
    ItemList getItemListByType(ItemCommonType type) const;
    // Returns the visible items of these types: usable items first, then by quality, the highest first.
    ItemList getItemListByTypeList(const std::vector<ItemCommonType>& types) const;
    ItemList getPropsItemList() const;
    ItemList getPropsItemListForInScription() const;
    ItemList getSpallItemList() const;
    ItemList getAnimalSpallItemList() const;

    // An item of the bag that passes a filter. The filter returns how many units of an item are available; 0 or less
    // excludes the item.
    struct Choice {
        ItemPtr item;
        int64_t free = 0;
        // Number of the unit in its stack; only set by getItemIdsListByFilter(), which returns each unit separately.
        int index = 0;
    };
    using Filter = std::function<int64_t(const BaseItemModel&)>;
    std::vector<Choice> getItemListByFilter(const Filter& freeUnits, Order order = nullptr) const;
    std::vector<Choice> getItemIdsListByFilter(const Filter& freeUnits, Order order = nullptr) const;

    // --- requests; sellItem(), useItem() and synthesizeSpall() show a tip if the request isn't possible
    void loadData();
    void sellItem(int64_t uid, int64_t count);
    void useItem(int64_t uid, int64_t count, int chosenId = 0);
    void synthesizeSpall(int64_t uid, int64_t count);
    void onBuyItemInUniversalStoreRequest(int storeType, int goodsIndex);
    void onGetUniversalStoreItemInfoRequest(int storeType);
    struct Unit {
        int64_t uid = 0, count = 1;
    };
    // Recycles items. Without an operation, all units are decomposed with one request. With an operation, each item
    // needs its own request. Only one batch can run at a time. If the server doesn't reply for 15 seconds, a new batch
    // can start.
    void onSellItemNewRequest(const std::vector<Unit>& units, std::optional<ItemOperation> operation = {});
    bool isRecycling() const;
    // Returns the price of the next rebirth in diamonds; 0 if it is free.
    int getRecycleCost(RecycleTargetType target, RecycleType type = RecycleType::kReborn) const;

private:
    ItemPtr makeModel(const msg::msgbagitem& record) const;
    void updateAloneCount();
    void endBatchStep(bool succeeded, size_t steps);

    void onGetBagData(const msg::msgs10600& push);
    void onGetBagDataChange(const msg::msgs10601& push);
    void onSellItemResp(const msg::msgs10602& reply);
    void onUseItemResp(const msg::msgs10603& reply);
    void onSynthesizeSpallResp(const msg::msgs10604& reply);
    void onRecieveWarmingReply(const msg::msgs10605& reply);
    void onSellItemNewReply(const msg::msgs10442& reply);
    void onSellItemsNewReply(const msg::msgs10606& reply);
    void onReceiveUniversalStoreItemsReply(const msg::msgs10607& reply);
    void onReceiveUniversalStoreItemInfoReply(const msg::msgs10608& reply);

    std::map<int64_t, ItemPtr> m_items;  // by uid
    std::map<int, int64_t> m_aloneNums;  // only for tactics items: copies that no hero wears, by item id
    int m_equipRebornNum = 0, m_fabaoRebornNum = 0;
    // Uids without a reply yet, in the order of the requests, and uids that succeeded.
    std::vector<int64_t> m_batch, m_succeeded;
    int64_t m_batchTime = 0;  // time of the last request or reply, in milliseconds
};
