/*
 * Finds the area whose range of server ids includes the player's own server, and names it by the
 * servers at its ends.
 */
#include "LegionEntrant/CompetitionArea.h"

#include <algorithm>

#include "LegionEntrant/EntrantTables.h"
#include "Login/LoginManager.h"

int CompetitionArea::getMergeServerId() {
    const LoginManager::ServerPtr server = LoginManager::instance().getLoginServer();
    return server ? server->getId() : 0;
}

std::string CompetitionArea::getMyAreaRegionText() {
    const int own = getMergeServerId();
    const auto& areas = CompetitionAreaConfig::rows();
    const auto area = std::ranges::find_if(
        areas, [own](const auto& row) { return row.serverid_min <= own && own <= row.serverid_max; });
    if (area == areas.end()) return {};
    std::string first, last;
    // The list's order decides which names are first and last: A, B and C give "A-C", and a single
    // server gives just "A".
    for (const LoginManager::ServerPtr& server : LoginManager::instance().getServerListWithSort()) {
        if (server->getId() < area->serverid_min || server->getId() > area->serverid_max) continue;
        last = server->getAreaName(true);
        if (first.empty()) first = last;
    }
    return first == last ? first : first + "-" + last;
}
