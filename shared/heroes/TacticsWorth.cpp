/*
 * Computes what a hero gains from the tactics items he wears and what strengthening their slots
 * costs, keeping no state of its own. Slot levels scale the attributes of the items, while the
 * quality and stars of the items decide whether the hero's skill and the suits take effect.
 * getAllSuits() marks the active suit steps, and getActivateAttrs() adds up their attributes by
 * reach, in the form that SharedAttr takes.
 */
#include "shared/heroes/TacticsWorth.h"

#include <algorithm>
#include <ranges>
#include <set>

#include "Metadatas/ArgConfig.h"
#include "Metadatas/Table.h"
#include "shared/items/ItemConfig.h"
#include "shared/items/ItemTables.h"

REGISTER_TABLE(TacticsHeroConfig);
REGISTER_TABLE(TacticsSkillConfig);
REGISTER_TABLE(TacticsStrengthenConfig);
REGISTER_TABLE(TacticsSuitConfig);
REGISTER_TABLE(TacticsSuitArgConfig);

namespace {

// The quality comes from ItemConfig, because TacticsConfig::quality only groups the catalogue and
// can be 0 for an existing item.
int qualityOf(int cardId) {
    const auto item = ItemConfig::find(cardId);
    return item ? item->quality : 0;
}
int starOf(int cardId) {
    const auto card = TacticsConfig::find(cardId);
    return card ? card->star : 0;
}

}  // namespace

// ---------------------------------------------------------------- slots

int TacticsWorth::getMaxPosLv() { return static_cast<int>(ArgConfig::getNumber("tactics_position_level")); }

int TacticsWorth::getUnlockLv(int pos) {
    // The list starts at 0, so pos must be at least 1; with 0 the cast would wrap to a huge index.
    return static_cast<int>(ArgConfig::getNumber("tactics_position_openlevel", static_cast<size_t>(pos - 1)));
}

// Levels above the maximum get the bonus of the maximum, whereas getStrengthenCost() finds no
// price for them. Quality 5, slot 2 and level 7 lead to row 5207.
double TacticsWorth::getAddition(int quality, int pos, int level) {
    const auto row = TacticsStrengthenConfig::of(quality, pos, std::min(level, getMaxPosLv()));
    return row ? row->Addition : 0;
}

std::pair<int, int> TacticsWorth::getStrengthenCost(int quality, int pos, int level) {
    const auto row = level > getMaxPosLv() ? nullptr : TacticsStrengthenConfig::of(quality, pos, level);
    return row ? row->cost : std::pair<int, int>();
}

// The slots are strengthened one after the other, so the next slot is the first with a lower level, or slot 1 if all
// levels are equal.
int TacticsWorth::getRefineIdx(const HeroTactics& tactics) {
    // The first difference between neighbours decides. Levels starting 3, 3, 2 give slot 3; levels
    // starting 2, 3 give slot 1.
    for (int pos = 2; pos <= HeroTactics::kSlots; ++pos) {
        const int before = tactics.getPosLv(pos - 1), level = tactics.getPosLv(pos);
        if (level != before) return level < before ? pos : pos - 1;
    }
    return 1;
}

std::map<int, int64_t> TacticsWorth::getAllStrengthenCost(const HeroTactics& tactics, int quality) {
    std::map<int, int64_t> sum;
    for (int pos = 1; pos <= HeroTactics::kSlots; ++pos) {
        for (int level = 1; level <= tactics.getPosLv(pos); ++level) {
            const auto [itemId, count] = getStrengthenCost(quality, pos, level);
            // A level without a price comes back as item 0 and must not become an entry of the
            // sum.
            if (itemId > 0) sum[itemId] += count;
        }
    }
    return sum;
}

// ---------------------------------------------------------------- tactics items

int TacticsWorth::getTacticsType(int cardId) {
    const auto card = TacticsConfig::find(cardId);
    return card ? card->type : 0;
}

AttributeMap TacticsWorth::getTotalItemAttr(const Cards& cards, const HeroTactics& tactics, int quality) {
    AttributeMap sum;
    for (int pos = 1; pos <= HeroTactics::kSlots; ++pos) {
        const auto card = TacticsConfig::find(cards[static_cast<size_t>(pos - 1)]);
        // A bonus of 0.12 multiplies the attributes of the item by 1.12.
        if (card) tableAdd(sum, card->attributes, 1 + getAddition(quality, pos, tactics.getPosLv(pos)));
    }
    return sum;
}

// ---------------------------------------------------------------- tactics skill

const TacticsSuitConfig& TacticsWorth::getConditionConfig() {
    constexpr int kCondition = 1001;  // row of TacticsSuitConfig
    // The result is dereferenced directly, so the table has to contain this row.
    return *TacticsSuitConfig::find(kCondition);
}

bool TacticsWorth::isActivate(int cardId) {
    const TacticsSuitConfig& condition = getConditionConfig();
    return cardId > 0 && qualityOf(cardId) >= condition.quality && starOf(cardId) >= condition.star;
}

bool TacticsWorth::isSkillActivate(const Cards& cards) {
    return std::ranges::count_if(cards, isActivate) >= getConditionConfig().count;
}

Found<TacticsSkillConfig> TacticsWorth::getSkillConfig(int heroId) {
    const auto hero = TacticsHeroConfig::find(heroId);
    return hero ? TacticsSkillConfig::find(hero->skill_id) : nullptr;
}

AttributeMap TacticsWorth::getSkillAttr(int heroId, const Cards& cards) {
    const auto skill = getSkillConfig(heroId);
    return skill && isSkillActivate(cards) ? skillAttr(skill->arg) : AttributeMap();
}

// ---------------------------------------------------------------- suits

std::vector<TacticsWorth::SuitStep> TacticsWorth::getAllSuits(int heroId, const Cards& cards) {
    const auto hero = TacticsHeroConfig::find(heroId);
    std::vector<SuitStep> steps;
    for (const TacticsSuitConfig& row : TacticsSuitConfig::rows()) {
        if (row.index <= 0) continue;
        const auto suit = static_cast<size_t>(row.index - 1);
        const bool isHis = hero && suit < hero->suit.size();
        // The hero's list names the row of the first step, and the later steps follow it: with 201
        // in the list, level 3 uses row 203.
        steps.push_back({&row, isHis ? TacticsSuitArgConfig::find(hero->suit[suit] + row.level - 1) : nullptr});
    }
    std::ranges::sort(steps, {}, [](const SuitStep& step) { return std::pair(step.config->index, step.config->id); });
    std::set<int> active;  // suits whose highest complete step has been found
    for (SuitStep& step : steps | std::views::reverse) {
        const auto fits = [&row = *step.config](int id) {
            return id > 0 && qualityOf(id) == row.quality && starOf(id) == row.star;
        };
        // Going backwards meets the highest step of a suit first, provided that ids rise with the
        // level. The suit is inserted only if enough cards fit, so a failed step doesn't block a
        // lower one: with three fitting cards, a step for four fails and the one for two becomes
        // active.
        step.isActivate =
            std::ranges::count_if(cards, fits) >= step.config->count && active.insert(step.config->index).second;
    }
    return steps;
}

AttrByReach TacticsWorth::getActivateAttrs(int heroId, const Cards& cards) {
    AttrByReach sum;
    if (cards == Cards()) return sum;
    for (const SuitStep& step : getAllSuits(heroId, cards)) {
        if (step.isActivate && step.arg) tableAdd(sum[step.arg->type], step.arg->attribute);
    }
    return sum;
}
