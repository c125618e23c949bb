#pragma once

#include "Questions/CostConfirmPanel.h"

// Asks whether a crusade is to be over at once: for this price its heroes are back.
class CrusadeFinish : public CostConfirmPanel {
public:
    struct Args {
        int crusadeId = 0;
    };
    explicit CrusadeFinish(const Args& args);

protected:
    void initNode() override;

private:
    const int m_crusadeId;
};
