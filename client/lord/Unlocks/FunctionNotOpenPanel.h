#pragma once

#include "Dialog.h"

// Announces a feature (即将开启) and shows when it will open.
class FunctionNotOpenPanel : public Dialog {
public:
    struct Args {
        int id = 0;  // id in FunctionNoticeConfig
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
