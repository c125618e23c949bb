#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <utility>

#include "Base/Singleton.h"

// Rooms in which players can talk, for example those of a team. This version has no such service: isAvailable() returns
// false, the buttons for voice chat are hidden, and the callback is never called.
class VoiceChat : public Singleton<VoiceChat> {
public:
    // `memberId` is greater than 0 when the player has joined a room, and 0 when he has left it.
    using JoinRoomCallback = std::function<void(int64_t memberId)>;

    bool isAvailable() const { return false; }
    void joinTeamRoom(const std::string& /*key*/) {}
    void exitRoom() {}
    void setJoinRoomCallback(JoinRoomCallback callback) { m_onJoin = std::move(callback); }

private:
    JoinRoomCallback m_onJoin;
};
