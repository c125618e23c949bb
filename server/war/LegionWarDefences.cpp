/*
 * Takes soldiers from troops that march towards enemy towers or meet a wall. Both tick() and
 * meetWall() turn their damage into a share of the troop, which shootAt() removes from each hero.
 * Between calls, m_lastArrows keeps the time of the last shots and m_breaches the damage of each
 * wall.
 */
#include "war/LegionWarDefences.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "war/LegionWar.h"

// Towers shoot at the enemies who are marching towards them.
void LegionWarDefences::tick() {
    // Each tick covers the time since the one before, so no arrow is counted twice.
    const int64_t last = std::exchange(m_lastArrows, now());
    for (const auto& [id, march] : m_war.marches()) {
        const msg::legioncity& tower = m_war.city(march.to_city());
        const bool isBolt = tower.build_type() == static_cast<int>(LegionBuildType::kBoltTower);
        const bool isEnemy = march.group_id() != tower.group_id();
        if (!isEnemy || (!isBolt && tower.build_type() != static_cast<int>(LegionBuildType::kArrowTower))) continue;
        using enum LegionTechAttrType;
        const double pause =
            isBolt ? techOf(tower, LegionTechType::kReduceBoltDamageInterval, kReduceBoltAttackInterval)
                   : techOf(tower, LegionTechType::kReduceArrowDamageInterval, kReduceArrowAttackInterval);
        // A tower without this technology gets 0 here, which must not become a divisor.
        if (pause <= 0) continue;
        // Counts the arrows from the start of the march until `time`. With a start at 100 and a
        // pause of 7, that is 1 at 110 and 2 at 115, so a tick between these times shoots one
        // arrow. Subtracting totals keeps the fractions that short ticks would lose.
        const auto arrowsUntil = [&, start = march.starttime(), end = march.endtime()](int64_t time) {
            return std::floor(static_cast<double>(std::clamp(time, start, end) - start) / pause);
        };
        const double arrows = arrowsUntil(now()) - arrowsUntil(last);
        const msg::legiontroop& troop = m_war.troop(march.troop_id());
        const auto soldiers = static_cast<double>(WarMap::soldiersOf(troop));
        if (arrows < 1 || soldiers < 1) continue;
        const LegionTechType damage = isBolt ? LegionTechType::kAddBoltDamage : LegionTechType::kAddArrowDamage;
        const double share = techOf(tower, damage, isBolt ? kAddBoltPercentDamage : kAddArrowPercentDamage);
        // With 200 damage, 1000 soldiers and a share of 0.01, each arrow takes 0.21, and two
        // arrows take 0.42 of the troop.
        const double each = static_cast<double>(tower.damage()) / soldiers + share;
        shootAt(troop, arrows * each);
        m_war.changeMarch(id).set_res_num(WarMap::soldiersOf(troop));
    }
}

void LegionWarDefences::meetWall(const msg::legiontroop& troop, const msg::legioncity& city) {
    using enum LegionTechAttrType;
    const auto soldiers = static_cast<double>(WarMap::soldiersOf(troop));
    const double strength = techOf(city, LegionTechType::kWallDurability, kWallDurabilityLimit);
    const double mended = techOf(city, LegionTechType::kWallDurability, kWallDurabilityRecover);
    auto& [damage, time] = m_breaches[city.city_id()];
    // The wall has been mended since the last visit: 500 damage, mended by 2 a second, is 300
    // after 100 seconds. A new entry starts with 0 damage.
    damage = std::max(0.0, damage - mended * static_cast<double>(now() - std::exchange(time, now())));
    if (damage < strength && soldiers > 0)
        shootAt(troop, techOf(city, LegionTechType::kWallDamage, kWallPowerAddValue) / soldiers);
    // The soldiers from before the losses count. The cap lets mending begin at once, however large
    // the troop was.
    damage = std::min(strength, damage + soldiers);
}

// Arrows kill the given share of each hero's soldiers. Some troop types of players lose fewer, see arrowsTakenBy().
void LegionWarDefences::shootAt(const msg::legiontroop& troop, double share) {
    const WarFighter* player = m_war.playerOf(troop);
    for (msg::legioncard& card : *m_war.change(troop).mutable_card_list()) {
        const auto known = player ? player->hero(card.id()) : std::nullopt;
        const double hit = share * (known ? arrowsTakenBy(known->fighter) : 1);
        // A share above 1 leaves 0 soldiers, not a negative number. Fractions are cut off, so 7.5
        // becomes 7.
        card.set_hp(static_cast<int64_t>(static_cast<double>(card.hp()) * std::max(1 - hit, 0.0)));
    }
}
