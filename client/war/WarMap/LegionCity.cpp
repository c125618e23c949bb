/*
 * Holds the state of a city in the legion war and answers questions about it by combining that
 * state with the config tables. updateInfo() takes over a message of the server, and reset() goes
 * back to the initial state. Building type and level pick a row of the level table, while
 * technologies supply limits such as those for soldiers and ore. Troops are stored as ids and
 * looked up in the map on request. Both entry points must set the building type before the level,
 * and the level before the levels of technologies.
 */
#include "WarMap/LegionCity.h"

#include <algorithm>

#include "Metadatas/ArgConfig.h"
#include "Player/GamePlayer.h"
#include "Player/SecondsUntil.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "WarMap/WarMap.h"
#include "platform/Log.h"
#include "proto/legiontype.pb.h"
#include "shared/war/LegionMapTables.h"
#include "shared/war/LegionWarCosts.h"

namespace {

int argOf(const char* name) { return static_cast<int>(ArgConfig::getNumber(name)); }

}  // namespace

// --- technologies

LegionTech::LegionTech(LegionBuildType buildType, LegionTechType techType, int level)
    : m_buildType(buildType), m_techType(techType) {
    // Goes through setLevel() so that m_config points to a row from the start; the getters use it
    // without a check.
    setLevel(level);
}

// For a missing level it returns a shared empty row, whose id of 0 setLevel() uses to detect the
// gap. Callers therefore always get a valid reference.
const LegionTechnologyConfig& LegionTech::rowOf(int level) const {
    static const LegionTechnologyConfig none;
    const auto row = LegionTechnologyConfig::of(m_buildType, m_techType, level);
    return row ? *row : none;
}

void LegionTech::setLevel(int level) {
    m_level = level;
    m_config = &rowOf(level);
    // A missing row is only reported. The technology stays usable, with an empty name and no
    // attributes.
    if (m_config->id == 0)
        reportError("no technology " + std::to_string(static_cast<int>(m_techType)) + " of level " +
                    std::to_string(level) + " for building " + std::to_string(static_cast<int>(m_buildType)));
}

int LegionTech::getId() const { return m_config->id; }
const std::string& LegionTech::getName() const { return m_config->technology_name; }
const std::string& LegionTech::getDesc() const { return m_config->technology_dec; }
std::string LegionTech::getImage() const {
    return m_config->pictur.empty() ? "MenuScene/build_10.png" : m_config->pictur;
}
// Takes a level of its own, so the attributes of another level can be read without changing the
// technology.
const LegionTech::Attrs& LegionTech::getAttrList(int level) const { return rowOf(level).arg; }

// An attribute that the row doesn't have counts as 0. If it is listed twice, the last entry wins.
double LegionTech::getTechAttrValue(LegionTechAttrType type) const {
    double value = 0;
    for (const auto& [attr, number] : m_config->arg) {
        if (attr == type) value = number;
    }
    return value;
}

// --- the garrison (城防军)

void LegionChengFang::updateInfo(const msg::chengfang& info) {
    // An unknown config id leaves a null pointer; the icon is then empty and raising the quality
    // costs 0.
    m_config = LegionDefenseNpcConfig::find(Number::toCount(info.config_id()));
    m_quality = Number::toCount(info.quality());
    m_troopId = info.troop_id();
}

std::string LegionChengFang::getIcon() const { return m_config ? m_config->icon : std::string(); }

int LegionChengFang::getQualityUpCost() const {
    constexpr int kOrange = 5;
    // Quality 5 still has a price, and from 6 on the cost is 0.
    return m_config && m_quality <= kOrange ? m_config->cost : 0;
}

int LegionChengFang::getCfTrainCostWithOnceKey() const {
    // The price doesn't depend on how far the unit is from the target: with a target of 4, units
    // of quality 1 and 3 cost the same, and one of quality 4 costs nothing.
    return m_quality < LegionCity::getCfQualityWithOnceKey() ? argOf("legion_war_city_npc_train_cost") : 0;
}

// --- the city

LegionCity::LegionCity(WarMap& map, const WarCityRow& config) : m_map(map), m_config(config) {}

int LegionCity::getId() const { return m_config.id; }
LegionCityType LegionCity::getType() const { return m_config.city_type; }
const std::string& LegionCity::getName() const { return m_config.city_name; }
const std::vector<int>& LegionCity::getNeighborhood() const { return m_config.neighborhood; }

// Levels above the maximum use the row of the maximum: with a maximum of 10, asking for 11 gives
// row 10. The getters for the next level thus repeat the current values at the top. A building
// without a row gets an empty one, with no name and no technologies.
const LegionChangeLevelConfig& LegionCity::levelRow(int level) const {
    static const LegionChangeLevelConfig none;
    const auto row = LegionChangeLevelConfig::of(m_buildType, std::min(level, getMaxLevel()));
    return row ? *row : none;
}

int LegionCity::getMaxLevel() const { return m_map.getCityMaxLevel(); }
std::string LegionCity::getBuildName() const { return levelRow(m_level).change_name; }
std::string LegionCity::getDesc() const { return levelRow(m_level).change_dec; }
std::string LegionCity::getImage() const {
    const std::string& picture = levelRow(m_level).picture1;
    return picture.empty() ? "LegionScene/map/maincity.png" : picture;
}
bool LegionCity::isCanRebuild() const { return m_config.if_change; }
bool LegionCity::isAlertBuilding() const {
    return m_buildType == LegionBuildType::kArrowTower || m_buildType == LegionBuildType::kBoltTower;
}
std::string LegionCity::getBuildNameNextLevel() const { return levelRow(m_level + 1).change_name; }

// Looks first at what the row of the next level lists for this technology. If it isn't listed
// there, the current level of the technology is returned, and 0 if the city doesn't have it.
int LegionCity::getTechNextLevel(LegionTechType type) const {
    for (const auto& [tech, level] : levelRow(m_level + 1).technology) {
        if (tech == type) return level;
    }
    const LegionTech* tech = getTech(type);
    return tech ? tech->getLevel() : 0;
}

const LegionTech* LegionCity::getTech(LegionTechType type) const { return findIn(m_technologys, type); }

// Sorted by config id, as the container is keyed by type. The pointers lead into m_technologys, so
// they must not be kept past a reset() or an update that changes the building.
std::vector<const LegionTech*> LegionCity::getTechList() const {
    std::vector<const LegionTech*> list;
    for (const auto& [type, tech] : m_technologys) list.push_back(&tech);
    std::ranges::sort(list, {}, &LegionTech::getId);
    return list;
}

int64_t LegionCity::getLevelUpCost() const { return levelRow(m_level).levelup_cost; }
int64_t LegionCity::getRemouldCost() const { return levelRow(m_level).change_cost; }
int64_t LegionCity::getMaxJianSheDu() const { return levelRow(m_level).degree_num; }

const LegionTechTroop* LegionCity::getTroopInfo(int pos) const {
    // Places are numbered from 1. A number out of range and an unoccupied place both give null.
    if (pos < 1 || pos > kTechTroopCount) return nullptr;
    const LegionTechTroop& troop = m_techTroops[static_cast<size_t>(pos) - 1];
    return troop.troopId > 0 ? &troop : nullptr;
}

int64_t LegionCity::getAddSpeedEndTime(int64_t troopId) const {
    const auto troop = std::ranges::find(m_techTroops, troopId, &LegionTechTroop::troopId);
    // 0 means that the troop holds none of the places.
    return troop == m_techTroops.end() ? 0 : troop->endTime;
}

double LegionCity::techAttr(LegionTechType type, LegionTechAttrType attr) const {
    const LegionTech* tech = getTech(type);
    // A technology the city lacks counts as 0, so the limits based on it become 0 as well.
    return tech ? tech->getTechAttrValue(attr) : 0;
}

// The stored number is shown only for a barracks; for other buildings it reads as 0. Ore and
// damage below follow the same pattern with their own buildings.
int64_t LegionCity::getHp() const { return isBarracks() ? m_hpNum : 0; }
int64_t LegionCity::getMaxHp() const {
    return isBarracks() ? Number::round(techAttr(LegionTechType::kAddMaxHp, LegionTechAttrType::kBarracksMaxHpLimit))
                        : 0;
}
int64_t LegionCity::getMineral() const { return isMintage() ? m_oreNum : 0; }
int64_t LegionCity::getMaxMineral() const {
    if (!isMintage()) return 0;
    return Number::round(techAttr(LegionTechType::kAddMaxMineral, LegionTechAttrType::kWarehouseMaxMineralLimit));
}
// Uses the same technology and attribute as getMaxMineral(), but for a warehouse instead of a
// mintage. For a building that is just one of the two, the other getter gives 0.
int64_t LegionCity::getMaxOre() const {
    if (!isWarehouse()) return 0;
    return Number::round(techAttr(LegionTechType::kAddMaxMineral, LegionTechAttrType::kWarehouseMaxMineralLimit));
}
int64_t LegionCity::getDamage() const { return isAlertBuilding() ? m_damage : 0; }
double LegionCity::getAddHpSpeed() const {
    return techAttr(LegionTechType::kSuppleHpSpeed, LegionTechAttrType::kBarracksSuppleHpSpeed);
}

bool LegionCity::isOur() const { return m_map.isOurs(m_legionId); }

LegionCityState LegionCity::getState() const {
    // This strategy takes precedence over a fight: a city under it reports kProtected even while
    // m_isFighting is set.
    if (isEmptyCity()) return LegionCityState::kProtected;
    return m_isFighting ? LegionCityState::kFighting : LegionCityState::kNormal;
}
bool LegionCity::isInProtected() const {
    const bool isBeforeFight = m_map.getFightTime() > serverTime();
    // The city type protects only until the fight time is reached; after that, isProtected() alone
    // decides.
    return (isBeforeFight && getType() == LegionCityType::kProtected) || isProtected();
}
bool LegionCity::isImprisoned() const { return m_map.isUsedOnCity(LegionStrategyType::kBaGua, getId()); }
bool LegionCity::isEmptyCity() const { return m_map.isUsedOnCity(LegionStrategyType::kKongChengJi, getId()); }

bool LegionCity::isAlertMarch(const LegionMarch& march) const {
    // Only marches that carry soldiers to this city matter; ore transports and marches to other
    // cities are skipped.
    if (march.getToCity() != getId() || march.getTransType() != LegionTransType::kHp) return false;
    const LegionCity* from = m_map.getCity(march.getFromCity());
    // The start must belong to the other side, so an enemy march from an enemy city to ours raises
    // the alert. Our own march from an enemy city back to ours doesn't, and neither does one whose
    // start city is unknown.
    return from && from->isOur() != isOur() && !(march.isOur() && isOur());
}

std::vector<const LegionTroop*> LegionCity::troopsOf(const std::vector<int64_t>& ids) const {
    std::vector<const LegionTroop*> troops;
    for (const int64_t id : ids) {
        // Ids the map doesn't know are skipped, so the result can be shorter than the list of ids.
        if (const LegionTroop* troop = m_map.getTroop(id)) troops.push_back(troop);
    }
    return troops;
}

// Counts just our own troops that still have soldiers: ours with 500 and 0 and a foreign one with
// 300 give a count of 1 and 500 hp.
LegionCity::Guard LegionCity::getGuardCountAndHp() const {
    Guard guard;
    for (const LegionTroop* troop : getGuardTroops()) {
        if (!troop->isOur() || troop->getTotalHp() <= 0) continue;  // beaten troops stay until the siege ends
        ++guard.count;
        guard.hp += troop->getTotalHp();
    }
    return guard;
}

int LegionCity::getCFMaxCount() const {
    return static_cast<int>(techAttr(LegionTechType::kAddWallSoilderSolt, LegionTechAttrType::kChengFangSoltMaxLimit));
}
// The city stores the moment when the wait ends, so the seconds left are worked out at each call.
int64_t LegionCity::getLeftCfNextTime() const { return secondsUntil(m_cfNextTime); }
int64_t LegionCity::getCostWithClearCfTime() const { return LegionWarCosts::guardPrice(getLeftCfNextTime()); }
int LegionCity::getCfTrainCostWithOnceKey() const {
    int cost = 0;
    // Units that have reached the target quality add 0: of three units with one at the target, two
    // are paid for.
    for (const LegionChengFang& unit : m_chengfang) cost += unit.getCfTrainCostWithOnceKey();
    return cost;
}
int LegionCity::getCfQualityWithOnceKey() { return argOf("legion_war_city_npc_train_quality"); }

// --- messages of the server

void LegionCity::reset() {
    // Must come before setLevel() below, which picks its row by building type.
    m_buildType = m_config.initial_change_tpye;
    m_technologys.clear();
    m_legionId = m_hpNum = m_oreNum = m_damage = 0;
    m_isFighting = false;
    m_guardTroops.clear();
    m_attackTroops.clear();
    m_addHpTroops.clear();
    m_chengfang.clear();
    m_cfNextTime = m_jianshedu = 0;
    m_buildState = LegionBuildState::kNormal;
    m_techTroops = {};
    // Comes last, so that the technologies of the initial building are created anew in the emptied
    // container.
    setLevel(m_map.getCityInitLevel());
}

void LegionCity::setLevel(int level) {
    // The level is capped before it is stored, so a message with a higher one can't push the city
    // past the maximum.
    m_level = std::min(level, getMaxLevel());
    // Adds the technologies this level lists and raises or lowers their maximum. One the city
    // already has keeps its current level, because try_emplace leaves existing entries alone; a
    // new one starts at the initial level.
    for (const auto& [type, maxLevel] : levelRow(m_level).technology)
        m_technologys.try_emplace(type, m_buildType, type, m_map.getCityInitLevel())
            .first->second.setMaxLevel(maxLevel);
}

void LegionCity::updateInfo(const msg::legioncity& info) {
    const auto buildType = static_cast<LegionBuildType>(info.build_type());
    // A city without a building (kNone) keeps the technologies of the old building.
    if (buildType != m_buildType && buildType != LegionBuildType::kNone) m_technologys.clear();
    m_buildType = buildType;
    m_hpNum = Number::toAmount(info.force_num());
    m_oreNum = Number::toAmount(info.ore_num());
    m_legionId = info.group_id();
    m_damage = Number::toAmount(info.damage());
    // Only the fight is taken from the state in the message; getState() works out protection from
    // the strategies in use.
    m_isFighting = info.state() == static_cast<int>(LegionCityState::kFighting);
    // Needs the new building type and must run before the list of technologies is read, because it
    // creates the entries whose levels are set there.
    setLevel(Number::toCount(info.level()));

    m_jianshedu = Number::toAmount(info.jianshedu());
    m_buildState = static_cast<LegionBuildState>(info.tech_state());
    // Emptied first, so a place that the message doesn't mention becomes free.
    m_techTroops = {};
    for (const msg::techspeedtroop& troop : info.troop_list()) {
        // Skips positions that would fall outside the array; position 1 goes to index 0.
        if (troop.pos() < 1 || troop.pos() > kTechTroopCount) continue;
        m_techTroops[static_cast<size_t>(troop.pos()) - 1] = {troop.troop_id(), Number::toCount(troop.add_speed_id()),
                                                              troop.endtime(), troop.is_rate()};
    }
    for (const msg::legiontech& tech : info.tech_list()) {
        const auto known = m_technologys.find(static_cast<LegionTechType>(tech.tech_type()));
        // A technology that neither this level nor an earlier one has added is ignored.
        if (known != m_technologys.end()) known->second.setLevel(Number::toCount(tech.level()));
    }
    // The three lists of troops are replaced as a whole, so an empty list in the message clears
    // the old ids.
    m_guardTroops.assign(info.guard_troop_list().begin(), info.guard_troop_list().end());
    m_attackTroops.assign(info.attack_troop_list().begin(), info.attack_troop_list().end());
    m_addHpTroops.assign(info.fill_force_troop_list().begin(), info.fill_force_troop_list().end());
    m_chengfang.clear();
    // Units are numbered from 1 in the order of the message. The size is read before the new unit
    // is added, so the first one gets 0 + 1.
    for (const msg::chengfang& unit : info.cf_list())
        m_chengfang.emplace_back(static_cast<int>(m_chengfang.size()) + 1).updateInfo(unit);
    m_cfNextTime = info.cf_next_time();
}
