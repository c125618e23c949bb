/*
 * Finds the group of servers that a server id falls into and turns it into text for the player.
 * Both text functions go through one helper, which looks up the area anew on each call, so nothing
 * is cached here and a change of the login server shows at the next call.
 */
#include "WarWeek/CompetitionArea.h"

#include <algorithm>

#include "Login/LoginManager.h"
#include "Serialize.h"
#include "shared/war/EntrantTables.h"

std::optional<CompetitionArea::Area> CompetitionArea::getCompetitionAreaInfo(std::optional<int> areaId) {
    const int own = getMergeServerId();
    const auto& rows = CompetitionAreaConfig::rows();
    // The first matching row wins, so the order of the rows matters if ranges overlap. With a
    // range of 11 to 20, own id 15 matches, and so do 11 and 20.
    const auto row = std::ranges::find_if(rows, [&](const auto& area) {
        return areaId ? area.id == *areaId : area.serverid_min <= own && own <= area.serverid_max;
    });
    if (row == rows.end()) return {};
    Area area{.id = row->id, .minServerId = row->serverid_min, .maxServerId = row->serverid_max, .serverList = {}};
    // Copying keeps the order of the sorted list, on which fromFirstToLast relies when it takes
    // front and back as the ends.
    std::ranges::copy_if(LoginManager::instance().getServerListWithSort(), std::back_inserter(area.serverList),
                         [&](const LoginManager::ServerPtr& server) {
                             return area.minServerId <= server->getId() && server->getId() <= area.maxServerId;
                         });
    return area;
}

int CompetitionArea::getMyAreaId() {
    const std::optional<Area> area = getCompetitionAreaInfo();
    return area ? area->id : 0;
}

int CompetitionArea::getMergeServerId() {
    const LoginManager::ServerPtr server = LoginManager::instance().getLoginServer();
    return server ? server->getId() : 0;
}

namespace {
template <class NameOf>
std::string fromFirstToLast(NameOf nameOf) {
    const std::optional<CompetitionArea::Area> area = CompetitionArea::getCompetitionAreaInfo();
    if (!area || area->serverList.empty()) return {};
    const std::string first = nameOf(*area->serverList.front()), last = nameOf(*area->serverList.back());
    // One name is enough if the area has a single server or both ends have the same name.
    return first == last ? first : first + "-" + last;
}
}  // namespace

std::string CompetitionArea::getMyAreaRegionText() {
    return fromFirstToLast([](const LoginServer& server) { return server.getAreaName(true); });
}

std::string CompetitionArea::getMyAreaLine() {
    const std::string servers = fromFirstToLast([](const LoginServer& server) {
        return Serialize::format("Entrant_areaServer", server.getTag(), server.getIndexInGroup());
    });
    // An area with no server in the list also gets the "no area" text.
    return Serialize::format("Entrant_area", servers.empty() ? Serialize::text("Entrant_noArea") : servers);
}
