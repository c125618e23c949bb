#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <utility>

#include "Base/Singleton.h"

// Rooms in which players talk. Phones bring the service; without it nobody enters a room, and the buttons that would
// lead there stay hidden.
class VoiceChat : public Singleton<VoiceChat> {
public:
    // The player's id when he is in a room, 0 when he has left it.
    using JoinRoomCallback = std::function<void(int64_t memberId)>;

    bool isAvailable() const { return false; }
    void joinTeamRoom(const std::string& /*key*/) {}
    void exitRoom() {}
    void setJoinRoomCallback(JoinRoomCallback callback) { m_onJoin = std::move(callback); }

private:
    JoinRoomCallback m_onJoin;
};
