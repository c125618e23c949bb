#pragma once

#include "Questions/CostConfirmPanel.h"

// A plain question, as the legion and the court ask them.
class ChallengeConfirmPanel : public CostConfirmPanel {
public:
    struct Args {
        std::string simple;  // the question, with colour tags
        float width = 0;
        std::function<void()> okHandler;
        FIELDS(simple);
    };
    explicit ChallengeConfirmPanel(Args args)
        : CostConfirmPanel(CostConfirmPanel::Args{
              .simple = std::move(args.simple), .width = args.width, .okHandler = std::move(args.okHandler)}) {}
};
