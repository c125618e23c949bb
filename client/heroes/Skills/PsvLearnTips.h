#pragma once

#include "Questions/CostConfirmPanel.h"
#include "RewardItem.h"

class Hero;

// The price for keeping a locked skill while the hero learns another one: an item, or diamonds if the player lacks the
// item.
struct LuckyLockCost {
    RewardItem item, money;
    static LuckyLockCost get();
    const RewardItem& due() const;  // the item if the player has enough, else the money
};

// Asks for confirmation before a hero learns a skill. The player can turn the question off, separately for learning
// with and without a locked skill.
class PsvLearnTips : public CostConfirmPanel {
public:
    struct Args {
        int heroId = 0, bookId = 0;
        FIELDS(heroId, bookId);
    };
    explicit PsvLearnTips(Args args);
    // Returns true if the next skill replaces a learned one, because no open slot is empty.
    static bool mayReplace(const Hero& hero);

protected:
    void initNode() override;

private:
    const Args m_who;
};
