// Deputies (副将). The primary hero and the deputy both store their link, so each change has to update both heroes.

#include <algorithm>

#include "Hero/Hero.h"
#include "Hero/HeroManager.h"
#include "LogError.h"
#include "Util/FindIn.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroWorth.h"

namespace {
Hero* findHero(int heroId) { return HeroManager::instance().getHero(heroId); }
}  // namespace

// Leaves out empty positions, so an index in the result isn't a position: {0, 7} becomes {7}.
std::vector<int> Hero::getDeputyHeros() const {
    std::vector<int> heroes;
    for (const int id : m_deputyHeros) {
        if (id > 0) heroes.push_back(id);
    }
    return heroes;
}

// Empty positions are stored as 0, so without the first condition, id 0 would count as a deputy.
bool Hero::hasDeputy(int heroId) const { return heroId > 0 && std::ranges::count(m_deputyHeros, heroId) > 0; }
bool Hero::isRecommended(int heroId) const { return std::ranges::count(m_config.legion, heroId) > 0; }

bool Hero::hasDeputyPos(int pos) const {
    return pos == DeputyPos::kPos1 ? m_quality >= Quality::kPurple && getStarLv() >= 1
                                   : m_quality >= Quality::kOrange && getStarLv() >= 3;
}

HeroCheck Hero::isUnlockAtDeputyPos(int pos) const {
    if (isDeputy()) return {HeroError::kHaveBeDeputy};
    if (hasDeputyPos(pos)) return {};
    return {pos == DeputyPos::kPos1 ? HeroError::kDeputyPos1Lock : HeroError::kDeputyPos2Lock};
}

// Called for the primary hero with the id of the candidate. The first obstacle found is the one
// that is reported, so the order of the checks decides what the player is told.
HeroCheck Hero::isCanAddDeputy(int heroId) const {
    if (heroId == m_id) return {HeroError::kHaveBePrimary};
    const Hero* hero = findHero(heroId);
    if (!m_isGot || !hero || !hero->isGot()) return {HeroError::kHaveNoHero};
    switch (hero->getState()) {
        case HeroState::kInFree: break;
        case HeroState::kInMarch: return {HeroError::kHeroState2};
        case HeroState::kInGarrison: return {HeroError::kHeroState3};
        case HeroState::kFighting: return {HeroError::kHeroState4};
    }
    if (hero->isDeputy()) return {HeroError::kHaveBeDeputy};
    if (hero->isPrimary()) return {HeroError::kHaveBePrimary};
    if (hero->getQuality() > m_quality) return {HeroError::kQualityMoreBig};
    // If the first position is locked, the second one is locked, too.
    if (!hasDeputyPos(DeputyPos::kPos1)) return {HeroError::kDeputyPos2Lock};
    // This has to be the last check: if it is the only obstacle, the player can remove the hero from the line-up.
    const auto& isInEmbattle = HeroManager::instance().answers().isInEmbattle;
    // The function may not be set. Then this obstacle is not checked.
    if (isInEmbattle && isInEmbattle(heroId)) return {HeroError::kInStageEmbattle};
    return {};
}

// Sets both positions at once, with 0 for an empty one. From {3, 5} to {5, 0}, the first loop
// removes both heroes and the second one adds 5 at the first position. If 5 were still in the
// list, addDeputy() would refuse him.
void Hero::setDeputy(const std::array<int, 2>& heroIds) {
    // This also ends the chain of calls between linked heroes: addDeputy() clears the deputies of
    // the new deputy, which does nothing if he has none.
    if (heroIds == m_deputyHeros) return;
    m_hasChanged = true;
    // Removes the old deputies first, so that a deputy can change his position.
    for (size_t i = 0; i < heroIds.size(); ++i) {
        if (m_deputyHeros[i] != heroIds[i]) removeDeputy(i);
    }
    for (size_t i = 0; i < heroIds.size(); ++i) {
        if (m_deputyHeros[i] != heroIds[i]) addDeputy(heroIds[i], i);
    }
    updateDeputyAttr();
}

// The position is cleared before the deputy is told. A hero who isn't registered changes only his
// own list and leaves the other heroes alone.
void Hero::removeDeputy(size_t index) {
    const int heroId = std::exchange(m_deputyHeros[index], 0);
    if (Hero* deputy = m_isRegistered ? findHero(heroId) : nullptr) deputy->setPrimary(0);
}

void Hero::addDeputy(int heroId, size_t index) {
    Hero* deputy = findHero(heroId);
    // In these cases the position stays empty. setDeputy() has already removed its former hero.
    if (!deputy || heroId == m_id || hasDeputy(heroId)) return;
    if (m_isRegistered) {
        // The server has decided about this link. Older links that contradict it are removed.
        leavePrimary();
        if (deputy->m_primaryHero != m_id) deputy->leavePrimary();
        // A deputy can't have deputies of his own; check() reports such a hero.
        deputy->setDeputy({});
        deputy->setPrimary(m_id);
    }
    m_deputyHeros[index] = heroId;
}

// Changes only this hero's side of the link. The caller takes care of the primary hero's list.
void Hero::setPrimary(int heroId) {
    m_primaryHero = heroId;
    m_hasChanged = true;
}

// Cuts the link on both sides. The change goes through the primary hero's setDeputy(), so that he
// also loses the attributes he had from this deputy. If he doesn't list this hero, there is
// nothing to cut on his side.
void Hero::leavePrimary() {
    Hero* primary = m_isRegistered ? findHero(m_primaryHero) : nullptr;
    setPrimary(0);
    if (!primary || !primary->hasDeputy(m_id)) return;
    std::array<int, 2> others = primary->m_deputyHeros;
    std::ranges::replace(others, m_id, 0);
    primary->setDeputy(others);
}

void Hero::notifyPrimary() {
    if (Hero* primary = m_isRegistered ? findHero(m_primaryHero) : nullptr) primary->updateDeputy(m_id);
}

// Ignores a hero who isn't in the list, as when only one side of the link is stored.
void Hero::updateDeputy(int heroId) {
    if (hasDeputy(heroId)) updateDeputyAttr();
}

// Calculates the shares of all deputies anew. They are based on getOriginalAttr(), which depends
// on level, quality and stars, so a deputy's equipment doesn't count. With a share of 0.2, a
// deputy's 500 adds 100. m_deputyAttr keeps the amounts of each deputy for getDeputyAttrValue(),
// while apply() gets the sums.
void Hero::updateDeputyAttr() {
    m_deputyAttr.clear();
    AttributeMap all;
    for (const int heroId : getDeputyHeros()) {
        const double share = HeroWorth::deputyShareOf(m_config, heroId);
        const Hero* deputy = findHero(heroId);
        for (const int stat : AttrType::kBaseStats)
            all[stat] += m_deputyAttr[heroId][stat] = deputy->getOriginalAttr(stat) * share;
    }
    apply(m_own.deputies, std::move(all));
    updateFightPower();
}

double Hero::getDeputyAttrValue(int heroId, int attrId) const {
    const auto* values = findIn(m_deputyAttr, heroId);
    return values ? valueIn(*values, attrId) : 0;
}

// Logs the first contradiction it finds and stops there. It doesn't repair anything.
void Hero::check() const {
    const auto report = [this](const std::string& text) { logError(getName() + ": " + text); };
    for (const int heroId : getDeputyHeros()) {
        if (findHero(heroId)->getPrimaryHero() != m_id) return report("a deputy has another primary hero");
        if (!m_deputyAttr.contains(heroId)) return report("the attributes of a deputy are missing");
    }
    // The loop has found an entry for each deputy, so a different size means that there are
    // additional entries.
    if (m_deputyAttr.size() != getDeputyHeros().size()) return report("there are attributes of a removed deputy");
    if (m_primaryHero > 0 && getDeputyCount() > 0) return report("is a deputy and has deputies");
    const Hero* primary = findHero(m_primaryHero);
    if (primary && !primary->hasDeputy(m_id)) report("is not in the list of his primary hero's deputies");
}
