#include "Hero/PowerGain.h"

#include "Hero/Hero.h"
#include "shared/heroes/FightPower.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroWorth.h"

double PowerGain::of(const Hero& hero, const std::function<void(Hero& copy)>& step) {
    const HeroInfo info = hero.getInfo();
    const std::unique_ptr<Hero> copy = Hero::create(info);
    copy->setHeroInfo(info);
    const double before = copy->updateFightPower();
    step(*copy);
    // The hero also gets the bonuses that he gives to his country or to all heroes. HeroManager only contains the
    // current ones, so they are replaced here.
    for (const HeroSource* source : HeroSource::all()) {
        const auto& gifts = source->rule().share;
        if (!gifts) continue;
        AttrByReach now = gifts(hero), next = gifts(*copy);
        for (const int reach : {hero.getCountry(), int{HeroAddType::All}}) {
            copy->reduceAttrs(now[reach], true);
            copy->addAttrs(next[reach], true);
        }
    }
    return copy->updateFightPower() - before;
}

double PowerGain::of(const Hero& hero, const AttributeMap& now, const AttributeMap& next) {
    const auto powerOf = [&hero](const AttributeHelper& values) {
        return fightPowerOf([&values](int id) { return values.getAttr(id); }, hero.getConfig().fight_coefficient);
    };
    AttributeMap change = next;
    tableAdd(change, now, -1);
    AttributeHelper values = hero.getAttribute();
    HeroWorth::add(values, change, hero.getLevel());
    // Passive skills multiply the fight power by a factor, so the gain is computed as a share of the whole fight power.
    const double before = powerOf(hero.getAttribute());
    return before > 0 ? (powerOf(values) / before - 1) * static_cast<double>(hero.getFightPower()) : 0;
}
