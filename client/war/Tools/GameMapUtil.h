#pragma once

#include "shared/war/GameMap.h"

// Functions for developers of the war maps. No button of the game uses them.
namespace GameMapUtil {
// Replaces the server by a simulation inside the client (LegionTestManager). With `forceEnter`, a war begins and its
// map opens. "isWarTest" in data/developer.json does this at the start.
void getTestor(GameMapType map, bool forceEnter);
void enterMap(GameMapType map);
void getEditor(GameMapType map);  // opens the cell editor (LegionEditScene)
}  // namespace GameMapUtil
