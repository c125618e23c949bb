/*
 * Loads the legion war from the map reply and keeps its clock, the player's stores and the costs
 * that depend on the map. At first only the map reply is listened to. When it arrives,
 * onGetMapInfoReply fills all the parts in a fixed order, sets the timers and registers the
 * handlers for the pushes and replies of the war. Later pushes update the same data and notify
 * observers, and exit() returns to listening for the map reply alone.
 */
#include "LegionWar/LegionMapManager.h"

#include <algorithm>
#include <cmath>

#include "Hero/HeroManager.h"
#include "Metadatas/ArgConfig.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "WarMap/GameMapManager.h"
#include "proto/LegionMap.pb.h"
#include "shared/heroes/HeroTables.h"
#include "shared/war/LegionWarCosts.h"

namespace {

int64_t argOf(const char* name) { return std::llround(ArgConfig::getNumber(name)); }
// Rounds prices and times up.
int64_t wholeOf(double value) { return Number::ceilOrFloor(value, true); }

}  // namespace

// This object is constructed at program start. The lambda puts off the call of legionWar() until
// the map is asked for.
static const MapOfWar legionMap(GameMapType::kLegionMap, [] { return &legionWar(); });

// Creates one strategy per config row, each with a reference to this manager. The objects are kept
// and only reset when a map is loaded.
LegionMapManager::LegionMapManager() : WarMap(GameMapType::kLegionMap) {
    for (const LegionWarPlanConfig& row : LegionWarPlanConfig::rows())
        m_junces.try_emplace(static_cast<LegionStrategyType>(row.id), *this, row);
    listen(&LegionMapManager::onGetMapInfoReply);
}

// --- the map

const LegionMapRoomConfig& LegionMapManager::getConfig() const {
    // An empty row stands in when the config has none for this type and level, so callers can read
    // fields without a null check.
    static const LegionMapRoomConfig none;
    const auto row = LegionMapRoomConfig::of(static_cast<int>(getMapType()), getMapLevel());
    return row ? *row : none;
}

// The war starts before the fight, earlier by the protection time. With a fight time of 10000 and
// a protection time of 600, it starts at 9400. The box times and the decisive phase count from
// this start, not from the fight time.
int64_t LegionMapManager::getStartTime() const { return getFightTime() - argOf("legion_city_propect_time"); }
int64_t LegionMapManager::getJueZhanTime() const { return getStartTime() + argOf("legion_war_decisive_victory_time"); }

// Both ends belong to the range. The legion map has the cities 1 to 153, and other map types use
// the 153 ids that follow kEmperorCitys.
std::pair<int, int> LegionMapManager::getCityRange() const {
    constexpr int kCitys = 153;
    const int before = getMapType() == GameMapType::kLegionMap ? 0 : LegionCityConfig::kEmperorCitys;
    return {before + 1, before + kCitys};
}

const std::vector<int>& LegionMapManager::getCityCeils(int id) const {
    // Must be static because the method returns a reference, which would dangle with a local
    // vector.
    static const std::vector<int> none;
    const auto row = CeilsConfig::find(LegionCityConfig::placeOf(id));
    return row ? row->ceilList : none;
}

std::pair<int64_t, int64_t> LegionMapManager::getKuangdongTime() const {
    const LegionMapRoomConfig& row = getConfig();
    // The mines are empty after ore divided by speed, rounded up: 1000 ore at a speed of 30 last
    // 34, not 33. A speed of 0 would divide by zero, so the end is then the start time.
    const auto end = [&](double ore, double speed) { return getStartTime() + (speed > 0 ? wholeOf(ore / speed) : 0); };
    return {end(row.minerals_max, row.minerals_per_time), end(row.minerals_max1, row.minerals_per_time1)};
}

void LegionMapManager::openMapScene() { switchScene("Map.LegionScene"); }

// First loads the parts that all wars have, then those of the legion war.
void LegionMapManager::onGetMapInfoReply(const msg::msgs13000& reply) {
    // A refusal returns before anything is touched, so the data already loaded stays as it was.
    if (reply.err_code() != 0) return onMapRefused(reply.err_code());
    const msg::legionmap& info = reply.map();
    // The ranking survives a reload of the same map but not a change to another one. The ids are
    // compared before loadMap takes over the new map.
    if (info.id() != getId()) m_ranking.clear();
    loadMap(info);
    // Entries of the previous load must be gone from the strategies and from m_states before the
    // new ones are added, or they would mix.
    for (auto& [type, junce] : m_junces) junce.reset();
    m_states.cleanup();
    for (const msg::legionjunce& entry : info.junce_list()) {
        LegionStrategy* junce = findJunCe(entry.type());
        if (!junce) continue;
        junce->addEntry(entry);
        m_states.addEntry(entry);
    }
    for (const msg::legionjuncetype& record : info.geren().junce_list()) {
        if (LegionStrategy* junce = findJunCe(record.type())) junce->updateInfo(record);
    }
    // Has to come after loadMap, as the rows depend on the map's type and level, and before
    // takeGeRen, which marks the collected boxes in this list.
    buildJifenBoxes();
    takeGeRen(info.geren());
    setLuoYangOwner(info.luoyang_owner_id());
    setWarBox(static_cast<int>(info.box_id()), {info.box_city_list().begin(), info.box_city_list().end()});
    scheduleClock();
    m_shop.setOverTime(0);  // unknown until the merchants have asked the server
    // The handlers are registered after the data is in place, so a push can't reach strategies,
    // stores or boxes that are only half loaded.
    listenToMap();
    listenToCitys();
    listenToStrategies();
    listenToBoxes();
    finishLoad();
}

void LegionMapManager::scheduleClock() {
    schedule(getJueZhanTime(), [this] { notifyObservers(&WarMapObserver::onLegionMapStartJueZhan); });
    // The first time belongs to minerals_max and the second to minerals_max1. Observers tell the
    // two apart by the flag, which is true for the first.
    const auto [smallEnd, end] = getKuangdongTime();
    schedule(smallEnd, [this] { notifyObservers(&WarMapObserver::refreshMapPaoMa, true); });
    schedule(end, [this] { notifyObservers(&WarMapObserver::refreshMapPaoMa, false); });
    scheduleBox();
}

void LegionMapManager::exit() {
    WarMap::exit();
    m_states.cleanup();
    // This also drops the handler for the map reply, so it is registered again right after.
    // Without that, the next map could not be loaded.
    unlistenAll();
    listen(&LegionMapManager::onGetMapInfoReply);
}

// --- the player's stores

int64_t LegionMapManager::getRes(LegionMapResType type) const { return valueIn(m_res, type); }

// Food and copper have fixed limits in the config. For ore the limit is the sum over the cities we
// own, so it changes as cities are won or lost and is 0 without any.
int64_t LegionMapManager::getRoleMaxRes(LegionMapResType type) const {
    if (type == LegionMapResType::kFood) return getConfig().max_food;
    if (type == LegionMapResType::kCopper) return getConfig().max_coin;
    int64_t max = 0;
    for (const auto& [id, city] : getAllCitys()) {
        if (city->isOur()) max += city->getMaxOre();
    }
    return max;
}

void LegionMapManager::setRes(LegionMapResType type, int64_t value) {
    // The exchange stores the new value and returns the old one, so setting 500 over 500 notifies
    // nobody.
    if (std::exchange(m_res[type], value) != value) notifyObservers(&WarMapObserver::onLegionResChanged, type);
}

// --- costs and times

MarchCosts LegionMapManager::getMarchCosts(LegionTransType transType, int toCity, bool isJice) const {
    const LegionCity* target = getCity(toCity);
    // A city that isn't found counts as no attack. The extra cost of isJice and the delay by
    // kHuanBing apply only to attacks, while the strategies of the legion below count for any
    // march.
    const bool isAttack = target && !target->isOur();
    return LegionWarCosts::marchCosts({.isOre = transType == LegionTransType::kMineral,
                                       .isOpened = isAttack && isJice,
                                       .isDelayed = isAttack && isUsedOnCity(LegionStrategyType::kHuanBing, toCity),
                                       .isHurried = isJunceEffectInLegion(LegionStrategyType::kQuanJunChuJi),
                                       .isFrugal = isJunceEffectInLegion(LegionStrategyType::kPoFu),
                                       .isDecisive = isToJueShengTime()});
}

// The time depends on the city's speed and on whether the decisive phase has begun. An unknown
// city passes a speed of 0 to LegionWarCosts.
int64_t LegionMapManager::getAddHpCostTime(int64_t hp, int cityId) const {
    const LegionCity* city = getCity(cityId);
    return LegionWarCosts::soldiersTime(hp, city ? city->getAddHpSpeed() : 0, isToJueShengTime());
}
int64_t LegionMapManager::getRefillTime(int64_t hp, int cityId) const {
    const LegionCity* city = getCity(cityId);
    return LegionWarCosts::refillTime(hp, city ? city->getAddHpSpeed() : 0, isToJueShengTime());
}

int64_t LegionMapManager::getAddHpCostCoin(int64_t hp, int heroId) const {
    const Hero* hero = HeroManager::instance().getHero(heroId);
    // Without the hero, the price is worked out with a recruit cost of 1.
    return LegionWarCosts::refillPrice(hp, hero ? hero->getRecruitCost() : 1);
}

int64_t LegionMapManager::getTransMaxMineral(int64_t maxHp) const { return LegionWarCosts::maxOre(maxHp); }
int64_t LegionMapManager::getTransMineralCostCoin(int64_t mineral) const { return LegionWarCosts::orePrice(mineral); }
int LegionMapManager::getMaxMarchAddSpeedTime() const {
    return static_cast<int>(argOf("legion_war_march_speedup_max_times"));
}
int LegionMapManager::getMarchAddSpeedCost() const { return static_cast<int>(argOf("legion_war_march_speedup_cost")); }

// --- pushes about the map

void LegionMapManager::listenToMap() {
    listenToPushes<msg::msgs13001, msg::msgs13002, msg::msgs13003, msg::msgs13008, msg::msgs13010, msg::msgs13024>();
    listen(&LegionMapManager::onGeRenInfoChangedNotify);
    listen<msg::msgs13030>([this](const auto& push) {
        LegionGroup* legion = findLegion(push.group_id());
        if (!legion) return;
        legion->setJiFen(Number::toAmount(push.jifen()));
        notifyObservers(&WarMapObserver::onLegionScoreChanged, push.group_id());
    });
    listen<msg::msgs13031>([this](const auto& push) {
        const auto type = static_cast<LegionMapResType>(push.res_type());
        // Only stores that takeGeRen has filled are accepted. Without this check, setRes would
        // create an entry for any number the server sends.
        if (m_res.contains(type)) setRes(type, Number::toAmount(push.res_value()));
    });
}

// Takes over the player's part of the map, both on loading and on a later push. It writes m_res
// directly instead of using setRes, so the stores cause no separate notifications, and the caller
// has to tell observers once all is updated.
void LegionMapManager::takeGeRen(const msg::legiongeren& info) {
    m_res[LegionMapResType::kFood] = Number::toAmount(info.food());
    m_res[LegionMapResType::kCopper] = Number::toAmount(info.coin());
    m_res[LegionMapResType::kOre] = Number::toAmount(info.ore());
    setJifen(info.score(), info.score_detail_list());
    m_isSpecialBoxRewarded = info.group_scorereward();
    for (LegionIntegralBox& box : m_jifenBoxes) {
        // Boxes are only ever marked as collected here, never unmarked. A fresh state needs
        // buildJifenBoxes first.
        if (std::ranges::count(info.scorereward_list(), box.getId()) > 0) box.setState(true);
    }
}

void LegionMapManager::onGeRenInfoChangedNotify(const msg::msgs13023& push) {
    updateGeRen(push.geren());
    takeGeRen(push.geren());
    for (const msg::legionjuncetype& record : push.geren().junce_list()) {
        LegionStrategy* junce = findJunCe(record.type());
        // Observers hear only of strategies whose info has changed, with 0 because no single city
        // is concerned. The stores and points are already updated by then.
        if (junce && junce->updateInfo(record))
            notifyObservers(&WarMapObserver::onLegionJunCeChanged, junce->getId(), 0);
    }
    notifyObservers(&WarMapObserver::onGeRenInfoChanged);
}
