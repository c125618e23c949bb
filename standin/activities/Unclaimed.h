#pragma once

#include <functional>
#include <string>
#include <vector>

#include "items/Items.h"

// Collects rewards that a lord has earned or paid for, but not taken by the end of their day, week or activity. The
// server mails them to him. (Gifts for logging in, such as the salary, aren't mailed.) Activities and missions do this
// by themselves. Other features register a rule, which runs for each lord in the last second of each day:
//
//   const UnclaimedRule pay([](Peer& peer, UnclaimedRewards& left) {
//       left.take("战功礼包", [&] { return takePay(peer); });
//   });
class UnclaimedRewards {
public:
    // Adds the items that `work` returns. Returns false if `work` refuses. `from` is the name of the reward in the
    // mail.
    bool take(const std::string& from, const std::function<ItemCounts()>& work);
    // Puts an item of this type into the lord's bag at once instead of the mail.
    void handOver(Peer& peer, int item);
    void send(Peer& peer) const;

private:
    std::vector<std::string> m_from;
    ItemCounts m_items;
};
bool isWeekEnd();  // true on the last day of a week
struct UnclaimedRule {
    explicit UnclaimedRule(std::function<void(Peer&, UnclaimedRewards&)> work);
};
