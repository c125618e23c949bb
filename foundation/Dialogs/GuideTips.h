#pragma once

#include "Dialog.h"

// A hint at the left edge of the screen, for the tutorial, which has no steps yet. For a moment after opening, a tap
// doesn't close the hint.
class GuideTips : public Dialog {
public:
    struct Args {
        struct {
            std::string text;
            FIELDS(text);
        } stepInfo;
        FIELDS(stepInfo);
    };
    explicit GuideTips(Args args) : m_args(std::move(args)) { fileName = "Common/NodeUI/GuideTips"; }

protected:
    void initNode() override;
    void onTouchMask(const Touch&) override {
        if (m_canClose) close();
    }

private:
    Args m_args;
    bool m_canClose = false;
};
