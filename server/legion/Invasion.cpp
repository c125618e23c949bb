/*
 * Runs one boss fight per legion and day, for players through their requests and for
 * computer-controlled members through a timer. A call sets the flag that fights and draws depend
 * on. Each attack then adds to a damage map, whose size and sum decide which level of the reward
 * pool is open, and draws take from that level's limited stock. This state is saved by legion id,
 * while a player's own counts and used heroes are kept with his role. The rule for the new day
 * must run to pay the last reward and clear the state, because ordinary access doesn't check the
 * day.
 */
#include <algorithm>
#include <map>
#include <set>

#include "Commands.h"
#include "Tables.h"
#include "Util/DayWindow.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "battle/LineUps.h"
#include "items/Pool.h"
#include "legion/Legions.h"
#include "proto/Group1.pb.h"
#include "shared/legion/LegionAbossTables.h"
#include "social/Mail.h"

// The invasion (南蛮入侵, 活动首领): the leader or vice leader can call a boss if the legion has enough activity
// points. The members fight him, and in the evening they draw rewards from the reward pool (奖池).

namespace {

enum AbossError {
    kLacksActivity = 12265,
    kHoardEmpty = 12266
};

struct Draw {
    int64_t time = 0;
    int64_t roleId = 0;
    int rewardId = 0;
    FIELDS(time, roleId, rewardId);
};
struct Invasion {
    bool isCalled = false;
    // An entry means that the member has fought, even if he dealt 0. The pool conditions, the
    // display and the computer-controlled members rely on this.
    std::map<int64_t, int64_t> damage;  // by id of the member
    std::map<int, int> drawn;           // how often each reward of the pool was drawn
    // In order of time, for free and paid draws alike. `drawn` counts the same draws by reward, so
    // both must change together, as in drawFor.
    std::vector<Draw> draws;
    FIELDS(isCalled, damage, drawn, draws);

    int64_t allDamage() const {
        int64_t sum = 0;
        for (const auto& [id, dealt] : damage) sum += dealt;
        return sum;
    }
    int drawsOf(int64_t id) const { return static_cast<int>(std::ranges::count(draws, id, &Draw::roleId)); }
};
struct Calls {
    int count = 0;
    FIELDS(count);
};
// Both maps are by legion id.
struct Invasions {
    std::map<int64_t, Daily<Invasion>> days;
    std::map<int64_t, Weekly<Calls>> weeks;
    SAVED_AS("Invasions", days, weeks);
};
struct InvasionDay {
    int fights = 0, freeDraws = 0;
    // Heroes who have already fought today and can't be used again. The placeholder 0 of a line-up
    // never gets in here.
    std::set<int64_t> heroes;
    SAVED_AS("InvasionDay", fights, freeDraws, heroes);
};

const LegionActiveBossConfig& boss() { return LegionActiveBossConfig::rows().front(); }
const LevelRequirement opening([] { return boss().open_level; }, {12162, 12163, 12164});

Invasions& all() { return World::instance().states.get<Invasions>(); }
Invasion& invasionOf(const LegionState& legion) {
    // Only a new record is set to the current day here. An existing one is returned as it is, even
    // if its day is over, so that endDay can still read the old draws before it moves the record
    // on.
    const auto [day, isNew] = all().days.try_emplace(legion.id);
    return isNew ? day->second.in(serverDayNow()) : day->second.kept;
}
// Returns a reference into the saved state, so that call() can raise the count directly.
int& callsOf(const LegionState& legion) { return all().weeks[legion.id].in(serverWeekNow()).count; }
bool isNow(int from, int to) { return DayWindow::today({}, from, to, now())->contains(now()); }
DayWindow fightTime() { return *DayWindow::today({}, boss().open_time, boss().end_time, now()); }
bool isFightTime() { return fightTime().contains(now()); }
bool isDrawTime() { return isNow(boss().end_time, kDaySeconds); }

// ---------------------------------------------------------------- state

// Returns the best level of the reward pool whose conditions are met. Before the time for draws, it returns at least
// the first level, so that players see what they can win.
const LegionActivePoolConfig* hoardOf(const Invasion& invasion) {
    // From the end of the fight on there is no default, so the result is null if no level was
    // reached. Callers must check for that.
    const LegionActivePoolConfig* best = isDrawTime() ? nullptr : &LegionActivePoolConfig::rows().front();
    for (const LegionActivePoolConfig& row : LegionActivePoolConfig::rows()) {
        const auto [people, damage] = row.pool_condition;
        // The last row that fits wins, so the rows must go from the lowest level to the highest.
        // If rows 1 and 2 fit and row 3 doesn't, the result is row 2.
        if (invasion.isCalled && std::ssize(invasion.damage) >= people && invasion.allDamage() >= damage) best = &row;
    }
    return best;
}
int leftOf(const Invasion& invasion, int rewardId) {
    // The stock belongs to the reward id, not to the pool level: with a count of 5 and 2 draws, 3
    // are left, whichever level lists the id. The id must exist in the table.
    return LegionActiveItemConfig::find(rewardId)->count - valueIn(invasion.drawn, rewardId);
}

int freeDrawsOf(const LegionMember& member) {
    const auto* granted = findIn(boss().position_times, member.post, &std::pair<int, int>::first);
    // A post that the table doesn't list gets one free draw.
    return granted ? granted->second : 1;
}
int freeDrawsOf(Peer& peer) {
    const LegionState& legion = ownLegion(peer);
    // The post can change during the day. If a member has used 3 draws and his new post grants 1,
    // the difference is -2, and max turns it into 0.
    return std::max(0, freeDrawsOf(legion.members.at(peer.role().id)) - peer.role().today<InvasionDay>().freeDraws);
}

template <class Message>
void describeHoard(const LegionState& legion, Message& out) {
    const Invasion& invasion = invasionOf(legion);
    if (const LegionActivePoolConfig* hoard = hoardOf(invasion)) {
        for (const int id : hoard->reward_id) {
            auto& place = *out.add_jackpot();
            place.set_id(id);
            place.set_count(leftOf(invasion, id));
        }
    }
    std::vector<std::pair<int, const LegionMember*>> drawers;
    for (const auto& [id, member] : legion.members) {
        // The loop goes over the present members, so someone who has left the legion drops out of
        // this list, though his draws still reduce the stock.
        if (const int draws = invasion.drawsOf(id); draws > 0) drawers.emplace_back(draws, &member);
    }
    std::ranges::stable_sort(drawers, std::greater(), &decltype(drawers)::value_type::first);
    for (const auto& [draws, member] : drawers) {
        auto& entry = *out.add_luckdarytimes_list();
        entry.set_id(member->lord.id);
        entry.set_name(member->lord.name);
        // The new entry is already part of the size, so ranks start at 1. Members with equally
        // many draws get different ranks, in the order of the member list.
        entry.set_rank(out.luckdarytimes_list_size());
        entry.set_icon(member->lord.icon);
        entry.set_level(member->lord.level);
        entry.set_times(draws);
    }
}

template <class Message>
void describeDraws(const LegionState& legion, Message& out) {
    for (const Draw& draw : invasionOf(legion).draws) {
        const LegionMember* member = findIn(legion.members, draw.roleId);
        // The name comes from the member list, so draws of people who have left can't be shown.
        if (!member) continue;
        auto& record = *out.add_record();
        record.set_time(draw.time);
        record.set_name(member->lord.name);
        record.set_reward_id(draw.rewardId);
    }
}

msg::msgs12160 infoOf(const LegionState& legion) {
    const Invasion& invasion = invasionOf(legion);
    msg::msgs12160 info;
    info.set_isopen(invasion.isCalled);
    info.set_active_num(legion.weekActivity);
    info.set_week_challeng_times(callsOf(legion));
    info.set_challenge_num(static_cast<int>(invasion.damage.size()));
    info.set_all_damage(invasion.allDamage());
    describeHoard(legion, info);
    return info;
}

const Rule info([](Peer& peer, const msg::msgc12160&) {
    if (const LegionState* legion = legionOf(peer)) peer.send(infoOf(*legion));
});

template <class Message>
void describeOwn(Peer& peer, Message& out) {
    const InvasionDay& own = peer.role().today<InvasionDay>();
    out.set_left_free_times(freeDrawsOf(peer));
    out.set_challenge_times(own.fights);
    for (const int64_t uid : own.heroes) out.add_used_card_list(uid);
}
const Rule own([](Peer& peer, const msg::msgc12161&) {
    if (!legionOf(peer)) return;
    msg::msgs12161 reply;
    describeOwn(peer, reply);
    describeDraws(*legionOf(peer), reply);
    peer.send(reply);
});

// ---------------------------------------------------------------- the fight

bool mayCall(int post) { return std::ranges::count(boss().open_title, post) > 0; }
// Calls the boss. Returns 0, or the error code if it isn't possible.
int call(const LegionState& legion) {
    // Shared by players and computer-controlled leaders. It checks neither the time nor the post,
    // so the caller must do that first.
    Invasion& invasion = invasionOf(legion);
    int& calls = callsOf(legion);
    if (invasion.isCalled) return LegionError::kDoneByOther;
    // The table has one entry for each call of the week, and its length is the limit. With two
    // entries, the first call needs entry 0, the second entry 1, and a third is refused here,
    // before at() would go out of range.
    if (calls >= std::ssize(boss().active_point)) return LegionError::kNoMoreToday;
    // The activity points are only compared, not spent.
    if (legion.weekActivity < boss().active_point.at(static_cast<size_t>(calls))) return kLacksActivity;
    invasion.isCalled = true;
    ++calls;
    return 0;
}

const Rule calling([](Peer& peer, const msg::msgc12162&) {
    const LegionState& legion = ownLegion(peer);
    if (!mayCall(legion.members.at(peer.role().id).post)) refuse(LegionError::kNoPower);
    if (!isFightTime()) refuse(LegionError::kNotNow);
    refuseIf(call(legion));
    peer.send(msg::msgs12162());
    sendToMembers(legion, infoOf(legion));
});

msg::MSGReport attack(Invasion& invasion, const FightSide& side) {
    constexpr int kArmy = 7301, kRounds = 10;
    const msg::MSGReport report = fight(side, foe(kArmy), {.rounds = kRounds});
    // The foe is set up anew for each fight, so losses don't carry over. If he starts with 10000
    // soldiers and ends with 7500, this adds 2500. The entry is created even if the damage is 0,
    // which marks the member as having fought.
    invasion.damage[side.id] += report.defence().force_num_init() - report.defence().force_num_result();
    return report;
}

const Rule challenge([](Peer& peer, const msg::msgc12163& request, msg::msgs12163& reply) {
    const LegionState& legion = ownLegion(peer);
    Invasion& invasion = invasionOf(legion);
    InvasionDay& own = peer.role().today<InvasionDay>();
    if (!isFightTime()) refuse(LegionError::kNotNow);
    if (!invasion.isCalled) refuse(LegionError::kBossClosed);
    if (own.fights >= boss().challenge_times) refuse(LegionError::kNoMoreToday);
    checkLineUp(peer, {request.card_list().begin(), request.card_list().end()});
    std::set<int64_t> cards(request.card_list().begin(), request.card_list().end());
    // Zeros don't count as heroes. If they stayed, a line-up of zeros alone would pass as filled,
    // and a stored 0 would block each later line-up that contains one.
    cards.erase(0);
    const auto hasFought = [&](int64_t uid) { return own.heroes.contains(uid); };
    if (cards.empty() || std::ranges::any_of(cards, hasFought)) refuse(LegionError::kUnfitHeroes);
    *reply.mutable_report() = attack(invasion, sideOf(peer, request.card_list()));
    ++own.fights;
    own.heroes.insert(cards.begin(), cards.end());
    // Must come after the counters and heroes are updated, because it reads them for the reply.
    describeOwn(peer, reply);
    reply.set_challenge_num(static_cast<int>(invasion.damage.size()));
    reply.set_all_damage(invasion.allDamage());
    countMission(peer, ProgressType::kBossFought);
    sendToMembers(legion, infoOf(legion));
});

// Lets `count` computer-controlled members who haven't fought yet do `damage` each.
const Command comrades("invasion", [](Peer& peer, int count, int64_t damage) {
    const LegionState& legion = ownLegion(peer);
    for (const auto& [id, member] : legion.members) {
        // emplace must stay last in the condition: it inserts the damage, and it fails for members
        // who already have an entry, so that they don't use up `count`.
        if (count > 0 && findComputerLord(id) && invasionOf(legion).damage.emplace(id, damage).second) --count;
    }
    sendToMembers(legion, infoOf(legion));
});

// ---------------------------------------------------------------- the reward pool

// Returns the rewards that are left, with their weights.
std::vector<std::pair<int, int>> leftIn(const Invasion& invasion) {
    std::vector<std::pair<int, int>> left;
    const LegionActivePoolConfig* hoard = hoardOf(invasion);
    for (const int id : hoard ? hoard->reward_id : std::vector<int>()) {
        // A reward is listed once with its full weight, however many are left, and disappears only
        // when its stock is used up.
        if (leftOf(invasion, id) > 0) left.emplace_back(id, LegionActiveItemConfig::find(id)->weight);
    }
    return left;
}
const LegionActiveItemConfig& drawFor(int64_t roleId, Invasion& invasion) {
    // Needs at least one reward that is left, so both callers check leftIn first.
    const LegionActiveItemConfig& row = *LegionActiveItemConfig::find(drawByWeight(leftIn(invasion)));
    ++invasion.drawn[row.id];
    invasion.draws.push_back({now(), roleId, row.id});
    return row;
}

const Rule draw([](Peer& peer, const msg::msgc12164& request) {
    constexpr int kPaid = 2;
    const bool isPaid = request.type() == kPaid;
    const LegionState& legion = ownLegion(peer);
    // Paid draws have a start time of their own and must also lie within the general time for
    // draws.
    if (!isDrawTime() || (isPaid && !isNow(boss().yuanbao_cost_time, kDaySeconds))) refuse(LegionError::kNotNow);
    Invasion& invasion = invasionOf(legion);
    if (!invasion.isCalled) refuse(LegionError::kBossClosed);
    // Checked before the payment, so that nobody pays for an empty pool.
    if (leftIn(invasion).empty()) refuse(kHoardEmpty);
    // Paid draws leave the free count alone, but drawFor records them too, so they count for the
    // reward of the day's end.
    if (isPaid)
        refuseIf(spend(peer, {{Item::diamond, boss().yuanbao_cost}}));
    else if (freeDrawsOf(peer) <= 0)
        refuse(LegionError::kNoMoreToday);
    else
        ++peer.role().today<InvasionDay>().freeDraws;
    const LegionActiveItemConfig& row = drawFor(peer.role().id, invasion);
    msg::msgs12164 reply;
    reply.set_left_free_times(freeDrawsOf(peer));
    reply.set_jackpot_id(row.id);
    describeHoard(legion, reply);
    describeDraws(legion, reply);
    peer.send(reply);
    giveItems(peer, {{row.item_id, row.num}});
    // This must follow the reply, because the reply starts the animation that hides the new state from the player.
    sendToMembers(legion, infoOf(legion));
});

// ---------------------------------------------------------------- computer-controlled members and the end of the day

// The member with the most draws gets a reward by mail.
void endDay(Daily<Invasion>& day) {
    // This must be a copy, because the next line moves the record to the new day.
    const Invasion last = day.kept;
    day.in(serverDayNow());
    if (last.draws.empty()) return;
    // If several members have the most draws, max returns the first element, so the one who drew
    // first wins: after A, B, B, A, both have 2 and A gets the mail.
    const Draw& keenest = std::ranges::max(last.draws, {}, [&](const Draw& draw) { return last.drawsOf(draw.roleId); });
    sendMail(keenest.roleId, "南蛮入侵", "昨日军团中您缴获的次数最多，特此奖赏。", boss().final_reward);
}

// Called every seven minutes. One computer-controlled member calls the boss, fights him or draws a reward. Each member
// fights once, and his post decides how often he draws.
void letMembersJoin(const LegionState& legion) {
    Invasion& invasion = invasionOf(legion);
    const bool isFight = isFightTime();
    if (!invasion.isCalled) {
        // The call takes up this turn, so the first fight comes seven minutes later at the
        // earliest. call() changes the state and must therefore come after the other conditions.
        if (isFight && computerLeaderOf(legion) && call(legion) == 0) sendToMembers(legion, infoOf(legion));
        return;
    }
    const auto present = computerMembersAt(legion, now());
    const auto next = std::ranges::find_if(present, [&](const LegionMember* member) {
        const int64_t id = member->lord.id;
        // For these members, the records of the legion itself show who has fought and how often
        // each has drawn; InvasionDay isn't used.
        return isFight ? !invasion.damage.contains(id) : invasion.drawsOf(id) < freeDrawsOf(*member);
    });
    if (next == present.end() || (!isFight && leftIn(invasion).empty())) return;
    const Lord& lord = (*next)->lord;
    if (isFight)
        attack(invasion, armiesOf(lord).front());
    else
        drawFor(lord.id, invasion);
    sendToMembers(legion, infoOf(legion));
}

const WorldRule clock(every(420), [] {
    // Starts with the fight and lasts until the day ends, so letMembersJoin can take any time
    // outside the fight as the time for draws.
    if (!isNow(boss().open_time, kDaySeconds)) return;
    for (const auto& [id, legion] : allLegions()) {
        if (hasPlayer(legion)) letMembersJoin(legion);
    }
});
const WorldRule morning(newDay, [] {
    // Covers each legion with a record, including those without a player, because nothing else
    // moves an existing record to the new day.
    for (auto& [id, day] : all().days) endDay(day);
});

}  // namespace
