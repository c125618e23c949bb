/*
 * Answers a player's requests about heroes: growing and resetting them, dressing them, training
 * their troops, teaching them skills. A typical Rule ties a request message to a lambda that finds
 * its hero through needHero, changes the stored message in place and copies the outcome into the
 * reply or pushes it as a card. Heroes, reset counters, saint level and claimed boxes share one
 * Heroes state per role, which stateOf fills from data on first use. Where something is paid, the
 * payment comes before the hero changes, so a refusal leaves him as he was. The functions after
 * the namespace read, change and add heroes through the same state.
 */
#include <algorithm>
#include <set>

#include "Depot/ItemIds.h"
#include "Fight.h"
#include "Hero/HeroTables.h"
#include "Hero/HeroWorth.h"
#include "Heroes.h"
#include "Items.h"
#include "Missions.h"
#include "Tables.h"
#include "proto/Awake.pb.h"
#include "proto/Fatalism.pb.h"
#include "proto/Hero.pb.h"
#include "proto/Refinemen.pb.h"
#include "proto/Tactics.pb.h"
#include "proto/hero2.pb.h"

// The heroes. What levels, stars, pieces and resets cost is taken; all else succeeds if the hero is there. Cards and
// bag go out before the replies.

namespace {

// kNoHero also answers a skill slot or tactics position that can't be used, and kTooEarly also
// answers an exchange that is too small for one piece.
enum ErrorCode {
    kNoHero = 10401,
    kTooEarly = 11501,
    kBoxClosed = 10422
};

// starUp spends the stone and costOf hands it back, so both have to go by the same id.
constexpr int kStarStone = 113, kResetCard = 123;

// The list is both the stored state and the very message that sendHeroes sends, so the reset
// counters travel to the client with the heroes.
struct Heroes {
    msg::msgs10400 list;
    int saintLevel = 0;
    std::set<int> boxes;  // claimed
};

// An empty hero list is the sign that nothing has been loaded yet; there is no separate flag. Go
// through here rather than to the role's state, or the heroes of the data files may be missing.
Heroes& stateOf(Peer& peer) {
    Heroes& heroes = peer.role().state<Heroes>();
    if (heroes.list.hero_list_size() == 0) {
        // MergeFrom appends repeated fields, so heroes spread over several messages end up in one
        // list.
        for (const auto& message : readMessages("hero")) heroes.list.MergeFrom(*message);
    }
    return heroes;
}

// The pointer leads into the stored list, so whatever a caller writes through it is kept without a
// further step. Null means that no hero has this uid.
msg::msghero* ownHero(Peer& peer, int64_t uid) {
    for (msg::msghero& hero : *stateOf(peer).list.mutable_hero_list()) {
        if (hero.id() == uid) return &hero;
    }
    return nullptr;
}

// Puts an item of the bag on a hero, 0 for none.
void wearItem(Peer& peer, int64_t itemUid, int64_t heroUid) {
    // This changes the bag's side only. The hero keeps the item's uid in a field of his own, which
    // the caller has to set as well.
    changeItem(peer, itemUid, [heroUid](msg::msgbagitem& item) { item.set_equip_card_id(heroUid); });
}

// Two lists that belong together: positions and what stands there.
template <class List>
void setAt(List& positions, List& values, int64_t pos, int64_t value) {
    // The index found in one list is used in the other, so both must keep the same length and
    // order. From positions 1, 3 with values 7, 9, setting position 3 to 0 leaves values 7, 0.
    // Setting position 2 to 5 instead appends to both: 1, 3, 2 with 7, 9, 5.
    const auto found = std::ranges::find(positions, pos);
    if (found != positions.end()) {
        values[static_cast<int>(found - positions.begin())] = value;
    } else {
        positions.Add(pos);
        values.Add(value);
    }
}

// Serves both for heroes who join and for those who are reset. The heroId must have a row in
// HeroConfig, since the starting quality is read from it.
msg::msghero newHero(int64_t uid, int heroId) {
    msg::msghero hero;
    hero.set_id(uid);
    hero.set_type_id(heroId);
    hero.set_level(1);
    hero.set_quality(HeroConfig::find(heroId)->quality);
    hero.set_force_type(1);
    return hero;
}

// The card carries the whole hero, not just what changed, in the same message that announces new
// ones.
void pushCard(Peer& peer, const msg::msghero& hero) {
    msg::msgs10407 push;
    *push.add_hero_list() = hero;
    peer.send(push);
}

// Refuses when the lord doesn't have him.
msg::msghero& needHero(Peer& peer, int64_t uid) {
    msg::msghero* hero = ownHero(peer, uid);
    // The next line relies on refuse not coming back.
    if (!hero) refuse(kNoHero);
    return *hero;
}

// Finds the record of a troop type or adds one at level 1, so callers needn't care whether the
// hero had it. The reference points into the hero, and changes to it are stored.
msg::msgforcetype& troopOf(msg::msghero& hero, int type) {
    for (msg::msgforcetype& troop : *hero.mutable_force_type_list()) {
        if (troop.type() == type) return troop;
    }
    msg::msgforcetype& troop = *hero.add_force_type_list();
    troop.set_type(type);
    troop.set_level(1);
    return troop;
}

const Rule list([](Peer& peer, const msg::msgc10400&) { sendHeroes(peer); });

// --- growth

int64_t expOf(int64_t level) {
    // A level without a row costs nothing, and returns nothing on a reset.
    const HeroLevelExpConfig* row = HeroLevelExpConfig::find(level);
    return row ? row->exp : 0;
}

const Rule levelUp([](Peer& peer, const msg::msgc10401& request, msg::msgs10401& reply) {
    msg::msghero& hero = needHero(peer, request.id());
    // Several levels can be bought at once, but no hero may pass the level of his lord. Amounts
    // below 1 are refused, so a request can't lower a level.
    const int64_t target = hero.level() + request.card_level();
    if (request.card_level() < 1 || target > attrOf(peer, PlayerAttr::level)) refuse(kTooEarly);
    int64_t exp = 0;
    // The level he already has isn't charged again: from 10 with card_level 3, the rows of 11, 12
    // and 13 are added up.
    for (int64_t level = hero.level() + 1; level <= target; ++level) exp += expOf(level);
    refuseIf(spend(peer, {{Item::heroExp, exp}}));
    hero.set_level(target);
    countMission(peer, Deed::kHeroTrained, 0, request.card_level());
    *reply.mutable_card() = hero;
});
const Rule starUp([](Peer& peer, const msg::msgc10402& request, msg::msgs10402& reply) {
    msg::msghero& hero = needHero(peer, request.id());
    const int64_t target = hero.starlv() + 1;
    // Rows are keyed by quality and the star to be reached, so quality 5 going to star 3 reads row
    // 5003. No row means that this quality has no such star.
    const QualityStarConfig* row = QualityStarConfig::find(static_cast<int>(hero.quality() * 1000 + target));
    if (!row || target > 25) refuse(kTooEarly);
    const int64_t stones = row->stone_cost, pieces = row->debris_cost;
    // The level limit only counts for stars that cost stones; those paid with pieces alone are
    // open at any level.
    if (stones > 0 && hero.level() < row->level_limit) refuse(kTooEarly);
    const int piece = pieceOf(static_cast<int>(hero.type_id()));
    // Both prices go into one spend, and the star is set only after it has succeeded.
    refuseIf(spend(peer, {{kStarStone, stones}, {piece, pieces}}));
    hero.set_starlv(target);
    countMission(peer, Deed::kHeroStar);
    *reply.mutable_card() = hero;
});
// Pieces that fit every hero for those of one.
const Rule exchange([](Peer& peer, const msg::msgc10414& request, msg::msgs10414& reply) {
    const HeroConfig* hero = HeroConfig::find(request.card_type());
    if (!hero) refuse(kNoHero);
    // The price of one piece depends on the hero's quality, which is part of the key.
    const int price = UniversalConfig::find(ItemId::kAnyPiece * 100 + hero->quality)->exchange_count;
    // Division rounds down and only whole pieces are charged. With num 25 and a price of 10, count
    // is 2, so 20 are spent and the other 5 stay in the bag.
    const int count = request.num() / price;
    if (count < 1) refuse(kTooEarly);
    refuseIf(spend(peer, {{ItemId::kAnyPiece, int64_t{count} * price}}));
    giveItems(peer, {{pieceOf(request.card_type()), count}});
    reply.set_piece_id(pieceOf(request.card_type()));
    reply.set_num(count);
});
const Rule qualityUp([](Peer& peer, const msg::msgc10403& request, msg::msgs10403& reply) {
    msg::msghero& hero = needHero(peer, request.id());
    // At quality 8 the hero stays as he is and the reply still goes out.
    hero.set_quality(std::min<int64_t>(hero.quality() + 1, 8));
    *reply.mutable_card() = hero;
});

const Rule equipment([](Peer& peer, const msg::msgc10404& request, msg::msgs10404& reply) {
    msg::msghero& hero = needHero(peer, request.id());
    // The old item is released before the new one is put on. In the other order, putting the same
    // item on again would leave it without a wearer in the bag.
    for (int i = 0; i < hero.equips_pos_size(); ++i) {
        if (hero.equips_pos(i) == request.pos()) wearItem(peer, hero.equips_id(i), 0);
    }
    wearItem(peer, request.equip_id(), hero.id());
    setAt(*hero.mutable_equips_pos(), *hero.mutable_equips_id(), request.pos(), request.equip_id());
    *reply.mutable_card() = hero;
});
const Rule deputy([](Peer& peer, const msg::msgc10405& request, msg::msgs10405& reply) {
    msg::msghero& hero = needHero(peer, request.id());
    // The link is kept on both sides: the leader lists his deputies, and each deputy names his
    // leader in primary. The former deputy lets go first, so choosing the same one again still
    // ends with his primary set.
    for (int i = 0; i < hero.deputy_pos_size(); ++i) {
        msg::msghero* old = hero.deputy_pos(i) == request.pos() ? ownHero(peer, hero.deputy_id(i)) : nullptr;
        if (old) old->clear_primary();
    }
    // A card_id that matches no hero gives nobody a primary.
    if (msg::msghero* next = ownHero(peer, request.card_id())) next->set_primary(hero.id());
    setAt(*hero.mutable_deputy_pos(), *hero.mutable_deputy_id(), request.pos(), request.card_id());
    *reply.mutable_card() = hero;
});
const Rule treasure([](Peer& peer, const msg::msgc10438& request, msg::msgs10438& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    // Off with the old, then on with the new. Either uid can be 0, when nothing was worn or when
    // is_equip is false.
    wearItem(peer, hero.magic_weapon_id(), 0);
    hero.set_magic_weapon_id(request.is_equip() ? request.item_id() : 0);
    wearItem(peer, hero.magic_weapon_id(), hero.id());
    reply.set_item_id(hero.magic_weapon_id());
});

const Rule points([](Peer& peer, const msg::msgc10408& request, msg::msgs10408& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    // The request brings the full distribution, which replaces the old one instead of adding to
    // it.
    hero.mutable_point_list()->Assign(request.point_list().begin(), request.point_list().end());
    *reply.mutable_card() = hero;
});
const Rule wash([](Peer& peer, const msg::msgc10409& request, msg::msgs10409& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    hero.clear_point_list();
    *reply.mutable_card() = hero;
});

// What levels and stars have cost. Only the best heroes get their own pieces back.
ItemCounts costOf(const msg::msghero& hero) {
    constexpr int kBestQuality = 8;
    const int quality = static_cast<int>(hero.quality());
    int64_t exp = 0, stones = 0, pieces = 0;
    // Adds up the same tables that levelUp and starUp charge from, so a change to their prices
    // must reach this sum too.
    for (int64_t level = 1; level <= hero.level(); ++level) exp += expOf(level);
    for (int64_t star = 1; star <= hero.starlv(); ++star) {
        const QualityStarConfig* row = QualityStarConfig::find(quality * 1000 + static_cast<int>(star));
        if (!row) continue;
        stones += row->stone_cost;
        pieces += row->debris_cost;
    }
    // Quality 8 returns pieces of the hero himself. Below that they become pieces for any hero at
    // the rate of the exchange rule: 30 pieces at a price of 10 come back as 300.
    const int pieceId = quality == kBestQuality ? pieceOf(static_cast<int>(hero.type_id())) : ItemId::kAnyPiece;
    if (pieceId == ItemId::kAnyPiece)
        pieces *= UniversalConfig::find(ItemId::kAnyPiece * 100 + quality)->exchange_count;
    return {{Item::heroExp, exp}, {kStarStone, stones}, {pieceId, pieces}};
}

const Rule reset([](Peer& peer, const msg::msgc10416& request, msg::msgs10416& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    auto& counters = stateOf(peer).list;
    // Three ways to pay, tried in turn: a free reset, a reset card, diamonds. Only a failed spend
    // of the card leads to the last.
    if (counters.card_reset_times() > 0) {
        counters.set_card_reset_times(counters.card_reset_times() - 1);
    } else if (spend(peer, {{kResetCard, 1}}) != 0) {  // without a card it takes diamonds
        // The price follows the number of resets paid in diamonds, this one included. From the
        // fifth on it stays at row 5, while the counter goes on rising.
        const int times = counters.gold_reset_times() + 1;
        const int64_t price = ResetHeroConfig::find(std::min(times, 5))->price;
        refuseIf(spend(peer, {{Item::diamond, price}}));
        counters.set_gold_reset_times(times);
    }
    // This has to happen before the hero is replaced, because costOf reads his level, stars and
    // quality.
    giveItems(peer, costOf(hero));
    // A real copy is needed, since the next line overwrites the hero in place. He keeps his uid,
    // so equipment and treasure in the bag still point to him.
    const msg::msghero old = hero;
    hero = newHero(old.id(), static_cast<int>(old.type_id()));
    hero.set_magic_weapon_id(old.magic_weapon_id());
    *hero.mutable_equips_pos() = old.equips_pos();
    *hero.mutable_equips_id() = old.equips_id();
    *hero.mutable_pos() = old.pos();
    *hero.mutable_skill_id_list() = old.skill_id_list();
    *hero.mutable_runestone_pos_list() = old.runestone_pos_list();
    *hero.mutable_runestone_id_list() = old.runestone_id_list();
    // Tactics aren't among the fields carried over, so their cards must be released in the bag or
    // they would stay bound to him.
    for (const int64_t uid : old.tactics_info().tactics_id_list()) wearItem(peer, uid, 0);
    // Cuts the deputy links in both directions: his own deputies lose their primary, and leaders
    // who had him get 0 in that place. Their lists keep their length, as positions and ids go by
    // index.
    for (msg::msghero& other : *counters.mutable_hero_list()) {
        if (other.primary() == old.id()) other.clear_primary();
        std::ranges::replace(*other.mutable_deputy_id(), old.id(), 0);
    }
    reply.set_card_reset_times(counters.card_reset_times());
    reply.set_gold_reset_times(counters.gold_reset_times());
});

// --- troops

const Rule train([](Peer& peer, const msg::msgc10411& request, msg::msgs10411& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    auto& trained = *troopOf(hero, request.type()).mutable_point_list();
    while (trained.size() < 4) trained.Add(0);
    // Each training raises the lowest of the four values by one, the first of them on a tie. Three
    // trainings turn 2, 1, 1, 3 into 3, 2, 2, 3.
    for (int i = 0; i < request.card_time(); ++i) ++*std::ranges::min_element(trained);
    reply.mutable_point_list()->Assign(trained.begin(), trained.end());
});
const Rule phase([](Peer& peer, const msg::msgc10412& request, msg::msgs10412&) {
    msg::msghero& hero = needHero(peer, request.card_id());
    msg::msgforcetype& troop = troopOf(hero, request.type());
    // Level 10 is the highest; asking again there changes nothing.
    troop.set_level(std::min(troop.level() + 1, 10));
});
const Rule lead([](Peer& peer, const msg::msgc10413& request, msg::msgs10413&) {
    msg::msghero& hero = needHero(peer, request.card_id());
    hero.set_force_type(request.type());
    // An index of 0 leaves the earlier choice standing.
    if (request.awake_force_index() > 0) hero.set_awake_force_index(request.awake_force_index());
});
const Rule troopAwakening([](Peer& peer, const msg::msgc10443& request, msg::msgs10443& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    msg::msgforcetype& troop = troopOf(hero, request.force_type());
    troop.set_awake_level(troop.awake_level() + 1);
    reply.set_awake_force_index(1);
});

// --- passive skills

const Rule learn([](Peer& peer, const msg::msgc10418& request, msg::msgs10418& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    // An empty slot, else the first that isn't locked.
    int chosen = -1;
    // Going backwards lets the lowest index win. A slot in use is taken only while no empty one
    // has been found, so skills 5, 0, 7 give index 1. The lock matters only for slots in use.
    for (int i = hero.pos_size() - 1; i >= 0; --i) {
        const bool isFree = hero.skill_id_list(i) == 0;
        if (isFree || (hero.pos(i) != request.lock_pos() && (chosen < 0 || hero.skill_id_list(chosen) != 0)))
            chosen = i;
    }
    if (chosen < 0) refuse(kNoHero);
    hero.set_skill_id_list(chosen, request.item_type_id());
    reply.set_skill_pos(static_cast<int>(hero.pos(chosen)));
    pushCard(peer, hero);
});
const Rule openSlot([](Peer& peer, const msg::msgc10419& request, msg::msgs10419&) {
    msg::msghero& hero = needHero(peer, request.card_id());
    // Skill 0 marks a slot as open and empty, which is what learn looks for first.
    setAt(*hero.mutable_pos(), *hero.mutable_skill_id_list(), request.skill_pos(), 0);
    pushCard(peer, hero);
});
const Rule moveSkills([](Peer& peer, const msg::msgc10423& request, msg::msgs10423&) {
    msg::msghero &source = needHero(peer, request.source_cardid()), &target = needHero(peer, request.target_cardid());
    // Skills move by index, not by position number, and only as far as both heroes have slots.
    // What the target knew in those slots is overwritten.
    for (int i = 0; i < std::min(source.pos_size(), target.pos_size()); ++i) {
        target.set_skill_id_list(i, source.skill_id_list(i));
        source.set_skill_id_list(i, 0);
    }
    pushCard(peer, source);
    pushCard(peer, target);
});

const Rule closeSlots([](Peer& peer, const msg::msgc10437& request, msg::msgs10437&) {
    msg::msghero& hero = needHero(peer, request.card_id());
    // Backwards, because erasing shifts all later entries down and a forward loop would skip the
    // next one. Both lists lose the same index, so positions 1, 2, 3 with skills 5, 0, 0 become 1
    // with 5.
    for (int i = hero.pos_size() - 1; i >= 0; --i) {
        if (hero.skill_id_list(i) != 0) continue;
        hero.mutable_pos()->erase(hero.pos().begin() + i);
        hero.mutable_skill_id_list()->erase(hero.skill_id_list().begin() + i);
    }
});

// --- the saint level

template <class Reply>
void addBoxes(Peer& peer, Reply& reply) {
    // A template because two different replies carry this list. The set hands out the ids in
    // ascending order.
    for (const int id : stateOf(peer).boxes) reply.add_reward_list(id);
}

const Rule saint([](Peer& peer, const msg::msgc10420&, msg::msgs10420& reply) {
    reply.set_saint_level(stateOf(peer).saintLevel);
    addBoxes(peer, reply);
});
const Rule raiseSaint([](Peer& peer, const msg::msgc10421& request, msg::msgs10421& reply) {
    // up_saint_level is the number of levels to add, not the level to reach.
    reply.set_saint_level(stateOf(peer).saintLevel += request.up_saint_level());
});
// The hero's own record isn't looked at, so the saint level gives the same worth to whichever hero
// it is applied to.
const HeroGift saintLevel([](Peer& peer, const msg::msghero&, FightHero& hero) {
    hero.add(HeroWorth::ofSaint(stateOf(peer).saintLevel));
});
const Rule claimBox([](Peer& peer, const msg::msgc10422& request, msg::msgs10422& reply) {
    const SaintBoxConfig* box = SaintBoxConfig::find(request.saint_level_id());
    // The insert has to stay last: it marks the box as claimed, which must not happen for one that
    // is unknown or still too high. It fails on a box claimed before, which refuses the second
    // claim.
    if (!box || box->level > stateOf(peer).saintLevel || !stateOf(peer).boxes.insert(request.saint_level_id()).second)
        refuse(kBoxClosed);
    giveItems(peer, box->reward);
    addBoxes(peer, reply);
});

// --- awakening, fates, refinement, tactics

const Rule awakening([](Peer& peer, const msg::msgc12300& request, msg::msgs12300& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    *reply.mutable_awake() = hero.awake();
});
const Rule starPosition([](Peer& peer, const msg::msgc12301& request, msg::msgs12301& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    auto& stars = *hero.mutable_awake()->mutable_star_list();
    auto position = std::ranges::find(stars, request.star_id(), &msg::msgcardwakestar::star_id);
    if (position == stars.end()) {
        stars.Add()->set_star_id(request.star_id());
        // Adding may move the list's storage, so the iterator is taken anew. The new star starts
        // at 0 and is raised to 1 below.
        position = std::prev(stars.end());
    }
    position->set_star_level(position->star_level() + 1);
    *reply.mutable_star() = *position;
    reply.set_succ(true);
});
const Rule awake([](Peer& peer, const msg::msgc12302& request, msg::msgs12302& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    msg::msgcardawake& stage = *hero.mutable_awake();
    // The first awakening only sets the flag and makes sure the level is at least 1. Later ones
    // raise it, so a fresh hero goes to 1, then 2, then 3.
    if (stage.awake()) stage.set_level(stage.level() + 1);
    if (stage.level() == 0) stage.set_level(1);
    stage.set_awake(true);
    *reply.mutable_awake() = stage;
});

const Rule fate([](Peer& peer, const msg::msgc13101& request, msg::msgs13101& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    auto& fates = *hero.mutable_fatalism_list();
    auto found = std::ranges::find(fates, request.fatalism_id(), &msg::msgfatalism::id);
    // A fate is recorded on its first request and reaches level 1 at once.
    if (found == fates.end()) {
        fates.Add()->set_id(request.fatalism_id());
        found = std::prev(fates.end());
    }
    found->set_level(found->level() + 1);
    *reply.mutable_fatalism() = *found;
});

// Appends without looking for the position, so whoever fills all of them clears the list first.
void fillRefineSlot(msg::msghero& hero, int pos) {
    msg::msgrefinemenpos& item = *hero.mutable_refinemen_info()->add_item_list();
    item.set_pos(pos);
    item.set_cur_num(1);
}
const Rule refineSlot([](Peer& peer, const msg::msgc14201& request, msg::msgs14201& reply) {
    msg::msghero& hero = needHero(peer, request.hero_id());
    fillRefineSlot(hero, request.pos());
    *reply.mutable_refinemen_info() = hero.refinemen_info();
});
const Rule refineAllSlots([](Peer& peer, const msg::msgc14203& request, msg::msgs14203& reply) {
    msg::msghero& hero = needHero(peer, request.hero_id());
    hero.mutable_refinemen_info()->clear_item_list();
    for (int pos = 1; pos <= 4; ++pos) fillRefineSlot(hero, pos);
    *reply.mutable_refinemen_info() = hero.refinemen_info();
});
const Rule refine([](Peer& peer, const msg::msgc14202& request, msg::msgs14202& reply) {
    msg::msghero& hero = needHero(peer, request.hero_id());
    // The filled positions belong to the level just finished; the next one starts with none.
    hero.mutable_refinemen_info()->set_level(hero.refinemen_info().level() + 1);
    hero.mutable_refinemen_info()->clear_item_list();
    *reply.mutable_refinemen_info() = hero.refinemen_info();
});

constexpr int kTacticsSlots = 5;
const Rule tactics([](Peer& peer, const msg::msgc14801& request, msg::msgs14801&) {
    msg::msghero& hero = needHero(peer, request.card_id());
    if (request.pos() < 1 || request.pos() > kTacticsSlots) refuse(kNoHero);
    auto& worn = *hero.mutable_tactics_info()->mutable_tactics_id_list();
    // A hero without tactics has an empty list, and the index below needs all five places.
    // Positions count from 1, the list from 0.
    worn.Resize(kTacticsSlots, 0);
    wearItem(peer, worn[request.pos() - 1], 0);
    wearItem(peer, request.item_uid(), hero.id());
    worn[request.pos() - 1] = request.item_uid();
});
const Rule allTactics([](Peer& peer, const msg::msgc14802& request, msg::msgs14802& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    auto& worn = *hero.mutable_tactics_info()->mutable_tactics_id_list();
    // All old cards are released before any new one is put on, so a card found in both lists ends
    // up worn.
    for (const int64_t uid : worn) wearItem(peer, uid, 0);
    worn = request.item_uid_list();
    for (const int64_t uid : worn) wearItem(peer, uid, hero.id());
    *reply.mutable_item_uid_list() = worn;
});
const Rule tacticsSlots([](Peer& peer, const msg::msgc14804& request, msg::msgs14804& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    auto& levels = *hero.mutable_tactics_info()->mutable_tactics_pos_leve_list();
    levels.Resize(kTacticsSlots, 0);
    // Raises all five slots together; a hero without levels gets 1 in each.
    for (auto& level : levels) reply.add_pos_level(static_cast<int>(++level));
});

}  // namespace

const google::protobuf::RepeatedPtrField<msg::msghero>& heroesOf(Peer& peer) { return stateOf(peer).list.hero_list(); }

const msg::msghero* findHero(Peer& peer, int64_t uid) { return ownHero(peer, uid); }

// Other files change heroes this way so that the client gets the new card as well. For an unknown
// uid, change isn't called and nothing is sent.
bool changeHero(Peer& peer, int64_t uid, const std::function<void(msg::msghero&)>& change) {
    msg::msghero* hero = ownHero(peer, uid);
    if (!hero) return false;
    change(*hero);
    pushCard(peer, *hero);
    return true;
}

void sendHeroes(Peer& peer) { peer.send(stateOf(peer).list); }

void addHero(Peer& peer, int heroId) {
    constexpr int kPieces = 40;
    for (const msg::msghero& hero : stateOf(peer).list.hero_list()) {
        // Ownership goes by the kind of hero, not by uid. A second one becomes 40 pieces, and the
        // push then names the piece instead of a hero.
        if (hero.type_id() != heroId) continue;
        giveItems(peer, {{pieceOf(heroId), kPieces}});
        msg::msgs10407 push;
        push.add_item_list()->set_id(pieceOf(heroId));
        return peer.send(push);
    }
    addHeroes(peer, {heroId});
}

void addHeroes(Peer& peer, const std::vector<int>& heroIds) {
    // The uid is derived from the hero id, so hero 10023 gets 8010023. That is unique only while
    // each kind joins once, and this function doesn't check it as addHero does.
    constexpr int64_t kFirstUid = 8000000;  // beside those of the data files
    msg::msgs10407 push;
    for (const int id : heroIds) {
        *stateOf(peer).list.add_hero_list() = newHero(kFirstUid + id, id);
        *push.add_hero_list() = newHero(kFirstUid + id, id);
    }
    // The heroes are announced together in a single push; an empty list sends none.
    if (!heroIds.empty()) peer.send(push);
}
