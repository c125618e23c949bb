/*
 * Keeps track of the heroes of a bond who are in the line-up, and switches the bond on or off as
 * they come and go. New heroes pass the virtual isContain(), and then the virtual isCanActive()
 * decides whether the bond becomes active. The red bond replaces these tests and the source of the
 * bonus, while the base class does the switching for both kinds. A bond without a config row can't
 * become active.
 */
#include "Hero/GameFetter.h"

#include <algorithm>

#include "Hero/Hero.h"
#include "Hero/HeroManager.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroWorth.h"

namespace {
// getName() returns a reference, so the empty name has to outlive the call.
const std::string kNoName;
bool has(const std::vector<int>& list, int value) { return std::ranges::count(list, value) > 0; }
}  // namespace

GameFetter::GameFetter(int heroId, int id)
    : m_heroId(heroId), m_id(id), m_heros{heroId}, m_config(FetterConfig::find(id)) {}

const std::string& GameFetter::getName() const { return m_config ? m_config->name : kNoName; }
int GameFetter::getAttrId() const { return m_config ? m_config->attr_id : 0; }

bool GameFetter::isContain(int heroId) const {
    return heroId == m_heroId || (m_config && has(m_config->heros, heroId));
}

bool GameFetter::isCanActive() const {
    // The owner is checked separately, because removeHero() can take him out, too. If hero 1 has a
    // bond with 2 and 3, all three have to be there.
    return m_config && m_heros.contains(m_heroId) &&
           std::ranges::all_of(m_config->heros, [this](int heroId) { return m_heros.contains(heroId); });
}

AttributeMap GameFetter::getFetterAttr() const {
    return isActive() ? AttributeMap{{getAttrId(), m_attrValue}} : AttributeMap();
}

void GameFetter::active() {
    m_isActive = true;
    // The bonus depends on the attributes that the owner has at this moment. If he isn't found, it
    // stays 0.
    const Hero* hero = m_config ? HeroManager::instance().getHero(m_heroId) : nullptr;
    if (hero) m_attrValue = HeroWorth::ofBond(*m_config, hero->getAttribute());
}

void GameFetter::unActive() {
    m_isActive = false;
    m_attrValue = 0;
}

void GameFetter::addFetterWithHero(const std::vector<int>& heroIds) {
    for (const int heroId : heroIds) {
        if (isContain(heroId)) m_heros.insert(heroId);
    }
    if (!m_isActive && isCanActive()) active();
}

void GameFetter::removeHero(int heroId) {
    m_heros.erase(heroId);
    if (m_isActive && !isCanActive()) unActive();
}

void GameFetter::reset() {
    m_heros = {m_heroId};
    unActive();
}

GameRedFetter::GameRedFetter(int heroId, int id) : GameFetter(heroId, id), m_config(RedFetterConfig::find(id)) {}

const std::string& GameRedFetter::getName() const { return m_config ? m_config->name : kNoName; }

bool GameRedFetter::isContain(int heroId) const {
    const Hero* hero = m_config ? HeroManager::instance().getHero(heroId) : nullptr;
    return hero && has(m_config->country, hero->getCountry()) && has(m_config->quality, hero->getQuality());
}

bool GameRedFetter::isCanActive() const {
    // The owner is in the set from the start, even if he doesn't fit the conditions, so he is left
    // out here and counted below only if he fits. If `num` is 3, a fitting owner needs two others,
    // and any other owner needs three.
    const auto others = static_cast<int>(m_heros.size() - m_heros.count(m_heroId));
    return m_config && others + isContain(m_heroId) >= m_config->num;
}

AttributeMap GameRedFetter::getFetterAttr() const {
    // There is no check of the config here, because isCanActive() doesn't let a bond without one
    // become active.
    return isActive() ? AttributeMap(m_config->attribute.begin(), m_config->attribute.end()) : AttributeMap();
}
