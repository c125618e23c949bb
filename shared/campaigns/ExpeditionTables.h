#pragma once

#include <string>
#include <utility>
#include <vector>

#include "shared/items/ItemTables.h"

// The tables of the expedition.

// The chapters.
struct RemainsLevelConfig : Table<RemainsLevelConfig> {
    int id = 0;
    std::vector<int> guards;  // ids in RemainsConfig, in the order on the map
    int boss = 0;
    FIELDS(id, guards, boss);
};

// A guard, or the boss of a chapter.
struct RemainsConfig : Table<RemainsConfig> {
    int id = 0, icon = 0;  // icon: the hero whose picture he has
    ItemPairs reward;
    FIELDS(id, icon, reward);
};

// The kinds of events that the player can find where he has defeated a guard.
enum class ExpEventTarget {
    kQuestion = 1,  // a quiz
    kPush = 2,      // an offer
    kCave = 3,
    kMystery = 4,  // a merchant
    kTreasure = 5  // a treasure house
};
struct RemainsEventConfig : Table<RemainsEventConfig> {
    int id = 0, icon = 0;  // id: an ExpEventTarget
    std::string name;
    FIELDS(id, name, icon);
};

struct RemainsAchievementConfig : Table<RemainsAchievementConfig> {
    int id = 0, count = 0;  // count: number of defeated guards and bosses
    ItemPairs reward;
    FIELDS(id, count, reward);
};

struct RemainsQuestionBankConfig : Table<RemainsQuestionBankConfig> {
    int id = 0, correct_answer = 0;  // correct_answer: 1 to 4
    std::string question, option_1, option_2, option_3, option_4;
    ItemPairs reward;
    FIELDS(id, question, option_1, option_2, option_3, option_4, correct_answer, reward);
};

// An offer: the player can exchange `turn_in` for `reward`.
struct RemainsPushConfig : Table<RemainsPushConfig> {
    int id = 0, resource = 0;  // resource: the portrait
    std::string desc;
    ItemPairs reward, turn_in;
    FIELDS(id, resource, desc, reward, turn_in);
};

// The conditions for a hero who enters a cave: a minimum level, number of stars or quality, a certain country, or a
// certain hero.
enum class ExpCondType {
    kLevel = 1,
    kStar = 2,
    kQuality = 3,
    kCountry = 4,
    kId = 5
};
// What happens to the hero in the cave.
enum class CaveSubEvent {
    kUnknown = 0,  // no hero has entered the cave yet
    kBleeding = 1,
    kDeath = 2,
    kReward = 3,
    kRecluse = 4  // a hermit, who has a gift for the player
};
struct RemainsCaveConfig : Table<RemainsCaveConfig> {
    int id = 0, resource = 0;
    std::string desc;
    std::vector<std::pair<int, int>> hero_condition;  // pairs of an ExpCondType and a value; empty: no conditions
    // super_reward is the gift of a hermit, and nomal_reward is found without a hermit. If `reward` isn't empty, it
    // replaces both.
    ItemPairs super_reward, nomal_reward, reward;
    ItemPairs getReward(CaveSubEvent outcome) const {
        if (outcome != CaveSubEvent::kReward && outcome != CaveSubEvent::kRecluse) return {};
        if (!reward.empty()) return reward;
        return outcome == CaveSubEvent::kRecluse ? super_reward : nomal_reward;
    }
    FIELDS(id, resource, desc, hero_condition, super_reward, nomal_reward, reward);
};

// The goods of the merchants. Requests identify them by `position`, which is unique only for one merchant.
struct RemainsBusinessmanConfig : Table<RemainsBusinessmanConfig> {
    int id = 0, position = 0, buy_limit = 0;
    std::pair<int, int> shop_item, cost_item;
    FIELDS(id, position, shop_item, cost_item, buy_limit);
};

// The prizes for good customers of a merchant.
struct RemainsSuperPrizeConfig : Table<RemainsSuperPrizeConfig> {
    int id = 0, yuanbao_cost = 0;  // yuanbao_cost: diamonds that the player must have spent with the merchant
    ItemPairs reward;
    FIELDS(id, reward, yuanbao_cost);
};

struct RemainsTreasureConfig : Table<RemainsTreasureConfig> {
    int id = 0;
    std::pair<int, int> treasure;
    FIELDS(id, treasure);
};
