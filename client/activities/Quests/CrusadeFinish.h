#pragma once

#include "Questions/CostConfirmPanel.h"

// Asks the player whether to finish a running crusade (讨伐) at once for diamonds.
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
