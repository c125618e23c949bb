#pragma once

#include <string>

#include "People.h"
#include "items/Items.h"
#include "proto/Drum.pb.h"

// A ranking that restarts every week, for example of the floors in a tower. At the end of Sunday, players get the
// rewards for their places by mail, and the values of all players are reset:
//
//   const WeekRanking ranking({.name = "登塔榜", .ofLord = floorOf, .ofPlayer = ..., .reward = ..., .beginAnew = ...});
//   for (const msg::msgdrumrank& place : ranking.now()) ...
class WeekRanking {
public:
    struct Info {
        std::string name;
        int64_t (*ofLord)(const Lord&) = nullptr;  // value of a computer-controlled lord; 0: he isn't in the ranking
        int64_t (*ofPlayer)(Peer&) = nullptr;
        ItemCounts (*reward)(int place) = nullptr;  // empty for places without a reward
        void (*beginAnew)(Peer&) = nullptr;
    };
    explicit WeekRanking(Info info);
    // Returns the places with a reward, and the players' places behind them.
    google::protobuf::RepeatedPtrField<msg::msgdrumrank> now() const;

private:
    void endWeek() const;
    Info m_info;
};
