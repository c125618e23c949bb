#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "shared/items/StoreTypes.h"

// A condition that the player must meet before he can see or buy an item.
struct StoreCondition {
    enum class Kind {
        kNone,
        kPlayerLev,
        kRankLev,             // best tier so far in the ranked match
        kMingWangLv,          // fame level (名望)
        kArenaRank,           // worst allowed rank in the arena
        kFamilyLevel,         // level of the legion's council hall (议事厅)
        kFamilySelfBuildLev,  // number of slots that the legion's shop building unlocks
    };
    Kind kind = Kind::kNone;
    int value = 0;

    bool isMet() const;
    std::string getText() const;  // text on a locked item, for example "君主20级解锁"
    // Text on an item that is visible, but can't be bought yet, for example "君主20级可购买".
    std::string getBuyText() const;
};

// A slot of a shop: the item, its price and how often the player can buy it.
struct StoreSlot {
    StoreType store = StoreType::kZhangong;
    int id = 0;     // number of the slot in its shop
    int order = 0;  // number of the offer, which some purchase requests contain
    int itemId = 0;
    int64_t itemNum = 0;
    int costId = 0;
    int64_t cost = 0;       // full price
    int discount = 10;      // the price to pay, in tenths of the full price
    int buyTimes = 0;       // purchases that count towards maxBuyTimes
    int maxBuyTimes = 1;    // 0: unlimited
    int position = 0;       // sorts the list of the level shop; 0 in all other shops
    bool isShared = false;  // all members of the legion buy from the same stock
    StoreCondition condition;
    std::vector<StoreCondition> buyConditions;

    // Adds the values from the shop's table that the server doesn't send.
    void readTable();

    double getPrice() const { return static_cast<double>(cost) * discount / 10; }
    bool isLocked() const { return !condition.isMet(); }
    bool isMaxTime() const { return maxBuyTimes > 0 && buyTimes >= maxBuyTimes; }
    int getLeftBuyTimes() const { return maxBuyTimes > buyTimes ? maxBuyTimes - buyTimes : 0; }
    // Returns the first of the buyConditions that isn't met; its kind is kNone if all are met.
    StoreCondition getUnmetBuyCondition() const;
    bool isBuyLocked() const;
    bool isSameOffer(const StoreSlot& other) const;

    // Sends the purchase. If it isn't possible, most reasons are shown as a tip. A price in diamonds needs a
    // confirmation.
    void requestBuy() const;
};
