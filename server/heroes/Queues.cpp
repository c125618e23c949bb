/*
 * Keeps six saved records per lord, each with a name and a list of hero uids, and decides which of
 * them he may use. Every request goes through queueOf, which checks the index and writes it into
 * the record, and then through isOpen, which reads that index back. Buying needs a queue that is
 * still closed, editing one that is open.
 */
#include <algorithm>
#include <array>

#include "Tables.h"
#include "account/Login.h"
#include "contests/Tier.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "shared/heroes/HeroListTables.h"

// The hero queues (武将队列), in which the player groups his heroes.

namespace {

constexpr int kQueues = 6;

struct Queue {
    bool isBought = false;
    msg::msgcardqueue record;
    FIELDS(isBought, record);
};
struct Queues {
    std::array<Queue, kQueues> all;
    SAVED_AS("Queues", all);
};
Queue* queueOf(Peer& peer, int index) {
    auto& queues = peer.role().state<Queues>().all;
    if (index < 1 || index > kQueues) return nullptr;
    Queue& queue = queues[static_cast<size_t>(index - 1)];
    // A new record has index 0, and isOpen finds the config row by this field, so it must be set
    // before the queue is handed out.
    queue.record.set_index(index);
    return &queue;
}

// One of the three is enough: the purchase, the lord's level or his tier.
bool isOpen(Peer& peer, const Queue& queue) {
    const auto row = HeroListConfig::find(queue.record.index());
    return queue.isBought || attrOf(peer, PlayerAttr::level) >= row->role_level || tierOf(peer).now >= row->rank_level;
}

void sendQueues(Peer& peer) {
    msg::msgs10208 push;
    for (int index = 1; index <= kQueues; ++index) {
        const Queue& queue = *queueOf(peer, index);
        if (isOpen(peer, queue)) *push.add_queue_list() = queue.record;
    }
    peer.send(push);
}

const RoleRule login(sendQueues);
const Rule all([](Peer& peer, const msg::msgc10208&) { sendQueues(peer); });

const Rule open([](Peer& peer, const msg::msgc10206& request, msg::msgs10206&) {
    Queue* queue = queueOf(peer, request.index());
    if (!queue || isOpen(peer, *queue)) refuse(kConditionNotMet);
    const int64_t price = HeroListConfig::find(request.index())->cost;
    refuseIf(spend(peer, {{Item::diamond, price}}));
    // Set after the payment, so that a refused one doesn't open the queue.
    queue->isBought = true;
});

const Rule edit([](Peer& peer, const msg::msgc10207& request, msg::msgs10207& reply) {
    Queue* queue = queueOf(peer, request.index());
    if (!queue || !isOpen(peer, *queue)) refuse(kConditionNotMet);
    // An empty list passes both checks and clears the queue.
    const bool areOwned = std::ranges::all_of(request.card_id(), [&](int64_t uid) { return findHero(peer, uid); });
    if (!areOwned || request.card_id_size() > heroesOf(peer).size()) refuse(kNoHero);
    checkOwnName(request.name());
    queue->record.set_name(request.name());
    *queue->record.mutable_card_id() = request.card_id();
    *reply.mutable_queue() = queue->record;
});

}  // namespace
