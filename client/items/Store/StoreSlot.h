#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Store/StoreTypes.h"

// What the player must have reached.
struct StoreCondition {
    enum class Kind {
        kNone,
        kPlayerLev,
        kRankLev,             // the highest tier of the ranked match
        kMingWangLv,          // prestige
        kArenaRank,           // the place there: this one or better
        kFamilyLevel,         // of the legion's council hall
        kFamilySelfBuildLev,  // open places in the legion's shops
    };
    Kind kind = Kind::kNone;
    int value = 0;

    bool isMet() const;
    std::string getText() const;     // on the goods that it locks
    std::string getBuyText() const;  // on goods that are there, but not for this player yet
};

// One place of a shop: what it sells, for what and how often.
struct StoreSlot {
    StoreType store = StoreType::kZhangong;
    int id = 0;     // its place in the shop
    int order = 0;  // what the server knows the goods by
    int itemId = 0;
    int64_t itemNum = 0;
    int costId = 0;
    int64_t cost = 0;       // without the discount
    int discount = 10;      // tenths of it that are paid
    int buyTimes = 0;       // so far
    int maxBuyTimes = 1;    // 0: as often as one likes
    int position = 0;       // where it stands among the others, if not at its place
    bool isShared = false;  // with the other members of the legion
    StoreCondition condition;
    std::vector<StoreCondition> buyConditions;

    // Completes what the server has told by the shop's own table.
    void readTable();

    double getPrice() const { return static_cast<double>(cost) * discount / 10; }
    bool isLocked() const { return !condition.isMet(); }
    bool isMaxTime() const { return maxBuyTimes > 0 && buyTimes >= maxBuyTimes; }
    int getLeftBuyTimes() const { return maxBuyTimes > buyTimes ? maxBuyTimes - buyTimes : 0; }
    StoreCondition getUnmetBuyCondition() const;  // the first one; kNone when all are met
    bool isBuyLocked() const;
    bool isSameOffer(const StoreSlot& other) const;

    // Buys it, or says why not. Diamonds are asked for first.
    void requestBuy() const;
};
