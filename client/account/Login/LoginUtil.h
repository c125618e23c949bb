#pragma once

#include <string>

#include "Metadatas/TableRows.h"
#include "shared/account/AccountText.h"

struct ServerZoomConfig;

// The steps of the login. The code compares them with < and >, so their order matters.
enum class LoginState {
    kFree = 0,  // no login in progress, for example because the connection failed
    kConnectingLoginServer = 1,
    kRegisterAccount = 2,
    kLoginingLoginServer = 3,   // also after the account login, until the client connects to a game server
    kConnectingGameServer = 4,  // also while the player creates a role
    kLoginingGameServer = 5,
    kEnterGame = 6,
};

enum class ServerState {
    kFree = 0,
    kBusy = 1,
    kMaintenance = 2,  // players can't enter
    kNormal = 3,
};

// The group of all servers on desktop builds, and of all servers that have no other group.
inline constexpr int kLoginDefaultGroupId = 1;

namespace LoginUtil {
std::string getServerStateImage(ServerState state);
// Returns the id that selects the server zone. The client sends this id with every account login.
int getPackageId();
// Returns the player, his server and the versions of the game, as a title for error reports. Empty before the player's
// data has arrived.
std::string getReportTitle();
// Returns the tabs of the server list, or null if ServerZoomConfig has no row for this package.
Found<ServerZoomConfig> getGroupConfig();
}  // namespace LoginUtil
