#pragma once

#include <functional>

#include "Server.h"
#include "proto/DailyCopy.pb.h"

// An entry in the list of the drill ground (校场). Its id is a row of TeamCampaignConfig. Campaigns that are fought
// outside of rooms register a function that adds the player's progress:
//
//   const Campaign stages(4, [](Peer& peer, msg::dailycopyprogress& progress) { ... });
struct Campaign {
    using Describe = std::function<void(Peer&, msg::dailycopyprogress&)>;
    Campaign(int id, Describe describe);
};
