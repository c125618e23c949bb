#pragma once

#include "Dialog.h"
#include "RewardItem.h"

// Shows the content of a chest, a locked day or a gift pack (奖励预览).
class ActivityPreviewPanel : public Dialog {
public:
    struct Args {
        RewardList reward;
        std::string title;
        std::string filename = "ActivitySevenDaysReward";  // the layout
        FIELDS(reward, title, filename);
    };
    explicit ActivityPreviewPanel(Args args);

protected:
    void initNode() override;

private:
    Args m_args;
};
