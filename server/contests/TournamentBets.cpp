/*
 * Lets a player stake diamonds on tournament matches and like the champions on show. `back` checks
 * a request against the current stage and adds its tokens to a saved `Bet`. `settle` later looks
 * the match up again and, once it is over, pays for the bet whether it was right or wrong. `list`
 * settles first, so the states it reports are current. `hall` and `like` both build their list
 * with `championsFor`, which puts the player's own server first, and share the saved likes through
 * `likedBy`.
 */
#include <algorithm>
#include <map>
#include <set>

#include "Tables.h"
#include "Util/FindIn.h"
#include "account/Servers.h"
#include "contests/Tournament.h"
#include "items/Items.h"
#include "proto/BetsHonor.pb.h"
#include "shared/contests/CompetitionCalendar.h"
#include "social/Mail.h"

// Bets on matches of the tournament, and likes for its champions.

namespace {

constexpr int kNoBets = 14501, kNoTokens = 14502, kOwnMatch = 14503, kLiked = 14504, kTaken = 14505;
// Saved as numbers inside `info`, so existing values must keep their meaning. A fresh `info` holds
// 0, which is none of these, until `back` sets kOpen.
enum BetState {
    kOpen = 1,
    kRight,
    kWrong
};

struct Bet {
    msg::msbetsinfo info;
    CompetitionType type = CompetitionType::kOwn;
    // Comes from `tournamentWeek`, and lets `settle` find the same match after a newer week has
    // begun. `Bets::week` is the Monday of the calendar week instead.
    int64_t week = 0;
    FIELDS(info, type, week);
};
struct Bets {
    std::vector<Bet> all;
    int64_t lastOrder = 0;
    int64_t week = 0;  // `bought` counts the tokens for this week and stage
    int stage = 0, bought = 0;
    SAVED_AS("Bets", all, lastOrder, week, stage, bought);
};
// The champions whom a player has liked, by week.
struct ChampionLikes {
    std::map<int64_t, std::set<int64_t>> weeks;
    SAVED_AS("ChampionLikes", weeks);
};

Bets& betsOf(Peer& peer) { return peer.role().state<Bets>(); }

// Returns the number of tokens that the player has bought in the current stage.
int& boughtBy(Peer& peer) {
    const CompetitionTimeConfig& stage = CompetitionCalendar::rowAt(now());
    Bets& bets = betsOf(peer);
    const int64_t week = WarCalendar::getMondayZeroTime(now());
    if (std::exchange(bets.week, week) != week || std::exchange(bets.stage, stage.id) != stage.id) {
        // In a new week `||` stops before the second exchange, so the stage must be stored here.
        // Otherwise the next call would see a changed stage and reset the count again.
        bets.stage = stage.id;
        bets.bought = 0;
    }
    // A reference to the saved count, so `back` can add to it directly.
    return bets.bought;
}

// Pays for all bets that were decided since the last call, and sends one mail about them.
void settle(Peer& peer) {
    std::string news;
    for (Bet& bet : betsOf(peer).all) {
        if (bet.info.betstate() != kOpen) continue;
        bet.info.set_role_name(currentName(bet.info.role_id(), bet.info.role_name()));
        const TournamentMatch match =
            matchOf(bet.type, bet.info.battle_index(), bet.info.bettype(), bet.info.team_index(), bet.week);
        if (!match.isOver) continue;
        const bool isRight = match.winner().id == bet.info.role_id();
        // Only open bets get this far, so the new state keeps a later call from paying again.
        bet.info.set_betstate(isRight ? kRight : kWrong);
        const std::vector<double> worth = ArgConfig::getList(isRight ? "competition_guess_right_return_integral"
                                                                     : "competition_guess_worse_return_integral");
        // The list holds the item and its amount per token. The amount loses its fraction before
        // the multiplication: 2.5 with 3 tokens gives 6, not 7.
        const int64_t points = static_cast<int64_t>(worth.at(1)) * bet.info.betnum();
        giveItems(peer, {{static_cast<int>(worth.at(0)), points}});
        news += (news.empty() ? "" : "\n") + match.winner().name + "胜出，" +
                (isRight ? "您的竞猜正确" : "您支持的" + bet.info.role_name() + "落败") + "，获得竞猜积分" +
                std::to_string(points) + "。";
    }
    if (!news.empty()) sendMail(peer.role().id, "竞猜结果", news);
}
const RoleRule payment(settle, settle, RoleRule::kRunsFirst);

const Rule list([](Peer& peer, const msg::msgc14500& request, msg::msgs14500& reply) {
    settle(peer);
    const auto type = static_cast<CompetitionType>(request.type());
    for (const Bet& bet : betsOf(peer).all) {
        // Bets of earlier weeks stay saved but aren't shown.
        if (bet.type == type && bet.week == tournamentWeek(type)) *reply.add_betsinfos() = bet.info;
    }
    reply.set_betbuytimes(boughtBy(peer));
});

const Rule back([](Peer& peer, const msg::msgc14501& request, msg::msgs14501& reply) {
    const CompetitionTimeConfig& stage = CompetitionCalendar::rowAt(now());
    const int level = CompetitionCalendar::betLevelOf(stage.stage_id);
    if (level == 0 || request.bettype() != level) refuse(kNoBets);
    const int zone = request.battle_index(), zones = stage.type == CompetitionType::kOwn ? 1 : kPlayersZone;
    // Matches count from 1 up to half the level: level 8 allows 1 to 4.
    if (zone < 1 || zone > zones || request.index() < 1 || request.index() > level / 2) refuse(kNoMatch);
    const int64_t week = tournamentWeek(stage.type), own = peer.role().id;
    const TournamentMatch match = matchOf(stage.type, zone, level, request.index(), week);
    if (match.first.id == own || match.second.id == own) refuse(kOwnMatch);
    const Lord* backed = match.first.id == request.role_id()    ? &match.first
                         : match.second.id == request.role_id() ? &match.second
                                                                : nullptr;
    if (!backed) refuse(kNoMatch);

    Bets& bets = betsOf(peer);
    // A player has at most one bet per match. Further tokens go to that bet, and only for the same
    // lord.
    const auto held = std::ranges::find_if(bets.all, [&](const Bet& bet) {
        return bet.week == week && bet.type == stage.type && bet.info.battle_index() == zone &&
               bet.info.bettype() == level && bet.info.team_index() == request.index();
    });
    if (held != bets.all.end() && held->info.role_id() != backed->id) refuse(kTaken);
    int& bought = boughtBy(peer);
    // Subtracting avoids an overflow with a huge request. With a maximum of 10 and 7 already
    // bought, 3 passes and 4 is refused.
    if (request.betnum() < 1 || request.betnum() > argOf("competition_guess_max_times") - bought) refuse(kNoTokens);
    // Payment is the last step that can refuse, so a refused request leaves the count and the bets
    // unchanged.
    refuseIf(spend(peer, {{Item::diamond, int64_t{argOf("competition_guess_integral_cost")} * request.betnum()}}));
    bought += request.betnum();

    Bet& bet = held != bets.all.end() ? *held : bets.all.emplace_back(Bet{{}, stage.type, week});
    // Numbers start at 1, so 0 marks a bet that was just created. A raised bet keeps its number.
    if (bet.info.order_id() == 0) bet.info.set_order_id(++bets.lastOrder);
    bet.info.set_role_id(backed->id);
    bet.info.set_role_name(backed->name);
    bet.info.set_betnum(bet.info.betnum() + request.betnum());
    bet.info.set_bettype(level);
    bet.info.set_betstate(kOpen);
    bet.info.set_cur_time(now());
    bet.info.set_team_index(request.index());
    bet.info.set_battle_index(zone);
    *reply.mutable_betsinfo() = bet.info;
    reply.set_betbuytime(bought);
});

// ---------------------------------------------------------------- champions

// Returns the champion of the player's own server, and then lords of other servers, who are shown as champions, too.
std::vector<Lord> championsFor(Peer& peer) {
    // Includes the player's own champion, so at most six others follow.
    constexpr size_t kCount = 7;
    const std::optional<TournamentChampion> own = tournamentChampion();
    if (!own) return {};
    std::vector<Lord> champions{own->lord};
    // The order depends on the champion's week, not on the current time, so `hall` and `like`
    // agree while he is the latest champion.
    for (const int64_t id : lordsAbroad(own->week)) {
        const bool isOther = serverOf(peer, id) != peer.role().serverId;
        if (isOther && champions.size() < kCount) champions.push_back(*findComputerLord(id));
    }
    return champions;
}

// Needs a champion. Both callers get here only after `championsFor` has returned somebody. A new
// week starts with an empty set.
std::set<int64_t>& likedBy(Peer& peer) { return peer.role().state<ChampionLikes>().weeks[tournamentChampion()->week]; }

const Rule hall([](Peer& peer, const msg::msgc14502&) {
    msg::msgs14502 own;
    msg::msgs14503 others;
    for (const Lord& champion : championsFor(peer)) {
        // The first champion fills `own`, which makes the test true for all later ones.
        msg::mshonorinfo& info = own.has_myhonorinfo() ? *others.add_myhonorinfo() : *own.mutable_myhonorinfo();
        info.set_role_id(champion.id);
        info.set_role_name(champion.name);
        info.set_icon(champion.icon);
        // 1 if this player has liked the champion, otherwise 0; not a total over all players.
        info.set_reward_count(likedBy(peer).contains(champion.id));
    }
    peer.send(own);
    peer.send(others);
});

const Rule like([](Peer& peer, const msg::msgc14504& request, msg::msgs14504&) {
    constexpr int kOwnServer = 1;
    const std::vector<Lord> all = championsFor(peer);
    const auto champion = std::ranges::find(all, request.roleid(), &Lord::id);
    const bool isOwn = request.rewardtype() == kOwnServer;
    // Type 1 must name the first entry, and other types a later one. This keeps a player from
    // choosing the wrong reward below.
    if (champion == all.end() || (champion == all.begin()) != isOwn) refuse(kNoMatch);
    // The insertion both tests and records the like, before the reward is given.
    if (!likedBy(peer).insert(champion->id).second) refuse(kLiked);
    giveItems(peer, ArgConfig::getPairs(isOwn ? "local_server_praise_reward" : "cross_server_praise_reward"));
});

}  // namespace
