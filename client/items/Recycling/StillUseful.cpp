#include "Recycling/StillUseful.h"

#include <algorithm>
#include <functional>

#include "Bag/ItemModel.h"
#include "Equip/EquipManager.h"
#include "Hero/HeroManager.h"
#include "LordEquip/LordEquipManager.h"
#include "Skills/PsvSkillSolt.h"
#include "Tactics/TacticsUtil.h"
#include "Treasures/FabaoManager.h"
#include "shared/lord/InscriptionTables.h"

namespace {

int64_t countStrongest(const std::function<bool(const Hero&)>& check) {
    return std::ranges::count_if(HeroManager::instance().getSaintInfo().getStrongestGroup(),
                                 [&check](const Hero* hero) { return check(*hero); });
}

// True if one of the strongest heroes should wear this equipment instead of his own, and the better free pieces aren't
// enough for all of them. For equipment that is still in fragments, the uid is 0.
bool isEquipUseful(int equipId, int strength, int64_t uid = 0) {
    const auto piece = EquipConfig::find(equipId);
    if (!piece) return false;
    const EquipManager& equips = EquipManager::instance();
    const auto betters = [&](int64_t otherUid) {
        const Equip* other = equips.getEquip(otherUid);
        return !other || std::pair(ItemUtil::getQuality(equipId), strength) >
                             std::pair(other->getQuality(), other->getStrengthLv());
    };
    const std::vector<int64_t> free = equips.getEquipUnWeared(piece->type);
    const auto place = std::ranges::find_if(free, [&](int64_t other) { return other == uid || betters(other); });
    return place - free.begin() <
           countStrongest([&](const Hero& hero) { return betters(hero.getEquipUid(piece->type)); });
}

bool isTreasureUseful(const BaseItemModel& item) {
    const FabaoManager& treasures = FabaoManager::instance();
    const auto rankOf = [&treasures](int64_t uid) {
        const Fabao* treasure = treasures.getFabao(uid);
        return treasure ? std::pair(ItemUtil::getQuality(treasure->getItemId()), treasure->getStarLevel())
                        : std::pair(0, 0);
    };
    const auto rank = rankOf(item.getUid());
    const auto ahead = std::ranges::count_if(treasures.getAllUnequippedFabaoItemList(), [&](const auto& other) {
        return std::pair(rankOf(other->getUid()), -other->getUid()) > std::pair(rank, -item.getUid());
    });
    return ahead < countStrongest([&](const Hero& hero) { return rank > rankOf(hero.getFabaoUid()); });
}

bool isCardUseful(const TacticsItemModel& card) {
    const auto isAhead = [&card](const auto& item) {
        const auto& other = static_cast<const TacticsItemModel&>(*item);
        if (other.isWear() || other.getTacticsType() != card.getTacticsType()) return false;
        return other.getId() == card.getId() ? other.getUid() < card.getUid() : &card.compareTactics(&other) == &other;
    };
    return std::ranges::count_if(DepotManager::instance().getItemListByType(ItemCommonType::kTactics), isAhead) <
           countStrongest([&card](const Hero& hero) { return TacticsUtil::wants(hero, card); });
}

// The stars of a treasure cost copies of it, so a treasure with stars contains several copies. Returns how many copies
// of `item` are in `other`, or 0 if they are different items.
int64_t copiesIn(const BaseItemModel& other, const BaseItemModel& item) {
    const Fabao* treasure = FabaoManager::instance().getFabao(other.getUid());
    int64_t copies = other.getId() == item.getId();
    for (int star = 0; treasure && star < treasure->getStarLevel(); ++star) {
        const auto row = MagicWeaponStartConfig::of(other.getId(), star);
        copies *= 1 + (row ? row->cost : 0);
    }
    return copies;
}

int64_t copiesForNextStar(const BaseItemModel& worn, const BaseItemModel& item) {
    if (const Fabao* treasure = FabaoManager::instance().getFabao(worn.getUid())) {
        const auto row = MagicWeaponStartConfig::of(worn.getId(), treasure->getStarLevel());
        return row ? row->cost * copiesIn(worn, item) : 0;
    }
    int64_t copies = 0;
    const auto count = [&](const ItemPairs& cost) {
        for (const auto& [id, amount] : cost) copies += id == item.getId() ? amount : 0;
    };
    const auto* card = dynamic_cast<const TacticsItemModel*>(&worn);
    if (card && !card->isMaxStar()) count(card->getUpgradeStarCost());
    // Copies for the ascent (升阶) of equipment below blue quality aren't kept.
    const auto piece = worn.getQuality() >= Quality::kBlue ? EquipConfig::find(worn.getId()) : nullptr;
    if (piece) count(piece->max_times);
    return copies;
}

// True if worn items need this item for their next star or ascent, and the free items that come before it aren't
// enough. Treasures with more stars come first. For equipment, the largest need counts and not the sum.
bool feedsStar(const BaseItemModel& item) {
    int64_t wanted = 0, held = 0;
    for (const auto& other : DepotManager::instance().getItemListByType(item.getType())) {
        const int64_t copies = copiesIn(*other, item);
        if (other->isEquipped() || other->getEquipCardId() > 0) {
            const int64_t more = copiesForNextStar(*other, item);
            wanted = item.isEquip() ? std::max(wanted, more) : wanted + more;
        } else if (std::pair(copies, other->getUid()) > std::pair(copiesIn(item, item), item.getUid())) {
            held += copies;
        }
    }
    return wanted > held;
}

// True if the hero can still use fragments: for stars, for his awakening or to unlock a slot.
bool takesPieces(const Hero& hero) {
    if (hero.getStarPieces() > 0 || (hero.isAwaken() && !hero.isAwakeFull())) return true;
    for (const auto slotAt : {&Hero::getSoltByPos, &Hero::getRuneByPos}) {
        for (int pos = 1; const PsvSkillSolt* slot = (hero.*slotAt)(pos); ++pos) {
            if (!slot->isUnlock()) return true;
        }
    }
    return false;
}

bool isSpallUseful(const SpallItemModel& spall) {
    if (spall.isEquipSpall()) return isEquipUseful(spall.getTargetId(), 0);
    const Hero* hero = HeroManager::instance().getHero(spall.getTargetId());
    return hero && takesPieces(*hero);
}

// True if the piece is better than what the lord wears in its position, and the bag contains neither a better piece
// with the same or a lower required level nor an older copy of the piece.
bool isLordEquipUseful(const BaseItemModel& item) {
    const LordEquipManager& equips = LordEquipManager::instance();
    const auto piece = LordEquipConfig::find(item.getId());
    const GameLordEquipPos* pos = piece ? equips.getPos(piece->solt_id) : nullptr;
    if (!pos || !isBetterPiece(*piece, pos->getEquipData())) return false;
    return std::ranges::none_of(equips.getAllEquipBagItem(pos->getPos()), [&](const auto& other) {
        const auto row = LordEquipConfig::find(other->getId());
        if (row == piece) return other->getUid() < item.getUid();
        return row->level <= piece->level && isBetterPiece(*row, piece);
    });
}

bool isInscriptionUseful(const BaseItemModel& stone) {
    return std::ranges::any_of(LordEquipManager::instance().getPositions(), [&stone](const auto& entry) {
        const GameLordEquipPos& pos = entry.second;
        const auto row = InscriptionConfig::of(pos.getPos(), stone.getQuality());
        if (!row || row->inscription_item != stone.getId() || pos.getEquipUid() == 0) return false;
        for (int slot = 1; pos.isSlotOpen(slot); ++slot) {
            const auto set = DepotManager::instance().getItemByUid(pos.getInscriptionKeyItem(slot));
            if (!set || set->getQuality() < stone.getQuality()) return true;
        }
        return false;
    });
}

}  // namespace

bool isStillUseful(const BaseItemModel& item) {
    switch (item.getType()) {
        case ItemCommonType::kEquip:
            return isEquipUseful(item.getId(), static_cast<const EquipItemModel&>(item).getStrengthLv(),
                                 item.getUid()) ||
                   feedsStar(item);
        case ItemCommonType::kFaBao: return isTreasureUseful(item) || feedsStar(item);
        case ItemCommonType::kSpall: return isSpallUseful(static_cast<const SpallItemModel&>(item));
        case ItemCommonType::kInscription: return isInscriptionUseful(item);
        case ItemCommonType::kTactics:
            return isCardUseful(static_cast<const TacticsItemModel&>(item)) || feedsStar(item);
        case ItemCommonType::kLordEquip: return isLordEquipUseful(item);
        default: return false;
    }
}
