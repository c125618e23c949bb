#pragma once

#include "Dialog.h"

// A question with yes and no.
class ConfirmPanel : public Dialog {
public:
    struct Args {
        std::string text;
        std::function<void()> okHandler;
    };
    explicit ConfirmPanel(Args args);

protected:
    void initNode() override;

private:
    Args m_args;
};
