#pragma once

#include "shared/activities/ActivityRow.h"

// The bundles of the spring festival: the daily ones (新春宝箱), and those that open with the blessing value
// (新春祈福).
struct SpringFestivalBoxConfig : ActivityBoxRow, Table<SpringFestivalBoxConfig> {};
struct SpringFestivalFuConfig : ActivityBoxRow, Table<SpringFestivalFuConfig> {
    static constexpr int kBlessing = 10;  // blessing value for each token that the player sends
};
