/*
 * Lets a lord activate achievements that ask for a number of suitable heroes, and gives the heroes
 * of a country the bonus of its array. Only the ids of activated achievements are saved;
 * GameArrayData works out from them what comes next and what the bonus is. The heroes are checked
 * at activation alone, so a bonus stays even if they are gone later.
 */
#include <algorithm>
#include <set>

#include "activities/Missions.h"
#include "battle/Fight.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "proto/CampsHalo.pb.h"
#include "shared/heroes/GameArrayData.h"
#include "shared/heroes/HeroAwak.h"

// The country arrays (阵法).

namespace {

struct Arrays {
    std::set<int> activated;  // ids of the activated achievements
    SAVED_AS("Arrays", activated);
};
GameArrayData arraysOf(Peer& peer) { return GameArrayData(peer.role().state<Arrays>().activated); }

// parameter.first is the number of heroes needed. Each hero is judged alone by his country, level,
// stars and awakening level.
bool isReached(Peer& peer, const GameArrayData::Achievement& achievement) {
    const auto counts = [&](const msg::msghero& hero) {
        return GameArrayData::isReached(achievement, {HeroConfig::find(hero.type_id())->country, hero.level(),
                                                      hero.starlv(), awakeOf(hero.awake()).getAwakeLevel()});
    };
    return std::ranges::count_if(heroesOf(peer), counts) >= achievement.parameter.first;
}

const Rule list([](Peer& peer, const msg::msgc13600&, msg::msgs13600& reply) {
    for (const int id : peer.role().state<Arrays>().activated) reply.add_id(static_cast<uint32_t>(id));
});
// The achievements of a country and type are activated in order.
const Rule activate([](Peer& peer, const msg::msgc13601& request, msg::msgs13601&) {
    const auto row = GameArrayData::Achievement::find(request.id());
    const GameArrayData arrays = arraysOf(peer);
    // Only the row that getDataByType names for this country and type is accepted, so an id out of
    // order is refused.
    const bool isNext = row && arrays.getDataByType(row->country, row->type) == row &&
                        !arrays.isComplete(row->country, row->type) &&
                        attrOf(peer, PlayerAttr::level) >= row->display_level;
    if (!isNext || !isReached(peer, *row)) refuse(kConditionNotMet);
    peer.role().state<Arrays>().activated.insert(row->id);
    countMission(peer, ProgressType::kCountryArrayLit);
});

const HeroBonus strength([](Peer& peer, const msg::msghero&, FightHero& hero) {
    // The bonus depends on the country of the fighting hero, not on who fulfilled the
    // achievements.
    hero.add(arraysOf(peer).getArrayAttr(HeroConfig::find(hero.heroId)->country));
});

}  // namespace
