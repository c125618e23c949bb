#pragma once

#include "Metadatas/TableRows.h"
#include "WarMap/GameMap.h"
#include "WarWeek/WarCalendar.h"

// When wars are fought, each week. Rows 1 to 3 are the first runs of the maps of those numbers.
struct PlayTypeConfig : Table<PlayTypeConfig>, WarWeek {
    int id = 0;
    GameMapType map_type = GameMapType::kNone;
    int protect_time = 0;  // seconds before the fighting in which players stand on the rescue war's map
    MORE_FIELDS(WarWeek, named("type", id), map_type, protect_time);
};
