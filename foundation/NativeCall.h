#pragma once

#include <string>

#include "EventDispatcher.h"

// Calls from the system of a phone to the game: its network connection, the publisher's sign-in and payment, and the
// push service. Desktops make no such calls. A call from another thread than the game's must use Application::post().
enum class NetCode {
    kNormalConnect = 0,  // a message of the server has arrived
    kSocketInvalid = 1,
    kConnectFailed = 2,
    kConnectSecceed = 3,
    kSdkLoginSecceed = 1001,
    kSdkLoginFalied = 1002,
    kSdkLogout = 1003,
    kSdkPaymentSecceed = 1004,
    kSdkPaymentFailed = 1005,
    kJpushRegist = 1008,
};

inline constexpr Event<std::string> sdk_login_secceed{"sdk_login_secceed"};  // the result of the sign-in, as JSON
inline constexpr Event<> sdk_login_failed{"sdk_login_failed"};
inline constexpr Event<> sdk_logout{"sdk_logout"};
// The code of the product; empty if the publisher's plug-in reports the result.
inline constexpr Event<std::string> sdk_payment_secceed{"sdk_payment_secceed"};
inline constexpr Event<std::string> sdk_payment_failed{"sdk_payment_failed"};
inline constexpr Event<std::string> jpush_regist{"jpush_regist"};  // the device's id for push messages

namespace NativeCall {
// `value` is never logged, because it can contain a sign-in token. Only for kNormalConnect: `command` is the number of
// the received message, and `value` is its content.
void onNativeCall(NetCode id, const std::string& value = {}, int command = 0);
// Asks the player to confirm a payment, and reports the answer as the result of the payment. The game itself doesn't
// use this function.
void pay(const std::string& payCode, const std::string& price);
}  // namespace NativeCall
