#pragma once

#include <string>

struct ServerZoomConfig;

// Compared by their order.
enum class LoginState {
    kFree = 0,  // nothing in progress, or a step failed and the road can begin again
    kConnectingLoginServer = 1,
    kRegisterAccount = 2,
    kLoginingLoginServer = 3,   // also after the reply
    kConnectingGameServer = 4,  // also while a role is created
    kLoginingGameServer = 5,
    kEnterGame = 6,
};

enum class ServerState {
    kFree = 0,
    kBusy = 1,
    kMaintenance = 2,  // can't be entered
    kNormal = 3,
};

// What a login server refuses an account with.
namespace LoginError {
inline constexpr int kNoUserAccount = 10006, kPasswordWrong = 10007, kTooManyTries = 10008;
}

// The servers without a group of their own, and all servers on desktop builds.
inline constexpr int kLoginDefaultGroupId = 1;

namespace LoginUtil {
std::string getServerStateImage(ServerState state);
// Selects the server zone; sent with every account login.
int getPackageId();
// The player, his server and the versions, for error reports; empty before he is known.
std::string getReportTitle();
// The tabs of the server list; null when the package has no row.
const ServerZoomConfig* getGroupConfig();
}  // namespace LoginUtil
