#pragma once

#include "Dialog.h"
#include "Login/LoginManager.h"

// Signs in where no publisher does: on desktops and simulators.
class LoginUI : public Dialog, public LoginObserver {
public:
    LoginUI();
    void onEnter() override;
    void login();

    void onConnectLoginServer(bool) override { m_isLogining = false; }
    void onConnectLost() override { m_isLogining = false; }
    void onLoginLoginServer(int errorCode) override;

protected:
    void initNode() override;

private:
    bool m_isLogining = false;
};
