#include "RescueWar/RescueReport.h"

#include <algorithm>
#include <map>

#include "Player/GamePlayer.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "proto/RescueMap.pb.h"

namespace {

RescueFight::Side sideOf(const msg::fight_troop_info& info) {
    return {info.role_info().id(), info.role_info().name(), info.group_name()};
}

}  // namespace

std::vector<RescueFight> getFights(const msg::msgs14022& report) {
    std::vector<RescueFight> fights;
    int64_t most = 0;
    for (const msg::msgfightinfo& info : report.fight_list()) {
        const auto kills =
            std::max<int64_t>({0, info.attack_troop().troop().comb_kill(), info.defend_troop().troop().comb_kill()});
        most = std::max(most, kills);
        fights.push_back({.reportId = info.report_id(),
                          .attacker = sideOf(info.attack_troop()),
                          .defender = sideOf(info.defend_troop()),
                          .kills = kills});
    }
    const int64_t player = GamePlayer::instance().getPlayerID();
    bool hasOur = false, hasBest = false;
    for (size_t i = 0; i < fights.size(); ++i) {
        RescueFight& fight = fights[i];
        const bool isOur = fight.attacker.playerId == player || fight.defender.playerId == player;
        const bool isBest = !hasBest && fight.kills == most;
        fight.isOur = isOur && !hasOur;
        fight.isBest = isBest && !fight.isOur;
        hasOur |= isOur;
        hasBest |= isBest;
        const auto place = fights.begin() + static_cast<std::ptrdiff_t>(i);
        if (fight.isOur || fight.isBest) std::rotate(fights.begin(), place, place + 1);
    }
    return fights;
}

std::vector<RescueQueue> getQueues(const msg::msgs14022& report, bool isAttack) {
    std::vector<RescueQueue> queues;
    std::map<int64_t, int64_t> soldiers;  // by squad, which may have fought several times: the last one counts
    std::map<int64_t, std::string> legions;
    for (const msg::msgfightinfo& fight : report.fight_list()) {
        const msg::fight_troop_info& side = isAttack ? fight.attack_troop() : fight.defend_troop();
        int64_t& left = soldiers[side.troop().id()];
        left = 0;
        for (const msg::legioncard& card : side.troop().card_list()) left += Number::toAmount(card.hp());
        legions[side.troop().id()] = side.group_name();
    }
    for (const auto& [squad, legion] : legions) {
        RescueQueue* queue = findIn(queues, legion, &RescueQueue::legion);
        if (!queue) queue = &queues.emplace_back(RescueQueue{.legion = legion});
        ++queue->squads;
        queue->soldiers += soldiers[squad];
    }
    return queues;
}
