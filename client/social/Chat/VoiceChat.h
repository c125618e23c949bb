#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <utility>

#include "Base/Singleton.h"

// Rooms in which the players of a team can talk. Only phones have this service. Everywhere else isAvailable() is false,
// and the buttons for voice chat are hidden.
class VoiceChat : public Singleton<VoiceChat> {
public:
    // Called with the player's id when he has joined a room, and with 0 when he has left it.
    using JoinRoomCallback = std::function<void(int64_t memberId)>;

    bool isAvailable() const { return false; }
    void joinTeamRoom(const std::string& /*key*/) {}
    void exitRoom() {}
    void setJoinRoomCallback(JoinRoomCallback callback) { m_onJoin = std::move(callback); }

private:
    JoinRoomCallback m_onJoin;
};
