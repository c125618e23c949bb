/*
 * Holds the arguments that are copied into the layout's nodes later, when initNode() runs.
 */
#pragma once

#include "Dialog.h"

// A dialog with a message and one button.
class ConfirmBox : public Dialog {
public:
    struct Args {
        std::string tips;
        std::function<void()> onConfirm;
        // Only the text is listed, so a box made from JSON has no handler.
        FIELDS(tips);
    };
    explicit ConfirmBox(Args args) : m_args(std::move(args)) {
        fileName = "UI/ConfirmBox";
        isAboveAll = m_args.onConfirm != nullptr;
    }

protected:
    void initNode() override;

private:
    Args m_args;
};
