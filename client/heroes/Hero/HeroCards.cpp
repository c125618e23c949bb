/*
 * Translates a hero card of the server into the HeroInfo that Hero::setHeroInfo() loads. Values
 * out of range are clamped, left unset or logged, so that the hero falls back to his defaults.
 * Links to other heroes are resolved through HeroManager, which must already know those heroes.
 */
#include "Hero/HeroCards.h"

#include <algorithm>

#include "Hero/HeroManager.h"
#include "LogError.h"
#include "proto/herotype.pb.h"
#include "shared/heroes/HeroAwak.h"
#include "shared/heroes/RefineWorth.h"

namespace {

// Two lists of a message contain positions and the values at these positions. Calls `use` for each pair. Positions
// count from 1.
template <class Positions, class Values, class F>
void forPairs(const Positions& positions, const Values& values, size_t last, F use) {
    // If the lists differ in length, the surplus entries are ignored. With `last` 3, position 3 is
    // used and position 4 is logged.
    for (int i = 0; i < std::min(positions.size(), values.size()); ++i) {
        const int64_t pos = positions[i];
        if (pos >= 1 && pos <= static_cast<int64_t>(last))
            use(static_cast<size_t>(pos), values[i]);
        else
            logError("a hero card contains the invalid position " + std::to_string(pos));
    }
}

}  // namespace

HeroInfo infoOf(const msg::msghero& card) {
    HeroInfo info{.heroId = static_cast<int>(card.type_id()), .uid = card.id()};
    // Clamped as a 64-bit number, before the cast to int could cut off digits.
    info.starLv = static_cast<int>(std::clamp<int64_t>(card.starlv(), 0, HeroUtil::kMaxStarLv * HeroUtil::kPhases));
    // A level of 0 stays unset, and Hero::init() then uses 1. An invalid quality likewise becomes
    // the one in the table.
    if (card.level() > 0) info.level = Number::toCount(card.level());
    if (card.quality() >= Quality::kWhite && card.quality() <= Quality::kGold)
        info.quality = static_cast<int>(card.quality());
    // The card contains the uids of other heroes, but HeroInfo needs their types.
    const auto typeOf = [](int64_t uid) {
        // A uid that HeroManager doesn't find becomes 0, which means no link.
        const Hero* hero = uid > 0 ? HeroManager::instance().ownedHero(uid) : nullptr;
        return hero ? hero->getId() : 0;
    };
    info.primary = typeOf(card.primary());
    forPairs(card.deputy_pos(), card.deputy_id(), info.deputy.size(),
             [&](size_t pos, int64_t uid) { info.deputy[pos - 1] = typeOf(uid); });
    forPairs(card.equips_pos(), card.equips_id(), info.equip.size(),
             [&](size_t pos, int64_t uid) { info.equip[pos - 1] = uid; });
    info.fabao = card.magic_weapon_id();
    info.points = fourOf(card.point_list());
    // The phase is at least 1, the same value that setHeroInfo() gives to troops missing on the
    // card. The type isn't checked here, but there.
    for (const msg::msgforcetype& troop : card.force_type_list())
        info.troops.push_back({troop.type(), std::max(Number::toCount(troop.level()), 1),
                               Number::toCount(troop.awake_level()), fourOf(troop.point_list())});
    info.soilder = static_cast<int>(card.force_type());
    info.awakeForce = static_cast<int>(card.awake_force_index());
    forPairs(card.pos(), card.skill_id_list(), Hero::kPsvSolts,
             [&](size_t pos, int64_t id) { info.skills[static_cast<int>(pos)] = static_cast<int>(id); });
    // The limit only ensures that the position fits into an int. If a position occurs twice, the
    // last value wins.
    forPairs(card.runestone_pos_list(), card.runestone_id_list(), INT32_MAX,
             [&](size_t pos, int64_t uid) { info.runes[static_cast<int>(pos)] = uid; });
    if (card.has_awake()) info.awake = awakeOf(card.awake());
    info.refine = RefineWorth::refineOf(card.refinemen_info());
    info.tactics.updateOneKeyWear(card.tactics_info().tactics_id_list());
    info.tactics.updateAllPosLv(card.tactics_info().tactics_pos_leve_list());
    for (const msg::msgfatalism& fate : card.fatalism_list())
        info.fates[static_cast<int>(fate.id())] = Number::toCount(fate.level());
    return info;
}
