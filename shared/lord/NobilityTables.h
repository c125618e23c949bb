#pragma once

#include <string>
#include <utility>
#include <vector>

#include "shared/activities/AchieveTables.h"

// The titles of nobility (爵位), from 1 without gaps.
struct NobilityTitleConfig : Table<NobilityTitleConfig> {
    int id = 0;
    std::string name;
    // The picture of its seal; character and colours of the drawn seal if the picture is missing.
    std::string icon, character, tones;
    std::vector<int> promotion_conditions;           // ids in PromotionConditionsConfig: what the next title requires
    int privilege1 = 0;                              // how many more seconds of an upgrade the player can skip for free
    std::vector<std::pair<int, double>> privilege3;  // attributes that all heroes get
    // Texts with two placeholders for ids of colours; empty if the title has fewer benefits.
    std::string privilege_desc1, privilege_desc2, privilege_desc3, privilege_desc4;
    std::vector<std::pair<int, int>> reward;
    FIELDS(id, name, icon, character, tones, promotion_conditions, privilege1, privilege3, privilege_desc1,
           privilege_desc2, privilege_desc3, privilege_desc4, reward);

    std::vector<const std::string*> descriptions() const {
        return {&privilege_desc1, &privilege_desc2, &privilege_desc3, &privilege_desc4};
    }
};

struct PromotionConditionsConfig : Table<PromotionConditionsConfig>, MissionRow {};
