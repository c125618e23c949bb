#pragma once

#include <string_view>

// The shops, with the numbers that the messages use. Some shops aren't among them, for example those of the peak arena
// and the tournament.
enum class StoreType {
    kFabao = 1,                // 精炼石特惠: refinement stones for treasures, see GeneralStorePanel
    kJianghun = 10,            // 将魂商店; the player pays with souls of heroes
    kZhangong = 11,            // 战功商店; the player pays with battle merit
    kJifen = 12,               // 积分商店; the player pays with skill scrolls or diamonds
    kAnimalShop = 13,          // 神兽商店; the player pays with souls of beasts
    kJianghunMystery = 20,     // replaces kJianghun for a while
    kZhangongMystery = 21,     // replaces kZhangong for a while
    kJifenMystery = 22,        // replaces kJifen for a while
    kAnimalMystery = 23,       // replaces kAnimalShop for a while
    kJianghunBaoge = 24,       // 宝阁: the lord's level unlocks its items
    kRankBaoge = 25,           // 官运: the tier in ranked matches unlocks its items
    kMingWangBaoge = 26,       // 名望: the fame level unlocks its items
    kArena = 27,               // 竞技商店; the player pays with coins of the arena
    kArenaBaoge = 28,          // 竞技宝阁: its items require an arena rank
    kFamilyContribution = 29,  // 贡献商店 of the legion
    kFamilyShare = 30,         // 共享商店: all members of the legion share the stock
    kFamilyLevel = 31,         // 等级商店 of the legion: its items require a level of the council hall
    kFamilyFight = 32,         // 军功商店 of the legion
    kFamilyFunds = 33,         // not in use
    kHeroEquipShop = 34,       // 主公装备: equipment of the lord
    kBattlefieldShop = 35      // 遗迹商店 of the expedition; the player pays with its coins
};

// Allowed purchases per day in the shared shop of a legion (共享商店), for all members and all items together.
inline constexpr int kStoreShareTotalBuyTime = 10;

// The shops of a group have similar pages. Each shop of the arena and of the legion has its own messages. In the other
// groups, all shops of a group use the same messages.
enum class StoreGroup {
    kOther,
    kCommon,   // items are replaced after a period, or when the player refreshes them
    kMystery,  // a merchant who replaces a common shop for a while
    kBaoge,    // pavilions, whose items never change and are unlocked one after another
    kArenaShop,
    kFamily,    // shops of the legion
    kHeroEquip  // the lord's equipment; the client reads its items from a table
};

// The properties of a shop.
struct StoreKind {
    StoreType type = StoreType::kFabao;
    std::string_view name;  // used in text keys, and to open a tab of StoreMainPanel
    StoreGroup group = StoreGroup::kOther;
    int currency = 0;  // the currency that StoreMainPanel shows beside the diamonds; 0: none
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

struct StoreRefresh {
    int price = 0, favour = 0;
};
// Returns the price of the next refresh in diamonds and the favour that it gives. `paid` is the number of paid
// refreshes today.
StoreRefresh refreshOf(StoreType type, int paid);

// Returns the shop with this StoreKind::name, or kZhangong for an unknown name.
StoreType storeByName(std::string_view name);
