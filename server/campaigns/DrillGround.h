#pragma once

#include <functional>

#include "Server.h"
#include "proto/DailyCopy.pb.h"

// A campaign in the list of the drill ground (校场) that isn't fought in a room. Its id is an id in TeamCampaignConfig.
// The function adds the player's progress:
//
//   const Campaign stages(4, [](Peer& peer, msg::dailycopyprogress& progress) { ... });
struct Campaign {
    using Describe = std::function<void(Peer&, msg::dailycopyprogress&)>;
    Campaign(int id, Describe describe);
};
