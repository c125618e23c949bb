// Deputies. A link stands at both heroes, and one routine for each direction changes both.

#include <algorithm>

#include "Hero/Hero.h"
#include "Hero/HeroManager.h"
#include "Hero/HeroTables.h"
#include "LogError.h"
#include "Metadatas/ArgConfig.h"

namespace {
// An id of 0 marks an empty place or no primary, and gives null without asking the manager.
Hero* findHero(int heroId) { return heroId > 0 ? HeroManager::instance().getHero(heroId) : nullptr; }
}  // namespace

std::vector<int> Hero::getDeputyHeros() const {
    std::vector<int> heroes;
    for (const int id : m_deputyHeros) {
        if (id > 0) heroes.push_back(id);
    }
    return heroes;
}

bool Hero::hasDeputy(int heroId) const { return heroId > 0 && std::ranges::count(m_deputyHeros, heroId) > 0; }
bool Hero::isRecommended(int heroId) const { return std::ranges::count(m_config.legion, heroId) > 0; }

// A null reason means the place is open. The first needs purple quality and one star, the second
// orange quality and three stars; a hero who is a deputy himself has neither.
HeroCheck Hero::isUnlockAtDeputyPos(int pos) const {
    if (isDeputy()) return {"have_be_deputy"};
    if (pos == DeputyPos::kPos1)
        return {m_quality >= Quality::kPurple && getStarLv() >= 1 ? nullptr : "deputy_pos1_lock"};
    return {m_quality >= Quality::kOrange && getStarLv() >= 3 ? nullptr : "deputy_pos2_lock"};
}

// Asks whether heroId may become a deputy of this hero, and gives the first reason against it, or
// null when there is none.
HeroCheck Hero::isCanAddDeputy(int heroId) const {
    if (heroId == m_id) return {"have_be_primary"};
    const Hero* hero = findHero(heroId);
    if (!m_isGot || !hero || !hero->isGot()) return {"have_no_hero"};
    switch (hero->getState()) {
        case HeroState::kInFree: break;
        case HeroState::kInMarch: return {"in_march"};
        case HeroState::kInGarrison: return {"in_garrision"};
        case HeroState::kFighting: return {"in_fighting"};
    }
    // The source may be unset; the stage line-up is then not checked.
    const auto& isInEmbattle = HeroManager::instance().sources().isInEmbattle;
    if (isInEmbattle && isInEmbattle(heroId)) return {"in_stage_embattle"};
    if (hero->isDeputy()) return {"have_be_deputy"};
    if (hero->isPrimary()) return {"have_be_primary"};
    // Equal quality is allowed; only a higher one is refused.
    if (hero->getQuality() > m_quality) return {"quality_more_big"};
    const bool isOpen =
        (m_quality >= Quality::kPurple && getStarLv() >= 1) || (m_quality >= Quality::kOrange && getStarLv() >= 3);
    return {isOpen ? nullptr : "deputy_pos2_lock"};
}

// Takes both places at once, 0 for an empty one. From {5, 7} to {7, 0} the first loop clears both
// places and the second puts 7 into the first. Without the clearing, addDeputy() would refuse 7
// because hasDeputy() still finds him.
void Hero::setDeputy(const std::array<int, 2>& heroIds) {
    if (heroIds == m_deputyHeros) return;
    // First all who go, so that one who changes his place is free for it.
    for (size_t i = 0; i < heroIds.size(); ++i) {
        if (m_deputyHeros[i] != heroIds[i]) removeDeputy(i);
    }
    for (size_t i = 0; i < heroIds.size(); ++i) {
        if (m_deputyHeros[i] != heroIds[i]) addDeputy(heroIds[i], i);
    }
    // Once for the whole change, after both places are settled.
    updateDeputyAttr();
}

// A hero who isn't registered changes only his own array; the link at the deputy is left alone.
void Hero::removeDeputy(size_t index) {
    const int heroId = std::exchange(m_deputyHeros[index], 0);
    if (Hero* deputy = m_isRegistered ? findHero(heroId) : nullptr) deputy->m_primaryHero = 0;
}

// Leaves the place as it is for an unknown id, 0 included, for the hero himself and for one who
// already holds the other place.
void Hero::addDeputy(int heroId, size_t index) {
    Hero* deputy = findHero(heroId);
    if (!deputy || heroId == m_id || hasDeputy(heroId)) return;
    if (m_isRegistered) {
        // The server has the last word: whatever stands against the link is over.
        leavePrimary();
        // Goes through the former primary's setDeputy(), so that hero frees the place and
        // recalculates his attributes.
        if (deputy->m_primaryHero != m_id) deputy->leavePrimary();
        // A deputy can't have deputies of his own, so his are released before he is linked.
        deputy->setDeputy({});
        deputy->m_primaryHero = m_id;
    }
    m_deputyHeros[index] = heroId;
}

// Clears the link here, then has the primary drop this hero through setDeputy(). For hero 7 under
// a primary with {5, 7}, that call gets {5, 0}. A primary who doesn't list him is left unchanged.
void Hero::leavePrimary() {
    Hero* primary = m_isRegistered ? findHero(m_primaryHero) : nullptr;
    m_primaryHero = 0;
    if (!primary || !primary->hasDeputy(m_id)) return;
    std::array<int, 2> others = primary->m_deputyHeros;
    std::ranges::replace(others, m_id, 0);
    primary->setDeputy(others);
}

// The primary's bonus is a share of this hero's attributes, so a change here has to reach him.
void Hero::tellPrimary() {
    if (Hero* primary = m_isRegistered ? findHero(m_primaryHero) : nullptr) primary->updateDeputy(m_id);
}

void Hero::updateDeputy(int heroId) {
    if (hasDeputy(heroId)) updateDeputyAttr();
}

// Rebuilds the shares from nothing, so a deputy who left keeps no entry. m_deputyAttr holds them
// for each deputy, while the sum of all goes to apply() as one source. With rates of 0.1 and 0.05,
// a recommended deputy with 200 in a stat adds 200 * 0.15 = 30, any other 20.
void Hero::updateDeputyAttr() {
    m_deputyAttr.clear();
    AttributeMap all;
    for (const int heroId : getDeputyHeros()) {
        double share = ArgConfig::getNumber("subordinate_inherit_rate");
        if (isRecommended(heroId)) share += ArgConfig::getNumber("subordinate_recommend_rate");
        const Hero* deputy = findHero(heroId);
        for (const int stat : {AttrType::kPower, AttrType::kChiefValue, AttrType::kIntelligence, AttrType::kDfs})
            all[stat] += m_deputyAttr[heroId][stat] = deputy->getOriginalAttr(stat) * share;
    }
    apply(AttrSource::kDeputy, std::move(all));
    updateFightPower();
}

// Gives 0 for a hero who is no deputy here and for a stat that isn't shared.
double Hero::getDeputyAttrValue(int heroId, int attrId) const {
    const auto deputy = m_deputyAttr.find(heroId);
    if (deputy == m_deputyAttr.end()) return 0;
    const auto value = deputy->second.find(attrId);
    return value == deputy->second.end() ? 0 : value->second;
}

// Tests that links and shares agree on both sides, and stops at the first broken rule.
void Hero::check() const {
    const auto report = [this](const std::string& text) { logError(getName() + ": " + text); };
    for (const int heroId : getDeputyHeros()) {
        if (findHero(heroId)->getPrimaryHero() != m_id) return report("deputy without a link back");
        if (!m_deputyAttr.contains(heroId)) return report("deputy without a share");
    }
    // By now each deputy is known to have a share, so a different size means a share too many.
    if (m_deputyAttr.size() != getDeputyHeros().size()) return report("share without a deputy");
    if (m_primaryHero > 0 && getDeputyCount() > 0) return report("deputy and primary at once");
    const Hero* primary = findHero(m_primaryHero);
    if (primary && !primary->hasDeputy(m_id)) report("his primary hero doesn't know him");
}
