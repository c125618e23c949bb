/*
 * Answers requests for the player's past fights. The lists are filtered from all stored reports by
 * fightsOf() and contain only summaries, while the full report with its rounds is sent for a
 * single id. A command for developers creates fights in the arena to fill these lists.
 */
#include "shared/battle/BattleUtil.h"

#include <algorithm>

#include "Commands.h"
#include "battle/Fight.h"
#include "heroes/Heroes.h"
#include "proto/Competitive.pb.h"
#include "proto/Fight.pb.h"

// The lists of a player's fights, and the reports for the replay.

namespace {

// Returns the player's fights of the wanted types, ordered by id.
std::vector<msg::MSGReportSimple> fightsOf(Peer& peer, const std::function<bool(ReportType)>& isWanted) {
    // Goes through all stored reports on each call. The order by id follows from the map.
    std::vector<msg::MSGReportSimple> fights;
    for (const auto& [id, report] : fightReports()) {
        // The player can be on either side, since fights in which others attacked him are stored
        // too.
        const bool isOwn = report.attack().id() == peer.role().id || report.defence().id() == peer.role().id;
        if (isOwn && isWanted(static_cast<ReportType>(report.type()))) fights.push_back(summaryOf(report));
    }
    return fights;
}

msg::msgs10301 allFightsOf(Peer& peer) {
    msg::msgs10301 list;
    // Each fight gets an outer entry of its own that holds just this one report.
    for (const auto& fight : fightsOf(peer, [](ReportType type) { return type != ReportType::kNone; }))
        *list.add_report_list()->add_report_list() = fight;
    return list;
}

const RoleRule login([](Peer& peer) { peer.send(allFightsOf(peer)); });
const Rule all([](Peer& peer, const msg::msgc10301&) { peer.send(allFightsOf(peer)); });

const Rule watch([](Peer&, const msg::msgc10302& request, msg::msgs10302& reply) {
    const auto report = fightReports().find(request.report_id());
    if (report == fightReports().end()) refuse(kNoReport);
    reply.set_err_code(0);
    *reply.mutable_report() = report->second;
});

// Unlike the replay above, this returns only the summary.
const Rule shared([](Peer&, const msg::msgc10304& request, msg::msgs10304& reply) {
    const auto report = fightReports().find(request.report_id());
    if (report == fightReports().end()) refuse(kNoReport);
    *reply.mutable_report_list() = summaryOf(report->second);
});

const Rule arena([](Peer& peer, const msg::msgc12210&, msg::msgs12210& reply) {
    for (const auto& fight : fightsOf(peer, [](ReportType type) { return type == ReportType::kArena; }))
        *reply.add_report_list()->add_report_list() = fight;
});

// For developers: "arena_fights 6" adds six fights in the arena. The player attacks and defends in turn.
const Command arenaFights("arena_fights", [](Peer& peer, int count) {
    // In milliseconds, so five minutes. The negative delay below puts the fights into the past:
    // the first began five minutes ago, the second ten.
    constexpr int64_t kApart = 300'000;
    google::protobuf::RepeatedField<int64_t> cards;
    for (const msg::msghero& hero : heroesOf(peer)) cards.Add(hero.id());
    msg::msgs10303 push;
    for (int i = 0; i < count; ++i) {
        // `cards` holds all heroes, but sideOf() considers only the first six entries and leaves
        // out deputies. The opponents start again from the first lord when the list of lords ends.
        FightSide own = sideOf(peer, cards), other = sideOf(lords()[static_cast<size_t>(i) % lords().size()]);
        FightSide &attacker = i % 2 == 0 ? own : other, &defender = i % 2 == 0 ? other : own;
        // The attacker should win two of three fights.
        const bool isWon = i % 3 != 2;
        // The side that should win gets five times the strength. Fights 0 and 1 go to the attacker
        // and fight 2 to the defender, then the pattern repeats.
        for (FightHero& hero : (isWon ? attacker : defender).heroes) hero.strength = 5;
        *push.add_report_list() = summaryOf(
            fight(attacker, defender,
                  {.delay = -kApart * (i + 1), .type = static_cast<int>(ReportType::kArena), .gain = 7 * (i + 1)}));
    }
    peer.send(push);
});

}  // namespace
