#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "Item/ItemConfig.h"
#include "Item/ItemTables.h"
#include "Util/Text.h"
#include "proto/type2.names.h"

class Node;

// The finer kind of an item.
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

// Where an item can be used; below kNone it isn't shown in the bag either.
enum class ItemUsageType {
    kNone = 0,
    kInTerritory = 1,
    kInWorld = 2,
    kInCity = 3,
    kInvisible = 4,
    kInEverywhere = 9,
    kUnknown = 10
};

// What the item table says of an id. Ids without a row are shown as they can be.
namespace ItemUtil {

ItemCommonType getType(int itemId);
const std::string& getName(int itemId);
const std::string& getComment(int itemId);
const std::string& getItemGetWays(int itemId);
int getPrice(int itemId);
int getPriceMoneyType(int itemId);     // the currency it is sold for; 0: it can't be sold
int getQuality(int itemId);            // 1 to 8
std::string getIconImage(int itemId);  // empty for ids of 0 and below
inline std::string getPriceImage(int itemId) { return getIconImage(getPriceMoneyType(itemId)); }
// The frame; a node gets or loses the glow of the highest qualities. A hero may have another one than his kind.
std::string getQualityImage(int itemId, Node* frame = nullptr, int quality = 0);

const ItemPairs* getTargetInfo(int itemId);   // what a fragment turns into
const ItemPairs* getTargetCost(int itemId);   // and what that takes
const ItemPairs* getPackageList(int itemId);  // what a pack lets the player choose from

constexpr bool isPlan(int id) { return id > 2000 && id < 3000; }
constexpr bool isPassiveSkill(int id) { return id > 60000 && id < 60999; }
constexpr bool isAnimalSpall(int id) { return id > 101000 && id < 102000; }
constexpr bool isInscriptionBooks(int id) { return id > 1100 && id < 1110; }
constexpr bool isRefinement(int id) { return id > 92100 && id < 93300; }

bool isItemVisible(int itemId);
struct Usage {
    bool canUse = false;
    std::span<const int> places;  // kUnknown alone for what is no prop
};
Usage canUsed(int itemId);
std::optional<ItemType> getItemCategory(int itemId);
int getItemIdByMoneyType(int moneyType);  // 0: none

inline std::string formatItemCount(int64_t count) { return Text::formatCount(count); }
// Shortened only above a maximum.
std::string customFormatCount(int64_t count, int64_t maximum);

}  // namespace ItemUtil
