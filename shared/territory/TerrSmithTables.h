#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// Constants and tables of the smithy.

inline constexpr int kSmithOpenLevel = 35;  // required level of the lord

using WeightPairs = std::vector<std::pair<int, int>>;  // pairs of a possible result and its weight

// The effects of the fortune. The max_num of the last row is the highest possible fortune.
struct LuckyConfig : Table<LuckyConfig> {
    static const LuckyConfig& of(int fortune);

    int id = 0;
    std::string name;  // four characters, which the sign shows
    int res_id = 0;    // number of the sign's colours, 1 to 5
    int min_num = 0, max_num = 0;
    int weight = 0;
    WeightPairs arise_weight, arise_particular;  // added to the weights of a fusion
    FIELDS(id, name, res_id, min_num, max_num, weight, arise_weight, arise_particular);
};

// The elixirs that raise the fortune. An elixir's id is also its position in the lists of DrugPriceConfig.
struct LuckyItemConfig : Table<LuckyItemConfig> {
    int id = 0, item_id = 0, use_num = 0, lucky_value = 0;
    int buy_num = 0;  // possible purchases per day
    FIELDS(id, item_id, use_num, lucky_value, buy_num);
};
struct DrugPriceConfig : Table<DrugPriceConfig> {
    int id = 0;  // 1: an elixir's first purchase of the day, 2: its second ...
    std::vector<int> item_id, price;
    FIELDS(named("index", id), item_id, price);
};

// How much a helper raises the fortune.
struct HelpConfig : Table<HelpConfig> {
    int id = 0;                 // 1: a friend, 2: a legion member
    std::pair<int, int> lucky;  // an item that represents fortune, and the amount
    FIELDS(named("type", id), lucky);
};

// The possible results of a fusion, by the sum of the books' qualities.
struct InosculateSkillConfig : Table<InosculateSkillConfig> {
    static Found<InosculateSkillConfig> of(int quality);
    static bool takes(int itemId);  // true for skill books whose quality is at most orange

    int id = 0, skill_quality = 0;
    WeightPairs weight, particular;
    int time = 0;
    FIELDS(id, skill_quality, weight, particular, time);
};
// The items that represent the results in the preview. Ids 1 to 4: skill books, 5: no additional item, 6: an additional
// item.
struct PreviewRewardConfig : Table<PreviewRewardConfig> {
    static constexpr int kNothingExtra = 5, kExtra = 6;
    int id = 0, preview = 0;
    FIELDS(id, preview);
};

// The possible results of making an inscription, by the sum of the materials' qualities. of() returns null if the
// materials produce nothing.
struct InscriptionQualityConfig : Table<InscriptionQualityConfig> {
    static Found<InscriptionQualityConfig> of(int quality);

    int id = 0, min_quality = 0, max_quality = 0;
    WeightPairs inscription_quality_weight;  // weights are parts of 10000
    std::vector<std::tuple<int, int, int>> extra_produce;
    int time = 0;
    std::vector<int> best_item, appear_item;  // appear_item has the order of the weights
    FIELDS(id, min_quality, max_quality, inscription_quality_weight, extra_produce, time, best_item, appear_item);
};

// The prices of the master of inscriptions (打造师), by the number of times that he helps.
struct InscriptionCreatorConfig : Table<InscriptionCreatorConfig> {
    int id = 0;
    std::string name;
    int frequency = 0;
    std::pair<int, int> price;
    int discount = 0;
    int derate = 0;  // seconds that the master saves each time
    FIELDS(id, name, frequency, price, discount, derate);
};
// The prices of the master of fusions (融合师). Rows with the same id in InscriptionCreatorConfig contain the number of
// times that he helps.
struct WorkerFrequencyPriceConfig : Table<WorkerFrequencyPriceConfig> {
    int id = 0, discount = 0;
    std::pair<int, int> price;
    FIELDS(id, discount, price);
};
// The master of fusions (融合师).
struct WorkerPriceConfig : Table<WorkerPriceConfig> {
    int id = 0;
    std::string name;
    // For hiring him, and for finishing a fusion right after its start.
    std::pair<int, int> price, initialization_price;
    int time = 0, derate = 0;  // seconds for which the master is hired, and seconds that he saves
    FIELDS(id, name, price, initialization_price, time, derate);
};

// Returns the diamonds for finishing a job immediately. The price falls from `startPrice` to 0 at the end. Time that a
// master has saved counts as passed.
inline int64_t smithSkipCost(int startPrice, int64_t now, int64_t startTime, int64_t endTime, int saved) {
    const auto passed = static_cast<double>(now - startTime + saved),
               whole = static_cast<double>(endTime - startTime + saved);
    const double share = whole > 0 ? std::clamp(passed / whole, 0., 1.) : 1;
    return static_cast<int64_t>(std::ceil(startPrice * (1 - share / (share + 1) - share / 2)));
}
