#pragma once

#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Login/LoginManager.h"
#include "Player/GamePlayer.h"
#include "Sdk/SdkPlugin.h"
#include "proto/Login.names.h"
#include "proto/Player.names.h"

inline constexpr Event<int> ios_keyboard_show{"ios_keyboard_show"};  // the height of the keyboard
inline constexpr Event<> ios_keyboard_hide{"ios_keyboard_hide"};

// The reports about a role that the publisher receives. kGoldChanged and kNoviceProcess are never sent.
enum class SDKPlayerInfoKey {
    kCreateRole,
    kEnterServer,
    kLevelUp,
    kGoldChanged,
    kNoviceProcess
};

// The connection between the game and the publisher's plug-in. All other code uses this class instead of the plug-in.
// On desktops there is no plug-in: LoginUI signs the player in, and a chat command for developers replaces the payment.
class SdkManager : public Listener, public Singleton<SdkManager> {
public:
    SdkManager();
    // Replaces the plug-in. Tests install one of their own.
    void setPlugin(std::unique_ptr<SdkPlugin> plugin);

    bool isLogin() const { return m_sdkIsLogin; }
    void login();
    void loginOut();
    void exit();
    void warm(const std::string& text, std::function<void()> handler);
    const std::string& getLocalIp() const { return m_sdkInfo.ip; }

    void submitPlayerInfo(SDKPlayerInfoKey kind);
    void chatMonitor(const nlohmann::json& record);
    // Buys a product of ShopConfig; the player is asked first. On desktops, a command of the development server
    // delivers the product, see server/account/Recharge.cpp.
    void onApplyBillIDRequest(int itemId);
    void onPushJPushIDToServerRequest();

private:
    void onSdkLoginSecceedNotify(const std::string& signInJson);
    void onSdkLogoutNotify(bool loggedOut);
    void onPlayerAttrChangedNotify(const PlayerAttrChange& change);
    void onApplyBillIDReply(const msg::msgs10211& reply);
    void onPushJPushIDToServerReply(const msg::msgs10007& reply);
    nlohmann::json roleRecord() const;

    std::unique_ptr<SdkPlugin> m_plugin;
    LoginInfo m_sdkInfo;  // from the last sign-in to the publisher; empty before
    bool m_sdkIsLogin = false;
};
