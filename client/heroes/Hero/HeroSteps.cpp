/*
 * Works out what would make a hero stronger at this moment, and supplies those answers to red dots
 * and feature checks. canTake() judges a single step, nextOf() walks the steps in order, and
 * wearsDot() picks the rule that applies to the hero. The group from getStrongestGroup() decides
 * who counts: its members may use each step, while others matter only if levels would lift them
 * in. Heroes are matched against that group by address, so callers must pass the manager's own
 * objects, not copies. Trial changes go through PowerGain on a copy of the hero.
 */
#include "Hero/HeroSteps.h"

#include <algorithm>
#include <array>
#include <map>
#include <ranges>
#include <tuple>

#include "Bag/DepotManager.h"
#include "Equip/EquipManager.h"
#include "Hero/HeroManager.h"
#include "Hero/PowerGain.h"
#include "Rune/RuneManager.h"
#include "Skills/PsvSkillSolt.h"
#include "Treasures/FabaoManager.h"
#include "Unlocks/FunctionNoticeManager.h"
#include "Util/TableAdd.h"

namespace {

// nextOf() sees only what is listed here, so a new HeroStep needs an entry in this array as well
// as a case in canTake() and a tab in tabOf().
constexpr HeroStep kSteps[] = {HeroStep::kWear,  HeroStep::kPoints, HeroStep::kStar,  HeroStep::kLevel,
                               HeroStep::kTroop, HeroStep::kDeputy, HeroStep::kSkill, HeroStep::kRune};

bool gainsBy(const Hero& hero, const Equip& equip) {
    // Positions start at 1 and the uid array at 0, so the horse at position 3 is replaced in
    // uids[2] below.
    const int pos = equip.getWearPos();
    const Equip* worn = EquipManager::instance().getEquip(hero.getEquipUid(pos));
    AttributeMap now, next;
    if (worn) tableAdd(now, worn->getAddAttr(EquipCalcMode::kWash));
    tableAdd(next, equip.getAddAttr(EquipCalcMode::kWash));
    // This cheap comparison of the two pieces alone rejects most candidates early on. With an
    // empty slot `now` stays empty and this result is final, since no worn piece can be lost.
    if (PowerGain::of(hero, now, next) < PowerGain::kMin) return false;
    // The new piece can reduce the bonuses for all equipment together. This check is exact but slow, so it comes last.
    return !worn || PowerGain::of(hero, [&equip, pos](Hero& copy) {
                        std::array<int64_t, 3> uids = copy.getInfo().equip;
                        uids[static_cast<size_t>(pos - 1)] = equip.getUid();
                        copy.setEquip(uids);
                    }) >= PowerGain::kMin;
}

// These strings must equal the tab names that callers pass to nextOf() and wearsDot(). Wearing,
// points, stars and levels all end up on "equip".
const char* tabOf(HeroStep step) {
    if (step == HeroStep::kTroop) return "armType";
    if (step == HeroStep::kDeputy) return "legion";
    return step == HeroStep::kSkill || step == HeroStep::kRune ? "skill" : "equip";
}

bool canRaiseStar(const Hero& hero) {
    return hero.isCanUpgradeStarLv() && hero.getNextQualityStarConfig() &&
           hero.getStepLack() == Hero::StepLack::kNothing;
}

bool canPromoteTroop(const Hero& hero) {
    // The order matters: the pointer is tested before it is used, and the cost is asked for only
    // if a higher phase is allowed. At phase 4 with a maximum of 4 the answer is false.
    const Soilder* troop = hero.getCurSoilder();
    return HeroManager::instance().isSoilderFuncOpen() && troop &&
           troop->getCouldUpgradeMaxPhase() > troop->getPhase() &&
           DepotManager::instance().getItemOrResEnought(troop->getNextPhaseCost());
}

// The strongest heroes aren't proposed as deputies.
bool canGetDeputy(const Hero& hero) {
    const HeroManager& heroes = HeroManager::instance();
    // A deputy id of 0 marks an empty position. An empty position that is still locked doesn't
    // count.
    const auto isFree = [&hero](int pos) {
        return hero.getDeputyWithPos()[static_cast<size_t>(pos - 1)] == 0 && hero.isUnlockAtDeputyPos(pos);
    };
    if (!heroes.isDeputyFuncOpen() || !(isFree(DeputyPos::kPos1) || isFree(DeputyPos::kPos2))) return false;
    const auto strongest = HeroManager::instance().getSaintInfo().getStrongestGroup();
    return std::ranges::any_of(heroes.getAllHero(), [&](const auto& entry) {
        const Hero& other = *entry.second;
        return other.isGot() && std::ranges::count(strongest, &other) == 0 && hero.isCanAddDeputy(other.getId());
    });
}

// Returns false if the hero already has an equal or better skill of the same type, because only the best one counts.
bool isBetterThanKnown(const HeroPsvSkill& book, const Hero& hero) {
    for (int pos = 1; pos <= Hero::kPsvSolts; ++pos) {
        // All slots are compared, not just the one to be filled. A known skill of quality 4 blocks
        // a book of the same type with quality 4, but not one with quality 5.
        const HeroPsvSkill* known = hero.getSoltByPos(pos)->getPsvSkill();
        if (known && known->getType() == book.getType() && known->getQuality() >= book.getQuality()) return false;
    }
    return true;
}

using Group = std::vector<const Hero*>;

// Returns true if one tap that raises up to ten levels would make the hero one of the strongest. His fight power must
// then be more than a tenth higher than that of the weakest hero in the group.
bool joinsByLevels(const Hero& hero, const Group& group) {
    constexpr double kMin = 1.1;
    const int levels = hero.canUpgradeTenLevel().levels;
    // These tests come before the costly trial on a copy. The group must not be empty, because
    // back() is read below as its weakest member.
    if (levels == 0 || hero.isDeputy() || std::ranges::count(group, &hero) > 0) return false;
    // upgradeLevel() is given the level to reach, not the number of levels: 37 with 10 possible
    // levels becomes 47. If the weakest member has 10000 fight power, a hero with 9000 needs a
    // gain of more than 2000.
    const double gain = PowerGain::of(hero, [levels](Hero& copy) { copy.upgradeLevel(copy.getLevel() + levels); });
    return static_cast<double>(hero.getFightPower()) + gain > kMin * static_cast<double>(group.back()->getFightPower());
}

}  // namespace

bool HeroSteps::canTake(const Hero& hero, HeroStep step) {
    switch (step) {
        case HeroStep::kWear: return canWear(hero) || canWearTreasure(hero);
        case HeroStep::kPoints: return hero.getLeftAttrPointCount() > 0;
        case HeroStep::kStar: return canRaiseStar(hero);
        case HeroStep::kLevel: return bool(hero.isCanUpgradeLevel());
        case HeroStep::kTroop: return canPromoteTroop(hero);
        case HeroStep::kDeputy: return canGetDeputy(hero);
        // The slot is looked for first, so that the bag is searched only if a book could be
        // placed. Runes aren't compared with those he has: one in the bag is enough.
        case HeroStep::kSkill: return findFreeSlot(hero, step) && findBook(hero);
        case HeroStep::kRune:
            return findFreeSlot(hero, step) && !RuneManager::instance().getAllHaveBagRunesWithSort(false).empty();
    }
    return false;
}

// The tab is compared before canTake() runs, so steps of other tabs cost nothing. For "skill" only
// kSkill and then kRune are tried; an unknown tab gives no step.
std::optional<HeroStep> HeroSteps::nextOf(const Hero& hero, std::string_view tab) {
    for (const HeroStep step : kSteps) {
        if ((tab.empty() || tab == tabOf(step)) && canTake(hero, step)) return step;
    }
    return {};
}

std::function<bool(const Equip&)> HeroSteps::betterEquipsFor(const Hero& hero) {
    // The group is copied into the returned function, and results are remembered there. Ask for a
    // new function after heroes or equipment change, and don't keep it longer than the hero, who
    // is captured by reference.
    const Group group = HeroManager::instance().getSaintInfo().getStrongestGroup();
    const bool mayTake = std::ranges::count(group, &hero) > 0;
    // The results for pieces without washed attributes, by item, strengthening and level. A bag can contain many equal
    // ones.
    using Plain = std::map<std::array<int, 3>, bool>;
    return [&hero, group, mayTake, plain = Plain()](const Equip& equip) mutable {
        if (equip.getHeroUid() > 0) {
            const Hero* wearer = HeroManager::instance().getHeroByUid(equip.getHeroUid());
            // This also excludes the hero's own pieces: if he may take worn ones, he is in the
            // group himself.
            if (!mayTake || !wearer || std::ranges::count(group, wearer) > 0) return false;
        }
        // Washed attributes differ from piece to piece and aren't part of the key below, so these
        // results can't be shared.
        if (!equip.getClearList().empty()) return gainsBy(hero, equip);
        // The entry starts as false and is calculated only when it is new. Thirty equal pieces
        // therefore need one calculation.
        const auto [known, isNew] =
            plain.try_emplace({equip.getEquipId(), equip.getStrengthLv(), equip.getLevel()}, false);
        if (isNew) known->second = gainsBy(hero, equip);
        return known->second;
    };
}

bool HeroSteps::canWear(const Hero& hero, int equipPos) {
    // One checker serves the whole scan, which lets equal pieces share results. The slot is
    // compared first because isBetter() may have to simulate a change.
    return std::ranges::any_of(EquipManager::instance().getEquips(),
                               [equipPos, isBetter = betterEquipsFor(hero)](const auto& entry) {
                                   const Equip& equip = *entry.second;
                                   return (equipPos == 0 || equip.getWearPos() == equipPos) && isBetter(equip);
                               });
}

bool HeroSteps::canWearTreasure(const Hero& hero) {
    return FabaoManager::isOpen() && !hero.isWearFabao() &&
           !FabaoManager::instance().getAllUnequippedFabaoItemList().empty();
}

const PsvSkillSolt* HeroSteps::findFreeSlot(const Hero& hero, HeroStep step) {
    // Both getters take a position from 1 and end the loop by returning null, so the number of
    // slots isn't needed here.
    const auto slotAt = step == HeroStep::kRune ? &Hero::getRuneByPos : &Hero::getSoltByPos;
    const PsvSkillSolt* found = nullptr;
    for (int pos = 1; const PsvSkillSolt* slot = (hero.*slotAt)(pos); ++pos) {
        // As true is greater than false, an open slot replaces a locked one, but never another
        // open one. With a locked slot at 2 and open ones at 4 and 5, slot 4 is returned.
        if (slot->isFree() && (!found || slot->isUnlock() > found->isUnlock())) found = slot;
    }
    return found;
}

const HeroPsvSkill* HeroSteps::findBook(const Hero& hero) {
    const HeroPsvSkill* best = nullptr;
    const auto worthOf = [&hero](const HeroPsvSkill& book) {
        // Quality decides first, then the recommendation for this hero. The negated id makes the
        // lower one win a tie: of 301 and 305, -301 is greater.
        return std::tuple(book.getQuality(), book.isRecommand(hero.getId()), -book.getId());
    };
    for (const auto& item : DepotManager::instance().getItemListByType(ItemCommonType::kProps)) {
        const HeroPsvSkill* book =
            item->isPassiveSkill() ? HeroManager::instance().getPsvSkill(item->getId()) : nullptr;
        if (!book || book->getHeroCount() >= book->getMaxCanEquipNum() || !isBetterThanKnown(*book, hero)) continue;
        if (!best || worthOf(*book) > worthOf(*best)) best = book;
    }
    return best;
}

bool HeroSteps::isStrongest(const Hero& hero) {
    return std::ranges::count(HeroManager::instance().getSaintInfo().getStrongestGroup(), &hero) > 0;
}

bool HeroSteps::isAnyStrongest(const std::function<bool(const Hero&)>& check) {
    return std::ranges::any_of(HeroManager::instance().getSaintInfo().getStrongestGroup(),
                               [&check](const Hero* hero) { return check(*hero); });
}

// There can be a hundred heroes, so this function only tries the first ones in order of quality.
const Hero* HeroSteps::getNextStrongest() {
    constexpr size_t kTried = 6;
    const Group group = HeroManager::instance().getSaintInfo().getStrongestGroup();
    // Heroes who would fail joinsByLevels() anyway are removed before the limit applies, so they
    // don't use up the six tries. The first who passes is returned, even if a later one would gain
    // more.
    const auto others = HeroManager::instance().getAllHeroGotWithSort([&group](const Hero& hero) {
        return !hero.isDeputy() && hero.isCanUpgradeLevel() && std::ranges::count(group, &hero) == 0;
    });
    for (const Hero* hero : others | std::views::take(kTried)) {
        if (joinsByLevels(*hero, group)) return hero;
    }
    return nullptr;
}

bool HeroSteps::wearsDot(const Hero& hero, std::string_view tab) {
    const Group group = HeroManager::instance().getSaintInfo().getStrongestGroup();
    // A member of the group shows a dot for any step on the tab. Others can show one only on the
    // tab of kLevel or for an empty tab, so "skill" is false for them without a trial.
    if (std::ranges::count(group, &hero) > 0) return nextOf(hero, tab).has_value();
    return (tab.empty() || tab == tabOf(HeroStep::kLevel)) && joinsByLevels(hero, group);
}

std::vector<EventKey> HeroSteps::events() { return {saint_change, bag_changed, player_attr_changed}; }

// The fold joins the steps with ||, so a feature with several steps is reported as soon as one
// hero can take one of them.
template <HeroStep... steps>
static bool canAnyTake() {
    return HeroSteps::isAnyStrongest([](const Hero& hero) { return (HeroSteps::canTake(hero, steps) || ...); });
}
static const FeatureUpgrade pointsStep(FunctionOpenId::kPoints, canAnyTake<HeroStep::kPoints>);
static const FeatureUpgrade troopStep(FunctionOpenId::kTroops, canAnyTake<HeroStep::kTroop>);
static const FeatureUpgrade skillStep(FunctionOpenId::kSkills, canAnyTake<HeroStep::kSkill, HeroStep::kRune>);
static const FeatureUpgrade deputyStep(FunctionOpenId::kDeputies, canAnyTake<HeroStep::kDeputy>);
// Equipment and treasure are checked separately because kWear covers both, and a spare treasure
// would otherwise count for equipment. The lambda supplies the default position, which a plain
// pointer to canWear() would lose.
static const FeatureUpgrade equipStep(FunctionOpenId::kEquip, [] {
    return HeroSteps::isAnyStrongest([](const Hero& hero) { return HeroSteps::canWear(hero); });
});
static const FeatureUpgrade treasureStep(FunctionOpenId::kTreasure,
                                         [] { return HeroSteps::isAnyStrongest(HeroSteps::canWearTreasure); });
