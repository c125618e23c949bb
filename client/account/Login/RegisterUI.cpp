#include "Login/RegisterUI.h"

#include <algorithm>

#include "platform/Clock.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(RegisterUI, "Login.RegisterUI");

std::string RegisterUI::findFault(const std::string& name, const std::string& password, const std::string& repeated) {
    const auto isPlain = [](const std::string& text) {
        return std::ranges::all_of(text, [](unsigned char c) { return c < 128 && std::isalnum(c); });
    };
    if (name.empty()) return "userNameNil";
    if (name.size() < 2) return "userNameShort";
    if (name.size() > 15) return "userNameLong";
    if (!isPlain(name)) return "userInvalid";
    if (password != repeated) return "passwordNotEqual";
    if (password.empty()) return "passwordNil";
    if (password.size() < 6) return "passwordShort";
    if (password.size() > 20) return "passwordLong";
    return isPlain(password) ? "" : "passwordInvalid";
}

void RegisterUI::initNode() {
    auto& account = need<TextInput>("account");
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
    if (errorCode == 0) close();
}
