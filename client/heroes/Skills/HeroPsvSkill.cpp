/*
 * Answers questions about one passive skill from its table row, the item data, the depot and the
 * set of heroes who have it. The skill's id is also the item id of its book, so the name, the icon
 * and the owned count are looked up with it. isCanEquiped combines these sources and returns the
 * first reason against learning, or a null error if there is none.
 */
#include "Skills/HeroPsvSkill.h"

#include <algorithm>

#include "Bag/DepotManager.h"
#include "Hero/Hero.h"
#include "Item/ItemUtil.h"
#include "Skills/PsvSkillSolt.h"
#include "shared/heroes/PsvSkillTables.h"

int HeroPsvSkill::getId() const { return m_config.id; }
int HeroPsvSkill::getType() const { return m_config.type; }
const std::string& HeroPsvSkill::getName() const { return ItemUtil::getName(m_config.id); }
std::string HeroPsvSkill::getIcon() const { return ItemUtil::getIconImage(m_config.id); }
const std::string& HeroPsvSkill::getDescripe() const { return ItemUtil::getComment(m_config.id); }
int HeroPsvSkill::getQuality() const { return m_config.quality; }

Found<PassiveSkillConfig> HeroPsvSkill::getConfig() const { return PassiveSkillConfig::find(m_config.id); }
bool HeroPsvSkill::isOwned() const { return DepotManager::instance().getItemOrResCount(m_config.id) > 0; }

bool HeroPsvSkill::isRecommand(int heroId) const {
    const auto hero = HeroConfig::find(heroId);
    return hero && std::ranges::count(hero->recommend_skill, m_config.id) > 0;
}

int HeroPsvSkill::getMaxCanEquipNum() const {
    const auto book = getConfig();
    // A skill without a book gets the limit 0, so the last check in isCanEquiped refuses it even
    // if no hero has it.
    return book ? book->equipment_num : 0;
}

HeroCheck HeroPsvSkill::isCanEquiped(const Hero& hero) const {
    if (isHeroEquiped(hero.getUid())) return {"PsvSkill_learned"};
    // The hero needs an open slot among the first four. At least one open slot must not contain the locked skill.
    constexpr int kLearningSolts = 4;
    bool isLearning = false, isFree = false;
    // The loop goes past the fourth slot, because a later open slot can still set isFree. If slot
    // 1 is the only open one and is locked, isLearning is true but isFree is false.
    for (int pos = 1; pos <= Hero::kPsvSolts; ++pos) {
        if (!hero.getSoltByPos(pos)->isUnlock()) continue;
        isLearning |= pos <= kLearningSolts;
        isFree |= pos != hero.getPsvSlotLock();
    }
    if (!isLearning) return {"PsvSkill_noSolt"};
    if (!isFree) return {"PsvSkill_onlyLocked"};
    if (!isOwned()) return {"PsvSkill_noBook"};
    return {getHeroCount() >= getMaxCanEquipNum() ? "PsvSkill_tooMany" : nullptr};
}
