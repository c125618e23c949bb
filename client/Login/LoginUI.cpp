/*
 * Takes account and password, starts the login through LoginManager and closes once the server has
 * accepted it. initNode() fills in the stored account, login() gathers the fields, and the answer
 * comes back to onLoginLoginServer(). m_isLogining spans the time between the two, so further taps
 * on the button send nothing.
 */
#include "Login/LoginUI.h"

#include "Login/RegisterUI.h"
#include "Sdk/SdkManager.h"
#include "Setting.h"
#include "platform/Device.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(LoginUI, "Login.LoginUI");

namespace {
constexpr const char* kDeveloperAddress = "127.0.0.1";
}

LoginUI::LoginUI() { fileName = "LoginScene/NodeUI/LoginUI"; }

void LoginUI::initNode() {
    const LoginManager::Account account = LoginManager::instance().getUserAccount();
    m_csNode->need<TextInput>("account").setString(account.username);
    m_csNode->need<TextInput>("password").setString(account.password);
    m_csNode->need("login").onTap([this] { login(); });
    m_csNode->need("register").onTap([] { g_scene->openDialog<RegisterUI>(); });
    m_csNode->need("close").onTap([this] {
        // Before the account is signed in there is nothing behind this dialog.
        if (LoginManager::instance().isHasLoginLoginServer() || SdkManager::instance().isLogin()) close();
    });
}

void LoginUI::onEnter() { observe(LoginManager::instance()); }

void LoginUI::login() {
    if (m_isLogining) return;
    const auto typed = [this](const char* input) { return m_csNode->need<TextInput>(input).getString(); };
    LoginInfo info{.sdkuid = typed("account"),
                   .gameId = typed("channel"),
                   .loginChannel = typed("login_channel"),
                   .password = typed("password"),
                   .type = "0",
                   .mac = Device::call("getMacAddress").value_or(""),
                   .ip = kDeveloperAddress,
                   .ver = "1.0"};
    // On desktop, a set innerUsed makes one login use the configured channel ids in place of the
    // typed ones. The exchange clears it, so the next attempt takes what was typed; on other
    // platforms the && leaves it untouched.
    if (g_setting.platform == Platform::Desktop && std::exchange(g_setting.innerUsed, false)) {
        info.gameId = g_serverConfig.gameId;
        info.loginChannel = g_serverConfig.channelId;
    }
    // Set before the request, since an answer within the call would clear it; set afterwards, it
    // would block later taps. Beyond the login server stage it stays false.
    m_isLogining = LoginManager::instance().getState() <= LoginState::kLoginingLoginServer;
    LoginManager::instance().onLoginLoginServerRequest(info);
}

void LoginUI::onLoginLoginServer(int errorCode) {
    m_isLogining = false;
    // After an error the dialog stays open with its fields, ready for another try.
    if (errorCode == 0) close();
}
