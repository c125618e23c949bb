#pragma once

#include "Player/GamePlayer.h"
#include "shared/lord/PlayerAttr.h"

// True if a change has just brought the lord to `level` or past it. Managers use this to request the data of a feature
// that opens at this level:
//
//   listen(player_attr_changed, [this](const PlayerAttrChange& change) {
//       if (hasReached(change, getOpenLevel())) onGetDrumRequest();
//   });
inline bool hasReached(const PlayerAttrChange& change, int64_t level) {
    return change.attrId == PlayerAttr::level && change.old < level && change.value >= level;
}
