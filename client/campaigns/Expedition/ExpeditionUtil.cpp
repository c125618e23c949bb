/*
 * Works out on whom the items of the expedition can be used, why an item can't be used, and which
 * heroes meet the conditions of an event. The item methods build on getTargets(), which reads the
 * slots and the current chapter from ExpeditionManager on each call. Nothing is cached here, so
 * the results hold for the state at the time of the call.
 */
#include "Expedition/ExpeditionUtil.h"

#include <algorithm>

#include "Bag/DepotManager.h"
#include "Expedition/ExpeditionManager.h"
#include "Hero/HeroManager.h"
#include "Metadatas/ArgConfig.h"
#include "Serialize.h"

ExpeditionTarget::ExpeditionTarget(const ExpeditionHeroSlot& slot)
    : id(slot.getHeroUid()), heroId(slot.getImageId()), hp(slot.getHp()) {}
// hp stays empty for a guard. ExpeditionTarget::isSame() relies on this to tell a guard from a
// hero with the same id.
ExpeditionTarget::ExpeditionTarget(const ExpeditionMonster& monster)
    : id(monster.getId()), heroId(monster.getImageId()) {}

// ---------------------------------------------------------------- the items

std::vector<ExpeditionTarget> ExpeditionItem::getTargets() const {
    const ExpeditionManager& manager = ExpeditionManager::instance();
    std::vector<ExpeditionTarget> targets;
    if (type == ExpItemType::kExcalibur) {
        if (!manager.getCurChapter()) return targets;
        for (const ExpeditionMonster* guard : manager.getCurChapter()->getLevelList()) targets.emplace_back(*guard);
    } else if (hasTarget()) {
        for (const ExpeditionHeroSlot& slot : manager.getSlotList()) {
            // Excalibur was handled above and the wings have no target, so an item other than the
            // cross is the potion here.
            if (type == ExpItemType::kCross ? slot.isDead() : slot.isInjured()) targets.emplace_back(slot);
        }
    }
    return targets;
}

std::string ExpeditionItem::getRefusal() const {
    const ExpeditionManager& manager = ExpeditionManager::instance();
    const char* reason = nullptr;
    switch (type) {
        case ExpItemType::kCross: reason = getTargets().empty() ? "Expedition_nobodyFallen" : nullptr; break;
        case ExpItemType::kHpPotion:
            // If nobody is injured, the text depends on whether any hero has soldiers left at all.
            if (getTargets().empty())
                reason = ExpeditionUtil::filterAlive(manager.getSlotList()).empty() ? "Expedition_allFallen"
                                                                                    : "Expedition_nobodyInjured";
            break;
        case ExpItemType::kExcalibur: break;
        case ExpItemType::kWings:
            // Without a current chapter there is no refusal; the text is for a chapter that has no
            // next one.
            reason =
                manager.getCurChapter() && !manager.getCurChapter()->hasNext() ? "Expedition_lastChapter" : nullptr;
            break;
    }
    return reason ? Serialize::text(reason) : "";
}

bool ExpeditionItem::isHelpful() const {
    const bool heals = type == ExpItemType::kCross || type == ExpItemType::kHpPotion;
    // The targets come last because getTargets() builds a whole list, which the cheaper checks
    // often make needless.
    return heals && use < limit && DepotManager::instance().getItemCount(id) > 0 && !getTargets().empty();
}

std::vector<ExpeditionItem> ExpeditionUtil::genExpItemInfoList() {
    std::vector<ExpeditionItem> items;
    for (const auto& [id, limit] : ArgConfig::getPairs("remains_item_usetimes"))
        items.push_back({static_cast<ExpItemType>(items.size() + 1), id, limit});
    return items;
}

// ---------------------------------------------------------------- the heroes

static bool meets(const Hero& hero, ExpCondType type, int value) {
    switch (type) {
        case ExpCondType::kLevel: return hero.getLevel() >= value;
        case ExpCondType::kStar: return hero.getStarLv() >= value;
        case ExpCondType::kQuality: return hero.getQuality() >= value;
        case ExpCondType::kCountry: return hero.getCountry() == value;
        case ExpCondType::kId: return hero.getId() == value;
    }
    // A type outside the enum counts as met, so it excludes nobody.
    return true;
}

std::vector<ExpeditionTarget> ExpeditionUtil::filterAlive(const std::vector<ExpeditionHeroSlot>& slots,
                                                          const Conditions& conditions) {
    std::vector<ExpeditionTarget> able;
    for (const ExpeditionHeroSlot& slot : slots) {
        const Hero* hero = slot.getHero();
        // A slot without a hero fails any condition, but all_of is true for an empty list, so
        // without conditions just isDead() decides.
        const bool isMet = std::ranges::all_of(conditions, [hero](const auto& condition) {
            return hero && meets(*hero, static_cast<ExpCondType>(condition.first), condition.second);
        });
        if (!slot.isDead() && isMet) able.emplace_back(slot);
    }
    return able;
}

// Looks at the first kId condition and ignores the other types. For {{1, 30}, {5, 12}} it returns
// 12 if the player lacks hero 12, otherwise 0.
int ExpeditionUtil::checkHeroCondition(const Conditions& conditions) {
    const auto certain =
        std::ranges::find(conditions, static_cast<int>(ExpCondType::kId), &Conditions::value_type::first);
    return certain == conditions.end() || HeroManager::instance().isGotHero(certain->second) ? 0 : certain->second;
}
