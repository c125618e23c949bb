#pragma once

#include "WarMap/GameMap.h"

// What developers start wars with. No screen of the game leads here.
namespace GameMapUtil {
// A server inside the client answers the requests of a war from now on; `forceEnter`: the war begins, and its map
// opens. "isWarTest" in data/developer.json starts the client so.
void getTestor(GameMapType map, bool forceEnter);
void enterMap(GameMapType map);
void getEditor(GameMapType map);  // draws the lands of its cities
}  // namespace GameMapUtil
