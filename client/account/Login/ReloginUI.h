#pragma once

#include "Dialog.h"

// The connection is lost, or the account signed in elsewhere. The only way on is a new start.
class ReloginUI : public Dialog {
public:
    ReloginUI() {
        fileName = "LoginScene/NodeUI/ReLoginUI";
        isAboveAll = stays = true;
    }
    void setToConnectLost();

protected:
    void initNode() override;
};
