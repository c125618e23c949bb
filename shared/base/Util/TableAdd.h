#pragma once

// Adds amounts to a map, each to the amount with the same id: attributes or prices, for example. `more` can be a map, a
// list of pairs or a RewardList.
//
//   AttributeMap sum;
//   tableAdd(sum, row->attributes);
//   tableAdd(sum, row->attributesOfALevel, level);
template <class Sum, class More>
void tableAdd(Sum& sum, const More& more, typename Sum::mapped_type times = 1) {
    for (const auto& [id, amount] : more) sum[id] += static_cast<typename Sum::mapped_type>(amount) * times;
}
