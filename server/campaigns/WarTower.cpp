#include <algorithm>
#include <map>
#include <set>

#include "Careers.h"
#include "Commands.h"
#include "Storage.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "WeekRanking.h"
#include "account/Recharge.h"
#include "activities/Missions.h"
#include "activities/Unclaimed.h"
#include "battle/LineUps.h"
#include "campaigns/Rooms.h"
#include "items/Pool.h"
#include "proto/Drum.pb.h"
#include "shared/campaigns/WarTowerTables.h"
#include "war/WarClock.h"

// The war tower (战役塔). Players climb it again each week, alone or in a room, and sweep the floors that they have
// passed.

namespace {

enum ErrorCode {
    kClosed = 14705,
    kNotOpen = 14711,
    kNotPassed = 14712
};
constexpr int kActive = 2, kFirstFoe = 6000;
constexpr int kCoupon = 345;  // row of ItemConfig
constexpr int kPack = 53;     // row of ShopConfig
// Purpose of a fight: to pass the floor, or to beat the record for the lowest fight power.
constexpr int kFloor = 1, kRecord = 2;

// The victory with the lowest fight power on a floor.
struct Record {
    int64_t roleId = 0, power = 0;
    std::string name;
    int icon = 0;
    std::vector<std::pair<int, int>> heroes;  // ids and stars
    FIELDS(roleId, power, name, icon, heroes);
};
struct TowerRecords {
    std::map<int, Record> floors;
    SAVED_AS("TowerRecords", floors);
};
const Migration strongerRecords("2026-12-28 the war tower's records", [](Migration::States& saved) {
    const auto records = saved.find("TowerRecords");
    if (records == saved.end()) return;
    std::erase_if(records->second["floors"].get_ref<nlohmann::json::object_t&>(), [](const auto& floor) {
        // Removes the records of computer-controlled lords, because their fight power was too low for a victory.
        return floor.second.value("roleId", int64_t{0}) < World::kFirstRoleId;
    });
});
struct WarTower {
    std::map<int, Record> records;  // the player's own records, by floor
    int64_t packEnd = 0;
    SAVED_AS("WarTower", records, packEnd);
};
struct WarTowerWeek {
    int floor = 0, swept = 0;
    std::set<int> boxes;
    SAVED_AS("WarTowerWeek", floor, swept, boxes);
};
struct WarTowerToday {
    int won = 0, helped = 0, bought = 0, swept = 0;
    bool hasCoupon = false, hasPay = false;  // already taken today
    SAVED_AS("WarTowerToday", won, helped, bought, swept, hasCoupon, hasPay);
};
WarTower& towerOf(Peer& peer) { return peer.role().state<WarTower>(); }
WarTowerWeek& weekOf(Peer& peer) { return peer.role().state<WarTowerWeek>(); }
WarTowerToday& todayOf(Peer& peer) { return peer.role().today<WarTowerToday>(); }

bool isOpen(Peer& peer) { return attrOf(peer, PlayerAttr::level) >= argOf("drum_open_level"); }
void checkOpen(Peer& peer) {
    if (!isOpen(peer)) refuse(kClosed);
}
bool hasPack(Peer& peer) { return towerOf(peer).packEnd > now(); }
const PlayerKindConfig& limitsOf(Peer& peer) { return *PlayerKindConfig::find(hasPack(peer) ? 2 : 1); }

// ---------------------------------------------------------------- records

template <class Stars>
Record recordOf(const Lord& lord, int64_t power, const FightSide& side, Stars stars) {
    Record record{.roleId = lord.id, .power = power, .name = lord.name, .icon = lord.icon};
    for (const FightHero& hero : side.heroes) record.heroes.emplace_back(hero.heroId, stars(hero));
    return record;
}

// Returns the records of the floors among all lords. A floor without a record gets the weakest computer-controlled lord
// whose fight power is at least a fifth higher than the enemy's. Stops at the first floor for which no lord is strong
// enough.
std::map<int, Record>& worldRecords(Peer& peer) {
    constexpr int kStars = 3;
    auto& floors = World::instance().states.get<TowerRecords>().floors;
    for (const DrumTowerConfig& row : DrumTowerConfig::rows()) {
        if (floors.contains(row.id)) continue;
        const int64_t needed = powerOf({foe(peer, kFirstFoe + row.id)}) * 6 / 5;
        const Lord* first = nullptr;
        for (const Lord& lord : lords()) {
            if (lord.power >= needed && (!first || lord.power < first->power)) first = &lord;
        }
        if (!first) break;
        floors[row.id] = recordOf(*first, first->power, sideOf(*first), [](const FightHero&) { return kStars; });
    }
    return floors;
}

void keepRecord(Peer& peer, int floor, const FightSide& side) {
    constexpr int kPhases = 5;
    const Record mine =
        recordOf(lordOf(peer), powerOf(peer, {side}), side, [](const FightHero& hero) { return hero.star / kPhases; });
    for (auto* records : {&towerOf(peer).records, &worldRecords(peer)}) {
        const Record* old = findIn(*records, floor);
        if (!old || mine.power < old->power) (*records)[floor] = mine;
    }
}

template <class List>
void describe(const std::map<int, Record>& records, List& list) {
    for (const auto& [floor, record] : records) {
        auto& out = *list.Add();
        out.set_level(floor);
        out.set_power(record.power);
        out.set_icon(record.icon);
        out.set_role_id(record.roleId);
        out.set_name(currentName(record.roleId, record.name));
        for (const auto& [heroId, stars] : record.heroes) {
            auto& card = *out.add_card_list();
            card.set_cardid(heroId);
            card.set_star(stars);
        }
    }
}

// ---------------------------------------------------------------- state

// Returns the floor that a computer-controlled lord has reached this week. It depends on his fight power, on
// Lord::pace() and on the day. Some lords begin later in the week.
int64_t floorOf(const Lord& lord) {
    constexpr double kToTheTop = 60;  // days of progress after which a lord is strong enough for all floors
    constexpr int64_t kMissed = 4;
    const int64_t monday = WarCalendar::getMondayZeroTime(now());
    const int64_t days = (now() - monday) / kDaySeconds + 1 - (lord.id + serverDay(monday) / 7) % kMissed;
    if (lord.level < argOf("drum_open_level") || days <= 0) return 0;
    const auto floors = std::ssize(DrumTowerConfig::rows());
    const int64_t climbed = days * static_cast<int64_t>(PlayerKindConfig::find(1)->progress_max * lord.pace());
    return std::min({floors, climbed, floors * lord.power / careerAfter(kToTheTop).power});
}

// Each Monday, all players start from the first floor again. Their rooms move there, too.
const WeekRanking ranking({
    .name = "登塔榜",
    .ofLord = floorOf,
    .ofPlayer = [](Peer& peer) -> int64_t { return weekOf(peer).floor; },
    .reward = [](int place) -> ItemCounts {
        const auto row = TowerPassRewardConfig::find(place);
        return row ? ItemCounts(row->gift) : ItemCounts();
    },
    .beginAnew =
        [](Peer& peer) {
            weekOf(peer) = {};
            moveRoom(peer, TeamType::kWarTowerTeam, 1);
        },
});

const Rule all([](Peer& peer, const msg::msgc14705&) {
    checkOpen(peer);
    const WarTowerWeek& week = weekOf(peer);
    const WarTowerToday& today = todayOf(peer);
    msg::msgs14705 reply;
    reply.set_max_level(week.floor);
    reply.set_cur_level(week.floor);
    describe(towerOf(peer).records, *reply.mutable_pass_power_list());
    reply.set_saodang_day_buy_times(today.bought);
    reply.set_saodang_week_times(week.swept);
    reply.set_saodang_day_times(today.swept);
    reply.set_challenge_times(today.won);
    reply.set_team_times(today.helped);
    reply.set_saodang_juan(today.hasCoupon);
    for (const int box : week.boxes) reply.add_saodang_reward(box);
    reply.set_vip(hasPack(peer) ? kActive : 0);
    reply.set_vip_end_time(towerOf(peer).packEnd);
    reply.set_vip_reward(today.hasPay);
    peer.send(reply);
    msg::msgs14706 places;
    *places.mutable_tower_rank_list() = ranking.now();
    peer.send(places);
    msg::msgs14707 records;
    describe(worldRecords(peer), *records.mutable_pass_power_list());
    peer.send(records);
});

// ---------------------------------------------------------------- climbing

// Returns why the player can't fight for the floor now, or 0 if he can.
int refusalOf(Peer& peer, int floor) {
    if (!isOpen(peer)) return kClosed;
    if (!DrumTowerConfig::find(floor) || floor != weekOf(peer).floor + 1) return kNotOpen;
    return todayOf(peer).won < limitsOf(peer).progress_max ? 0 : kUsedUpToday;
}

ItemCounts pass(Peer& peer, int floor) {
    weekOf(peer).floor = floor;
    ++todayOf(peer).won;
    countMission(peer, ProgressType::kWarFloorWon);
    return DrumTowerConfig::find(floor)->first_reward;
}

void sendPassed(Peer& peer, const ItemCounts& rewards) {
    msg::msgs14713 push;
    describe(rewards, *push.mutable_reward_list());
    push.set_max_level(weekOf(peer).floor);
    push.set_cur_level(weekOf(peer).floor);
    push.set_challenge_times(todayOf(peer).won);
    push.set_team_times(todayOf(peer).helped);
    peer.send(push);
    const int next = weekOf(peer).floor + 1;
    moveRoom(peer, TeamType::kWarTowerTeam, DrumTowerConfig::find(next) ? next : 0);
}

const Rule challenge([](Peer& peer, const msg::msgc14711& request) {
    const int floor = request.level();
    if (request.type() == kRecord) {
        checkOpen(peer);
        if (floor < 1 || floor > weekOf(peer).floor) refuse(kNotPassed);
    } else {
        refuseIf(request.type() == kFloor ? refusalOf(peer, floor) : kNotOpen);
    }
    checkLineUp(peer, {request.card_list().begin(), request.card_list().end()});
    const FightSide side = sideOf(peer, request.card_list());
    if (side.heroes.empty()) refuse(RoomError::kNoLineUp);
    msg::msgs14711 reply;
    *reply.mutable_report() = fight(side, foe(peer, kFirstFoe + floor));
    const bool isWon = reply.report().state() == 1;
    if (isWon) keepRecord(peer, floor, side);
    reply.set_win_or_lose(isWon);
    describe(towerOf(peer).records, *reply.mutable_pass_power_list());
    peer.send(reply);
    if (!isWon || request.type() == kRecord) return;
    const ItemCounts rewards = pass(peer, floor);
    sendPassed(peer, rewards);
    giveItems(peer, rewards);
});

// A player who helps another lord gets the reward of a sweep.
const RoomWar rooms(TeamType::kWarTowerTeam, 0,
                    {.refusal =
                         [](Peer& peer, const Room& room) {
                             if (todayOf(peer).helped >= limitsOf(peer).assistant) return kUsedUpToday;
                             if (room.ownerId == peer.role().id) return refusalOf(peer, room.copyId);
                             return isOpen(peer) && DrumTowerConfig::find(room.copyId) ? 0 : static_cast<int>(kClosed);
                         },
                     .foe = [](Peer& peer, const Room& room) { return foe(peer, kFirstFoe + room.copyId); },
                     .win = [](Peer& peer, const Room& room) -> RoomRewards {
                         if (room.seats.size() > 1) ++todayOf(peer).helped;
                         const ItemCounts rewards = room.ownerId == peer.role().id
                                                        ? pass(peer, room.copyId)
                                                        : DrumTowerConfig::find(room.copyId)->sweep_reward;
                         sendPassed(peer, rewards);
                         return {.all = rewards};
                     }});

// ---------------------------------------------------------------- sweeping

void buyCoupons(Peer& peer, int count) {
    constexpr int kMax = 100;
    if (count < 1 || count > kMax) refuse(kNotOpen);
    refuseIf(spend(peer, {{Item::diamond, SweepBuyConfig::costOf(todayOf(peer).bought, count)}}));
    todayOf(peer).bought += count;
}

const Rule freeCoupons([](Peer& peer, const msg::msgc14708&, msg::msgs14708&) {
    checkOpen(peer);
    if (std::exchange(todayOf(peer).hasCoupon, true)) refuse(kUsedUpToday);
    giveItems(peer, {{kCoupon, SweepBuyConfig::kFree}});
});

const Rule coupons([](Peer& peer, const msg::msgc14714& request, msg::msgs14714& reply) {
    checkOpen(peer);
    buyCoupons(peer, request.num());
    giveItems(peer, {{kCoupon, request.num()}});
    reply.set_saodang_day_buy_times(todayOf(peer).bought);
});

const Rule sweep([](Peer& peer, const msg::msgc14712& request, msg::msgs14712& reply) {
    const int count = request.num();
    if (request.level() < 1 || request.level() > weekOf(peer).floor || count < 1) refuse(kNotPassed);
    ItemCounts rewards = DrumTowerConfig::find(request.level())->sweep_reward;
    if (request.user_gold() != 0)
        buyCoupons(peer, count);  // the sweep uses the coupons at once, so they aren't added to the bag
    else
        refuseIf(spend(peer, {{kCoupon, count}}));
    for (auto& [id, number] : rewards) number *= count;
    weekOf(peer).swept += count;
    todayOf(peer).swept += count;
    reply.set_saodang_day_buy_times(todayOf(peer).bought);
    reply.set_saodang_week_times(weekOf(peer).swept);
    reply.set_saodang_day_times(todayOf(peer).swept);
    describe(rewards, *reply.mutable_reward_list());
    giveItems(peer, rewards);
});

ItemCounts openBox(WarTowerWeek& week, Found<DrumTowerTaskConfig> row) {
    if (!row || week.swept < row->time || !week.boxes.insert(row->id).second) refuse(kNotEarned);
    return row->reward;
}
const Rule box([](Peer& peer, const msg::msgc14709& request, msg::msgs14709& reply) {
    const ItemCounts reward = openBox(weekOf(peer), DrumTowerTaskConfig::find(request.reward_id()));
    describe(reward, *reply.mutable_reward_list());
    for (const int taken : weekOf(peer).boxes) reply.add_saodang_reward(taken);
    giveItems(peer, reward);
});

// ---------------------------------------------------------------- the pack (冲塔特权)

const Product pack({kPack}, [](Peer& peer, const ShopConfig&) {
    constexpr int64_t kLasts = 30;
    int64_t& end = towerOf(peer).packEnd;
    // The rest of the first day is free, so that the player sees 30 days after the purchase.
    end = std::max(end, serverMidnight(now()) + kDaySeconds) + kLasts * kDaySeconds;
});

ItemCounts takePay(Peer& peer) {
    if (!hasPack(peer) || std::exchange(todayOf(peer).hasPay, true)) refuse(kUsedUpToday);
    return ArgConfig::getPairs("ex_gift");
}
const Rule pay([](Peer& peer, const msg::msgc14710&, msg::msgs14710& reply) {
    giveItems(peer, takePay(peer));
    reply.set_vip_reward(1);
});
const UnclaimedRule unclaimed([](Peer& peer, UnclaimedRewards& left) {
    left.take("冲塔特权每日奖励", [&] { return takePay(peer); });
    for (const DrumTowerTaskConfig& row : DrumTowerTaskConfig::rows()) {
        if (isWeekEnd()) left.take("扫荡宝箱", [&] { return openBox(weekOf(peer), &row); });
    }
});

// "war_tower 12" sets the number of floors that the player has passed this week.
const Command floors("war_tower", [](Peer& peer, int count) {
    weekOf(peer).floor = std::clamp(count, 0, static_cast<int>(DrumTowerConfig::rows().size()));
});

}  // namespace
