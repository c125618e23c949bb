#include "NativeCall.h"

#include "Net/Socket.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "platform/Log.h"

void NativeCall::onNativeCall(NetCode id, const std::string& value, int command) {
    logLine("-------onNativeCall------ " + std::to_string(static_cast<int>(id)) +
            (id == NetCode::kNormalConnect ? " " + std::to_string(command) : ""));
    EventDispatcher& bus = EventDispatcher::instance();
    Socket& socket = Socket::instance();
    switch (id) {
        case NetCode::kNormalConnect: return socket.handleCmd(command, value);
        case NetCode::kConnectSecceed: return socket.connectServerSecceed();
        case NetCode::kConnectFailed: return socket.connectFailed();
        case NetCode::kSocketInvalid: return socket.connectLost();
        case NetCode::kSdkPaymentSecceed: return bus.dispatcher(sdk_payment_secceed, value);
        case NetCode::kSdkPaymentFailed: return bus.dispatcher(sdk_payment_failed, value);
        case NetCode::kSdkLoginSecceed: return bus.dispatcher(sdk_login_secceed, value);
        case NetCode::kSdkLoginFalied: return bus.dispatcher(sdk_login_failed);
        case NetCode::kSdkLogout: return bus.dispatcher(sdk_logout);
        case NetCode::kJpushRegist: return bus.dispatcher(jpush_regist, value);
    }
}

void NativeCall::pay(const std::string& payCode, const std::string& price) {
    g_scene->openDialog<ConfirmPanel>(
        {.text = Serialize::format("System_pay_ask", price),
         .okHandler = [payCode] { onNativeCall(NetCode::kSdkPaymentSecceed, payCode); },
         .cancelHandler = [payCode] { onNativeCall(NetCode::kSdkPaymentFailed, payCode); },
         .title = Serialize::text("System_pay_title")});
}
