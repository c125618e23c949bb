#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Family/FamilyTypes.h"
#include "Metadatas/TableRows.h"

using FamilyPairs = std::vector<std::pair<int, int>>;

// The levels of a legion.
struct FamilyLevelConfig : Table<FamilyLevelConfig> {
    int id = 0;               // the level
    int limit = 0;            // members, before the council hall adds some
    int type = 0;             // the score that it takes
    FamilyPairs title_limit;  // how many may hold a post
    static void bind(Columns<FamilyLevelConfig>& c) {
        c("level", &FamilyLevelConfig::id)("limit", &FamilyLevelConfig::limit)("type", &FamilyLevelConfig::type);
        c("title_limit", &FamilyLevelConfig::title_limit);
    }
    // Levels beyond the last row are like that.
    static const FamilyLevelConfig& of(int level);
};

// The kinds of donations.
struct ContributeConfig : Table<ContributeConfig> {
    int id = 0;
    FamilyPairs upcost;
    int funds = 0, contribution = 0, score = 0;  // for the legion, for the member, towards the boxes
    std::string name;
    static void bind(Columns<ContributeConfig>& c) {
        c("id", &ContributeConfig::id)("upcost", &ContributeConfig::upcost)("funds", &ContributeConfig::funds);
        c("contribution", &ContributeConfig::contribution)("score", &ContributeConfig::score);
        c("name", &ContributeConfig::name);
    }
};

// The boxes that the donations of a day open to each member.
struct ContributeBoxConfig : Table<ContributeBoxConfig> {
    int id = 0;
    FamilyPairs reward;
    int score = 0;      // of the legion
    int frequency = 0;  // donations of the member himself
    std::string name;
    static void bind(Columns<ContributeBoxConfig>& c) {
        c("id", &ContributeBoxConfig::id)("reward", &ContributeBoxConfig::reward)("score", &ContributeBoxConfig::score);
        c("frequency", &ContributeBoxConfig::frequency)("name", &ContributeBoxConfig::name);
    }
};

// The dividend of a post.
struct LegionShareConfig : Table<LegionShareConfig> {
    int id = 0;  // level of the council hall * 100 + post
    FamilyPairs office;
    static void bind(Columns<LegionShareConfig>& c) {
        c("level", &LegionShareConfig::id)("office", &LegionShareConfig::office);
    }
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
    static void bind(Columns<LegionBuildingConfig>& c) {
        c("num", &LegionBuildingConfig::id)("id", &LegionBuildingConfig::type)("name", &LegionBuildingConfig::name);
        c("unlocking", &LegionBuildingConfig::unlocking)("upcondition", &LegionBuildingConfig::upcondition);
        c("upcost", &LegionBuildingConfig::upcost)("maintaincost", &LegionBuildingConfig::maintaincost);
        c("routine_prerogative", &LegionBuildingConfig::routine_prerogative);
        c("maintain_prerogative", &LegionBuildingConfig::maintain_prerogative);
        c("desp1", &LegionBuildingConfig::desp1)("desp2", &LegionBuildingConfig::desp2);
    }
    // Null for a level that the building doesn't have.
    static const LegionBuildingConfig* of(FamilyBuildType type, int level) {
        return find(10000 + static_cast<int>(type) * 100 + level);
    }
};

// What all heroes gain when every science has reached a level.
struct TechnologyAdditionConfig : Table<TechnologyAdditionConfig> {
    int id = 0;
    FamilyPairs condition;                          // kinds of troops and the level, the same for all
    std::vector<std::pair<int, double>> attribute;  // attribute ids and values
    std::string text1, text2;
    static void bind(Columns<TechnologyAdditionConfig>& c) {
        c("id", &TechnologyAdditionConfig::id)("condition", &TechnologyAdditionConfig::condition);
        c("attribute", &TechnologyAdditionConfig::attribute)("text1", &TechnologyAdditionConfig::text1);
        c("text2", &TechnologyAdditionConfig::text2);
    }
};

// The military ranks that a legion gives to its members; 1 is the highest.
struct LegionMilitaryConfig : Table<LegionMilitaryConfig> {
    int id = 0;
    std::string name;
    std::vector<std::pair<int, double>> impact;  // attribute ids and values, for all heroes of who holds it
    std::string text0, text1;                    // the same in words: of any rank, of one's own
    static void bind(Columns<LegionMilitaryConfig>& c) {
        using Row = LegionMilitaryConfig;
        c("sequence", &Row::id)("name", &Row::name)("impact", &Row::impact);
        c("text0", &Row::text0)("text1", &Row::text1);
    }
};
