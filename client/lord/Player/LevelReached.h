#pragma once

#include "Player/GamePlayer.h"
#include "Player/PlayerAttr.h"

// Whether the lord has come to a level just now, however many he has jumped over: what opens there begins.
//
//   listen(player_attr_changed, [this](const PlayerAttrChange& change) {
//       if (hasReached(change, getOpenLevel())) onGetDrumRequest();
//   });
inline bool hasReached(const PlayerAttrChange& change, int64_t level) {
    return change.attrId == PlayerAttr::level && change.old < level && change.value >= level;
}
