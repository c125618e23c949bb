#pragma once

#include "Metadatas/TableRows.h"
#include "shared/war/GameMap.h"
#include "shared/war/WarCalendar.h"

// The weekly dates of the wars. A war can have several rows. Rows 1 to 3 are the first dates of the maps with these
// numbers in GameMapType.
struct PlayTypeConfig : Table<PlayTypeConfig>, WarWeek {
    int id = 0;
    GameMapType map_type = GameMapType::kNone;
    int protect_time = 0;  // the rescue war's map opens this many seconds before the fights begin
    MORE_FIELDS(WarWeek, named("type", id), map_type, protect_time);
};
