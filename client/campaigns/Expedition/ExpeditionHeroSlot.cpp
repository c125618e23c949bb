#include "Expedition/ExpeditionHeroSlot.h"

#include "Hero/HeroManager.h"

const Hero* ExpeditionHeroSlot::getHero() const {
    const Hero* hero = HeroManager::instance().getHeroByUid(m_heroUid);
    return hero && !hero->isDeputy() ? hero : nullptr;
}

int ExpeditionHeroSlot::getImageId() const {
    const Hero* hero = getHero();
    return hero ? hero->getId() : 0;
}

int64_t ExpeditionHeroSlot::getFightPower() const {
    const Hero* hero = getHero();
    return hero ? hero->getFightPower() : 0;
}
