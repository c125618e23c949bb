/*
 * Gives the king war's two manager hooks: listening subscribes to nothing, and joining is answered
 * with false.
 */
#include "LegionEntrant/EntrantManager.h"
#include "LegionEntrant/KingWarData.h"

void EntrantManager::listenKingWar() {}
bool EntrantManager::isJoinKingWar() { return false; }
