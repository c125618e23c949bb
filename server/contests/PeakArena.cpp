/*
 * Runs a ladder on which a lord challenges another with three line-ups at once and takes the
 * better place if he wins most of the fights. The Ladder object manages places, offered opponents
 * and waiting times; the code here gives it storage, line-ups and the fight as callbacks, and
 * registers rules that answer the client's messages. A challenge passes from the checks through
 * fightAll to the rewards, the change of place and a new offer of opponents. State is kept for the
 * world, the lord, his day and his week. Rewards for places wait as row numbers that settle
 * writes, and that a claim or the daily mail takes out again.
 */
#include <algorithm>
#include <set>

#include "Commands.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "account/Vip.h"
#include "activities/Missions.h"
#include "activities/Unclaimed.h"
#include "battle/LineUps.h"
#include "contests/Ladder.h"
#include "contests/PeakArena.h"
#include "heroes/Heroes.h"
#include "items/Pool.h"
#include "lord/Looks.h"
#include "proto/SuperCompete.pb.h"
#include "shared/battle/BattleUtil.h"
#include "shared/contests/PeakContestTables.h"

// The peak arena (巅峰竞技): three line-ups fight against three.

namespace {

using LineUps = std::vector<msg::msglineup>;
constexpr int kLineUps = 3, kAttack = 1, kOpenLevel = 55;

// The inherited `holders` maps a place to the id of the lord on it. It has to be named in SAVED_AS
// here along with the new fields.
struct PeakPlaces : LadderPlaces {
    std::string yesterdaysFirst;  // the name on place 1 at the end of yesterday
    int64_t yesterdaysFirstId = 0;
    SAVED_AS("PeakPlaces", holders, yesterdaysFirst, yesterdaysFirstId);
};
struct PeakLord {
    Climber climber;
    // Empty until the player saves a choice. A save stores three entries, even if one of them has
    // no cards, so an empty vector means that he has never chosen.
    LineUps attack, defence;
    int reward = 0, legionReward = 0;  // unclaimed rewards for the places at last midnight, as table rows; 0: none
    SAVED_AS("PeakLord", climber, attack, defence, reward, legionReward);
};
// `made` counts challenges, `bought` the extra tries paid for today, and `boxes` holds the rows of
// DailyRewardConfig already opened. openBox needs `made` and `boxes` under the same names in
// PeakWeek.
struct PeakDay {
    int made = 0, bought = 0;
    std::set<int> boxes;
    SAVED_AS("PeakDay", made, bought, boxes);
};
struct PeakWeek {
    int made = 0;
    std::set<int> boxes;
    SAVED_AS("PeakWeek", made, boxes);
};
// The challenges by players and against players since the last restart of the server. They aren't saved.
struct PeakFights {
    // Oldest first. `records` walks it backwards to list the newest challenge first, so new
    // entries belong at the end.
    std::vector<msg::MSGSuperCompeteReportList> all;
};

// Returns a reference to the stored state, so changes made through it are kept.
PeakLord& lordIn(Peer& peer) { return peer.role().state<PeakLord>(); }

LineUps strongest(Peer& peer) { return strongestLineUps<msg::msglineup>(peer, kLineUps); }
// Returns the line-ups that the player has chosen, or his strongest heroes if he hasn't chosen any.
LineUps lineUpsOf(Peer& peer, LineUps PeakLord::* set) {
    // The default is worked out anew at each call and never stored, so it follows the player's
    // heroes as they grow.
    const LineUps& chosen = lordIn(peer).*set;
    return chosen.empty() ? strongest(peer) : chosen;
}
PeakPlaces& places() { return World::instance().states.get<PeakPlaces>(); }

// Keeps the order of the line-ups, because fightAll pairs the two sides by index.
std::vector<FightSide> sidesOf(Peer& peer, const LineUps& lineUps) {
    std::vector<FightSide> sides;
    for (const msg::msglineup& lineUp : lineUps) sides.push_back(sideOf(peer, lineUp.card_list()));
    return sides;
}

// Each line-up fights against the opponent's line-up with the same number.
msg::MSGSuperCompeteReportList fightAll(const Rival& attacker, const Rival& defender, int64_t delay = 0);
// `res` counts the attacker's wins. He needs more than half of the fights: with three, 2 wins give
// 4 > 3 and 1 win gives 2 > 3, which fails. In an even split, such as 1 of 2, the defender holds.
bool isWon(const msg::MSGSuperCompeteReportList& fights) { return 2 * fights.res() > fights.report_list_size(); }
// Declared ahead because the ladder below takes it as a callback.
void sendState(Peer& peer);

// The callbacks look up the state at each call instead of holding references to it. Fights that
// the ladder starts by itself also pass through fightAll, so they appear in the players' records
// too.
const Ladder ladder({.level = kOpenLevel,
                     .lineUps = kLineUps,
                     .offers = 4,
                     .places = []() -> LadderPlaces& { return places(); },
                     .climber = [](Peer& peer) -> Climber& { return lordIn(peer).climber; },
                     .defence = [](Peer& peer) { return sidesOf(peer, lineUpsOf(peer, &PeakLord::defence)); },
                     .fight = [](const Rival& attacker,
                                 const Rival& defender) { return isWon(fightAll(attacker, defender)); },
                     .tell = sendState,
                     .name = "巅峰竞技场"});

// ---------------------------------------------------------------- places and their rewards

const WorldRule evening(dayEnd, [] {
    // The name and the id are stored together because sendState hands both to currentName.
    const Lord first = ladder.at(1).lord;
    places().yesterdaysFirst = first.name;
    places().yesterdaysFirstId = first.id;
});
const WorldRule night(newDay, [] {
    constexpr int kGodOfWar = 101;  // row of ImageConfig
    constexpr int kHisFrame = 201;  // row of ImageEffectConfig
    // The looks are granted before simulateNight, so they go to the lord who held place 1 when the
    // day changed, whatever the simulation does to the places.
    asPlayer(valueIn(ladder.holders(), 1), [](Peer& first) {
        grantLook(first, PlayerEffectType::icon, kGodOfWar);
        grantLook(first, PlayerEffectType::effect, kHisFrame);
    });
    ladder.simulateNight();
});

struct Standing {
    const LegionState* legion = nullptr;
    int members = 0, best = 0;  // its lords on the ladder, and their best place
};
// Ranks legions by their number of lords on the ladder. `best` is the place of the first lord met,
// which relies on `holders` being in ascending order. With A on places 1 and 4 and B on 2 and 3,
// both have 2 members, and the stable sort keeps A first for its better place.
std::vector<Standing> legionsOnLadder() {
    std::vector<Standing> standings;
    for (const auto& [place, holder] : ladder.holders()) {
        const LegionState* legion = legionOf(holder);
        // Lords without a legion are skipped, so no standing has a null legion. Lookups with the
        // null legion of such a player therefore find nothing.
        if (!legion) continue;
        Standing* standing = findIn(standings, legion, &Standing::legion);
        // The pointer is only used within this pass, since a later emplace_back can move the
        // elements.
        if (!standing) standing = &standings.emplace_back(Standing{legion, 0, place});
        ++standing->members;
    }
    std::ranges::stable_sort(standings, std::greater(), &Standing::members);
    return standings;
}

// Returns the table row with the reward for a place, or 0.
int rewardFor(int place) {
    // `max` is the better and thus smaller number: a row with max 11 and min 20 covers places 11
    // to 20.
    const auto holds = [place](const auto& row) { return row.max <= place && place <= row.min; };
    const auto row = std::ranges::find_if(TopArenaRewardConfig::rows(), holds);
    return row == TopArenaRewardConfig::rows().end() ? 0 : row->id;
}
int legionRewardFor(Peer& peer) {
    const std::vector<Standing> standings = legionsOnLadder();
    const auto own = std::ranges::find(standings, legionOf(peer), &Standing::legion);
    // The lord needs the level himself, but not a place of his own; one member on the ladder is
    // enough for the legion to be found.
    if (own == standings.end() || attrOf(peer, PlayerAttr::level) < kOpenLevel) return 0;
    for (const auto& row : TopArenaLegionRewardConfig::rows()) {
        // The legion's position counts from 0, so the second legion has 1 and row 1 fails with 1 >
        // 1. Row 2 is the first it can get, and if it has fewer members than that row's
        // rank_number, it falls through to a later row.
        if (row.id > own - standings.begin() && own->members >= row.rank_number) return row.id;
    }
    return 0;
}
// Stores the rewards for the current places, so that the player can collect them. Runs at the end of each day and after
// the command "peak_place".
void settle(Peer& peer) {
    // Overwrites whatever is still waiting, so the daily rule takes the old rewards out first.
    lordIn(peer).reward = rewardFor(ladder.placeOf(peer));
    lordIn(peer).legionReward = legionRewardFor(peer);
}

// Adds the rewards for the places of the lord and his legion, and the numbers of his challenges. If a reward is still
// unclaimed, the message contains this reward instead of the one for the current place.
void describeRewards(Peer& peer, auto& reply) {
    const PeakLord& lord = lordIn(peer);
    reply.set_role_reward(lord.reward ? lord.reward : rewardFor(ladder.placeOf(peer)));
    reply.set_group_reward(lord.legionReward ? lord.legionReward : legionRewardFor(peer));
    reply.set_day_challenge_times(peer.role().today<PeakDay>().made);
    reply.set_week_challenge_times(thisWeek<PeakWeek>(peer).made);
}

// ---------------------------------------------------------------- the state

void describe(const std::vector<Rival>& rivals, auto& reply) {
    for (const Rival& rival : rivals) {
        msg::msgsupercompete& entry = *reply.add_challenge_member_list();
        describe(rival, entry);
        const auto role = findRole(rival.lord.id);
        // The best place ever is only known for lords with a stored role; for others the current
        // place stands in.
        entry.set_max_rank_id(role ? role->state<PeakLord>().climber.best : rival.place);
        // The message has three separate fields instead of a list. A rival with fewer line-ups
        // leaves the remaining ones empty.
        const auto describeLineUp = [&](size_t number, auto& cards) {
            if (number < rival.lineUps.size()) describe(rival.lineUps[number], cards);
        };
        describeLineUp(0, *entry.mutable_card_list1());
        describeLineUp(1, *entry.mutable_card_list2());
        describeLineUp(2, *entry.mutable_card_list3());
    }
}

int triesLeft(Peer& peer) {
    constexpr int kFree = 10;
    const PeakDay& day = peer.role().today<PeakDay>();
    // With 2 tries bought and 5 challenges made, 10 + 2 - 5 leaves 7. The lower limit matters
    // because "peak_fights" can raise `made` above the allowance.
    return std::max(kFree + day.bought - day.made, 0);
}

void sendState(Peer& peer) {
    const PeakLord& lord = lordIn(peer);
    const LineUps attack = lineUpsOf(peer, &PeakLord::attack), defence = lineUpsOf(peer, &PeakLord::defence);
    const PeakDay& day = peer.role().today<PeakDay>();
    const PeakWeek& week = thisWeek<PeakWeek>(peer);
    msg::msgs13200 reply;
    reply.set_rank_id(ladder.placeOf(peer));
    reply.set_max_rank_id(lord.climber.best);
    reply.mutable_attack_lineup()->Assign(attack.begin(), attack.end());
    reply.mutable_defened_lineup()->Assign(defence.begin(), defence.end());
    // The power shown is that of the defence, not of the attack; `save` reports it in the same
    // way.
    reply.set_power(powerOf(peer, sidesOf(peer, defence)));
    reply.set_challenge_times(triesLeft(peer));
    reply.set_buy_times(day.bought);
    reply.set_next_refresh_time(lord.climber.readyAt);
    describe(ladder.offered(peer), reply);
    describeRewards(peer, reply);
    // True means that nothing is waiting, whether the reward was collected or there was none.
    reply.set_is_get_role_reward(lord.reward == 0);
    reply.set_is_get_group_reward(lord.legionReward == 0);
    const std::vector<Standing> standings = legionsOnLadder();
    if (const Standing* own = findIn(standings, legionOf(peer), &Standing::legion))
        reply.set_group_num_on_rank(own->members);
    // Empty until the first end of a day has been recorded; until then the current first lord is
    // shown.
    const std::string& first = places().yesterdaysFirst;
    reply.set_previous_day_frist_role(first.empty() ? ladder.at(1).lord.name
                                                    : currentName(places().yesterdaysFirstId, first));
    for (const int id : day.boxes) reply.add_day_reward_record(id);
    for (const int id : week.boxes) reply.add_week_reward_record(id);
    peer.send(reply);
}
const Rule state([](Peer& peer, const msg::msgc13200&) { sendState(peer); });

const Rule others([](Peer& peer, const msg::msgc13201&, msg::msgs13201& reply) {
    // Has to come before offered(), so that the reply contains the new choice.
    ladder.offer(peer);
    describe(ladder.offered(peer), reply);
});

const Rule ranking([](Peer&, const msg::msgc13204& request, msg::msgs13204& reply) {
    describe(ladder.between(request.start_index(), request.end_index()), reply);
});

msg::msgs13213 firstLegion() {
    msg::msgs13213 first;
    const std::vector<Standing> standings = legionsOnLadder();
    // With no legion on the ladder, the message goes out with its fields unset, and the name reads
    // as empty.
    if (standings.empty()) return first;
    first.set_group_id(standings.front().legion->id);
    first.set_group_name(standings.front().legion->name);
    return first;
}
const Rule whichLegion([](Peer&, const msg::msgc13213&, msg::msgs13213& reply) { reply = firstLegion(); });

// The home screen shows the name of the first legion. Players who are online get it again when it changes.
struct ShownLegion {
    // Not saved, so after a restart it starts empty and the first legion found is sent to everyone
    // online.
    std::string name;
};
const WorldRule newLegion(eachSecond, [] {
    const msg::msgs13213 first = firstLegion();
    std::string& shown = World::instance().states.get<ShownLegion>().name;
    // Stores the new name and compares the old one in a single step. Only names are compared, so a
    // renamed legion is announced as well, and so is the change to no legion at all.
    if (std::exchange(shown, first.group_name()) == first.group_name()) return;
    forEachPlayer([&](Peer& player) { player.send(first); });
});

// ---------------------------------------------------------------- line-ups and challenges

const Rule save([](Peer& peer, const msg::msgc13202& request, msg::msgs13202& reply) {
    constexpr int kMaxHeroes = 6;
    LineUps lineUps;
    // Collects the heroes of all three line-ups, so that checkLineUp sees them together and not
    // one line-up at a time.
    std::vector<int64_t> all;
    for (const auto* cards : {&request.card_list1(), &request.card_list2(), &request.card_list3()}) {
        if (cards->size() > kMaxHeroes) refuse(kHeroTwice);
        *lineUps.emplace_back().mutable_card_list() = *cards;
        all.insert(all.end(), cards->begin(), cards->end());
    }
    checkLineUp(peer, all);
    // Nothing is stored before all checks have passed, so a refused request leaves the earlier
    // choice intact. Any type other than kAttack sets the defence.
    PeakLord& lord = lordIn(peer);
    (request.type() == kAttack ? lord.attack : lord.defence) = lineUps;
    reply.set_power(powerOf(peer, sidesOf(peer, lineUpsOf(peer, &PeakLord::defence))));
    reply.set_rank_id(ladder.placeOf(peer));
    reply.set_max_rank_id(lord.climber.best);
});

const Rule purchase([](Peer& peer, const msg::msgc13203&, msg::msgs13203& reply) {
    PeakDay& day = peer.role().today<PeakDay>();
    int allowed = 0;  // a card also includes the purchases of all lower cards
    // If card 1 grants 2 purchases and card 2 grants 3, the owner of card 2 may buy 5 times a day.
    for (const VipConfig& card : VipConfig::rows()) allowed += card.id <= cardOf(peer).id ? card.toparena_times : 0;
    if (day.bought >= allowed) refuse(kUsedUpToday);
    // The price depends on the purchases already made today, 0 for the first one. Payment comes
    // before the increment, so a refused payment adds no try.
    refuseIf(spend(peer, {{Item::diamond, mustExist(stepOf(TopArenaTimesConfig::rows(), day.bought)).reset_cost}}));
    reply.set_buy_time(++day.bought);
    reply.set_challenge_time(triesLeft(peer));
});

const Rule hurry([](Peer& peer, const msg::msgc13212&, msg::msgs13212& reply) {
    ladder.endRest(peer);
    reply.set_next_challenge_time(lordIn(peer).climber.readyAt);
});

msg::MSGSuperCompetePlayer playerOf(const Lord& lord) {
    msg::MSGSuperCompetePlayer player;
    player.set_role_id(lord.id);
    player.set_name(lord.name);
    if (const LegionState* legion = legionOf(lord.id)) player.set_group_name(legion->name);
    return player;
}

// Fights the pairs in order, counts the attacker's wins and records the result, won or lost. It
// moves nobody on the ladder; that is left to the caller.
msg::MSGSuperCompeteReportList fightAll(const Rival& attacker, const Rival& defender, int64_t delay) {
    msg::MSGSuperCompeteReportList result;
    *result.mutable_attack_player() = playerOf(attacker.lord);
    *result.mutable_defence_player() = playerOf(defender.lord);
    // `delay` is in milliseconds and now() in seconds: -3'600'000 puts the fight one hour into the
    // past.
    result.set_fight_time(now() + delay / 1000);
    // A line-up without a counterpart doesn't fight, and isWon then judges by the fights that took
    // place.
    for (size_t i = 0; i < std::min(attacker.lineUps.size(), defender.lineUps.size()); ++i) {
        const msg::MSGReport report = fight(attacker.lineUps[i], defender.lineUps[i],
                                            {.delay = delay, .type = static_cast<int>(ReportType::kPeakContest)});
        result.set_res(result.res() + (report.state() == 1));
        *result.add_report_list() = summaryOf(report);
    }
    // Has to follow the loop, because isWon needs the complete result. Winning from place 12
    // against place 8 gives 4; winning from place 3 against place 8 gives 0, not -5.
    if (isWon(result)) result.set_up_rank_num(std::max(attacker.place - defender.place, 0));
    World::instance().states.get<PeakFights>().all.push_back(result);
    return result;
}

const Rule challenge([](Peer& peer, const msg::msgc13205& request, msg::msgs13205& reply) {
    constexpr int kArenaCoin = 125, kPeakCoin = 161;  // rows of ItemConfig
    PeakLord& lord = lordIn(peer);
    const LineUps attack = lineUpsOf(peer, &PeakLord::attack);
    // The checks come before the fight and the counters, so a challenge refused here costs no try
    // and leaves no record.
    if (std::ranges::any_of(attack, [](const auto& lineUp) { return lineUp.card_list().empty(); }))
        refuse(kEmptyLineUp);
    if (triesLeft(peer) == 0) refuse(kNoTries);
    const Rival rival = ladder.opponent(peer, request.rank_id(), request.role_id());

    // Read before take() can move the player, because the report needs the place he attacked from.
    const int before = ladder.placeOf(peer);
    *reply.mutable_report() = fightAll({before, lordOf(peer), sidesOf(peer, attack)}, rival);
    ItemCounts rewards = rewardOf(rival.place, isWon(reply.report()));
    // rewardOf pays in arena coins; here the same number of peak coins replaces them. This has to
    // happen before the rewards are described, so that the player sees what he gets.
    for (auto& [id, count] : rewards) id = id == kArenaCoin ? kPeakCoin : id;
    describe(rewards, *reply.mutable_reward_list());
    if (isWon(reply.report())) {
        // take() moves the player and returns the diamonds due for it. They are shown in a list of
        // their own, but join `rewards` so that everything is handed over in one call.
        const ItemCounts forBest = {{Item::diamond, ladder.take(peer, rival.place)}};
        describe(forBest, *reply.mutable_gold_list());
        rewards.insert(rewards.end(), forBest.begin(), forBest.end());
        ladder.sendBeaten(rival.lord.id, peer.role().id);
    }
    // Lost challenges count as well, both against the tries and towards the boxes.
    ++peer.role().today<PeakDay>().made;
    ++thisWeek<PeakWeek>(peer).made;
    countMission(peer, ProgressType::kPeakArenaFought);
    ladder.rest(peer);
    // Comes after take(), so that the new opponents are chosen for the place he now holds.
    ladder.offer(peer);
    giveItems(peer, rewards);

    reply.set_rank(ladder.placeOf(peer));
    // `lord` refers to the stored state, so this already includes a best place reached by this
    // challenge.
    reply.set_max_rank(lord.climber.best);
    reply.set_up_rank_num(reply.report().up_rank_num());
    describe(ladder.offered(peer), reply);
    reply.set_next_refresh_time(lord.climber.readyAt);
    reply.set_challenge_time(triesLeft(peer));
    describeRewards(peer, reply);
});

const Rule records([](Peer& peer, const msg::msgc13211&, msg::msgs13211& reply) {
    const int64_t own = peer.role().id;
    const auto& all = World::instance().states.get<PeakFights>().all;
    for (auto fought = all.rbegin(); fought != all.rend(); ++fought) {
        if (fought->attack_player().role_id() == own || fought->defence_player().role_id() == own)
            *reply.add_report_list() = *fought;
    }
});

// ---------------------------------------------------------------- rewards

void give(Peer& peer, const ItemCounts& items, auto& reply) {
    giveItems(peer, items);
    describe(items, *reply.mutable_reward_list());
}

// Sets the waiting row number to 0 while reading it, so a second claim finds no row and is
// refused. refuse() doesn't return, which is why `row` can be used after it.
template <class Row>
ItemCounts takeReward(int& waiting) {
    const auto row = Row::find(std::exchange(waiting, 0));
    if (!row) refuse(kNotEarned);
    return row->rewardlist;
}
const Rule ownReward([](Peer& peer, const msg::msgc13214&, msg::msgs13214& reply) {
    give(peer, takeReward<TopArenaRewardConfig>(lordIn(peer).reward), reply);
});
const Rule legionReward([](Peer& peer, const msg::msgc13215&, msg::msgs13215& reply) {
    give(peer, takeReward<TopArenaLegionRewardConfig>(lordIn(peer).legionReward), reply);
});

// Serves days and weeks alike. The order of the conditions matters: insert() both tests and marks
// the box, so it must come last. With a frequency of 5, a request after 4 challenges is refused
// without marking the box; after 5 it succeeds once, and a repeat is refused.
ItemCounts openBox(const auto& row, auto& period) {
    if (!row || period.made < row->frequency || !period.boxes.insert(row->id).second) refuse(kNotEarned);
    return row->reward;
}
const Rule box([](Peer& peer, const msg::msgc13217& request, msg::msgs13217& reply) {
    constexpr int kDaily = 1;
    PeakDay& day = peer.role().today<PeakDay>();
    PeakWeek& week = thisWeek<PeakWeek>(peer);
    const bool isDaily = request.type() == kDaily;
    give(peer,
         isDaily ? openBox(DailyRewardConfig::find(request.id()), day)
                 : openBox(WeeklyRewardConfig::find(request.id()), week),
         reply);
    // Sends the complete lists, including the box just opened, because give() has already run.
    for (const int id : day.boxes) reply.add_day_reward_record(id);
    for (const int id : week.boxes) reply.add_week_reward_record(id);
});
// Sends unclaimed rewards by mail, before the rewards of this day replace them.
const UnclaimedRule unclaimed([](Peer& peer, UnclaimedRewards& left) {
    PeakLord& lord = lordIn(peer);
    left.take("巅峰竞技排名", [&] { return takeReward<TopArenaRewardConfig>(lord.reward); });
    left.take("巅峰竞技军团排名", [&] { return takeReward<TopArenaLegionRewardConfig>(lord.legionReward); });
    // The rows stored now can be claimed until this rule runs again and mails what is left.
    settle(peer);
    // openBox refuses boxes that weren't earned or are already open; the loop relies on
    // left.take() to carry on after that.
    const auto openAll = [&left](const auto& rows, auto& period) {
        for (const auto& row : rows) left.take("巅峰竞技宝箱", [&] { return openBox(&row, period); });
    };
    openAll(DailyRewardConfig::rows(), peer.role().today<PeakDay>());
    // Weekly boxes can still be earned and opened until the week is over, so they are mailed only
    // then.
    if (isWeekEnd()) openAll(WeeklyRewardConfig::rows(), thisWeek<PeakWeek>(peer));
});

// ---------------------------------------------------------------- for developers

// Puts the lord on the place `to` if it is better than his own. Also puts up to `comrades` members of his legion on the
// next free places.
const Command place("peak_place", [](Peer& peer, int to, int comrades) {
    ladder.take(peer, to);
    if (const LegionState* legion = legionOf(peer)) {
        for (const auto& [id, member] : legion->members) {
            // Members who already have a place keep it, which also passes over the lord himself.
            // If he is on place 1, place 2 is taken and `comrades` is 2, the next two members get
            // places 3 and 4.
            if (comrades == 0 || ladder.placeOf(id) > 0) continue;
            while (places().holders.contains(to)) ++to;
            places().holders[to] = id;
            --comrades;
        }
    }
    settle(peer);  // creates an unclaimed reward
    ladder.offer(peer);
    sendState(peer);
});

// Adds earlier challenges, alternately by the lord and against him. All of them count as his challenges of today.
const Command fights("peak_fights", [](Peer& peer, int count) {
    // Twenty minutes in milliseconds, the unit of fightAll's `delay`.
    constexpr int64_t kApart = 1'200'000;
    Rival own = {0, lordOf(peer), sidesOf(peer, strongest(peer))};
    // Counts down so that the oldest challenge is added first, which keeps the new entries in
    // order of time.
    for (int i = count; i > 0; --i) {
        Rival other = ladder.at(i);
        // References, not copies: the places set below must reach `own` and `other`. Even numbers
        // make the other lord the attacker.
        Rival &attacker = i % 2 == 0 ? other : own, &defender = i % 2 == 0 ? own : other;
        // The attacker starts from the worse place, so that a win shows a rise: for i = 3, from 30
        // to 3, which is 27.
        attacker.place = 10 * i;
        defender.place = i;
        fightAll(attacker, defender, -kApart * i);
    }
    peer.role().today<PeakDay>().made += count;
    thisWeek<PeakWeek>(peer).made += count;
    sendState(peer);
});

}  // namespace

// Outside the unnamed namespace, because the header offers it to other code.
int bestPeakPlace(Peer& peer) { return lordIn(peer).climber.best; }
