#include "Depot.h"

#include <algorithm>
#include <map>

#include "client/Player/PlayerAttr.h"
#include "proto/Bag.pb.h"
#include "proto/Hero2.pb.h"

// The bag: selling, using, putting together and taking apart. What changes is pushed before the reply.

namespace {

enum ErrorCode {
    kInvalid = 10601
};
constexpr int kGoldMoney = 8, kGold = 101, kPriceOfAll = 50, kSpirit = 260;

struct Bag {
    std::map<int64_t, msg::msgbagitem> items;
    int64_t nextUid = 1000;
    int equipReborns = 0, fabaoReborns = 0;
};

Bag& bagOf(Peer& peer) {
    Bag& bag = peer.role().state<Bag>();
    if (bag.items.empty()) {
        for (const auto& message : readMessages("bag")) {
            for (const auto& item : static_cast<const msg::msgs10600&>(*message).bag_item_list())
                bag.items[item.id()] = item;
        }
    }
    return bag;
}

// Collects what changes and tells the player.
class Change {
public:
    explicit Change(Peer& peer) : m_peer(peer), m_bag(bagOf(peer)) {}
    // What changed comes first.
    void answer(const google::protobuf::Message& reply) {
        if (m_push.bag_item_list_size() > 0) m_peer.send(m_push);
        m_peer.send(reply);
    }
    // False when there is less.
    bool take(int64_t uid, int64_t count) {
        const auto item = m_bag.items.find(uid);
        if (count < 1 || item == m_bag.items.end() || item->second.num() < count) return false;
        item->second.set_num(item->second.num() - count);
        *m_push.add_bag_item_list() = item->second;
        if (item->second.num() == 0) m_bag.items.erase(item);
        return true;
    }
    void give(int typeId, int64_t count) {
        constexpr int kFirstCopy = 10000;  // heroes, equipment and the like do not stack
        for (auto& [uid, item] : m_bag.items) {
            if (item.type_id() != typeId || typeId >= kFirstCopy) continue;
            item.set_num(item.num() + count);
            *m_push.add_bag_item_list() = item;
            return;
        }
        msg::msgbagitem& item = m_bag.items[m_bag.nextUid];
        item.set_id(m_bag.nextUid++);
        item.set_type_id(typeId);
        item.set_num(count);
        *m_push.add_bag_item_list() = item;
    }
    void reset(int64_t uid) {
        msg::msgbagitem& item = m_bag.items[uid];
        item.clear_strength_level();
        item.clear_level();
        item.clear_wash_attribute();
        item.clear_msg_magic_weapon_info();
        *m_push.add_bag_item_list() = item;
    }

private:
    Peer& m_peer;
    Bag& m_bag;
    msg::msgs10601 m_push;
};

void giveGold(Peer& peer, int64_t count) {
    auto& info = peer.role().info;
    info.set_gold(info.gold() + count);
    msg::msgs10201 push;
    push.add_type(static_cast<int>(PlayerAttr::gold));
    push.add_value(info.gold());
    peer.send(push);
}

const RoleRule whole([](Peer& peer) {
    msg::msgs10600 push;
    for (const auto& [uid, item] : bagOf(peer).items) *push.add_bag_item_list() = item;
    peer.send(push);
});

const Rule<msg::msgc10602> sell([](Peer& peer, const msg::msgc10602& request) {
    msg::msgs10602 reply;
    Change change(peer);
    if (change.take(request.id(), request.num())) {
        giveGold(peer, kPriceOfAll * request.num());
        reply.add_money_type(kGoldMoney);
        reply.add_money_num(kPriceOfAll * request.num());
    } else {
        reply.set_err_code(kInvalid);
    }
    change.answer(reply);
});

const Rule<msg::msgc10603> use([](Peer& peer, const msg::msgc10603& request) {
    constexpr int kStone = 1002;
    msg::msgs10603 reply;
    Change change(peer);
    if (change.take(request.id(), request.num())) {
        const int got = request.type_id() > 0 ? request.type_id() : kStone;
        const int64_t count = request.num() * (got == kStone ? 10 : 1);
        change.give(got, count);
        reply.add_get_item_id(got);
        reply.add_get_item_num(count);
    } else {
        reply.set_err_code(kInvalid);
    }
    change.answer(reply);
});

const Rule<msg::msgc10604> synthesize([](Peer& peer, const msg::msgc10604& request) {
    struct Recipe {
        int made;
        int64_t cost;
    };
    const std::map<int, Recipe> recipes{{20001, {10001, 30}}, {20101, {30001, 10}}, {20201, {1001, 5}}};
    msg::msgs10604 reply;
    const auto recipe = recipes.find(request.target_id());
    int64_t uid = 0;
    for (const auto& [id, item] : bagOf(peer).items) {
        if (item.type_id() == request.target_id()) uid = id;
    }
    Change change(peer);
    if (recipe != recipes.end() && request.use_num() % recipe->second.cost == 0 &&
        change.take(uid, request.use_num())) {
        const int64_t count = request.use_num() / recipe->second.cost;
        change.give(recipe->second.made, count);
        auto& made = *reply.add_get_item();
        made.set_id(recipe->second.made);
        made.set_num(static_cast<int>(count));
    } else {
        reply.set_err_code(kInvalid);
    }
    change.answer(reply);
});

const Rule<msg::msgc10606> resolveMany([](Peer& peer, const msg::msgc10606& request) {
    msg::msgs10606 reply;
    int64_t gold = 0;
    Change change(peer);
    for (int i = 0; i < std::min(request.item_id_size(), request.item_count_size()); ++i) {
        if (change.take(request.item_id(i), request.item_count(i))) gold += kPriceOfAll * request.item_count(i);
    }
    giveGold(peer, gold);
    auto& reward = *reply.add_reward_list();
    reward.set_id(kGold);
    reward.set_num(static_cast<int>(gold));
    change.answer(reply);
});

const Rule<msg::msgc10442> recycleOne([](Peer& peer, const msg::msgc10442& request) {
    constexpr int kEquipReborn = 1, kFabaoReborn = 2;
    msg::msgs10442 reply;
    reply.set_type(request.type());
    Bag& bag = bagOf(peer);
    Change change(peer);
    if (!bag.items.contains(request.item_id())) {
        reply.set_err_code(kInvalid);
    } else if (request.type() == kEquipReborn || request.type() == kFabaoReborn) {
        ++(request.type() == kEquipReborn ? bag.equipReborns : bag.fabaoReborns);
        change.reset(request.item_id());
    } else {
        change.take(request.item_id(), 1);
        change.give(kSpirit, 20);
        auto& reward = *reply.add_reward_list();
        reward.set_id(kSpirit);
        reward.set_num(20);
    }
    reply.set_equip_reborn_num(bag.equipReborns);
    reply.set_jewelry_reborn_num(bag.fabaoReborns);
    change.answer(reply);
});

}  // namespace

void wearItem(Peer& peer, int64_t itemUid, int64_t heroUid) {
    Bag& bag = bagOf(peer);
    const auto item = bag.items.find(itemUid);
    if (item == bag.items.end()) return;
    item->second.set_equip_card_id(heroUid);
    msg::msgs10601 push;
    *push.add_bag_item_list() = item->second;
    peer.send(push);
}
