#include "Login/LoginUI.h"

#include "Login/RegisterUI.h"
#include "Login/ResourceUpdate.h"
#include "Sdk/SdkManager.h"
#include "Setting.h"
#include "platform/Application.h"
#include "platform/Device.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(LoginUI, "Login.LoginUI");

namespace {
constexpr const char* kDeveloperAddress = "127.0.0.1";
}

LoginUI::LoginUI() { fileName = "LoginScene/NodeUI/LoginUI"; }

void LoginUI::initNode() {
    const LoginManager::Account account = LoginManager::instance().getUserAccount();
    need<TextInput>("account").setString(account.username);
    need<TextInput>("password").setString(account.password);
    // Without a password store, only the password is missing. The dialog would otherwise select the account, and the
    // player would type his password where everybody can read it.
    if (!account.username.empty() && account.password.empty() && !Device::hasScreenKeyboard())
        setTimer(ClickGuard::kPause, [this] { need<TextInput>("password").focus(); });
    if (g_setting.isDebug) {
        constexpr float kHeight = 360;  // with the inputs for the game and the channel
        need("channel").getParent()->setVisible(true);
        m_csNode->setContentSize({m_csNode->getContentSize().width, kHeight});
    }
    // A new player should register. In debug mode, the dialog contains the developer's account until then.
    const bool isNew = account.username == (g_setting.isDebug ? g_setting.developerAccount : "");
    need<Button>(isNew ? "register" : "login").setKind(Button::Kind::Primary);
    for (const char* input : {"account", "password", "channel", "login_channel"})
        need<TextInput>(input).setReturnHandler([this] { login(); });
    need("login").onTap([this] { login(); });
    need("register").onTap([] { g_scene->openDialog<RegisterUI>(); });
    need("close").onTap([this] { close(); });
    // The dialog can be closed only when the player has already signed in.
    need("close").setVisible(LoginManager::instance().isHasLoginLoginServer() || SdkManager::instance().isLogin());
}

void LoginUI::onEnter() {
    observe(LoginManager::instance());
    Application::instance().addListener(*this);
}

void LoginUI::onExit() {
    Application::instance().removeListener(*this);
    Dialog::onExit();
}

void LoginUI::onKeyDown(const std::string& key) {
    // If an input has the focus, it handles the paste itself.
    if (key == "Ctrl+V" && !Application::instance().input().focus())
        need<TextInput>("account").setString(Device::getClipboard());
}

void LoginUI::login() {
    constexpr float kPatience = 15;
    if (m_isLogining) return;
    const auto typed = [this](const char* input) { return need<TextInput>(input).getString(); };
    const auto resources = ResourceUpdate::resourceVersion();
    std::string version = std::to_string(resources.main);
    if (g_setting.platform == Platform::Desktop) version += "." + std::to_string(resources.sub);
    LoginInfo info{.sdkuid = typed("account"),
                   .gameId = typed("channel"),
                   .loginChannel = typed("login_channel"),
                   .password = typed("password"),
                   .mac = Device::call("getMacAddress").value_or(""),
                   .ip = kDeveloperAddress,
                   .ver = version};
    if (g_setting.platform == Platform::Desktop && std::exchange(g_setting.innerUsed, false)) {
        info.gameId = g_serverConfig.gameId;
        info.loginChannel = g_serverConfig.channelId;
    }
    m_isLogining = LoginManager::instance().getState() <= LoginState::kLoginingLoginServer;
    LoginManager::instance().onLoginLoginServerRequest(info);
    // If the server doesn't reply, the button works again after this time.
    setTimer(kPatience, [this] { m_isLogining = false; }, "patience");
}

void LoginUI::onLoginLoginServer(int errorCode) {
    m_isLogining = false;
    if (errorCode == 0) close();
}
