#include "Depot.h"

#include <algorithm>
#include <map>

#include "Hero.h"
#include "Money.h"
#include "Tables.h"
#include "proto/Bag.pb.h"
#include "proto/Shop.pb.h"
#include "proto/Tactics.pb.h"
#include "proto/hero2.pb.h"

// The bag: selling, using, putting together and taking apart. What changes is pushed before the reply.

namespace {

enum ErrorCode {
    kInvalid = 10601
};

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
    void tell() {
        if (m_push.bag_item_list_size() > 0) m_peer.send(m_push);
    }
    // What changed comes first.
    void answer(const google::protobuf::Message& reply) {
        tell();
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
    // Currencies go to the purse, heroes to the others.
    void give(int typeId, int64_t count) {
        constexpr int kHeroCard = 5;
        if (giveMoney(typeId, count) || count < 1) return;
        const nlohmann::json row = rowOf("ItemConfig", "id", typeId);
        if (!row.is_null() && row["itype"] == kHeroCard) return addHero(m_peer, typeId);
        // Equipment and the like do not stack.
        const bool stacks = typeId < 10000 || isHeroPiece(typeId);
        for (auto& [uid, item] : m_bag.items) {
            if (item.type_id() != typeId || !stacks) continue;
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
    bool raiseTactics(int64_t uid) {
        const auto item = m_bag.items.find(uid);
        if (item == m_bag.items.end()) return false;
        const auto next = item->second.type_id() + 1;  // a row for each star
        if (rowOf("TacticsConfig", "id", static_cast<int>(next)).is_null()) return false;
        item->second.set_type_id(next);
        *m_push.add_bag_item_list() = item->second;
        return true;
    }
    void reset(int64_t uid) {
        msg::msgbagitem& item = m_bag.items[uid];
        item.clear_strength_level();
        item.clear_level();
        item.clear_wash_attribute();
        item.clear_msg_magic_weapon_info();
        *m_push.add_bag_item_list() = item;
    }

    // What a column of the client's tables gives back, so many times.
    void giveBack(const std::string& table, int id, const char* column, int64_t times = 1) {
        const nlohmann::json row = rowOf(table, "id", id);
        if (row.is_null()) return;
        for (const auto& pair : row[column]) give(pair[0], pair[1].get<int64_t>() * times);
    }

private:
    bool giveMoney(int typeId, int64_t count) {
        struct Currency {
            PlayerAttr attr;
            const char* field;
        };
        const std::map<int, Currency> currencies{{101, {PlayerAttr::gold, "gold"}},
                                                 {102, {PlayerAttr::diamond, "diamond"}},
                                                 {105, {PlayerAttr::reserveExp, "reserveExp"}},
                                                 {107, {PlayerAttr::zhangong, "zhangong"}},
                                                 {110, {PlayerAttr::soul, "soul"}},
                                                 {307, {PlayerAttr::equip_stone, "equip_stone"}}};
        const auto currency = currencies.find(typeId);
        if (currency == currencies.end()) return false;
        msg::msgs10200& info = m_peer.role().info;
        const auto* field = info.GetDescriptor()->FindFieldByName(currency->second.field);
        const int64_t sum = info.GetReflection()->GetInt64(info, field) + count;
        info.GetReflection()->SetInt64(&info, field, sum);
        pushAttrs(m_peer, {{currency->second.attr, sum}});
        return true;
    }
    Peer& m_peer;
    Bag& m_bag;
    msg::msgs10601 m_push;
};

// What the item is sold for: a currency and its price.
std::pair<int, int64_t> priceOf(int typeId) {
    const nlohmann::json row = rowOf("ItemConfig", "id", typeId);
    return row.is_null() ? std::pair<int, int64_t>() : std::pair<int, int64_t>(row["mtype"], row["price"]);
}

int typeOf(Peer& peer, int64_t uid) {
    const auto& items = bagOf(peer).items;
    const auto item = items.find(uid);
    return item == items.end() ? 0 : static_cast<int>(item->second.type_id());
}

int64_t uidOf(Peer& peer, int typeId) {
    for (const auto& [uid, item] : bagOf(peer).items) {
        if (item.type_id() == typeId) return uid;
    }
    return 0;
}

const RoleRule whole([](Peer& peer) {
    msg::msgs10600 push;
    for (const auto& [uid, item] : bagOf(peer).items) *push.add_bag_item_list() = item;
    peer.send(push);
    sendHeroes(peer);
});

const Rule<msg::msgc10602> sell([](Peer& peer, const msg::msgc10602& request) {
    const std::map<int, int> moneyTypes{{101, 8}, {102, 10}, {107, 12}, {110, 13}};
    msg::msgs10602 reply;
    Change change(peer);
    const auto [currency, price] = priceOf(typeOf(peer, request.id()));
    if (moneyTypes.contains(currency) && change.take(request.id(), request.num())) {
        change.give(currency, price * request.num());
        reply.add_money_type(moneyTypes.at(currency));
        reply.add_money_num(price * request.num());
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

// A stratagem from the bag, or bought for that.
const Rule<msg::msgc11303> usePlan([](Peer& peer, const msg::msgc11303& request) {
    msg::msgs11303 reply;
    Change change(peer);
    const nlohmann::json plan = rowOf("PlanShopConfig", "id", request.index());
    const int itemId = plan.is_null() ? 0 : plan["item_id"].get<int>();
    if (request.gold() > 0) {
        if (!pay(peer, request.gold())) reply.set_err_code(kDiamondLack);
        pushAttrs(peer, {{PlayerAttr::diamond, peer.role().info.diamond()}});
    } else if (!change.take(uidOf(peer, itemId), request.item_num())) {
        reply.set_err_code(kInvalid);
    }
    reply.set_item_id(itemId);
    reply.set_item_num(request.item_num());
    change.answer(reply);
});

const Rule<msg::msgc10604> synthesize([](Peer& peer, const msg::msgc10604& request) {
    msg::msgs10604 reply;
    const nlohmann::json recipe = rowOf("TargetConfig", "id", request.target_id());
    Change change(peer);
    const int64_t cost = recipe.is_null() || recipe["need_item"].empty() ? 0 : recipe["need_item"][0][1].get<int64_t>();
    if (cost > 0 && request.use_num() % cost == 0 && change.take(uidOf(peer, request.target_id()), request.use_num())) {
        const auto count = static_cast<int>(request.use_num() / cost);
        const int made = recipe["target_item"][0][0];
        change.give(made, count);
        auto& item = *reply.add_get_item();
        item.set_id(made);
        item.set_num(count);
    } else {
        reply.set_err_code(kInvalid);
    }
    change.answer(reply);
});

// Taken apart, things give what their row says, or their price.
void resolve(Change& change, int typeId, int64_t count) {
    if (!rowOf("ItemReturnConfig", "id", typeId).is_null())
        return change.giveBack("ItemReturnConfig", typeId, "return_id", count);
    const auto [currency, price] = priceOf(typeId);
    change.give(currency, price * count);
}

const Rule<msg::msgc10606> resolveMany([](Peer& peer, const msg::msgc10606& request) {
    Change change(peer);
    for (int i = 0; i < std::min(request.item_id_size(), request.item_count_size()); ++i) {
        const int typeId = typeOf(peer, request.item_id(i));
        if (change.take(request.item_id(i), request.item_count(i))) resolve(change, typeId, request.item_count(i));
    }
    change.answer(msg::msgs10606());
});

// The price of a rebirth, by how many there were.
int64_t priceOfReborn(int id, int times) {
    const nlohmann::json row = rowOf("RecoveryConfig", "id", id);
    return row["price"][std::min<size_t>(static_cast<size_t>(times), row["price"].size()) - 1];
}

void giveGrowthBack(Change& change, const msg::msgbagitem& item) {
    const int typeId = static_cast<int>(item.type_id());
    const nlohmann::json equip = rowOf("EquipConfig", "id", typeId);
    if (!equip.is_null()) {
        const int place = equip["type"].get<int>() * 1000;
        if (item.strength_level() > 0)
            change.giveBack("EquipUpConfig", place + static_cast<int>(item.strength_level()), "return_item");
        if (item.level() > 0)
            change.giveBack("EquipLevelUpConfig", place + static_cast<int>(item.level()), "return_item");
        return;
    }
    const auto& grown = item.msg_magic_weapon_info();
    change.giveBack("MagicWeaponLevelConfig", typeId * 1000 + grown.level(), "return_item");
    change.giveBack("MagicWeaponRefineConfig", typeId * 1000 + grown.refine_level(), "return_item");
    change.giveBack("MagicWeaponStartConfig", typeId * 1000 + grown.star(), "return_item");
}

const Rule<msg::msgc10442> recycleOne([](Peer& peer, const msg::msgc10442& request) {
    constexpr int kEquipReborn = 1, kFabaoReborn = 2;
    msg::msgs10442 reply;
    reply.set_type(request.type());
    Bag& bag = bagOf(peer);
    Change change(peer);
    const auto item = bag.items.find(request.item_id());
    if (item == bag.items.end()) {
        reply.set_err_code(kInvalid);
    } else if (request.type() == kEquipReborn || request.type() == kFabaoReborn) {
        int& reborns = request.type() == kEquipReborn ? bag.equipReborns : bag.fabaoReborns;
        if (pay(peer, priceOfReborn(request.type() == kEquipReborn ? 102 : 103, ++reborns))) {
            pushAttrs(peer, {{PlayerAttr::diamond, peer.role().info.diamond()}});
            giveGrowthBack(change, item->second);
            change.reset(request.item_id());
        } else {
            --reborns;
            reply.set_err_code(kDiamondLack);
        }
    } else {
        const int typeId = static_cast<int>(item->second.type_id());
        change.take(request.item_id(), 1);
        resolve(change, typeId, 1);
        const nlohmann::json returns = rowOf("ItemReturnConfig", "id", typeId);
        for (const auto& pair : returns.is_null() ? nlohmann::json::array() : returns["return_id"]) {
            auto& reward = *reply.add_reward_list();
            reward.set_id(pair[0]);
            reward.set_num(pair[1]);
        }
    }
    reply.set_equip_reborn_num(bag.equipReborns);
    reply.set_jewelry_reborn_num(bag.fabaoReborns);
    change.answer(reply);
});

const Rule<msg::msgc14803> raiseTactics([](Peer& peer, const msg::msgc14803& request) {
    msg::msgs14803 reply;
    reply.set_item_id(request.item_id());
    Change change(peer);
    if (!change.raiseTactics(request.item_id())) reply.set_err_code(kInvalid);
    change.answer(reply);
});

}  // namespace

void giveItems(Peer& peer, const ItemCounts& items) {
    Change change(peer);
    for (const auto& [typeId, count] : items) change.give(typeId, count);
    change.tell();
}

void wearItem(Peer& peer, int64_t itemUid, int64_t heroUid) {
    Bag& bag = bagOf(peer);
    const auto item = bag.items.find(itemUid);
    if (item == bag.items.end()) return;
    item->second.set_equip_card_id(heroUid);
    msg::msgs10601 push;
    *push.add_bag_item_list() = item->second;
    peer.send(push);
}
