/*
 * Lets players climb a tower floor by floor, claim boxes and a daily reward, and compete with
 * computer-controlled lords for seats kept in the world state. Personal progress is reached
 * through riverOf(), which also handles the change of day, and both solo climbs and room fights
 * won by the room's owner advance it through winFloor(). Seats are reached through allSeats(),
 * which fills them on first use. A contest makes its checks, fights if the seat is held, clears a
 * seat if the player must give one up, and then calls takeSeat(). Listing the seats also records
 * their holders in `seen`, which a later contest compares with the real holders.
 */
#include <algorithm>

#include "Commands.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "battle/LineUps.h"
#include "campaigns/Rooms.h"
#include "contests/Stars.h"
#include "heroes/Heroes.h"
#include "items/Pool.h"
#include "legion/Legions.h"
#include "platform/Random.h"
#include "proto/Tower.pb.h"
#include "proto/Towermaster.pb.h"
#include "shared/campaigns/TowerTables.h"
#include "shared/territory/TerrTables.h"
#include "social/Mail.h"

// The river tower (镇河塔): its floors, the daily reward, and the masters' seats.

namespace {

enum ErrorCode {
    kResting = 13701,
    kNotPassed = 13800,
    kNoQueue = 13801,
    kNeededElsewhere = 13802,
    kBoxWaits = 13900,
    kCleared = 13901
};
// An enemy army's id is kFirstArmy plus the floor, so floor 12 is defended by army 5012. kFree and
// kPaid are the accepted values of reward_idx and are stored as they are in RiverDay::reward,
// where 0 means not yet claimed.
constexpr int kFirstArmy = 5000, kFree = 1, kPaid = 2;
using Cards = google::protobuf::RepeatedField<int64_t>;

struct River {
    int won = 0;          // number of passed floors
    bool hasBox = false;  // the player can take the box of the last passed floor
    int64_t day = 0;      // the day on which `yesterday` was set
    int yesterday = 0;    // floors that he had passed before that day
    // Compared with now(). Until this time contests for all seats are refused, even for free ones.
    int64_t restsUntil = 0;
    // His attacks on the holders of seats, and the seats that others have taken from him. The newest entry comes first.
    std::vector<msg::msgtowermasterrolelog> log;
    // A contest for a held seat goes ahead only if its holder still matches this record, so nobody
    // fights a lord he hasn't been shown.
    std::map<int, int64_t> seen;  // the holders of the seats when the player last saw them
    SAVED_AS("River", won, hasBox, day, yesterday, restsUntil, log, seen);
};
struct RiverDay {
    int reward = 0, helps = 0;
    SAVED_AS("RiverDay", reward, helps);
};
RiverDay& todayOf(Peer& peer) { return peer.role().today<RiverDay>(); }

// The first call on a new day copies `won` to `yesterday`, so progress must be read and changed
// through this function. With 7 floors passed, that call sets `yesterday` to 7, and winning floor
// 8 afterwards leaves it at 7 until the next day.
River& riverOf(Peer& peer) {
    River& river = peer.role().state<River>();
    // std::exchange stores today and returns the old day, so the condition holds only once a day.
    if (std::exchange(river.day, serverDayNow()) != serverDayNow()) river.yesterday = river.won;
    return river;
}
bool isOpen(Peer& peer) {
    const auto building = findIn(TerrBuildTypeConfig::rows(), "ZhenHeTa", &TerrBuildTypeConfig::type_name);
    return peer.role().info.level() >= building->open_level;
}

// ---------------------------------------------------------------- floors

int floorOf(const River& river) { return river.hasBox ? river.won : river.won + 1; }
// Must run after `won` or `hasBox` has changed, because the target comes from floorOf(). Past the
// last floor the table has no row, and the room gets 0 instead.
void moveOn(Peer& peer) {
    const int floor = floorOf(riverOf(peer));
    moveRoom(peer, TeamType::kTowerTeam, TierRewardConfig::find(floor) ? floor : 0);
}

msg::msgs13900 stateOf(Peer& peer) {
    if (!isOpen(peer)) refuse(kFeatureClosed);
    const River& river = riverOf(peer);
    msg::msgs13900 state;
    state.set_stage_id(floorOf(river));
    state.set_is_box(river.hasBox);
    state.set_prev_stage_id(river.yesterday);
    state.set_reward_idx(todayOf(peer).reward);
    // The client gets the number of rewarded helps that are left today, not the number used.
    state.set_add_team_count(TowerAssistConfig::rows().front().order - todayOf(peer).helps);
    return state;
}
const Rule state([](Peer& peer, const msg::msgc13900&, msg::msgs13900& reply) { reply = stateOf(peer); });

// Returns 0 if the player may fight for his next floor. The box is tested before the end of the
// table, so a player with a waiting box on the last floor gets kBoxWaits, not kCleared.
int refusalOf(Peer& peer) {
    if (!isOpen(peer)) return kFeatureClosed;
    if (riverOf(peer).hasBox) return kBoxWaits;
    return TierRewardConfig::find(riverOf(peer).won + 1) ? 0 : kCleared;
}

// The next floor must exist, which refusalOf() has established for both callers. The floor's
// reward is only returned: the climbing rule gives it out itself, while the room rule passes it on
// in RoomRewards.
ItemCounts winFloor(Peer& peer) {
    River& river = riverOf(peer);
    const auto& floor = *TierRewardConfig::find(++river.won);
    // Floors without a pass reward have no box, so the player goes straight on to the next one.
    river.hasBox = !floor.passreward.empty();
    moveOn(peer);
    countMission(peer, ProgressType::kRiverFloorWon);
    return floor.reward;
}
// `owner` is the lord whose floor was won. It differs from the receiving player when he has helped
// in another lord's room.
void sendPassed(Peer& peer, int64_t owner, int floor, const ItemCounts& rewards) {
    msg::msgs13903 push;
    push.set_role_id(owner);
    push.set_new_stage_id(floor);
    describe(rewards, *push.mutable_reward_list());
    peer.send(push);
}

void check(Peer& peer, const Cards& cards) {
    checkLineUp(peer, {cards.begin(), cards.end()});
    // Zero marks an empty position. An empty list is refused too, because all_of is true for it.
    if (std::ranges::all_of(cards, [](int64_t uid) { return uid == 0; })) refuse(RoomError::kNoLineUp);
}

const Rule climbing([](Peer& peer, const msg::msgc13901& request) {
    refuseIf(refusalOf(peer));
    check(peer, request.card_list());
    // Taken before the fight, because winFloor() changes what floorOf() returns and the reply must
    // name the floor that was fought.
    const int floor = floorOf(riverOf(peer));
    msg::msgs13901 reply;
    *reply.mutable_report() = fight(sideOf(peer, request.card_list()), foe(peer, kFirstArmy + floor));
    reply.set_stage_id(floor);
    reply.set_is_win(reply.report().state() == 1);
    // Sent by hand so that the fight report goes out before the reward push.
    peer.send(reply);
    if (!reply.is_win()) return;
    const ItemCounts rewards = winFloor(peer);
    giveItems(peer, rewards);
    sendPassed(peer, peer.role().id, floorOf(riverOf(peer)), rewards);
});

const Rule box([](Peer& peer, const msg::msgc13904&, msg::msgs13904& reply) {
    River& river = riverOf(peer);
    if (!river.hasBox) refuse(kNotEarned);
    giveItems(peer, TierRewardConfig::find(river.won)->passreward);
    river.hasBox = false;
    reply.set_stage_id(river.won);
    // Read after hasBox is cleared, so this is already the next floor. For box 7 the reply carries
    // 7 and 8.
    reply.set_new_stage_id(floorOf(river));
    moveOn(peer);
});

const Rule dayReward([](Peer& peer, const msg::msgc13902& request, msg::msgs13902&) {
    // The reward depends on the floors passed before today, so climbing today raises only a later
    // day's reward.
    const auto* row = DayRewardConfig::findFor(riverOf(peer).yesterday);
    const int kind = request.reward_idx();
    if (!row || todayOf(peer).reward != 0 || (kind != kFree && kind != kPaid)) refuse(kNotEarned);
    // Payment comes before the claim is recorded. If it is refused, the player can still claim
    // today, including the free reward.
    if (kind == kPaid) refuseIf(spend(peer, {{Item::diamond, row->money}}));
    todayOf(peer).reward = kind;
    giveItems(peer, kind == kPaid ? row->moneyreward : row->reward);
});

// A player who helps another lord gets a reward a few times a day. His own floor doesn't change.
const RoomWar rooms(TeamType::kTowerTeam, 0,
                    {.refusal =
                         [](Peer& peer, const Room& room) {
                             // Helpers need only the opened feature. The owner's own progress is
                             // checked below, and his room must be for exactly the floor he stands
                             // on.
                             if (room.ownerId != peer.role().id) return isOpen(peer) ? 0 : kFeatureClosed;
                             if (const int code = refusalOf(peer)) return code;
                             return room.copyId == floorOf(riverOf(peer)) ? 0 : kNotPassed;
                         },
                     .foe = [](Peer& peer, const Room& room) { return foe(peer, kFirstArmy + room.copyId); },
                     .win = [](Peer& peer, const Room& room) -> RoomRewards {
                         ItemCounts rewards;
                         // This value is for a helper: the floor after the room's floor. For the
                         // owner it is replaced by floorOf(), which stays on the same floor if a
                         // box waits.
                         int next = room.copyId + 1;
                         if (room.ownerId == peer.role().id) {
                             rewards = winFloor(peer);
                             next = floorOf(riverOf(peer));
                         } else if (const auto& help = TowerAssistConfig::rows().front();
                                    todayOf(peer).helps < help.order) {
                             ++todayOf(peer).helps;
                             rewards = help.reward;
                         }
                         sendPassed(peer, room.ownerId, next, rewards);
                         return {.all = rewards};
                     },
                     .copyOf =
                         [](const Lord& lord) {
                             constexpr int kFirstLevel = 24;
                             const int last = static_cast<int>(TierRewardConfig::rows().size());
                             // Integer arithmetic gives three floors for every two levels: level
                             // 30 gives 6 * 3 / 2 = 9. Level 24 and below are raised to floor 1,
                             // and high levels stop at the number of rows.
                             return std::clamp((lord.level - kFirstLevel) * 3 / 2, 1, last);
                         }});

// ---------------------------------------------------------------- seats

struct Seat {
    int64_t holder = 0;  // 0: the seat is free
    Cards cards;         // line-up of a player who holds the seat
    FIELDS(holder, cards);
};
struct Seats {
    std::map<int, Seat> all;
    std::vector<msg::msgtowermasterlog> log;  // the newest first
    SAVED_AS("Seats", all, log);
    void fitTables() {
        // Adding free seats to an empty map would make allSeats() take it for filled and skip the
        // first holders.
        if (all.empty()) return;                                        // allSeats() adds the first holders
        for (const auto& row : TowerMasterConfig::rows()) all[row.id];  // a new seat is free
        all = knownIds<TowerMasterConfig>(all);
    }
};

// Computer-controlled lords, the weakest first.
std::vector<const Lord*> climbers() {
    std::vector<const Lord*> all;
    for (const Lord& lord : lords()) all.push_back(&lord);
    std::ranges::sort(all, {}, &Lord::power);
    return all;
}
int64_t powerToReach(const TowerMasterConfig& row) { return powerOf({foe(kFirstArmy + row.pass)}); }

// The first holders of the seats are computer-controlled lords. Each has at least the fight power of the enemy on the
// floor that opens his seat. Some seats are free at first.
std::map<int, Seat>& allSeats() {
    constexpr int kFreeOnes = 4;
    std::map<int, Seat>& seats = World::instance().states.get<Seats>().all;
    if (!seats.empty()) return seats;
    const std::vector<const Lord*> weakest = climbers();
    auto next = weakest.begin();
    for (const auto& row : TowerMasterConfig::rows()) {
        // Creates the entry even for a seat that stays free, so every row of the table has one.
        Seat& seat = seats[row.id];
        if (row.id % kFreeOnes == 0) continue;
        const int64_t power = powerToReach(row);
        // The search continues from the last chosen lord and never goes back, so no lord gets two
        // seats. Once the list runs out, the remaining seats stay free.
        next = std::find_if(next, weakest.end(), [&](const Lord* lord) { return lord->power >= power; });
        if (next != weakest.end()) seat.holder = (*next++)->id;
    }
    return seats;
}

// Calls `work` for the player who holds the seat.
void asHolder(Peer& peer, const Seat& seat, const std::function<void(Peer&)>& work) {
    if (seat.holder == peer.role().id)
        work(peer);
    else
        asPlayer(seat.holder, work);
}
// The side is built anew on each call: from the lord's first army if he is computer-controlled,
// otherwise from the cards stored with the seat.
FightSide defenceOf(Peer& peer, const Seat& seat) {
    if (const auto lord = findComputerLord(seat.holder)) return withStars(armiesOf(*lord).front());
    FightSide side;
    asHolder(peer, seat, [&](Peer& player) { side = sideOf(player, seat.cards); });
    return side;
}
Lord holderOf(Peer& peer, const Seat& seat) {
    if (const auto known = findComputerLord(seat.holder)) return *known;
    Lord lord;
    asHolder(peer, seat, [&](Peer& player) {
        lord = lordOf(player);
        // Shows the strength of the line-up that defends this seat in place of the power that
        // lordOf() supplied.
        lord.power = powerOf(player, {sideOf(player, seat.cards)});
    });
    return lord;
}

// Adds six cards, one for each position.
template <class List>
void describeCards(const FightSide& side, List& cards) {
    constexpr int kPositions = 6;
    for (int pos = 1; pos <= kPositions; ++pos) {
        auto& card = *cards.Add();
        const FightHero* hero = findIn(side.heroes, pos, &FightHero::pos);
        // The card has already been added, so an empty position still takes its place and the list
        // index matches the position.
        if (!hero) continue;
        card.set_card_id(hero->heroId);
        card.set_card_type(hero->heroId);
        card.set_star(hero->star);
        card.set_level(hero->level);
    }
}

template <class List>
void describeSeats(Peer& peer, List& masters) {
    for (const auto& [id, seat] : allSeats()) {
        // Recorded before free seats are skipped, so a seat that has become free is remembered as
        // 0. Call this only for the player who will receive the list.
        riverOf(peer).seen[id] = seat.holder;
        if (seat.holder == 0) continue;
        const Lord lord = holderOf(peer, seat);
        msg::msgtowermaster& master = *masters.Add();
        master.set_role_id(lord.id);
        master.set_name(lord.name);
        master.set_icon(lord.icon);
        master.set_power(lord.power);
        master.set_role_level(lord.level);
        if (const LegionState* legion = legionOf(lord.id)) master.set_group_name(legion->name);
        master.set_level(id);
        describeCards(defenceOf(peer, seat), *master.mutable_card_list());
    }
}

int restOf(Peer& peer) { return static_cast<int>(std::max<int64_t>(0, riverOf(peer).restsUntil - now())); }

template <class List, class Log>
void copy(const std::vector<Log>& from, List& to) {
    to.Assign(from.begin(), from.end());
}
template <class Log>
void note(std::vector<Log>& logs, const Log& log) {
    constexpr size_t kMax = 30;
    logs.insert(logs.begin(), log);
    // Each call adds one entry, so removing one from the end is enough to keep the newest 30.
    if (logs.size() > kMax) logs.pop_back();
}
void note(Peer& peer, int seat, const std::string& other, int outcome) {
    msg::msgtowermasterrolelog log;
    log.set_time(now());
    log.set_level(seat);
    log.set_master_name(other);
    log.set_state(outcome);
    note(riverOf(peer).log, log);
}

msg::msgs13800 mastersFor(Peer& peer) {
    msg::msgs13800 masters;
    describeSeats(peer, *masters.mutable_tower_master_list());
    copy(World::instance().states.get<Seats>().log, *masters.mutable_master_log_list());
    copy(riverOf(peer).log, *masters.mutable_role_log_list());
    masters.set_cd_time(restOf(peer));
    return masters;
}
const Rule masters([](Peer& peer, const msg::msgc13800&, msg::msgs13800& reply) { reply = mastersFor(peer); });

// Refuses heroes who already defend another seat of the player.
void checkFor(Peer& peer, int seatId, const Cards& cards) {
    check(peer, cards);
    for (const auto& [id, seat] : allSeats()) {
        // The seat being set up is skipped, so its own heroes can be rearranged. In a contest, a
        // seat that the player would give up still counts.
        if (id == seatId || seat.holder != peer.role().id) continue;
        for (const int64_t uid : cards) {
            // Zeros are ignored because several positions may be empty in both line-ups.
            if (uid != 0 && std::ranges::count(seat.cards, uid) > 0) refuse(kNeededElsewhere);
        }
    }
}

// A player can hold one seat for each queue that he has opened. Returns the seat that he gives up when he takes another
// one: 0 if a queue is free, otherwise his lowest seat. Refuses the request if he can still open another queue.
int seatToLeave(Peer& peer) {
    const std::vector<double> floors = ArgConfig::getList("tower_list_open");
    // Each entry is the number of passed floors that opens one queue. With thresholds 10, 20 and
    // 30 and 25 floors passed, two queues are open.
    const auto open = std::ranges::count_if(floors, [&](double floor) { return riverOf(peer).won >= floor; });
    int lowest = 0, held = 0;
    for (const auto& [id, seat] : allSeats()) {
        if (seat.holder != peer.role().id) continue;
        // The map is ordered by id, so the first seat found is the lowest.
        if (held++ == 0) lowest = id;
    }
    if (held < open) return 0;
    if (open < std::ssize(floors)) refuse(kNoQueue);
    return lowest;
}

// Tells the holder of a seat by mail that another lord has fought for it.
void tellHolder(int id, const Lord& attacker, bool isWon, const std::string& when = {}) {
    sendMail(allSeats()[id].holder, "塔主之争",
             when + attacker.name + "争夺镇河塔" + std::to_string(id) + "重塔主之位，" +
                 (isWon ? "击败了您的守军。" : "被您的守军击退。"));
}

msg::msgtowermasterlog takeSeat(int id, const Lord& lord, const Cards& cards = {}) {
    constexpr int kLost = 3;
    // The seat changes hands first, so the list sent to the loser below already shows the new
    // holder. Callers must clear any seat the new holder gives up beforehand.
    const int64_t loser = std::exchange(allSeats()[id], {.holder = lord.id, .cards = cards}).holder;
    msg::msgtowermasterlog log;
    log.set_time(now());
    log.set_level(id);
    log.set_newmaster_name(lord.name);
    if (const auto before = findLord(loser)) log.set_oldmaster_name(before->name);
    note(World::instance().states.get<Seats>().log, log);
    asPlayer(loser, [&](Peer& player) {
        note(player, id, lord.name, kLost);
        player.send(mastersFor(player));
    });
    return log;
}

const Rule contest([](Peer& peer, const msg::msgc13801& request, msg::msgs13801& reply) {
    constexpr int kRest = 600, kTaken = 1, kFailed = 2;
    const auto row = TowerMasterConfig::find(request.level());
    const Seat* seat = row ? findIn(allSeats(), request.level()) : nullptr;
    // The player must stand above the floor `pass`. If it is 10, he needs floor 11, so an
    // unclaimed box on floor 10 still keeps him out.
    if (!seat || floorOf(riverOf(peer)) <= row->pass || seat->holder == peer.role().id) refuse(kNotPassed);
    if (restOf(peer) > 0) refuse(kResting);
    seatToLeave(peer);  // refuses the request if the player needs another queue first
    checkFor(peer, request.level(), request.card_list());
    bool isWon = true;
    if (seat->holder != 0) {
        if (seat->holder != valueIn(riverOf(peer).seen, request.level())) {
            // Sending the list also updates `seen`, so a repeated request can go ahead against the
            // new holder.
            peer.send(mastersFor(peer));
            refuse(kTakenByOther);
        }
        *reply.mutable_report() = fight(sideOf(peer, request.card_list()), defenceOf(peer, *seat));
        isWon = reply.report().state() == 1;
        // The rest follows a fight whether it is won or lost. Taking a free seat doesn't start
        // one.
        riverOf(peer).restsUntil = now() + kRest;
        note(peer, request.level(), holderOf(peer, *seat).name, isWon ? kTaken : kFailed);
        // Must come before takeSeat(), because the mail goes to whoever holds the seat at that
        // moment.
        tellHolder(request.level(), lordOf(peer), isWon);
    }
    if (isWon) {
        // Asked again before the new seat is taken, since that seat would otherwise count as held.
        // The seat left can't be the contested one, because contesting one's own seat is refused
        // above.
        if (const int left = seatToLeave(peer)) allSeats()[left] = {};
        *reply.mutable_new_master_log() = takeSeat(request.level(), lordOf(peer), request.card_list());
    }
    describeSeats(peer, *reply.mutable_tower_master_list());
    copy(riverOf(peer).log, *reply.mutable_new_role_log_list());
    reply.set_cd_time(restOf(peer));
});

const Rule defence([](Peer& peer, const msg::msgc13802& request, msg::msgs13802& reply) {
    Seat* seat = findIn(allSeats(), request.level());
    if (!seat || seat->holder != peer.role().id) refuse(kTakenByOther);
    checkFor(peer, request.level(), request.card_list());
    seat->cards = request.card_list();
    const FightSide side = sideOf(peer, seat->cards);
    describeCards(side, *reply.mutable_card_list());
    reply.set_power(powerOf(peer, {side}));
});

const Rule hurry([](Peer& peer, const msg::msgc13803&, msg::msgs13803& reply) {
    // A player who isn't resting pays nothing. If payment is refused, the rest remains.
    if (restOf(peer) > 0) refuseIf(spend(peer, ArgConfig::getPairs("tower_master_time")));
    riverOf(peer).restsUntil = 0;
    reply.set_cd_time(0);
});

// In every third night on average, a computer-controlled lord contests the seat: the weakest one who is strong enough
// and doesn't hold a higher seat. If he wins, he leaves his old seat.
void contestAtNight(const TowerMasterConfig& row) {
    constexpr int kNights = 3;
    const Seat& seat = allSeats()[row.id];
    const auto holder = findComputerLord(seat.holder);
    // A computer-controlled holder can be replaced only by a stronger lord: if the floor needs 900
    // and the holder has 1200, the challenger needs 1201. For other seats only the floor's
    // requirement counts.
    const int64_t power = std::max(powerToReach(row), holder ? holder->power + 1 : 0);
    const std::vector<const Lord*> weakest = climbers();
    const auto found = std::ranges::find_if(weakest, [&](const Lord* lord) {
        return lord->power >= power && std::ranges::none_of(allSeats(), [&](const auto& one) {
                   // Using >= also rules out the present holder of this seat, while a lord from a
                   // lower seat may move up.
                   return one.first >= row.id && one.second.holder == lord->id;
               });
    });
    if (found == weakest.end() || randomBetween(1, kNights) > 1) return;
    const Lord& lord = **found;
    // Stays true unless the callback below runs, so only a defending player can turn the
    // challenger away.
    bool isWon = true;
    asPlayer(seat.holder, [&](Peer& player) {
        isWon = fight(armiesOf(lord).front(), defenceOf(player, seat)).state() == 1;
        tellHolder(row.id, lord, isWon, "昨夜");
    });
    if (!isWon) return;
    // Old seats are cleared before the new one is taken; in the opposite order this loop would
    // empty the new seat as well.
    for (auto& [id, other] : allSeats()) {
        if (other.holder == lord.id) other = {};
    }
    takeSeat(row.id, lord);
}

// At midnight, players get the daily reward for their seats by mail. Then computer-controlled lords contest the seats.
const WorldRule daily(newDay, [] {
    // Rewards go out before the contests, so a player who loses his seat tonight is still paid for
    // it. Each seat brings a separate mail.
    asEachPlayer([](Peer& player) {
        for (const auto& [id, seat] : allSeats()) {
            if (seat.holder != player.role().id) continue;
            sendMail(seat.holder, "塔主占领奖励", "您镇守镇河塔" + std::to_string(id) + "重塔主之位，特此奖赏。",
                     TowerMasterConfig::find(id)->reward);
        }
    });
    std::ranges::for_each(TowerMasterConfig::rows(), contestAtNight);
});

// "tower 7" sets the number of passed floors. "tower 7 1" also makes the box of floor 7 available.
const Command climb("tower", [](Peer& peer, int floors, int box) {
    const auto floor = TierRewardConfig::find(floors);
    // Zero is allowed although it has no row, and returns the player to the start. Other numbers
    // must be floors in the table.
    if (floors < 0 || (floors > 0 && !floor)) refuse(kNoCommand);
    River& river = riverOf(peer);
    river.won = floors;
    // A box is set only if the floor really has a pass reward, because the box rule gives out that
    // reward.
    river.hasBox = box != 0 && floor && !floor->passreward.empty();
    peer.send(stateOf(peer));
});

}  // namespace
