#pragma once

#include <functional>

#include "Dialog.h"
#include "RewardItem.h"

// Shows the prizes of a draw, with a button to draw again.
class ActivityPrizeDrawRewardPanel : public Dialog {
public:
    struct Args {
        RewardList itemList;
        std::string againText;        // "再抽5次"
        RewardItem againCost;         // the panel also shows how many of this item the player has
        bool canAgain = true;         // false: the button to draw again looks disabled
        std::function<bool()> again;  // called by the button to draw again; returns false to keep the panel open
        FIELDS(itemList, againText);
    };
    explicit ActivityPrizeDrawRewardPanel(Args args);

protected:
    void initNode() override;

private:
    const Args m_args;
};
