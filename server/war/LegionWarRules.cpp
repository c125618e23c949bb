#include "war/LegionWarRules.h"

#include "Commands.h"
#include "Storage.h"
#include "Util/FindIn.h"
#include "items/Items.h"
#include "social/Mail.h"
#include "social/Talk.h"

// The legion wars (军团战) of this week, and how players take part in them.

namespace {

using namespace msg;

const WorldRule clock([](int64_t after) { return wars<LegionWar>().next(after); }, [] { wars<LegionWar>().tick(); });
const WorldRule grouping(whileGrouping(kLegionWar), [] { legionWars().begin(); });

// ---------------------------------------------------------------- refund of diamonds

// The diamonds that a player has spent in a war that isn't over.
struct PaidInWar {
    int64_t diamonds = 0;
    SAVED_AS("PaidInWar", diamonds);
};
// If a saved war can't be loaded after a restart of the server, the war starts again, and players get their diamonds
// back.
void payBack(Peer& peer) {
    PaidInWar& paid = peer.role().state<PaidInWar>();
    const LegionWar* war = legionWars().find(peer);
    if (paid.diamonds == 0 || (war && war->hasEntered(peer.role().id))) return;
    sendMail(peer.role().id, "军团战返还", "服务器更新后军团战重新开始，战中花费的元宝如数奉还。",
             {{Item::diamond, paid.diamonds}});
    paid = {};
}
const RoleRule refund(payBack, nullptr, RoleRule::kRunsFirst);
const WorldRule settled(endOf(kLegionWar), [] {
    // A computer-controlled member announces the result in the chat of his legion.
    for (const auto& war : legionWars().all()) {
        msgs13519 standings;
        war->addStandings(standings, 0);
        for (const auto& legion : standings.group_list()) {
            const LegionState* known = findIn(allLegions(), legion.group_id());
            if (known) postAsMember(*known, "placed", std::to_string(legion.rank()));
        }
    }
    asEachPlayer([](Peer& peer) {
        payBack(peer);
        peer.role().state<PaidInWar>() = {};
    });
});
const Migration oneWarForAll("2026-12-26 one war for all", [](Migration::States& saved) {
    saved.erase("OwnRescueWar");
    const auto own = saved.extract("OwnWar");
    if (own.empty()) return;
    const nlohmann::json legions = own.mapped().value("/war/war/m_legions"_json_pointer, nlohmann::json());
    if (!legions.empty()) saved["PaidInWar"] = {{"diamonds", own.mapped().value("paid", 0)}};
});

// ---------------------------------------------------------------- entering

const Rule enter([](Peer& peer, const msgc13000& request, msgs13000& reply) {
    if (!fightsInLegionWar(peer)) refuse(kNotInWar);
    const auto [war, self] = legionWars().enter(peer);
    war.enter(self, request, reply);
});

// ---------------------------------------------------------------- commands; they let the player enter the war

const Command fightNow("war_fight", [](Peer& peer) { legionWars().enter(peer).war.beginFight(); });
// Makes a formation of the player's six best heroes with all their soldiers, and stations it in a city.
const Command muster("war_muster", [](Peer& peer, int cityId) {
    const auto [war, self] = legionWars().enter(peer);
    const std::vector<int64_t> best = bestHeroes(peer);
    msgc13004 request;
    request.set_index(1);
    request.set_name("先锋");
    request.mutable_card_list()->Add(best.begin(), best.end());
    Rules::handle(peer, 13004, request.SerializeAsString());
    war.placeFormation(self, 1, cityId);
});
const Command city("war_city", [](Peer& peer, int cityId) {
    const auto [war, self] = legionWars().enter(peer);
    war.giveCity(cityId, self.legion());
});
const Command enemy("war_enemy", [](Peer& peer, int cityId) {
    const auto [war, self] = legionWars().enter(peer);
    war.attack(self, cityId);
});
const Command points("war_points", [](Peer& peer, int count) {
    const auto [war, self] = legionWars().enter(peer);
    war.points.addPoints(self.id, count);
});
const Command out("war_out", [](Peer& peer) {
    const auto [war, self] = legionWars().enter(peer);
    war.eliminate(self.legion());
});

}  // namespace

// ---------------------------------------------------------------- requests of the parts

void readLegionWar(Peer& peer, const LegionWarWork& work) {
    const auto [war, self] = legionWars().need(peer);
    work(war, self);
}
void changeLegionWar(Peer& peer, const LegionWarWork& work) {
    const auto [war, self] = legionWars().need(peer);
    if (war.isOut(self)) refuse(kOutOfWar);
    const int64_t diamonds = countOf(peer, Item::diamond);
    work(war, self);
    war.sendChanges();
    const int64_t paid = diamonds - countOf(peer, Item::diamond);
    if (paid > 0) peer.role().state<PaidInWar>().diamonds += paid;
}
