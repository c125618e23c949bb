/*
 * Keeps the beasts of each lord and the positions where they stand, lets them grow, and brings
 * them into battle. One saved state, Beasts, holds both maps, and the requests, the battle bonuses
 * and addBeast all reach it through beastsOf. A beast must be owned before it can stand in a
 * position, and the battle code relies on this when it looks beasts up without a check. The beast
 * in position 1 fights beside the army, while those in all positions strengthen it.
 */
#include <algorithm>
#include <map>

#include "Commands.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "heroes/Beasts.h"
#include "items/Items.h"
#include "proto/Monster.pb.h"
#include "shared/heroes/BeastWorth.h"

// The mythical beasts (神兽): level, stars and positions, and how players get new ones.

namespace {

constexpr int kCannotGrow = 14301, kNoPlace = 14303, kMaxStar = 5;

struct Beasts {
    struct Beast {
        int level = 1, star = 0, exp = 0;
        FIELDS(level, star, exp);
    };
    // A new state starts with these two beasts at level 1.
    std::map<int, Beast> owned{{100001, {}}, {100002, {}}};
    std::map<int, int> places;  // beast ids by position
    SAVED_AS("Beasts", owned, places);
    // Drops beasts that the table no longer has, and then the positions that point to them. The
    // order matters: the second step compares with the shortened map. Without it, owned.at would
    // throw in battle. Positions that hold 0 go too, which means the same as an empty position.
    void fitTables() {
        owned = knownIds<MythicalAnimalsAttributeConfig>(owned);
        std::erase_if(places, [this](const auto& place) { return !owned.contains(place.second); });
    }
};

Beasts& beastsOf(Peer& peer) { return peer.role().state<Beasts>(); }
// Also serves as a check that the lord owns the beast, as in deploy.
Beasts::Beast& beastOf(Peer& peer, int beastId) {
    Beasts::Beast* beast = findIn(beastsOf(peer).owned, beastId);
    if (!beast) refuse(kCannotGrow);
    return *beast;
}

void tell(msg::msgmonster& out, int beastId, const Beasts::Beast& beast) {
    out.set_type_id(beastId);
    out.set_level(beast.level);
    out.set_star(beast.star);
    out.set_exp(beast.exp);
}
// The position list has one entry for each row of the table, in its order, with 0 for an empty
// position.
void sendToAll(Peer& peer, msg::msgs14300& out) {
    const Beasts& beasts = beastsOf(peer);
    for (const auto& row : MythicalAnimalsPositionConfig::rows()) out.add_pos_list(valueIn(beasts.places, row.id));
    for (const auto& [beastId, beast] : beasts.owned) tell(*out.add_monster_list(), beastId, beast);
}

const Rule all([](Peer& peer, const msg::msgc14300&, msg::msgs14300& reply) { sendToAll(peer, reply); });
const Rule one([](Peer& peer, const msg::msgc14304& request, msg::msgs14304& reply) {
    tell(*reply.mutable_monster(), request.type_id(), beastOf(peer, request.type_id()));
});

// --- level and stars

Found<MythicalAnimalsExpConfig> nextLevelOf(Peer& peer, const Beasts::Beast& beast) {
    // Returns null at the end of the table and also while the lord's own level is too low for the
    // next row.
    const auto next = MythicalAnimalsExpConfig::find(beast.level + 1);
    return next && next->need_level <= attrOf(peer, PlayerAttr::level) ? next : nullptr;
}
// The experience that the beast needs to leave its present level, cut to a whole number.
int64_t barOf(int beastId, const Beasts::Beast& beast) {
    return static_cast<int64_t>(MythicalAnimalsAttributeConfig::find(beastId)->exp_coefficient *
                                MythicalAnimalsExpConfig::find(beast.level)->exp);
}

// Fills the progress bar with the largest fruits that fit, and the rest of it with the smallest ones. If there are too
// few fruits, the beast gets all of them. The experience that is left over from the last fruit counts for the next
// levels.
const Rule feed([](Peer& peer, const msg::msgc14301& request, msg::msgs14301&) {
    Beasts::Beast& beast = beastOf(peer, request.type_id());
    if (!nextLevelOf(peer, beast)) refuse(kCannotGrow);
    auto fruits = ArgConfig::getPairs("mythical_animals_level_up_item");
    std::ranges::sort(fruits, std::greater(), &std::pair<int, int>::second);
    // The stored experience can already exceed the bar if the lord's level held the beast back
    // earlier. Then nothing is missing, no fruit is eaten, and the loop below still raises the
    // level.
    const int64_t missing = std::max<int64_t>(barOf(request.type_id(), beast) - beast.exp, 0);
    int64_t left = missing;
    std::map<int, int64_t> eaten;
    for (const auto& [itemId, exp] : fruits) {
        // With fruits worth 500 and 100 and 1230 missing, this takes two large and two small ones,
        // if the lord has them, and leaves 30.
        const int64_t count = std::min(countOf(peer, itemId), left / exp);
        if (count > 0) eaten[itemId] = count;
        left -= count * exp;
    }
    // Covers the rest from the smallest fruit upwards, going to a larger kind only when the
    // smaller is used up. In the example one more small fruit brings left from 30 to -70.
    for (auto fruit = fruits.rbegin(); fruit != fruits.rend() && left > 0; ++fruit) {
        while (left > 0 && countOf(peer, fruit->first) > eaten[fruit->first]) {
            ++eaten[fruit->first];
            left -= fruit->second;
        }
    }
    // The lookup in the loop above creates entries with a count of 0. They must go, or the test
    // for an empty meal would fail.
    std::erase_if(eaten, [](const auto& entry) { return entry.second == 0; });
    if (eaten.empty() && missing > 0) refuse(kItemLack);
    refuseIf(spend(peer, ItemCounts(std::vector<std::pair<int, int64_t>>(eaten.begin(), eaten.end()))));
    // A negative left is the surplus: 1230 + 70 = 1300 is added. A positive one means that the
    // fruits ran out.
    beast.exp += static_cast<int>(missing - left);
    const int before = beast.level;
    // Subtracts the bar of the old level before raising it, because barOf depends on the level. If
    // the lord's level stops the growth, the rest of the experience stays with the beast.
    while (nextLevelOf(peer, beast) && beast.exp >= barOf(request.type_id(), beast)) {
        beast.exp -= static_cast<int>(barOf(request.type_id(), beast));
        ++beast.level;
    }
    if (beast.level > before) countMission(peer, ProgressType::kBeastRaised, 0, beast.level - before);
});

const Rule raiseStar([](Peer& peer, const msg::msgc14302& request, msg::msgs14302&) {
    Beasts::Beast& beast = beastOf(peer, request.type_id());
    const auto row = MythicalAnimalsStarConfig::of(request.type_id(), beast.star);
    // The row belongs to the present star and holds the price and the beast level for the next
    // one.
    if (!row || beast.star >= kMaxStar || beast.level < row->need_level) refuse(kCannotGrow);
    refuseIf(spend(peer, row->star_up_cost));
    ++beast.star;
});

// --- positions

const Rule deploy([](Peer& peer, const msg::msgc14303& request, msg::msgs14303& reply) {
    Beasts& beasts = beastsOf(peer);
    const auto place = MythicalAnimalsPositionConfig::find(request.pos());
    const int beastId = request.type_id();
    if (!place || attrOf(peer, PlayerAttr::level) < place->need_level) refuse(kNoPlace);
    // Id 0 clears the position and needs no beast.
    if (beastId != 0) {
        beastOf(peer, beastId);
        const bool stands =
            std::ranges::any_of(beasts.places, [&](const auto& entry) { return entry.second == beastId; });
        // A beast can stand only once, so to move it the player must first clear its old position.
        if (stands) refuse(kNoPlace);
        countMission(peer, ProgressType::kBeastPlaced);
    }
    beasts.places[request.pos()] = beastId;
    reply.set_type_id(beastId);
});

// --- new beasts

const Rule make([](Peer& peer, const msg::msgc14305& request, msg::msgs14305&) {
    const auto row = MythicalAnimalsAttributeConfig::find(request.type_id());
    // Ownership is checked before the payment, since addBeast would only return false for a beast
    // that he already has.
    if (!row || beastsOf(peer).owned.contains(row->id)) refuse(kCannotGrow);
    refuseIf(spend(peer, {{row->need_item.first, row->need_item.second}}));
    addBeast(peer, row->id);
});

const Command beast("beast", [](Peer& peer, int beastId, int level, int stars) {
    if (!MythicalAnimalsAttributeConfig::find(beastId) || level < 0 || stars < 0 || stars > kMaxStar ||
        (level > 0 && !MythicalAnimalsExpConfig::find(level)))
        refuse(kNoCommand);
    // Replaces an owned beast completely, so its experience is lost. Level 0 is accepted and
    // becomes 1.
    beastsOf(peer).owned[beastId] = {.level = std::max(level, 1), .star = stars};
    msg::msgs14300 news;
    sendToAll(peer, news);
    peer.send(news);
});

// --- battle

const SideBonus companion([](Peer& peer, FightSide& side) {
    // Only position 1 provides the companion.
    const int beastId = valueIn(beastsOf(peer).places, 1);
    if (beastId == 0) return;
    const Beasts::Beast& beast = beastsOf(peer).owned.at(beastId);
    side.beastId = beastId;
    side.beastLevel = beast.level;
    side.beastStar = beast.star;
});
const ArmyBonus strength([](Peer& peer, ArmyBonusSum& all) {
    const Beasts& beasts = beastsOf(peer);
    for (const auto& [pos, beastId] : beasts.places) {
        if (beastId == 0) continue;
        const Beasts::Beast& beast = beasts.owned.at(beastId);
        all.add(BeastWorth::forHeroes(*MythicalAnimalsAttributeConfig::find(beastId), beast.level, beast.star));
    }
});

}  // namespace

bool addBeast(Peer& peer, int beastId) {
    // The table is checked first, so an unknown id never enters the map. try_emplace leaves the
    // level and stars of an owned beast untouched.
    const bool isNew = MythicalAnimalsAttributeConfig::find(beastId) &&
                       beastsOf(peer).owned.try_emplace(beastId, Beasts::Beast{}).second;
    if (!isNew) return false;
    msg::msgs14306 news;
    tell(*news.mutable_monster(), beastId, beastsOf(peer).owned[beastId]);
    peer.send(news);
    return true;
}
