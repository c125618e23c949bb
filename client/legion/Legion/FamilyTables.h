#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Legion/FamilyTypes.h"
#include "Metadatas/TableRows.h"

using FamilyPairs = std::vector<std::pair<int, int>>;

// The levels of a legion.
struct FamilyLevelConfig : Table<FamilyLevelConfig> {
    int id = 0;               // the level
    int limit = 0;            // members, before the council hall adds some
    int type = 0;             // the score that it takes
    FamilyPairs title_limit;  // how many may hold a post
    FIELDS(named("level", id), limit, type, title_limit);
    // Levels beyond the last row are like that.
    static const FamilyLevelConfig& of(int level);
};

// The kinds of donations.
struct ContributeConfig : Table<ContributeConfig> {
    int id = 0;
    FamilyPairs upcost;
    int funds = 0, contribution = 0, score = 0;  // for the legion, for the member, towards the boxes
    std::string name;
    FIELDS(id, upcost, funds, contribution, score, name);
};

// The boxes that the donations of a day open to each member.
struct ContributeBoxConfig : Table<ContributeBoxConfig> {
    int id = 0;
    FamilyPairs reward;
    int score = 0;      // of the legion
    int frequency = 0;  // donations of the member himself
    std::string name;
    FIELDS(id, reward, score, frequency, name);
};

// The dividend of a post.
struct LegionShareConfig : Table<LegionShareConfig> {
    static const LegionShareConfig* of(int hall, int post) { return find(keyOf(hall, 100, post)); }

    int id = 0;  // level of the council hall * 100 + post
    FamilyPairs office;
    FIELDS(named("level", id), office);
};

// A legion's building at one of its levels.
struct LegionBuildingConfig : Table<LegionBuildingConfig> {
    int id = 0;    // 10000 + type * 100 + level
    int type = 0;  // FamilyBuildType
    std::string name;
    FamilyPairs unlocking, upcondition;  // buildings and levels: to build it, to raise it from here
    FamilyPairs upcost, maintaincost;    // from here to the next level; an hour's upkeep
    std::vector<std::pair<int, double>> routine_prerogative, maintain_prerogative;  // as a rule, in low maintenance
    std::string desp1, desp2;                                                       // the same in words
    FIELDS(named("num", id), named("id", type), name, unlocking, upcondition, upcost, maintaincost, routine_prerogative,
           maintain_prerogative, desp1, desp2);
    double getPrerogative(FamilyPrerogativeType kind, bool isNormal = true) const {
        double sum = 0;
        for (const auto& [granted, value] : isNormal ? routine_prerogative : maintain_prerogative) {
            if (granted == static_cast<int>(kind)) sum += value;
        }
        return sum;
    }
    // Null for a level that the building doesn't have.
    static const LegionBuildingConfig* of(FamilyBuildType type, int level) {
        return find(keyOf(keyOf(1, 100, static_cast<int>(type)), 100, level));
    }
};

// What all heroes gain when every science has reached a level.
struct TechnologyAdditionConfig : Table<TechnologyAdditionConfig> {
    int id = 0;
    FamilyPairs condition;                          // kinds of troops and the level, the same for all
    std::vector<std::pair<int, double>> attribute;  // attribute ids and values
    std::string text1, text2;
    FIELDS(id, condition, attribute, text1, text2);
};

// The military ranks that a legion gives to its members; 1 is the highest.
struct LegionMilitaryConfig : Table<LegionMilitaryConfig> {
    int id = 0;
    std::string name;
    std::vector<std::pair<int, double>> impact;  // attribute ids and values, for all heroes of who holds it
    std::string text0, text1;                    // the same in words: of any rank, of one's own
    FIELDS(named("sequence", id), name, impact, text0, text1);
};
