#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "Util/Text.h"
#include "proto/type2.names.h"
#include "shared/items/ItemConfig.h"
#include "shared/items/ItemIds.h"
#include "shared/items/ItemTables.h"

class Node;

// The kinds of items that getItemCategory() returns.
enum class ItemType {
    kGameRes = 1,
    kProps = 2,
    kHero = 3,
    kHeroSpall = 4,
    kEquipSpall = 5,
    kEquip = 6,
    kPropsSpall = 7,
    kPlan = 8,
    kPsvSkill = 9,
    kFaBao = 10
};

// Where an item can be used. Props with a value below kNone are hidden in the bag.
enum class ItemUsageType {
    kNone = 0,
    kInTerritory = 1,
    kInWorld = 2,
    kInCity = 3,
    kInvisible = 4,
    kInEverywhere = 9,
    kUnknown = 10
};

// Functions for item ids. They also accept ids that the item table doesn't contain.
namespace ItemUtil {

ItemCommonType getType(int itemId);
const std::string& getName(int itemId);
const std::string& getComment(int itemId);
const std::string& getItemGetWays(int itemId);
int getPrice(int itemId);
int getPriceMoneyType(int itemId);     // item id of the currency or material of getPrice(); 0: can't be sold
int getQuality(int itemId);            // 1 to 8
std::string getIconImage(int itemId);  // empty if the id is 0 or negative
inline std::string getPriceImage(int itemId) { return getIconImage(getPriceMoneyType(itemId)); }
// Returns the picture of the quality frame. If `frame` is given, it also gets the glow of the highest qualities, or
// loses it. `quality` replaces the table's value, for upgraded heroes.
std::string getQualityImage(int itemId, Node* frame = nullptr, int quality = 0);

const ItemPairs* getTargetInfo(int itemId);   // what the player can make from a fragment
const ItemPairs* getTargetCost(int itemId);   // how many fragments this takes
const ItemPairs* getPackageList(int itemId);  // the items from which the player chooses one

bool isItemVisible(int itemId);
struct Usage {
    bool canUse = false;
    // Where the item can be used; contains only kUnknown if the item isn't a prop or a pack.
    std::span<const int> places;
};
Usage canUsed(int itemId);
std::optional<ItemType> getItemCategory(int itemId);
int getItemIdByMoneyType(int moneyType);  // returns 0 if there is no such currency
// Returns the error code for handleErrorCode() if the player has too little of the item; "" except for gold and
// diamonds.
std::string getLackError(int itemId);

inline std::string formatItemCount(int64_t count) { return Text::formatCount(count); }
// Shortens the number if it is greater than `maximum`. With a `maximum` below 10000, the number is never shortened.
std::string customFormatCount(int64_t count, int64_t maximum);

}  // namespace ItemUtil
