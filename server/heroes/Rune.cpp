/*
 * Lets heroes wear runes, combines several runes into one of the next type, recasts the attributes
 * and skills of a rune, and opens slots for them. castRune makes the random values for both making
 * and recasting and leaves the bag alone; its callers decide what to do with the result. A recast
 * takes two requests: castAnew stores the values in Casts and shows them, and save moves them into
 * the rune. Each try at combining also adds to a sum in the role's info, which reward exchanges
 * for items.
 */
#include <algorithm>
#include <map>
#include <set>

#include "Tables.h"
#include "activities/Missions.h"
#include "heroes/Heroes.h"
#include "heroes/Runes.h"
#include "items/Items.h"
#include "items/Pool.h"
#include "platform/Random.h"
#include "proto/Runestone.pb.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/RuneTables.h"
#include "shared/items/ItemConfig.h"
#include "shared/items/ItemTables.h"

// The runes (符石): wearing, making and recasting them. The server sends the changed bag and hero before the reply.

namespace {

constexpr int kUnusable = 10461, kBestQuality = 6;

int qualityOf(const msg::msgbagitem& rune) { return ItemConfig::find(rune.type_id())->quality; }

// Returns the type of a skill. Of several skills with the same type only the best one counts.
int familyOf(int skillId) { return PassiveSkillTakeConfig::find(skillId)->type; }

// Returns a rune in the bag, or null if a hero wears it or if there is no such rune.
const msg::msgbagitem* freeRune(Peer& peer, int64_t uid) {
    const msg::msgbagitem* item = findItem(peer, uid);
    // An item is a rune if RuneSynthesisConfig has a row for its type. castRune uses that same row
    // without a check.
    const bool isRune = item && RuneSynthesisConfig::find(item->type_id());
    return isRune && item->equip_card_id() == 0 ? item : nullptr;
}

}  // namespace

// The type must have a row in both RuneSynthesisConfig and ItemConfig, as neither result is
// checked for null.
msg::msgrunestone_info castRune(int typeId, bool isRareSure) {
    constexpr int kWorst = 1, kBest = 4;  // ids of the first and the last attribute library
    const auto row = RuneSynthesisConfig::find(typeId);
    msg::msgrunestone_info info;
    std::vector<std::pair<int, int>> attributes;
    for (const AttributeLibraryConfig& attribute : AttributeLibraryConfig::rows()) {
        // The library is one below the quality, within 1 to 4: quality 1 gives library 1, quality
        // 3 gives 2 and quality 6 gives 4.
        if (attribute.library == std::clamp(ItemConfig::find(typeId)->quality - 1, kWorst, kBest))
            attributes.emplace_back(attribute.id, attribute.weight);
    }
    // Each drawn attribute leaves the list, so a rune can't get the same one twice. This relies on
    // the library having at least `attributeNum` rows.
    for (int i = 0; i < row->attributeNum; ++i) {
        const int drawn = drawByWeight(attributes);
        info.add_atr_id_list(drawn);
        std::erase_if(attributes, [drawn](const auto& attribute) { return attribute.first == drawn; });
    }
    // The drawn library lists one quality for each skill that the rune gets. `families` keeps out
    // skills whose type is already on the rune, since the second would not count.
    const int library = drawByWeight(row->skills);
    std::set<int> families;
    for (const int level : SkillLibraryConfig::find(library)->qualities) {
        std::vector<int> common, rare;
        for (const RuneSkillConfig& skill : RuneSkillConfig::rows()) {
            if (skill.quality == level && !families.contains(familyOf(skill.id)))
                (skill.isRare ? rare : common).push_back(skill.id);
        }
        // Normally common and rare skills share one list. With 2 rare and 8 common ones, the draw
        // is among all 10; with `isRareSure` it is among the 2. Common ones still step in when no
        // rare one of this quality is left.
        if (!isRareSure || rare.empty()) rare.insert(rare.end(), common.begin(), common.end());
        const int drawn = randomOf(rare);
        info.add_skill_list(drawn);
        families.insert(familyOf(drawn));
    }
    return info;
}

namespace {

const Rule wear([](Peer& peer, const msg::msgc10461& request) {
    const msg::msghero* hero = findHero(peer, request.card_id());
    // For an unknown hero this is an empty list, so the search below fails and the request is
    // refused before `hero` is used. A uid of 0 asks to take the rune off.
    const auto& open = hero ? hero->runestone_pos_list() : msg::msghero::default_instance().runestone_pos_list();
    const auto place = std::ranges::find(open, request.pos());
    if (place == open.end() || (request.item_uid() != 0 && !freeRune(peer, request.item_uid()))) refuse(kUnusable);
    // The two lists of a hero run in parallel: the position at one index has its rune at the same
    // index of the other. The old uid must be read before changeHero overwrites it.
    const int64_t old = hero->runestone_id_list(static_cast<int>(place - open.begin()));
    wearItem(peer, old, 0);
    wearItem(peer, request.item_uid(), request.card_id());
    changeHero(peer, request.card_id(), [&](msg::msghero& card) {
        setAt(*card.mutable_runestone_pos_list(), *card.mutable_runestone_id_list(), request.pos(), request.item_uid());
    });
    msg::msgs10461 reply;
    reply.set_item_uid(request.item_uid());
    reply.set_card_id(request.card_id());
    reply.set_pos(request.pos());
    peer.send(reply);
    if (request.item_uid() != 0) countMission(peer, ProgressType::kRuneWorn);
});

const Rule make([](Peer& peer, const msg::msgc10462& request, msg::msgs10462& reply) {
    // A rune sent twice makes this set smaller than the list, which the check below refuses before
    // anything is taken.
    const std::set<int64_t> uids(request.material_list().begin(), request.material_list().end());
    const auto chance = RuneProbabilityConfig::find(request.material_list_size());
    int quality = 0, typeId = 0;
    std::vector<std::pair<int64_t, int64_t>> taken;
    for (const int64_t uid : request.material_list()) {
        const msg::msgbagitem* rune = freeRune(peer, uid);
        // All materials must have the same quality. The new type follows the last rune of the
        // list, while the items for a failure follow the first.
        if (!rune || (quality != 0 && qualityOf(*rune) != quality)) refuse(kUnusable);
        quality = qualityOf(*rune);
        typeId = static_cast<int>(rune->type_id());
        reply.add_material_list(typeId);
        taken.emplace_back(uid, 1);
    }
    const bool isValid =
        chance && quality < kBestQuality && static_cast<int>(uids.size()) == request.material_list_size();
    if (!isValid) refuse(kUnusable);
    // `radio` is a fraction: 0.25 becomes 25, so the rolls 1 to 25 of 100 succeed.
    const bool succeeds = randomBetween(1, 100) <= chance->radio * 100;
    msg::msgbagitem made;
    ItemCounts back;
    if (succeeds) {
        made.set_type_id(typeId + 1);
        *made.mutable_msgrunestone_info() = castRune(typeId + 1);
    } else {
        back = RuneSynthesisConfig::find(reply.material_list(0))->failure;
        // The config gives the items for one material: a count of 2 with 4 runes gives back 8.
        for (auto& [id, count] : back) count *= reply.material_list_size();
    }
    takeItems(peer, taken);
    if (succeeds) addItem(peer, made);
    giveItems(peer, back);
    // The client adds this value to its own sum, so the server has to store the same sum.
    reply.set_add_value(quality * 10 * reply.material_list_size());
    // Grows whether or not the making succeeds: 4 runes of quality 3 add 3 * 10 * 4 = 120.
    peer.role().info.set_runnestone_composite_return(peer.role().info.runnestone_composite_return() +
                                                     reply.add_value());
    reply.set_result(succeeds);
});

const Rule reward([](Peer& peer, const msg::msgc10466&, msg::msgs10466& reply) {
    const int cap = argOf("rune_melting_max_integral"),
              value = static_cast<int>(peer.role().info.runnestone_composite_return());
    if (value < cap) refuse(kNotEarned);
    // One request takes one share and keeps the rest: with a cap of 100, a sum of 250 falls to 150
    // and can be claimed again.
    peer.role().info.set_runnestone_composite_return(value - cap);
    giveItems(peer, ArgConfig::getPairs("rune_melting_max_return_item"));
    reply.set_cost_value(cap);
});

// Saved with the role, so a preview outlasts the session. A newer cast of the same rune replaces
// the older one.
struct Casts {
    // Recast values by rune uid; the player hasn't accepted them yet.
    std::map<int64_t, msg::msgrunestone_info> results;
    SAVED_AS("Casts", results);
};

const Rule castAnew([](Peer& peer, const msg::msgc10463& request, msg::msgs10463& reply) {
    // findItem rather than freeRune, so a rune that a hero wears can be recast too.
    const msg::msgbagitem* rune = findItem(peer, request.item_uid());
    const int typeId = rune ? static_cast<int>(rune->type_id()) : 0;
    const auto row = RuneSynthesisConfig::find(typeId);
    if (!row) refuse(kUnusable);
    ItemCounts costs = row->cost;
    const ItemCounts rare = row->rareItem;
    // If the type has no rare item, the wish is ignored and the cast is a common one. Otherwise
    // only the first item of the list is charged.
    const bool usesRare = request.is_use_specialitem() == 1 && !rare.empty();
    if (usesRare) costs.push_back(rare.front());
    const msg::msgrunestone_info cast = castRune(typeId, usesRare);
    refuseIf(spend(peer, costs));
    // Stored only after the payment. The rune in the bag keeps its old values; the reply shows a
    // copy with the new ones.
    peer.role().state<Casts>().results[request.item_uid()] = cast;
    *reply.mutable_item_preview() = *rune;
    *reply.mutable_item_preview()->mutable_msgrunestone_info() = cast;
});

const Rule save([](Peer& peer, const msg::msgc10464& request, msg::msgs10464&) {
    auto& results = peer.role().state<Casts>().results;
    // Extracting removes the entry, so one cast can't be saved twice. The node still owns the
    // values while changeItem copies them.
    const auto result = results.extract(request.item_uid());
    const bool isSaved = result && changeItem(peer, request.item_uid(), [&result](msg::msgbagitem& rune) {
                             *rune.mutable_msgrunestone_info() = result.mapped();
                         });
    if (!isSaved) refuse(kUnusable);
});

const Rule openSlot([](Peer& peer, const msg::msgc10465& request, msg::msgs10465&) {
    const msg::msghero& hero = needHero(peer, request.card_id());
    if (std::ranges::count(hero.runestone_pos_list(), request.pos()) > 0) refuse(kConditionNotMet);
    payForSolt(peer, hero, soltOf<RuneSoltConfig>(hero, request.pos()), kConditionNotMet);
    changeHero(peer, request.card_id(), [&request](msg::msghero& card) {
        // Both lists must grow together, as wear uses an index of one for the other. The 0 means
        // an empty slot.
        card.add_runestone_pos_list(request.pos());
        card.add_runestone_id_list(0);
    });
});

}  // namespace
