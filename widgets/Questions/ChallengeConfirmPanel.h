#pragma once

#include "Questions/CostConfirmPanel.h"

// A question without a price.
class ChallengeConfirmPanel : public CostConfirmPanel {
public:
    struct Args {
        std::string simple;  // the question; can contain colour tags
        float width = 0;
        std::function<void()> okHandler;
        FIELDS(simple);
    };
    explicit ChallengeConfirmPanel(Args args)
        : CostConfirmPanel(CostConfirmPanel::Args{
              .simple = std::move(args.simple), .width = args.width, .okHandler = std::move(args.okHandler)}) {}
};
