/*
 * Runs a lord's patrol queues, from sending a hero out to paying out what he found. A queue is
 * idle while its card_id is 0: `begin` fills it after taking the price, `finds` adds the items
 * that have fallen due, and `claim` pays them out and empties it. Until then the items wait in the
 * queue and not in the bag. A queue whose condition isn't met has to be bought with `unlock`.
 */
#include <algorithm>
#include <map>

#include "Tables.h"
#include "activities/Missions.h"
#include "contests/Tier.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "platform/Random.h"
#include "proto/Building.pb.h"
#include "shared/items/ItemConfig.h"
#include "shared/territory/TerrPatrolConfig.h"
#include "territory/Buildings.h"

// Patrols (巡逻): a hero finds items, and each of them comes with a short text. A more expensive patrol finds more in
// the same time.

namespace {

constexpr int kCannotGo = 11504, kNotBack = 11509, kHour = 3600;

struct Patrols {
    std::map<int, msg::msgshogunbuilding> queues;
    SAVED_AS("Patrols", queues);
    // Brings saved queues into line with the tables. The code below uses the rows of a queue's
    // index and reward level without a null check, so both have to exist. Idle queues have no
    // level to adjust.
    void fitTables() {
        for (const TerrPatrolConfig& row : TerrPatrolConfig::rows()) queues[row.id].set_index(row.id);
        queues = knownIds<TerrPatrolConfig>(queues);
        for (auto& [id, queue] : queues) {
            if (queue.card_id() != 0) queue.set_reward_level(nearestId<TerrPatrolTypeConfig>(queue.reward_level()));
        }
    }
};
Patrols& patrolsOf(Peer& peer) { return peer.role().state<Patrols>(); }

void tell(Peer& peer) {
    msg::msgs11508 list;
    for (const auto& [id, queue] : patrolsOf(peer).queues) *list.add_queue_list() = queue;
    peer.send(list);
}

bool isOpen(Peer& peer, const msg::msgshogunbuilding& queue) {
    const auto row = TerrPatrolConfig::find(queue.index());
    // A bought queue stays open whatever its condition says. Otherwise the first condition alone
    // decides, by the highest tier or by the highest level of the building.
    if (queue.buy_time() > 0 || row->upcondition.empty()) return true;
    const auto [kind, needed] = row->upcondition.front();
    const int reached =
        kind == TerrConditionType::kRankLev ? tierOf(peer).highest : buildingLevel(peer, TerrBuildType::kJiangJunFu);
    return reached >= needed;
}

// item_id and item_num are parallel lists, so both grow together. A second find of 5 units of an
// item already listed makes its entry 10 and adds no new one.
void addItem(msg::msgshogunbuilding& queue, int itemId, int64_t count) {
    for (int i = 0; i < queue.item_id_size(); ++i) {
        if (queue.item_id(i) == itemId) return queue.set_item_num(i, queue.item_num(i) + count);
    }
    queue.add_item_id(itemId);
    queue.add_item_num(count);
}

void find(Peer& peer, msg::msgshogunbuilding& queue) {
    const auto row = TerrPatrolConfig::find(queue.index());
    const msg::msghero* hero = findHero(peer, queue.card_id());
    const std::string name = hero ? ItemConfig::find(hero->type_id())->name : "";
    constexpr const char* kStories[] = {"在城东击退山贼，缴获", "护送商队，获赠", "于驿站拾得", "巡至渭水，百姓献上"};
    int itemId = randomOf(row->prop_type);
    // One find in four becomes a piece of the hero himself. This precedes the choice of the count,
    // which depends on the final item.
    if (hero && randomBetween(1, 4) == 1) itemId = pieceOf(static_cast<int>(hero->type_id()));
    constexpr int kStones = 151, kBooks = 112;  // rows of ItemConfig
    const int64_t count = itemId == Item::gold ? 5000 : itemId == kStones ? 5 : itemId == kBooks ? 4 : 1;
    addItem(queue, itemId, count);
    queue.add_info("<A1>" + name + "<A0> " + kStories[randomBetween(0, 3)] + ItemConfig::find(itemId)->name + "×" +
                   std::to_string(count));
    queue.add_info_time(queue.last_reward_time());
}

const RoleRule finds(nullptr, [](Peer& peer) {
    bool hasNews = false;
    for (auto& [id, queue] : patrolsOf(peer).queues) {
        if (queue.card_id() == 0) continue;
        const int64_t interval = TerrPatrolTypeConfig::find(queue.reward_level())->time;
        // Catches up on all finds that are due, however long ago the last check was, but never
        // beyond the end of the patrol. With an interval of 1500 seconds and a patrol of 3600,
        // finds come at 1500 and 3000; the last 600 seconds bring nothing.
        while (queue.last_reward_time() + interval <= std::min(now(), queue.end_time())) {
            // Advanced before find(), which stamps its text with this time.
            queue.set_last_reward_time(queue.last_reward_time() + interval);
            find(peer, queue);
            hasNews = true;
        }
    }
    if (hasNews) tell(peer);
});
const Rule asked([](Peer& peer, const msg::msgc11508&) { tell(peer); });

const Rule begin([](Peer& peer, const msg::msgc11504& request) {
    auto& queues = patrolsOf(peer).queues;
    const auto queue = queues.find(request.index());
    const auto duration = TerrPatrolTimeConfig::find(request.type());
    const auto type = TerrPatrolTypeConfig::find(request.reward_level());
    // A hero stays out until his patrol is claimed, even if it has already ended. A request with
    // card_id 0 matches an idle queue and is thus refused too.
    const bool isOut =
        std::ranges::any_of(queues, [&](const auto& entry) { return entry.second.card_id() == request.card_id(); });
    if (queue == queues.end() || queue->second.card_id() != 0 || isOut || !duration || !type ||
        !findHero(peer, request.card_id()) || !isOpen(peer, queue->second))
        refuse(kCannotGo);
    // Paid after all the checks and before the queue changes, so a refusal leaves both as they
    // were.
    refuseIf(spend(peer, {{Item::diamond, type->cost}}));
    msg::msgshogunbuilding& patrol = queue->second;
    patrol.set_card_id(request.card_id());
    patrol.set_type(request.type());
    patrol.set_reward_level(request.reward_level());
    patrol.set_start_time(now());
    // The cast follows the multiplication, so that half an hour would give 1800 seconds instead of
    // 0.
    patrol.set_end_time(now() + static_cast<int64_t>(duration->patrol_time * kHour));
    patrol.set_last_reward_time(now());
    msg::msgs11504 reply;
    reply.set_card_id(request.card_id());
    reply.set_index(request.index());
    reply.set_type(request.type());
    reply.set_reward_level(request.reward_level());
    peer.send(reply);
    countMission(peer, ProgressType::kPatrolSent);
});

const Rule claim([](Peer& peer, const msg::msgc11509& request, msg::msgs11509&) {
    auto& queues = patrolsOf(peer).queues;
    const auto queue = queues.find(request.index());
    if (queue == queues.end() || queue->second.card_id() == 0 || queue->second.end_time() > now()) refuse(kNotBack);
    msg::msgshogunbuilding& patrol = queue->second;
    ItemCounts found;
    for (int i = 0; i < patrol.item_id_size(); ++i) found.emplace_back(patrol.item_id(i), patrol.item_num(i));
    giveItems(peer, found);
    const int bought = patrol.buy_time();
    // Clears the hero, items and texts at once, which frees the queue. The index and the purchase
    // must outlive the patrol and are put back.
    patrol = {};
    patrol.set_index(request.index());
    patrol.set_buy_time(bought);
});

const Rule unlock([](Peer& peer, const msg::msgc11523& request, msg::msgs11523&) {
    auto& queues = patrolsOf(peer).queues;
    const auto queue = queues.find(request.index());
    // A queue that is already open is refused, so nobody pays for it twice.
    if (queue == queues.end() || isOpen(peer, queue->second)) refuse(kCannotGo);
    const auto row = TerrPatrolConfig::find(request.index());
    refuseIf(spend(peer, {{Item::diamond, row->cost}}));
    queue->second.set_buy_time(1);
});

}  // namespace
