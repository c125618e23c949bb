#pragma once

#include <string_view>

// Every shop of the game, by its number at the server.
enum class StoreType {
    kFabao = 1,  // a type of the universal store
    kJianghun = 10,
    kZhangong = 11,
    kJifen = 12,
    kAnimalShop = 13,
    kJianghunMystery = 20,
    kZhangongMystery = 21,
    kJifenMystery = 22,
    kAnimalMystery = 23,
    kJianghunBaoge = 24,
    kRankBaoge = 25,
    kMingWangBaoge = 26,
    kArena = 27,
    kArenaBaoge = 28,
    kFamilyContribution = 29,
    kFamilyShare = 30,
    kFamilyLevel = 31,
    kFamilyFight = 32,
    kFamilyFunds = 33,
    kHeroEquipShop = 34,
    kBattlefieldShop = 35
};

inline constexpr int kStoreShareTotalBuyTime = 10;  // of the shop that all members of a legion share

// Shops that the player sees, and the server answers, in the same way.
enum class StoreGroup {
    kOther,
    kCommon,   // goods that are renewed by time, or for a token or diamonds
    kMystery,  // a merchant who takes the place of a common shop for a while
    kBaoge,    // pavilions, whose goods never change and are opened one after another
    kArenaShop,
    kFamily,    // a legion's
    kHeroEquip  // the lord's equipment, listed by the client
};

// What the shops differ in.
struct StoreKind {
    StoreType type = StoreType::kFabao;
    std::string_view name;  // as tables and other screens call it
    StoreGroup group = StoreGroup::kOther;
    int currency = 0;  // that all its goods take; 0: they differ
    bool showsGold = false;
    int token = 0;             // an item for which there are other goods
    StoreType mystery = type;  // the mystery shop that may take its place

    // The favour at which the mystery shop opens, for a lord of a level and for the next band of levels.
    struct Limits {
        int now = 0, next = 0;
    };
    Limits (*limits)(int level) = nullptr;
};
const StoreKind& kindOf(StoreType type);

// What other goods take in diamonds when so many paid refreshes were made today, and the favour that they win.
struct StoreRefresh {
    int price = 0, favour = 0;
};
StoreRefresh refreshOf(StoreType type, int paid);

// The shop that other screens call by this name; none: the first one that a player sees.
StoreType storeByName(std::string_view name);
