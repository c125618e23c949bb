#pragma once

#include "shared/heroes/HeroTables.h"

// Returns how many of the player's strongest heroes count for the saint level (武圣). It depends on the lord's level.
inline int saintHeroesAt(int64_t lordLevel) {
    const auto& rows = SaintHeroConfig::rows();
    for (const SaintHeroConfig& row : rows) {
        if (row.min_level <= lordLevel && lordLevel <= row.max_level) return row.hero_num;
    }
    return rows.empty() ? 0 : rows.back().hero_num;
}
