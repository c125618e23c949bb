/*
 * Evaluates a hero's refinement from his level and the items worn in each position. refineOf()
 * turns the message into the HeroRefine that the checks and sums read, and getConfigItem()
 * supplies the needs behind both the upgrade check and the list of used items. That list also
 * feeds the attribute sum, so items from earlier levels keep counting. getMerge() stands apart and
 * prices the making of one item.
 */
#include "shared/heroes/RefineWorth.h"

#include <algorithm>

#include "Metadatas/Table.h"
#include "Util/Number.h"
#include "proto/herotype.pb.h"

REGISTER_TABLE(RefinemenNeedtItemConfig);
REGISTER_TABLE(RefinementItemAttributeConfig);
REGISTER_TABLE(RefinementSkillAttributeConfig);
REGISTER_TABLE(RefinementSkillTypeConfig);
REGISTER_TABLE(RefinementUnlockConfig);
REGISTER_TABLE(MaterialSourceConfig);

HeroRefine RefineWorth::refineOf(const msg::msgrefinemen& record) {
    HeroRefine refine{.level = Number::toCount(record.level())};
    for (const msg::msgrefinemenpos& item : record.item_list()) {
        if (item.pos() >= 1 && item.pos() <= HeroRefine::kPositions)
            refine.items[static_cast<size_t>(item.pos() - 1)] = Number::toCount(item.cur_num());
    }
    return refine;
}

// Row 0 holds the needs of the starting level, so it isn't counted: rows 0 to 10 give 10. The
// count equals the highest level only while the ids have no gaps.
int RefineWorth::getMaxRefineLv() {
    return static_cast<int>(
        std::ranges::count_if(RefinemenNeedtItemConfig::rows(), [](const auto& row) { return row.id > 0; }));
}

std::pair<int, int> RefineWorth::getConfigItem(int level, int pos) {
    const auto row = RefinemenNeedtItemConfig::find(level);
    if (!row || pos < 1 || pos > HeroRefine::kPositions) return {};
    return std::array{row->need_item1, row->need_item2, row->need_item3, row->need_item4}[static_cast<size_t>(pos - 1)];
}

bool RefineWorth::isWearFull(const HeroRefine& refine, int pos) {
    const auto [itemId, needed] = getConfigItem(refine.level, pos);
    // Without the check of the id, a position without a table row would pass as full, because 0
    // worn items meet a need of 0.
    return itemId > 0 && refine.getItemNum(pos) >= needed;
}

bool RefineWorth::isCanUpgrade(const HeroRefine& refine) {
    if (refine.level >= getMaxRefineLv()) return false;
    for (int pos = 1; pos <= HeroRefine::kPositions; ++pos) {
        if (!isWearFull(refine, pos)) return false;
    }
    return true;
}

std::map<int, int64_t> RefineWorth::getRebornReturn(const HeroRefine& refine) {
    std::map<int, int64_t> items;
    for (int level = 0; level <= refine.level; ++level) {
        for (int pos = 1; pos <= HeroRefine::kPositions; ++pos) {
            const auto [itemId, needed] = getConfigItem(level, pos);
            // Earlier levels were completed, so their full need counts, while the current level
            // counts only what is worn. At level 2, with 3 of the same item needed each time and 1
            // worn now, a position gives 3 + 3 + 1 = 7.
            const int count = level < refine.level ? needed : refine.getItemNum(pos);
            if (itemId > 0 && count > 0) items[itemId] += count;
        }
    }
    return items;
}

AttributeMap RefineWorth::getTotalItemAttr(const HeroRefine& refine) {
    AttributeMap sum;
    for (const auto& [itemId, count] : getRebornReturn(refine)) {
        if (const auto row = RefinementItemAttributeConfig::find(itemId))
            tableAdd(sum, row->attribute, static_cast<double>(count));
    }
    return sum;
}

std::vector<int> RefineWorth::getSkillList(int heroId, int level) {
    const auto row = RefinementSkillAttributeConfig::of(heroId, level);
    return row ? row->skill : std::vector<int>();
}

AttrByReach RefineWorth::getAddTypeSkillAttr(int heroId, int level) {
    AttrByReach sum;
    for (const int id : getSkillList(heroId, level)) {
        const auto row = RefinementSkillTypeConfig::find(id);
        if (row && !row->attribute.empty()) tableAdd(sum[row->type], skillAttr(row->attribute));
    }
    return sum;
}

RefineWorth::Merge RefineWorth::getMerge(int itemId, const std::function<int64_t(int itemId)>& countOf) {
    const auto recipe = RefinementItemAttributeConfig::find(itemId);
    Merge merge;
    if (!recipe || recipe->need_item.empty()) return merge;
    for (const auto& [id, needed] : recipe->need_item) {
        // With 10 needed, 7 owned and a need_fragment_num of 5, the costs are 7 of the material
        // and 3 * 5 = 15 fragments.
        const int64_t missing = std::max<int64_t>(needed - countOf(id), 0);
        const auto source = missing > 0 ? MaterialSourceConfig::find(id) : nullptr;
        // One shortage that fragments can't cover ends the calculation with isPossible still
        // false, and `costs` then covers only the materials before it.
        if (missing > 0 && (!source || source->need_fragment_num <= 0)) return merge;
        if (needed > missing) merge.costs.emplace_back(id, needed - missing);
        if (missing == 0) continue;
        merge.replaced.push_back(id);
        merge.fragments += missing * source->need_fragment_num;
    }
    if (merge.fragments > 0) merge.costs.emplace_back(kFragment, merge.fragments);
    merge.isPossible = merge.fragments <= countOf(kFragment);
    return merge;
}
