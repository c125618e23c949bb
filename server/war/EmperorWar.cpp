#include "war/EmperorWar.h"

#include <algorithm>
#include <map>

#include "People.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "account/Servers.h"
#include "court/Offices.h"
#include "legion/Legions.h"
#include "shared/contests/MatchTables.h"
#include "shared/war/CityConfig.h"
#include "shared/war/EntrantTables.h"
#include "social/Chat.h"
#include "social/Mail.h"
#include "war/OwnRealm.h"
#include "war/WarClock.h"
#include "war/Wars.h"

// The fighting in the emperor war (皇帝战), on one map for all teams, and the coronation of the winner.

namespace {

using namespace EmperorWarError;

struct LastEmperorWar {
    std::vector<msg::kingwarresultinfo> places;  // the final ranking of the teams
    SAVED_AS("Throne", places);
};
LastEmperorWar& lastEmperorWar() { return World::instance().states.get<LastEmperorWar>(); }

// Returns the map of the emperor war, or null if there is none.
Realm* findMap() {
    for (const auto& realm : wars<Realm>().all()) {
        if (realm->isEmperorWar()) return realm.get();
    }
    return nullptr;
}

// ---------------------------------------------------------------- the ranking of the teams

struct Standing {
    msg::kingwarresultinfo row;
    int64_t fallen = 0;  // server time of the latest defeat of a member, or 0
    int64_t qi = 0;      // dragon qi (龙气) of the leader
};

Standing standingOf(const msg::kingwarteaminfo& team) {
    const msg::msgteamroleinfo& leader = team.member_list(0);
    Standing standing{.qi = leader.loong_value()};
    standing.row.set_team_id(team.team_id());
    standing.row.set_leader_id(leader.id());
    standing.row.set_name(currentName(leader.id(), leader.name()));
    standing.row.set_level(leader.level());
    standing.row.set_icon(leader.icon());
    return standing;
}

// Teams with undefeated members come first, sorted by their number of towns. The others follow; the team that fell last
// is the best of them.
std::vector<msg::kingwarresultinfo> rank(std::vector<Standing> all) {
    std::ranges::stable_sort(all, std::greater(), [](const Standing& one) {
        const int left = one.row.left_member();
        return std::tuple(left > 0, left > 0 ? 0 : one.fallen, one.row.city_num(), left, one.qi);
    });
    std::vector<msg::kingwarresultinfo> rows;
    for (Standing& one : all) {
        one.row.set_rank(static_cast<int>(rows.size()) + 1);
        rows.push_back(std::move(one.row));
    }
    return rows;
}

// ---------------------------------------------------------------- the map

// Teams with players come first, because the first lords get the main towns in MatchingRoomConfig. The others get
// random towns.
Realm& beginWar() {
    constexpr int kLargeMatch = 11;  // row of MatchingRoomConfig
    Realm::Setup setup{.mapType = static_cast<int>(PlayerMapType::kKing),
                       .towns = knownIds<CityConfig>(MatchingRoomConfig::find(kLargeMatch)->player),
                       .startTime = timeThisWeek(warWeekOf(kEmperorWar).fight_start_time),
                       .seed = static_cast<uint32_t>(serverWeekNow())};
    std::vector<msg::kingwarteaminfo> teams = emperorTeams();
    const auto isPlayer = [](const msg::msgteamroleinfo& role) { return findRole(role.id()) != nullptr; };
    std::ranges::stable_partition(teams,
                                  [&](const auto& team) { return std::ranges::any_of(team.member_list(), isPlayer); });
    for (msg::kingwarteaminfo& team : teams) {
        std::ranges::stable_partition(*team.mutable_member_list(), isPlayer);
        for (const msg::msgteamroleinfo& role : team.member_list()) {
            const std::optional<Lord> lord = findLord(role.id());
            if (!lord) continue;
            setup.lords.push_back(*lord);
            if (role.id() != team.leader_id()) setup.vassals.emplace_back(role.id(), team.leader_id());
            asPlayer(role.id(), [&setup](Peer& peer) { setup.players.push_back(asRealmPlayer(peer)); });
        }
    }
    return wars<Realm>().begin(std::make_shared<Realm>(std::move(setup)));
}
// Returns the map of the war, and creates it if there is none.
Realm& needMap() {
    Realm* map = findMap();
    return map ? *map : beginWar();
}

void endMap() {
    wars<Realm>().end([](const Realm& realm) { return realm.isEmperorWar(); });
}
const WorldRule begin(atTimeOf(kEmperorWar, &WarWeek::fight_start_time), [] {
    endMap();                                            // removes an old war that was never decided
    if (!World::instance().accounts.empty()) needMap();  // without accounts there are no players
});

// Returns null if the player doesn't take part or is already defeated.
RealmPlayer* findFighter(Realm& map, Peer& peer) {
    RealmPlayer* self = map.player(peer.role().id);
    const auto how = self ? map.end(*self) : std::nullopt;
    return how && how->isLost ? nullptr : self;
}

const Rule enter([](Peer& peer, const msg::msgc13528&, msg::msgs13528&) {
    if (emperorWarState() != KingWarBtnState::kFight) refuse(kConditionNotMet);
    Realm &map = needMap(), *current = realmOf(peer);
    if (current == &map) return;
    if (current) refuse(kInMatch);
    if (!findFighter(map, peer)) refuse(kNotIn);
    enterRealm(peer, map);
});

// ---------------------------------------------------------------- the end

// Sends the reward for the team's rank, and adds prestige for its towns.
void pay(Peer& peer, const msg::kingwarresultinfo& result) {
    constexpr int kForCity = 100;
    const bool isLeader = result.leader_id() == peer.role().id;
    const auto row = findIn(LegionMapKingRuleRewardConfig::rows(), true, [&](const auto& reward) {
        return reward.master == isLeader && reward.isFor(result.rank());
    });
    if (row)
        sendMail(peer.role().id, "皇帝战奖励",
                 "您的队伍在皇帝战中名列第" + std::to_string(result.rank()) + "。" +
                     lastEmperorWar().places.front().name() + "登基为帝。",
                 row->reward_list);
    addPrestige(peer, kForCity * result.city_num());
}

void sendResult(Peer& peer) {
    const msg::kingwarteaminfo* own = teamOf(peer.role().id);
    msg::msgs13521 push;
    if (own) push.set_team_id(own->team_id());
    push.mutable_king_war_rank_list()->Assign(lastEmperorWar().places.begin(), lastEmperorWar().places.end());
    for (msg::kingwarresultinfo& row : *push.mutable_king_war_rank_list())
        row.set_server_id(serverOf(peer, row.leader_id()));
    peer.send(push);
}

void decide() {
    if (World::instance().accounts.empty()) return;
    const Realm& map = needMap();
    const auto& places = lastEmperorWar().places = countTowns();
    const msg::kingwarresultinfo& winner = places.front();
    crownEmperor(winner.leader_id());
    if (LegionState* legion = legionOf(winner.leader_id())) ++legion->loong;
    broadcast("争皇夺帝落幕，" + winner.name() + "登基为帝，百官朝贺！");
    asEachPlayer([&](Peer& peer) {
        const msg::kingwarteaminfo* own = teamOf(peer.role().id);
        if (realmOf(peer) == &map) endRealm(peer);
        if (own) pay(peer, mustExist(findIn(places, own->team_id(), &msg::kingwarresultinfo::team_id)));
        sendResult(peer);
    });
    endMap();
}

const WorldRule crown(endOf(kEmperorWar), decide);

const RoleRule news([](Peer& peer) {
    if (emperorWarState() == KingWarBtnState::kEnd && !lastEmperorWar().places.empty()) sendResult(peer);
});

}  // namespace

bool fightsInEmperorWar(Peer& peer) {
    switch (emperorWarState()) {
        case KingWarBtnState::kSignUp:
        case KingWarBtnState::kPrepare: return !isFree(peer.role().id);
        case KingWarBtnState::kFight: return findFighter(needMap(), peer) != nullptr;
        default: return false;
    }
}

// A defeated player leaves the map. A winner stays until the end of the war.
void leaveEmperorWar(Peer& peer, const Realm::End& end) {
    if (end.isLost) return endRealm(peer);
    RealmPlayer& self = selfOf(peer);
    if (!std::exchange(self.hasWon, true)) self.announce("天下诸侯皆已败退，请静候战事结束");
}

std::vector<msg::kingwarresultinfo> countTowns() {
    constexpr int kOnMap = 1, kOutTeam = 2;
    const Realm* map = findMap();
    if (!map) return lastEmperorWar().places;
    std::map<int64_t, Realm::LordResult> results;
    for (Realm::LordResult& one : map->lordResults()) results[one.lord.id()] = std::move(one);
    std::vector<Standing> all;
    for (msg::kingwarteaminfo& team : emperorTeams()) {
        Standing& one = all.emplace_back(standingOf(team));
        for (msg::msgteamroleinfo& role : *team.mutable_member_list()) {
            const Realm::LordResult& his = results[role.id()];
            role.set_out(his.fallen > 0 || his.lord.city_list_size() == 0);
            one.fallen = std::max(one.fallen, his.fallen);
            one.row.set_city_num(one.row.city_num() + his.lord.city_list_size());
            one.row.set_left_member(one.row.left_member() + !role.out());
        }
        team.set_out(one.row.left_member() > 0 ? kOnMap : kOutTeam);
    }
    return rank(std::move(all));
}
