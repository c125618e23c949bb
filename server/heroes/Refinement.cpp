/*
 * Handles the merging of items, their placing on a hero and the step to his next level, and turns
 * the result into fight attributes. The saved protobuf record is never edited in place: refineOf
 * reads it into a HeroRefine value, the code changes that value, and keep writes the whole record
 * anew. Costs, limits and attributes come from the shared RefineWorth, while roomFor and wear
 * carry the work for both wearing requests.
 */
#include <algorithm>

#include "Commands.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "proto/Refinemen.pb.h"
#include "proto/type2.pb.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/RefineWorth.h"

// The refinement of heroes. The player makes items and puts them into the four positions of a level. When all positions
// are full, the hero can reach the next level.

namespace {

// The codes have the same numbers as some of the requests below, but they are answers: too few
// items to merge, an item that can't be put in, and a level whose positions aren't full.
enum ErrorCode {
    kLack = 14200,
    kNotWearable = 14201,
    kNotFull = 14202
};

HeroRefine refineOf(const msg::msghero& hero) { return RefineWorth::refineOf(hero.refinemen_info()); }

// Besides the level and the counts, the record holds the item and the needed number of each
// position, taken from the config for `refine.level`. A change of level must therefore go through
// here, or these fields would still describe the old level.
msg::msgrefinemen& keep(msg::msghero& hero, const HeroRefine& refine) {
    msg::msgrefinemen& record = *hero.mutable_refinemen_info();
    record.Clear();
    record.set_level(refine.level);
    for (int pos = 1; pos <= HeroRefine::kPositions; ++pos) {
        const auto [itemId, needed] = RefineWorth::getConfigItem(refine.level, pos);
        msg::msgrefinemenpos& item = *record.add_item_list();
        item.set_id(itemId);
        item.set_pos(pos);
        item.set_cur_num(refine.getItemNum(pos));
        item.set_max_num(needed);
    }
    return record;
}

const LevelRequirement opening([] { return argOf("hero_refinementConfig_open_level"); }, {14200, 14201, 14202, 14203});

// The client gets the reply before the new item appears in the bag.
const Rule merge([](Peer& peer, const msg::msgc14200& request) {
    const int itemId = static_cast<int>(request.item_type_id());
    // The shared code can't see the bag, so it asks for the counts through the lambda. The costs
    // it returns are what is spent below.
    const RefineWorth::Merge way = RefineWorth::getMerge(itemId, [&peer](int id) { return countOf(peer, id); });
    if (!way.isPossible) refuse(kLack);
    refuseIf(spend(peer, way.costs));
    msg::msgs14200 reply;
    reply.set_item_type_id(itemId);
    peer.send(reply);
    giveItems(peer, {{itemId, 1}});
});

// Returns how many items the player can put into this position now.
int roomFor(Peer& peer, const msg::msghero& hero, int pos) {
    const HeroRefine refine = refineOf(hero);
    const auto [itemId, needed] = RefineWorth::getConfigItem(refine.level, pos);
    const auto item = RefinementItemAttributeConfig::find(itemId);
    if (!item || refine.level >= RefineWorth::getMaxRefineLv() || hero.level() < item->wear_level) return 0;
    // With 10 needed, 4 already put in and 3 in the bag, this is min(6, 3) = 3.
    return static_cast<int>(std::min<int64_t>(needed - refine.getItemNum(pos), countOf(peer, itemId)));
}
// Doesn't check the limits itself: the caller must pass a count between 1 and roomFor. The payment
// comes before the record changes, so a refused one leaves the hero as he was. Positions count
// from 1, the array from 0.
void wear(Peer& peer, msg::msghero& hero, int pos, int count) {
    HeroRefine refine = refineOf(hero);
    refuseIf(spend(peer, {{RefineWorth::getConfigItem(refine.level, pos).first, count}}));
    refine.items[static_cast<size_t>(pos - 1)] += count;
    keep(hero, refine);
    countMission(peer, ProgressType::kRefinementWorn, 0, count);
}
const Rule wearOne([](Peer& peer, const msg::msgc14201& request, msg::msgs14201& reply) {
    msg::msghero& hero = needHero(peer, request.hero_id());
    const msg::msgbagitem* item = findItem(peer, request.item_id());
    // The request names an item in the bag by its uid, so its type has to be compared with the one
    // that this position takes at the current level.
    const int wanted = RefineWorth::getConfigItem(refineOf(hero).level, request.pos()).first;
    if (!item || item->type_id() != wanted || roomFor(peer, hero, request.pos()) < 1) refuse(kNotWearable);
    wear(peer, hero, request.pos(), 1);
    *reply.mutable_refinemen_info() = hero.refinemen_info();
});
const Rule wearAll([](Peer& peer, const msg::msgc14203& request, msg::msgs14203& reply) {
    msg::msghero& hero = needHero(peer, request.hero_id());
    bool isAny = false;
    for (int pos = 1; pos <= HeroRefine::kPositions; ++pos) {
        // Asked anew for each position, after the earlier ones have been paid. If two positions
        // take the same item and the bag has 5, the first may use 3 and the second then sees only
        // 2.
        const int count = roomFor(peer, hero, pos);
        if (count > 0) wear(peer, hero, pos, count);
        isAny |= count > 0;
    }
    // Positions without room are skipped silently; the request fails only if nothing at all could
    // be put in.
    if (!isAny) refuse(kNotWearable);
    *reply.mutable_refinemen_info() = hero.refinemen_info();
});

// The new value names only the level, so the items put in so far aren't carried over to it.
const Rule refine([](Peer& peer, const msg::msgc14202& request, msg::msgs14202& reply) {
    msg::msghero& hero = needHero(peer, request.hero_id());
    const HeroRefine now = refineOf(hero);
    if (!RefineWorth::isCanUpgrade(now)) refuse(kNotFull);
    *reply.mutable_refinemen_info() = keep(hero, {.level = now.level + 1});
});

// Command for developers: sets the refinement level of a hero, for example "refine 10001 12".
const Command level("refine", [](Peer& peer, int heroId, int refineLv) {
    // The command takes the type id of a hero, but changeHero needs his uid.
    const msg::msghero* hero = findIn(heroesOf(peer), heroId, &msg::msghero::type_id);
    if (!hero) refuse(kNoHero);
    changeHero(peer, hero->id(), [refineLv](msg::msghero& changed) { keep(changed, {.level = refineLv}); });
});

// Only reports what the refinement gives back; the hero is const here and his record stays.
const HeroReset items([](Peer&, const msg::msghero& hero) {
    const auto all = RefineWorth::getRebornReturn(refineOf(hero));
    return ItemCounts(all.begin(), all.end());
});

AttrByReach skillsOf(const msg::msghero& hero) {
    return RefineWorth::getAddTypeSkillAttr(static_cast<int>(hero.type_id()), refineOf(hero).level);
}
// Adds three parts: the items of this hero, the part of his skills that is for himself, and what
// the skills of all the lord's heroes give to his country. The loop also visits the hero himself,
// so his own shared part comes in through `all`.
const HeroBonus strength([](Peer& peer, const msg::msghero& card, FightHero& hero) {
    SharedAttr all;
    for (const msg::msghero& other : heroesOf(peer)) {
        if (other.refinemen_info().level() > 0) all.update(static_cast<int>(other.type_id()), skillsOf(other));
    }
    hero.add(RefineWorth::getTotalItemAttr(refineOf(card)));
    hero.add(skillsOf(card)[HeroAddType::Single]);
    hero.add(all.getAttr(HeroConfig::find(hero.heroId)->country));
});

}  // namespace
