/*
 * Collects the ids of the installed package, from the server configuration on desktop and from the
 * device elsewhere, and joins them for later checks.
 */
#include "GameChannel.h"

#include "Setting.h"
#include "platform/Device.h"

void GameChannel::init() {
    m_mainId = g_serverConfig.channelId;
    m_gameId = g_serverConfig.gameId;
    m_pfId = "0";
    if (!isDesktop()) {
        m_mainId = Device::call("getChannelId").value_or("");
        m_gameId = Device::call("getGameId").value_or("");
        m_pfId = Device::call("getPfId").value_or("0");
    }
    // Comes last, because the device may have replaced all three ids.
    m_formatId = format(m_mainId, m_gameId, m_pfId);
}

std::string GameChannel::format(const std::string& mainId, const std::string& gameId, const std::string& pfId) {
    return mainId + "-" + gameId + (pfId.empty() || pfId == "0" ? "" : "-" + pfId);
}
