/*
 * Answers the requests that raise a hero, dress him, give him deputies, or set and reset his
 * points, and prices his growth for the reset in Heroes.cpp. The rules that change a hero get him
 * from needHero(), check and pay first, and change him last, so a refusal leaves him as he was.
 * Who wears an item is stored both in the hero and in the item, and a deputy and his hero refer to
 * each other, so both sides must change together.
 */
#include <algorithm>

#include "Tables.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "proto/Hero.pb.h"
#include "proto/type2.pb.h"
#include "shared/heroes/EquipTables.h"
#include "shared/heroes/FabaoTables.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroUtil.h"
#include "shared/items/ItemIds.h"

// The growth of heroes: levels, stars, qualities, points, equipment, treasures and deputies. The server sends changed
// items, and other heroes who lose an item, before the reply.

namespace {

constexpr int64_t kBestQuality = 8;

int64_t expOf(int64_t level) {
    const auto row = HeroLevelExpConfig::find(level);
    return row ? row->exp : 0;
}

// The request holds the number of levels to add, not the level to reach, and the hero can't pass
// the lord's own level. The row of a level holds the price of reaching it: from level 10 with 3
// more, the lord pays rows 11, 12 and 13.
const Rule levelUp([](Peer& peer, const msg::msgc10401& request, msg::msgs10401& reply) {
    msg::msghero& hero = needHero(peer, request.id());
    const int64_t target = hero.level() + request.card_level();
    if (request.card_level() < 1 || target > attrOf(peer, PlayerAttr::level)) refuse(kConditionNotMet);
    int64_t exp = 0;
    for (int64_t level = hero.level() + 1; level <= target; ++level) exp += expOf(level);
    refuseIf(spend(peer, {{Item::heroExp, exp}}));
    hero.set_level(target);
    countMission(peer, ProgressType::kHeroTrained, 0, request.card_level());
    *reply.mutable_card() = hero;
});
const Rule starUp([](Peer& peer, const msg::msgc10402& request, msg::msgs10402& reply) {
    msg::msghero& hero = needHero(peer, request.id());
    const int64_t target = hero.starlv() + 1;
    const auto row = QualityStarConfig::of(hero.quality(), target);
    if (!row || target > 25) refuse(kConditionNotMet);
    const int64_t stones = row->stone_cost, pieces = row->debris_cost;
    // The hero's level matters only for steps that cost star stones; a step that costs fragments
    // alone has no level limit.
    if (stones > 0 && hero.level() < row->level_limit) refuse(kConditionNotMet);
    const int piece = pieceOf(static_cast<int>(hero.type_id()));
    refuseIf(spend(peer, {{HeroUtil::kStarStoneItem, stones}, {piece, pieces}}));
    hero.set_starlv(target);
    countMission(peer, ProgressType::kHeroStar);
    *reply.mutable_card() = hero;
});
// Exchanges universal fragments for those of a hero.
const Rule exchange([](Peer& peer, const msg::msgc10414& request, msg::msgs10414& reply) {
    const auto hero = HeroConfig::find(request.card_type());
    if (!hero) refuse(kNoHero);
    const msg::msghero* own = findIn(heroesOf(peer), request.card_type(), &msg::msghero::type_id);
    const int quality = own ? static_cast<int>(own->quality()) : hero->quality;
    const int price = UniversalConfig::of(quality)->exchange_count;
    // The division drops the rest, and only whole exchanges are paid: with a price of 10, a
    // request of 25 gives 2 fragments for 20, and 5 universal ones stay in the bag.
    const int count = request.num() / price;
    if (count < 1) refuse(kConditionNotMet);
    refuseIf(spend(peer, {{ItemId::kAnyPiece, int64_t{count} * price}}));
    giveItems(peer, {{pieceOf(request.card_type()), count}});
    reply.set_piece_id(pieceOf(request.card_type()));
    reply.set_num(count);
});
const Rule qualityUp([](Peer& peer, const msg::msgc10403& request, msg::msgs10403& reply) {
    msg::msghero& hero = needHero(peer, request.id());
    if (hero.starlv() < HeroUtil::kMaxStarLv * HeroUtil::kPhases ||
        hero.quality() >= HeroConfig::find(hero.type_id())->maxquality)
        refuse(kConditionNotMet);
    hero.set_quality(hero.quality() + 1);
    hero.set_starlv(0);  // the stars begin again with each quality
    *reply.mutable_card() = hero;
});

// If another hero than `hero` wears the item, takes it away from him.
void takeFromOthers(Peer& peer, const msg::msghero& hero, int64_t itemUid) {
    const msg::msgbagitem* item = findItem(peer, itemUid);
    const int64_t wearer = item ? item->equip_card_id() : 0;
    if (wearer == 0 || wearer == hero.id()) return;
    // The item itself still names the old wearer afterwards; the caller must set the new one with
    // wearItem().
    changeHero(peer, wearer, [itemUid](msg::msghero& other) {
        // The uid becomes 0 instead of being erased, because equips_id runs parallel to
        // equips_pos.
        std::ranges::replace(*other.mutable_equips_id(), itemUid, 0);
        if (other.magic_weapon_id() == itemUid) other.clear_magic_weapon_id();
    });
}

const Rule equipment([](Peer& peer, const msg::msgc10404& request, msg::msgs10404& reply) {
    msg::msghero& hero = needHero(peer, request.id());
    if (request.equip_id() != 0) {
        const msg::msgbagitem* item = findItem(peer, request.equip_id());
        const auto row = item ? EquipConfig::find(item->type_id()) : nullptr;
        if (!row || row->type != request.pos()) refuse(kConditionNotMet);
        takeFromOthers(peer, hero, request.equip_id());
    }
    // The old item loses its wearer before the new one gets his. If the hero already wears the
    // requested item, the other order would leave it without a wearer.
    for (int i = 0; i < hero.equips_pos_size(); ++i) {
        if (hero.equips_pos(i) == request.pos()) wearItem(peer, hero.equips_id(i), 0);
    }
    wearItem(peer, request.equip_id(), hero.id());
    setAt(*hero.mutable_equips_pos(), *hero.mutable_equips_id(), request.pos(), request.equip_id());
    *reply.mutable_card() = hero;
});
// A hero can have two deputies. A deputy can't have a higher quality than the hero, can't have deputies himself, and
// can't serve another hero.
bool canServe(const msg::msghero& hero, const msg::msghero& deputy, int64_t pos) {
    constexpr int kFirst = 1, kSecond = 2, kStarsForSecond = 3;
    // Stars count within the hero's current quality, so after qualityUp has set them to 0, a
    // position counts as closed until the stars are back. This is checked only when a deputy is
    // named; those in place stay.
    const auto hasStars = [&](int quality, int stars) {
        return hero.quality() >= quality && hero.starlv() >= stars * HeroUtil::kPhases;
    };
    const bool isOpen =
        pos == kFirst ? hasStars(Quality::kPurple, 1) : pos == kSecond && hasStars(Quality::kOrange, kStarsForSecond);
    // A deputy who already serves this hero is refused too, so he must be dismissed before he can
    // change his position.
    return isOpen && hero.primary() == 0 && deputy.id() != hero.id() && deputy.primary() == 0 &&
           deputy.quality() <= hero.quality() &&
           std::ranges::all_of(deputy.deputy_id(), [](int64_t uid) { return uid == 0; });
}
const Rule deputy([](Peer& peer, const msg::msgc10405& request, msg::msgs10405& reply) {
    msg::msghero& hero = needHero(peer, request.id());
    if (request.card_id() != 0 && !canServe(hero, needHero(peer, request.card_id()), request.pos()))
        refuse(kConditionNotMet);
    // The old deputy must be released, or he would still point to this hero and could serve nobody
    // else.
    for (int i = 0; i < hero.deputy_pos_size(); ++i) {
        msg::msghero* old = hero.deputy_pos(i) == request.pos() ? findHero(peer, hero.deputy_id(i)) : nullptr;
        if (old) old->clear_primary();
    }
    if (msg::msghero* next = findHero(peer, request.card_id())) {
        next->set_primary(hero.id());
        countMission(peer, ProgressType::kDeputyNamed);
    }
    setAt(*hero.mutable_deputy_pos(), *hero.mutable_deputy_id(), request.pos(), request.card_id());
    *reply.mutable_card() = hero;
});
const Rule treasure([](Peer& peer, const msg::msgc10438& request, msg::msgs10438& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    if (request.is_equip()) {
        const msg::msgbagitem* item = findItem(peer, request.item_id());
        if (!item || !MagicWeaponLevelConfig::of(item->type_id(), 0)) refuse(kConditionNotMet);
        takeFromOthers(peer, hero, request.item_id());
    }
    // The old treasure is released first for the same reason as in the equipment rule.
    wearItem(peer, hero.magic_weapon_id(), 0);
    hero.set_magic_weapon_id(request.is_equip() ? request.item_id() : 0);
    wearItem(peer, hero.magic_weapon_id(), hero.id());
    reply.set_item_id(hero.magic_weapon_id());
    if (request.is_equip()) countMission(peer, ProgressType::kTreasureWorn);
});

// The request holds the new totals, not additions. At level 60 there are (60 - 50) * 4 = 40
// points; the list 10, 10, 15, 5 leaves 30, 20, 5 and 0, and one more point anywhere would be
// refused. The hero changes only after all four values have passed.
const Rule points([](Peer& peer, const msg::msgc10408& request, msg::msgs10408& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    constexpr int kFirstLevel = 50, kALevel = 4;
    int64_t left = std::max<int64_t>(0, hero.level() - kFirstLevel) * kALevel;
    if (request.point_list_size() != 4) refuse(kConditionNotMet);
    for (int i = 0; i < request.point_list_size(); ++i) {
        // Only a reset can lower the points.
        const int64_t before = i < hero.point_list_size() ? hero.point_list(i) : 0;
        if (request.point_list(i) < before || request.point_list(i) > left) refuse(kConditionNotMet);
        left -= request.point_list(i);
    }
    hero.mutable_point_list()->Assign(request.point_list().begin(), request.point_list().end());
    *reply.mutable_card() = hero;
});
const Rule wash([](Peer& peer, const msg::msgc10409& request, msg::msgs10409& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    // The exchange marks today's free reset as used and returns whether it already was, so the
    // first reset of the day is free and later ones cost diamonds.
    if (std::exchange(peer.role().today<PointWash>().isDone, true))
        refuseIf(spend(peer, {{Item::diamond, HeroUtil::kBuyAttrPointCost}}));
    // The washDay rule in Heroes.cpp looks for this 0 to tell the client about the next free
    // reset.
    heroListOf(peer).set_point_reset_times(0);
    hero.clear_point_list();
    *reply.mutable_card() = hero;
});

// Returns the price of the hero's levels and of his stars in the current quality. For heroes of the best quality, the
// lord gets fragments of the hero back, for all others universal fragments.
ItemCounts costOf(const msg::msghero& hero) {
    const int quality = static_cast<int>(hero.quality());
    int64_t exp = 0, stones = 0, pieces = 0;
    for (int64_t level = 1; level <= hero.level(); ++level) exp += expOf(level);
    for (int64_t star = 1; star <= hero.starlv(); ++star) {
        const auto row = QualityStarConfig::of(quality, star);
        if (!row) continue;
        stones += row->stone_cost;
        pieces += row->debris_cost;
    }
    const int pieceId = quality == kBestQuality ? pieceOf(static_cast<int>(hero.type_id())) : ItemId::kAnyPiece;
    // One fragment is worth exchange_count universal ones, as in the exchange rule: 30 fragments
    // at a count of 10 return 300.
    if (pieceId == ItemId::kAnyPiece) pieces *= UniversalConfig::of(quality)->exchange_count;
    return {{Item::heroExp, exp}, {HeroUtil::kStarStoneItem, stones}, {pieceId, pieces}};
}
const HeroReset growth([](Peer&, const msg::msghero& hero) { return costOf(hero); });

}  // namespace
