#pragma once

#include "Hero/HeroTables.h"

// How many of the strongest heroes make the saint level at this level of their lord.
inline int saintHeroesAt(int64_t lordLevel) {
    const auto& rows = SaintHeroConfig::rows();
    for (const SaintHeroConfig& row : rows) {
        if (row.min_level <= lordLevel && lordLevel <= row.max_level) return row.hero_num;
    }
    return rows.empty() ? 0 : rows.back().hero_num;
}
