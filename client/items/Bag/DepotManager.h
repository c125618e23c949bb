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
#include "Item/ItemTables.h"
#include "RewardItem.h"
#include "proto/Bag.names.h"
#include "proto/hero2.names.h"

inline constexpr Event<> bag_changed{"bag_changed"};                   // whatever is in it; for dots
inline constexpr Event<> item_CZK_changed{"item_CZK_changed"};         // recharge cards and their ticket
inline constexpr Event<int64_t> item_zml_changed{"item_zml_changed"};  // recruit tokens: how many there are now

inline constexpr int kRecruitToken = 116;

enum class ItemOperation {
    kReborn = 98,
    kSell = 99
};

struct DepotObserver {
    virtual void loadData() {}                               // the whole bag is new
    virtual void itemUpdate(const RewardList& /*gains*/) {}  // something in it changed
    virtual void sellItem(const RewardList& /*proceeds*/) {}
    virtual void useItem(const RewardList& /*gains*/) {}
    virtual void synthesizeSpall(const RewardList& /*made*/) {}
    virtual void onRecieveWarming() {}
    // A batch of rebirths or decompositions is through: what succeeded of it, if anything did.
    virtual void onSellItemNew(const std::vector<int64_t>& /*uids*/) {}
    virtual void onReceiveUniversalStorePurchaseResult(const msg::msgs10607&) {}
    virtual void onReceiveUniversalStoreItemInfo(const msg::msgs10608&) {}

protected:
    ~DepotObserver() = default;
};

// What the player holds: the bag, and the currencies that stand on the player record.
class DepotManager : public BaseModel<DepotObserver>, public Singleton<DepotManager> {
public:
    using ItemPtr = std::shared_ptr<BaseItemModel>;
    using ItemList = std::vector<ItemPtr>;
    using Order = std::function<bool(const BaseItemModel&, const BaseItemModel&)>;

    DepotManager();

    // --- how much
    // Of bag items one stack counts, of tactics the copies that nobody wears, of currencies the player's amount.
    int64_t getItemOrResCount(int itemId) const;
    int64_t getItemCount(int itemId) const;
    int64_t getHeroSpallCount(int heroId) const { return getItemCount(heroId + 10000); }
    // Fragments of a kind that the next step takes: the next star of a hero who is there, else what they make. 0: none.
    static int64_t getSpallNeed(int spallId);
    struct Enough {
        bool isEnough = false;
        std::string error;  // the way out for gold and diamonds; to be read when there isn't enough
        explicit operator bool() const { return isEnough; }
    };
    Enough isItemOrResEnough(int itemId, int64_t count) const;
    // All of a list; with the flag the player is told the first that is short.
    bool getItemOrResEnought(const RewardList& costs, bool showTip = false) const;

    // --- which
    ItemPtr getItem(int itemId) const;        // the first of that id, null when there is none
    ItemPtr getItemByUid(int64_t uid) const;  // null when it is gone
    int64_t getUidByItemId(int itemId) const;
    ItemList getItemList(int itemId) const;
    ItemList getItemListByType(ItemCommonType type) const;
    // Those that the bag shows, in its order: first what can be used, then the best.
    ItemList getItemListByTypeList(const std::vector<ItemCommonType>& types) const;
    ItemList getPropsItemList() const;
    ItemList getPropsItemListForInScription() const;
    ItemList getSpallItemList() const;
    ItemList getAnimalSpallItemList() const;

    // What a slot can be filled with. The filter gives how many units are free, 0 or less for none.
    struct Choice {
        ItemPtr item;
        int64_t free = 0;
        int index = 0;  // of the unit in its stack, where each unit is a choice
    };
    using Filter = std::function<int64_t(const BaseItemModel&)>;
    std::vector<Choice> getItemListByFilter(const Filter& freeUnits, Order order = nullptr) const;
    std::vector<Choice> getItemIdsListByFilter(const Filter& freeUnits, Order order = nullptr) const;

    // --- requests; what can't be done is told at once
    void loadData();
    void sellItem(int64_t uid, int64_t count);
    void useItem(int64_t uid, int64_t count, int chosenId = 0);
    void synthesizeSpall(int64_t uid, int64_t count);
    void onBuyItemInUniversalStoreRequest(int storeType, int goodsIndex);
    void onGetUniversalStoreItemInfoRequest(int storeType);
    // Without an operation stacks and equipment are taken apart in one request, else each item has its own. One batch
    // runs at a time; one that the server leaves unanswered is forgotten.
    struct Unit {
        int64_t uid = 0, count = 1;
    };
    void onSellItemNewRequest(const std::vector<Unit>& units, std::optional<ItemOperation> operation = {});
    bool isRecycling() const;
    // The price of the next rebirth, in diamonds.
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
    std::map<int, int64_t> m_aloneNums;  // unworn copies of what never stacks, by item
    int m_equipRebornNum = 0, m_fabaoRebornNum = 0;
    std::vector<int64_t> m_batch, m_succeeded;  // uids that wait for their reply, in the order of sending
    int64_t m_batchTime = 0;                    // when it was sent or answered last
};
