#pragma once

#include <nlohmann/json.hpp>
#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// Rows of FunctionNoticeConfig that code asks for.
enum class FunctionOpenId {
    kMingWang = 4,
    kTreasure = 7,
    kRefine = 8,
    kArmyArrays = 9,
    kDrum = 10,
    kWangDao = 11,
    kFate = 15,
    kCountryArrays = 21,
    kJueWei = 25,
    kBeasts = 29,
    kTactics = 30,
    kPoints = 33,
    kLordEquip = 36,
    kSaint = 40,
    kTroops = 41,
    kSciences = 42,
    kSkills = 43,
    kEquip = 44,
    kDeputies = 46
};

// When a feature opens, what the player hears of it before, and what he gets for it.
struct FunctionNoticeConfig : Table<FunctionNoticeConfig> {
    enum class Condition {
        kLordLevel = 1,
        kMainHall,
        kMatchTier,
        kServerDay,
        kRoleDay
    };
    struct Panel {
        std::string name;  // a dialog, or a feature's key
        nlohmann::json arg;
        FIELDS(name, arg);
    };
    int id = 0;
    std::string name, desc;
    std::string icon, character;  // its picture, and the sign that stands in for it
    Condition open_condition = Condition::kLordLevel;
    int open_level = 0;  // the level, tier or day of the condition
    int open_tier = 0;   // of the ranked match, which opens it as well
    int is_notice = 0;   // 1: announced on the home screen
    Panel panel;
    int order = 0;  // of what makes stronger: what gives most is the first
    std::vector<std::pair<int, int64_t>> reward;

    FIELDS(id, name, desc, icon, character, open_condition, open_level, open_tier, is_notice, panel, order, reward);
};
