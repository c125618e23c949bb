#pragma once

#include "Questions/CostConfirmPanel.h"
#include "RewardItem.h"

// What keeping one skill costs while another is learned: an item, or else money.
struct LuckyLockCost {
    RewardItem item, money;
    static LuckyLockCost get();
    const RewardItem& due() const;  // by what the player has
};

// Asks before a hero learns a skill, for learning with a lock and without one apart. Who declines the question learns
// at once.
class PsvLearnTips : public CostConfirmPanel {
public:
    struct Args {
        int heroId = 0, bookId = 0;
        FIELDS(heroId, bookId);
    };
    explicit PsvLearnTips(Args args);
    // Whether the next skill takes the place of one that he knows: a free slot is filled first.
    static bool mayReplace(const Hero& hero);

protected:
    void initNode() override;

private:
    const Args m_who;
};
