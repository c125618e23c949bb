/*
 * Connects the arena's messages, saved data and timers to a Ladder, which manages places, offered
 * rivals and the pause between challenges. The ladder reaches the arena's data and fights through
 * the functions it is given here. A player's defence line-up is saved, while the line-up for an
 * attack comes with each challenge. A challenge passes all checks, fights, takes the rival's place
 * after a victory, and then starts the pause and draws new rivals, before the reply reads the
 * results.
 */
#include "Commands.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "account/Vip.h"
#include "activities/Missions.h"
#include "battle/LineUps.h"
#include "contests/Ladder.h"
#include "heroes/Heroes.h"
#include "items/Pool.h"
#include "proto/Competitive.pb.h"
#include "shared/battle/BattleUtil.h"
#include "shared/contests/ArenaTables.h"
#include "social/Mail.h"

// The arena with one line-up (竞技场): five free challenges a day, a pause after each, and a daily reward for the
// place.

namespace {

using Cards = google::protobuf::RepeatedField<int64_t>;

// Adds no data to LadderPlaces, but gives the arena's places a type and a saved name of their own.
struct ArenaPlaces : LadderPlaces {
    SAVED_NAME("ArenaPlaces")
};
struct ArenaLord {
    Climber climber;
    Cards defence;
    SAVED_AS("ArenaLord", climber, defence);
};
struct ArenaDay {
    // Here bought counts purchases, each of which allows several challenges, and made only goes up
    // during the day.
    int made = 0, bought = 0;
    SAVED_AS("ArenaDay", made, bought);
};

ArenaLord& lordIn(Peer& peer) { return peer.role().state<ArenaLord>(); }
bool hasDefence(Peer& peer) {
    // Empty seats are stored as 0, so a list that isn't empty can still contain no hero.
    return std::ranges::any_of(lordIn(peer).defence, [](int64_t uid) { return uid > 0; });
}

// If the attacker has a place and wins, the report contains the number of places that he gains.
msg::MSGReport fightFor(const Rival& attacker, const Rival& defender) {
    // An attacker on place 12 who fights the lord on place 5 gets a gain of 7. Both rivals must
    // have at least one line-up, and only the first one fights.
    return fight(attacker.lineUps.front(), defender.lineUps.front(),
                 {.type = static_cast<int>(ReportType::kArena), .gain = attacker.place - defender.place});
}
void sendReport(int64_t roleId, const msg::MSGReport& report) {
    Peer* player = playerOf(roleId);
    // Without a player to send it to, the report is dropped.
    if (!player) return;
    msg::msgs10303 push;
    *push.add_report_list() = summaryOf(report);
    player->send(push);
}
// Declared early because the ladder needs this function, and its body needs the ladder.
void sendState(Peer& peer);

const Ladder ladder({
    .level = 13,
    .places = []() -> LadderPlaces& { return World::instance().states.get<ArenaPlaces>(); },
    .climber = [](Peer& peer) -> Climber& { return lordIn(peer).climber; },
    .defence = [](Peer& peer) { return std::vector{sideOf(peer, lordIn(peer).defence)}; },
    .fight =
        [](const Rival& attacker, const Rival& defender) {
            // Here only the defender receives the report. The challenge rule calls fightFor
            // itself, because it also needs the full report for its reply.
            const msg::MSGReport report = fightFor(attacker, defender);
            sendReport(defender.lord.id, report);
            return report.state() == 1;
        },
    .tell = sendState,
    .name = "竞技场",
});

// A template, since several kinds of replies have the same member list.
void describe(const std::vector<Rival>& rivals, auto& reply) {
    for (const Rival& rival : rivals) {
        msg::msgcompetitive& entry = *reply.add_challenge_member_list();
        describe(rival, entry);
        describe(rival.lineUps.front(), *entry.mutable_card_list());
    }
}

// Sends the message itself instead of filling in a reply, so that the ladder, the login rule and
// the command can use it, too.
void sendState(Peer& peer) {
    const ArenaLord& lord = lordIn(peer);
    const ArenaDay& day = peer.role().today<ArenaDay>();
    msg::msgs12200 reply;
    reply.set_rank_id(ladder.placeOf(peer));
    reply.set_max_rank_id(lord.climber.best);
    *reply.mutable_card_list() = lord.defence;
    reply.set_power(powerOf(peer, {sideOf(peer, lord.defence)}));
    reply.set_challenge_times(day.made);
    reply.set_buy_times(day.bought);
    reply.set_next_refresh_time(lord.climber.readyAt);
    // Lists the rivals already offered without drawing new ones.
    describe(ladder.offered(peer), reply);
    peer.send(reply);
}

const Rule state([](Peer& peer, const msg::msgc12200&) { sendState(peer); });

const Rule others([](Peer& peer, const msg::msgc12201&, msg::msgs12201& reply) {
    // The new rivals must be drawn first, or the reply would repeat the old ones.
    ladder.offer(peer);
    describe(ladder.offered(peer), reply);
});

void check(Peer& peer, const Cards& cards) {
    checkLineUp(peer, {cards.begin(), cards.end()});
    // all_of is also true for an empty list, so both no cards and only empty seats are refused.
    if (std::ranges::all_of(cards, [](int64_t uid) { return uid == 0; })) refuse(kEmptyLineUp);
}

const Rule defence([](Peer& peer, const msg::msgc12202& request, msg::msgs12202& reply) {
    check(peer, request.card_list());
    lordIn(peer).defence = request.card_list();
    reply.set_power(powerOf(peer, {sideOf(peer, request.card_list())}));
    reply.set_rank_id(ladder.placeOf(peer));
    reply.set_max_rank_id(lordIn(peer).climber.best);
});

const Rule purchase([](Peer& peer, const msg::msgc12203&, msg::msgs12203& reply) {
    ArenaDay& day = peer.role().today<ArenaDay>();
    if (day.bought >= privilegeOf(peer, Privilege::kArenaBuyTimes)) refuse(kUsedUpToday);
    // The price depends on the purchases made before this one. The counter goes up only after the
    // payment, so a refused payment uses up no purchase.
    refuseIf(spend(peer, {{Item::diamond, mustExist(stepOf(ArenaTimesConfig::rows(), day.bought)).reset_cost}}));
    reply.set_buy_time(++day.bought);
    reply.set_challenge_time(day.made);
});

const Rule ranking([](Peer&, const msg::msgc12204& request, msg::msgs12204& reply) {
    describe(ladder.between(request.start_index(), request.end_index()), reply);
});

const Rule holder([](Peer&, const msg::msgc12212& request, msg::msgs12212& reply) {
    // Both ends belong to the range, so the same number twice selects a single place.
    describe(ladder.between(request.rank_id(), request.rank_id()), reply);
});

// The home screen shows the name of the first lord. Players who are online get it again when it changes.
struct ShownLord {
    // Starts out empty, so the first lord found after that counts as a change and is sent.
    std::string name;
};
const WorldRule newFirst(eachSecond, [] {
    // Compares names rather than ids, so the message also goes out when the same lord changes his
    // name.
    const std::string name = currentName(valueIn(ladder.holders(), 1), "");
    // Stores the new name and compares the old one in a single step. In most seconds nothing has
    // changed, and no message is built.
    if (std::exchange(World::instance().states.get<ShownLord>().name, name) == name) return;
    msg::msgs12212 first;
    describe(ladder.between(1, 1), first);
    forEachPlayer([&](Peer& player) { player.send(first); });
});

const Rule challenge([](Peer& peer, const msg::msgc12205& request, msg::msgs12205& reply) {
    constexpr int kFree = 5, kForAPurchase = 5;
    ArenaDay& day = peer.role().today<ArenaDay>();
    // The attack doesn't use the defence line-up, but without one the player couldn't be
    // challenged on the place he may win.
    if (!hasDefence(peer)) refuse(kEmptyLineUp);
    check(peer, request.card_list());
    // With 2 purchases, the limit is 5 + 2 * 5 = 15, so the sixteenth challenge is refused.
    if (day.made >= kFree + day.bought * kForAPurchase) refuse(kNoTries);
    // Keeps the rival's place from before the fight. The rewards and ladder.take need this number.
    const Rival rival = ladder.opponent(peer, request.rank_id(), request.role_id());

    *reply.mutable_report() =
        fightFor({ladder.placeOf(peer), lordOf(peer), {sideOf(peer, request.card_list())}}, rival);
    const bool isWon = reply.report().state() == 1;
    ItemCounts rewards = rewardOf(rival.place, isWon);
    if (isWon) {
        // Diamonds are added only if taking the place yields some; 0 adds no entry.
        if (const int diamonds = ladder.take(peer, rival.place)) rewards.emplace_back(Item::diamond, diamonds);
        ladder.sendBeaten(rival.lord.id, peer.role().id);
    }
    sendReport(rival.lord.id, reply.report());
    // Defeats count as well, both for the daily limit and for the mission.
    ++day.made;
    countMission(peer, ProgressType::kArenaFought);
    ladder.rest(peer);
    ladder.offer(peer);
    giveItems(peer, rewards);

    // Place, best place, rivals and pause are read only now, so that the reply contains the values
    // after the challenge.
    reply.set_rank(ladder.placeOf(peer));
    reply.set_max_rank(lordIn(peer).climber.best);
    describe(rewards, *reply.mutable_reward_list());
    describe(ladder.offered(peer), reply);
    reply.set_next_refresh_time(lordIn(peer).climber.readyAt);
    reply.set_challenge_time(day.made);
});

const Rule hurry([](Peer& peer, const msg::msgc12211&, msg::msgs12211& reply) {
    ladder.endRest(peer);
    reply.set_next_challenge_time(lordIn(peer).climber.readyAt);
});

// Sends the daily rewards by mail. Afterwards, computer-controlled lords make challenges.
const WorldRule daily(newDay, [] {
    asEachPlayer([](Peer& player) {
        const int place = ladder.placeOf(player);
        // Takes the first row whose min isn't below the place, so the rows must be sorted by min
        // in ascending order. With rows for 1, 5 and 10, place 7 gets the row for 10.
        const auto row =
            std::ranges::find_if(ArenaRewardConfig::rows(), [&](const auto& one) { return place <= one.min; });
        // A place of 0 would match the first row, so it must be excluded here. Places beyond the
        // last row get no mail.
        if (place > 0 && row != ArenaRewardConfig::rows().end())
            sendMail(player.role().id, "竞技场排名奖励",
                     "昨日您在竞技场位列第" + std::to_string(place) + "名，特此奖赏。", row->rewardlist);
    });
    // Must follow the mails, because these challenges can change the places that the rewards are
    // for.
    ladder.simulateNight();
});
const RoleRule login(sendState);

// Gives the lord a place on the ladder without a fight, if it is better than his own.
const Command place("arena_place", [](Peer& peer, int to) {
    // The diamonds that take returns are ignored, so the command pays nothing. Drawing rivals
    // before sendState lets the client see those for the new place.
    ladder.take(peer, to);
    ladder.offer(peer);
    sendState(peer);
});

}  // namespace

int arenaPlaceOf(Peer& peer) { return ladder.placeOf(peer); }
