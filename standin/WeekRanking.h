#pragma once

#include <string>

#include "People.h"
#include "items/Items.h"
#include "proto/Drum.pb.h"

// What lords are ranked by for a week. Its last second pays the places by letter, then each of them begins anew:
//
//   const WeekRanking ranking({.name = "登塔榜", .ofLord = floorOf, .ofPlayer = ..., .reward = ..., .beginAnew = ...});
//   for (const msg::msgdrumrank& place : ranking.now()) ...
class WeekRanking {
public:
    struct Info {
        std::string name;
        int64_t (*ofLord)(const Lord&) = nullptr;  // of those whom nobody plays; 0: he isn't in it
        int64_t (*ofPlayer)(Peer&) = nullptr;
        ItemCounts (*reward)(int place) = nullptr;  // nothing behind the last one that is paid
        void (*beginAnew)(Peer&) = nullptr;
    };
    explicit WeekRanking(Info info);
    // The places that are paid, and behind them those of players, who see how far they are.
    google::protobuf::RepeatedPtrField<msg::msgdrumrank> now() const;

private:
    void endWeek() const;
    Info m_info;
};
