/*
 * Loads a hero from a HeroInfo, writes him back into one, and answers questions about his name,
 * icon and next star. setHeroInfo() runs init() first, which wipes the attributes and rebuilds
 * growth, equipment and deputies, and then adds points, troops, skills and the bonuses of the hero
 * sources. getInfo() collects this state again, and reset() sends a reduced copy of it back
 * through setHeroInfo(). The bonus records m_own and m_given must match what m_attribute contains.
 */
#include "Hero/Hero.h"

#include "Bag/DepotManager.h"
#include "Fates/FateInfo.h"
#include "Hero/GameFetter.h"
#include "Hero/HeroManager.h"
#include "LogError.h"
#include "Pictures/ThemePeople.h"
#include "Serialize.h"
#include "Skills/PsvSkillSolt.h"
#include "platform/Files.h"
#include "shared/heroes/HeroTables.h"

std::unique_ptr<Hero> Hero::create(const HeroInfo& info) {
    const auto config = HeroConfig::find(info.heroId);
    if (!config) {
        logError("HeroConfig has no hero type " + std::to_string(info.heroId));
        return nullptr;
    }
    auto hero = std::make_unique<Hero>(*config, false);
    hero->init(info);
    // init() doesn't read this flag, so it is copied separately.
    hero->m_isGot = info.isGot;
    return hero;
}

// Keeps a reference to the row, so the row must outlive the hero. The order of the troops matters,
// because getSoilder() and setHeroInfo() expect a type at index type - 1.
Hero::Hero(const HeroConfig& config, bool isRegistered)
    : m_config(config),
      m_id(config.id),
      m_isRegistered(isRegistered),
      m_quality(config.quality),
      m_soilder{Soilder(SoilderType::kShield), Soilder(SoilderType::kCavalry), Soilder(SoilderType::kArcher),
                Soilder(SoilderType::kSapperCar)},
      m_awakeSoilder{
          AwakeSoilser(SoilderType::kShield, config.country), AwakeSoilser(SoilderType::kCavalry, config.country),
          AwakeSoilser(SoilderType::kArcher, config.country), AwakeSoilser(SoilderType::kSapperCar, config.country)} {}

// Defined here because the unique_ptr members need the complete types GameFetter and PsvSkillSolt,
// which the header only declares.
Hero::~Hero() = default;

void Hero::init(const HeroInfo& info) {
    m_uid = info.uid;
    m_star = info.starLv.value_or(0);
    m_level = info.level.value_or(1);
    m_quality = info.quality.value_or(m_config.quality);
    m_state = info.state;

    // The slots are made once and survive later calls. A change of m_quality doesn't require new
    // ones.
    if (m_psvSolt.empty()) makeSolts();

    setDeputy({});
    // leavePrimary() takes no argument, so it has to run while m_primaryHero still names the old
    // primary hero.
    if (m_primaryHero != info.primary) leavePrimary();
    m_primaryHero = info.primary;

    // The attributes and the records of applied bonuses are cleared together, because apply() adds
    // only the difference from its record. If a growth of 50 stayed recorded and the new growth
    // was 60, the wiped attribute would get just 10.
    m_attribute.setAttrDefault();
    m_own = {};
    m_given.clear();
    m_growValues = {};
    m_attrPoint = {};
    m_curSoilderId = 0;
    apply(m_own.growth, getGrowthAttr());
    setEquip(info.equip);
    setDeputy(info.deputy);
    m_fetters.clear();
    for (const int id : m_config.fetter) m_fetters[id] = HeroManager::createFetter(m_id, id);
    updateFightPower();
    notifyPrimary();
}

// The slots depend on the initial quality of the hero type.
void Hero::makeSolts() {
    for (int pos = 1; pos <= kPsvSolts; ++pos)
        m_psvSolt.push_back(std::make_unique<PsvSkillSolt>(*this, m_config.quality, pos));
    for (int pos = 1; pos <= RuneSolt::getMaxSolt(); ++pos)
        m_runeSolt.push_back(std::make_unique<RuneSolt>(*this, m_config.quality, pos));
}

void Hero::setHeroInfo(const HeroInfo& card) {
    init(card);
    updateAttrPoint(card.points);

    // The card may list only some troop types, or none after reset(), so all of them first go back
    // to their initial state.
    for (size_t i = 0; i < m_soilder.size(); ++i) {
        m_soilder[i].setPhase(1);
        m_soilder[i].setAttrPoint({});
        m_awakeSoilder[i].setPhase(0);
    }
    for (const HeroInfo::Troop& troop : card.troops) {
        // Type 0 becomes -1 and wraps to a huge index, so the one comparison below rejects types
        // that are too small as well as too large.
        const auto index = static_cast<size_t>(troop.type - 1);
        if (index >= m_soilder.size()) {
            logError(getName() + " has no troop type " + std::to_string(troop.type));
            continue;
        }
        m_soilder[index].setAttrPoint(troop.points);
        m_soilder[index].setPhase(troop.phase);
        m_awakeSoilder[index].setPhase(troop.awakeLevel);
    }
    setCurSoilder(card.soilder, card.awakeForce);

    // Fates are stored by hero type outside this object. A copy must not overwrite those of the
    // registered hero.
    if (m_isRegistered) HeroManager::instance().getFateInfo().setFates(m_id, card.fates);
    m_refine = card.refine;
    m_tactics = card.tactics;
    updatePsvSolt(card.skills, card.runes);
    equipFabao(FabaoPos::kFirst, card.fabao);
    updateAwakeInfo(card.awake);
    for (const HeroSource* source : HeroSource::all()) take(*source);
    // init() has already calculated the fight power, but without the points, troops, skills and
    // sources added since.
    updateFightPower();
    m_hasChanged = true;
}

HeroInfo Hero::getInfo() const {
    HeroInfo info{.heroId = m_id, .uid = m_uid, .starLv = m_star, .level = m_level, .quality = m_quality};
    info.state = m_state;
    info.isGot = m_isGot;
    info.primary = m_primaryHero;
    info.deputy = m_deputyHeros;
    info.equip = m_equips;
    info.fabao = m_fabao;
    info.points = m_attrPoint;
    for (size_t i = 0; i < m_soilder.size(); ++i) {
        const Soilder& troop = m_soilder[i];
        info.troops.push_back({troop.getId(), troop.getPhase(), m_awakeSoilder[i].getPhase(), troop.getAttrPoint()});
    }
    info.soilder = m_curSoilderId;
    // Without a current troop type the getter returns null, hence the check.
    info.awakeForce = m_curSoilderId ? getCurentAwakeSoilder()->getSelectSkill() : 0;
    for (const auto& solt : m_psvSolt) {
        // Closed slots are left out, while an open slot without a skill is stored as 0.
        // updatePsvSolt() relies on this difference.
        if (solt->isUnlock()) info.skills[solt->getIndex()] = static_cast<int>(solt->getPsvSkillId());
    }
    for (const auto& solt : m_runeSolt) {
        if (solt->isUnlock()) info.runes[solt->getIndex()] = solt->getPsvSkillId();
    }
    info.awake = m_awakeData;
    info.refine = m_refine;
    info.tactics = m_tactics;
    info.fates = HeroManager::instance().getFateInfo().getFates(m_id);
    return info;
}

void Hero::reset() {
    HeroInfo info{.heroId = m_id, .uid = m_uid};
    // Taken before setHeroInfo() overwrites the state. Level, stars and quality stay unset in
    // `info`, so init() falls back to level 1, 0 stars and the quality in the table.
    const HeroInfo now = getInfo();
    info.equip = now.equip;
    info.fabao = now.fabao;
    info.skills = now.skills;
    info.runes = now.runes;
    info.soilder = SoilderType::kShield;
    m_psvSoltLocked = 0;
    setHeroInfo(info);
}

const std::string& Hero::getName() const { return m_config.name; }
const std::string& Hero::getSound() const { return m_config.sound; }
int Hero::getCountry() const { return m_config.country; }
const std::vector<int>& Hero::getStarAttr() const { return m_config.up_star; }

std::string Hero::getIcon() const {
    const std::string file = "Hero/" + std::to_string(m_config.icon) + ".png", common = "Hero/10031.png";
    const bool hasOwn = Files::exists(file) || !faceOfHero(m_id).art.empty();
    // If the common icon is missing too, the hero's own path is returned although no such file
    // exists.
    return hasOwn || !Files::exists(common) ? file : common;
}

int Hero::getSkillId() const { return isAwakeFull() ? m_config.awaken_skill_id : m_config.skill_id; }
int Hero::getAwakenSkillId() const { return m_config.awaken_skill_id; }
bool Hero::isAwaken() const { return m_config.is_awaken; }

std::string Hero::getLegionName() const {
    const auto primary = isDeputy() ? HeroConfig::find(m_primaryHero) : Found(isPrimary() ? &m_config : nullptr);
    return primary ? Serialize::format("Hero_legionName", primary->name) : "";
}

Found<QualityStarConfig> Hero::getQualityStarConfig() const { return QualityStarConfig::of(m_quality, m_star); }
Found<QualityStarConfig> Hero::getNextQualityStarConfig() const { return QualityStarConfig::of(m_quality, m_star + 1); }
// Looks up the row where the next star begins, whatever phase the hero is in. With 2 full stars
// that is row 3 * kPhases.
int Hero::getStarPieces() const {
    const int star = getStarLv() + 1;
    const auto row = star > HeroUtil::kMaxStarLv ? nullptr : QualityStarConfig::of(m_quality, star * HeroUtil::kPhases);
    return row ? row->debris_cost : 0;
}
// kNothing means that nothing is lacking, but also that there is no next step.
Hero::StepLack Hero::getStepLack() const {
    const auto next = getNextQualityStarConfig();
    if (!next) return StepLack::kNothing;
    const DepotManager& depot = DepotManager::instance();
    // A row without a stone cost is a new star and is paid with fragments. For a phase the level
    // is checked first, so a hero who lacks both level and stones gets kLevel.
    if (next->stone_cost <= 0)
        return depot.getHeroSpallCount(getId()) < next->debris_cost ? StepLack::kPieces : StepLack::kNothing;
    if (getLevel() < next->level_limit) return StepLack::kLevel;
    return depot.getItemCount(HeroUtil::kStarStoneItem) < next->stone_cost ? StepLack::kStones : StepLack::kNothing;
}
