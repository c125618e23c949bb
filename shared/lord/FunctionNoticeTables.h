#pragma once

#include <nlohmann/json.hpp>
#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// Features whose level the code reads.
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
};  // rows of FunctionNoticeConfig

// The features: when they open, how the game announces them, and the reward for the player when they have opened.
struct FunctionNoticeConfig : Table<FunctionNoticeConfig> {
    enum class Condition {
        kLordLevel = 1,
        kMainHall,
        kMatchTier,
        kServerDay,
        kRoleDay
    };
    struct Panel {
        std::string name;  // a dialog, or a key from ViewUtil::addJump()
        nlohmann::json arg;
        FIELDS(name, arg);
    };
    int id = 0;
    std::string name, desc;
    std::string icon, character;  // its picture; a character for the drawn icon if the picture is missing
    Condition open_condition = Condition::kLordLevel;
    int open_level = 0;  // the level, tier or day that open_condition requires
    int open_tier = 0;   // tier in ranked matches that also opens the feature; 0: none
    int is_notice = 0;   // 1: the home screen announces the feature
    Panel panel;
    // Order among the features that strengthen the lord or his heroes. Those that usually give the most fight power
    // come first.
    int order = 0;
    std::vector<std::pair<int, int64_t>> reward;

    FIELDS(id, name, desc, icon, character, open_condition, open_level, open_tier, is_notice, panel, order, reward);
};
