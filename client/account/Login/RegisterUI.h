#pragma once

#include "Dialog.h"
#include "Login/LoginManager.h"

// The dialog that registers a new account on the login server (注册账号). LoginUI opens it.
class RegisterUI : public Dialog, public LoginObserver {
public:
    RegisterUI() { fileName = "LoginScene/NodeUI/RegisterUI"; }
    void onRegisterAccount(int errorCode) override;

    // Returns the key of the text that says what is wrong with the input, or "" if the input is valid.
    static std::string findFault(const std::string& name, const std::string& password, const std::string& repeated);

protected:
    void initNode() override;
};
