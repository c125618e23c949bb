#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"
#include "shared/legion/FamilyTypes.h"

using FamilyPairs = std::vector<std::pair<int, int>>;

// The levels of a legion.
struct FamilyLevelConfig : Table<FamilyLevelConfig> {
    int id = 0;               // the level
    int limit = 0;            // maximum number of members, without those that the council hall adds
    int type = 0;             // required score
    FamilyPairs title_limit;  // posts, and how many members can hold each; doesn't count for plain members
    FIELDS(named("level", id), limit, type, title_limit);
    // Returns the last row for higher levels.
    static const FamilyLevelConfig& of(int level);
};

// The kinds of donations (祭祀).
struct ContributeConfig : Table<ContributeConfig> {
    int id = 0;
    FamilyPairs upcost;
    // What a donation is worth: for the legion's funds, for the member's contribution, and for unlocking the boxes.
    int funds = 0, contribution = 0, score = 0;
    std::string name;
    FIELDS(id, upcost, funds, contribution, score, name);
};

// The reward boxes for the legion's donations of a day.
struct ContributeBoxConfig : Table<ContributeBoxConfig> {
    int id = 0;
    FamilyPairs reward;
    int score = 0;      // required donation score of the legion
    int frequency = 0;  // required donations of the member himself
    std::string name;
    FIELDS(id, reward, score, frequency, name);
};

// The dividend (分红) for each post.
struct LegionShareConfig : Table<LegionShareConfig> {
    static Found<LegionShareConfig> of(int hall, int post) { return find(keyOf(hall, 100, post)); }

    int id = 0;  // level of the council hall * 100 + post
    FamilyPairs office;
    FIELDS(named("level", id), office);
};

// A building of the legion at one of its levels.
struct LegionBuildingConfig : Table<LegionBuildingConfig> {
    int id = 0;    // 10000 + type * 100 + level
    int type = 0;  // FamilyBuildType
    std::string name;
    FamilyPairs unlocking, upcondition;  // required buildings and their levels: for building it, and for the next level
    FamilyPairs upcost, maintaincost;    // cost of the next level; upkeep per hour
    // The building's effects in normal state, and while its upkeep isn't paid.
    std::vector<std::pair<int, double>> routine_prerogative, maintain_prerogative;
    std::string desp1, desp2;  // descriptions of these effects
    FIELDS(named("num", id), named("id", type), name, unlocking, upcondition, upcost, maintaincost, routine_prerogative,
           maintain_prerogative, desp1, desp2);
    double getPrerogative(FamilyPrerogativeType kind, bool isNormal = true) const {
        double sum = 0;
        for (const auto& [granted, value] : isNormal ? routine_prerogative : maintain_prerogative) {
            if (granted == static_cast<int>(kind)) sum += value;
        }
        return sum;
    }
    // Null if the building doesn't have this level.
    static Found<LegionBuildingConfig> of(FamilyBuildType type, int level) {
        return find(keyOf(keyOf(1, 100, static_cast<int>(type)), 100, level));
    }
};

// The bonus for all heroes when every science has reached a certain level (科技增幅).
struct TechnologyAdditionConfig : Table<TechnologyAdditionConfig> {
    int id = 0;
    FamilyPairs condition;  // troop types and the required level, which is the same for all of them
    std::vector<std::pair<int, double>> attribute;  // attribute ids and values
    std::string text1, text2;
    FIELDS(id, condition, attribute, text1, text2);
};

// The military ranks (军衔) that a legion gives to its members; 1 is the highest.
struct LegionMilitaryConfig : Table<LegionMilitaryConfig> {
    int id = 0;
    std::string name;
    std::vector<std::pair<int, double>> impact;  // ids and values of attributes, for all heroes of the member
    std::string text0, text1;  // description of the bonus, in a list of ranks and for the player's own rank
    FIELDS(named("sequence", id), name, impact, text0, text1);
};
