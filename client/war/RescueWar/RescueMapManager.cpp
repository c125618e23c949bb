/*
 * Connects the shared map of legion wars to the rescue war's tables and messages. At first the
 * manager listens only for the map reply; once that has loaded the map, listenToWar() adds the
 * handlers for everything that happens during the war. Requests return nothing: their results come
 * back through these handlers, which store the data and then notify observers. exit() returns to
 * the first state, so the map can be loaded again.
 */
#include "RescueWar/RescueMapManager.h"

#include "Net/Socket.h"
#include "Report/ReportManager.h"
#include "Scene.h"
#include "Util/Number.h"
#include "WarMap/GameMapManager.h"
#include "WarMap/WarRequests.h"
#include "proto/RescueMap.pb.h"
#include "shared/war/PlayTypeConfig.h"

// The lambda puts off the call of rescueWar(), so defining this static object doesn't itself
// create the singleton.
static const MapOfWar rescueMap(GameMapType::kRescueMap, [] { return &rescueWar(); });

RescueMapManager::RescueMapManager() : WarMap(GameMapType::kRescueMap) { listen(&RescueMapManager::onGetMapInfoReply); }

// --- the map

int64_t RescueMapManager::getStartTime() const {
    // The protection time comes before the fighting: with a fight time of 10000 and a protect_time
    // of 600, the war starts at 9400. Without a row in the table, both times are the same.
    const auto row = PlayTypeConfig::find(static_cast<int>(GameMapType::kRescueMap));
    return getFightTime() - (row ? row->protect_time : 0);
}

Found<WarCityRow> RescueMapManager::findCityRow(int id) const { return RescueEmperorCityConfig::find(id); }

const std::vector<int>& RescueMapManager::getCityCeils(int id) const {
    // The method returns a reference, so the empty list for an unknown id must outlive the call.
    static const std::vector<int> none;
    const auto row = RescueCeilsConfig::find(id);
    return row ? row->ceilList : none;
}

std::unique_ptr<LegionCity> RescueMapManager::makeCity(const WarCityRow& row) {
    return std::make_unique<RescuCity>(*this, row);
}

void RescueMapManager::openMapScene() { switchScene("RescueEmperor.RescueEmperorScene"); }

// --- messages of the server

void RescueMapManager::onGetMapInfoReply(const msg::msgs14000& reply) {
    // A refused request ends here, before any handler of the war is registered.
    if (reply.err_code() != 0) return onMapRefused(reply.err_code());
    loadMap(reply.map());
    listenToWar();
    finishLoad();
}

void RescueMapManager::listenToWar() {
    listenToPushes<msg::msgs14001, msg::msgs14002, msg::msgs14003, msg::msgs14008, msg::msgs14010, msg::msgs14024>();
    listen<msg::msgs14023>([this](const auto& push) {
        updateGeRen(push.geren());
        notifyObservers(&WarMapObserver::onGeRenInfoChanged);
    });
    listenReply<msg::msgs14004>([this](const auto& reply) { saveBianDui(reply.biandui_info()); });
    listenReply<msg::msgs14005>(
        [this](const auto& reply) { notifyBianDui(&WarMapObserver::onGarrison, reply.index()); });
    listenReply<msg::msgs14009>(
        [this](const auto& reply) { notifyObservers(&WarMapObserver::onCreateMarch, reply.march_id()); });
    listenReply<msg::msgs14026>([this](const auto& reply) {
        // The cast is valid because makeCity() creates every city of this map as a RescuCity. A
        // null pointer stays null through it, so the check below still catches an unknown id.
        auto* city = static_cast<RescuCity*>(getCity(static_cast<int>(reply.city_id())));
        if (!city) return;
        // Stored before the notification, since observers receive just the id and have to read the
        // numbers from the city.
        city->setInvestigateCityInfo({Number::toCount(reply.troop_count()), Number::toAmount(reply.total_force())});
        notifyObservers(&WarMapObserver::onInvestigateCity, city->getId());
    });
}

void RescueMapManager::exit() {
    WarMap::exit();
    // This also removes the handler that the constructor registered. It is added again below;
    // otherwise the next map reply would find no listener and the map couldn't be opened a second
    // time.
    unlistenAll();
    listen(&RescueMapManager::onGetMapInfoReply);
}

// --- requests

void RescueMapManager::onGetMapInfoRequest() { Socket::instance().sendAndLock(msg::msgc14000()); }

void RescueMapManager::onUpdateBianDuiRequest(int biandui, const std::vector<int64_t>& heroUids,
                                              const std::string& name) {
    sendBianDui<msg::msgc14004>(biandui, heroUids, name);
}

void RescueMapManager::onGarrisonRequest(int biandui, int cityId) {
    Socket::instance().sendAndLock<msg::msgc14005>([&](auto& request) {
        request.set_index(biandui);
        request.set_city_id(cityId);
    });
}

void RescueMapManager::onCreateMarchRequest(const MarchOrder& order) { sendMarch<msg::msgc14009>(order); }

void RescueMapManager::onInvestigateCityInfoRequest(int cityId) {
    Socket::instance().sendAndLock<msg::msgc14026>([&](auto& request) { request.set_city_id(cityId); });
}

void RescueMapManager::onGetCityBattleReportRequest(int cityId) {
    ReportManager::instance().onGetCityBattleReportRequest(cityId);
}
