#pragma once

#include "Dialog.h"

// Shows a long text, such as the announcement of the login server (公告).
class SystemAnnouncePanel : public Dialog {
public:
    struct Args {
        std::string text;  // can contain colour tags
        std::string title;
        FIELDS(text);
    };
    explicit SystemAnnouncePanel(Args args) : m_args(std::move(args)) { fileName = "Common/NodeUI/SystemPopup"; }

protected:
    void initNode() override;
    Args m_args;
};

// Shows the user agreement (type 1) or the privacy terms (any other type).
class SystemTips : public SystemAnnouncePanel {
public:
    struct Args {
        int type = 1;
        FIELDS(type);
    };
    explicit SystemTips(Args args);
};
