#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Item/ItemTables.h"

// The expedition into the relics.

// Its chapters.
struct RemainsLevelConfig : Table<RemainsLevelConfig> {
    int id = 0;
    std::vector<int> guards;  // their rows in RemainsConfig, as the map shows them
    int boss = 0;
    FIELDS(id, guards, boss);
};

// A guard, or the boss of a chapter.
struct RemainsConfig : Table<RemainsConfig> {
    int id = 0, icon = 0;  // a hero's card
    ItemPairs reward;
    FIELDS(id, icon, reward);
};

// What may lie where a guard has fallen.
enum class ExpEventTarget {
    kQuestion = 1,  // a quiz
    kPush = 2,      // an offer
    kCave = 3,
    kMystery = 4,  // a merchant
    kTreasure = 5  // a treasure house
};
struct RemainsEventConfig : Table<RemainsEventConfig> {
    int id = 0, icon = 0;  // the kind
    std::string name;
    FIELDS(id, name, icon);
};

struct RemainsAchievementConfig : Table<RemainsAchievementConfig> {
    int id = 0, count = 0;  // guards beaten
    ItemPairs reward;
    FIELDS(id, count, reward);
};

struct RemainsQuestionBankConfig : Table<RemainsQuestionBankConfig> {
    int id = 0, correct_answer = 0;  // 1 to 4
    std::string question, option_1, option_2, option_3, option_4;
    ItemPairs reward;
    FIELDS(id, question, option_1, option_2, option_3, option_4, correct_answer, reward);
};

// Somebody offers something for something.
struct RemainsPushConfig : Table<RemainsPushConfig> {
    int id = 0, resource = 0;  // his portrait
    std::string desc;
    ItemPairs reward, turn_in;
    FIELDS(id, resource, desc, reward, turn_in);
};

// What a cave asks of the hero who goes in: at least this level, these stars, this quality; or just this country, or
// him.
enum class ExpCondType {
    kLevel = 1,
    kStar = 2,
    kQuality = 3,
    kCountry = 4,
    kId = 5
};
// What becomes of him there.
enum class CaveSubEvent {
    kUnknown = 0,  // nobody was there yet
    kBleeding = 1,
    kDeath = 2,
    kReward = 3,
    kRecluse = 4  // a hermit has something for the lord
};
struct RemainsCaveConfig : Table<RemainsCaveConfig> {
    int id = 0, resource = 0;
    std::string desc;
    std::vector<std::pair<int, int>> hero_condition;  // by ExpCondType; empty: anybody may go in
    // What a hermit gives, what else may lie there, and what takes the place of both.
    ItemPairs super_reward, nomal_reward, reward;
    ItemPairs getReward(CaveSubEvent outcome) const {
        if (outcome != CaveSubEvent::kReward && outcome != CaveSubEvent::kRecluse) return {};
        if (!reward.empty()) return reward;
        return outcome == CaveSubEvent::kRecluse ? super_reward : nomal_reward;
    }
    FIELDS(id, resource, desc, hero_condition, super_reward, nomal_reward, reward);
};

// The goods of merchants. The server knows them by their position, which those of another merchant may have too.
struct RemainsBusinessmanConfig : Table<RemainsBusinessmanConfig> {
    int id = 0, position = 0, buy_limit = 0;
    std::pair<int, int> shop_item, cost_item;
    FIELDS(id, position, shop_item, cost_item, buy_limit);
};

// What a merchant's best customers may choose from.
struct RemainsSuperPrizeConfig : Table<RemainsSuperPrizeConfig> {
    int id = 0, yuanbao_cost = 0;  // diamonds spent with him
    ItemPairs reward;
    FIELDS(id, reward, yuanbao_cost);
};

struct RemainsTreasureConfig : Table<RemainsTreasureConfig> {
    int id = 0;
    std::pair<int, int> treasure;
    FIELDS(id, treasure);
};
