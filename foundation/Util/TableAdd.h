#pragma once

// Adds up amounts by id: attributes, costs, returns. What is added may be a map, a list of pairs or a RewardList.
//
//   AttributeMap sum;
//   tableAdd(sum, row->attributes);
//   tableAdd(sum, row->attributesOfALevel, level);
template <class Sum, class More>
void tableAdd(Sum& sum, const More& more, typename Sum::mapped_type times = 1) {
    for (const auto& [id, amount] : more) sum[id] += static_cast<typename Sum::mapped_type>(amount) * times;
}
