#pragma once

#include <string_view>

// All shops, with the numbers that the messages use.
enum class StoreType {
    kFabao = 1,                // a small shop, see GeneralStorePanel
    kJianghun = 10,            // 将魂商店, for the souls of heroes
    kZhangong = 11,            // 战功商店, for battle merit
    kJifen = 12,               // 积分商店, for skill scrolls
    kAnimalShop = 13,          // 神兽商店, for the souls of beasts
    kJianghunMystery = 20,     // replaces kJianghun for a while
    kZhangongMystery = 21,     // replaces kZhangong for a while
    kJifenMystery = 22,        // replaces kJifen for a while
    kAnimalMystery = 23,       // replaces kAnimalShop for a while
    kJianghunBaoge = 24,       // 宝阁: the lord's level unlocks its items
    kRankBaoge = 25,           // 官运: the tier in ranked matches unlocks its items
    kMingWangBaoge = 26,       // 名望: the fame level unlocks its items
    kArena = 27,               // 竞技商店, for coins of the arena
    kArenaBaoge = 28,          // 竞技宝阁: some items require an arena rank
    kFamilyContribution = 29,  // 贡献商店 of the legion
    kFamilyShare = 30,         // 共享商店: all members of the legion share the stock
    kFamilyLevel = 31,         // shop of the legion whose items require a level of the council hall
    kFamilyFight = 32,         // 军功商店 of the legion
    kFamilyFunds = 33,         // not in use
    kHeroEquipShop = 34,       // 主公装备: equipment of the lord
    kBattlefieldShop = 35      // 战场商店, for coins from expeditions
};

// Allowed purchases in the shared shop of a legion (共享商店), for all its items together.
inline constexpr int kStoreShareTotalBuyTime = 10;

// The shops of a group have similar pages. The shops of the arena and of the legion have their own messages; the shops
// of any other group use the same ones.
enum class StoreGroup {
    kOther,
    kCommon,   // items are replaced after a period, or for a token or diamonds
    kMystery,  // a merchant who replaces a common shop for a while
    kBaoge,    // pavilions, whose items never change and are unlocked one after another
    kArenaShop,
    kFamily,    // shops of the legion
    kHeroEquip  // the lord's equipment; the client reads its items from a table
};

// The properties of a shop.
struct StoreKind {
    StoreType type = StoreType::kFabao;
    std::string_view name;  // used in tables, text keys and Args of other dialogs
    StoreGroup group = StoreGroup::kOther;
    int currency = 0;  // the currency of all its items; 0: they have different currencies
    bool showsGold = false;
    int token = 0;             // the item that pays for a refresh
    StoreType mystery = type;  // the mystery shop that can replace this shop; `type` if there is none

    // The favour (好感度) that opens the mystery shop, for the current lord level and for the next range of levels.
    struct Limits {
        int now = 0, next = 0;
    };
    Limits (*limits)(int level) = nullptr;
};
const StoreKind& kindOf(StoreType type);

// Returns the price of the next refresh in diamonds and the favour that it gives. `paid` is the number of paid
// refreshes today.
struct StoreRefresh {
    int price = 0, favour = 0;
};
StoreRefresh refreshOf(StoreType type, int paid);

// Returns the shop with this StoreKind::name, or kZhangong for an unknown name.
StoreType storeByName(std::string_view name);
