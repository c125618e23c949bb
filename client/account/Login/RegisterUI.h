#pragma once

#include "Dialog.h"
#include "Login/LoginManager.h"

// A new account on the login server, for developers.
class RegisterUI : public Dialog, public LoginObserver {
public:
    RegisterUI() { fileName = "LoginScene/NodeUI/RegisterUI"; }
    void onRegisterAccount(int errorCode) override;

    // The key of the text that says what is wrong; "" when both are fine.
    static std::string findFault(const std::string& name, const std::string& password, const std::string& repeated);

protected:
    void initNode() override;
};
