/*
 * Takes the channel ids from g_serverConfig on desktop and from the device elsewhere, then joins
 * them into one string.
 */
#include "GameChannel.h"

#include "Setting.h"
#include "platform/Device.h"

void GameChannel::init() {
    s_mainId = g_serverConfig.channelId;
    s_gameId = g_serverConfig.gameId;
    s_pfId = "0";
    if (!isDesktop()) {
        s_mainId = Device::call("getChannelId").value_or("");
        s_gameId = Device::call("getGameId").value_or("");
        s_pfId = Device::call("getPfId").value_or("0");
    }
    s_formatId = format(s_mainId, s_gameId, s_pfId);
}

// An empty or "0" pfId is left out: "12", "3", "0" give "12-3", while "7" as the last gives
// "12-3-7".
std::string GameChannel::format(const std::string& mainId, const std::string& gameId, const std::string& pfId) {
    return mainId + "-" + gameId + (pfId.empty() || pfId == "0" ? "" : "-" + pfId);
}
