#pragma once

#include <string>

#include "EventDispatcher.h"

// What a phone's system tells the game (on the desktop nobody calls it): its socket, the publisher's sign-in and
// payment, the push service.
enum class NetCode {
    kNormalConnect = 0,  // a server message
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

inline constexpr Event<std::string> sdk_login_secceed{"sdk_login_secceed"};  // the sign-in result as JSON
inline constexpr Event<> sdk_login_failed{"sdk_login_failed"};
inline constexpr Event<> sdk_logout{"sdk_logout"};
inline constexpr Event<std::string> sdk_payment_secceed{"sdk_payment_secceed"};  // the payment
inline constexpr Event<std::string> sdk_payment_failed{"sdk_payment_failed"};
inline constexpr Event<std::string> jpush_regist{"jpush_regist"};  // the device's id

namespace NativeCall {
// `value` is never logged: it may hold a sign-in token. `command` comes with server messages.
void onNativeCall(NetCode id, const std::string& value = {}, int command = 0);
// A desktop has no shop: it asks the player and reports the answer as a payment.
void pay(const std::string& payCode, const std::string& price);
}  // namespace NativeCall
