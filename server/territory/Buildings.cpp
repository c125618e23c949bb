#include <algorithm>

#include "Commands.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "account/Vip.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "items/Items.h"
#include "proto/Building.pb.h"
#include "proto/herotype.pb.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroWorth.h"
#include "shared/territory/TerrTables.h"
#include "shared/territory/TerrTypes.h"
#include "territory/Buildings.h"

// The buildings of the territory (封地). Upgrades take time, and some buildings produce items, also while the player is
// offline.

namespace {

constexpr int kMinute = 60, kDay = 86400;
constexpr int kHall = 1;  // row of TerrBuildTypeConfig

Found<TerrBuildConfig> levelOf(const msg::msglandbuild& building, int more = 0) {
    return TerrBuildConfig::of(building.id(), building.level() + more);
}

// Returns the queue that each lord has from the start.
msg::msgbuildingqueue firstQueue() {
    msg::msgbuildingqueue queue;
    queue.set_index(1);
    queue.set_start_time(-1);
    queue.set_end_time(-1);
    return queue;
}

// True if the building can get its next level. If the tables lack this level, the building waits, but its queue is
// free.
bool isFinished(const msg::msglandbuild& building) {
    return building.state() != 0 && building.end_time() <= now() && levelOf(building, 1);
}

struct Territory {
    std::vector<msg::msglandbuild> buildings;
    std::map<int, msg::msgbuildingqueue> queues{{1, firstQueue()}};
    std::map<int, int> builds;  // queue -> the building that is or was upgraded in it; 0 or missing: none
    // Server time in seconds: when the player was last online, and when he came back after his last absence of at least
    // 10 minutes.
    int64_t lastSeen = 0, returned = 0;
    int buyLimit = 0;  // hours that the player has added to the time limit of the offline income

    msg::msglandbuild* find(int id) { return findIn(buildings, id, &msg::msglandbuild::id); }
    msg::msgbuildingqueue record(int queue) {
        msg::msgbuildingqueue whole = queues[queue];
        if (const auto* building = find(builds[queue]); building && building->state() != 0)
            *whole.add_building_list() = *building;
        return whole;
    }
    int hallLevel() { return mustExist(find(TerrBuildTypeConfig::find(kHall)->id)).level(); }
    // Opens the buildings for which the hall has the necessary level. A building with level 0 isn't open yet, and the
    // client isn't told about it.
    void openBuildings() {
        const int hall = hallLevel();
        for (msg::msglandbuild& building : buildings) {
            const auto first = building.level() == 0 ? levelOf(building, 1) : nullptr;
            if (!first || hall < first->upcondition.at(0).second) continue;
            building.set_level(1);
            building.set_last_auto_time(now());
        }
    }
    int queueOf(int building) const {
        for (const auto& [queue, id] : builds) {
            if (id == building) return queue;
        }
        return 0;
    }
    SAVED_AS("Territory", buildings, queues, builds, lastSeen, returned, buyLimit);
    void fitTables() {
        buildings = knownIds<TerrBuildTypeConfig>(buildings);
        for (msg::msglandbuild& building : buildings) {
            while (building.level() > 0 && !levelOf(building)) building.set_level(building.level() - 1);
        }
    }
};

Territory& territoryOf(Peer& peer) {
    auto& territory = peer.role().state<Territory>();
    const auto [hall, others] = peer.role().isNewcomer ? std::pair(1, 0) : std::pair(5, 3);
    const size_t known = territory.buildings.size();
    for (const TerrBuildTypeConfig& type : TerrBuildTypeConfig::rows()) {
        if (type.build_type >= TerrBuildType::kFirstEntry || territory.find(type.id)) continue;
        msg::msglandbuild building;
        building.set_id(type.id);
        building.set_type(static_cast<int>(type.build_type));
        building.set_index(type.index);
        building.set_level(type.id == kHall ? hall : others);
        building.set_last_auto_time(now() - 10 * kMinute);
        territory.buildings.push_back(building);
    }
    if (territory.buildings.size() > known) territory.openBuildings();
    return territory;
}

// Returns the seconds of absence after which the buildings stop producing until the player comes back.
int64_t longestAbsence(Peer& peer) {
    return static_cast<int64_t>(privilegeOf(peer, Privilege::kTerrOfflineLimit)) +
           int64_t(territoryOf(peer).buyLimit) * kTerrOfflineTimeBuyOnce;
}

void finish(Peer& peer, msg::msglandbuild& building) {
    building.set_level(building.level() + 1);
    if (building.id() == kHall) territoryOf(peer).openBuildings();
    countMission(peer, ProgressType::kBuildingRaised, building.id(), building.level());
    countMission(peer, ProgressType::kBuildingWork);
    building.set_state(0);
    building.set_start_time(0);
    building.set_end_time(0);
}

// Returns the item and the amount that the building has produced since its last_auto_time.
std::pair<int, int64_t> yieldOf(Peer& peer, const msg::msglandbuild& building, int64_t until = now()) {
    const auto row = levelOf(building);
    if (!row || row->build_num.empty()) return {};
    const int64_t began = building.last_auto_time(), back = std::max(began, territoryOf(peer).returned);
    const int64_t seconds = std::min(back - began, longestAbsence(peer)) + until - back;
    return {row->build_num[0].first, row->build_num[0].second * (seconds / kMinute)};
}

// Stores what the building has produced until this time. Its later products are counted separately.
void storeYield(Peer& peer, msg::msglandbuild& building, int64_t until) {
    if (building.last_auto_time() >= until) return;
    if (const auto [item, count] = yieldOf(peer, building, until); count > 0) {
        building.add_reward_item_id(item);
        building.add_reward_item_num(count);
    }
    building.set_last_auto_time(until);
}

int64_t priceOf(Peer& peer, int64_t seconds) {
    return TerrFormula::kBuildAccSkipCost(seconds - static_cast<int64_t>(privilegeOf(peer, Privilege::kBuildTime)));
}

msg::msglandbuild& buildingOf(Peer& peer, int id) {
    msg::msglandbuild* building = territoryOf(peer).find(id);
    if (!building) refuse(kConditionNotMet);
    return *building;
}

// Takes the price of the next level and, with `isAtOnce`, the diamonds for finishing it immediately.
void payLevel(Peer& peer, const msg::msglandbuild& building, bool isAtOnce) {
    const auto next = levelOf(building, 1);
    const int max = TerrBuildTypeConfig::find(building.id())->max_level;
    if (!next || building.level() >= max || building.state() != 0) refuse(kConditionNotMet);
    const int needed = next->upcondition.at(0).second;
    if ((building.id() == kHall ? peer.role().info.level() : territoryOf(peer).hallLevel()) < needed)
        refuse(kConditionNotMet);
    ItemCounts costs = next->upcost;
    if (isAtOnce) costs.emplace_back(Item::diamond, priceOf(peer, next->uptime));
    refuseIf(spend(peer, costs));
}

void tell(Peer& peer) {
    Territory& territory = territoryOf(peer);
    msg::msgs11500 all;
    for (const auto& building : territory.buildings) {
        if (building.level() > 0) *all.add_building_list() = building;
    }
    for (const auto& [queue, record] : territory.queues) *all.add_queue_list() = territory.record(queue);
    all.set_buy_limit(territory.buyLimit);
    peer.send(all);
}

const RoleRule territoryUpdates(
    [](Peer& peer) {
        Territory& territory = territoryOf(peer);
        for (auto& building : territory.buildings) {
            if (isFinished(building)) finish(peer, building);
        }
        const bool wasAway = territory.lastSeen > 0 && now() - territory.lastSeen >= 10 * kMinute;
        // If a record contains a stored amount, the client shows only this. So after a short absence, it must be the
        // whole amount. After a long one, the client shows the income of the absence separately.
        for (auto& building : territory.buildings) {
            if (wasAway || building.reward_item_num_size() > 0)
                storeYield(peer, building, wasAway ? territory.lastSeen : now());
        }
        if (wasAway) territory.returned = now();
        tell(peer);
        if (wasAway) {
            msg::msgs11517 income;
            for (const auto& building : territory.buildings) {
                const auto [item, count] = yieldOf(peer, building);
                if (count <= 0) continue;
                auto& entry = *income.add_reward();
                entry.set_id(building.id());
                entry.set_type(building.type());
                entry.set_index(building.index());
                entry.add_item_id(item);
                entry.add_item_num(count);
            }
            peer.send(income);
        }
        territory.lastSeen = now();
    },
    [](Peer& peer) {
        Territory& territory = territoryOf(peer);
        territory.lastSeen = now();
        for (auto& building : territory.buildings) {
            if (!isFinished(building)) continue;
            finish(peer, building);
            msg::msgs11506 push;
            *push.mutable_building() = building;
            *push.mutable_queue() = territory.record(territory.queueOf(building.id()));
            peer.send(push);
        }
    });

const Rule upgrade([](Peer& peer, const msg::msgc11501& request, msg::msgs11501& reply) {
    Territory& territory = territoryOf(peer);
    msg::msglandbuild& building = buildingOf(peer, request.id());
    int free = 0;
    for (const auto& [queue, record] : territory.queues) {
        const auto* other = territory.find(territory.builds[queue]);
        const bool isOpen = record.end_time() < 0 || record.end_time() > now();
        if (free == 0 && isOpen && (!other || other->state() == 0 || other->end_time() <= now())) free = queue;
    }
    if (free == 0) refuse(kConditionNotMet);
    payLevel(peer, building, false);
    building.set_state(static_cast<int>(TerrObjectState::kUpdating));
    building.set_start_time(now());
    building.set_end_time(now() + levelOf(building, 1)->uptime);
    std::erase_if(territory.builds, [&](const auto& entry) { return entry.second == building.id(); });
    territory.builds[free] = building.id();
    *reply.mutable_queue() = territory.record(free);
});

// If the player pays for finishing an upgrade, the client sends this request twice. The second time, the building is
// already finished.
const Rule speedUp([](Peer& peer, const msg::msgc11502& request, msg::msgs11502& reply) {
    Territory& territory = territoryOf(peer);
    msg::msglandbuild& building = buildingOf(peer, valueIn(territory.builds, request.queue()));
    if (building.state() != 0) {
        if (!levelOf(building, 1)) refuse(kConditionNotMet);
        refuseIf(spend(peer, {{Item::diamond, priceOf(peer, building.end_time() - now())}}));
        finish(peer, building);
    }
    *reply.mutable_building() = building;
    *reply.mutable_queue() = territory.record(request.queue());
});

const Rule upgradeNow([](Peer& peer, const msg::msgc11524& request, msg::msgs11524& reply) {
    msg::msglandbuild& building = buildingOf(peer, request.id());
    payLevel(peer, building, true);
    finish(peer, building);
    *reply.mutable_building() = building;
});

void openQueue(Territory& territory, int index, int64_t until) {
    auto& queue = territory.queues[index];
    queue.set_index(index);
    queue.set_start_time(now());
    queue.set_end_time(until);
}

const Rule rent([](Peer& peer, const msg::msgc11503& request, msg::msgs11503& reply) {
    constexpr int kRented = 2;  // row of TerrBuildQueueConfig
    const TerrBuildQueueConfig& row = *TerrBuildQueueConfig::find(kRented);
    if (request.days() != 1 && request.days() != 7) refuse(kConditionNotMet);
    refuseIf(spend(peer, {{Item::diamond, request.days() == 7 ? row.seven_day : row.one_day}}));
    openQueue(territoryOf(peer), kRented, now() + request.days() * kDay);
    *reply.mutable_queue() = territoryOf(peer).record(kRented);
});

const Rule collect([](Peer& peer, const msg::msgc11507& request, msg::msgs11507& reply) {
    msg::msglandbuild& building = buildingOf(peer, request.id());
    auto [item, count] = yieldOf(peer, building);
    for (const int64_t earlier : building.reward_item_num()) count += earlier;
    building.clear_reward_item_id();
    building.clear_reward_item_num();
    building.set_last_auto_time(now());
    giveItems(peer, {{item, count}});
    reply.add_item_id(item);
    reply.add_item_num(count);
    *reply.mutable_building() = building;
});

const Rule raiseLimit([](Peer& peer, const msg::msgc11521&, msg::msgs11521&) {
    if (territoryOf(peer).buyLimit >= kTerrOfflineTimeLimitBuyTimesLimit) refuse(kConditionNotMet);
    ++territoryOf(peer).buyLimit;
});

// The drill ground (校场) strengthens all heroes, and barracks strengthen the heroes who lead their troop type.
const HeroBonus grounds([](Peer& peer, const msg::msghero&, FightHero& hero) {
    const auto troop = ArmConfig::of(hero.forceType, 1);
    for (const msg::msglandbuild& building : territoryOf(peer).buildings) {
        const auto type = static_cast<TerrBuildType>(building.type());
        const bool isHis = type == TerrBuildType::kBingYing && building.index() == hero.forceType && troop &&
                           building.level() >= troop->barracks_level;
        if (building.level() > 0 && (isHis || type == TerrBuildType::kJiaoChang))
            hero.add(HeroWorth::ofBuilding(*levelOf(building)));
    }
});

// A command for developers: sets the level of a building.
const Command built("building", [](Peer& peer, int id, int level) {
    msg::msglandbuild* building = territoryOf(peer).find(id);
    if (!building || !TerrBuildConfig::of(id, level)) refuse(kNoCommand);
    building->set_level(level);
    tell(peer);
});

}  // namespace

int buildingLevel(Peer& peer, TerrBuildType type, int index) {
    int level = 0;
    for (const auto& building : territoryOf(peer).buildings) {
        if (building.type() == static_cast<int>(type) && (index == 0 || building.index() == index))
            level = std::max(level, building.level());
    }
    return level;
}

void openBuildQueue(Peer& peer, int queue, int64_t until) {
    openQueue(territoryOf(peer), queue, until);
    tell(peer);
}
