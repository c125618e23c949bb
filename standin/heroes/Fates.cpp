/*
 * Raises a fate of a hero by one level at a time, once everything that the next level hangs on has
 * come far enough. Each condition is turned into one number, from a hero of the lord, the owner's
 * troops or what the owner wears, and compared with what that level asks. Nothing is spent, and
 * the hero changes only after all conditions hold.
 */
#include <algorithm>

#include "Awakening/HeroAwak.h"
#include "Hero/HeroTables.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "proto/Fatalism.pb.h"
#include "territory/Buildings.h"

// What heroes have in common with others: their fates.

namespace {

// Being below 0, kMissing fails even a requirement of 0, which a troop that isn't awakened would
// meet.
constexpr int kTooEarly = 11501, kMissing = -1;

int64_t valueOf(const msg::msghero& hero, int measure) {
    return measure == FateHeroType::kLv        ? hero.level()
           : measure == FateHeroType::kAwakeLv ? awakeOf(hero.awake()).getAwakeLevel()
                                               : hero.starlv();
}

int64_t troopValueOf(Peer& peer, const msg::msghero& hero, const ConditionNewConfig& condition) {
    const int type = condition.type_id;
    const msg::msgforcetype* troop = findIn(hero.force_type_list(), type, &msg::msgforcetype::type);
    if (condition.arg_type == FateSoilderType::kAwakeLv) return troop ? troop->awake_level() : 0;
    const int barracks = buildingLevel(peer, TerrBuildType::kBingYing, type);
    // The barracks come before the hero's own record: for type 2, a building below the level in
    // row 2001 gives 0 whatever the record says. Above that, a troop without a record counts as
    // level 1.
    if (barracks < ArmConfig::find(type * 1000 + 1)->barracks_level) return 0;
    return troop ? troop->level() : 1;
}

int64_t itemValueOf(const msg::msgbagitem& item, const ConditionNewConfig& condition) {
    const auto& treasure = item.msg_magic_weapon_info();
    if (condition.type == FateCondType::kEquip)
        return condition.arg_type == FateEquipType::kLv ? item.level() : item.strength_level();
    return condition.arg_type == FateFabaoType::kLv         ? treasure.level()
           : condition.arg_type == FateFabaoType::kRefineLv ? treasure.refine_level()
                                                            : treasure.star();
}

// How far what a fate hangs on has come.
int64_t valueOf(Peer& peer, const msg::msghero& owner, const ConditionNewConfig& condition) {
    if (condition.type == FateCondType::kHero) {
        const msg::msghero* hero = findIn(heroesOf(peer), condition.type_id, &msg::msghero::type_id);
        return hero ? valueOf(*hero, condition.arg_type) : kMissing;
    }
    if (condition.type == FateCondType::kSoilder) return troopValueOf(peer, owner, condition);
    // Only what this hero wears counts, not the rest of the bag. The treasure has a field of its
    // own, so it is added to the list; a uid without an item is passed over.
    std::vector<int64_t> worn(owner.equips_id().begin(), owner.equips_id().end());
    worn.push_back(owner.magic_weapon_id());
    for (const int64_t uid : worn) {
        const msg::msgbagitem* item = findItem(peer, uid);
        if (item && item->type_id() == condition.type_id) return itemValueOf(*item, condition);
    }
    return kMissing;
}

const Rule fate([](Peer& peer, const msg::msgc13101& request, msg::msgs13101& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    const FatalismNewConfig* row = FatalismNewConfig::find(request.fatalism_id());
    const auto& own = HeroConfig::find(static_cast<int>(hero.type_id()))->fatalism;
    if (!row || std::ranges::count(own, row->id) == 0) refuse(kTooEarly);
    auto& fates = *hero.mutable_fatalism_list();
    const auto known = std::ranges::find(fates, row->id, &msg::msgfatalism::id);
    // The level reached is also the index of the next requirement: a fate at level 2 is checked
    // against arg_value[2] and becomes 3. One that isn't recorded yet starts from 0.
    const auto level = static_cast<size_t>(known == fates.end() ? 0 : known->level());
    // The size of numeral is the highest level that a fate can reach.
    if (level >= row->numeral.size()) refuse(kTooEarly);
    for (const int id : row->condition_set) {
        const ConditionNewConfig& condition = *ConditionNewConfig::find(id);
        // A condition with two values is asked for levels 1 and 2 only; from then on it is skipped
        // and can't block.
        const bool isAsked = level < condition.arg_value.size();
        if (isAsked && valueOf(peer, hero, condition) < condition.arg_value[level]) refuse(kTooEarly);
    }
    msg::msgfatalism& record = known == fates.end() ? *fates.Add() : *known;
    record.set_id(row->id);
    record.set_level(static_cast<int>(level) + 1);
    countMission(peer, Deed::kFateLit);
    *reply.mutable_fatalism() = record;
});

}  // namespace
