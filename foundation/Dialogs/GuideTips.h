#pragma once

#include "Dialog.h"

// A hint of the tutorial in a bubble at the left edge. It can't be tapped away at once.
class GuideTips : public Dialog {
public:
    struct Args {
        std::string text;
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
void from_json(const nlohmann::json& json, GuideTips::Args& args);
