/*
 * Improves pieces of equipment in the lord's bag, at a price in items. Strength, level, luck and
 * washed attributes are stored in the item itself, while the washing level and a drawn but
 * unanswered attribute are kept in the Washing state under the uid of the piece. The requests that
 * improve a piece look it up with pieceOf, check the limits, pay, and then write through
 * changeItem. Washing takes two requests: wash draws an attribute and answerWashing accepts or
 * rejects it. When a piece is used up, growthOf must work out what it returns before endWashing
 * forgets its washing level.
 */
#include <algorithm>
#include <map>
#include <optional>
#include <set>

#include "Tables.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "heroes/Equip.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "items/Pool.h"
#include "platform/Random.h"
#include "proto/Hero.pb.h"
#include "proto/Wash.pb.h"
#include "proto/hero2.pb.h"
#include "proto/type2.pb.h"
#include "shared/heroes/EquipTables.h"
#include "shared/heroes/EquipWorth.h"
#include "shared/heroes/FabaoUtil.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroUtil.h"
#include "shared/items/ItemConfig.h"

// The improvement of equipment: strengthening (强化), ascending (升阶), levels and washing (洗炼). The server sends the
// changed piece before the reply.

namespace {

constexpr int kCannotGrow = 10605, kMaxStrength = 10, kMaxLevel = 100;

// Both pointers are set in a piece that pieceOf returns, so callers don't check them.
struct Piece {
    const msg::msgbagitem* item = nullptr;
    const EquipConfig* row = nullptr;
};

// Returns a piece of equipment. Refuses the request if the lord doesn't have it or if the item is no equipment.
Piece pieceOf(Peer& peer, int64_t uid) {
    const msg::msgbagitem* item = findItem(peer, uid);
    const auto row = item ? EquipConfig::find(item->type_id()) : nullptr;
    if (!row) refuse(kCannotGrow);
    return {item, row};
}

// A template because the rows of different tables have a player_level.
template <class Row>
bool isLordBelow(Peer& peer, const Row& row) {
    return attrOf(peer, PlayerAttr::level) < row.player_level;
}

// A failed attempt adds luck. When the luck is full, the next attempt succeeds.
const Rule strengthen([](Peer& peer, const msg::msgc10406& request, msg::msgs10406& reply) {
    const Piece piece = pieceOf(peer, request.id());
    const int type = request.strengthen_type();
    // The type must be checked before the cast to StrengthenType below. The limit on strength
    // keeps the lookup of the next level within 1 to 10 for a piece that starts at 0.
    if (type < 1 || type > 3 || piece.item->strength_level() >= kMaxStrength) refuse(kCannotGrow);
    const auto& row = *EquipUpConfig::of(piece.row->type, piece.item->strength_level() + 1);
    if (isLordBelow(peer, row)) refuse(kCannotGrow);
    const auto way = row.way(static_cast<StrengthenType>(type));
    refuseIf(spend(peer, way.cost));
    // process is the luck collected so far, and ratio is a fraction: 0.35 succeeds on 1 to 35.
    // With full luck nothing is drawn.
    const bool succeeds = piece.item->process() >= row.max_times || randomBetween(1, 100) <= way.ratio * 100;
    changeItem(peer, request.id(), [&](msg::msgbagitem& item) {
        // With a luck of 3 per failure and max_times 10, the luck goes 3, 6, 9, 10, and the fifth
        // attempt is certain.
        item.set_process(succeeds ? 0 : std::min<int64_t>(item.process() + way.luck, row.max_times));
        if (succeeds) item.set_strength_level(item.strength_level() + 1);
    });
    // Failed attempts count for the mission too.
    countMission(peer, ProgressType::kEquipRaised);
    reply.set_succ(succeeds);
});

// The request must contain the materials that EquipConfig requires. No hero may wear them.
const Rule ascend([](Peer& peer, const msg::msgc10415& request, msg::msgs10415&) {
    const Piece piece = pieceOf(peer, request.source_item_id());
    if (piece.row->max_times.empty() || isLordBelow(peer, *piece.row)) refuse(kCannotGrow);
    // The set removes uids that the client sent twice, and the piece itself can't be its own
    // material.
    std::set<int64_t> given(request.cailiao_item_id_list().begin(), request.cailiao_item_id_list().end());
    given.erase(request.source_item_id());
    std::vector<std::pair<int64_t, int64_t>> taken;
    std::vector<ItemCounts> returns;
    // In this table max_times holds pairs of a material's type id and the count to take.
    for (const auto& [typeId, count] : piece.row->max_times) {
        const auto found = std::ranges::find_if(given, [&, wanted = typeId](int64_t uid) {
            const msg::msgbagitem* item = findItem(peer, uid);
            return item && item->type_id() == wanted && item->equip_card_id() == 0;
        });
        if (found == given.end()) refuse(kItemLack);
        taken.emplace_back(*found, count);
        // What the material returns must be worked out now, while it is still in the bag and its
        // washing level is known.
        returns.push_back(growthOf(peer, *findItem(peer, *found), GrowthEnd::kEaten));
        // Keeps one item from serving for two entries of the table.
        given.erase(found);
    }
    refuseIf(takeItems(peer, taken));
    // The next grade of a piece has the type id that follows its own. The uid stays, and with it
    // the strength, level and washing.
    changeItem(peer, request.source_item_id(), [](msg::msgbagitem& item) { item.set_type_id(item.type_id() + 1); });
    for (const ItemCounts& items : returns) giveItems(peer, items);
    // Comes last because growthOf needs the washing level. Otherwise the state would keep entries
    // for pieces that no longer exist.
    for (const auto& [uid, count] : taken) endWashing(peer, uid);
});

const Rule raiseLevel([](Peer& peer, const msg::msgc10445& request, msg::msgs10445&) {
    const Piece piece = pieceOf(peer, request.item_id());
    const int64_t from = piece.item->level(), to = from + request.up_level();
    // A piece can't rise above level 100 or above the level of its lord.
    if (request.up_level() < 1 || to > std::min<int64_t>(kMaxLevel, attrOf(peer, PlayerAttr::level)))
        refuse(kCannotGrow);
    ItemCounts costs;
    // Each row holds the price for leaving its level. From 10 with 3 levels up, rows 10, 11 and 12
    // are paid and the piece ends at 13.
    for (int64_t level = from; level < to; ++level) {
        const ItemPairs& step = EquipLevelUpConfig::of(piece.row->type, level)->cost;
        costs.insert(costs.end(), step.begin(), step.end());
    }
    refuseIf(spend(peer, costs));
    changeItem(peer, request.item_id(), [to](msg::msgbagitem& item) { item.set_level(to); });
    countMission(peer, ProgressType::kEquipRaised);
});

// ---------------------------------------------------------------- washing

struct Washing {
    struct Master {
        int level = 0, exp = 0;
        FIELDS(level, exp);
    };
    // An entry appears when a piece is first looked at or washed, and starts at level 0.
    std::map<int64_t, Master> masters;  // by uid of the piece
    // Slot and new attribute that the player hasn't accepted or rejected yet.
    std::map<int64_t, std::pair<int, int>> candidates;
    SAVED_AS("Washing", masters, candidates);
};
// Kept with today, so the counts apply to the current day only.
struct StonesBought {
    std::map<int, int> packs;
    SAVED_AS("StonesBought", packs);
};

void sendMaster(msg::msgwashmaster& out, const Washing::Master& master) {
    out.set_level(master.level);
    out.set_exp(master.exp);
}

// Lists the requests that change something. The ones that only look, 12800, 12803 and 12805,
// aren't in it.
const LevelRequirement opening([] { return HeroUtil::ClearOpenLevel; }, {12801, 12802, 12804});

const Rule lookAtWashing([](Peer& peer, const msg::msgc12800& request, msg::msgs12800& reply) {
    const Piece piece = pieceOf(peer, request.item_uid());
    Washing& washing = peer.role().state<Washing>();
    *reply.mutable_wash_attribute() = piece.item->wash_attribute();
    sendMaster(*reply.mutable_washmaster(), washing.masters[request.item_uid()]);
    // An unanswered attribute is shown again, so the player can still decide on it later.
    if (const auto found = washing.candidates.find(request.item_uid()); found != washing.candidates.end()) {
        reply.mutable_current_wash_attribute()->set_index(found->second.first);
        reply.mutable_current_wash_attribute()->set_wash_id(found->second.second);
    }
});

// Returns a random attribute for this kind of equipment. The washing level of the piece decides which stars are
// possible.
int drawAttribute(int place, const AffinationMasterConfig& master) {
    std::vector<std::pair<int, int>> rows;
    for (const auto& row : FoundationAttributeConfig::rows()) {
        // Both limits are included: minStar 2 and maxStar 4 allow 2, 3 and 4 stars.
        const bool isReached = master.minStar <= row.star_level && row.star_level <= master.maxStar;
        if (row.equip_type == place && isReached) rows.emplace_back(row.id, row.weight);
    }
    return drawByWeight(rows);
}

const Rule wash([](Peer& peer, const msg::msgc12801& request, msg::msgs12801& reply) {
    const Piece piece = pieceOf(peer, request.item_uid());
    Washing& washing = peer.role().state<Washing>();
    // The last attribute must be answered first, or a new one would silently replace it.
    if (washing.candidates.contains(request.item_uid())) refuse(kCannotGrow);
    // The strength of the piece decides how many slots are open. Slots count from 1.
    const int open = AffinationFactorConfig::find(piece.item->strength_level())->fator;
    if (request.index() < 1 || request.index() > open) refuse(kCannotGrow);
    const auto price = EquipmentQualityConfig::find(ItemConfig::find(piece.row->id)->quality);
    if (!price) refuse(kCannotGrow);
    Washing::Master& master = washing.masters[request.item_uid()];
    // Stays the row of the old level even if master rises below, so this wash draws with the stars
    // of the level before it.
    const auto& row = *AffinationMasterConfig::findLevel(master.level);
    const int drawn = drawAttribute(piece.row->type, row);
    refuseIf(spend(peer, price->cost));
    master.exp += price->exp;
    // A wash raises the level at most once and keeps the surplus: with 95 of 100 and 10 more, the
    // next level starts at 5. A row with exp 0 is never left.
    if (row.exp > 0 && master.exp >= row.exp) master = {master.level + 1, master.exp - row.exp};
    washing.candidates[request.item_uid()] = {request.index(), drawn};
    countMission(peer, ProgressType::kEquipWashed);
    reply.set_wash_id(drawn);
    sendMaster(*reply.mutable_washmaster(), master);
});

const Rule answerWashing([](Peer& peer, const msg::msgc12802& request, msg::msgs12802& reply) {
    Washing& washing = peer.role().state<Washing>();
    const auto found = washing.candidates.find(request.item_uid());
    // The answer must name the same slot and attribute that are stored, so a client can't choose
    // another attribute or answer an old one.
    if (found == washing.candidates.end() || found->second != std::pair(request.index(), request.wash_id()))
        refuse(kCannotGrow);
    // Copies the pair, because erase makes found invalid.
    const auto [slot, washId] = found->second;
    washing.candidates.erase(found);
    // Type 1 accepts. With any other type the new attribute is dropped, the piece keeps its old
    // one, and the reply contains 0.
    if (request.type() == 1) {
        changeItem(peer, request.item_uid(), [slot, washId](msg::msgbagitem& item) {
            auto& washed = *item.mutable_wash_attribute();
            const auto old = std::ranges::find(washed, slot, &msg::msgwashlist::index);
            // A slot that is washed for the first time has no entry yet and gets one.
            auto& entry = old == washed.end() ? *washed.Add() : *old;
            entry.set_index(slot);
            entry.set_wash_id(washId);
        });
    }
    reply.set_index(slot);
    reply.set_wash_id(request.type() == 1 ? washId : 0);
});

const Rule stones([](Peer& peer, const msg::msgc12803&, msg::msgs12803& reply) {
    for (const auto& row : AffinationStoreConfig::rows()) {
        auto& entry = *reply.add_buytimeinfolist();
        entry.set_buy_type(row.id);
        entry.set_buy_time(peer.role().today<StonesBought>().packs[row.id]);
    }
});

const Rule buyStones([](Peer& peer, const msg::msgc12804& request, msg::msgs12804& reply) {
    const auto pack = AffinationStoreConfig::find(request.buy_type());
    int& times = peer.role().today<StonesBought>().packs[request.buy_type()];
    // A limit of 0 means that the pack can be bought without limit.
    if (!pack || (pack->limit_frequency > 0 && times >= pack->limit_frequency)) refuse(kConditionNotMet);
    refuseIf(spend(peer, {{Item::diamond, pack->price}}));
    // Counted only after the payment, so a refused purchase doesn't use up the limit.
    ++times;
    giveItems(peer, pack->reward);
    reply.set_buy_time(times);
});

// Returns the bonus for all equipment of a hero together (强化大师 or 洗炼大师). It depends on the lowest strengthening
// of the three pieces, or on the sum of all washed stars.
const Rule lookAtMaster([](Peer& peer, const msg::msgc12805& request, msg::msgs12805& reply) {
    constexpr int kStrength = 1, kPlaces = 3;
    const msg::msghero* hero = findHero(peer, request.card_id());
    if (!hero) refuse(kNoHero);
    // Starts at the highest strength, so that the first piece sets the minimum.
    int64_t weakest = kMaxStrength, stars = 0;
    int worn = 0;
    for (const int64_t uid : hero->equips_id()) {
        const msg::msgbagitem* item = findItem(peer, uid);
        if (!item) continue;
        ++worn;
        weakest = std::min(weakest, item->strength_level());
        for (const auto& washed : item->wash_attribute())
            stars += FoundationAttributeConfig::find(washed.wash_id())->star_level;
    }
    const bool isStrength = request.type() == kStrength;
    // Strengths of 7, 5 and 9 give 5, but with fewer than three pieces the result is 0. The stars
    // count even for a single piece.
    const int64_t reached = !isStrength ? stars : worn < kPlaces ? 0 : weakest;
    // Works for the bands of both tables and returns 0 if no band is reached.
    const auto idOf = [](const auto* band) { return band ? band->id : 0; };
    reply.set_strength_id(isStrength ? idOf(ReinforcementImpactConfig::findBand(static_cast<int>(reached)))
                                     : idOf(AffinationImpactConfig::findBand(static_cast<int>(reached))));
});

}  // namespace

// Works out what a piece returns when it is given up, without changing anything. Items that aren't
// in EquipConfig are treated as treasures. For equipment, call it before endWashing, or the
// experience from washing is missing from the result.
ItemCounts growthOf(Peer& peer, const msg::msgbagitem& item, GrowthEnd end) {
    const int typeId = static_cast<int>(item.type_id());
    std::map<int, int64_t> returns;
    if (EquipConfig::find(typeId)) {
        // A piece that was never washed counts as level 0 without experience, and no entry is
        // created for it.
        const auto master = valueIn(peer.role().state<Washing>().masters, item.id());
        returns =
            EquipWorth::getRebornReturn(typeId, static_cast<int>(item.strength_level()), static_cast<int>(item.level()),
                                        AffinationMasterConfig::getTotalExp(master.level, master.exp));
    } else {
        const auto& treasure = item.msg_magic_weapon_info();
        returns = FabaoUtil::getRebornReturn(typeId, static_cast<int>(treasure.level()),
                                             static_cast<int>(treasure.refine_level()),
                                             end == GrowthEnd::kEaten ? 0 : static_cast<int>(treasure.star()));
    }
    return {returns.begin(), returns.end()};
}

// Also drops an unanswered attribute, so answerWashing can't be used for a piece that is gone. A
// uid without entries is no problem.
void endWashing(Peer& peer, int64_t uid) {
    peer.role().state<Washing>().candidates.erase(uid);
    peer.role().state<Washing>().masters.erase(uid);
}
