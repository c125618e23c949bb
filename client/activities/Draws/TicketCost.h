#pragma once

#include "Questions/CostConfirmPanel.h"
#include "RewardItem.h"

// What draws take that tickets pay for: those that are missing are bought along with them.
//
//   const TicketCost cost{.ticket = 299, .price = 8000, .draws = 10};
//   showPrice(button, cost.toPay());
struct TicketCost {
    int ticket = 0;
    int price = 0;  // of a missing one, in diamonds
    int draws = 1;

    int missing() const;
    RewardItem toPay() const;  // the tickets, or diamonds for those that are missing
    // `buyText` says what happens for these. Without a text when there are enough tickets.
    CostConfirmPanel::Args question(const std::string& buyText) const;
};
