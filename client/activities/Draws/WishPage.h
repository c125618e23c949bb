#pragma once

#include "Draws/ActivityPrizeDrawUI.h"
#include "Draws/WishActivity.h"

// Base class of the pages of the wishing wheels. These pages also show the player's tickets and the rare prizes that
// lords have won.
class WishPage : public ActivityPrizeDrawUI {
protected:
    WishPage(Args args, const char* layout) : ActivityPrizeDrawUI(args) { fileName = layout; }
    void initNode() override;
    void refreshFacts() override;
    CostConfirmPanel::Args getQuestion(bool isMulti) const override;
    std::string buttonText(int draws, bool isFree) const override;
    std::string againText(int draws) const override;
    int getMoney() const override;
};
