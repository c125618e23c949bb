/*
 * Connects the table rules of TacticsWorth with the player's heroes and depot. The uids that a
 * hero wears are resolved to items and then to an array of card ids, from which attributes, skill
 * and suits are computed. To judge an improvement, the code changes a copy of that array and
 * compares fight power, so neither hero nor depot is touched. The red dots build on these checks
 * together with the costs and the depot's stock.
 */
#include "Tactics/TacticsUtil.h"

#include <algorithm>

#include "Bag/DepotManager.h"
#include "Hero/Hero.h"
#include "Hero/PowerGain.h"
#include "Metadatas/ArgConfig.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/TableAdd.h"

namespace {

constexpr int kSlots = HeroTactics::kSlots;

int getOpenHeroLv() { return static_cast<int>(ArgConfig::getNumber("tactics_openlevel")); }

// The personal part leaves out the suits, because they are handed over separately by reach. Adding
// them to both would count them twice.
const HeroSource tacticsSource({
    .give = [](const Hero& hero) { return TacticsUtil::getMainPanelAttr(hero); },
    .isPersonal = true,
    .share = [](const Hero& hero) { return TacticsWorth::getActivateAttrs(hero.getId(), TacticsUtil::getCards(hero)); },
});
const RebornReturn spent([](const Hero& hero) {
    std::map<int, int64_t> all = TacticsWorth::getAllStrengthenCost(hero.getTactics(), hero.getQuality());
    // Each worn card comes back once, on top of what strengthening the slots has cost. If a card's
    // id is already in the map, its count goes up by one; empty slots have id 0 and are skipped.
    for (const int id : TacticsUtil::getCards(hero)) {
        if (id > 0) ++all[id];
    }
    return all;
});

}  // namespace

// ---------------------------------------------------------------- conditions

bool TacticsUtil::isHasTacticsSystem(const Hero& hero) { return hero.getQuality() >= Quality::kBlue; }
bool TacticsUtil::isTacticsFuncOpen(const Hero& hero) { return hero.getLevel() >= getOpenHeroLv(); }
std::string TacticsUtil::getTacticsLockTips() { return Serialize::format("HeroMain_lockHero", getOpenHeroLv()); }
bool TacticsUtil::isUnlock(const Hero& hero, int pos) { return hero.getLevel() >= TacticsWorth::getUnlockLv(pos); }
bool TacticsUtil::isRefineUnlock(const Hero& hero) { return isUnlock(hero, kSlots); }

// ---------------------------------------------------------------- the items that a hero wears

std::shared_ptr<TacticsItemModel> TacticsUtil::getItem(int64_t uid) {
    // Uid 0 marks an empty slot and needs no lookup. The cast also gives null if the uid belongs
    // to another kind of item.
    return uid == 0 ? nullptr : std::dynamic_pointer_cast<TacticsItemModel>(DepotManager::instance().getItemByUid(uid));
}

std::shared_ptr<TacticsItemModel> TacticsUtil::getItem(const Hero& hero, int pos) {
    return getItem(hero.getTactics().getItemUid(pos));
}

TacticsWorth::Cards TacticsUtil::getCards(const Hero& hero) {
    // Starts with zeros, so a slot whose item isn't found in the depot counts as empty.
    TacticsWorth::Cards cards{};
    for (int pos = 1; pos <= kSlots; ++pos) {
        if (const auto item = getItem(hero, pos)) cards[static_cast<size_t>(pos - 1)] = item->getId();
    }
    return cards;
}

// Returns the attributes of the items and the tactics skill, without suits.
static AttributeMap attrOf(const Hero& hero, const TacticsWorth::Cards& cards) {
    AttributeMap sum = TacticsWorth::getTotalItemAttr(cards, hero.getTactics(), hero.getQuality());
    tableAdd(sum, TacticsWorth::getSkillAttr(hero.getId(), cards));
    return sum;
}

AttributeMap TacticsUtil::getMainPanelAttr(const Hero& hero) { return attrOf(hero, getCards(hero)); }

// ---------------------------------------------------------------- possible improvements

// Returns true if the hero's fight power would rise with this item in this slot. This includes the tactics skill and
// the suits that become active or inactive.
static bool gainsBy(const Hero& hero, const TacticsWorth::Cards& cards, int pos, int cardId) {
    const auto allOf = [&hero](const TacticsWorth::Cards& worn) {
        AttributeMap sum = attrOf(hero, worn);
        // Not const, because suits[reach] below inserts an empty entry for a reach without active
        // suits. Only suits that reach this hero are added: those for his country, for himself and
        // for all heroes.
        AttrByReach suits = TacticsWorth::getActivateAttrs(hero.getId(), worn);
        for (const int reach : {hero.getCountry(), int{HeroAddType::Single}, int{HeroAddType::All}})
            tableAdd(sum, suits[reach]);
        return sum;
    };
    TacticsWorth::Cards next = cards;
    next[static_cast<size_t>(pos - 1)] = cardId;
    // Equal power is not a gain, so a card of the same worth never replaces the worn one.
    return PowerGain::of(hero, allOf(cards), allOf(next)) > 0;
}

bool TacticsUtil::gains(const Hero& hero, int pos, const TacticsItemModel& card) {
    return gainsBy(hero, getCards(hero), pos, card.getId());
}

// A hero can wear only one item of each type. First, better free items replace his items of the same type. Then items
// of the other types fill the open slots that are empty.
TacticsUtil::WearList TacticsUtil::getBestWearList(const Hero& hero) {
    std::map<int, const TacticsItemModel*> free;  // the best free item of each type
    // Keeps the items alive while the map above holds plain pointers to them.
    const auto all = DepotManager::instance().getItemListByType(ItemCommonType::kTactics);
    for (const auto& item : all) {
        const auto& card = static_cast<const TacticsItemModel&>(*item);
        if (card.isWear()) continue;
        // A reference into the map, so the assignment below updates the entry. For the first card
        // of a type the entry is null, and compareTactics receives that null.
        const TacticsItemModel*& best = free[card.getTacticsType()];
        best = &card.compareTactics(best);
    }
    WearList list;
    TacticsWorth::Cards cards = getCards(hero);
    for (int pos = 1; pos <= kSlots; ++pos) {
        const auto worn = getItem(hero, pos);
        if (!worn) continue;
        const TacticsItemModel* rival = findIn(free, worn->getTacticsType());
        // Uses the array as changed by the slots before, not what the hero wears now, since skill
        // and suits depend on the whole set.
        const bool gains = rival && gainsBy(hero, cards, pos, rival->getId());
        const TacticsItemModel& best = gains ? *rival : *worn;
        list.uids[static_cast<size_t>(pos - 1)] = best.getUid();
        cards[static_cast<size_t>(pos - 1)] = best.getId();
        // The type is used up whether or not the card was replaced. If it stayed, the second pass
        // could put another card of this type in an empty slot.
        free.erase(worn->getTacticsType());
    }
    // What is left are types that he doesn't wear, in ascending order. With types 2 and 5 left and
    // slots 3 and 4 empty and open, slot 3 gets type 2 and slot 4 gets type 5.
    auto next = free.begin();
    for (int pos = 1; pos <= kSlots && next != free.end(); ++pos) {
        // The iterator moves on only when a slot is filled, so occupied or locked slots don't cost
        // a card. Fight power is not compared here.
        if (!getItem(hero, pos) && isUnlock(hero, pos))
            list.uids[static_cast<size_t>(pos - 1)] = next++->second->getUid();
    }
    list.isBetter = list.uids != hero.getTactics().items;
    return list;
}

bool TacticsUtil::wants(const Hero& hero, const TacticsItemModel& card) {
    if (!isHasTacticsSystem(hero) || !isTacticsFuncOpen(hero)) return false;
    bool hasRoom = false;
    for (int pos = 1; pos <= kSlots; ++pos) {
        const auto worn = getItem(hero, pos);
        // With a card of the same type, only that slot matters, and the answer is final even if an
        // empty slot was found before.
        if (worn && worn->getTacticsType() == card.getTacticsType()) return gains(hero, pos, card);
        hasRoom |= !worn && isUnlock(hero, pos);
    }
    return hasRoom;
}

double TacticsUtil::getAddition(const Hero& hero, int pos, int level) {
    return TacticsWorth::getAddition(hero.getQuality(), pos, level);
}

RewardItem TacticsUtil::getCost(const Hero& hero) {
    const int pos = TacticsWorth::getRefineIdx(hero.getTactics());
    // The price is stored with the level it leads to: a slot at level 4 asks for the row of level
    // 5.
    const auto [id, count] =
        TacticsWorth::getStrengthenCost(hero.getQuality(), pos, hero.getTactics().getPosLv(pos) + 1);
    return {id, count};
}

bool TacticsUtil::gainsByStar(const Hero& hero, const TacticsItemModel& worn) {
    const auto& uids = hero.getTactics().items;
    // Index 2 is slot 3. If the item isn't worn, find returns the end and the result is kSlots +
    // 1, which the next line rejects before gainsBy could write outside the array.
    const auto pos = static_cast<int>(std::ranges::find(uids, worn.getUid()) - uids.begin()) + 1;
    return pos <= kSlots && gainsBy(hero, getCards(hero), pos, worn.getNextStarTargetId());
}

bool TacticsUtil::isUpgradeStarRedDot(const Hero& hero, int pos) {
    const auto card = getItem(hero, pos);
    // The test for the highest star comes first, so the cost and the next star are only asked for
    // when there is one.
    return card && !card->isMaxStar() &&
           DepotManager::instance().getItemOrResEnought(rewardsOf(card->getUpgradeStarCost())) &&
           gainsByStar(hero, *card);
}

// The level of a slot has no effect while the slot is empty.
bool TacticsUtil::hasCardToRefine(const Hero& hero) {
    const HeroTactics& tactics = hero.getTactics();
    return tactics.getItemUid(TacticsWorth::getRefineIdx(tactics)) != 0;
}

bool TacticsUtil::isRefineRedDot(const Hero& hero) {
    const RewardItem cost = getCost(hero);
    // An id of 0 means that there is no further level to pay for.
    return isRefineUnlock(hero) && hasCardToRefine(hero) && cost.id > 0 &&
           DepotManager::instance().getItemOrResEnought({cost});
}

bool TacticsUtil::isRedDot(const Hero& hero) {
    if (!isHasTacticsSystem(hero) || !isTacticsFuncOpen(hero)) return false;
    for (int pos = 1; pos <= kSlots; ++pos) {
        if (isUpgradeStarRedDot(hero, pos)) return true;
    }
    // The search for the best list goes through all tactics items in the depot, so it comes last
    // and is skipped if another reason already applies.
    return isRefineRedDot(hero) || getBestWearList(hero).isBetter;
}
