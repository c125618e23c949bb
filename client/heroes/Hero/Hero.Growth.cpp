// Upgrades, equipment, attribute points and troops of a hero, and what the player gets back when he resets the hero.

#include <algorithm>
#include <limits>
#include <numeric>
#include <utility>

#include "Equip/EquipManager.h"
#include "Hero/Hero.h"
#include "Hero/HeroManager.h"
#include "LogError.h"
#include "Player/GamePlayer.h"
#include "Skills/PsvSkillSolt.h"
#include "Treasures/FabaoManager.h"
#include "Util/TableAdd.h"
#include "platform/Log.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroWorth.h"

using namespace AttrType;

namespace {

// The experience that it takes to reach `level` from the one before. A level without a row costs
// 0.
int64_t expOf(int level) {
    const auto row = HeroLevelExpConfig::find(level);
    return row ? row->exp : 0;
}

}  // namespace

bool Hero::isMaxQuality() const { return m_quality >= m_config.maxquality; }
double Hero::getPowerGrowValue() const { return m_config.power_growth * getGrowFactor(); }
double Hero::getChiefGrowValue() const { return m_config.chief_growth * getGrowFactor(); }
double Hero::getIntelligenceGrowValue() const { return m_config.Intelligence_growth * getGrowFactor(); }
double Hero::getDfsGrowValue() const { return m_config.resist_growth * getGrowFactor(); }

HeroCheck Hero::isCanUpgradeLevel() const {
    const GamePlayer& player = GamePlayer::instance();
    if (!m_isGot) return {HeroError::kHaveNoHero};
    if (m_level >= player.getLevel()) return {HeroError::kToLevelLimit};
    // An error of null means that the upgrade is possible, and the check then counts as true.
    return {player.getReserveExp() < expOf(m_level + 1) ? HeroError::kExpNotEnough : nullptr};
}

Hero::LevelCheck Hero::canUpgradeTenLevel() const {
    const HeroCheck one = isCanUpgradeLevel();
    if (!one) return {one};
    // A hero can't get above the player's level, even if the experience would be enough for more.
    const int last = std::min(m_level + HeroUtil::kHeroMultiUpgradeLevelTime, GamePlayer::instance().getLevel());
    int64_t exp = GamePlayer::instance().getReserveExp();
    // Pays for one level after the other until the limit is reached or the experience runs out.
    // With 250 in reserve and costs of 100, 120 and 140, 150 and then 30 are left, the third level
    // is too expensive, and the result is 2.
    int levels = 0;
    while (m_level + levels < last && (exp -= expOf(m_level + levels + 1)) >= 0) ++levels;
    return {{}, levels};
}

HeroCheck Hero::isCanUpgradeStarLv() const {
    if (!m_isGot) return {HeroError::kHaveNoHero};
    return {getStarLv() >= HeroUtil::kMaxStarLv ? HeroError::kToStarLimit : nullptr};
}

// A hero needs all stars of his present quality before he can get the next one.
HeroCheck Hero::isCanUpgradeQuality() const {
    if (!m_isGot) return {HeroError::kHaveNoHero};
    if (isMaxQuality()) return {HeroError::kToMaxQuality};
    return {getStarLv() < HeroUtil::kMaxStarLv ? HeroError::kStarNotEnough : nullptr};
}

// Stores the values from before an upgrade. The upgrade methods call it first; after any change,
// the old values would be lost.
void Hero::backupAttr() {
    m_backup = {.power = getAttr(kPower),
                .chief = getAttr(kChiefValue),
                .intelligence = getAttr(kIntelligence),
                .dfs = getAttr(kDfs),
                .growPower = getPowerGrowValue(),
                .growChief = getChiefGrowValue(),
                .growIntelligence = getIntelligenceGrowValue(),
                .growDfs = getDfsGrowValue(),
                .growAttrPower = getOriginalAttr(kPower),
                .growAttrChief = getOriginalAttr(kChiefValue),
                .growAttrIntelligence = getOriginalAttr(kIntelligence),
                .growAttrDfs = getOriginalAttr(kDfs),
                .firstValue = getAttr(kFirst),
                .growFistValue = HeroWorth::firstOf(m_config, m_level, m_star),
                .growFactor = getGrowFactor(),
                .starLv = getStarLv(),
                .phase = getPhase(),
                .level = m_level,
                .quality = m_quality,
                .fightPower = getFightPower()};
}

// The level has to be set before the other two steps, because both calculate with it. setLevel()
// itself only adjusts the growth values that came from bonuses; the hero's own growth follows in
// grow().
void Hero::upgradeLevel(int level) {
    backupAttr();
    setLevel(level);
    resetPsvSlot();  // some skills depend on the level
    grow();
}

void Hero::upgradeStar(int star) {
    backupAttr();
    m_star = star;
    grow();
}

void Hero::upgradeQuality(int quality) {
    backupAttr();
    m_quality = quality;
    grow();
    updatePersonal();  // the bonuses of his tactics items depend on the quality
}

// Replaces the hero's own growth after a change of level, stars or quality. If he is a deputy, his
// primary hero has to be told, because his share depends on the same three values.
void Hero::grow() {
    m_hasChanged = true;
    apply(m_own.growth, getGrowthAttr());
    updateFightPower();
    notifyPrimary();
}

// --- equipment and treasure

int64_t Hero::getEquipUid(int pos) const {
    return pos >= EquipPos::kWeapons && pos <= EquipPos::kMax ? m_equips[static_cast<size_t>(pos - 1)] : 0;
}

bool Hero::hasWearEquip() const {
    return std::ranges::any_of(m_equips, [](int64_t uid) { return uid > 0; });
}

// The old pieces are released before the new ones are assigned. A piece that stays on is released
// and assigned again, so it still belongs to this hero at the end.
void Hero::setEquip(const std::array<int64_t, 3>& uids) {
    const EquipManager& manager = EquipManager::instance();
    // Each piece stores the hero who wears it.
    for (const int64_t uid : m_equips) {
        Equip* equip = manager.getEquip(uid);
        // If another hero is already stored as the wearer, the piece stays with him.
        if (m_isRegistered && equip && equip->getHeroUid() == m_uid) equip->setHeroUid(0);
    }
    m_equips = uids;
    // `uid` is a reference, so that the 0 at the end of the loop empties the slot of an unknown
    // piece.
    for (int64_t& uid : m_equips) {
        Equip* equip = manager.getEquip(uid);
        if (m_isRegistered && equip) equip->setHeroUid(m_uid);
        if (equip || uid == 0) continue;
        logLine(getName() + " wears equipment that the player doesn't own: " + std::to_string(uid));
        uid = 0;
    }
    updateEquip();
}

// Removes an item from wherever the hero wears it, be it a treasure, equipment or a rune, and
// tells whether he wore it. The bonuses aren't calculated anew here.
bool Hero::takeOff(int64_t uid) {
    // Empty slots contain 0 and would all match.
    if (uid == 0) return false;
    bool wasWorn = uid == m_fabao;
    if (wasWorn) m_fabao = 0;
    for (int64_t& piece : m_equips) wasWorn |= piece == uid && std::exchange(piece, 0) != 0;
    for (const auto& solt : m_runeSolt) {
        if (solt->getPsvSkillId() != uid) continue;
        solt->removePsvSkill();
        wasWorn = true;
    }
    return wasWorn;
}

// Adds up the pieces first, so that two pieces with 10 and 15 of the same attribute give 25, and
// apply() then replaces the former sum.
void Hero::updateEquip() {
    m_hasChanged = true;
    AttributeMap all;
    for (const int64_t uid : m_equips) {
        const Equip* equip = EquipManager::instance().getEquip(uid);
        if (!equip) continue;
        for (const auto& [id, amount] : equip->getAddAttr(EquipCalcMode::kWash)) all[id] += amount;
    }
    apply(m_own.equip, std::move(all));
    updateEquipClear();
    updateFightPower();
}

void Hero::updateEquipClear() {
    if (GamePlayer::instance().getLevel() < HeroUtil::MasterOpenLevel) return;
    // The weakest piece decides about the strength, and an empty slot counts as 0: levels 10 and 8
    // with an empty third slot give 0. The clear levels are added up instead, so an empty slot
    // doesn't spoil them.
    int strength = std::numeric_limits<int>::max(), clear = 0;
    for (const int64_t uid : m_equips) {
        const Equip* equip = EquipManager::instance().getEquip(uid);
        strength = std::min(strength, equip ? equip->getStrengthLv() : 0);
        if (equip) clear += equip->getClearTotalLevel();
    }
    apply(m_own.equipMasters, HeroWorth::ofMasters(strength, clear));
    updateFightPower();
}

void Hero::equipFabao(int pos, int64_t uid) {
    if (pos != FabaoPos::kFirst)
        return logError("there is no slot for a treasure with the number " + std::to_string(pos));
    // The manager is only told about an actual change. The old treasure is released only if it is
    // still assigned to this hero, so that one which another hero has taken isn't taken from him.
    if (m_isRegistered && uid != m_fabao) {
        FabaoManager& manager = FabaoManager::instance();
        const Fabao* old = manager.getFabao(m_fabao);
        if (old && old->getHeroUid() == m_uid) manager.changeFabaoToUnequipped(m_fabao);
        manager.changeFabaoToEquipped(uid, m_uid);
    }
    m_fabao = uid;
    m_hasChanged = true;
    updatePersonal();
}

// --- attribute points

int Hero::getAttrPoint(int attrId) const {
    // m_attrPoint has the same order as kBaseStats, so the place of the attribute there is the
    // index of its points.
    const auto stat = std::ranges::find(kBaseStats, attrId);
    return stat == kBaseStats.end() ? 0 : m_attrPoint[static_cast<size_t>(stat - kBaseStats.begin())];
}

int Hero::getAllAttrPoint() const { return std::accumulate(m_attrPoint.begin(), m_attrPoint.end(), 0); }

// Changes only the number of points. The attributes follow when updateAttrPoint() is called.
void Hero::changeAttrPoint(int attrId, int change) {
    const auto stat = std::ranges::find(kBaseStats, attrId);
    if (stat == kBaseStats.end())
        return logError("there are no attribute points for attribute " + std::to_string(attrId));
    m_attrPoint[static_cast<size_t>(stat - kBaseStats.begin())] += change;
}

// A point is worth 1 of its attribute: {3, 0, 0, 5} gives 3 of the first base stat and 5 of the
// last.
void Hero::updateAttrPoint(const std::array<int, 4>& points) {
    m_attrPoint = points;
    AttributeMap all;
    for (size_t i = 0; i < points.size(); ++i) all[kBaseStats[i]] = points[i];
    apply(m_own.points, std::move(all));
    updateFightPower();
}

// --- troops

void Hero::updateAllSoilderAttr() {
    m_hasChanged = true;
    // Without troops, the empty table takes back what the former ones gave.
    apply(m_own.troop, m_curSoilderId ? getCurSoilder()->getAttr() : AttributeMap());
    takeAll(&HeroSource::Rule::isForTroops);
}

void Hero::setCurSoilder(int type, int awakeForce) {
    if (type < SoilderType::kWallSoilder || type > SoilderType::kSapperCar)
        return logError(getName() + " can't lead troop type " + std::to_string(type));
    // The list starts with type 1, so type 0, which stands for no troops, has no entry.
    if (type > 0) m_awakeSoilder[static_cast<size_t>(type - 1)].setSelectSkill(awakeForce);
    m_curSoilderId = type;
    updateAllSoilderAttr();
}

void Hero::updateSoilderAttrPoint(int type, const std::array<int, 4>& points) {
    // For type 0, the index would wrap around to a huge number, and at() throws an exception.
    m_soilder.at(static_cast<size_t>(type - 1)).setAttrPoint(points);
    updateAllSoilderAttr();
}

void Hero::upgradeSolider(int type) {
    Soilder& troop = m_soilder.at(static_cast<size_t>(type - 1));
    troop.setPhase(troop.getPhase() + 1);
    updateAllSoilderAttr();
}

void Hero::upgradeAwakeSolider(int type, int awakeForce) {
    AwakeSoilser& troop = m_awakeSoilder.at(static_cast<size_t>(type - 1));
    // Without a next config the phase stays as it is, but the skill is still selected and the
    // attributes are updated.
    if (troop.getNextConfig()) troop.setPhase(troop.getPhase() + 1);
    troop.setSelectSkill(awakeForce);
    updateAllSoilderAttr();
}

int Hero::getRecruitCost() const {
    if (m_curSoilderId == 0) return 1;
    const AwakeSoilser& awakened = *getCurentAwakeSoilder();
    // The cost of awakened troops replaces the normal one. The result is at least 1, even if the
    // config says 0.
    return std::max(awakened.hasAwake() ? awakened.getRecruitCost() : getCurSoilder()->getConfig().arms_cost, 1);
}

// --- reset

std::map<int, int64_t> Hero::getRebornReturn() const {
    std::map<int, int64_t> all;
    // The reference stays valid while other items are added, because a std::map doesn't move its
    // entries.
    int64_t& exp = all[HeroUtil::kHeroExpItem];
    for (const HeroLevelExpConfig& row : HeroLevelExpConfig::rows()) {
        if (row.id <= m_level) exp += row.exp;
    }

    int64_t stones = 0, pieces = 0;
    // Adds up the cost of each star from the first to the present one: with 3 stars, rows 1, 2 and
    // 3 of his present quality.
    for (int star = 1; star <= m_star; ++star) {
        const auto row = QualityStarConfig::of(m_quality, star);
        stones += row ? row->stone_cost : 0;
        pieces += row ? row->debris_cost : 0;
    }
    if (stones > 0) all[HeroUtil::kStarStoneItem] += stones;
    // Pieces of a gold hero come back as his own. For other heroes they are exchanged for a
    // general item: 20 pieces with an exchange count of 5 give 100. If there is no row for the
    // quality, no pieces are returned.
    if (pieces > 0 && isGold()) {
        all[HeroUtil::pieceOf(m_id)] += pieces;
    } else if (pieces > 0) {
        if (const auto row = UniversalConfig::of(m_quality)) all[row->award_ID] += pieces * row->exchange_count;
    }
    for (const Soilder& troop : m_soilder) {
        tableAdd(all, troop.getTotalTrainCost());
    }
    // Adds costs that are defined elsewhere, such as awakeningCost in Hero.Solts.cpp.
    RebornReturn::addAll(*this, all);
    return all;
}

HeroCheck Hero::isCanReset() const {
    if (m_state != HeroState::kInFree) return {"Reset_busy"};
    if (getDeputyCount() > 0) return {"Reset_hasDeputy"};
    if (hasWearEquip()) return {"Reset_hasEquip"};
    return {getTotalTrainCostList().empty() ? "Reset_nothing" : nullptr};
}

RewardList Hero::getTotalTrainCostList() const {
    RewardList list;
    for (const auto& [id, count] : getRebornReturn()) {
        // getRebornReturn() creates the entry for experience even if it is 0. Without this
        // condition the list would never be empty, and isCanReset() couldn't tell that there is
        // nothing to return.
        if (count > 0) list.emplace_back(id, count);
    }
    return list;
}
