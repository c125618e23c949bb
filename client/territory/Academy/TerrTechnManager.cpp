/*
 * Keeps one TerrTechn for each table row and updates them from the server's messages. The list and
 * later changes both go through addTechns(), which fills in the records, updates the heroes and
 * then calls updateStates() to inform the observers. Replies to requests only show tips and send
 * events; they don't touch levels or times. Changes to buildings also lead to updateStates(),
 * because conditions can depend on the academy's level.
 */
#include "Academy/TerrTechnManager.h"

#include <algorithm>

#include "Buildings/TerrBuildManager.h"
#include "Hero/HeroManager.h"
#include "Net/Socket.h"
#include "Player/InitData.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "Util/TableAdd.h"
#include "proto/Building.pb.h"

// The function asks for the manager only when it is called, so this static object can be created
// before the manager exists.
static const HeroSource academySource(
    {.give = [](const Hero& hero) { return TerrTechnManager::instance().getTechnAttr(hero.getCurSoilder()->getId()); },
     .isForTroops = true});

TerrTechnManager::TerrTechnManager() {
    // A TerrTechn refers to its row instead of copying it, so the rows must stay where they are.
    // No entry is removed or replaced later, which lets the views keep references and raw pointers
    // to the technologies.
    for (const TerrTechnsConfig& row : TerrTechnsConfig::rows()) m_techns[row.id] = std::make_unique<TerrTechn>(row);
    listenReply(&TerrTechnManager::onGetTechnUpgradeReply);
    listen(&TerrTechnManager::onGetTechnListInfoReply);
    listen(&TerrTechnManager::onGetTechnInfoChangeNotify);
    listenReply(&TerrTechnManager::onAccerlateTechnUpReply);
    listenReply(&TerrTechnManager::onGetBuildUpgradeNowReply);
    listen(terr_build_info, &TerrTechnManager::updateStates);
    listen(terr_build_level_changed, &TerrTechnManager::updateStates);
    // Asks for the list only after the initial data is complete.
    listen(init_data_finish, [] { Socket::instance().send(msg::msgc11512()); });
}

TerrTechn* TerrTechnManager::getTechnBy(int technId) const { return findIn(m_techns, technId); }

// The ids of a layer increase from left to right, and the map is sorted by them.
std::vector<TerrTechn*> TerrTechnManager::getTechnByFilter(TerrTechnType type, int layer) const {
    std::vector<TerrTechn*> techns;
    for (const auto& [id, techn] : m_techns) {
        if (techn->getType() == type && techn->getLayerIndex() == layer) techns.push_back(techn.get());
    }
    return techns;
}

int TerrTechnManager::getLineNumBy(TerrTechnType type) const {
    // Remains 0 for a type without technologies.
    int highest = 0;
    for (const auto& [id, techn] : m_techns) {
        if (techn->getType() == type) highest = std::max(highest, techn->getLayerIndex());
    }
    return highest;
}

int TerrTechnManager::getTotalLevelsBy(TerrTechnType type, int layer) const {
    int sum = 0;
    // Levels 10, 12 and 8 give 30, which TerrTechn::isNotLockedBy() compares with the needed sum.
    // An empty layer gives 0.
    for (const TerrTechn* techn : getTechnByFilter(type, layer)) sum += techn->getLevel();
    return sum;
}

const TerrTechn* TerrTechnManager::getUpgradingTechn() const {
    // If several were marked as upgrading, the one with the lowest id would be returned, because
    // the map is sorted by id.
    const auto found = std::ranges::find_if(m_techns, [](const auto& entry) { return entry.second->isUpgrading(); });
    return found == m_techns.end() ? nullptr : found->second.get();
}

AttributeMap TerrTechnManager::getTechnAttr(int soilderType) const {
    AttributeMap sum;
    for (const auto& [id, techn] : m_techns) tableAdd(sum, techn->getAttrList(soilderType));
    return sum;
}

// ---------------------------------------------------------------- data from the server

// Updates all technologies, because a new level can unlock others.
void TerrTechnManager::updateStates() {
    // All states must be up to date before the first observer is told, since observers also read
    // other technologies, for example to decide whether a whole layer is locked.
    for (const auto& [id, techn] : m_techns) techn->updateState();
    notifyObservers(&TerrTechnObserver::onGetTechnInfoChange);
    const TerrBuild* building = TerrBuildManager::instance().getBuildByType(TerrBuildType::kTaiXueYuan);
    // Without an academy, the technologies have still been updated and their observers told. Only
    // the events about the building are left out.
    if (!building) return;
    building->notifyObservers(&TerrUpgradeObserver::onInfoChanged, *building);
    // Research can block the academy's upgrade, so another building may now be the recommended one.
    const bool isStudying = getUpgradingTechn();
    // std::exchange stores the new value and returns the old one, so the event is sent only when
    // research starts or ends. If the next message finds the same research still running, both
    // values are true and nothing is sent.
    if (std::exchange(m_isStudying, isStudying) != isStudying)
        TerrBuildManager::instance().notifyObservers(&TerrBuildObserver::updateBuild, *building);
}

template <class Records>
void TerrTechnManager::addTechns(const Records& records) {
    for (const msg::msgtech& record : records) {
        // Records whose id isn't in the table are skipped.
        if (TerrTechn* techn = getTechnBy(record.id()))
            techn->updateInfo({record.id(), Number::toCount(record.level()),
                               static_cast<TerrObjectState>(record.state()), Number::toAmount(record.start_time()),
                               Number::toAmount(record.end_time())});
    }
    // Comes after the loop, so that the heroes are updated once for all records and from the new
    // levels.
    HeroManager::instance().update(academySource);
    updateStates();
}

void TerrTechnManager::onGetTechnListInfoReply(const msg::msgs11512& reply) { addTechns(reply.tech_list()); }
void TerrTechnManager::onGetTechnInfoChangeNotify(const msg::msgs11513& push) { addTechns(push.tech_list()); }

// ---------------------------------------------------------------- requests

void TerrTechnManager::onGetTechnUpgradeRequest(int technId) {
    Socket::instance().sendAndLock<msg::msgc11511>([=](auto& request) { request.set_tech_id(technId); });
}
void TerrTechnManager::onGetTechnUpgradeReply(const msg::msgs11511& reply) {
    // An unknown id only suppresses the tip; the observers still get the event.
    if (const TerrTechn* techn = getTechnBy(reply.tech_id()))
        g_scene->showTips(Serialize::format("Techn_begun", techn->getName()));
    notifyObservers(&TerrTechnObserver::onGetTechnUpgrade, reply.tech_id());
}

void TerrTechnManager::onGetBuildUpgradeNowRequest(int technId) {
    Socket::instance().sendAndLock<msg::msgc11525>([=](auto& request) { request.set_tech_id(technId); });
}
void TerrTechnManager::onGetBuildUpgradeNowReply(const msg::msgs11525& reply) {
    g_scene->showTipByKey("Techn_raised");
    // Sends the same event as a normal upgrade, so TerrTechnUpgradePanel holds back repeated
    // requests in both cases.
    notifyObservers(&TerrTechnObserver::onGetTechnUpgrade, reply.tech_id());
}

void TerrTechnManager::onAccerlateTechnUpRequest(int technId) {
    Socket::instance().sendAndLock<msg::msgc11514>([=](auto& request) { request.set_tech_id(technId); });
}
void TerrTechnManager::onAccerlateTechnUpReply(const msg::msgs11514& reply) {
    g_scene->showTipByKey("Techn_raised");
    notifyObservers(&TerrTechnObserver::onAccerlateTechnUp, reply.tech_id());
}
