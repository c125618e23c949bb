/*
 * Rolls the random attributes of an inscription from its item id. Each round draws an attribute by
 * weight, then its grade, then a value within the range for both, and appends one entry to each of
 * three lists, which therefore match by index. An id without a matching stone gives an empty
 * result.
 */
#include "lord/Inscriptions.h"

#include <cmath>

#include "ServerTables.h"
#include "Tables.h"
#include "items/Pool.h"
#include "platform/Random.h"
#include "shared/lord/InscriptionTables.h"

msg::msg_alabaster_info rollInscription(int typeId) {
    msg::msg_alabaster_info info;
    // For example, 81023 gives position 2 and last digit 3.
    const int position = typeId % 1000 / 10;
    const auto stone = InscriptionConfig::of(position, typeId % 10);
    // Other ids can end in the same three digits, so the whole id is compared.
    if (!stone || stone->inscription_item != typeId) return info;
    // The perfect inscription lists all attributes that this position can have. InscriptionAttributeConfig has their
    // weights in the same order.
    const AttrPairs& attributes = InscriptionConfig::perfectOf(position)->attribute;
    std::vector<std::pair<int, int>> left;
    for (int i = 1; i <= std::ssize(attributes); ++i)
        left.emplace_back(i, InscriptionAttributeConfig::of(position, i)->weight);
    for (int i = 0; i < stone->attribute_num; ++i) {
        const int drawn = drawByWeight(left);
        // A drawn attribute leaves the pool, so none appears twice.
        std::erase_if(left, [drawn](const auto& entry) { return entry.first == drawn; });
        const int type = attributes[drawn - 1].first,
                  grade = drawByWeight(InscriptionAttributeConfig::of(position, drawn)->quality_weight);
        const auto range = InscriptionAttributeValueConfig::of(position, grade, type);
        info.add_attr_type_list(type);
        info.add_attr_quality_list(grade);
        // With a range of 10 to 20, a draw of 25 gives 12.5 before it is stored.
        info.add_attr_value_list(std::lerp(range->min_range, range->max_range, randomBetween(0, 100) / 100.0));
    }
    return info;
}
