#include <algorithm>
#include <cmath>
#include <map>

#include "Commands.h"
#include "People.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "Util/ServerDate.h"
#include "activities/Missions.h"
#include "contests/MatchTeam.h"
#include "contests/Tier.h"
#include "items/Items.h"
#include "items/Pool.h"
#include "items/WarBoxes.h"
#include "legion/Legions.h"
#include "shared/contests/MatchTables.h"
#include "shared/war/CityConfig.h"
#include "shared/war/WorldTables.h"
#include "war/OwnRealm.h"
#include "war/WarRandom.h"
#include "war/Wars.h"

// Begins ranked matches, and computes their results: score, titles, rewards and statistics.

namespace {

enum Result {
    kWon = 1,
    kLost = 2,
    kDrawn = 3
};
enum Title {
    kMostTowns = 1,   // 霸主
    kBestRating = 2,  // MVP
    kMostKills = 3,   // 战神
    kMostAssists = 4  // 军师
};

struct Matches {
    std::vector<msg::msgmapresult> played;
    bool isNews = false;  // the player was offline when the last match ended, and hasn't got its result yet
    SAVED_AS("Matches", played, isNews);
};

void sendEnd(Peer& peer) {
    Matches& matches = peer.role().state<Matches>();
    matches.isNews = !peer.isThere();
    if (matches.played.empty()) return;  // the saved matches could not be read
    msg::msgs11207 push;
    *push.mutable_map_result() = matches.played.back();
    peer.send(push);
}
const RoleRule news([](Peer& peer) {
    if (peer.role().state<Matches>().isNews) sendEnd(peer);
});

msg::msgmatchscore scoreOf(const Realm::LordResult& lordResult) {
    constexpr int kBest = 100;
    msg::msgmatchscore score;
    score.set_id(lordResult.lord.id());
    score.set_name(lordResult.lord.name());
    score.set_icon(lordResult.lord.icon());
    score.set_level(lordResult.lord.level());
    score.set_rank_level(lordResult.lord.cur_rank_level());
    score.set_kill(lordResult.kills);
    score.set_assist(lordResult.assists);
    score.set_city_num(lordResult.maxTowns);
    score.set_pingfen(std::min(kBest, 50 + 12 * lordResult.kills + 5 * lordResult.assists + 2 * lordResult.maxTowns));
    return score;
}

// Each title goes to the best lord in one category. If several lords are equal, nobody gets it.
void giveTitles(google::protobuf::RepeatedPtrField<msg::msgmatchscore>& scores) {
    const auto give = [&](Title title, auto worth) {
        const auto best = std::ranges::max_element(scores, {}, worth);
        const auto max = worth(*best);
        if (max > 0 && std::ranges::count(scores, max, worth) == 1) best->add_title_list(title);
    };
    give(kMostTowns, [](const auto& score) { return score.city_num(); });
    give(kBestRating, [](const auto& score) { return score.pingfen(); });
    give(kMostKills, [](const auto& score) { return score.kill(); });
    give(kMostAssists, [](const auto& score) { return score.assist(); });
}

// Adds items to one of the five lists of rewards in the result, and to the sum of all rewards.
void pay(google::protobuf::RepeatedPtrField<msg::msgitemreward>& source, const ItemCounts& items, ItemCounts& all) {
    describe(items, source);
    addItems(all, items);
}

ItemCounts partOf(ItemCounts items, double part) {
    for (auto& [id, count] : items) count = std::llround(static_cast<double>(count) * part);
    std::erase_if(items, [](const auto& item) { return item.second <= 0; });
    return items;
}

// Returns how many seconds the player's lord survived.
int64_t timeStood(Peer& peer) {
    const Realm& realm = *realmOf(peer);
    const int64_t fallen = realm.lordResults(peer.role().id).front().fallen;
    return (fallen > 0 ? fallen : now()) - realm.startTime();
}

// Gives the player the rewards of a match. Returns them for the result.
msg::msgmapreward payRewards(Peer& peer, const Realm::LordResult& own, Result state) {
    // The basic reward depends on the number of towns, and on how long the player's lord survived.
    constexpr int kMerit = 107, kBooks = 112;  // rows of ItemConfig
    constexpr int kMaxTownsPaid = 10;
    const double stood = std::min(1.0, static_cast<double>(timeStood(peer)) / WorldRules::matchTime());
    const int towns = std::min(own.maxTowns, kMaxTownsPaid);
    msg::msgmapreward reward;
    ItemCounts sum;
    pay(*reward.mutable_base_reward(),
        partOf({{Item::lordExp, 6}, {Item::gold, 1600}, {kMerit, 800}, {kBooks, 2}}, stood * towns), sum);
    // The result has no list for assists, so their reward is added to the reward for defeated lords.
    pay(*reward.mutable_kill_reward(),
        {{Item::lordExp, 10 * own.kills + 5 * own.assists}, {kMerit, 10000 * own.kills + 5000 * own.assists}}, sum);
    pay(*reward.mutable_time_reward(), partOf({{Item::lordExp, 15}, {kMerit, 5000}}, stood), sum);
    // A lord of vassals gets the reward for a victory twice.
    const ItemCounts victory{{Item::lordExp, 30}, {Item::gold, 13000}, {kMerit, 20000}, {kBooks, 20}};
    if (state == kWon) pay(*reward.mutable_win_reward(), victory, sum);
    if (state == kWon && own.lord.colleague_list_size() > 0) pay(*reward.mutable_master_reward(), victory, sum);
    giveItems(peer, sum);
    return reward;
}

msg::msgmapresult resultOf(Peer& peer, Result state) {
    constexpr int kWinScore = 30, kDrawScore = 10, kLostScore = -10, kKillScore = 5;
    const Tier before = tierOf(peer);
    const Realm& realm = *realmOf(peer);
    const std::vector<Realm::LordResult> all = realm.lordResults(peer.role().id);
    const msg::msgmaprole& self = all.front().lord;
    msg::msgmapresult result;
    result.set_map_id(World::instance().now());
    result.set_start_time(realm.startTime());
    result.set_match_type(before.now);
    result.set_state(state);
    result.set_is_master(self.colleague_list_size() > 0);
    result.set_is_colleague(self.master() > 0);
    result.set_is_ally(self.ally() > 0);

    for (const Realm::LordResult& lordResult : all) *result.add_score_list() = scoreOf(lordResult);
    result.mutable_score_list(0)->set_star(before.star);
    result.mutable_score_list(0)->set_score(before.score);
    giveTitles(*result.mutable_score_list());

    // With the lowest tier and no star, the score can't fall below 0.
    const bool isLowest = before.now == 1 && before.star == 0;
    const int lost = isLowest ? std::max(kLostScore, -before.score) : kLostScore;
    result.set_win_add_score(state == kWon ? kWinScore : state == kLost ? lost : kDrawScore);
    result.set_kill_add_score(all.front().kills * kKillScore);
    addScore(peer, result.win_add_score() + result.kill_add_score());
    const Tier after = tierOf(peer);
    result.set_rank_level(after.now);
    result.set_star(after.star);
    result.set_score(after.score);

    *result.mutable_reward() = payRewards(peer, all.front(), state);
    return result;
}

const Rule reports([](Peer& peer, const msg::msgc11214&, msg::msgs11214& reply) {
    const std::vector<msg::msgmapresult>& played = peer.role().state<Matches>().played;
    reply.mutable_result_list()->Assign(played.begin(), played.end());
});

template <class Info>
void addMatches(const std::vector<msg::msgmapresult>& played, Info& sum) {
    using Number = decltype(sum.kill());  // the two types of messages have different sizes of numbers
    int streak = 0;
    for (const msg::msgmapresult& match : played) {
        const msg::msgmatchscore& own = match.score_list(0);
        const bool isWon = match.state() == kWon;
        streak = isWon ? streak + 1 : 0;
        sum.set_kill(sum.kill() + own.kill());
        sum.set_assist(sum.assist() + own.assist());
        sum.set_city_num(std::max<Number>(sum.city_num(), own.city_num()));
        sum.set_match_num(sum.match_num() + 1);
        sum.set_win_num(sum.win_num() + isWon);
        // A lord who has won alone counts as a master, as on the page of his victory.
        const bool isMaster = !match.is_colleague() && !match.is_ally();
        sum.set_master_win_num(sum.master_win_num() + (isWon && isMaster));
        sum.set_max_continue_win_num(std::max<Number>(sum.max_continue_win_num(), streak));
    }
}

std::vector<msg::msgmapresult> playedIn(Peer& peer, const Recurrence::Turn& time) {
    std::vector<msg::msgmapresult> played = peer.role().state<Matches>().played;
    std::erase_if(played, [&](const msg::msgmapresult& match) {
        return match.start_time() < time.begin || match.start_time() > time.end;
    });
    return played;
}

const Rule season([](Peer& peer, const msg::msgc10209&, msg::msgs10209& reply) {
    const std::vector<msg::msgmapresult> played = playedIn(peer, matchSeason());
    msg::msgseasoninfo& sum = *reply.mutable_info();
    addMatches(played, sum);
    for (const msg::msgmapresult& match : played)
        sum.set_score(sum.score() + match.win_add_score() + match.kill_add_score());
});

// ---------------------------------------------------------------- the end of a match

void endMatch(Peer& peer, Result state) {
    const RealmPlayer& self = selfOf(peer);
    const msg::msgmapresult result = resultOf(peer, state);
    const bool hasStood = WorldRules::earnsBox(timeStood(peer));
    peer.role().state<Matches>().played.push_back(result);
    constexpr int kIron = 2, kBronze = 3, kSandalwood = 4;  // rows of WarBoxConfig
    const bool isWon = state == kWon;
    if (isWon)
        winWarBoxes(peer, {kSandalwood, kBronze});
    else if (hasStood)
        winWarBoxes(peer, {kIron});
    self.announce("争霸赛结束，城池第" + std::to_string(realmOf(peer)->place(self)) + "名");
    endRealm(peer);
    sendEnd(peer);
    if (!self.hasMarched && state != kLost)
        // If the lord has marched, the match was already counted when his first formation marched.
        countMission(peer, ProgressType::kMatchFought, self.hasComrades);
    constexpr int kFame = 150, kFameOfOthers = 50;  // with a victory, and without one
    const int fame = isWon ? kFame : self.hasMarched && hasStood ? kFameOfOthers : 0;
    setAttrs(peer, {{PlayerAttr::mingwang, attrOf(peer, PlayerAttr::mingwang) + fame}});
    if (isWon) countMission(peer, ProgressType::kMatchWon);
}

// Ends the match at once, as a victory. "world_end 2" is a defeat, "world_end 3" a draw.
const Command end("world_end", [](Peer& peer, int state) {
    if (!matchOf(peer)) refuse(kNoCommand);
    endMatch(peer, static_cast<Result>(std::clamp<int>(state, kWon, kDrawn)));
});

}  // namespace

void endMatch(Peer& peer, const Realm::End& how) { endMatch(peer, how.isWon ? kWon : how.isLost ? kLost : kDrawn); }
void drawMatch(Peer& peer) {
    playMatch(roomOfOne(peer));
    endMatch(peer, kDrawn);
}

void describeMatches(Peer& peer, msg::msgbattleinfo& out) {
    const Tier tier = tierOf(peer);
    out.set_cur_rank_level(tier.now);
    out.set_max_rank_level(tier.highest);
    out.set_cur_star(tier.star);
    out.set_score(tier.score);
    addMatches(peer.role().state<Matches>().played, out);
    std::map<int, int> titles;
    double rating = 0;
    for (const msg::msgmapresult& match : peer.role().state<Matches>().played) {
        rating += match.score_list(0).pingfen();
        for (const int title : match.score_list(0).title_list()) ++titles[title];
    }
    constexpr double kShare = 10;  // ratings of matches go up to 100, ratings of lords up to 10
    if (out.match_num() > 0) out.set_pingfen(rating / kShare / static_cast<double>(out.match_num()));
    for (const auto& [title, count] : titles) {
        auto& won = *out.add_title_num_list();
        won.set_title_id(title);
        won.set_title_num(count);
    }
}

// Invents the statistics of a computer-controlled lord. They grow with the age of the server, by up to three matches a
// day.
void describeMatches(const Lord& lord, msg::msgbattleinfo& out) {
    const int64_t day = serverDayNow() - serverDay(World::instance().openTime);
    const int64_t matches = lord.level * (400 + lord.id % 97) / 100 + day * (1 + lord.id % 3),
                  wins = matches * (40 + lord.id % 25) / 100;
    out.set_cur_rank_level(lord.tier);
    out.set_max_rank_level(std::min<int64_t>(lord.tier + lord.id % 2, kHighestTier));
    // On all other tiers, the first star already leads to the next tier.
    if (lord.tier == kHighestTier) out.set_cur_star(day * (lord.id % 97) / 240);
    out.set_score(lord.id % 20);
    out.set_match_num(matches);
    out.set_win_num(wins);
    out.set_master_win_num(wins / 4);
    out.set_max_continue_win_num(2 + lord.id % 7);
    // The id varies the numbers, so that lords with equally many victories don't have the same statistics.
    out.set_kill(wins * (250 + lord.id % 101) / 100);
    out.set_assist(wins * (150 + lord.id % 103) / 100);
    out.set_city_num(1 + lord.id % 9);
    out.set_pingfen(static_cast<double>(50 + lord.id % 50) / 10);
    for (int title = kMostTowns; title <= kMostAssists; ++title) {
        auto& won = *out.add_title_num_list();
        won.set_title_id(title);
        won.set_title_num(wins * (100 + lord.id * title % 41) / (100 * (4 + title)));
    }
}

int matchesWonIn(Peer& peer, const Recurrence::Turn& time) {
    return static_cast<int>(std::ranges::count(playedIn(peer, time), kWon, &msg::msgmapresult::state));
}

int scoreWonIn(Peer& peer, const Recurrence::Turn& time) {
    int sum = 0;
    for (const msg::msgmapresult& match : playedIn(peer, time))
        sum += std::max<int>(0, match.win_add_score() + match.kill_add_score());
    return sum;
}

Realm* matchOf(Peer& peer) {
    Realm* realm = realmOf(peer);
    return realm && !realm->isEmperorWar() ? realm : nullptr;
}

void playMatch(const msg::msgroominfo& team) {
    constexpr int kMaxLords = 12;
    constexpr int64_t kToLearn = 1200;  // seconds without attacks by the computer in a player's first match
    Realm::Setup setup;
    for (const msg::msgroomrole& role : team.role_list()) {
        if (const auto lord = findLord(role.role_id())) setup.lords.push_back(*lord);
        const auto isMember = [own = legionOf(role.role_id()), &role](const msg::msgroomrole& other) {
            return own && other.role_id() != role.role_id() && legionOf(other.role_id()) == own;
        };
        asPlayer(role.role_id(), [&](Peer& player) {
            RealmPlayer& one = setup.players.emplace_back(asRealmPlayer(player));
            one.hasComrades = std::ranges::any_of(team.role_list(), isMember);
            if (timesDone(player, ProgressType::kMatchFought) == 0) one.peace = kToLearn;
        });
    }
    const auto isLed = [&setup](const Lord& lord) {
        return findIn(setup.players, lord.id, &RealmPlayer::id) != nullptr;
    };
    std::ranges::stable_partition(setup.lords, isLed);
    if (setup.players.empty()) return;
    const Lord* master = team.master().empty() ? nullptr : findIn(setup.lords, team.master(0), &Lord::id);
    for (const Lord& lord : setup.lords) {
        if (master && &lord != master) setup.vassals.emplace_back(lord.id, master->id);
    }
    if (!master && setup.lords.size() > 1) setup.allies.emplace_back(setup.lords[0].id, setup.lords[1].id);

    const MatchingRoomConfig& type = *MatchingRoomConfig::find(matchTypeOf(setup.lords.front().level));
    setup.mapType = type.id;
    // The player's town and the random numbers depend on how many matches he has played, so that his matches differ.
    size_t played = 0;
    asPlayer(setup.lords.front().id, [&](Peer& peer) { played = peer.role().state<Matches>().played.size(); });
    setup.seed += static_cast<uint32_t>(played);
    setup.towns = knownIds<CityConfig>(type.player);
    const size_t first = setup.towns.empty() ? 0 : played % setup.towns.size();
    std::ranges::rotate(setup.towns, setup.towns.begin() + static_cast<std::ptrdiff_t>(first));
    // The player's teammates begin in neighbouring towns, so that they can help each other.
    const std::vector<CityConfig>& all = CityConfig::rows();
    if (setup.towns.empty() && setup.lords.size() > 1) setup.towns = {all[WarRandom{setup.seed}() % all.size()].id};
    for (size_t i = 1; i < setup.lords.size(); ++i) {
        std::vector<int> beside = knownIds<CityConfig>(CityConfig::find(setup.towns.front())->neighborhood);
        std::erase_if(beside, [&setup](int town) { return std::ranges::count(setup.towns, town) > 0; });
        const auto weakest =
            std::ranges::min_element(beside, {}, [](int town) { return CityConfig::find(town)->begin_level; });
        if (weakest != beside.end()) setup.towns.insert(setup.towns.begin() + static_cast<std::ptrdiff_t>(i), *weakest);
    }
    const auto fill = [&](const Lord& lord) {
        const bool isOfLevel = type.Minlevel <= lord.level && lord.level <= type.Maxlevel;
        const bool isThere = findIn(setup.lords, lord.id, &Lord::id) || findIn(setup.lords, lord.name, &Lord::name);
        // Some warlords have the same name. Only one of them takes part.
        if (isOfLevel && !isThere && std::ssize(setup.lords) < std::min(type.Maxpeople, kMaxLords))
            setup.lords.push_back(lord);
    };
    std::ranges::for_each(warlords(), fill);
    std::ranges::for_each(lords(), fill);
    // The remaining places go to generated lords, who have consecutive ids.
    for (int64_t id = findLordWithoutLegion(0)->id; const auto lord = findComputerLord(id); ++id) fill(*lord);

    Realm& realm = wars<Realm>().begin(std::make_shared<Realm>(setup));
    for (const RealmPlayer& one : setup.players) asPlayer(one.id, [&](Peer& player) { enterRealm(player, realm); });
}
