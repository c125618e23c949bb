#pragma once

#include "Dialog.h"
#include "Login/LoginManager.h"
#include "platform/Application.h"

// The login dialog (登录) on platforms without the publisher's plug-in, such as desktops. With ./play --debug, it also
// has inputs for the game and the channel.
class LoginUI : public Dialog, public LoginObserver, public ApplicationListener {
public:
    LoginUI();
    void onEnter() override;
    void onExit() override;
    void login();

    void onConnectLoginServer(bool) override { m_isLogining = false; }
    void onConnectLost() override { m_isLogining = false; }
    void onLoginLoginServer(int errorCode) override;
    void onKeyDown(const std::string& key) override;

protected:
    void initNode() override;

private:
    bool m_isLogining = false;
};
