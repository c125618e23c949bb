#pragma once

#include "Questions/CostConfirmPanel.h"
#include "RewardItem.h"

// The cost of draws that are paid with tickets. If the player doesn't have enough tickets, he buys the missing ones
// with diamonds:
//
//   const TicketCost cost{.ticket = 299, .price = 8000, .draws = 10};
//   showPrice(button, cost.toPay());
struct TicketCost {
    int ticket = 0;
    int price = 0;  // price of a missing ticket in diamonds
    int draws = 1;

    int missing() const;
    RewardItem toPay() const;  // the tickets, or the diamonds for the missing ones
    // Returns the question before tickets are bought. `buyText` is the key of the text with their number. The question
    // has no text if the player has enough tickets.
    CostConfirmPanel::Args question(const std::string& buyText) const;
};
