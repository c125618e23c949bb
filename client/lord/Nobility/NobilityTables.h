#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Missions/AchieveTables.h"

// The titles of nobility, from 1 up without gaps.
struct NobilityTitleConfig : Table<NobilityTitleConfig> {
    int id = 0;
    std::string name;
    std::string icon, character, tones;     // its seal; the sign and the ribbon of the one that is painted instead
    std::vector<int> promotion_conditions;  // for the next title
    int privilege1 = 0;                     // seconds at the end of an upgrade that cost nothing
    std::vector<std::pair<int, double>> privilege3;                                  // for all heroes
    std::string privilege_desc1, privilege_desc2, privilege_desc3, privilege_desc4;  // with two colours to fill in
    std::vector<std::pair<int, int>> reward;
    FIELDS(id, name, icon, character, tones, promotion_conditions, privilege1, privilege3, privilege_desc1,
           privilege_desc2, privilege_desc3, privilege_desc4, reward);

    std::vector<const std::string*> descriptions() const {
        return {&privilege_desc1, &privilege_desc2, &privilege_desc3, &privilege_desc4};
    }
};

struct PromotionConditionsConfig : Table<PromotionConditionsConfig>, MissionRow {};
