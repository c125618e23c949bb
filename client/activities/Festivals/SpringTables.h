#pragma once

#include "Activity/ActivityRows.h"

// The bundles of the spring festival: one a day each, and those for the blessings that the player sends.
struct SpringFestivalBoxConfig : ActivityBoxRow, Table<SpringFestivalBoxConfig> {};
struct SpringFestivalFuConfig : ActivityBoxRow, Table<SpringFestivalFuConfig> {
    static constexpr int kBlessing = 10;  // that one sent token brings
};
