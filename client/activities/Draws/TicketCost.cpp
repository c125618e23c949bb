/*
 * Compares the draws with the tickets in the depot; the price and the question both follow from
 * the number missing.
 */
#include "Draws/TicketCost.h"

#include <algorithm>

#include "Bag/DepotManager.h"
#include "Item/ItemUtil.h"
#include "Serialize.h"
#include "shared/items/ItemIds.h"

int TicketCost::missing() const {
    // With 3 tickets for 10 draws, 7 are missing, which cost 56000 diamonds at 8000 each; spare
    // tickets count as 0 missing.
    return draws - static_cast<int>(std::min<int64_t>(draws, DepotManager::instance().getItemCount(ticket)));
}

RewardItem TicketCost::toPay() const {
    return missing() > 0 ? RewardItem{ItemId::kDiamond, int64_t{missing()} * price} : RewardItem{ticket, draws};
}

CostConfirmPanel::Args TicketCost::question(const std::string& buyText) const {
    if (missing() == 0) return {};
    return {.cost = toPay().count,
            .desc = Serialize::format("Draw_ticketsLack", ItemUtil::getName(ticket)),
            .note = Serialize::format(buyText, missing()),
            .fileName = "MenuScene/NodeUI/ActivityHappyRewardVoucher"};
}
