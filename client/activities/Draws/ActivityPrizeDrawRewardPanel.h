#pragma once

#include <functional>

#include "Dialog.h"
#include "RewardItem.h"

// What draws have brought, and the way to draw again.
class ActivityPrizeDrawRewardPanel : public Dialog {
public:
    struct Args {
        RewardList itemList;
        int keyItemId = 0;      // what draws take
        std::string againText;  // "再抽5次"
        RewardItem againCost;
        bool canAgain = true;         // it can be paid, and today's draws aren't used up
        std::function<bool()> again;  // false: it can't be, and the panel stays
        FIELDS(itemList, keyItemId, againText);
    };
    explicit ActivityPrizeDrawRewardPanel(Args args);

protected:
    void initNode() override;

private:
    const Args m_args;
};
