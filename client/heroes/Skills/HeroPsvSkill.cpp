#include "Skills/HeroPsvSkill.h"

#include <algorithm>

#include "Bag/DepotManager.h"
#include "Hero/Hero.h"
#include "Item/ItemUtil.h"
#include "Skills/PsvSkillSolt.h"
#include "Skills/PsvSkillTables.h"

int HeroPsvSkill::getId() const { return m_config.id; }
int HeroPsvSkill::getType() const { return m_config.type; }
const std::string& HeroPsvSkill::getName() const { return ItemUtil::getName(m_config.id); }
std::string HeroPsvSkill::getIcon() const { return ItemUtil::getIconImage(m_config.id); }
const std::string& HeroPsvSkill::getDescripe() const { return ItemUtil::getComment(m_config.id); }
int HeroPsvSkill::getQuality() const { return m_config.quality; }

const PassiveSkillConfig* HeroPsvSkill::getConfig() const { return PassiveSkillConfig::find(m_config.id); }
bool HeroPsvSkill::isOwned() const { return DepotManager::instance().getItemOrResCount(m_config.id) > 0; }

bool HeroPsvSkill::isRecommand(int heroId) const {
    const HeroConfig* hero = HeroConfig::find(heroId);
    return hero && std::ranges::count(hero->recommend_skill, m_config.id) > 0;
}

int HeroPsvSkill::getMaxCanEquipNum() const {
    const PassiveSkillConfig* book = getConfig();
    return book ? book->equipment_num : 0;
}

HeroCheck HeroPsvSkill::isCanEquiped(const Hero& hero) const {
    constexpr int kLearningSolts = 4;  // the last two don't count
    if (isHeroEquiped(hero.getUid())) return {"PsvSkill_learned"};
    int open = 0, free = 0;
    for (int pos = 1; pos <= kLearningSolts; ++pos) {
        const bool isOpen = hero.getSoltByPos(pos)->isUnlock();
        open += isOpen;
        free += isOpen && pos != hero.getPsvSlotLock();
    }
    if (free == 0) return {open == 0 ? "PsvSkill_noSolt" : "PsvSkill_onlyLocked"};
    if (!isOwned()) return {"PsvSkill_noBook"};
    return {getHeroCount() >= getMaxCanEquipNum() ? "PsvSkill_tooMany" : nullptr};
}
