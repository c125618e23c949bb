#pragma once

#include "Dialog.h"

// Tells the player that the connection is lost or that the account signed in on another device. Its only button
// restarts the client (重新登录).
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
