/*
 * Lets a player send several teams against one boss in a single request and ranks the summed
 * damage. challenge checks everything first, fights team by team on a copy of the player's evening
 * and stores that copy last. ranking() mixes the stored damage of players with computed damage of
 * computer-controlled lords. The rule rewards runs one second after the evening and finds its
 * players by the stored end, so both must use the same window.
 */
#include <algorithm>

#include "Tables.h"
#include "Util/DayWindow.h"
#include "account/Servers.h"
#include "activities/Missions.h"
#include "battle/LineUps.h"
#include "heroes/Heroes.h"
#include "items/Pool.h"
#include "proto/wroldboss.pb.h"
#include "shared/contests/CrossServerBossTables.h"
#include "social/Mail.h"

// The cross-server boss (跨服首领). On certain evenings, lords send all their teams at once. Their damage counts in the
// ranking of the area. The rewards for the ranking are sent at the end of the evening.

namespace {

enum : int {
    kClosed = 12411,
    kTooWeak = 12412
};
constexpr int kFoe = 7401;
int openLevel() { return argOf("cross_server_boss_open_level"); }

// The last evening on which the player has fought the boss.
struct CrossBossEvening {
    // End of the window in which the player fought. It tells whether the other fields still apply
    // and who gets a reward.
    int64_t end = 0;
    std::vector<int64_t> fought;  // ids of the heroes
    int teams = 0;
    int64_t damage = 0;
    SAVED_AS("CrossBossEvening", end, fought, teams, damage);
};
// Returns empty data if the player didn't fight on this day.
CrossBossEvening eveningOf(Peer& peer, int64_t time) {
    const CrossBossEvening& last = peer.role().state<CrossBossEvening>();
    return serverDay(last.end) == serverDay(time) ? last : CrossBossEvening();
}

const CrossServerBossConfig& boss() { return CrossServerBossConfig::rows().front(); }
std::optional<DayWindow> windowAt(int64_t time) {
    return DayWindow::today(boss().week, boss().open_time, boss().close_time, time);
}

// Returns the ranking at this time. Computer-controlled lords are added one after another during the evening.
std::vector<msg::msgcsbossdamageinfo> ranking(Peer& peer, int64_t time) {
    std::vector<msg::msgcsbossdamageinfo> all;
    const auto add = [&](const Lord& lord, int64_t damage) {
        auto& entry = all.emplace_back();
        entry.set_role_id(lord.id);
        entry.set_role_name(lord.name);
        entry.set_server_name(serverName(serverOf(peer, lord.id)));
        entry.set_damege(damage);
    };
    const auto evening = windowAt(time);
    if (evening && time >= evening->from) {
        constexpr int64_t kEvery = 120;
        // One lord at the start and another every 120 seconds: after 250 seconds, 1 + 2 = 3 lords.
        // After the end, the number stays the same.
        int64_t left = 1 + (std::min(time, evening->to) - evening->from) / kEvery;
        for (const Lord& lord : lords()) {
            // The level is tested first, so lords who are too weak don't use up a place in the
            // count.
            if (lord.level < openLevel() || left-- <= 0) continue;
            // Between 0.4 and 0.7 of a strike, fixed by the id, so that the share doesn't change
            // from one request to the next.
            add(lord, strikeOf(lord) * (4 + lord.id % 4) / 10);
        }
    }
    asEachPlayer([&](Peer& player) {
        if (const int64_t damage = eveningOf(player, time).damage; damage > 0) add(lordOf(player), damage);
    });
    // The sort is stable: with equal damage, computer-controlled lords stay ahead of players,
    // because they were added first.
    std::ranges::stable_sort(all, std::greater(), &msg::msgcsbossdamageinfo::damege);
    return all;
}

const Rule state([](Peer& peer, const msg::msgc12415&, msg::msgs12415& reply) {
    const CrossBossEvening evening = eveningOf(peer, now());
    for (const auto& entry : ranking(peer, now())) *reply.add_damege_list() = entry;
    reply.mutable_card_list()->Add(evening.fought.begin(), evening.fought.end());
    reply.set_change_times(evening.teams);
    reply.set_self_damege(evening.damage);
});

const Rule challenge([](Peer& peer, const msg::msgc12416& request, msg::msgs12416& reply) {
    constexpr int kTeam = 6;
    constexpr double kMorale = 1.2;
    const auto evening = windowAt(now());
    if (!evening || !evening->contains(now())) refuse(kClosed);
    if (attrOf(peer, PlayerAttr::level) < openLevel()) refuse(kFeatureClosed);
    // Changes go into this copy until the end, so a refusal on the way leaves the saved evening as
    // it was.
    CrossBossEvening own = eveningOf(peer, now());
    const int teams = request.card_list_size() / kTeam;
    if (own.teams > 0) refuse(kNoTries);
    // The cards must fill whole teams: 12 make two teams, while 13 are refused because one is left
    // over.
    if (teams < 1 || teams > boss().challenge_time || request.card_list_size() % kTeam != 0) refuse(kEmptyLineUp);
    checkLineUp(peer, {request.card_list().begin(), request.card_list().end()});
    for (const int64_t uid : request.card_list()) {
        if (uid == 0 || needHero(peer, uid).starlv() < boss().star) refuse(kTooWeak);
    }
    // A team without a flag in the request counts as not raised, so a short list is allowed.
    const auto isRaised = [&](int team) { return team < request.user_gold_size() && request.user_gold(team); };
    int64_t price = 0;
    for (int team = 0; team < teams; ++team) price += isRaised(team) ? boss().buff_price : 0;
    // Only checks that the player can pay. The diamonds are spent after the fights.
    refuseIf(lackOf(peer, {{Item::diamond, price}}));

    std::vector<ItemCounts> drops;
    for (int team = 0; team < teams; ++team) {
        const auto first = request.card_list().begin() + team * kTeam;
        FightSide side = sideOf(peer, {first, first + kTeam});
        for (FightHero& hero : side.heroes) hero.strength *= isRaised(team) ? kMorale : 1;
        auto& report = *reply.add_report_list();
        // Each team meets the boss afresh. What earlier teams did counts only in the sum of the
        // damage.
        report = fight(side, foe(peer, kFoe), {.rounds = boss().round});
        own.damage += damageOf(report);
        drops.push_back(dropsOf(boss().challenge_reward));
        describe(drops.back(), *reply.mutable_item_list());
    }
    if (price > 0) spend(peer, {{Item::diamond, price}});
    for (const ItemCounts& items : drops) giveItems(peer, items);
    countMission(peer, ProgressType::kBossFought);
    own.teams = teams;
    // Must be the end of the window, not now(), because the rule for the rewards compares it
    // exactly.
    own.end = evening->to;
    own.fought.assign(request.card_list().begin(), request.card_list().end());
    peer.role().state<CrossBossEvening>() = own;
});

// The rewards for the ranking are sent by mail after the end of the evening.
int64_t eveningEnd(int64_t after) {
    // Looks day by day for the first window that hasn't ended before this time. One second after
    // an evening, that evening no longer qualifies, so the next one is found.
    for (int64_t day = after;; day += kDaySeconds) {
        const auto evening = windowAt(day);
        if (evening && evening->to >= after) return evening->to + 1;
    }
}
const WorldRule rewards(eveningEnd, [] {
    std::vector<msg::msgcsbossdamageinfo> all;  // the same for all players, except for the names of the servers
    asEachPlayer([&all](Peer& player) {
        const CrossBossEvening& evening = player.role().state<CrossBossEvening>();
        // The rule is due at the end plus one second, so this picks those who fought on the
        // evening that has just closed.
        if (evening.damage == 0 || evening.end != now() - 1) return;
        const int64_t id = player.role().id;
        // Taken at the end of the evening, so that the lords of the whole evening are included.
        // The first player who qualifies has it computed, the others reuse it.
        if (all.empty()) all = ranking(player, evening.end);
        const auto place = std::ranges::find(all, id, &msg::msgcsbossdamageinfo::role_id) - all.begin() + 1;
        for (const auto& row : CrossServerBossRewardConfig::rows()) {
            // max is the better place and so the smaller number: a row with max 4 and min 10
            // covers the places 4 to 10.
            if (row.max <= place && place <= row.min)
                sendMail(id, "跨服首领排行奖励", "您在本次讨伐中位列第" + std::to_string(place) + "名，特此奖赏。",
                         row.rewardlist);
        }
    });
});

}  // namespace
