#pragma once

#include "Dialog.h"

// A long text to be read, with one button.
class SystemAnnouncePanel : public Dialog {
public:
    struct Args {
        std::string text;  // with colour tags
        std::string title;
        FIELDS(text);
    };
    explicit SystemAnnouncePanel(Args args) : m_args(std::move(args)) { fileName = "Common/NodeUI/SystemPopup"; }

protected:
    void initNode() override;
    Args m_args;
};

// What the player must accept: 1 the user agreement, else the privacy terms.
class SystemTips : public SystemAnnouncePanel {
public:
    struct Args {
        int type = 1;
        FIELDS(type);
    };
    explicit SystemTips(Args args);
};
