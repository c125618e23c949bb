/*
 * Keeps six hero queues for each role, a queue being usable once it is bought or once the lord's
 * level or tier reaches the threshold of its row. Open queues are listed at login and on request;
 * buying a closed one costs diamonds, and editing an open one replaces its name and heroes. The
 * handlers get a queue through queueOf, which checks the index, and then ask isOpen.
 */
#include <algorithm>
#include <array>

#include "Heroes.h"
#include "Items.h"
#include "Tables.h"
#include "Tier.h"

// The rows into which the lord puts his heroes.

namespace {

constexpr int kQueues = 6, kClosed = 11501, kNoHero = 10401;

struct Queue {
    bool isBought = false;
    msg::msgcardqueue record;
};
Queue* queueOf(Peer& peer, int index) {
    auto& queues = peer.role().state<std::array<Queue, kQueues>>();
    // The client counts from 1, so index 1 is queues[0] and 6 is queues[5]; 0 and 7 give null,
    // which both handlers refuse as kClosed.
    if (index < 1 || index > kQueues) return nullptr;
    Queue& queue = queues[static_cast<size_t>(index - 1)];
    // Set on each access because isOpen finds its row by record.index(), which a fresh record
    // doesn't carry yet.
    queue.record.set_index(index);
    return &queue;
}

bool isOpen(Peer& peer, const Queue& queue) {
    const nlohmann::json row = rowOf("HeroListConfig", "List_Num", queue.record.index());
    // One of the three is enough. The tier counts as it is now, so a queue opened by tier alone
    // closes again after a fall, while a bought one stays.
    return queue.isBought || attrOf(peer, PlayerAttr::level) >= row["role_level"] ||
           tierOf(peer).now >= row["rank_level"];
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
const Rule<msg::msgc10208> all([](Peer& peer, const msg::msgc10208&) { sendQueues(peer); });

const Rule<msg::msgc10206> open([](Peer& peer, const msg::msgc10206& request) {
    Queue* queue = queueOf(peer, request.index());
    // A queue that is open already is refused too, so nobody pays for what his level gives him.
    if (!queue || isOpen(peer, *queue)) return refuse<msg::msgs10206>(peer, kClosed);
    const int64_t price = rowOf("HeroListConfig", "List_Num", request.index())["cost"];
    if (const int error = spend(peer, {{Item::diamond, price}})) return refuse<msg::msgs10206>(peer, error);
    queue->isBought = true;
    msg::msgs10206 reply;
    reply.set_index(request.index());
    peer.send(reply);
});

const Rule<msg::msgc10207> edit([](Peer& peer, const msg::msgc10207& request) {
    Queue* queue = queueOf(peer, request.index());
    if (!queue || !isOpen(peer, *queue)) return refuse<msg::msgs10207>(peer, kClosed);
    // An empty list passes, since all_of holds for nothing; that is how a queue is cleared.
    const bool areOwned = std::ranges::all_of(request.card_id(), [&](int64_t uid) { return findHero(peer, uid); });
    if (!areOwned) return refuse<msg::msgs10207>(peer, kNoHero);
    queue->record.set_name(request.name());
    *queue->record.mutable_card_id() = request.card_id();
    msg::msgs10207 reply;
    *reply.mutable_queue() = queue->record;
    peer.send(reply);
});

}  // namespace
