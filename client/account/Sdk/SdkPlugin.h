#pragma once

#include <functional>
#include <memory>
#include <string>

// The publisher's plug-in on phones. It signs the player in, handles payments and receives reports. Desktop builds have
// no plug-in.
//
// The plug-in must call the functions of `Events` and the handler of warm() on the game's thread, from which the game
// calls the plug-in. Another thread uses Application::post() for this:
//
//   Application::instance().post([this] { m_events.onPaySuccess(); });
//
// The destructor must end such threads.
class SdkPlugin {
public:
    struct Events {
        std::function<void(const std::string& signInJson)> onAuthSuccess;
        std::function<void()> onAuthFailure;
        std::function<void()> onPaySuccess, onPayFailure, onPayCancel;
        std::function<void(bool loggedOut)> onSwitchSuccess;
        std::function<void(int height)> onKeyboardChange;
    };

    virtual ~SdkPlugin() = default;
    virtual void setEvents(Events events) = 0;
    virtual void auth() = 0;
    virtual void logout() = 0;
    virtual void exit() = 0;
    virtual void warm(const std::string& text, std::function<void()> handler) = 0;
    virtual void setRoleInfo(const std::string& json, bool isCreateRole, bool isLevelUp) = 0;
    virtual void chatMonitor(const std::string& json) = 0;
    virtual void payBill(const std::string& orderJson, const std::string& roleJson) = 0;

    // Returns null, because this repository contains no plug-in.
    static std::unique_ptr<SdkPlugin> open();
};
