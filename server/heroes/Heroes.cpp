/*
 * Keeps the lord's heroes, gives new ones, resets them and sends them to the client. Access goes
 * through stateOf(), which fills an empty list and renews the free resets in a new week. The saved
 * list is itself the message for the client. findHero() and needHero() return heroes inside this
 * list, and code that changes them must send them itself, while changeHero() does both. A reset
 * collects its refunds from functions registered with HeroReset.
 */
#include <algorithm>
#include <map>

#include "Commands.h"
#include "RepeatedFields.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "items/Pool.h"
#include "proto/Hero.pb.h"
#include "proto/hero2.pb.h"
#include "proto/type2.pb.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroUtil.h"
#include "war/Wars.h"

// The list of the lord's heroes: new heroes and the reset of a hero. The other files in this folder contain the rules
// for single features, such as equipment or recruiting.

namespace {

struct Heroes {
    msg::msgs10400 list;
    int64_t week = serverWeekNow();
    SAVED_SEPARATELY("Heroes", list, week);
    // Replaces the heroes who aren't in HeroConfig.
    void fitTables() {
        auto& heroes = *list.mutable_hero_list();
        std::vector<int> ids;
        for (const msg::msghero& hero : heroes) ids.push_back(static_cast<int>(hero.type_id()));
        ids = nearestHeroes(std::move(ids));
        for (int i = 0; i < heroes.size(); ++i) {
            const int id = ids[static_cast<size_t>(i)];
            if (heroes[i].type_id() == id) continue;
            // The replacement keeps the uid, level and stars, and the quality rises at least to
            // the first quality of the new type.
            heroes[i].set_type_id(id);
            if (const auto row = HeroConfig::find(id))
                heroes[i].set_quality(std::max<int64_t>(heroes[i].quality(), row->quality));
        }
        // If the lord has more heroes than HeroConfig, some are missing.
        eraseIf(heroes, [](const auto& hero) { return hero.type_id() == 0; });
    }
};

Heroes& stateOf(Peer& peer) {
    Heroes& heroes = peer.role().state<Heroes>();
    if (heroes.list.hero_list_size() == 0) {
        for (const auto& message : readInitialData(peer.role(), "hero")) heroes.list.MergeFrom(*message);
        heroes.fitTables();
    }
    // The first access in a new week sets the counter back. Free resets left from before are
    // replaced, not added to.
    if (std::exchange(heroes.week, serverWeekNow()) != serverWeekNow())
        heroes.list.set_card_reset_times(HeroUtil::kMaxHeroResetFreeTimes);
    return heroes;
}

// The id must be in HeroConfig. Stars, points, fates and other fields that aren't set here stay
// empty, and the reset relies on that.
msg::msghero newHero(int64_t uid, int heroId) {
    msg::msghero hero;
    hero.set_id(uid);
    hero.set_type_id(heroId);
    hero.set_level(1);
    hero.set_quality(HeroConfig::find(heroId)->quality);
    hero.set_force_type(1);
    return hero;
}

// HeroReset constants register while static objects are being built. As a local static, the list
// exists from the first call, whatever the order of the source files.
std::vector<HeroReset::Work>& resets() {
    static std::vector<HeroReset::Work> all;
    return all;
}

const Rule list([](Peer& peer, const msg::msgc10400&) { sendHeroes(peer); });
// If the player has used his free reset of points, sends the list of heroes again after midnight. The list tells the
// client that the next free reset is available.
const RoleRule washDay(nullptr, [](Peer& peer) {
    const msg::msgs10400& told = heroListOf(peer);
    // A counter that was never set is skipped. sendHeroes() stores 1 in it, so the list goes out
    // once and not again until the points are reset.
    if (told.has_point_reset_times() && told.point_reset_times() == 0 && !peer.role().today<PointWash>().isDone)
        sendHeroes(peer);
});

// --- commands for developers: give the lord one hero or all heroes, with the chosen level and stars

constexpr int64_t kFirstUid = 8000000;  // plus the hero id: uid of a new hero

void raise(Peer& peer, int heroId, int64_t level, int64_t stars) {
    auto& all = *stateOf(peer).list.mutable_hero_list();
    auto hero = std::ranges::find(all, heroId, &msg::msghero::type_id);
    if (hero == all.end()) {
        *all.Add() = newHero(kFirstUid + heroId, heroId);
        // Add() can move the list's array, so the old iterator can't be used any more.
        hero = std::prev(all.end());
    }
    hero->set_level(std::max<int64_t>(level, 1));
    hero->set_starlv(stars);
}
const Command oneHero("hero", [](Peer& peer, int heroId, int level, int stars) {
    if (!HeroConfig::find(heroId)) refuse(kNoHero);
    raise(peer, heroId, level, stars);
    sendHeroes(peer);
});
const Command allHeroes("heroes", [](Peer& peer, int level, int stars) {
    for (const auto& row : HeroConfig::rows()) {
        if (row.country > 0) raise(peer, row.id, level, stars);  // the city wall has no country
    }
    sendHeroes(peer);
});

// --- reset of a hero

const Rule reset([](Peer& peer, const msg::msgc10416& request, msg::msgs10416& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    auto& counters = stateOf(peer).list;
    std::map<int, int64_t> all;
    // These functions read the hero's growth, so they run before he is replaced. Counts of the
    // same item are added up: 100 from one function and 50 from another become 150.
    for (const HeroReset::Work& work : resets()) {
        for (const auto& [id, count] : work(peer, hero)) all[id] += count;
    }
    if (counters.card_reset_times() > 0) {
        counters.set_card_reset_times(counters.card_reset_times() - 1);
    } else if (spend(peer, {{HeroUtil::kHeroResetItem, 1}}) != 0) {  // without a reset card, the reset costs diamonds
        // Only resets paid with diamonds count here. The second one takes the price from row 2,
        // and from the fifth on it stays at row 5.
        const int times = counters.gold_reset_times() + 1;
        const int64_t price = ResetHeroConfig::find(std::min(times, 5))->price;
        refuseIf(spend(peer, {{Item::diamond, price}}));
        counters.set_gold_reset_times(times);
    }
    // The new hero has no tactics, so these items must lose their wearer while the list still
    // exists.
    for (const int64_t uid : hero.tactics_info().tactics_id_list()) wearItem(peer, uid, 0);
    giveItems(peer, ItemCounts(all.begin(), all.end()));
    const msg::msghero old = hero;
    // The uid stays the same, so the items he wears still point to him. What isn't copied below,
    // such as level, stars, points, fates and deputies, is lost.
    hero = newHero(old.id(), static_cast<int>(old.type_id()));
    hero.set_magic_weapon_id(old.magic_weapon_id());
    *hero.mutable_equips_pos() = old.equips_pos();
    *hero.mutable_equips_id() = old.equips_id();
    *hero.mutable_pos() = old.pos();
    *hero.mutable_skill_id_list() = old.skill_id_list();
    *hero.mutable_runestone_pos_list() = old.runestone_pos_list();
    *hero.mutable_runestone_id_list() = old.runestone_id_list();
    // The links to deputies are cut in both directions: heroes who served him become free, and a
    // hero whom he served gets 0 in that position. Otherwise they would keep a link that he no
    // longer has.
    for (msg::msghero& other : *counters.mutable_hero_list()) {
        if (other.primary() == old.id()) other.clear_primary();
        std::ranges::replace(*other.mutable_deputy_id(), old.id(), 0);
    }
    reply.set_card_reset_times(counters.card_reset_times());
    reply.set_gold_reset_times(counters.gold_reset_times());
    countMission(peer, ProgressType::kRecycled);
});

}  // namespace

std::vector<int> nearestHeroes(std::vector<int> ids) {
    // Earlier replacements are already in the list and count as taken. With only 98 and 105 free,
    // the ids 100 and 101 become 98 and 105: 98 is nearer to both, but the first one gets it. At
    // equal distance, the earlier row wins.
    for (int& id : ids) {
        if (id == 0 || HeroConfig::find(id)) continue;
        int nearest = 0;
        for (const HeroConfig& row : HeroConfig::rows()) {
            const bool isFree = row.country > 0 && std::ranges::count(ids, row.id) == 0;  // the wall has no country
            if (isFree && (nearest == 0 || std::abs(row.id - id) < std::abs(nearest - id))) nearest = row.id;
        }
        id = nearest;
    }
    return ids;
}

const google::protobuf::RepeatedPtrField<msg::msghero>& heroesOf(Peer& peer) { return stateOf(peer).list.hero_list(); }

HeroReset::HeroReset(Work work) { resets().push_back(std::move(work)); }

msg::msghero* findHero(Peer& peer, int64_t uid) {
    for (msg::msghero& hero : *stateOf(peer).list.mutable_hero_list()) {
        if (hero.id() == uid) return &hero;
    }
    return nullptr;
}

msg::msghero& needHero(Peer& peer, int64_t uid) {
    msg::msghero* hero = findHero(peer, uid);
    if (!hero) refuse(kNoHero);
    updateMaps(peer);
    return *hero;
}

void pushHero(Peer& peer, const msg::msghero& hero) {
    msg::msgs10407 push;
    *push.add_hero_list() = hero;
    peer.send(push);
    updateMaps(peer);
}

void wearItem(Peer& peer, int64_t itemUid, int64_t heroUid) {
    changeItem(peer, itemUid, [heroUid](msg::msgbagitem& item) { item.set_equip_card_id(heroUid); });
}

bool changeHero(Peer& peer, int64_t uid, const std::function<void(msg::msghero&)>& change) {
    msg::msghero* hero = findHero(peer, uid);
    if (!hero) return false;
    change(*hero);
    pushHero(peer, *hero);
    return true;
}

msg::msgs10400& heroListOf(Peer& peer) { return stateOf(peer).list; }

void sendHeroes(Peer& peer) {
    // These two counters come from their own saved records and are copied into the list just
    // before sending. For points, 1 means that today's free reset is still available.
    heroListOf(peer).set_skill_move_times(thisWeek<SkillMoves>(peer).times);
    heroListOf(peer).set_point_reset_times(peer.role().today<PointWash>().isDone ? 0 : 1);
    peer.send(heroListOf(peer));
    updateMaps(peer);
}

void givePieces(Peer& peer, int pieceId, int64_t count) {
    giveItems(peer, {{pieceId, count}});
    msg::msgs10407 push;
    describe({{pieceId, count}}, *push.mutable_item_list());
    peer.send(push);
}

void addHero(Peer& peer, int heroId) {
    constexpr int kPieces = 40;
    const bool isOwned = findIn(stateOf(peer).list.hero_list(), heroId, &msg::msghero::type_id) != nullptr;
    isOwned ? givePieces(peer, pieceOf(heroId), kPieces) : addHeroes(peer, {heroId});
}

// The uid is 8000000 plus the hero id, so adding a hero twice would give two entries with one uid,
// and findHero() would return just the first.
void addHeroes(Peer& peer, const std::vector<int>& heroIds) {
    msg::msgs10407 push;
    for (const int id : heroIds) {
        *stateOf(peer).list.add_hero_list() = newHero(kFirstUid + id, id);
        *push.add_hero_list() = newHero(kFirstUid + id, id);
    }
    if (!heroIds.empty()) peer.send(push);
}
