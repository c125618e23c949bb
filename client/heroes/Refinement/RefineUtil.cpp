/*
 * Answers what a hero can do next in his refinement, by combining the table rules of RefineWorth
 * with his level and the contents of the bag. It also supplies the attributes that refinement
 * gives and the items that come back on a rebirth.
 */
#include "Refinement/RefineUtil.h"

#include "Bag/DepotManager.h"
#include "Hero/Hero.h"

namespace {

// `give` depends on the worn items and the level, while `share` needs only the hero's id and
// level.
const HeroSource refinementSource({
    .give = [](const Hero& hero) { return RefineWorth::getTotalItemAttr(hero.getRefine()); },
    .isPersonal = true,
    .share = [](const Hero& hero) { return RefineWorth::getAddTypeSkillAttr(hero.getId(), hero.getRefine().level); },
});
const RebornReturn items([](const Hero& hero) { return RefineWorth::getRebornReturn(hero.getRefine()); });

}  // namespace

HeroCheck RefineUtil::isCanWear(const Hero& hero, int pos) {
    const HeroRefine& refine = hero.getRefine();
    if (refine.level >= RefineWorth::getMaxRefineLv()) return {"HeroRefine_topLevel"};
    // The last level is ruled out first, because getConfigItem() returns zeros beyond it.
    const auto [itemId, needed] = RefineWorth::getConfigItem(refine.level, pos);
    if (refine.getItemNum(pos) >= needed) return {"HeroRefine_full"};
    if (hero.getLevel() < getWearLv(itemId)) return {"HeroRefine_lowLevel"};
    // A null error means success.
    return {DepotManager::instance().getItemCount(itemId) > 0 ? nullptr : "HeroRefine_noItem"};
}

RefineWorth::Merge RefineUtil::getMerge(int itemId) {
    // Counts resources as well as items, because a recipe includes a currency.
    return RefineWorth::getMerge(itemId, [](int id) { return DepotManager::instance().getItemOrResCount(id); });
}

bool RefineUtil::isCanMerge(const Hero& hero, int pos) {
    const HeroRefine& refine = hero.getRefine();
    return refine.level < RefineWorth::getMaxRefineLv() && !RefineWorth::isWearFull(refine, pos) &&
           getMerge(getCurrentItem(hero, pos)).isPossible;
}

HeroCheck RefineUtil::isCanWear(const Hero& hero) {
    if (hero.getRefine().level >= RefineWorth::getMaxRefineLv()) return {"HeroRefine_maxLevel"};
    // This error remains if each position is full. Otherwise the loop replaces it, and the lowest
    // open position has the last word: if position 4 lacks an item and position 2 needs a higher
    // level, the result is HeroRefine_lowLevel.
    HeroCheck first{"HeroRefine_full"};
    for (int pos = HeroRefine::kPositions; pos > 0; --pos) {
        if (RefineWorth::isWearFull(hero.getRefine(), pos)) continue;
        first = isCanWear(hero, pos);
        if (first) break;
    }
    return first;
}

bool RefineUtil::isRedDot(const Hero& hero) {
    if (RefineWorth::isCanUpgrade(hero.getRefine())) return true;
    for (int pos = 1; pos <= HeroRefine::kPositions; ++pos) {
        // isCanMerge() doesn't look at the hero's level, so without this test the dot would appear
        // for an item that he can't wear yet.
        const bool isReady = hero.getLevel() >= getWearLv(getCurrentItem(hero, pos));
        if (isReady && (isCanWear(hero, pos) || isCanMerge(hero, pos))) return true;
    }
    return false;
}

int RefineUtil::getCurrentItem(const Hero& hero, int pos) {
    return RefineWorth::getConfigItem(hero.getRefine().level, pos).first;
}

int RefineUtil::getWearLv(int itemId) {
    const auto row = RefinementItemAttributeConfig::find(itemId);
    return row ? row->wear_level : 0;
}

int RefineUtil::getUnlockLv(const Hero& hero, int index) {
    const auto row = RefinementUnlockConfig::find(hero.getCountry());
    // Index 0 wraps to a huge number and fails the range test. With need_level {3, 8}, index 2
    // gives 8 and index 3 gives 0.
    const auto place = static_cast<size_t>(index - 1);
    return row && place < row->need_level.size() ? row->need_level[place] : 0;
}
