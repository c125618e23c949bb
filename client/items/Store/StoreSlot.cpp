/*
 * Turns a slot's number and offer number into a complete offer, decides whether the player may see
 * or buy it, and starts the purchase. The slot is filled from the table that belongs to its shop,
 * which also gives it its conditions. Those store only a kind and a threshold; the player's
 * progress is read afresh from the managers on each check, so a slot unlocks without being read
 * again. A purchase passes through the same checks before the price is rounded and handed on.
 */
#include "Store/StoreSlot.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "Arena/ArenaManager.h"
#include "Item/ItemNodes.h"
#include "LegionBuildings/FamilyBuildManager.h"
#include "Match/MatchManager.h"
#include "Match/MatchTier.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "Store/BuyGoods.h"
#include "Store/StoreManager.h"
#include "shared/items/StoreTables.h"

namespace {

using Kind = StoreCondition::Kind;

// The value of kNone is 0, and so is the default threshold, so an empty condition counts as met in
// isMet().
int reached(Kind kind) {
    switch (kind) {
        case Kind::kPlayerLev: return GamePlayer::instance().getLevel();
        case Kind::kRankLev: return MatchManager::instance().getMaxRankLvInHistory();
        case Kind::kMingWangLv: return GamePlayer::instance().getMingWangLv();
        case Kind::kArenaRank: return ArenaManager::instance().getRankIndex();
        case Kind::kFamilyLevel: return FamilyBuildManager::instance().getBuildingLevel(FamilyBuildType::kYiShiTing);
        case Kind::kFamilySelfBuildLev:
            return static_cast<int>(FamilyBuildManager::instance().getPrerogativeValue(
                FamilyBuildType::kShangDian, FamilyPrerogativeType::kStoreContrbSlotNum));
        case Kind::kNone: break;
    }
    return 0;
}

// Returns the level at which the legion's shop building has this number of slots.
int shopLevelFor(int places) {
    // Climbs from level 1 and stops at the first level with enough slots. If levels 1 to 3 gave 3,
    // 4 and 6 slots, 5 places would need level 3. If no level has enough, the result is one above
    // the last row. The row is tested before it is read, which ends the loop safely there.
    int level = 1;
    Found<LegionBuildingConfig> row;
    while ((row = LegionBuildingConfig::of(FamilyBuildType::kShangDian, level)) &&
           row->getPrerogative(FamilyPrerogativeType::kStoreContrbSlotNum) < places)
        ++level;
    return level;
}

// getText() handles kNone and kRankLev before it comes here, so the default stands for
// kFamilyLevel.
const char* textKeyOf(Kind kind) {
    switch (kind) {
        case Kind::kPlayerLev: return "Store_lock_level";
        case Kind::kMingWangLv: return "Store_lock_prestige";
        case Kind::kArenaRank: return "Store_lock_arena";
        case Kind::kFamilySelfBuildLev: return "Store_lock_shop";
        default: return "Store_lock_hall";
    }
}

// --- reading the tables

template <class Row>
void readBaoge(StoreSlot& slot, Kind kind) {
    const auto row = Row::find(slot.id);
    if (!row) return;
    std::tie(slot.order, slot.itemId, slot.itemNum) = std::tie(row->id, row->item_id, row->count);
    std::tie(slot.costId, slot.cost, slot.discount) = std::tie(row->cost_id, row->cost_count, row->discount);
    slot.condition = {kind, row->cond_level};
}

template <class Row>
const Row* readFamily(StoreSlot& slot) {
    // The row is found by the order of the offer, while the condition below uses the number of the
    // slot. Both must therefore be set before readTable() runs.
    const auto row = Row::find(slot.order);
    if (!row) return nullptr;
    slot.maxBuyTimes = row->num;
    slot.isShared = row->common == 1;
    slot.condition = {Kind::kFamilySelfBuildLev, slot.id};
    return row;
}

}  // namespace

bool StoreCondition::isMet() const {
    const int has = reached(kind);
    // In the arena a smaller rank is better, so the comparison is reversed. With a value of 10,
    // rank 5 meets it and rank 11 doesn't; neither does a rank of 0 or below.
    return kind == Kind::kArenaRank ? has > 0 && has <= value : has >= value;
}

std::string StoreCondition::getText() const {
    if (kind == Kind::kNone) return {};
    if (kind == Kind::kRankLev) return Serialize::format("Store_lock_tier", MatchTier::nameOf(value));
    // The threshold of kFamilySelfBuildLev is a number of slots, so it is converted into the
    // building level that grants them.
    return Serialize::format(textKeyOf(kind), kind == Kind::kFamilySelfBuildLev ? shopLevelFor(value) : value);
}

std::string StoreCondition::getBuyText() const {
    return kind == Kind::kPlayerLev ? Serialize::format("Store_buy_level", value) : getText();
}

void StoreSlot::readTable() {
    switch (store) {
        case StoreType::kJianghunBaoge: readBaoge<JRareStoreConfig>(*this, Kind::kPlayerLev); break;
        case StoreType::kRankBaoge: readBaoge<OfficeStoreConfig>(*this, Kind::kRankLev); break;
        case StoreType::kMingWangBaoge: readBaoge<PrestigeConfig>(*this, Kind::kMingWangLv); break;
        case StoreType::kArena:
            if (const auto row = ArenaCommonShopConfig::find(id)) {
                std::tie(itemNum, costId, cost) = std::tie(row->item_num, row->price_id, row->price_num);
                maxBuyTimes = row->buy_times;
            }
            break;
        case StoreType::kArenaBaoge:
            if (const auto row = ArenaFirstShopConfig::find(id)) condition = {Kind::kArenaRank, row->need};
            break;
        case StoreType::kFamilyContribution: readFamily<ContributionShopConfig>(*this); break;
        case StoreType::kFamilyFight: readFamily<MilitaryShopConfig>(*this); break;
        case StoreType::kFamilyShare:
            if (const auto* row = readFamily<CommonShopConfig>(*this)) {
                costId = row->money_id;
                buyConditions = {{Kind::kPlayerLev, row->level}};
            }
            break;
        case StoreType::kFamilyLevel:
            if (const auto* row = readFamily<LevelShopConfig>(*this)) {
                // Drops the slot condition that readFamily() has just set: here the goods stay
                // visible, and only buying them is restricted.
                condition = {};
                position = row->position;
                // The hall comes first because getUnmetBuyCondition() reports the first failure,
                // which then selects the tip.
                buyConditions = {{Kind::kFamilyLevel, row->quality_type}, {Kind::kPlayerLev, row->level}};
            }
            break;
        default: break;
    }
    // A discount of 0 or less means full price. Without this, getPrice() would return 0 for such a
    // row.
    if (discount <= 0) discount = 10;
}

StoreCondition StoreSlot::getUnmetBuyCondition() const {
    const auto unmet = std::ranges::find_if_not(buyConditions, &StoreCondition::isMet);
    return unmet == buyConditions.end() ? StoreCondition() : *unmet;
}

bool StoreSlot::isSameOffer(const StoreSlot& other) const {
    const auto offer = [](const StoreSlot& slot) {
        // Compares the price to pay, not its parts: 100 at 10 tenths equals 200 at 5 tenths.
        // buyTimes is left out, so a purchase alone doesn't make it another offer.
        return std::tuple(slot.id, slot.order, slot.itemId, slot.itemNum, slot.costId, slot.getPrice());
    };
    return offer(*this) == offer(other);
}

// For the shared shop, this checks only the total number of purchases, not the conditions of the item.
bool StoreSlot::isBuyLocked() const {
    if (store != StoreType::kFamilyShare) return getUnmetBuyCondition().kind != Kind::kNone;
    const StoreBaseModel* shop = StoreManager::instance().getStoreBy(store);
    return shop && shop->getLeftBuyTimes() <= 0;
}

void StoreSlot::requestBuy() const {
    const auto tell = [](const std::string& text) { g_scene->showTips(text); };
    if (kindOf(store).group == StoreGroup::kFamily && !FamilyBuildManager::instance().isInNormalState())
        return tell(Serialize::text("Store_lacks_legion"));
    // Only a missing arena rank is explained with a tip; for other locked slots the tap does
    // nothing.
    if (isLocked()) {
        if (condition.kind == Kind::kArenaRank) tell(condition.getText());
        return;
    }
    if (isBuyLocked()) {
        // If the kind is kNone here, the lock came from the shared shop's total, so the last text
        // is about the purchases left.
        const Kind lacks = getUnmetBuyCondition().kind;
        return tell(Serialize::text(lacks == Kind::kPlayerLev     ? "Store_lacks_level"
                                    : lacks == Kind::kFamilyLevel ? "Store_lacks_hall"
                                                                  : "Store_lacks_times"));
    }
    // A discount can give a fraction, which is rounded up: 15 at 9 tenths is 13.5 and costs 14.
    const auto price = static_cast<int64_t>(std::ceil(getPrice()));
    if (!canPay({{costId, price}})) return;
    // Both callbacks hold a copy of the slot, so they don't depend on this object still existing.
    // The second looks the slot up again and accepts it only if it exists, isn't sold out and
    // still has the same offer.
    buyGoods(
        itemId, {costId, price}, [offer = *this] { StoreManager::instance().onBuyStoreItemRequest(offer); },
        [offer = *this] {
            const StoreSlot* now = StoreManager::instance().getSlot(offer.store, offer.id);
            return now && !now->isMaxTime() && now->isSameOffer(offer);
        });
}
