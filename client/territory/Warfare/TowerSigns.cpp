#include "Serialize.h"
#include "Territory/TerrSign.h"
#include "Warfare/WarfareManager.h"

// Who sits in a room of the drill ground stays out of the towers, which have rooms of their own.

static const TerrSign::Rule rooms{.refusal = [] {
    return WarfareManager::instance().hasTeam() ? Serialize::text("Warfare_hasTeam") : std::string();
}};
static const TerrSign riverTower("ZhenHeTa", rooms), warTower("ZhanYiTa", rooms);
