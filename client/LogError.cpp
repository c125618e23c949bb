/*
 * Turns an error into a trace of call stack and message parts, logs it between two lines of
 * dashes, pauses the running scene and hands it to the crash reporter under a title that names the
 * player.
 */
#include "LogError.h"

#include "Login/LoginManager.h"
#include "Login/ResourceUpdate.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "platform/Device.h"
#include "platform/Log.h"

namespace {

// Errors come before there is a player, and while the managers are being made.
std::string titleOf() {
    const GamePlayer* player = GamePlayer::existing();
    if (!player || !player->isInit()) return "gameplayer is not init";
    std::string title = "ID:" + std::to_string(player->getPlayerID()) + ",name:" + player->getRoleName();
    const LoginManager* login = LoginManager::existing();
    // Left out of the title while there is no login manager or no chosen server.
    if (const auto server = login ? login->getLoginServer() : nullptr) title += ",server:" + server->getName();
    const auto version = ResourceUpdate::resourceVersion();
    // Gives for example "ID:7,name:abc,server:S1,version:(1.20)-(3.0)".
    return title + ",version:(" + std::to_string(version.main) + "." + std::to_string(version.sub) + ")-(" +
           Device::call("getVersion").value_or("") + ")";
}

}  // namespace

void logErrorParts(const std::vector<std::string>& parts) {
    std::string trace = callStack();
    if (!parts.empty()) trace += "\n";
    // The parts share one line below the stack, each after a tab.
    for (const std::string& part : parts) trace += "\t" + part;
    const std::string line(40, '-');
    logLine(line);
    logLine(trace);
    logLine(line);
    const std::string title = titleOf();
    // An error can come before the first scene.
    if (g_scene) g_scene->pauseGame();
    Device::reportCrash(title, trace);
}
