#pragma once

#include <functional>
#include <string>
#include <vector>

#include "items/Items.h"

// What was paid for or earned isn't lost when its day, week or activity ends: it comes by letter. (A gift for looking
// in, as a salary or a signing, is for who looks in.) Activities and missions see to theirs. Other features say what a
// lord could still take, in the last second of each day:
//
//   const UnclaimedRule pay([](Peer& peer, UnclaimedRewards& left) { left.take("战功礼包", [&] { return takePay(peer);
//   }); });
class UnclaimedRewards {
public:
    // Adds what this gives. False when it refuses.
    bool take(const std::string& from, const std::function<ItemCounts()>& work);
    // Puts what there is of an item into the bag at once.
    void handOver(Peer& peer, int item);
    void send(Peer& peer) const;

private:
    std::vector<std::string> m_from;
    ItemCounts m_items;
};
bool isWeekEnd();  // the day is the last one of its week
struct UnclaimedRule {
    explicit UnclaimedRule(std::function<void(Peer&, UnclaimedRewards&)> work);
};
