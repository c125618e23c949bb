#include <algorithm>
#include <cmath>
#include <map>
#include <set>
#include <span>
#include <tuple>

#include "ServerTables.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "account/Servers.h"
#include "battle/LineUps.h"
#include "contests/Tournament.h"
#include "items/Items.h"
#include "legion/Legions.h"
#include "proto/CrossServerBattle.pb.h"
#include "shared/battle/BattleUtil.h"
#include "shared/contests/CompetitionCalendar.h"
#include "social/Mail.h"
#include "war/WarClock.h"

// The tournament of this server, and the cross-server tournament. Players sign up for the first. The best sixteen lords
// of this server take part in the second. In each zone, the best sixteen lords of the preliminaries reach the knockout.
// A match consists of up to five fights, because each side has five line-ups. A player's match is fought at the end of
// its stage, any other match when its result is first needed.

using CompetitionCalendar::KnockoutPart;

namespace {

constexpr int kTroops = 5, kZones = 3, kSize = 16;
constexpr int kNotNow = 14601, kEmpty = 14602, kTooEarly = 14605;

using Reports = std::vector<msg::MSGReportSimple>;
using Scores = std::vector<std::pair<int64_t, int>>;  // points of the lords in the preliminaries, the best first

struct Tournament {
    std::vector<int64_t> players;  // players who signed up
    // Computer-controlled lords in the order in which they are chosen for the preliminaries: `others` for the
    // tournament of this server, `abroad` for the cross-server tournament.
    std::vector<int64_t> others, abroad;
    std::map<int, Scores> preliminaries;         // key: numberOf() of the zone
    std::map<int, std::pair<int, int>> results;  // won fights of both sides; key: numberOf() of the match
    FIELDS(players, others, abroad, named("sixteen", preliminaries), results);
};
struct Tournaments {
    std::map<int64_t, Tournament> weeks;  // key: server time at which the week begins
    SAVED_AS("Tournaments", weeks);
};
struct TournamentLord {
    std::vector<msg::msgformation> lineUps;
    int64_t week = 0;  // the week of his latest preliminaries
    CompetitionType type = CompetitionType::kOwn;
    std::vector<Reports> preliminaries;
    SAVED_AS("TournamentLord", lineUps, week, type, preliminaries);
};
// The fights of the knockout, and reports of recent fights.
struct TournamentFights {
    std::map<std::pair<int64_t, int>, Reports> matches;  // key: week, and numberOf() of the match
    std::map<int64_t, msg::MSGReport> reports;

    SAVED_NAME("TournamentFights")
    template <class Visitor>
    void eachField(Visitor& visitor) {
        const PackedMessages packed;
        visitor("matches", matches);
        visitor("reports", reports);
    }
};

const Scores& preliminariesOf(CompetitionType type, int zone, int64_t week);
TournamentLord& lordIn(Peer& peer) { return peer.role().state<TournamentLord>(); }
Tournament& tournamentOf(int64_t week) { return World::instance().states.get<Tournaments>().weeks[week]; }
TournamentFights& allFights() { return World::instance().states.get<TournamentFights>(); }
Reports& fightsOf(int64_t week, int match) { return allFights().matches[{week, match}]; }
int numberOf(CompetitionType type, int zone, int level, int index) {
    return ((static_cast<int>(type) * 10 + zone) * 100 + level) * 10 + index;
}
int64_t thisMonday() { return WarCalendar::getMondayZeroTime(now()); }

// Clients request the results in the second in which a stage ends. So the server has the results ready two seconds
// earlier.
constexpr int kAhead = 2;
bool hasCome(int64_t time) { return now() + kAhead >= time; }
bool isOver(CompetitionType type, int level, int64_t week) {
    return hasCome(CompetitionCalendar::endOf(type, CompetitionCalendar::stageOf(level, KnockoutPart::kFights), week));
}
// The same condition as in the client. A server that becomes old enough in the middle of a week has that week's
// tournament, too.
bool isServerOldEnough() { return CompetitionCalendar::isOldEnough(openServerTime(), now()); }

// The latest week whose champion is known.
int64_t latestFinal(CompetitionType type) {
    const int64_t week = thisMonday();
    return isOver(type, 2, week) ? week : week - WarCalendar::kWeekSeconds;
}

std::vector<FightSide> troopsOf(const Lord& lord) {
    std::vector<FightSide> troops;
    const bool isPlayer = asPlayer(lord.id, [&](Peer& player) {
        for (const msg::msgformation& lineUp : lordIn(player).lineUps)
            troops.push_back(sideOf(player, lineUp.card_list()));
    });
    return isPlayer ? troops : armiesOf(lord, kTroops);
}

bool isWon(const msg::MSGReportSimple& fight) {
    return fight.state() == static_cast<int>(BattleResult::kAttackerVictory);
}

// Fights with one pair of line-ups after another, until a side has won `enough` fights.
Reports meet(const Lord& first, const Lord& second, int64_t time, int enough) {
    const std::vector<FightSide> own = troopsOf(first), others = troopsOf(second);
    Reports fights;
    int won = 0, lost = 0;
    for (size_t i = 0; i < std::min(own.size(), others.size()) && std::max(won, lost) < enough; ++i) {
        const msg::MSGReport report = fight(own[i], others[i], {.delay = (time - now()) * 1000});
        allFights().reports[report.id()] = report;
        fights.push_back(summaryOf(report));
        ++(isWon(fights.back()) ? won : lost);
    }
    constexpr int64_t kShown = 2 * WarCalendar::kWeekSeconds;
    std::erase_if(allFights().reports, [](const auto& one) { return one.second.end_time() < now() - kShown; });
    return fights;
}

// ---------------------------------------------------------------- preliminaries

int scoreOf(const msg::MSGReportSimple& fight) {
    constexpr int kVictory = 3;
    if (!isWon(fight)) return 0;
    const auto quick = CompetitionRoundConfig::find(fightReports().at(fight.id()).fight_size());
    return kVictory + (quick ? quick->add_point : 0);
}
// Estimates the points from a meeting of two lords. This is used for computer-controlled lords.
int scoreOf(const Lord& lord, const Lord& other) {
    constexpr double kAVictory = 4;
    const double own = std::pow(lord.power, 4), theirs = std::pow(other.power, 4);
    return static_cast<int>(std::lround(kAVictory * kTroops * own / (own + theirs)));
}

// Returns the ids of the lords in the order in which they are chosen for the preliminaries. The order is different each
// week.
std::vector<int64_t> inOrderOf(int64_t week, std::vector<Lord> all) {
    std::ranges::stable_sort(all, {}, [week](const Lord& lord) {
        constexpr int64_t kMixed = 7919, kParts = 1009;
        const bool isOpen = lord.level >= argOf("competition_open_level");
        const int64_t own = std::max<int64_t>(lord.id % kParts, 1);  // with 0, he would be the first in every week
        return std::pair(!isOpen, own * kMixed * (week / WarCalendar::kWeekSeconds) % kParts);
    });
    std::vector<int64_t> ids;
    std::ranges::transform(all, std::back_inserter(ids), &Lord::id);
    return ids;
}

// Returns the lords who take part in the preliminaries of a zone.
std::vector<Lord> fieldOf(CompetitionType type, int zone, int64_t week) {
    constexpr size_t kField = kSize * 3 / 2;
    std::vector<Lord> field;
    const auto add = [&field](int64_t id) {
        if (const auto lord = findComputerLord(id)) return field.push_back(*lord);
        asPlayer(id, [&field](Peer& player) {
            field.push_back(lordOf(player));
            field.back().power = powerOf(player);
        });
    };
    if (type == CompetitionType::kOwn) {
        Tournament& tournament = tournamentOf(week);
        if (tournament.others.empty()) tournament.others = inOrderOf(week, lords());
        for (const int64_t id : tournament.others) {
            if (field.size() < kField && !isOfAnotherServer(id)) add(id);
        }
        std::ranges::for_each(tournament.players, add);
        return field;
    }
    // The best lords of this server are distributed over all zones. But all players are in the same zone.
    int dealt = 0;
    for (const auto& [id, score] : std::span(preliminariesOf(CompetitionType::kOwn, 1, week)).first(kSize)) {
        const int to = findComputerLord(id) ? dealt++ % kZones + 1 : kPlayersZone;
        if (to == zone) add(id);
    }
    const std::vector<int64_t>& abroad = lordsAbroad(week);
    for (size_t i = static_cast<size_t>(zone) - 1; i < abroad.size() && field.size() < kField; i += kZones)
        add(abroad[i]);
    return field;
}

// Returns the points from the preliminaries. The first call computes them: each lord gets points for meetings with
// three others. For computer-controlled lords, the points are only estimated.
const Scores& preliminariesOf(CompetitionType type, int zone, int64_t week) {
    constexpr size_t kEncounters = 3;
    Scores& scores = tournamentOf(week).preliminaries[numberOf(type, zone, 0, 0)];
    if (!scores.empty()) return scores;
    const int64_t time = CompetitionCalendar::startOf(type, CompetitionState::kWaitFight, week);
    const std::vector<Lord> field = fieldOf(type, zone, week);
    for (size_t i = 0; i < field.size(); ++i) {
        int& score = scores.emplace_back(field[i].id, 0).second;
        std::vector<Reports> encounters;
        for (size_t n = 1; n <= kEncounters; ++n) {
            const Lord& other = field[(i + n * field.size() / (kEncounters + 1)) % field.size()];
            if (findComputerLord(field[i].id)) {
                score += scoreOf(field[i], other);
                continue;
            }
            for (const auto& fight : encounters.emplace_back(meet(field[i], other, time, kTroops)))
                score += scoreOf(fight);
        }
        asPlayer(field[i].id, [&](Peer& player) {
            TournamentLord& lord = lordIn(player);
            lord.week = week;
            lord.type = type;
            lord.preliminaries = encounters;
        });
    }
    std::ranges::stable_sort(scores, std::greater(), &Scores::value_type::second);
    return scores;
}

// The zone in which players fight.
int zoneOf(CompetitionType type) { return type == CompetitionType::kOwn ? 1 : kPlayersZone; }

bool isAmongSixteen(int64_t id, CompetitionType type, int64_t week) {
    return std::ranges::count(std::span(preliminariesOf(type, zoneOf(type), week)).first(kSize), id,
                              &Scores::value_type::first) > 0;
}

// Returns the lord on a place of the bracket. The best lords are far from each other.
Lord entrantOf(CompetitionType type, int zone, int64_t week, int place) {
    constexpr int kRanks[] = {1, 16, 8, 9, 5, 12, 4, 13, 6, 11, 3, 14, 7, 10, 2, 15};
    const int rank = kRanks[place - 1];
    return findLord(preliminariesOf(type, zone, week)[static_cast<size_t>(rank) - 1].first).value_or(Lord());
}

}  // namespace

const std::vector<int64_t>& lordsAbroad(int64_t week) {
    std::vector<int64_t>& abroad = tournamentOf(week).abroad;
    if (!abroad.empty()) return abroad;
    std::vector<Lord> all;
    for (const auto& [id, legion] : allLegions()) {
        for (const auto& [memberId, member] : legion.members) {
            if (!hasPlayer(legion) && isOfAnotherServer(memberId)) all.push_back(*findComputerLord(memberId));
        }
    }
    return abroad = inOrderOf(week, std::move(all));
}

// ---------------------------------------------------------------- the knockout

TournamentMatch matchOf(CompetitionType type, int zone, int level, int index, int64_t week) {
    TournamentMatch match;
    const auto winnerOf = [&](int place) {
        if (level == kSize) return entrantOf(type, zone, week, place);
        return matchOf(type, zone, 2 * level, place, week).winner();
    };
    match.first = winnerOf(2 * index - 1);
    match.second = winnerOf(2 * index);
    match.isOver = isOver(type, level, week);
    if (!match.isOver) return match;

    const int number = numberOf(type, zone, level, index);
    auto& results = tournamentOf(week).results;
    if (!results.contains(number)) {
        const CompetitionState stage = CompetitionCalendar::stageOf(level, KnockoutPart::kFights);
        Reports& fights = fightsOf(week, number);
        fights = meet(match.first, match.second, CompetitionCalendar::startOf(type, stage, week), kWinsOfMatch);
        const int won = static_cast<int>(std::ranges::count_if(fights, isWon));
        results[number] = {won, static_cast<int>(fights.size()) - won};
    }
    std::tie(match.firstWins, match.secondWins) = results[number];
    return match;
}

int64_t tournamentWeek(CompetitionType type) {
    const int64_t week = thisMonday();
    const bool isKnown = hasCome(CompetitionCalendar::startOf(type, CompetitionState::kBaQiangCompetition, week));
    return isKnown ? week : week - WarCalendar::kWeekSeconds;
}

std::optional<TournamentChampion> tournamentChampion() {
    const int64_t week = latestFinal(CompetitionType::kOwn);
    if (!isServerOldEnough()) return std::nullopt;
    return TournamentChampion{matchOf(CompetitionType::kOwn, 1, 2, 1, week).winner(), week};
}

namespace {

bool isEntrant(Peer& peer, int64_t week) { return std::ranges::count(tournamentOf(week).players, peer.role().id) > 0; }

// Returns the level on which a player has lost, 1 for the champion, or 0 if he is still in the tournament. If he wasn't
// among the best sixteen, returns 99.
int placeOf(int64_t player, CompetitionType type, int64_t week) {
    constexpr int kNone = 99;
    if (!hasCome(CompetitionCalendar::endOf(type, CompetitionState::kWaitFight, week))) return 0;
    if (!isAmongSixteen(player, type, week)) return kNone;
    const int zone = zoneOf(type);
    for (const int level : CompetitionCalendar::kLevels) {
        if (!isOver(type, level, week)) return 0;
        bool hasWon = false;
        for (int index = 1; index <= level / 2; ++index)
            hasWon |= matchOf(type, zone, level, index, week).winner().id == player;
        if (!hasWon) return level;
    }
    return 1;
}

// True if the player has signed up and isn't out of the current tournament. The sixteen best lords of this server also
// take part in the cross-server tournament.
bool takesPart(Peer& peer, int64_t week) {
    if (!isEntrant(peer, week)) return false;
    const bool isCross =
        hasCome(CompetitionCalendar::startOf(CompetitionType::kCross, CompetitionState::kSelection, week));
    if (isCross && !isAmongSixteen(peer.role().id, CompetitionType::kOwn, week)) return false;
    return placeOf(peer.role().id, isCross ? CompetitionType::kCross : CompetitionType::kOwn, week) <= 1;
}

void describe(const std::vector<msg::msgformation>& lineUps, auto& reply) {
    reply.mutable_formation_list()->Assign(lineUps.begin(), lineUps.end());
}

// If the player hasn't chosen line-ups yet, the reply contains his strongest heroes as a suggestion.
const Rule state([](Peer& peer, const msg::msgc14600&, msg::msgs14600& reply) {
    const int64_t week = thisMonday();
    reply.set_is_signup(takesPart(peer, week));
    reply.set_battle_index(isEntrant(peer, week) ? kPlayersZone : 0);
    const auto& chosen = lordIn(peer).lineUps;
    describe(chosen.empty() ? strongestLineUps<msg::msgformation>(peer, kTroops) : chosen, reply);
});

const Rule signUp([](Peer& peer, const msg::msgc14601& request, msg::msgs14601& reply) {
    const int64_t week = thisMonday();
    const CompetitionTimeConfig& stage = CompetitionCalendar::rowAt(now());
    const bool isSignUp = stage.stage_id == CompetitionState::kSignUp, isIn = takesPart(peer, week);
    if (!isServerOldEnough()) refuse(kTooEarly);
    if (attrOf(peer, PlayerAttr::level) < argOf("competition_open_level")) refuse(kFeatureClosed);
    if (!isSignUp && !(isIn && CompetitionCalendar::isArrayStage(stage.stage_id))) refuse(kNotNow);

    std::vector<msg::msgformation> lineUps;
    std::vector<int64_t> all;
    for (const auto* cards : {&request.card_list1(), &request.card_list2(), &request.card_list3(),
                              &request.card_list4(), &request.card_list5()}) {
        constexpr int kMaxHeroes = 6;
        if (cards->empty()) refuse(kEmpty);
        if (cards->size() > kMaxHeroes) refuse(kHeroTwice);
        msg::msgformation& lineUp = lineUps.emplace_back();
        lineUp.set_formation_index(static_cast<int>(lineUps.size()));
        *lineUp.mutable_card_list() = *cards;
        all.insert(all.end(), cards->begin(), cards->end());
    }
    checkLineUp(peer, all);
    lordIn(peer).lineUps = lineUps;
    if (!isEntrant(peer, week)) tournamentOf(week).players.push_back(peer.role().id);
    describe(lineUps, reply);
});

const Rule zones([](Peer&, const msg::msgc14607&, msg::msgs14607& reply) { reply.set_teamcount(kZones); });

int checkZone(CompetitionType type, int zone) {
    if (zone < 1 || zone > (type == CompetitionType::kOwn ? 1 : kZones)) refuse(kNoMatch);
    return zone;
}
CompetitionType checkType(int type) {
    if (type != 1 && type != 2) refuse(kNoMatch);
    return static_cast<CompetitionType>(type);
}

const Rule bracket([](Peer&, const msg::msgc14604& request, msg::msgs14604& reply) {
    const CompetitionType type = checkType(request.battle_type());
    const int zone = checkZone(type, request.battle_index());
    const int64_t week = tournamentWeek(type);
    if (!isServerOldEnough()) return;
    const std::pair<int, google::protobuf::RepeatedPtrField<msg::msgweedout_teaminfo>*> levels[] = {
        {16, reply.mutable_rank_16_list()},
        {8, reply.mutable_rank_8_list()},
        {4, reply.mutable_rank_4_list()},
        {2, reply.mutable_rank_2_list()}};
    for (const auto& [level, matches] : levels) {
        for (int index = 1; index <= level / 2; ++index) {
            const TournamentMatch match = matchOf(type, zone, level, index, week);
            msg::msgweedout_teaminfo& info = *matches->Add();
            info.set_index(index);
            describe(match.first, *info.mutable_role1());
            describe(match.second, *info.mutable_role2());
            if (!match.isOver) continue;
            info.set_role1_win_count(match.firstWins);
            info.set_role2_win_count(match.secondWins);
        }
        if (!isOver(type, level, week)) return;  // the winners aren't known yet
    }
    describe(matchOf(type, zone, 2, 1, week).winner(), *reply.mutable_chamption());
});

// ---------------------------------------------------------------- rewards and mails at the end of a stage

std::string nameOf(CompetitionType type) { return type == CompetitionType::kOwn ? "演武争霸" : "跨服演武"; }

void payPlace(int64_t player, CompetitionType type, int64_t week) {
    const int place = placeOf(player, type, week);
    for (const CompetitionRewardConfig& row : CompetitionRewardConfig::rows()) {
        if (row.type == type && row.highest_rank <= place && place <= row.lowest_rank)
            sendMail(player, "演武奖励", "恭喜您在本周的" + nameOf(type) + "中获得" + row.name + "，特此奖赏。",
                     row.reward_list);
    }
}

// Sends a player his place in the preliminaries if he isn't among the best sixteen.
void sendEliminated(int64_t player, CompetitionType type, int64_t week) {
    const Scores& scores = preliminariesOf(type, zoneOf(type), week);
    const auto own = std::ranges::find(scores, player, &Scores::value_type::first);
    if (own == scores.end() || own - scores.begin() < kSize) return;
    sendMail(player, "海选结果",
             "您在本周" + nameOf(type) + "的海选中积" + std::to_string(own->second) + "分，名列第" +
                 std::to_string(own - scores.begin() + 1) + "，未能跻身十六强。");
}

// Handles the end of a stage for all players who signed up in this week.
void endStage(const CompetitionTimeConfig& row, int64_t week) {
    for (const int64_t player : tournamentOf(week).players) {
        if (row.stage_id == CompetitionCalendar::stageOf(2, KnockoutPart::kFights))
            payPlace(player, row.type, week);
        else if (row.stage_id == CompetitionState::kWaitFight)
            sendEliminated(player, row.type, week);
        else
            placeOf(player, row.type, week);  // this also runs his fights
    }
}

int64_t stageEnd(const CompetitionTimeConfig& row, int64_t after) {
    const int64_t end = CompetitionCalendar::timeOf(row.end_time, WarCalendar::getMondayZeroTime(after)) - kAhead;
    return end + (end > after ? 0 : WarCalendar::kWeekSeconds);
}
const WorldRule stages(
    [](int64_t after) {
        int64_t next = kNever;
        for (const CompetitionTimeConfig& row : CompetitionTimeConfig::rows())
            next = std::min(next, stageEnd(row, after));
        return next;
    },
    [] {
        for (const CompetitionTimeConfig& row : CompetitionTimeConfig::rows()) {
            if (stageEnd(row, now() - 1) == now()) endStage(row, thisMonday());
        }
    });

// ---------------------------------------------------------------- results of the preliminaries

const Rule ranking([](Peer&, const msg::msgc14602& request, msg::msgs14602& reply) {
    const CompetitionType type = CompetitionCalendar::rowAt(now()).type;
    for (const auto& [id, score] :
         preliminariesOf(type, checkZone(type, request.battle_index()), tournamentWeek(type))) {
        const std::optional<Lord> lord = findLord(id);
        if (!lord) continue;
        msg::msgauditionroleinfo& role = *reply.add_rank_list();
        role.set_id(id);
        role.set_rank(reply.rank_list_size());
        role.set_level(lord->level);
        role.set_name(lord->name);
        role.set_score(score);
    }
});

const Rule ownFights([](Peer& peer, const msg::msgc14603&, msg::msgs14603& reply) {
    const CompetitionType type = CompetitionCalendar::rowAt(now()).type;
    const TournamentLord& lord = lordIn(peer);
    if (lord.week != tournamentWeek(type) || lord.type != type) return;
    for (const Reports& fights : lord.preliminaries)
        reply.add_rolereport_list()->mutable_report_list()->Assign(fights.begin(), fights.end());
});

// ---------------------------------------------------------------- fights of the knockout

const Rule fights([](Peer&, const msg::msgc14605& request, msg::msgs14605& reply) {
    const CompetitionType type = checkType(request.battle_type());
    const int zone = checkZone(type, request.battle_index()), level = request.weed_out_type();
    const int64_t week = tournamentWeek(type);
    if (std::ranges::count(CompetitionCalendar::kLevels, level) == 0 || request.team_index() < 1 ||
        request.team_index() > level / 2 || !isServerOldEnough() || !isOver(type, level, week))
        refuse(kNoMatch);
    matchOf(type, zone, level, request.team_index(), week);
    const Reports& fights = fightsOf(week, numberOf(type, zone, level, request.team_index()));
    if (fights.empty()) refuse(kNoReport);
    reply.mutable_simplereport_list()->Assign(fights.begin(), fights.end());
});

const Rule replay([](Peer&, const msg::msgc14606& request, msg::msgs14606& reply) {
    const msg::MSGReport* report = findIn(allFights().reports, request.report_id());
    if (!report) refuse(kNoMatch);
    *reply.mutable_report_detail() = *report;
});

}  // namespace
