#pragma once

#include <cstdint>

// Where a line is said.
enum class ChatChannelType {
    kPrivate = 1,  // to one player; to oneself it is a developers' command
    kWorld = 2,
    kServer = 3,
    kSystem = 4,
    kRescue = 5,
    kFamily = 6
};

// What a line carries. All but the first two are records (Util/Record.h) that their features know.
enum class ChatType {
    kText = 1,
    kBroadcast = 2,
    kShareReport = 4,  // the id of a fight report
    kApplyGroup = 5,   // to join a legion
    kApplyMatch = 6,   // to join a team for the ranked match
    kApplyTeamWarfare = 8,
    kApplyTower = 9
};

// News are of their day, and so are calls: what they lead to is gone, or has become another one's. `sender`: 0 for the
// system.
constexpr bool endsWithItsDay(ChatType type, int64_t sender) {
    return sender == 0 || (type != ChatType::kText && type != ChatType::kShareReport);
}
