#pragma once

#include <functional>

#include "Dialog.h"
#include "RewardItem.h"

// Shows the prizes of a draw, with a button to draw again.
class ActivityPrizeDrawRewardPanel : public Dialog {
public:
    struct Args {
        RewardList itemList;
        int keyItemId = 0;      // the item that draws cost
        std::string againText;  // "再抽5次"
        RewardItem againCost;
        bool canAgain = true;         // the player can pay for another draw, and today's limit isn't reached
        std::function<bool()> again;  // draws again; returns false if this isn't possible, and the panel stays open
        FIELDS(itemList, keyItemId, againText);
    };
    explicit ActivityPrizeDrawRewardPanel(Args args);

protected:
    void initNode() override;

private:
    const Args m_args;
};
