/*
 * Keeps one saved record per equipment position and lets the client raise, break through, fill and
 * empty it. Worn pieces and inscriptions remain bag items: a position holds only their uids, and
 * their types and attributes are looked up in the bag when needed. Levels and break-throughs limit
 * each other, since a level can require a break-through and a break-through can require levels.
 * Costs are checked against the bag before a request is granted, and the battle bonus is worked
 * out from the stored positions each time.
 */
#include <algorithm>
#include <map>

#include "Commands.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "items/Items.h"
#include "proto/Bag.pb.h"
#include "proto/Fuwen.pb.h"
#include "shared/items/ItemConfig.h"
#include "shared/lord/LordEquipWorth.h"

// The lord's own equipment (宝甲): worn pieces, levels and break-throughs of the positions, and the inscriptions in
// their slots.

namespace {

// Each code equals the number of the request that it refuses.
enum ErrorCode {
    kNoInscription = 10447,
    kNotWearable = 10448,
    kNoLevel = 10450,
    kNoBreach = 10451,
    kNothingToRaise = 10458,
    kNoAdvance = 10460
};

// A uid of 0 means that nothing is there. An emptied slot keeps its key in `stones` with the value
// 0, so loops over the slots must expect zeros.
struct Armour {
    struct Position {
        int level = 0, breach = 0;
        int64_t uid = 0;                // of the worn piece
        std::map<int, int64_t> stones;  // uids of the inscriptions by slot
        FIELDS(level, breach, uid, stones);
    };
    std::map<int, Position> positions;
    SAVED_AS("Armour", positions);
};
using Position = Armour::Position;

// Adds a fresh position for each table row that the saved state lacks and leaves existing ones as
// they are. Callers can therefore index by any position of the table. References to positions stay
// valid across later calls, because a std::map doesn't move its entries.
std::map<int, Position>& positionsOf(Peer& peer) {
    auto& positions = peer.role().state<Armour>().positions;
    for (const auto& row : LordEquipSlotUnlockConfig::rows()) positions.try_emplace(row.id);
    return positions;
}

// Returns 0 if the bag has no such item, so that callers can pass the result on without a test of
// their own.
int typeOf(Peer& peer, int64_t uid) {
    const msg::msgbagitem* item = findItem(peer, uid);
    return item ? static_cast<int>(item->type_id()) : 0;
}

// A position with a worn piece counts as open at any lord level.
bool isOpen(Peer& peer, int pos, const Position& position) {
    return position.uid != 0 || attrOf(peer, PlayerAttr::level) >= LordEquipSlotUnlockConfig::find(pos)->unlock_level;
}
// Finds the position without creating it, so that an unknown number from a request is refused and
// doesn't enter the saved map. `code` is the caller's own error.
Position& openPosition(Peer& peer, int pos, int code) {
    Position* position = findIn(positionsOf(peer), pos);
    if (!position || !isOpen(peer, pos, *position)) refuse(code);
    return *position;
}

// --- overview

msg::msgs10459 overview(Peer& peer) {
    // Closed and empty positions are listed too. In each inscription set the two lists run in
    // parallel: the n-th uid belongs to the n-th slot number.
    msg::msgs10459 all;
    auto& info = *all.mutable_msg_role_equip_info();
    for (const auto& [pos, position] : positionsOf(peer)) {
        auto& grown = *info.add_open_pos_list();
        grown.set_pos(pos);
        grown.set_strength_level(position.level);
        grown.set_breakthrough_level(position.breach);
        auto& worn = *info.add_equip_list();
        worn.set_pos(pos);
        worn.set_item_uid(position.uid);
        auto& set = *info.add_alabaster_list();
        set.set_pos(pos);
        for (const auto& [slot, uid] : position.stones) {
            set.add_index_list(slot);
            set.add_item_uid_list(uid);
        }
    }
    return all;
}

const Rule all([](Peer& peer, const msg::msgc10459&, msg::msgs10459& reply) { reply = overview(peer); });

// --- levels and break-throughs

// Returns the row with the costs of the next level. Returns null at the highest level, or if the position first needs a
// break-through or a higher lord level.
Found<LordEquipSlotStrengthenConfig> nextLevel(Peer& peer, int pos, const Position& position) {
    // The row of the current level holds the cost and conditions for leaving it. The following row
    // is only looked up to see that there is a higher level.
    const auto row = LordEquipSlotStrengthenConfig::of(pos, position.level);
    const bool mayRise = row && LordEquipSlotStrengthenConfig::of(pos, position.level + 1) &&
                         row->condition <= position.breach && row->need_level <= attrOf(peer, PlayerAttr::level);
    return mayRise ? row : nullptr;
}

const Rule strengthen([](Peer& peer, const msg::msgc10450& request, msg::msgs10450& reply) {
    Position& position = openPosition(peer, request.pos(), kNoLevel);
    const auto row = nextLevel(peer, request.pos(), position);
    // The level rises only after the payment has succeeded. `spend` isn't called without a row.
    refuseIf(row ? spend(peer, row->cost) : kNoLevel);
    reply.set_strength_level(++position.level);
    countMission(peer, ProgressType::kLordEquipRaised);
});

// Strengthens the lowest position that can be strengthened, again and again, until there is none left.
const Rule strengthenAll([](Peer& peer, const msg::msgc10458&, msg::msgs10458& reply) {
    auto& positions = positionsOf(peer);
    std::map<int, int64_t> costs;
    // Adds the cost of one more level to the running total, if the bag covers the whole sum. It
    // works on a copy, so a level that is too expensive leaves `costs` unchanged and a cheaper one
    // can still be tried.
    const auto pay = [&](const LordEquipSlotStrengthenConfig& row) {
        auto sum = costs;
        tableAdd(sum, row.cost);
        const bool isEnough =
            std::ranges::all_of(sum, [&peer](const auto& cost) { return countOf(peer, cost.first) >= cost.second; });
        if (isEnough) costs = std::move(sum);
        return isEnough;
    };
    int raised = 0;
    // Each round raises one position by one level and then sorts again. The stable sort keeps
    // equal levels in order of position: levels 3, 1, 1 become 3, 2, 1 and then 3, 2, 2.
    for (bool goesOn = true; goesOn;) {
        std::vector<int> order;
        for (const auto& [pos, position] : positions) order.push_back(pos);
        std::ranges::stable_sort(order, {}, [&positions](int pos) { return positions[pos].level; });
        // Stops at the first position that can be raised and paid for. Closed, blocked or too
        // expensive ones are passed over, and the loop ends when a round raises none.
        goesOn = std::ranges::any_of(order, [&](int pos) {
            const auto row = isOpen(peer, pos, positions[pos]) ? nextLevel(peer, pos, positions[pos]) : nullptr;
            if (!row || !pay(*row)) return false;
            ++positions[pos].level;
            return true;
        });
        raised += goesOn;
    }
    if (raised == 0) refuse(kNothingToRaise);
    // Everything is paid for at once. `pay` has already compared this total with the bag, and
    // nothing has been taken out since.
    spend(peer, ItemCounts(costs.begin(), costs.end()));
    countMission(peer, ProgressType::kLordEquipRaised, 0, raised);
    *reply.mutable_open_pos_list() = overview(peer).msg_role_equip_info().open_pos_list();
});

const Rule breakThrough([](Peer& peer, const msg::msgc10451& request, msg::msgs10451& reply) {
    Position& position = openPosition(peer, request.pos(), kNoBreach);
    const auto row = LordEquipSlotBreachConfig::of(request.pos(), position.breach);
    // The next row must exist, but the cost and conditions come from the current one. Each
    // condition is a position and the level it must have, so other positions can hold this one
    // back: {2, 10} asks for level 10 at position 2.
    const bool mayBreak = LordEquipSlotBreachConfig::of(request.pos(), position.breach + 1) &&
                          row->need_level <= attrOf(peer, PlayerAttr::level) &&
                          std::ranges::all_of(row->condition, [&peer](const auto& condition) {
                              return positionsOf(peer)[condition.first].level >= condition.second;
                          });
    refuseIf(mayBreak ? spend(peer, row->cost) : kNoBreach);
    reply.set_breakthrough_level(++position.breach);
});

// --- worn pieces

const Rule wear([](Peer& peer, const msg::msgc10448& request, msg::msgs10448& reply) {
    Position& position = openPosition(peer, request.pos(), kNotWearable);
    // Item 0 takes the piece off and needs no checks. The inscriptions stay in their slots either
    // way.
    if (request.item_id() != 0) {
        const auto piece = LordEquipConfig::find(typeOf(peer, request.item_id()));
        if (!piece || piece->solt_id != request.pos() || piece->level > attrOf(peer, PlayerAttr::level))
            refuse(kNotWearable);
        countMission(peer, ProgressType::kLordEquipWorn);
    }
    position.uid = request.item_id();
    reply.set_item_id(position.uid);
});

// Only a worn piece that has a successor can advance. The item changes its type but keeps its uid,
// so the position still points to it.
const Rule advance([](Peer& peer, const msg::msgc10460& request, msg::msgs10460&) {
    const auto piece = LordEquipConfig::find(typeOf(peer, request.equip_uid()));
    const bool isWorn = piece && positionsOf(peer)[piece->solt_id].uid == request.equip_uid();
    refuseIf(isWorn && piece->target_item > 0 ? spend(peer, piece->advanced_item) : kNoAdvance);
    changeItem(peer, request.equip_uid(), [piece](msg::msgbagitem& item) { item.set_type_id(piece->target_item); });
});

// --- inscriptions

const Rule setInscription([](Peer& peer, const msg::msgc10447& request, msg::msgs10447& reply) {
    Position& position = openPosition(peer, request.pos(), kNoInscription);
    // Slots are numbered from 1, and the current break-through row says how many are open. With an
    // `equip_num` of 2, slots 1 and 2 are accepted, 0 and 3 refused.
    const bool isSlot = request.index() >= 1 &&
                        request.index() <= LordEquipSlotBreachConfig::of(request.pos(), position.breach)->equip_num;
    if (!isSlot) refuse(kNoInscription);
    if (request.item_id() != 0) {
        constexpr int kStones = 120000;
        // Type 120035 gives 35, and 35 / 10 is position 3, whatever the quality digit. An item
        // that isn't in the bag has type 0 and gives -12000, which doesn't match the position.
        const int type = typeOf(peer, request.item_id()) - kStones;  // position * 10 + quality
        // Searches all positions, including the slot being filled, so an inscription must be taken
        // out before it can be set elsewhere.
        const bool isSet = std::ranges::any_of(positionsOf(peer), [&request](const auto& entry) {
            return std::ranges::any_of(entry.second.stones,
                                       [&request](const auto& slot) { return slot.second == request.item_id(); });
        });
        if (type / 10 != request.pos() || isSet || position.uid == 0) refuse(kNoInscription);
    }
    // Item 0 empties the slot. It skips the checks above, so this also works without a worn piece.
    position.stones[request.index()] = request.item_id();
    reply.set_item_id(request.item_id());
});

const Rule lock([](Peer& peer, const msg::msgc10610& request, msg::msgs10610&) {
    const bool isLocked = request.lock_type();
    if (!changeItem(peer, request.item_id(), [isLocked](msg::msgbagitem& item) { item.set_lock(isLocked); }))
        refuse(kItemLack);
});

// --- in battle

const ArmyBonus strength([](Peer& peer, ArmyBonusSum& all) {
    LordEquipWorth::Positions worth;
    for (const auto& [pos, position] : positionsOf(peer)) {
        worth[pos] = {position.level, position.breach, typeOf(peer, position.uid)};
        for (const auto& [slot, uid] : position.stones) {
            const msg::msgbagitem* stone = findItem(peer, uid);
            // Skips emptied slots and inscriptions that are no longer in the bag.
            if (!stone) continue;
            const auto& drawn = stone->msg_alabaster_info();
            // Types and values are parallel lists: entry i of one belongs to entry i of the other.
            for (int i = 0; i < drawn.attr_type_list_size(); ++i)
                all.add({{static_cast<int>(drawn.attr_type_list(i)), drawn.attr_value_list(i)}});
        }
    }
    all.add(LordEquipWorth::ofAll(worth));
});

// Sets the level and the number of break-throughs of all positions.
const Command armour("armour", [](Peer& peer, int level, int breach) {
    // The rows of position 1 decide which values are accepted for all positions. Costs, lord level
    // and the conditions between levels and break-throughs are ignored.
    if (!LordEquipSlotStrengthenConfig::of(1, level) || !LordEquipSlotBreachConfig::of(1, breach)) refuse(kNoCommand);
    for (auto& [pos, position] : positionsOf(peer)) {
        position.level = level;
        position.breach = breach;
    }
    peer.send(overview(peer));
});

}  // namespace
