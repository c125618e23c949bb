#pragma once

#include "LegionEntrant/WarCalendar.h"
#include "Map/GameMap.h"
#include "Metadatas/TableRows.h"

// When wars are fought, each week. Rows 1 to 3 are the first runs of the maps of those numbers.
struct PlayTypeConfig : Table<PlayTypeConfig>, WarWeek {
    int id = 0;
    GameMapType map_type = GameMapType::kNone;
    int protect_time = 0;  // seconds before the fighting in which players stand on the rescue war's map
    static void bind(Columns<PlayTypeConfig>& c) {
        using Row = PlayTypeConfig;
        c("type", &Row::id)("map_type", &Row::map_type)("open_day", &WarWeek::open_day);
        c("preview_start_time", &WarWeek::preview_start_time)("preview_end_time", &WarWeek::preview_end_time);
        c("sign_up_start_time", &WarWeek::sign_up_start_time)("sign_up_end_time", &WarWeek::sign_up_end_time);
        c("create_group", &WarWeek::create_group)("fight_start_time", &WarWeek::fight_start_time);
        c("fight_end_time", &WarWeek::fight_end_time)("button_disappear_time", &WarWeek::button_disappear_time);
        c("protect_time", &Row::protect_time);
    }
};
