#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// What the smithy goes by.

inline constexpr int kSmithOpenLevel = 35;  // of the lord

using WeightPairs = std::vector<std::pair<int, int>>;  // kinds of outcomes, or qualities, and their weights

// What a fortune is worth. The last row's highest value is the most that there can be.
struct LuckyConfig : Table<LuckyConfig> {
    static const LuckyConfig& of(int fortune);

    int id = 0;
    std::string name;  // four characters
    int res_id = 0;    // how bright its sign is, 1 to 5
    int min_num = 0, max_num = 0;
    int weight = 0;
    WeightPairs arise_weight, arise_particular;  // come on top of a fusion's own
    FIELDS(id, name, res_id, min_num, max_num, weight, arise_weight, arise_particular);
};

// The elixirs that raise it. Their number is also their place in DrugPriceConfig's lists.
struct LuckyItemConfig : Table<LuckyItemConfig> {
    int id = 0, item_id = 0, use_num = 0, lucky_value = 0;
    int buy_num = 0;  // a day
    FIELDS(id, item_id, use_num, lucky_value, buy_num);
};
struct DrugPriceConfig : Table<DrugPriceConfig> {
    int id = 0;  // of the first purchase of the day, the second ...
    std::vector<int> item_id, price;
    FIELDS(named("index", id), item_id, price);
};

// What a helper adds to it.
struct HelpConfig : Table<HelpConfig> {
    int id = 0;                 // 1: a friend, 2: one of the legion
    std::pair<int, int> lucky;  // an item that stands for fortune, and how much
    FIELDS(named("type", id), lucky);
};

// A fusion, by the sum of its books' qualities.
struct InosculateSkillConfig : Table<InosculateSkillConfig> {
    static const InosculateSkillConfig* of(int quality);
    static bool takes(int itemId);  // no books that are better than what may come of them

    int id = 0, skill_quality = 0;
    WeightPairs weight, particular;
    int time = 0;
    FIELDS(id, skill_quality, weight, particular, time);
};
// What stands for the outcomes in the preview: 1 to 4 are books, 5 is nothing besides and 6 an addition.
struct PreviewRewardConfig : Table<PreviewRewardConfig> {
    static constexpr int kNothingExtra = 5, kExtra = 6;
    int id = 0, preview = 0;
    FIELDS(id, preview);
};

// An inscription that is made, by the sum of its stones' qualities; null when nothing comes of them.
struct InscriptionQualityConfig : Table<InscriptionQualityConfig> {
    static const InscriptionQualityConfig* of(int quality);

    int id = 0, min_quality = 0, max_quality = 0;
    WeightPairs inscription_quality_weight;  // of 10000
    std::vector<std::tuple<int, int, int>> extra_produce;
    int time = 0;
    std::vector<int> best_item, appear_item;  // the latter in the order of the weights
    FIELDS(id, min_quality, max_quality, inscription_quality_weight, extra_produce, time, best_item, appear_item);
};

// What the masters of inscriptions and of fusions cost, by how often they speed something up.
struct InscriptionCreatorConfig : Table<InscriptionCreatorConfig> {
    int id = 0;
    std::string name;
    int frequency = 0;
    std::pair<int, int> price;
    int discount = 0;
    int derate = 0;  // seconds that he saves
    FIELDS(id, name, frequency, price, discount, derate);
};
struct WorkerFrequencyPriceConfig : Table<WorkerFrequencyPriceConfig> {
    int id = 0, discount = 0;
    std::pair<int, int> price;
    FIELDS(id, discount, price);
};
struct WorkerPriceConfig : Table<WorkerPriceConfig> {
    int id = 0;
    std::string name;
    std::pair<int, int> price, initialization_price;  // of a hire; of a fusion that ends as soon as it has begun
    int time = 0, derate = 0;                         // seconds of a hire; seconds that he saves
    FIELDS(id, name, price, initialization_price, time, derate);
};

// Diamonds to have a job at once: from its start price down to nothing at its end. What a master has saved counts as
// time that has passed.
inline int64_t smithSkipCost(int startPrice, int64_t now, int64_t startTime, int64_t endTime, int saved) {
    const auto passed = static_cast<double>(now - startTime + saved),
               whole = static_cast<double>(endTime - startTime + saved);
    const double share = whole > 0 ? std::clamp(passed / whole, 0., 1.) : 1;
    return static_cast<int64_t>(std::ceil(startPrice * (1 - share / (share + 1) - share / 2)));
}
