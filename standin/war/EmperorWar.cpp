#include "war/EmperorWar.h"

#include <algorithm>
#include <map>

#include "Match/MatchTables.h"
#include "People.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "WarWeek/EntrantTables.h"
#include "World/CityConfig.h"
#include "court/Offices.h"
#include "legion/Legions.h"
#include "social/Chat.h"
#include "social/Mail.h"
#include "war/OwnRealm.h"
#include "war/WarClock.h"

// The fighting for the throne, and who is crowned in the end. Each lord has a map of his own; the throne is one for
// all.

namespace {

using namespace EmperorWarError;

struct Throne {
    std::vector<msg::kingwarresultinfo> places;  // how its teams came in
    KEPT("Throne", places);
};
Throne& throne() { return World::instance().states.get<Throne>(); }

bool isOnMap(Peer& peer) { return realmOf(peer) && realmOf(peer)->isForThrone(); }

// ---------------------------------------------------------------- who holds how much

struct Standing {
    msg::kingwarresultinfo row;
    int64_t fallen = 0;  // when the last of the team was beaten
    int64_t qi = 0;      // its leader's
};

Standing standingOf(const msg::kingwarteaminfo& team) {
    const msg::msgteamroleinfo& leader = team.member_list(0);
    Standing standing{.qi = leader.loong_value()};
    standing.row.set_team_id(team.team_id());
    standing.row.set_leader_id(leader.id());
    standing.row.set_name(leader.name());
    standing.row.set_level(leader.level());
    standing.row.set_icon(leader.icon());
    standing.row.set_server_id(leader.server_id());
    return standing;
}

// Who is left stands before who is out, and who fell late before who fell early.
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

// Where no player fought, numbers decide, and the fortune of the week. Who stayed away counts for nothing.
std::vector<msg::kingwarresultinfo> rankByStrength(const std::vector<msg::kingwarteaminfo>& teams) {
    constexpr int64_t kSpread = 101, kLeast = 50;  // percent
    std::vector<int64_t> strengths;
    int64_t sum = 1;
    for (const msg::kingwarteaminfo& team : teams) {
        int64_t& strength = strengths.emplace_back();
        for (const msg::msgteamroleinfo& role : team.member_list()) {
            if (const Lord* lord = findComputerLord(role.id())) strength += lord->power;
        }
        strength = strength * (kLeast + (serverWeekNow() * 31 + team.team_id() * 47) % kSpread) / 100;
        sum += strength;
    }
    std::vector<Standing> all;
    for (size_t i = 0; i < teams.size(); ++i) {
        Standing& one = all.emplace_back(standingOf(teams[i]));
        one.row.set_city_num(static_cast<int>(std::ssize(CityConfig::rows()) * strengths[i] / sum));
        if (one.row.city_num() > 0) one.row.set_left_member(teams[i].member_list_size());
    }
    return rank(std::move(all));
}

// ---------------------------------------------------------------- the map

// His team begins side by side with him; all others are there too.
void beginWar(Peer& peer, const msg::kingwarteaminfo& own) {
    constexpr int kLargeMatch = 11;  // whose towns lie far apart
    const WarWeek week = warWeekOf(kEmperorWar);
    Realm::Setup setup{.mapType = static_cast<int>(PlayerMapType::kKing),
                       .lords = {lordOf(peer)},
                       .towns = MatchingRoomConfig::find(kLargeMatch)->player,
                       .startTime = timeThisWeek(week.fight_start_time),
                       .endTime = timeThisWeek(week.fight_end_time)};
    const auto add = [&](const msg::kingwarteaminfo& team) {
        for (const msg::msgteamroleinfo& role : team.member_list()) {
            if (role.id() == peer.role().id) continue;
            if (const std::optional<Lord> lord = anyLord(role.id())) setup.lords.push_back(*lord);
            if (role.id() != team.leader_id()) setup.vassals.emplace_back(role.id(), team.leader_id());
        }
    };
    add(own);
    for (const msg::kingwarteaminfo& team : emperorTeams()) {
        if (team.team_id() != own.team_id()) add(team);
    }
    beginRealm(peer, std::move(setup));
}

const Rule enter([](Peer& peer, const msg::msgc13528&, msg::msgs13528&) {
    if (emperorWarState() != KingWarBtnState::kFight) refuse(kNotNow);
    const msg::kingwarteaminfo* own = teamOf(peer.role().id);
    if (!own) refuse(kNotIn);
    if (isOnMap(peer)) return;
    if (realmOf(peer)) refuse(kInMatch);
    if (emperorWarOf(peer).fallen.contains(peer.role().id)) refuse(kNotIn);
    beginWar(peer, *own);
});

// ---------------------------------------------------------------- the end

// What the rules promise for a team's place, and prestige for its cities.
void pay(Peer& peer, const msg::kingwarresultinfo& result) {
    constexpr int kForCity = 100;
    const bool isLeader = result.leader_id() == peer.role().id;
    const auto* row = findIn(LegionMapKingRuleRewardConfig::rows(), true, [&](const auto& reward) {
        return reward.master == isLeader && reward.isFor(result.rank());
    });
    if (row)
        sendMail(peer.role().id, "皇帝战奖励",
                 "您的队伍在所战之地名列第" + std::to_string(result.rank()) + "。" + throne().places.front().name() +
                     "登基为帝。",
                 row->reward_list);
    addPrestige(peer, kForCity * result.city_num());
}

void sendResult(Peer& peer) {
    const msg::kingwarteaminfo* own = teamOf(peer.role().id);
    msg::msgs13521 push;
    if (own) push.set_team_id(own->team_id());
    push.mutable_king_war_rank_list()->Assign(throne().places.begin(), throne().places.end());
    for (msg::kingwarresultinfo& row : *push.mutable_king_war_rank_list()) {
        if (row.server_id() == 0) row.set_server_id(serverOfTeam(peer, row.team_id()));
    }
    peer.send(push);
}

// The map of who fought until the end counts, else that of who fell, else numbers.
void decide() {
    Throne& all = throne();
    all.places.clear();
    if (!World::instance().accounts.empty()) all.places = rankByStrength(emperorTeams());
    bool hasFought = false;
    asEachPlayer([&](Peer& peer) {
        countTowns(peer);
        const EmperorWar& war = emperorWarOf(peer);
        if (!war.standings.empty() && !hasFought) all.places = war.standings;
        hasFought = hasFought || isOnMap(peer);
    });
    if (all.places.empty()) return;  // nobody has ever played here
    const msg::kingwarresultinfo winner = all.places.front();
    crownEmperor(winner.leader_id());
    broadcast("争皇夺帝落幕，" + winner.name() + "登基为帝，百官朝贺！");
    asEachPlayer([&](Peer& peer) {
        const msg::kingwarteaminfo* own = teamOf(peer.role().id);
        // The crown needs one result; each is paid for what he has done on his own map.
        const auto& places = emperorWarOf(peer).standings.empty() ? all.places : emperorWarOf(peer).standings;
        const auto* place = own ? findIn(places, own->team_id(), &msg::kingwarresultinfo::team_id) : nullptr;
        if (isOnMap(peer)) endRealm(peer);
        if (place) pay(peer, *place);
        sendResult(peer);
    });
}

const WorldRule crown(endOf(kEmperorWar), decide);

const RoleRule news([](Peer& peer) {
    if (emperorWarState() == KingWarBtnState::kEnd && !throne().places.empty()) sendResult(peer);
});

}  // namespace

bool fightsForThrone(Peer& peer) {
    const int64_t own = peer.role().id;
    switch (emperorWarState()) {
        case KingWarBtnState::kSignUp:
        case KingWarBtnState::kPrepare: return !isFree(own);
        case KingWarBtnState::kFight: return teamOf(own) && !emperorWarOf(peer).fallen.contains(own);
        default: return false;
    }
}

// Who is beaten leaves the map; what his team holds by then stays its own. Who has won waits for the others.
void leaveThrone(Peer& peer, const Realm::End& end) {
    if (emperorWarState() != KingWarBtnState::kFight) return;
    if (end.isWon && !std::exchange(emperorWarOf(peer).hasWon, true)) realmOf(peer)->announceVictory();
    if (!end.isLost) return;
    countTowns(peer);
    endRealm(peer);
}

void countTowns(Peer& peer) {
    if (!isOnMap(peer)) return;
    std::map<int64_t, Realm::Deeds> deeds;
    for (Realm::Deeds& one : realmOf(peer)->deeds()) deeds[one.lord.id()] = std::move(one);
    EmperorWar& war = emperorWarOf(peer);
    std::vector<Standing> all;
    for (const msg::kingwarteaminfo& team : emperorTeams()) {
        Standing& one = all.emplace_back(standingOf(team));
        for (const msg::msgteamroleinfo& role : team.member_list()) {
            const Realm::Deeds& his = deeds[role.id()];
            const int towns = his.lord.city_list_size();
            const bool isOut = his.fallen > 0 || towns == 0;
            if (isOut) war.fallen.insert(role.id());
            one.fallen = std::max(one.fallen, his.fallen);
            one.row.set_city_num(one.row.city_num() + towns);
            one.row.set_left_member(one.row.left_member() + !isOut);
        }
    }
    war.standings = rank(std::move(all));
}
