#pragma once

#include <functional>

#include "Server.h"
#include "proto/DailyCopy.pb.h"

// What the drill ground lists, by the rows of TeamCampaignConfig. Campaigns that aren't fought in rooms say for
// themselves how far the lord is in them:
//
//   const Campaign stages(4, [](Peer& peer, msg::dailycopyprogress& progress) { ... });
struct Campaign {
    using Describe = std::function<void(Peer&, msg::dailycopyprogress&)>;
    Campaign(int id, Describe describe);
};
