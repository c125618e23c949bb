/*
 * Answers questions about items from the configuration tables registered here: texts, quality,
 * pictures, category and use. Most lookups go through rowOf, which supplies an empty row for an
 * unknown id, so callers needn't check first. The getters for targets and packages return null
 * instead if there is no row. getItemCategory builds on getType and, for fragments, on the item
 * that they turn into.
 */
#include "Item/ItemUtil.h"

#include "Metadatas/Table.h"
#include "Util/NodeUtil.h"
#include "platform/Log.h"
#include "proto/type2.pb.h"

REGISTER_TABLE(ItemConfig);
REGISTER_TABLE(TargetConfig);
REGISTER_TABLE(OptionConfig);
REGISTER_TABLE(DropConfig);
REGISTER_TABLE(ItemReturnConfig);
REGISTER_TABLE(AttributeLibraryConfig);
REGISTER_TABLE(BoxSlotConfig);
REGISTER_TABLE(TacticsConfig);
REGISTER_TABLE(RecoveryConfig);

namespace {
const ItemConfig& rowOf(int itemId) {
    // The empty row is static because getName, getComment and getItemGetWays return references
    // into the row, which must outlive the call.
    static const ItemConfig none;
    const auto row = ItemConfig::find(itemId);
    return row ? *row : none;
}
}  // namespace

ItemCommonType ItemUtil::getType(int itemId) {
    // Id 0 stands for no item and isn't logged. An unknown id is logged and then gets the type of
    // the empty row.
    if (itemId != 0 && !ItemConfig::find(itemId)) logLine(std::to_string(itemId) + "道具不存在");
    return rowOf(itemId).itype;
}
const std::string& ItemUtil::getName(int itemId) { return rowOf(itemId).name; }
const std::string& ItemUtil::getComment(int itemId) { return rowOf(itemId).comment; }
const std::string& ItemUtil::getItemGetWays(int itemId) { return rowOf(itemId).get_way; }
int ItemUtil::getPrice(int itemId) { return rowOf(itemId).price; }
int ItemUtil::getPriceMoneyType(int itemId) { return rowOf(itemId).mtype; }
int ItemUtil::getQuality(int itemId) { return rowOf(itemId).quality; }

std::string ItemUtil::getIconImage(int itemId) {
    if (itemId <= 0) return {};
    const auto row = ItemConfig::find(itemId);
    // Without a row, the id itself serves as the icon number: an unknown 1234 gives
    // "Icons/Item/1234.png".
    return "Icons/Item/" + std::to_string(row ? row->icon : itemId) + ".png";
}

std::string ItemUtil::getQualityImage(int itemId, Node* frame, int quality) {
    constexpr int kYellow = 7;
    constexpr const char* kGlow = "bgEffect";
    if (itemId == 0) return "MenuScene/zbkong.png";
    if (quality == 0) quality = getQuality(itemId);
    if (frame) {
        // The same frame can be used for one item after another. Without this removal, glows would
        // pile up, or one would stay behind an item of low quality.
        if (Node* old = frame->getChildByName(kGlow)) old->removeFromParent();
        if (quality >= kYellow) {
            const Size size = frame->getContentSize();
            auto& glow = frame->add(createEffect("ItemnbBig", {.isLoop = true}));
            glow.setName(kGlow);
            glow.setPosition(size.width / 2, size.height / 2 + 10);
        }
    }
    const bool isTreasure = getType(itemId) == ItemCommonType::kFaBao;
    return (isTreasure ? "MenuScene/itemfabao" : "MenuScene/itemQuality") + std::to_string(quality) + ".png";
}

const ItemPairs* ItemUtil::getTargetInfo(int itemId) {
    const auto row = TargetConfig::find(itemId);
    return row ? &row->target : nullptr;
}
const ItemPairs* ItemUtil::getTargetCost(int itemId) {
    const auto row = TargetConfig::find(itemId);
    return row ? &row->need : nullptr;
}
const ItemPairs* ItemUtil::getPackageList(int itemId) {
    const auto row = OptionConfig::find(itemId);
    return row ? &row->reward : nullptr;
}

bool ItemUtil::isItemVisible(int itemId) {
    const auto& places = rowOf(itemId).is_use;
    // Only the first entry decides. An item without entries is visible, and so is one with kNone,
    // although canUsed refuses the latter.
    return places.empty() || places.front() >= static_cast<int>(ItemUsageType::kNone);
}

ItemUtil::Usage ItemUtil::canUsed(int itemId) {
    static constexpr int kNowhere = static_cast<int>(ItemUsageType::kNone),
                         kUnknown[] = {static_cast<int>(ItemUsageType::kUnknown)};
    const ItemConfig& row = rowOf(itemId);
    // Only props and prop packs can be used at all. Other types are refused whatever their
    // `is_use` says.
    if (row.itype != ItemCommonType::kProps && row.itype != ItemCommonType::kPropPack) return {false, kUnknown};
    const auto& places = row.is_use;
    return {places.empty() || (places.front() > kNowhere && places.front() != kUnknown[0]), places};
}

std::optional<ItemType> ItemUtil::getItemCategory(int itemId) {
    switch (getType(itemId)) {
        case ItemCommonType::kGameRes: return ItemType::kGameRes;
        case ItemCommonType::kEquip: return ItemType::kEquip;
        case ItemCommonType::kFaBao: return ItemType::kFaBao;
        case ItemCommonType::kHero: return ItemType::kHero;
        case ItemCommonType::kProps:
        case ItemCommonType::kPropPack:
            // The order matters if an item passes both tests: a plan comes before a passive skill.
            return isPlan(itemId) ? ItemType::kPlan : isPassiveSkill(itemId) ? ItemType::kPsvSkill : ItemType::kProps;
        case ItemCommonType::kSpall: {
            const ItemPairs* target = getTargetInfo(itemId);
            // A fragment without a target counts as an ordinary prop. So kHeroSpall guarantees a
            // target with at least one entry, and ItemPicture::of relies on this when it reads the
            // first one unchecked.
            if (!target || target->empty()) return ItemType::kProps;
            const ItemCommonType made = getType(target->front().first);
            return made == ItemCommonType::kEquip  ? ItemType::kEquipSpall
                   : made == ItemCommonType::kHero ? ItemType::kHeroSpall
                                                   : ItemType::kPropsSpall;
        }
        // Types without a case, for example kLordEquip and kTactics, have no category, so callers
        // must expect an empty result.
        default: return std::nullopt;
    }
}

int ItemUtil::getItemIdByMoneyType(int moneyType) {
    switch (moneyType) {
        case 5: return 103;
        case 8:
        case 9: return ItemId::kGold;
        case 10: return ItemId::kDiamond;
        case 12: return 107;
        case 13: return 110;
        case 26: return 176;
        case 35: return 302;
        // The result 0 means no item: showItemIcon, for example, hides its sprite for it.
        default: logLine("invalid money_type:" + std::to_string(moneyType)); return 0;
    }
}

std::string ItemUtil::getLackError(int itemId) {
    return itemId == ItemId::kGold ? "goldLack" : itemId == ItemId::kDiamond ? "diamondLack" : "";
}

std::string ItemUtil::customFormatCount(int64_t count, int64_t maximum) {
    constexpr int64_t kTenThousand = 10000;
    // The maximum itself is still written in full: with 100000, a count of 100000 stays in digits
    // and 100001 goes to formatItemCount. A maximum below 10000 turns shortening off, so 50000
    // with a maximum of 500 gives "50000".
    return count > maximum && maximum >= kTenThousand ? formatItemCount(count) : std::to_string(count);
}
