/*
 * Derives small facts about the login from the build settings, the installed files and the
 * managers, and keeps no state of its own. The package id is the central value, since it also
 * picks the row of ServerZoomConfig that is registered here.
 */
#include "Login/LoginUtil.h"

#include <cstdlib>
#include <nlohmann/json.hpp>

#include "Login/LoginManager.h"
#include "Login/ResourceUpdate.h"
#include "Login/ServerZoomConfig.h"
#include "Metadatas/Table.h"
#include "Player/GamePlayer.h"
#include "Setting.h"
#include "platform/Device.h"
#include "platform/Files.h"

REGISTER_TABLE(ServerZoomConfig);

std::string LoginUtil::getServerStateImage(ServerState state) {
    // The order must match ServerState: kMaintenance is 2 and gives "LoginScene/weihuxin.png". A
    // value outside the list gives "".
    constexpr const char* kNames[] = {"changtongxin", "baomanxin", "weihuxin", "yongduxin"};
    const size_t index = static_cast<size_t>(state);
    return index < std::size(kNames) ? std::string("LoginScene/") + kNames[index] + ".png" : "";
}

// The first matching rule wins, so a desktop build never looks at the file, and an audit version
// ignores it unless isSingleServerZone is set.
int LoginUtil::getPackageId() {
    if (isDesktop()) return 0;
    // A package of the game can contain a file with the id of its server zone.
    const auto zone = Files::parse(Files::read("tables/ServerZoomCensoringConfig.json").value_or(""));
    if (g_setting.isSingleServerZone) return zone.is_number_integer() ? zone.get<int>() : 2;
    if (isAuditVersion()) return 0;
    if (zone.is_number_integer()) return zone.get<int>();
    char* end = nullptr;
    const long censoring = std::strtol(g_serverConfig.censoring.c_str(), &end, 10);
    // The whole text must be a number: "12" gives 12, but "12a" stops at the "a" and gives 1, as
    // does an empty text.
    return g_serverConfig.censoring.empty() || *end ? 1 : static_cast<int>(censoring);
}

std::string LoginUtil::getReportTitle() {
    // Errors can occur before the managers exist, so existing() is used instead of instance().
    const GamePlayer* player = GamePlayer::existing();
    if (!player || !player->isInit()) return "";
    std::string title = "ID:" + std::to_string(player->getPlayerID()) + ",name:" + player->getRoleName();
    const LoginManager* login = LoginManager::existing();
    // Without a login manager or a login server, the title just lacks the server part.
    if (const auto server = login ? login->getLoginServer() : nullptr) title += ",server:" + server->getName();
    const auto version = ResourceUpdate::resourceVersion();
    return title + ",version:(" + std::to_string(version.main) + "." + std::to_string(version.sub) + ")-(" +
           Device::call("getVersion").value_or("") + ")";
}

Found<ServerZoomConfig> LoginUtil::getGroupConfig() { return ServerZoomConfig::find(getPackageId()); }
