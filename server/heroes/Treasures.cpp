#include <algorithm>
#include <set>

#include "Tables.h"
#include "heroes/Equip.h"
#include "items/Items.h"
#include "items/Pool.h"
#include "platform/Random.h"
#include "proto/Fabao.pb.h"
#include "proto/type2.pb.h"
#include "shared/heroes/FabaoUtil.h"

// The growth of treasures (法宝): level, refinement and stars. The server sends the changed treasure before the reply.

namespace {

constexpr int kCannotGrow = 10439;

// Returns a treasure. Refuses the request if the lord doesn't have it or if the item is no treasure.
const msg::msgbagitem& treasureOf(Peer& peer, int64_t uid) {
    const msg::msgbagitem* item = findItem(peer, uid);
    if (!item || !MagicWeaponLevelConfig::of(item->type_id(), 0)) refuse(kCannotGrow);
    return *item;
}

bool isLordBelow(Peer& peer, int level) { return attrOf(peer, PlayerAttr::level) < level; }

// The lord's level at which heroes can wear treasures.
const LevelRequirement opening([] { return argOf("fabao_open_level"); }, {10438});

// If the lord's level doesn't allow all requested levels, the treasure rises as far as possible, and the lord pays only
// for these levels.
const Rule raiseLevel([](Peer& peer, const msg::msgc10439& request, msg::msgs10439&) {
    const msg::msgbagitem& treasure = treasureOf(peer, request.item_id());
    const auto itemId = static_cast<int>(treasure.type_id());
    const int from = static_cast<int>(treasure.msg_magic_weapon_info().level());
    const int last = std::min(from + request.up_levels(), FabaoUtil::getFabaoMaxLevel(itemId));
    ItemCounts costs;
    int to = from;
    for (; to < last; ++to) {
        const MagicWeaponLevelConfig& step = *MagicWeaponLevelConfig::of(itemId, to);
        if (isLordBelow(peer, step.need_level)) break;
        costs.insert(costs.end(), step.cost.begin(), step.cost.end());
    }
    if (to <= from) refuse(kCannotGrow);
    refuseIf(spend(peer, costs));
    changeItem(peer, request.item_id(),
               [to](msg::msgbagitem& item) { item.mutable_msg_magic_weapon_info()->set_level(to); });
});

// Each refining costs gold and refining stones; missing stones cost diamonds. When the progress bar is full, the
// treasure reaches the next degree, and the remaining progress counts there.
const Rule refine([](Peer& peer, const msg::msgc10440& request, msg::msgs10440& reply) {
    constexpr int kMaxTimes = 100;
    const msg::msgbagitem& treasure = treasureOf(peer, request.item_id());
    const auto itemId = static_cast<int>(treasure.type_id());
    const int last = FabaoUtil::getFabaoMaxRefineDegree(itemId);
    int degree = static_cast<int>(treasure.msg_magic_weapon_info().refine_level());
    int progress = static_cast<int>(treasure.msg_magic_weapon_info().refine_progress());
    if (request.cost_count() < 1 || request.cost_count() > kMaxTimes || degree >= last) refuse(kCannotGrow);
    int64_t stones = 0, gold = 0;
    int stone = 0, added = 0;
    for (int i = 0; i < request.cost_count() && degree < last; ++i) {
        auto step = MagicWeaponRefineConfig::of(itemId, degree);
        if (isLordBelow(peer, step->need_level)) refuse(kCannotGrow);
        stone = step->cost.at(0).first;
        stones += step->cost.at(0).second;
        gold += step->cost.at(1).second;
        const int add = randomBetween(1, argOf("one_refinery_add_progress"));
        added += add;
        progress += add;
        for (; degree < last && progress >= step->progress; step = MagicWeaponRefineConfig::of(itemId, ++degree))
            progress -= step->progress;
    }
    const int64_t held = std::min(stones, countOf(peer, stone));
    const int price = argOf("one_refinery_price");
    ItemCounts costs{{Item::gold, gold}};
    if (held > 0) costs.emplace_back(stone, held);
    if (stones > held) costs.emplace_back(Item::diamond, (stones - held) * price);
    refuseIf(spend(peer, costs));
    changeItem(peer, request.item_id(), [&](msg::msgbagitem& item) {
        item.mutable_msg_magic_weapon_info()->set_refine_level(degree);
        item.mutable_msg_magic_weapon_info()->set_refine_progress(progress);
    });
    reply.set_add(added);
});

// The price consists of other treasures of the same kind and star that no hero wears.
const Rule raiseStar([](Peer& peer, const msg::msgc10441& request, msg::msgs10441&) {
    const msg::msgbagitem& treasure = treasureOf(peer, request.item_id());
    const auto star = static_cast<int>(treasure.msg_magic_weapon_info().star());
    const auto step = MagicWeaponStartConfig::of(treasure.type_id(), star);
    if (!step || step->cost < 1 || isLordBelow(peer, step->need_level)) refuse(kCannotGrow);
    const std::set<int64_t> eaten(request.cost_item_list().begin(), request.cost_item_list().end());
    if (static_cast<int>(eaten.size()) != step->cost || request.cost_item_list_size() != step->cost) refuse(kItemLack);
    std::vector<std::pair<int64_t, int64_t>> taken;
    ItemCounts growth;
    for (const int64_t uid : eaten) {
        const msg::msgbagitem* other = findItem(peer, uid);
        if (!other || uid == request.item_id() || other->type_id() != treasure.type_id() ||
            other->equip_card_id() != 0 || other->msg_magic_weapon_info().star() != star)
            refuse(kItemLack);
        taken.emplace_back(uid, 1);
        addItems(growth, growthOf(peer, *other, GrowthEnd::kEaten));
    }
    refuseIf(takeItems(peer, taken));
    changeItem(peer, request.item_id(),
               [star](msg::msgbagitem& item) { item.mutable_msg_magic_weapon_info()->set_star(star + 1); });
    giveItems(peer, growth);
});

}  // namespace
