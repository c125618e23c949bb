/*
 * Works out the short text that tells the player that an offered item is of less use to them
 * because of what they already have. Both text functions first ask becomesFragments(), which
 * covers heroes, beasts and packs of heroes, and differ in the text for that case alone. For other
 * items getOwnedWarning() passes on the result of getOwnedMark(), so a new kind of mark added
 * there appears in both.
 */
#include "Bag/OwnedNote.h"

#include <algorithm>

#include "Bag/DepotManager.h"
#include "Beasts/GodBeastManager.h"
#include "Hero/HeroManager.h"
#include "Item/ItemUtil.h"
#include "LordEquip/LordEquipManager.h"
#include "Serialize.h"
#include "Skills/HeroPsvSkill.h"
#include "platform/Label.h"

// True for a pack that contains only heroes whom the player has.
static bool bringsOnlyOwnedHeroes(int packId) {
    // all_of() is true for an empty range, so without the first test a pack with no entries would
    // count as owned. std::get<0> reads the id from both the pairs of a choice list and the
    // triples of a drop pool.
    const auto areOwned = [](const auto& entries) {
        return !entries.empty() && std::ranges::all_of(entries, [](const auto& entry) {
            return HeroManager::instance().isGotHero(std::get<0>(entry));
        });
    };
    // A choice list decides the matter by itself; the drop pool is looked at if there is no such
    // list.
    if (const ItemPairs* options = ItemUtil::getPackageList(packId)) return areOwned(*options);
    const auto item = ItemConfig::find(packId);
    const auto drop = item ? DropConfig::find(item->drop_id) : nullptr;
    return drop && areOwned(drop->dropInfo);
}

static bool becomesFragments(int itemId) {
    return HeroManager::instance().isGotHero(itemId) || GodBeastManager::instance().isHaveBeast(itemId) ||
           bringsOnlyOwnedHeroes(itemId);
}

std::string getOwnedWarning(int itemId) {
    return becomesFragments(itemId) ? Serialize::text("Recruit_isGot") : getOwnedMark(itemId);
}

std::string getOwnedMark(int itemId) {
    if (becomesFragments(itemId)) return Serialize::text("Recruit_becomesFragments");
    const HeroPsvSkill* book = ItemUtil::isPassiveSkill(itemId) ? HeroManager::instance().getPsvSkill(itemId) : nullptr;
    // With a limit of 3 heroes, the mark appears once getHeroCount() reaches 3.
    if (book && book->getHeroCount() >= book->getMaxCanEquipNum()) return Serialize::text("PsvSkill_isLearned");
    const auto item = DepotManager::instance().getItem(itemId);
    if (!item || item->getType() != ItemCommonType::kLordEquip) return "";
    return Serialize::text(LordEquipManager::instance().isWorn(item->getUid()) ? "LordEquip_worn"
                                                                               : "depot_MainUI_owned");
}

void showOwned(Node& band, const std::string& note) {
    band.setVisible(!note.empty());
    band.need<Label>("text").setString(note);
}
