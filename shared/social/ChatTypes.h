#pragma once

#include <cstdint>

enum class ChatChannelType {
    kPrivate = 1,  // to one lord; a private line to oneself is a developers' command
    kWorld = 2,
    kServer = 3,
    kSystem = 4,
    kRescue = 5,
    kFamily = 6
};

// The content of a chat line. All types except kText and kBroadcast contain a record (Util/Record.h), see ChatKind.
enum class ChatType {
    kText = 1,
    kBroadcast = 2,
    kShareReport = 4,  // id of a fight report
    kApplyGroup = 5,   // invitation to a legion
    kApplyMatch = 6,   // invitation to a team for the ranked match
    kApplyTeamWarfare = 8,
    kApplyTower = 9
};

// True if a line is deleted at midnight. This applies to all lines of the system. Of the other lines, text and shared
// fight reports stay. `sender` is 0 for the system.
constexpr bool endsWithItsDay(ChatType type, int64_t sender) {
    return sender == 0 || (type != ChatType::kText && type != ChatType::kShareReport);
}
