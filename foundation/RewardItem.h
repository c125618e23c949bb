#pragma once

#include <cstdint>
#include <nlohmann/json_fwd.hpp>
#include <vector>

// A reward or a price: the id of an item and how many. Currencies and hero cards are items, too.
struct RewardItem {
    int id = 0;
    int64_t count = 0;

    RewardItem() = default;
    RewardItem(int itemId, int64_t itemCount) : id(itemId), count(itemCount) {}
    // From a pair in a table.
    template <class N>
    RewardItem(const std::pair<int, N>& pair) : id(pair.first), count(pair.second) {}  // NOLINT
};
using RewardList = std::vector<RewardItem>;

// Converts the pairs of a table, or messages with the fields id and num.
template <class List>
RewardList rewardsOf(const List& list) {
    RewardList rewards;
    for (const auto& entry : list) {
        if constexpr (requires { entry.num(); })
            rewards.emplace_back(entry.id(), entry.num());
        else
            rewards.emplace_back(entry);
    }
    return rewards;
}

// Reads {"id": 101, "count": 5}, {"id": 101, "num": 5} or [101, 5].
void from_json(const nlohmann::json& json, RewardItem& item);
void to_json(nlohmann::json& json, const RewardItem& item);  // writes [101, 5]
