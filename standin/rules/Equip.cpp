/*
 * Handles the growth of equipment: strength, ascent, level and washing. Each change starts from
 * pieceOf, which joins the bag's item with its table row, then checks, then pays through spend or
 * takeItems, and only then alters the item with changeItem. Washing takes two requests: wash draws
 * an attribute and keeps it as a candidate, and answerWashing puts it on the piece or drops it.
 * Until the answer comes, that piece can't be washed again. The end of the file gives back what a
 * piece's washing has cost when it is reborn.
 */
#include <algorithm>
#include <map>
#include <optional>
#include <set>

#include "Heroes.h"
#include "Items.h"
#include "Missions.h"
#include "Pool.h"
#include "Tables.h"
#include "Washing.h"
#include "platform/Random.h"
#include "proto/Hero.pb.h"
#include "proto/Wash.pb.h"
#include "proto/hero2.pb.h"

// Equipment: strengthening, ascending, levels and washing. The piece is pushed before the reply.

namespace {

// The first is used where a material for an ascent is missing; the other refusals written out here
// use the second.
constexpr int kLack = 10601, kInvalid = 10605, kMaxStrength = 10, kMaxLevel = 100;

// True only for an item that is in the bag and has a row in EquipConfig, so testing it also turns
// away things that aren't equipment. The item is a borrowed pointer and the piece should be used
// within one request.
struct Piece {
    const msg::msgbagitem* item = nullptr;
    nlohmann::json row;
    int place = 0;
    explicit operator bool() const { return item && !row.is_null(); }
};

Piece pieceOf(Peer& peer, int64_t uid) {
    Piece piece{.item = findItem(peer, uid)};
    if (!piece.item) return piece;
    piece.row = rowOf("EquipConfig", "id", static_cast<int>(piece.item->type_id()));
    // The base for row ids in the strength and level tables: type 3 gives 3000, to which the level
    // is added.
    if (!piece.row.is_null()) piece.place = piece.row["type"].get<int>() * 1000;
    return piece;
}

bool isLordBelow(Peer& peer, const nlohmann::json& row) {
    return attrOf(peer, PlayerAttr::level) < row["player_level"].get<int>();
}

// A failure adds to the luck; with full luck the next attempt succeeds.
const Rule strengthen([](Peer& peer, const msg::msgc10406& request, msg::msgs10406& reply) {
    const Piece piece = pieceOf(peer, request.id());
    const int type = request.strengthen_type();
    // The piece is tested first, as the last test reads through its item. Below the limit of 10
    // there is a next strength to look up.
    if (!piece || type < 1 || type > 3 || piece.item->strength_level() >= kMaxStrength) refuse(kInvalid);
    // The row is that of the strength to be reached: type 2 at strength 4 reads row 2005.
    const auto row = rowOf("EquipUpConfig", "id", piece.place + static_cast<int>(piece.item->strength_level()) + 1);
    if (isLordBelow(peer, row)) refuse(kInvalid);
    // Each row holds three ways side by side, and the number completes the column names, such as
    // cost2, ratio2 and luck2.
    const std::string way = std::to_string(type);
    refuseIf(spend(peer, row["cost" + way]));
    const int full = row["max_times"];
    // The luck is read before this attempt adds to it, so filling it up helps only the next try.
    const bool isLucky = piece.item->process() >= full;
    // The ratio is a fraction: 0.25 succeeds on a roll of 1 to 25. With full luck no roll is made.
    const bool succeeds = isLucky || randomBetween(1, 100) <= row["ratio" + way].get<double>() * 100;
    changeItem(peer, request.id(), [&](msg::msgbagitem& item) {
        // Success empties the luck; failure raises it up to the limit. At 95 of 100 with 10 to
        // add, it stops at 100.
        item.set_process(succeeds ? 0 : std::min<int64_t>(item.process() + row["luck" + way].get<int>(), full));
        if (succeeds) item.set_strength_level(item.strength_level() + 1);
    });
    // Counted for each paid attempt, failed ones too.
    countMission(peer, Deed::kEquipRaised);
    reply.set_succ(succeeds);
});

// The materials have to be what the piece asks for, each once, and worn by nobody.
const Rule ascend([](Peer& peer, const msg::msgc10415& request, msg::msgs10415&) {
    const Piece piece = pieceOf(peer, request.source_item_id());
    // In EquipConfig this column holds the materials as pairs of type and count, unlike the number
    // of the same name in EquipUpConfig. A piece without materials can't ascend.
    if (!piece || !piece.row.contains("max_times") || piece.row["max_times"].empty() || isLordBelow(peer, piece.row))
        refuse(kInvalid);
    // A set, so an id sent twice counts once. The piece itself is struck out next, or it could be
    // used up for its own ascent.
    std::set<int64_t> given(request.cailiao_item_id_list().begin(), request.cailiao_item_id_list().end());
    given.erase(request.source_item_id());
    std::vector<std::pair<int64_t, int64_t>> taken;
    for (const auto& [typeId, count] : piece.row["max_times"].get<ItemCounts>()) {
        const auto found = std::ranges::find_if(given, [&, wanted = typeId](int64_t uid) {
            const msg::msgbagitem* item = findItem(peer, uid);
            return item && item->type_id() == wanted && item->equip_card_id() == 0;
        });
        if (found == given.end()) refuse(kLack);
        taken.emplace_back(*found, count);
        // A found material is removed, so it can't meet a second demand of the same type.
        given.erase(found);
    }
    // Taken in one call after all were found, so a missing material leaves the bag as it was.
    refuseIf(takeItems(peer, taken));
    // The next stage of a piece is the type id that follows its own.
    changeItem(peer, request.source_item_id(), [](msg::msgbagitem& item) { item.set_type_id(item.type_id() + 1); });
});

const Rule raiseLevel([](Peer& peer, const msg::msgc10445& request, msg::msgs10445&) {
    const Piece piece = pieceOf(peer, request.item_id());
    const int64_t from = piece ? piece.item->level() : 0, to = from + request.up_level();
    // The lower of the two limits holds: with a lord of level 42, a piece can't go beyond 42, and
    // never beyond 100.
    if (!piece || request.up_level() < 1 || to > std::min<int64_t>(kMaxLevel, attrOf(peer, PlayerAttr::level)))
        refuse(kInvalid);
    ItemCounts costs;
    // The cost stands in the row of the level that is left, unlike strength. Going from 3 to 5
    // pays rows 3 and 4.
    for (int64_t level = from; level < to; ++level) {
        for (const auto& cost :
             rowOf("EquipLevelUpConfig", "id", piece.place + static_cast<int>(level))["cost"].get<ItemCounts>())
            costs.push_back(cost);
    }
    refuseIf(spend(peer, costs));
    changeItem(peer, request.item_id(), [to](msg::msgbagitem& item) { item.set_level(to); });
    countMission(peer, Deed::kEquipRaised);
});

// ---------------------------------------------------------------- washing

struct Washing {
    // A new piece starts at level 0 with no experience, as the map makes the entry when it is
    // first asked for.
    struct Master {
        int level = 0, exp = 0;
    };
    std::map<int64_t, Master> masters;                  // by piece
    // At most one for each piece. It is paid for already, so it stays until it is answered or the
    // piece is reborn.
    std::map<int64_t, std::pair<int, int>> candidates;  // slot and attribute, waiting for an answer
};
// Kept in the day's state, so the counts start over each day.
struct StonesBought {
    std::map<int, int> packs;
};

void tellMaster(msg::msgwashmaster& out, const Washing::Master& master) {
    out.set_level(master.level);
    out.set_exp(master.exp);
}

const Rule lookAtWashing([](Peer& peer, const msg::msgc12800& request, msg::msgs12800& reply) {
    const Piece piece = pieceOf(peer, request.item_uid());
    if (!piece) refuse(kInvalid);
    Washing& washing = peer.role().state<Washing>();
    *reply.mutable_wash_attribute() = piece.item->wash_attribute();
    tellMaster(*reply.mutable_washmaster(), washing.masters[request.item_uid()]);
    // An unanswered draw is shown again, so the player can still decide after he left the window.
    if (const auto found = washing.candidates.find(request.item_uid()); found != washing.candidates.end()) {
        reply.mutable_current_wash_attribute()->set_index(found->second.first);
        reply.mutable_current_wash_attribute()->set_wash_id(found->second.second);
    }
});

// One of the piece's attributes, of the stars that its washing has reached, by weight.
int drawAttribute(int place, const nlohmann::json& master) {
    std::vector<std::pair<int, int>> rows;
    for (const auto& row : rowsOf("FoundationAttributeConfig")) {
        const int star = row["star_level"];
        // The row's type is multiplied to match place, which is the type times 1000. Both star
        // limits are included.
        if (row["equip_type"].get<int>() * 1000 != place || star < master["min_star"] || star > master["max_star"])
            continue;
        rows.emplace_back(row["id"], row["weight"]);
    }
    return drawByWeight(rows);
}

const Rule wash([](Peer& peer, const msg::msgc12801& request, msg::msgs12801& reply) {
    const Piece piece = pieceOf(peer, request.item_uid());
    Washing& washing = peer.role().state<Washing>();
    // A pending candidate blocks the next wash, which would otherwise overwrite it.
    if (!piece || washing.candidates.contains(request.item_uid())) refuse(kInvalid);
    // The strength decides how many slots are open. Slots are numbered from 1, so with 3 open, 1
    // to 3 are accepted.
    const int open = rowOf("AffinationFactorConfig", "id", static_cast<int>(piece.item->strength_level()))["fator"];
    if (request.index() < 1 || request.index() > open) refuse(kInvalid);
    const int quality = rowOf("ItemConfig", "id", static_cast<int>(piece.item->type_id()))["quality"];
    const auto price = rowOf("EquipmentQualityConfig", "id", quality);
    if (price.is_null()) refuse(kInvalid);
    refuseIf(spend(peer, price["cost"]));
    Washing::Master& master = washing.masters[request.item_uid()];
    // Drawn with the level from before this wash. A level gained below improves only the next
    // draw.
    const int drawn = drawAttribute(piece.place, rowOf("AffinationMasterConfig", "level", master.level));
    master.exp += price["exp"].get<int>();
    const int needed = rowOf("AffinationMasterConfig", "level", master.level)["exp"];
    // What is left over carries on: 95 and 10 more with 100 needed gives the next level with 5. At
    // most one level is gained per wash, and a need of 0 marks a level that can't be left.
    if (needed > 0 && master.exp >= needed) master = {master.level + 1, master.exp - needed};
    washing.candidates[request.item_uid()] = {request.index(), drawn};
    countMission(peer, Deed::kEquipWashed);
    reply.set_wash_id(drawn);
    tellMaster(*reply.mutable_washmaster(), master);
});

const Rule answerWashing([](Peer& peer, const msg::msgc12802& request, msg::msgs12802& reply) {
    Washing& washing = peer.role().state<Washing>();
    const auto found = washing.candidates.find(request.item_uid());
    // The answer must name the very slot and attribute that were drawn, so it can't put on
    // anything else.
    if (found == washing.candidates.end() || found->second != std::pair(request.index(), request.wash_id()))
        refuse(kInvalid);
    // Copied out first, because the erase makes the iterator unusable. Erasing for either answer
    // frees the piece for the next wash.
    const auto [slot, washId] = found->second;
    washing.candidates.erase(found);
    if (request.type() == 1) {
        changeItem(peer, request.item_uid(), [slot = slot, washId = washId](msg::msgbagitem& item) {
            auto& washed = *item.mutable_wash_attribute();
            // A slot holds one attribute: an existing entry is overwritten, and one is added only
            // for a slot not washed before.
            const auto old = std::ranges::find(washed, slot, &msg::msgwashlist::index);
            auto& entry = old == washed.end() ? *washed.Add() : *old;
            entry.set_index(slot);
            entry.set_wash_id(washId);
        });
    }
    reply.set_index(slot);
    // 0 tells the client that the draw was dropped.
    reply.set_wash_id(request.type() == 1 ? washId : 0);
});

const Rule stones([](Peer& peer, const msg::msgc12803&, msg::msgs12803& reply) {
    for (const auto& row : rowsOf("AffinationStoreConfig")) {
        auto& entry = *reply.add_buytimeinfolist();
        entry.set_buy_type(row["id"]);
        // Packs not bought today get a count of 0 here.
        entry.set_buy_time(peer.role().today<StonesBought>().packs[row["id"]]);
    }
});

const Rule buyStones([](Peer& peer, const msg::msgc12804& request, msg::msgs12804& reply) {
    const auto pack = rowOf("AffinationStoreConfig", "id", request.buy_type());
    int& times = peer.role().today<StonesBought>().packs[request.buy_type()];
    // A limit of 0 means none. With a limit of 5 the fifth purchase passes at a count of 4 and the
    // sixth is refused.
    if (pack.is_null() || (pack["limit_frequency"] > 0 && times >= pack["limit_frequency"])) refuse(kInvalid);
    refuseIf(spend(peer, {{Item::diamond, pack["price"]}}));
    ++times;
    giveItems(peer, pack["reward"]);
    reply.set_buy_time(times);
});

// The level that all three pieces reach together: the weakest one's strength, or the sum of all stars.
const Rule lookAtMaster([](Peer& peer, const msg::msgc12805& request, msg::msgs12805& reply) {
    constexpr int kStrength = 1, kPlaces = 3;
    const msg::msghero* hero = findHero(peer, request.card_id());
    if (!hero) refuse(kInvalid);
    // Starts at the highest strength, so the first piece worn can only lower it.
    int64_t weakest = kMaxStrength, stars = 0;
    int worn = 0;
    for (const int64_t uid : hero->equips_id()) {
        const msg::msgbagitem* item = findItem(peer, uid);
        if (!item) continue;
        ++worn;
        weakest = std::min(weakest, item->strength_level());
        for (const auto& washed : item->wash_attribute())
            stars +=
                rowOf("FoundationAttributeConfig", "id", static_cast<int>(washed.wash_id()))["star_level"].get<int>();
    }
    const bool isStrength = request.type() == kStrength;
    // Strengths 7, 5 and 9 reach 5, but with only two pieces worn nothing is reached. The stars
    // count however many are worn.
    const int64_t reached = !isStrength ? stars : worn < kPlaces ? 0 : weakest;
    // Stays 0 if no row's range holds the value. Both ends of a range belong to it.
    reply.set_strength_id(0);
    for (const auto& row : rowsOf(isStrength ? "ReinforcementImpactConfig" : "AffinationImpactConfig")) {
        if (row["level_min"] <= reached && reached <= row["level_max"]) reply.set_strength_id(row["id"]);
    }
});

}  // namespace

// Outside the namespace because the rebirth of items calls it. It only returns the list; the
// caller has to pay it out and clear the attributes on the piece.
ItemCounts undoWashing(Peer& peer, const msg::msgbagitem& piece) {
    Washing& washing = peer.role().state<Washing>();
    washing.candidates.erase(piece.id());
    // Takes the old state and leaves an empty one in a single step, so the same washing can't be
    // paid back twice.
    const Washing::Master master = std::exchange(washing.masters[piece.id()], {});
    // Levels used up experience, so that of all lower levels is added again. At level 2 with 30
    // left, and 100 and 200 needed for levels 0 and 1, the total is 330.
    int exp = master.exp;
    for (const auto& row : rowsOf("AffinationMasterConfig"))
        exp += row["level"] < master.level ? row["exp"].get<int>() : 0;
    const auto price =
        rowOf("EquipmentQualityConfig", "id", rowOf("ItemConfig", "id", static_cast<int>(piece.type_id()))["quality"]);
    if (exp == 0 || price.is_null()) return {};
    // For each washing, the one that was begun included.
    const int each = price["exp"], times = (exp + each - 1) / each;
    // The total is divided by the experience of one wash and rounded up: 330 at 20 each makes 17
    // washings, and the amounts are multiplied by that.
    ItemCounts back = price["return_item"];
    for (auto& [typeId, count] : back) count *= times;
    return back;
}
