/*
 * Lets heroes wear runes, melts several runes into a better one, casts a rune's attributes and
 * skills anew, and opens slots. A worn rune is recorded twice, in the bag item as equip_card_id
 * and in the hero's two parallel lists of slot positions and rune uids, so wearing must change
 * both. A new cast is only a preview kept in Casts until save puts it on the rune. Melting also
 * feeds a counter, which can be exchanged for items when it is full.
 */
#include <algorithm>
#include <map>
#include <set>

#include "Depot/ItemConfig.h"
#include "Heroes.h"
#include "Items.h"
#include "Missions.h"
#include "Pool.h"
#include "Tables.h"
#include "platform/Random.h"
#include "proto/Runestone.pb.h"

// Runes: worn, made of others, cast anew. Bag and hero are told before the replies.

namespace {

constexpr int kInvalid = 10461, kBestQuality = 6;

// The config row is dereferenced without a test, so the item's type must have one.
int qualityOf(const msg::msgbagitem& rune) { return ItemConfig::find(static_cast<int>(rune.type_id()))->quality; }

// A rune of the bag that nobody wears, else null.
const msg::msgbagitem* freeRune(Peer& peer, int64_t uid) {
    const msg::msgbagitem* item = findItem(peer, uid);
    // What makes an item a rune is a row for its type in RuneSynthesisConfig.
    const bool isRune = item && !rowOf("RuneSynthesisConfig", "id", static_cast<int>(item->type_id())).is_null();
    return isRune && item->equip_card_id() == 0 ? item : nullptr;
}

// What a new rune of a kind can do. A rare thing that was added makes rare skills come first.
msg::msgrunestone_info cast(int typeId, int quality, bool isRareSure = false) {
    constexpr int kWorst = 1, kBest = 4;  // libraries of attributes
    const auto row = rowOf("RuneSynthesisConfig", "id", typeId);
    msg::msgrunestone_info info;
    std::vector<std::pair<int, int>> attributes;
    for (const auto& attribute : rowsOf("AttributeLibraryConfig")) {
        // The library is one below the quality, kept within 1 to 4: quality 3 draws from library
        // 2, and both 5 and 6 draw from library 4.
        if (attribute["library_id"] == std::clamp(quality - 1, kWorst, kBest))
            attributes.emplace_back(attribute["id"], attribute["weight"]);
    }
    for (int i = 0; i < row["attribute_num"]; ++i) {
        const int drawn = drawByWeight(attributes);
        info.add_atr_id_list(drawn);
        // A drawn attribute leaves the pool, so a rune doesn't get the same one twice.
        std::erase_if(attributes, [drawn](const auto& attribute) { return attribute.first == drawn; });
    }
    // One weighted draw picks a combination, a list of skill qualities; the loop below then draws
    // one skill for each entry.
    const int library = drawByWeight(row["skill_combination_weigh"].get<std::vector<std::pair<int, int>>>());
    std::set<int> families;
    for (const int level : rowOf("SkillLibraryConfig", "id", library)["skill_combination"].get<std::vector<int>>()) {
        std::vector<int> common, rare;
        for (const auto& skill : rowsOf("RuneSkillConfig")) {
            const int id = skill["passive_id"];
            // Ids that differ only in the last digit are one family: after 1234 is drawn, 1235 is
            // out, since both give 123.
            if (skill["quality"] == level && !families.contains(id / 10))
                (skill["if_rare"] == 1 ? rare : common).push_back(id);
        }
        // Normally rare and common skills share one pool. With isRareSure the common ones join
        // only if no rare one of this quality is left, so that there is still something to draw
        // from.
        if (!isRareSure || rare.empty()) rare.insert(rare.end(), common.begin(), common.end());
        const int drawn = randomOf(rare);
        info.add_skill_list(drawn);
        families.insert(drawn / 10);
    }
    return info;
}

void setRune(msg::msghero& hero, int pos, int64_t uid) {
    for (int i = 0; i < hero.runestone_pos_list_size(); ++i) {
        if (hero.runestone_pos_list(i) == pos) hero.set_runestone_id_list(i, uid);
    }
}

const Rule<msg::msgc10461> wear([](Peer& peer, const msg::msgc10461& request) {
    const msg::msghero* hero = findHero(peer, request.card_id());
    // For an unknown hero this is the empty list of the default message, so the search below fails
    // and the request is refused without a test of its own.
    const auto& open = hero ? hero->runestone_pos_list() : msg::msghero::default_instance().runestone_pos_list();
    const auto place = std::ranges::find(open, request.pos());
    // A uid of 0 takes the rune off. A rune that is worn, even by this hero, isn't free and must
    // be taken off first.
    if (place == open.end() || (request.item_uid() != 0 && !freeRune(peer, request.item_uid())))
        return refuse<msg::msgs10461>(peer, kInvalid);
    // Copied before the hero is changed, because setRune overwrites this entry.
    const int64_t old = hero->runestone_id_list(static_cast<int>(place - open.begin()));
    const auto setWearer = [&peer](int64_t uid, int64_t heroUid) {
        changeItem(peer, uid, [heroUid](msg::msgbagitem& rune) { rune.set_equip_card_id(heroUid); });
    };
    // The old rune loses its wearer, or freeRune would go on treating it as worn and it could be
    // neither melted nor worn again.
    setWearer(old, 0);
    setWearer(request.item_uid(), request.card_id());
    changeHero(peer, request.card_id(), [&](msg::msghero& card) { setRune(card, request.pos(), request.item_uid()); });
    msg::msgs10461 reply;
    reply.set_item_uid(request.item_uid());
    reply.set_card_id(request.card_id());
    reply.set_pos(request.pos());
    peer.send(reply);
    if (request.item_uid() != 0) countMission(peer, Deed::kRuneWorn);
});

const Rule<msg::msgc10462> make([](Peer& peer, const msg::msgc10462& request) {
    // A uid sent twice shrinks the set, and the comparison of sizes below then refuses the
    // request.
    const std::set<int64_t> uids(request.material_list().begin(), request.material_list().end());
    // The number of runes picks the row, so a number without a row can't be melted.
    const auto chance = rowOf("RuneProbabilityConfig", "id", request.material_list_size());
    int quality = 0, typeId = 0;
    msg::msgs10462 reply;
    std::vector<std::pair<int64_t, int64_t>> taken;
    for (const int64_t uid : request.material_list()) {
        const msg::msgbagitem* rune = freeRune(peer, uid);
        // The runes must share one quality. Nothing has been taken yet, so a refusal here costs
        // nothing.
        if (!rune || (quality != 0 && qualityOf(*rune) != quality)) return refuse<msg::msgs10462>(peer, kInvalid);
        quality = qualityOf(*rune);
        typeId = static_cast<int>(rune->type_id());
        reply.add_material_list(typeId);
        taken.emplace_back(uid, 1);
    }
    const bool isValid =
        !chance.is_null() && quality < kBestQuality && static_cast<int>(uids.size()) == request.material_list_size();
    if (!isValid) return refuse<msg::msgs10462>(peer, kInvalid);
    takeItems(peer, taken);
    // The column holds a fraction: 0.25 gives 25, so rolls of 1 to 25 out of 100 succeed.
    const bool succeeds = randomBetween(1, 100) <= chance["radio"].get<double>() * 100;
    if (succeeds) {
        msg::msgbagitem rune;
        rune.set_type_id(typeId + 1);
        *rune.mutable_msgrunestone_info() = cast(typeId + 1, quality + 1);
        addItem(peer, rune);
    } else {
        ItemCounts back =
            rowOf("RuneSynthesisConfig", "id", static_cast<int>(reply.material_list(0)))["per_synthesis_failure"];
        // The row names what one rune gives back, so four runes return four times as much.
        for (auto& [id, count] : back) count *= reply.material_list_size();
        giveItems(peer, back);
    }
    // The client counts by itself what has melted; the server keeps the same sum.
    reply.set_add_value(quality * 10 * reply.material_list_size());
    // Grows whether the melting succeeded or not: four runes of quality 3 add 3 * 10 * 4 = 120.
    peer.role().info.set_runnestone_composite_return(peer.role().info.runnestone_composite_return() +
                                                     reply.add_value());
    reply.set_result(succeeds);
    peer.send(reply);
});

const Rule<msg::msgc10466> reward([](Peer& peer, const msg::msgc10466&) {
    const int cap = argOf("rune_melting_max_integral"),
              value = static_cast<int>(peer.role().info.runnestone_composite_return());
    if (value < cap) return refuse<msg::msgs10466>(peer, kInvalid);
    // Only the cap is deducted and the surplus stays: 1250 with a cap of 1000 leaves 250.
    peer.role().info.set_runnestone_composite_return(value - cap);
    giveItems(peer, argsOf("rune_melting_max_return_item"));
    msg::msgs10466 reply;
    reply.set_cost_value(cap);
    peer.send(reply);
});

struct Casts {
    // Casting the same rune again replaces its unsaved result.
    std::map<int64_t, msg::msgrunestone_info> results;  // by rune, not saved yet
};

const Rule<msg::msgc10463> castAnew([](Peer& peer, const msg::msgc10463& request) {
    // Not freeRune, so a rune that is being worn can be cast anew too.
    const msg::msgbagitem* rune = findItem(peer, request.item_uid());
    const int typeId = rune ? static_cast<int>(rune->type_id()) : 0;
    const auto row = rowOf("RuneSynthesisConfig", "id", typeId);
    if (row.is_null()) return refuse<msg::msgs10463>(peer, kInvalid);
    ItemCounts costs = row["cost"];
    const ItemCounts rare = row["rare_item"];
    // The same flag adds the rare item to the price and favours rare skills in the cast, so one
    // doesn't happen without the other. A row without a rare item ignores the wish.
    const bool usesRare = request.is_use_specialitem() == 1 && !rare.empty();
    if (usesRare) costs.push_back(rare.front());
    // The price is for the preview; saving it later costs nothing more, and leaving it unsaved
    // returns nothing.
    if (const int error = spend(peer, costs)) return refuse<msg::msgs10463>(peer, error);
    msg::msgs10463 reply;
    *reply.mutable_item_preview() = *rune;
    *reply.mutable_item_preview()->mutable_msgrunestone_info() =
        peer.role().state<Casts>().results[request.item_uid()] = cast(typeId, qualityOf(*rune), usesRare);
    peer.send(reply);
});

const Rule<msg::msgc10464> save([](Peer& peer, const msg::msgc10464& request) {
    auto& results = peer.role().state<Casts>().results;
    // Takes the result out of the map, so it can be saved only once; without a cast before it the
    // node is empty and the request is refused.
    const auto result = results.extract(request.item_uid());
    const bool isSaved = result && changeItem(peer, request.item_uid(), [&result](msg::msgbagitem& rune) {
                             *rune.mutable_msgrunestone_info() = result.mapped();
                         });
    if (!isSaved) return refuse<msg::msgs10464>(peer, kInvalid);
    msg::msgs10464 reply;
    reply.set_item_uid(request.item_uid());
    peer.send(reply);
});

const Rule<msg::msgc10465> openSlot([](Peer& peer, const msg::msgc10465& request) {
    enum {
        kLevel = 1,
        kStar = 2
    };
    const msg::msghero* hero = findHero(peer, request.card_id());
    // The row's id joins quality and slot: quality 4 and slot 2 give 402.
    const auto row = hero ? rowOf("RuneSoltConfig", "id", static_cast<int>(hero->quality()) * 100 + request.pos())
                          : nlohmann::json();
    // An unknown hero has a null row, which ends the test before the hero is dereferenced. A slot
    // that is open already is refused.
    if (row.is_null() || std::ranges::count(hero->runestone_pos_list(), request.pos()) > 0)
        return refuse<msg::msgs10465>(peer, kInvalid);
    // All conditions must hold; kinds other than these two are passed over.
    for (const auto& [kind, value] : row["condition"].get<std::vector<std::pair<int, int>>>()) {
        if ((kind == kLevel && hero->level() < value) || (kind == kStar && hero->starlv() < value))
            return refuse<msg::msgs10465>(peer, kInvalid);
    }
    ItemCounts costs = row["need_item"];
    // A list of exactly two items is the whole price; with any other length, pieces of this hero
    // are added.
    if (costs.size() != 2) costs.emplace_back(pieceOf(static_cast<int>(hero->type_id())), row["need_card"]);
    if (const int error = spend(peer, costs)) return refuse<msg::msgs10465>(peer, error);
    changeHero(peer, request.card_id(), [&request](msg::msghero& card) {
        // Both lists must grow together, because wear and setRune use the index of one for the
        // other; 0 marks the empty slot.
        card.add_runestone_pos_list(request.pos());
        card.add_runestone_id_list(0);
    });
    msg::msgs10465 reply;
    reply.set_card_id(request.card_id());
    reply.set_pos(request.pos());
    peer.send(reply);
});

}  // namespace
