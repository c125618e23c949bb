#pragma once

#include <functional>
#include <string>
#include <vector>

#include "items/Items.h"

// Collects rewards that a lord has earned or paid for, but not taken by the end of their day, week or activity. The
// server mails them to him. Activities.cpp and Missions.cpp do this for activities and missions. Other features
// register a rule, which runs for each player in the last second of each day:
//
//   const UnclaimedRule unclaimed([](Peer& peer, UnclaimedRewards& left) {
//       left.take("冲塔特权每日奖励", [&] { return takePay(peer); });
//   });
class UnclaimedRewards {
public:
    // Adds the items that `work` returns. Returns false if `work` refuses. `from` is the name of the reward in the
    // mail.
    bool take(const std::string& from, const std::function<ItemCounts()>& work);
    // Puts the collected items of this type into the lord's bag at once instead of the mail. The mail only names them.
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
