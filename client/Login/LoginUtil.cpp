/*
 * Chooses the zone of this installation, finds its row in ServerZoomConfig, and maps a server
 * state to its icon. getGroupConfig() rests on getPackageId(), which asks its sources in a fixed
 * order.
 */
#include "Login/LoginUtil.h"

#include <cstdlib>
#include <nlohmann/json.hpp>

#include "Login/ServerZoomConfig.h"
#include "Setting.h"
#include "platform/Files.h"

REGISTER_TABLE(ServerZoomConfig);

std::string LoginUtil::getServerStateImage(ServerState state) {
    constexpr const char* kNames[] = {"changtongxin", "baomanxin", "weihuxin", "yongduxin"};
    const size_t index = static_cast<size_t>(state);
    // A state beyond the four names gives an empty path instead of reading past the array.
    return index < std::size(kNames) ? std::string("LoginScene/") + kNames[index] + ".png" : "";
}

int LoginUtil::getPackageId() {
    if (isDesktop()) return 0;
    // A package of its own may name its zone.
    const auto zone =
        nlohmann::json::parse(Files::read("tables/ServerZoomCensoringConfig.json").value_or(""), nullptr, false);
    // A missing or malformed file parses to a value that is no integer, so the fallbacks apply.
    if (g_setting.isSingleServerZone) return zone.is_number_integer() ? zone.get<int>() : 2;
    if (isAuditVersion()) return 0;
    if (zone.is_number_integer()) return zone.get<int>();
    char* end = nullptr;
    const long censoring = std::strtol(g_serverConfig.censoring.c_str(), &end, 10);
    // The whole text must be a number: "3" gives 3, while "" and "3a" give 1.
    return g_serverConfig.censoring.empty() || *end ? 1 : static_cast<int>(censoring);
}

const ServerZoomConfig* LoginUtil::getGroupConfig() { return ServerZoomConfig::find(getPackageId()); }
