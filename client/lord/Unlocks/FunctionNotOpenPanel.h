#pragma once

#include "Dialog.h"

// Tells when a feature will open.
class FunctionNotOpenPanel : public Dialog {
public:
    struct Args {
        int id = 0;  // of FunctionNoticeConfig
        FIELDS(id);
    };
    explicit FunctionNotOpenPanel(Args args) : m_args(args) {
        fileName = "MenuScene/NodeUI/FunctionNotOpen";
        isQuickExit = true;
    }

protected:
    void initNode() override;

private:
    Args m_args;
};
