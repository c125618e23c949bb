/*
 * Builds a ranked match and settles it when it ends. playMatch gathers the lords, remembers the
 * team in UnderWay and begins the realm. The clock rule then watches that realm, and at its end
 * endMatch has resultOf count the score, move the tier and hand out the items. The finished result
 * goes into the saved Matches, from which the list of reports, the season and describeMatches work
 * out their sums anew each time. The realm has to stand until resultOf has read it.
 */
#include <algorithm>
#include <map>

#include "Commands.h"
#include "Match/MatchTables.h"
#include "People.h"
#include "Tables.h"
#include "activities/Missions.h"
#include "contests/MatchTeam.h"
#include "contests/Tier.h"
#include "items/Items.h"
#include "items/Pool.h"
#include "items/WarBoxes.h"
#include "war/OwnRealm.h"

// What a match on its map was worth.

namespace {

enum Result {
    kWon = 1,
    kLost = 2,
    kDrawn = 3
};

// Oldest first, since endMatch appends; the streak in addMatches depends on that order. The first
// score in each result is the player's own, which addMatches and describeMatches read as
// score_list(0).
struct Matches {
    std::vector<msg::msgmapresult> played;
    FIELDS(played);
};

struct UnderWay {
    msg::msgroominfo team;  // as it went there
};

// Everything follows from the one number. A skill of 3 gives 3 kills, 2 assists, 11 towns, a
// rating of 87 and title 2. Titles go only to skills from 1 to 4, the highest of them getting
// title 1.
msg::msgmatchscore scoreOf(const Lord& lord, int skill) {
    constexpr int kTitles = 4;
    msg::msgmatchscore score;
    score.set_id(lord.id);
    score.set_name(lord.name);
    score.set_icon(lord.icon);
    score.set_level(lord.level);
    score.set_rank_level(lord.tier);
    score.set_kill(skill);
    score.set_assist(skill / 2 + 1);
    score.set_city_num(3 * skill + 2);
    score.set_pingfen(60 + 9 * skill);
    if (skill > 0 && skill <= kTitles) score.add_title_list(kTitles + 1 - skill);
    return score;
}

// Into one of the five sources, and to what he gets in all.
void pay(google::protobuf::RepeatedPtrField<msg::msgitemreward>& source, const ItemCounts& items, ItemCounts& all) {
    describe(items, source);
    addItems(all, items);
}

// Not only a description: it also moves the tier and gives the items, so it may run just once for
// a match.
msg::msgmapresult resultOf(Peer& peer, const Realm& realm, Result state) {
    constexpr int kWinScore = 30, kDrawScore = 10, kLostScore = -25, kKillScore = 5, kPlayers = 8;
    const msg::msgroominfo& team = peer.role().state<UnderWay>().team;
    const Tier before = tierOf(peer);
    const int kills = realm.kills();
    msg::msgmapresult result;
    result.set_map_id(World::instance().now());
    result.set_start_time(now());
    result.set_match_type(before.now);
    result.set_state(state);
    // At most one of the three flags is set. With a master in the team the player is either he or
    // a colleague; without one he is an ally, if the team has members at all.
    const bool isLord = !team.master().empty() && team.master(0) == peer.role().id;
    result.set_is_master(isLord);
    result.set_is_colleague(!team.master().empty() && !isLord);
    result.set_is_ally(team.master().empty() && team.role_list_size() > 0);

    msg::msgmatchscore own = scoreOf(lordOf(peer), kills);
    own.set_star(before.star);
    own.set_score(before.score);
    own.set_city_num(realm.towns());
    *result.add_score_list() = own;
    // Up to seven others, within two tiers of the one he held before this match. Their kills, from
    // 0 to 4, come from their ids and so are the same in each match.
    for (const Lord& lord : lords()) {
        if (result.score_list_size() < kPlayers && std::abs(lord.tier - before.now) <= 2)
            *result.add_score_list() = scoreOf(lord, static_cast<int>(lord.id % 5));
    }

    // A loss with two kills comes to -25 + 10 = -15, a win with as many to 30 + 10 = 40.
    result.set_win_add_score(state == kWon ? kWinScore : state == kLost ? kLostScore : kDrawScore);
    result.set_kill_add_score(kills * kKillScore);
    // The tier is read once before this and once after: his own score shows the old star and
    // score, the result the new ones.
    addScore(peer, result.win_add_score() + result.kill_add_score());
    const Tier after = tierOf(peer);
    result.set_rank_level(after.now);
    result.set_star(after.star);
    result.set_score(after.score);

    constexpr int kMerit = 107, kBooks = 112;
    msg::msgmapreward& reward = *result.mutable_reward();
    // Collects what the separate lists show, so that the items are given in one go. A master who
    // wins gets 8000 + 13000 + 5000 = 26000 gold.
    ItemCounts all;
    pay(*reward.mutable_base_reward(), {{Item::lordExp, 30}, {Item::gold, 8000}, {kMerit, 4000}, {kBooks, 10}}, all);
    pay(*reward.mutable_kill_reward(), {{Item::lordExp, 10 * kills}, {kMerit, 10000 * kills}}, all);
    pay(*reward.mutable_time_reward(), {{Item::lordExp, 15}, {kMerit, 5000}}, all);
    if (state == kWon)
        pay(*reward.mutable_win_reward(), {{Item::lordExp, 30}, {Item::gold, 13000}, {kMerit, 20000}, {kBooks, 20}},
            all);
    if (state == kWon && isLord)
        pay(*reward.mutable_master_reward(), {{Item::lordExp, 20}, {Item::gold, 5000}, {kMerit, 10000}}, all);
    giveItems(peer, all);
    return result;
}

const Rule reports([](Peer& peer, const msg::msgc11214&, msg::msgs11214& reply) {
    const std::vector<msg::msgmapresult>& played = peer.role().state<Matches>().played;
    reply.mutable_result_list()->Assign(played.begin(), played.end());
});

// Adds to what the record already holds, so it has to come in empty. It leaves the score alone,
// because its two callers mean different things by it.
template <class Info>
void addMatches(Peer& peer, Info& sum) {
    using Number = decltype(sum.kill());  // one kind of record has wider ones
    int streak = 0;
    for (const msg::msgmapresult& match : peer.role().state<Matches>().played) {
        const msg::msgmatchscore& own = match.score_list(0);
        const bool isWon = match.state() == kWon;
        // Won, won, lost, won makes 1, 2, 0, 1, and the longest streak stays 2.
        streak = isWon ? streak + 1 : 0;
        sum.set_kill(sum.kill() + own.kill());
        sum.set_assist(sum.assist() + own.assist());
        sum.set_city_num(std::max<Number>(sum.city_num(), own.city_num()));
        sum.set_match_num(sum.match_num() + 1);
        sum.set_win_num(sum.win_num() + isWon);
        sum.set_master_win_num(sum.master_win_num() + (isWon && match.is_master()));
        sum.set_max_continue_win_num(std::max<Number>(sum.max_continue_win_num(), streak));
    }
}

const Rule season([](Peer& peer, const msg::msgc10209&, msg::msgs10209& reply) {
    msg::msgseasoninfo& sum = *reply.mutable_info();
    addMatches(peer, sum);
    for (const msg::msgmapresult& match : peer.role().state<Matches>().played)
        sum.set_score(sum.score() + match.win_add_score() + match.kill_add_score());
});

// ---------------------------------------------------------------- its end

void endMatch(Peer& peer, Result state) {
    // Both this and hasMarched below need the realm, so they come before endRealm.
    const msg::msgmapresult result = resultOf(peer, *realmOf(peer), state);
    peer.role().state<Matches>().played.push_back(result);
    const bool isWon = state == kWon, hasMarched = realmOf(peer)->hasMarched();
    // A victory brings the boxes 4 and 3, anything else a single 2.
    for (int box = 0; box < (isWon ? 2 : 1); ++box) addWarBox(peer, isWon ? 4 - box : 2);
    endRealm(peer);
    msg::msgs11207 push;
    *push.mutable_map_result() = result;
    peer.send(push);
    // A match lost without marching isn't counted here, so a beginner keeps the peace that
    // playMatch grants before the first counted one.
    if (!hasMarched && state != kLost) countMission(peer, Deed::kMatchFought);  // else the march has counted
    if (!isWon) return;
    constexpr int kFame = 50;
    countMission(peer, Deed::kMatchWon);
    setAttrs(peer, {{PlayerAttr::mingwang, attrOf(peer, PlayerAttr::mingwang) + kFame}});
}

// A realm for the throne is left alone. As long as end() is empty the match goes on; an end that
// is neither won nor lost is a draw.
const RoleRule clock(nullptr, [](Peer& peer) {
    const Realm* realm = realmOf(peer);
    const auto end = realm && !realm->isForThrone() ? realm->end() : std::nullopt;
    if (end) endMatch(peer, end->isWon ? kWon : end->isLost ? kLost : kDrawn);
});

// At once, and won; with 2 lost, with 3 drawn.
const Command end("world_end", [](Peer& peer, int state) {
    if (!isInMatch(peer)) refuse(kNoCommand);
    // Numbers out of range are moved to the nearest result: 0 counts as won, 9 as drawn.
    endMatch(peer, static_cast<Result>(std::clamp<int>(state, kWon, kDrawn)));
});

}  // namespace

void describeMatches(Peer& peer, msg::msgbattleinfo& out) {
    const Tier tier = tierOf(peer);
    out.set_cur_rank_level(tier.now);
    out.set_max_rank_level(tier.highest);
    out.set_cur_star(tier.star);
    out.set_score(tier.score);
    addMatches(peer, out);
    std::map<int, int> titles;
    double rating = 0;
    for (const msg::msgmapresult& match : peer.role().state<Matches>().played) {
        rating += match.score_list(0).pingfen();
        for (const int title : match.score_list(0).title_list()) ++titles[title];
    }
    constexpr double kShare = 10;  // matches are rated up to a hundred, lords up to ten
    // Ratings of 87 and 69 give 156 / 10 / 2 = 7.8. Without matches the field stays unset, which
    // also avoids dividing by zero.
    if (out.match_num() > 0) out.set_pingfen(rating / kShare / static_cast<double>(out.match_num()));
    for (const auto& [title, count] : titles) {
        auto& won = *out.add_title_num_list();
        won.set_title_id(title);
        won.set_title_num(count);
    }
}

bool isInMatch(Peer& peer) { return realmOf(peer) && !realmOf(peer)->isForThrone(); }

void playMatch(Peer& peer, const msg::msgroominfo& team) {
    constexpr int kMostLords = 12, kNear = 3;
    using enum MatchRelationType;
    const Lord own = lordOf(peer);
    // His level has to lie within a row that matchTypeOf accepts, as the row is used without
    // asking whether there is one.
    const MatchingRoomConfig& type = *MatchingRoomConfig::find(matchTypeOf(own.level));
    Realm::Setup setup{.mapType = type.id, .lords = {own}, .towns = type.player};
    const int64_t master = team.master().empty() ? 0 : team.master(0);
    // Nobody comes twice, though a lord may be found as master, as member and again while the map
    // is filled up.
    const auto join = [&](const Lord& lord) {
        if (std::ranges::count(setup.lords, lord.id, &Lord::id) == 0) setup.lords.push_back(lord);
    };
    // His own lord comes before the other vassals.
    if (const Lord* lord = findLord(master)) {
        join(*lord);
        setup.ties.emplace_back(lord->id, kJun);
    }
    for (const msg::msgroomrole& role : team.role_list()) {
        const Lord* lord = findLord(role.role_id());
        if (!lord || lord->id == master) continue;
        join(*lord);
        // The tie is seen from the player: kChen if he is the master himself, kTongPao if they
        // share another one, kAlly if the team has none.
        setup.ties.emplace_back(lord->id, master == own.id ? kChen : master > 0 ? kTongPao : kAlly);
    }
    // Begins with lords at most three tiers away and goes one tier further each round until there
    // are enough. It ends only then, so lords() must hold that many different ones.
    for (int away = kNear; setup.lords.size() < static_cast<size_t>(std::min(type.Maxpeople, kMostLords)); ++away) {
        for (const Lord& lord : lords()) {
            if (std::abs(lord.tier - own.tier) <= away && setup.lords.size() < static_cast<size_t>(type.Maxpeople))
                join(lord);
        }
    }
    // The first time he learns how the map works.
    constexpr int64_t kToLearn = 1200;
    if (timesDone(peer, Deed::kMatchFought) == 0) setup.peace = kToLearn;
    // resultOf reads it at the end of the match to tell who was the master.
    peer.role().state<UnderWay>().team = team;
    beginRealm(peer, std::move(setup));
}
