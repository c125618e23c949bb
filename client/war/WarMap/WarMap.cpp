/*
 * Turns the server's messages about a war into objects for cities, legions, troops, marches and
 * formations, and tells the observers what has changed. enter() sends a request; a subclass passes
 * the reply to loadMap() and then finishLoad(), or to onMapRefused(). After that, pushes change
 * the loaded objects through the update functions, which store the new state before they notify,
 * so that observers can look it up by id. Troops and marches refer to each other by id, and these
 * links are set from both sides because either can arrive first. Calls planned with schedule() run
 * from a tick and are dropped on loading and leaving.
 */
#include "WarMap/WarMap.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Home/MenuScene.h"
#include "Player/GamePlayer.h"
#include "UI/PopDialogManager.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "WarMap/WarMapScene.h"
#include "proto/legiontype.pb.h"
#include "shared/lord/PlayerAttr.h"
#include "shared/war/LegionMapTables.h"

namespace {

// A higher number of formations from the server is cut to 20. Only the first four legions in the
// order of their ids get a colour.
constexpr int kMaxBianDui = 20, kLegionColors = 4;

}  // namespace

// --- entering and leaving

void WarMap::enter(bool isReturn) {
    // Remembered until the reply comes, because finishLoad() and onMapRefused() decide by it what
    // to do with the scene. Both set it back to kNone, so a later reload without enter() doesn't
    // open the scene again.
    m_entry = isReturn ? Entry::kReturn : Entry::kEnter;
    onGetMapInfoRequest();
}

void WarMap::onMapRefused(int errorCode) {
    const Entry entry = std::exchange(m_entry, Entry::kNone);
    notifyObservers(&WarMapObserver::onGetMapInfoFail, errorCode);
    // After a first attempt to enter, the observers' notice is enough. On a return, the player is
    // also taken to the home screen, where the queued dialog shows the error.
    if (entry != Entry::kReturn) return;
    Scene::addDelayDialog({"WarMapRefused", [errorCode](Scene& home) { home.handleErrorCode(errorCode); }, {}});
    switchScene<MenuScene>();
}

void WarMap::finishLoad() {
    // Must be set before the notification, so that observers who ask isInit() already get true.
    m_isInit = true;
    notifyObservers(&WarMapObserver::onGetLegionMapInfo);
    if (std::exchange(m_entry, Entry::kNone) != Entry::kNone) openMapScene();
}

// Leaves the cities, troops and marches as they are; isInit() tells that the map is no longer in
// use.
void WarMap::exit() {
    m_isInit = false;
    m_schedule.clear();
    GamePlayer::instance().mofifyPlayerAttr(PlayerAttr::group_war_map_id, 0);
}

// --- scheduled calls

void WarMap::schedule(int64_t time, std::function<void()> work) {
    // A time equal to the current one counts as passed. So loading a map after its fight has begun
    // doesn't announce the start again.
    if (time > serverTime()) m_schedule.emplace(time, std::move(work));
}

void WarMap::everySecond() {
    while (!m_schedule.empty() && m_schedule.begin()->first <= serverTime()) {
        // The entry is taken out before its call runs. So the call may itself add to the schedule
        // or clear it, for example through exit(), without destroying the function that is
        // running.
        const auto due = m_schedule.extract(m_schedule.begin());
        guarded(due.mapped());
    }
}

// A time of 0, which the base class returns, means that the war has no such phase.
bool WarMap::isToJueShengTime() const { return getJueZhanTime() > 0 && serverTime() >= getJueZhanTime(); }

// --- content of the map

LegionCity* WarMap::getCity(int id) const { return findIn(m_citys, id); }
std::string WarMap::getCityName(int id) const {
    const auto row = findCityRow(id);
    return row ? row->city_name : std::string();
}
const LegionTroop* WarMap::getTroop(int64_t id) const { return findIn(m_troops, id); }
const LegionMarch* WarMap::getMarch(int64_t id) const { return findIn(m_marchs, id); }
const LegionGroup* WarMap::getLegion(int64_t id) const { return findIn(m_legions, id); }
LegionGroup* WarMap::findLegion(int64_t id) { return findIn(m_legions, id); }

// The pointers lead into m_marchs, so use them at once and don't keep them: they dangle when a
// march arrives or the map is loaded again. Marches with the same start time stay in the order of
// their ids.
std::vector<const LegionMarch*> WarMap::getMarchList(const std::function<bool(const LegionMarch&)>& selector) const {
    std::vector<const LegionMarch*> list;
    for (const auto& [id, march] : m_marchs) {
        if (!selector || selector(march)) list.push_back(&march);
    }
    std::ranges::stable_sort(list, {}, &LegionMarch::getStartTime);
    return list;
}
std::vector<const LegionMarch*> WarMap::getEnemyMarchArmyToMyCity() const {
    return getMarchList([](const LegionMarch& march) { return march.isEnemyToOur(); });
}

const LegionBianDui* WarMap::getBianDui(int64_t pos) const {
    return pos >= 1 && pos <= std::ssize(m_biandui) ? m_biandui[static_cast<size_t>(pos) - 1].get() : nullptr;
}
int WarMap::getBianDuiCount() const {
    int count = 0;
    // getBianDui() can't return null here, because updateGeRen() creates at least as many
    // formations as m_bianduiMaxCount says.
    for (int pos = 1; pos <= m_bianduiMaxCount; ++pos) count += !getBianDui(pos)->isEmpty();
    return count;
}
int WarMap::getDebuffCount(int heroId) const { return valueIn(m_debuffs, heroId); }

const LegionMapRole* WarMap::getRole(int64_t id) const {
    for (const auto& [legionId, legion] : m_legions) {
        if (const LegionMapRole* role = legion.getRole(id)) return role;
    }
    return nullptr;
}

std::string WarMap::getLegionColor(const std::set<int64_t>& legions, int64_t legionId) {
    // Counts the place of the id from 1. With the legions 10, 20 and 30, legion 20 gets 2 and so
    // "legion2". For an unknown id, find() returns the end, which gives 4; this is above the limit
    // of 3, so the result is "". With five legions, the last gets 5, above the limit of 4, and has
    // no colour either.
    const auto color = std::distance(legions.begin(), legions.find(legionId)) + 1;
    const bool hasColor = color <= std::min<int64_t>(kLegionColors, std::ssize(legions));
    return hasColor ? "legion" + std::to_string(color) : std::string();
}

// --- messages of the server

void WarMap::loadCitys() {
    const auto [first, last] = getCityRange();
    if (!m_citys.contains(first)) m_citys.clear();  // a map of another type has other cities
    for (int id = first; id <= last; ++id) {
        const auto row = findCityRow(id);
        if (!row) continue;
        std::unique_ptr<LegionCity>& city = m_citys[id];
        // Cities of the same map type are reused, so their addresses stay valid when the map is
        // loaded again. reset() runs for all of them, because the message may not contain every
        // city.
        if (!city) city = makeCity(*row);
        city->reset();
    }
}

std::unique_ptr<LegionCity> WarMap::makeCity(const WarCityRow& row) { return std::make_unique<LegionCity>(*this, row); }

void WarMap::loadMap(const msg::legionmap& info) {
    // Compare before m_id is overwritten. When the same war is loaded again, the troops are
    // updated in place.
    if (m_id != info.id()) {
        m_colors.clear();
        m_troops.clear();
    }
    m_id = info.id();
    m_mapType = static_cast<GameMapType>(info.map_type());
    m_level = std::max(Number::toCount(info.map_level()), 1);
    m_fightTime = info.fight_time();
    GamePlayer::instance().mofifyPlayerAttr(PlayerAttr::group_war_map_id, m_id);

    // Without this, each reload would add another call for the start of the fight. A subclass must
    // plan its own calls after loadMap(), or they are lost here.
    m_schedule.clear();
    schedule(m_fightTime, [this] { notifyObservers(&WarMapObserver::onLegionMapStartFight); });

    // Needed before the legions are read, because isOurs() compares with it in the loop below.
    m_myLegionId = info.geren().group_id();
    m_myLegionCityId = 0;
    m_marchs.clear();
    m_legions.clear();
    m_quitLegions.clear();
    loadCitys();
    for (const msg::legiongroup& record : info.group_list()) {
        m_legions.try_emplace(record.group_id(), *this).first->second.updateInfo(record);
        m_colors.insert(record.group_id());
        if (isOurs(record.group_id())) m_myLegionCityId = static_cast<int>(record.main_city());
    }
    // Comes after the active legions, so a legion in both lists counts as one that has left. It
    // still goes into m_colors, or the legions with higher ids would change their colours.
    for (const msg::legionquitgroup& record : info.quit_group_list()) {
        m_legions.erase(record.group_id());
        m_colors.insert(record.group_id());
        addQuitLegion({record.group_id(), record.group_name(), Number::toCount(record.rank()), record.score()});
    }
    // The old marches are gone, so the troops that were kept must not refer to them. The loop over
    // the marches sets the links again, which is why the troops are loaded first.
    for (auto& [id, troop] : m_troops) troop.setMarchId(0);
    for (const msg::legiontroop& record : info.troop_list())
        m_troops.try_emplace(record.id(), *this).first->second.updateInfo(record);
    for (const msg::legioncity& record : info.city_list()) {
        LegionCity* city = getCity(static_cast<int>(record.city_id()));
        if (!city) continue;
        city->updateInfo(record);
        if (LegionGroup* legion = findLegion(city->getLegionId())) legion->addCity(city->getId());
    }
    for (const msg::legionmarch& record : info.march_list()) {
        if (record.endtime() <= serverTime()) continue;
        m_marchs.try_emplace(record.id(), *this).first->second.updateInfo(record);
        if (LegionTroop* troop = findIn(m_troops, record.troop_id())) troop->setMarchId(record.id());
    }
    // updateGeRen() changes only the formations that the message lists, so the others would keep
    // their old content.
    for (const auto& biandui : m_biandui) biandui->reset();
    updateGeRen(info.geren());
}

void WarMap::updateGeRen(const msg::legiongeren& info) {
    m_myLegionId = info.group_id();
    // The list of formations grows but never shrinks. If the maximum falls from 3 to 2,
    // getBianDui(3) still finds a formation, but getBianDuiCount() no longer counts it.
    m_bianduiMaxCount = std::min(Number::toCount(info.max_count()), kMaxBianDui);
    while (std::ssize(m_biandui) < m_bianduiMaxCount)
        m_biandui.push_back(std::make_unique<LegionBianDui>(*this, static_cast<int>(m_biandui.size()) + 1));
    for (const msg::biandui& record : info.biandui_list()) {
        // The server counts positions from 1, so position 1 is index 0. The check skips positions
        // outside the list before they become an index.
        if (getBianDui(record.pos())) m_biandui[static_cast<size_t>(record.pos()) - 1]->updateInfo(record);
    }
    m_debuffs.clear();
    // The two lists belong together by index. If one is longer, its surplus is ignored: three
    // types and two counts give two entries.
    for (int i = 0; i < std::min(info.debuff_card_type_list_size(), info.debuff_count_list_size()); ++i)
        m_debuffs[static_cast<int>(info.debuff_card_type_list(i))] = Number::toCount(info.debuff_count_list(i));
}

void WarMap::saveBianDui(const msg::biandui& info) {
    if (!getBianDui(info.pos())) return;
    m_biandui[static_cast<size_t>(info.pos()) - 1]->updateInfo(info);
    notifyBianDui(&WarMapObserver::onUpdateBianDuiTroop, info.pos());
}

void WarMap::notifyBianDui(void (WarMapObserver::*notice)(int), int64_t pos) const {
    if (getBianDui(pos)) notifyObservers(notice, static_cast<int>(pos));
}
void WarMap::notifyCity(void (WarMapObserver::*notice)(int), int64_t cityId) const {
    if (getCity(static_cast<int>(cityId))) notifyObservers(notice, static_cast<int>(cityId));
}

void WarMap::updateTroops(const Records<msg::legiontroop>& changed, const Ids& gone) {
    for (const msg::legiontroop& record : changed) {
        // Only a new troop needs the search for its march below; for a known one, updateMarchs()
        // or loadMap() has set the link.
        const auto [troop, isNew] = m_troops.try_emplace(record.id(), *this);
        troop->second.updateInfo(record);
        // If the server has sent the march before its troop, LegionMarch::isOur() was false until now. So the observers
        // are also notified about the march.
        const auto march = std::ranges::find_if(
            m_marchs, [&](const auto& entry) { return isNew && entry.second.getTroopId() == record.id(); });
        if (march != m_marchs.end()) troop->second.setMarchId(march->first);
        notifyObservers(&WarMapObserver::onUpdateTroop, record.id());
        if (march != m_marchs.end()) notifyObservers(&WarMapObserver::onUpdateMarch, march->first);
    }
    for (const int64_t id : gone) {
        // The troop is already gone when the observers hear of it, so getTroop() returns null for
        // this id. An unknown id causes no notice.
        if (m_troops.erase(id) > 0) notifyObservers(&WarMapObserver::onDeleteTroop, id);
    }
}

void WarMap::updateCitys(const Records<msg::legioncity>& changed) {
    for (const msg::legioncity& record : changed) {
        LegionCity* city = getCity(static_cast<int>(record.city_id()));
        if (!city) continue;
        // updateInfo() overwrites these values, so they are kept for the comparison. The observers
        // are notified even if none of the three has changed.
        const int64_t owner = city->getLegionId();
        const bool wasFighting = city->isFighting();
        const LegionBuildType building = city->getBuildType();
        city->updateInfo(record);
        if (LegionGroup* legion = findLegion(city->getLegionId())) legion->addCity(city->getId());
        notifyObservers(&WarMapObserver::onCityInfoChanged,
                        CityChange{.cityId = city->getId(),
                                   .hasOwnerChanged = owner != city->getLegionId(),
                                   .hasFightChanged = wasFighting != city->isFighting(),
                                   .hasBuildingChanged = building != city->getBuildType()});
    }
}

void WarMap::updateRoles(const Records<msg::legionrole>& changed) {
    for (const msg::legionrole& record : changed) {
        if (LegionGroup* legion = findLegion(record.group_id())) legion->updateRole(record);
    }
    // One notice for the whole message, however many players it contains.
    notifyObservers(&WarMapObserver::onUpdateMapRole);
}

void WarMap::updateMarchs(const Records<msg::legionmarch>& changed, const Ids& arrived) {
    for (const msg::legionmarch& record : changed) {
        const bool isNew = !m_marchs.contains(record.id());
        // A march that is unknown and already over isn't added. A known one is still updated and
        // stays until the server reports its arrival.
        if (isNew && record.endtime() < serverTime()) continue;
        m_marchs.try_emplace(record.id(), *this).first->second.updateInfo(record);
        if (LegionTroop* troop = findIn(m_troops, record.troop_id())) troop->setMarchId(record.id());
        notifyObservers(isNew ? &WarMapObserver::onAddMarch : &WarMapObserver::onUpdateMarch, record.id());
    }
    for (const int64_t id : arrived) {
        // extract() removes the march from the map but keeps it alive here, so its troop can still
        // be read.
        const auto march = m_marchs.extract(id);
        if (march.empty()) continue;
        LegionTroop* troop = findIn(m_troops, march.mapped().getTroopId());
        // The troop may already be on its next march. If march 7 arrives when the troop is linked
        // to march 8, the link to 8 must stay.
        if (troop && troop->getMarchId() == id) troop->setMarchId(0);
        notifyObservers(&WarMapObserver::onDeleteMarch, id);
    }
}

void WarMap::addQuitLegion(QuitLegion legion) {
    const int rank = legion.rank;
    // The place is the key, so a legion without a place above 0 isn't listed, and a second one
    // with the same place replaces the first.
    if (rank > 0) m_quitLegions[rank] = std::move(legion);
}

// Tells the player that the war is over for his legion. On the map, the dialog opens at once. Otherwise, for example
// while a scene is loading or during a replay, it waits for the home screen or the world map.
void WarMap::notifyExit(const QuitLegion& legion) const {
    constexpr const char* kPanel = "Map.LegionExitMapPanel";
    const nlohmann::json notice{
        {"map", static_cast<int>(m_mapType)}, {"id", legion.id}, {"name", legion.name}, {"rank", legion.rank}};
    // The queued dialog opens after this function has returned, so it gets its own copy of the
    // notice.
    if (!WarMapScene::running() || g_scene->isLoading())
        return PopDialogManager::instance().addPopDialog({.name = kPanel,
                                                          .arg = std::make_shared<nlohmann::json>(notice),
                                                          .scenes = {"MenuScene", "WorldScene"},
                                                          .bCheck = true});
    g_scene->closeAllDialog();
    g_scene->openDialog(kPanel, notice);
}

void WarMap::onLegionLeaves(const QuitLegion& legion) {
    // The order matters: in this first notice, observers can still look the legion up. In the last
    // one, getLegion() returns null and the list of legions that have left is up to date. m_colors
    // isn't touched, so the remaining legions keep their colours.
    notifyObservers(&WarMapObserver::onLegionExitMap, legion);
    if (isOurs(legion.id)) {
        notifyExit(legion);
        exit();
    }
    m_legions.erase(legion.id);
    addQuitLegion(legion);
    notifyObservers(&WarMapObserver::onLegionExitMapAfter);
}
