/*
 * Turns raw data into the lists that the report dialogs show. getFights() reads a battle report
 * from the server, while getQueues() counts the troops that the loaded map has at the city right
 * now. The two can therefore differ.
 */
#include "RescueWar/RescueReport.h"

#include <algorithm>

#include "Player/GamePlayer.h"
#include "RescueWar/RescueMapManager.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "proto/RescueMap.pb.h"

namespace {

RescueFight::Side sideOf(const msg::fight_troop_info& info) {
    return {info.role_info().id(), info.role_info().name(), info.group_name(),
            std::max<int64_t>(0, info.troop().comb_kill())};
}

// The loser of a fight has 0, so the larger number is the winner's.
int64_t killsIn(const RescueFight& fight) { return std::max(fight.attacker.kills, fight.defender.kills); }

}  // namespace

std::vector<RescueFight> getFights(const msg::msgs14022& report) {
    std::vector<RescueFight> fights;
    int64_t max = 0;
    for (const msg::msgfightinfo& info : report.fight_list()) {
        const RescueFight& fight = fights.emplace_back(
            RescueFight{info.report_id(), sideOf(info.attack_troop()), sideOf(info.defend_troop())});
        max = std::max(max, killsIn(fight));
    }
    const int64_t player = GamePlayer::instance().getPlayerID();
    bool hasOur = false, hasBest = false;
    for (size_t i = 0; i < fights.size(); ++i) {
        RescueFight& fight = fights[i];
        const bool isOur = fight.attacker.playerId == player || fight.defender.playerId == player;
        // The first fight that reaches the maximum uses up the mark, even if it is the player's
        // own. With kills of 2, 5 (his) and 5, the second gets isOur and the third gets nothing.
        const bool isBest = !hasBest && killsIn(fight) == max;
        fight.isOur = isOur && !hasOur;
        fight.isBest = isBest && !fight.isOur;
        hasOur |= isOur;
        hasBest |= isBest;
        const auto place = fights.begin() + static_cast<std::ptrdiff_t>(i);
        // Moves the fight to the front and shifts those before it back by one. Fights after index
        // i keep their places, so the loop neither skips nor repeats one. With both marks set, the
        // fight found later comes first.
        if (fight.isOur || fight.isBest) std::rotate(fights.begin(), place, place + 1);
    }
    return fights;
}

std::vector<RescueQueue> getQueues(int cityId, bool isAttack) {
    const RescueMapManager& map = rescueWar();
    std::vector<RescueQueue> queues;
    const LegionCity* city = map.getCity(cityId);
    if (!city) return queues;
    for (const LegionTroop* troop : isAttack ? city->getAttackTroops() : city->getGuardTroops()) {
        if (troop->getTotalHp() <= 0) continue;
        const LegionMapRole* role = map.getRole(troop->getRoleId());
        // A troop whose role isn't on the map counts for the city's legion if it defends, and for
        // legion 0 if it attacks.
        const LegionGroup* legion = map.getLegion(role ? role->getLegionId() : isAttack ? 0 : city->getLegionId());
        const std::string name = legion ? legion->getName() : Serialize::text("Report_noLegion");
        // Troops are grouped by the legion's name, so all those without a legion share one queue.
        // Two troops of one legion with 300 and 200 soldiers become 2 squads with 500.
        RescueQueue* queue = findIn(queues, name, &RescueQueue::legion);
        if (!queue) queue = &queues.emplace_back(RescueQueue{.legion = name});
        ++queue->squads;
        queue->soldiers += troop->getTotalHp();
    }
    return queues;
}
