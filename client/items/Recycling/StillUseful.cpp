#include "Recycling/StillUseful.h"

#include <algorithm>

#include "Bag/ItemModel.h"
#include "Equip/EquipManager.h"
#include "Hero/HeroManager.h"
#include "Hero/HeroSteps.h"
#include "LordEquip/InscriptionTables.h"
#include "LordEquip/LordEquipManager.h"
#include "Skills/PsvSkillSolt.h"
#include "Tactics/TacticsUtil.h"
#include "Treasures/FabaoManager.h"

namespace {

// The same for whole pieces and for those that fragments make.
bool betters(int quality, int strength, const Equip* worn) {
    return !worn || std::pair(quality, strength) > std::pair(worn->getQuality(), worn->getStrengthLv());
}

bool isEquipUseful(int equipId, int strength) {
    const EquipConfig* piece = EquipConfig::find(equipId);
    return piece && HeroSteps::isAnyStrongest([=](const Hero& hero) {
               return betters(ItemUtil::getQuality(equipId), strength,
                              EquipManager::instance().getEquip(hero.getEquipUid(piece->type)));
           });
}

bool isTreasureUseful(const BaseItemModel& item) {
    const FabaoManager& treasures = FabaoManager::instance();
    const auto rankOf = [](const Fabao* treasure) {
        return treasure ? std::pair(ItemUtil::getQuality(treasure->getItemId()), treasure->getStarLevel())
                        : std::pair(0, 0);
    };
    return HeroSteps::isAnyStrongest([&](const Hero& hero) {
        return rankOf(treasures.getFabao(item.getUid())) > rankOf(treasures.getFabao(hero.getFabaoUid()));
    });
}

// For his stars, of which he has none before he comes, for his awakening and for his slots.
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

bool isInscriptionUseful(const BaseItemModel& stone) {
    return std::ranges::any_of(LordEquipManager::instance().getPositions(), [&stone](const auto& entry) {
        const GameLordEquipPos& pos = entry.second;
        const InscriptionConfig* row = InscriptionConfig::of(pos.getPos(), stone.getQuality());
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
            return isEquipUseful(item.getId(), static_cast<const EquipItemModel&>(item).getStrengthLv());
        case ItemCommonType::kFaBao: return isTreasureUseful(item);
        case ItemCommonType::kSpall: return isSpallUseful(static_cast<const SpallItemModel&>(item));
        case ItemCommonType::kInscription: return isInscriptionUseful(item);
        case ItemCommonType::kTactics:
            return HeroSteps::isAnyStrongest([&item](const Hero& hero) {
                return TacticsUtil::wants(hero, static_cast<const TacticsItemModel&>(item));
            });
        case ItemCommonType::kLordEquip: {
            const LordEquipConfig* piece = LordEquipConfig::find(item.getId());
            const GameLordEquipPos* pos = piece ? LordEquipManager::instance().getPos(piece->solt_id) : nullptr;
            return pos && isBetterPiece(*piece, pos->getEquipData());
        }
        default: return false;
    }
}
