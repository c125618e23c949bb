/*
 * Turns the battlefield tables into positions, without keeping any state. Each lookup starts from
 * the map of the troop's player and falls back to a default, except slotOf(), whose callers must
 * handle null.
 */
#include "Battle/TroopsPlace.h"

#include <algorithm>

#include "Battle/BattlePlayer.h"
#include "Util/FindIn.h"
#include "platform/AppCofing.h"

namespace {

const BattleSceneConfig& sceneOfTroops(const BattlePerformer& troops) {
    return TroopsPlace::sceneOf(troops.getPlayer().getMapInfoId());
}

// Returns the distance from the middle of the troop to its foremost soldiers.
float reachOf(const BattlePerformer& troops) {
    // Starting at 0 means that soldiers behind the middle (negative x) never shorten the reach.
    float reach = 0;
    for (const auto& soilder : TroopsPlace::formationOf(troops).stand_format) reach = std::max(reach, soilder.x);
    const auto* slot = TroopsPlace::slotOf(troops);
    return reach * (slot ? slot->scale : 1);
}

}  // namespace

const BattleSceneConfig& TroopsPlace::sceneOf(int mapInfoId) {
    const auto scene = BattleSceneConfig::find(mapInfoId);
    return scene ? *scene : BattleSceneConfig::rows().front();
}

const BattleSoilderConfig& TroopsPlace::formationOf(const BattlePerformer& troops) {
    constexpr int kInfantry = 1, kWall = 5;
    const std::vector<int>& ids = sceneOfTroops(troops).soilder;
    const int type = troops.getSoilderId();
    // Types 1 to 4 select their own entry, and others select entry 1. The wall takes entry 5
    // whatever its type is. Entries count from 1, hence the - 1 below.
    const int entry = troops.isWall() ? kWall : type >= kInfantry && type < kWall ? type : kInfantry;
    const auto row = entry <= static_cast<int>(ids.size())
                         ? BattleSoilderConfig::find(ids[static_cast<size_t>(entry) - 1])
                         : nullptr;
    return row ? *row : BattleSoilderConfig::rows().front();
}

const BattleSceneConfig::Troop* TroopsPlace::slotOf(const BattlePerformer& troops) {
    const auto& slots = sceneOfTroops(troops).troop;
    return findIn(slots, troops.getId());
}

Vec TroopsPlace::getConfigPosition(const BattlePerformer& troops) {
    const auto* slot = slotOf(troops);
    return slot ? Vec{slot->x, slot->y} : Vec{AppCofing::designSize.width / 2, AppCofing::designSize.height / 2};
}

Vec TroopsPlace::getAttackPoint(const BattlePerformer& troops, const BattlePerformer& attacker) {
    const BattleSoilderConfig& formation = formationOf(troops);
    const float front = troops.isEnemy() ? -1 : 1;  // direction in which the troop faces
    Vec point = getConfigPosition(troops) + Vec{front * formation.attack_point.x, formation.attack_point.y};
    if (troops.isWall()) return point;
    // Keeps the foremost soldiers of both troops apart. An enemy at x = 800 with attack_point.x =
    // 20 and reach 50 stops an attacker with reach 40 at 800 - 20 - 50 - 40 = 690.
    point.x += front * reachOf(troops) - (attacker.isEnemy() ? -1.f : 1.f) * reachOf(attacker);
    return point;
}
