#pragma once

#include "Dialog.h"
#include "RewardItem.h"

// What a box, a locked day or a pack holds.
class ActivityPreviewPanel : public Dialog {
public:
    struct Args {
        RewardList reward;
        std::string title;
        std::string filename = "ActivitySevenDaysReward";  // another layout
        FIELDS(reward, title, filename);
    };
    explicit ActivityPreviewPanel(Args args);

protected:
    void initNode() override;

private:
    Args m_args;
};
