/*
 * Lets the player choose an account name and a password, checks them locally and sends valid input
 * to LoginManager. The reply arrives through the observer registered in initNode().
 */
#include "Login/RegisterUI.h"

#include "platform/Clock.h"
#include "platform/Widgets.h"
#include "shared/account/AccountText.h"

REGISTER_DIALOG(RegisterUI, "Login.RegisterUI");

// The checks stop at the first fault: the name, then the repetition, then the password's own
// rules.
std::string RegisterUI::findFault(const std::string& name, const std::string& password, const std::string& repeated) {
    const std::string wrong = AccountText::findNameFault(name);
    if (!wrong.empty()) return wrong;
    return password == repeated ? AccountText::findPasswordFault(password) : "passwordNotEqual";
}

void RegisterUI::initNode() {
    auto& account = need<TextInput>("account");
    // Proposes a name made from the clock, which the player can overwrite.
    account.setString(std::to_string(Clock::now() / 1000));
    const auto submit = [this, &account] {
        const std::string password = need<TextInput>("password1").getString();
        const std::string fault = findFault(account.getString(), password, need<TextInput>("password2").getString());
        if (!fault.empty()) return g_scene->handleErrorCode(fault);
        LoginManager::instance().onRegisterAccountRequest(account.getString(), password);
    };
    need("submitBtn").onTap(submit);
    for (const char* input : {"account", "password1", "password2"}) need<TextInput>(input).setReturnHandler(submit);
    observe(LoginManager::instance());
}

void RegisterUI::onRegisterAccount(int errorCode) {
    // After an error, the dialog stays open with the input intact.
    if (errorCode == 0) close();
}
