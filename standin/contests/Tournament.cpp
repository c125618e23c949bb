/*
 * Runs two weekly tournaments, from the sign-up to the letters with rewards. Brackets aren't
 * stored: matchOf works out each match from the week, the power of the lords, who signed up and
 * how many wins each player is set to have. Only sign-ups, line-ups, wins and the weeks already
 * paid are kept. Fights are made by decided() to suit a result that is already settled, and are
 * then held in TournamentFights so that asking again shows the same ones.
 */
#include <algorithm>
#include <map>
#include <set>
#include <tuple>

#include "Commands.h"
#include "Tables.h"
#include "Tournament/CompetitionCalendar.h"
#include "Util/FindIn.h"
#include "contests/Ladder.h"
#include "contests/Tournament.h"
#include "items/Items.h"
#include "proto/CrossServerBattle.pb.h"
#include "social/Mail.h"
#include "war/WarClock.h"

// The tournament of this server, and that of the best of many servers: sixteen lords in each zone. Players stand among
// them when they have signed up, and go as far as the command "tournament_wins" says. Everything follows from the week;
// fights are made to fit when somebody asks for them.

using CompetitionCalendar::KnockoutPart;

namespace {

constexpr int kTroops = 5, kZones = 3, kSize = 16;
constexpr int kNotNow = 14601, kEmpty = 14602, kNoMatch = 14604, kTooEarly = 14605;

// Who signed up in which week, by its Monday.
struct TournamentPlayers {
    // Sorted by week, which lets the rewards go on right after the last week paid.
    std::map<int64_t, std::vector<int64_t>> weeks;
    std::map<CompetitionType, int64_t> paid;  // the last weeks whose places were rewarded
    KEPT("TournamentPlayers", weeks, paid);
};
struct TournamentLord {
    std::vector<msg::msgformation> lineUps;
    // With 2 he wins among the sixteen and the eight, and loses among the four.
    int wins = 2;  // matches of the knockout, before he loses one
    KEPT("TournamentLord", lineUps, wins);
};
// As long as the fights themselves are there.
struct TournamentFights {
    using Reports = std::vector<msg::MSGReportSimple>;
    std::map<std::tuple<int64_t, CompetitionType, int, int, int>, Reports> matches;  // week, ..., zone, level, index
    std::map<std::tuple<int64_t, CompetitionType, int64_t>, std::vector<Reports>> preliminaries;  // week, ..., player
};

TournamentLord& lordIn(Peer& peer) { return peer.role().state<TournamentLord>(); }
// Merely asking for a week creates its list. An empty one does no harm, since the rewards then
// find nobody to pay.
std::vector<int64_t>& playersOf(int64_t week) { return World::instance().states.get<TournamentPlayers>().weeks[week]; }
int64_t thisMonday() { return WarCalendar::getMondayZeroTime(now()); }

// Clients ask at the very second.
bool hasCome(int64_t time) {
    constexpr int kAhead = 2;
    // A stage that begins at 1000 counts as begun from 998 on.
    return now() + kAhead >= time;
}
// A level is the number of lords still in: 16, 8, 4, and 2 for the final.
bool isOver(CompetitionType type, int level, int64_t week) {
    return hasCome(CompetitionCalendar::endOf(type, CompetitionCalendar::stageOf(level, KnockoutPart::kFights), week));
}
bool wasHeld(CompetitionType type, int64_t week) {
    const int64_t begin = CompetitionCalendar::startOf(type, CompetitionState::kSelection, week);
    return CompetitionCalendar::isOpen(type, openServerTime(), begin);
}

// The latest week whose champion is known.
int64_t latestFinal(CompetitionType type) {
    const int64_t week = thisMonday();
    // Until this week's final is over, last week's is the latest.
    return isOver(type, 2, week) ? week : week - WarCalendar::kWeekSeconds;
}

// Half of the matches go one way, half of them the other one.
int chanceOf(int64_t week, int salt) {
    constexpr int64_t kMany = 7919;
    // Not random: the same week and salt give the same number, from 0 to 7918. Brackets rely on
    // it, because they are worked out again for each request.
    return static_cast<int>((week / kDaySeconds * 31 + salt * 17 + salt / 3) % kMany);
}

// Those of a zone in the order of the bracket. Players, if there are any, have places far from each other.
std::vector<Lord> entrantsOf(CompetitionType type, int zone, int64_t week) {
    // Counted from 0. The first player is in the upper half, the other two are in different
    // quarters of the lower one. So he can meet them only in the final, and they can meet each
    // other only among the last four.
    constexpr size_t kPlaces[] = {4, 9, 14};
    std::vector<Lord> strongest = lords();
    std::ranges::stable_sort(strongest, std::greater(), &Lord::power);
    // The own tournament takes the sixteen strongest. In the other one zone 1 has the 1st to 16th,
    // zone 2 the 17th to 32nd and zone 3 the 33rd to 48th, so lords() must hold 48.
    const auto first = strongest.begin() + (type == CompetitionType::kOwn ? 0 : (zone - 1) * kSize);
    std::vector<Lord> entrants(first, first + kSize);
    // Turns the order by 0 to 15 places, so that the strongest doesn't begin at the same spot in
    // each week and zone.
    std::ranges::rotate(entrants, entrants.begin() + chanceOf(week, zone) % kSize);
    if (type == CompetitionType::kCross && zone != kPlayersZone) return entrants;
    const std::vector<int64_t>& players = playersOf(week);
    // Players replace the computer's lords at these places, in the order in which they signed up.
    // After the third nobody gets a place.
    for (size_t i = 0; i < std::min(players.size(), std::size(kPlaces)); ++i)
        asPlayer(players[i], [&](Peer& player) { entrants[kPlaces[i]] = lordOf(player); });
    return entrants;
}

int winsOf(const Lord& lord) {
    int wins = -1;  // the computer's lords have none of their own
    asPlayer(lord.id, [&](Peer& player) { wins = lordIn(player).wins; });
    return wins;
}

}  // namespace

// ---------------------------------------------------------------- the knockout

TournamentMatch matchOf(CompetitionType type, int zone, int level, int index, int64_t week) {
    TournamentMatch match;
    // Goes back through the bracket: match 1 of level 2 needs the winners of matches 1 and 2 of
    // level 4, and so on down to level 16, where the entrants stand. Match 3 there is between the
    // 5th and the 6th.
    const auto winnerOf = [&](int place) {
        if (level == kSize) return entrantsOf(type, zone, week)[static_cast<size_t>(place) - 1];
        return matchOf(type, zone, 2 * level, place, week).winner();
    };
    match.first = winnerOf(2 * index - 1);
    match.second = winnerOf(2 * index);
    // Rounds that both have behind them: none at level 16, one at 8, two at 4, three at 2.
    int before = 0;
    for (int of = kSize; of > level; of /= 2) ++before;
    const int chance = chanceOf(week, 100 * zone + 10 * level + index + 1000 * static_cast<int>(type));
    const int first = winsOf(match.first), second = winsOf(match.second);
    // A player wins as long as he has more wins than rounds behind him: with 2 he passes the
    // levels 16 and 8 and falls at 4. If both are players, the first one's number decides. Between
    // two of the computer's lords it is even or odd.
    match.isFirst = first >= 0 ? first > before : second >= 0 ? second <= before : chance % 2 == 0;
    // Halved first, so that the loser's victories don't hang on the same bit as the winner. Less
    // than kWinsOfMatch in any case.
    match.lost = chance / 2 % kWinsOfMatch;
    // The winner is known even before the fights are due, so whoever shows a match must look at
    // this first.
    match.isOver = isOver(type, level, week);
    return match;
}

// The week whose bracket is shown. Last week's stays until the knockout stage named here begins.
int64_t tournamentWeek(CompetitionType type) {
    const int64_t week = thisMonday();
    const bool isKnown = hasCome(CompetitionCalendar::startOf(type, CompetitionState::kBaQiangCompetition, week));
    return isKnown ? week : week - WarCalendar::kWeekSeconds;
}

std::optional<TournamentChampion> tournamentChampion() {
    const int64_t week = latestFinal(CompetitionType::kOwn);
    // In a week without a tournament matchOf would still name a winner, so this has to be asked
    // first.
    if (!wasHeld(CompetitionType::kOwn, week)) return std::nullopt;
    return TournamentChampion{matchOf(CompetitionType::kOwn, 1, 2, 1, week).winner(), week};
}

namespace {

bool isEntrant(Peer& peer, int64_t week) { return std::ranges::count(playersOf(week), peer.role().id) > 0; }

// And isn't out of the tournament that is on: the sixteen of this server go on to the other one.
bool takesPart(Peer& peer, int64_t week) {
    if (!isEntrant(peer, week)) return false;
    const bool isCross =
        hasCome(CompetitionCalendar::startOf(CompetitionType::kCross, CompetitionState::kSelection, week));
    const int wins = lordIn(peer).wins;
    // Who wins at every level is never out. This also keeps the index below within kLevels.
    if (wins >= static_cast<int>(std::size(CompetitionCalendar::kLevels))) return true;
    // kLevels[wins] is the level at which matchOf lets him lose, so he is in until its fights are
    // over.
    return !isOver(isCross ? CompetitionType::kCross : CompetitionType::kOwn, CompetitionCalendar::kLevels[wins], week);
}

void describe(const std::vector<msg::msgformation>& lineUps, auto& reply) {
    reply.mutable_formation_list()->Assign(lineUps.begin(), lineUps.end());
}

void sendState(Peer& peer) {
    msg::msgs14600 reply;
    const int64_t week = thisMonday();
    reply.set_is_signup(takesPart(peer, week));
    reply.set_battle_index(isEntrant(peer, week) ? kPlayersZone : 0);
    describe(lordIn(peer).lineUps, reply);
    peer.send(reply);
}
const Rule state([](Peer& peer, const msg::msgc14600&) { sendState(peer); });

const Rule signUp([](Peer& peer, const msg::msgc14601& request, msg::msgs14601& reply) {
    const int64_t week = thisMonday();
    const CompetitionTimeConfig& stage = CompetitionCalendar::rowAt(now());
    const bool isSignUp = stage.stage_id == CompetitionState::kSignUp, isIn = takesPart(peer, week);
    if (now() < openServerTime() + CompetitionCalendar::kOpenDays * kDaySeconds) refuse(kTooEarly);
    if (attrOf(peer, PlayerAttr::level) < argOf("competition_open_level")) refuse(LadderError::kNotOpen);
    // New entrants come only during the sign-up. Who is still in may also change his line-ups in
    // the later stages that allow it.
    if (!isSignUp && !(isIn && CompetitionCalendar::isArrayStage(stage.stage_id))) refuse(kNotNow);

    std::vector<msg::msgformation> lineUps;
    std::vector<int64_t> all;
    // All five are needed, with one to six cards each.
    for (const auto* cards : {&request.card_list1(), &request.card_list2(), &request.card_list3(),
                              &request.card_list4(), &request.card_list5()}) {
        constexpr int kMostHeroes = 6;
        if (cards->empty()) refuse(kEmpty);
        if (cards->size() > kMostHeroes) refuse(LadderError::kTwice);
        msg::msgformation& lineUp = lineUps.emplace_back();
        lineUp.set_formation_index(static_cast<int>(lineUps.size()));
        *lineUp.mutable_card_list() = *cards;
        all.insert(all.end(), cards->begin(), cards->end());
    }
    // Checked all together, so that a hero who stands in two of the line-ups is refused as well.
    // Nothing is stored before this, and a refusal leaves the old line-ups as they were.
    checkLineUp(peer, all);
    lordIn(peer).lineUps = lineUps;
    // The same request changes line-ups later on, and mustn't enter him a second time: he would
    // take two places in the bracket and be paid twice.
    if (!isEntrant(peer, week)) playersOf(week).push_back(peer.role().id);
    describe(lineUps, reply);
});

const Rule zones([](Peer&, const msg::msgc14607&, msg::msgs14607& reply) { reply.set_teamcount(kZones); });

// The tournament of this server has only zone 1, the other one zones 1 to 3.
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
    if (!wasHeld(type, week)) return;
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
            // Before its fights are over a match shows only who meets whom.
            if (!match.isOver) continue;
            info.set_role1_win_count(match.isFirst ? kWinsOfMatch : match.lost);
            info.set_role2_win_count(match.isFirst ? match.lost : kWinsOfMatch);
        }
        // The next level's pairs would give away these winners. So the champion below is reached
        // only when the final is over.
        if (!isOver(type, level, week)) return;  // who goes up is still open
    }
    describe(matchOf(type, zone, 2, 1, week).winner(), *reply.mutable_chamption());
});

void payPlace(Peer& peer, CompetitionType type) {
    // The command takes any number, so it is brought into range before the shift.
    const int wins = std::clamp(lordIn(peer).wins, 0, static_cast<int>(std::size(CompetitionCalendar::kLevels)));
    // 0 wins make 16, 1 makes 8, 2 make 4, 3 make 2 and 4 make 1. It is the last place of those
    // who fell at the same level, and the row whose range holds it pays.
    const int place = kSize >> wins;
    for (const CompetitionRewardConfig& row : CompetitionRewardConfig::rows()) {
        if (row.type == type && row.highest_rank <= place && place <= row.lowest_rank)
            sendMail(peer.role().id, "演武奖励", "恭喜您在演武大会中获得" + row.name + "，特此奖赏。", row.reward_list);
    }
}

// When the final is over each place brings its reward, by letter. The server may have been off for weeks.
const WorldRule rewards([] {
    auto& [weeks, paid] = World::instance().states.get<TournamentPlayers>();
    for (const CompetitionType type : {CompetitionType::kOwn, CompetitionType::kCross}) {
        // The new week is noted before anybody is paid, so the next run begins behind it. At the
        // very first run the old one is 0, and all weeks known so far are paid.
        const int64_t latest = latestFinal(type), before = std::exchange(paid[type], latest);
        // upper_bound skips the week that was paid last and takes all after it, up to the latest
        // final.
        for (auto week = weeks.upper_bound(before); week != weeks.end() && week->first <= latest; ++week) {
            for (const int64_t lord : week->second) asPlayer(lord, [type](Peer& peer) { payPlace(peer, type); });
        }
    }
});

// ---------------------------------------------------------------- preliminaries

const Rule ranking([](Peer&, const msg::msgc14602& request, msg::msgs14602& reply) {
    // The places of neighbours add up to 17, so the first of the ranking meets the sixteenth, the
    // eighth the ninth.
    constexpr int kPlaceOf[] = {1, 16, 8, 9, 5, 12, 4, 13, 6, 11, 3, 14, 7, 10, 2, 15};  // of the bracket's order
    constexpr int kBestScore = 58, kStep = 2;
    const CompetitionType type = CompetitionCalendar::rowAt(now()).type;
    const std::vector<Lord> entrants = entrantsOf(type, checkZone(type, request.battle_index()), tournamentWeek(type));
    for (int place = 1; place <= kSize; ++place) {
        // Looks the other way round: for place 2 it finds the 2 at index 14 and takes that
        // entrant.
        const Lord& lord = entrants[static_cast<size_t>(std::ranges::find(kPlaceOf, place) - kPlaceOf)];
        msg::msgauditionroleinfo& role = *reply.add_rank_list();
        role.set_id(lord.id);
        role.set_rank(place);
        role.set_level(lord.level);
        role.set_name(lord.name);
        // From 56 for the first down to 26 for the sixteenth.
        role.set_score(kBestScore - kStep * place);
    }
});

FightSide sideOfLord(const Lord& lord, int troop) {
    // What the lord has without a line-up of his own. A player's stored one replaces it if there
    // is one for this troop; troops count from 1.
    FightSide side = sideOf(lord, troop);
    asPlayer(lord.id, [&](Peer& player) {
        const auto& lineUps = lordIn(player).lineUps;
        if (static_cast<size_t>(troop) <= lineUps.size())
            side = sideOf(player, lineUps[static_cast<size_t>(troop) - 1].card_list());
    });
    return side;
}

// A fight with the winner that was decided: the other one's heroes have a bad day.
msg::MSGReportSimple decided(const Lord& first, const Lord& second, int troop, bool isFirst, int64_t time) {
    constexpr double kWeaker = 0.6;
    constexpr int kMostTries = 12;
    FightSide one = sideOfLord(first, troop), other = sideOfLord(second, troop);
    msg::MSGReport report;
    for (int i = 0; i < kMostTries; ++i) {
        // The delay is in thousandths of a second, and negative for a stage that has already
        // begun.
        report = fight(one, other, {.delay = (time - now()) * 1000});
        if ((report.state() == 1) == isFirst) break;
        // Only the side that is to lose gets weaker, and its losses of strength add up: after
        // three fights with the wrong winner it has 0.6 * 0.6 * 0.6 = 0.216 of it. After twelve
        // tries the last report is taken as it is.
        for (FightHero& hero : (isFirst ? other : one).heroes) hero.strength *= kWeaker;
    }
    return summaryOf(report);
}

const Rule ownFights([](Peer& peer, const msg::msgc14603&, msg::msgs14603& reply) {
    // So he wins 4 to 1, 5 to 0 and 4 to 1.
    constexpr int kEncounters = 3, kLost[] = {2, 0, 5};  // of each the fight that is lost; 0: none
    const CompetitionType type = CompetitionCalendar::rowAt(now()).type;
    const int64_t week = tournamentWeek(type), own = peer.role().id;
    if (!isEntrant(peer, week)) return;
    auto& encounters = World::instance().states.get<TournamentFights>().preliminaries[{week, type, own}];
    // Made once for the week and the tournament. Line-ups changed afterwards don't alter fights
    // that he has seen.
    if (encounters.empty()) {
        const std::vector<Lord> entrants = entrantsOf(type, type == CompetitionType::kOwn ? 1 : kPlayersZone, week);
        const int64_t time = CompetitionCalendar::startOf(type, CompetitionState::kWaitFight, week);
        // His opponents are the first three of the bracket. Players stand at 4, 9 and 14, so he
        // never meets himself.
        for (int i = 0; i < kEncounters; ++i) {
            auto& fights = encounters.emplace_back();
            for (int troop = 1; troop <= kTroops; ++troop)
                fights.push_back(
                    decided(lordOf(peer), entrants[static_cast<size_t>(i)], troop, troop != kLost[i], time));
        }
    }
    for (const auto& fights : encounters)
        reply.add_rolereport_list()->mutable_report_list()->Assign(fights.begin(), fights.end());
});

// ---------------------------------------------------------------- fights of the knockout

const Rule fights([](Peer&, const msg::msgc14605& request, msg::msgs14605& reply) {
    const CompetitionType type = checkType(request.battle_type());
    const int zone = checkZone(type, request.battle_index()), level = request.weed_out_type();
    const int64_t week = tournamentWeek(type);
    // A level has half as many matches as lords. Fights that aren't over are refused, as they
    // would tell the winner early.
    if (std::ranges::count(CompetitionCalendar::kLevels, level) == 0 || request.team_index() < 1 ||
        request.team_index() > level / 2 || !wasHeld(type, week) || !isOver(type, level, week))
        refuse(kNoMatch);
    auto& fights =
        World::instance().states.get<TournamentFights>().matches[{week, type, zone, level, request.team_index()}];
    if (fights.empty()) {
        // With one victory for the loser, troop 1 fights for him and all later ones for the
        // winner, who so decides the match in its last fight. There are as many fights as both
        // have victories.
        const TournamentMatch match = matchOf(type, zone, level, request.team_index(), week);
        const int64_t time =
            CompetitionCalendar::startOf(type, CompetitionCalendar::stageOf(level, KnockoutPart::kFights), week);
        // Whoever loses in the end has his victories first.
        for (int troop = 1; troop <= match.lost + kWinsOfMatch; ++troop)
            fights.push_back(decided(match.first, match.second, troop, match.isFirst == (troop > match.lost), time));
    }
    reply.mutable_simplereport_list()->Assign(fights.begin(), fights.end());
});

const Rule replay([](Peer&, const msg::msgc14606& request, msg::msgs14606& reply) {
    const msg::MSGReport* report = findIn(fightReports(), request.report_id());
    // Summaries carry only the id; the full report has to be among those that fightReports() still
    // holds.
    if (!report) refuse(kNoMatch);
    *reply.mutable_report_detail() = *report;
});

// ---------------------------------------------------------------- for developers

// Five line-ups of the lord's strongest heroes.
const Command lineUps("tournament_lineups", [](Peer& peer) {
    std::vector<msg::msgformation>& lineUps = lordIn(peer).lineUps;
    // Replaces what he had, without signing him up. The client is told as if it had asked for the
    // state.
    lineUps.clear();
    for (const std::vector<int64_t>& cards : strongestLineUps(peer, kTroops))
        lineUps.emplace_back().mutable_card_list()->Assign(cards.begin(), cards.end());
    sendState(peer);
});
// 0 lets him lose his first match, 4 makes him champion. It changes brackets already shown, too,
// since they are worked out anew, but not fights that were made before.
const Command wins("tournament_wins", [](Peer& peer, int count) { lordIn(peer).wins = count; });

}  // namespace
