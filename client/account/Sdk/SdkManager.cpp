/*
 * Carries sign-ins, payments and reports between the game, its server and the publisher's plug-in.
 * Results of the plug-in come back as events: a sign-in fills m_sdkInfo and continues with
 * LoginManager, and a payment ends in a tip. A purchase first gets an order from the server, whose
 * reply starts the payment in the plug-in. m_plugin can be null, so each use is guarded, and some
 * calls then have a replacement while others do nothing. m_sdkInfo also serves later reports and
 * the push registration.
 */
#include "Sdk/SdkManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <nlohmann/json.hpp>

#include "Chat/ChatManager.h"
#include "Hero/HeroManager.h"
#include "Login/LoginUI.h"
#include "Metadatas/Table.h"
#include "NativeCall.h"
#include "Net/Socket.h"
#include "Questions/TerrCommonConfirmPanel.h"
#include "Recharge/SystemManager.h"
#include "Scene.h"
#include "Serialize.h"
#include "Setting.h"
#include "Unlocks/GuideManager.h"
#include "Util/Number.h"
#include "Util/Record.h"
#include "Vip/VipManager.h"
#include "platform/Application.h"
#include "platform/Device.h"
#include "platform/Files.h"
#include "platform/Renderer.h"
#include "proto/Login.pb.h"
#include "proto/Player.pb.h"
#include "shared/account/ShopConfig.h"
#include "shared/lord/PlayerAttr.h"

REGISTER_TABLE(ShopConfig);
REGISTER_TABLE(ExcessConfig);

using Json = nlohmann::json;

namespace {

std::string keyOf(SDKPlayerInfoKey kind) {
    // The order must match SDKPlayerInfoKey, whose value is the index. kLevelUp is 2 and gives
    // "levelUp", or "qm_levelUp" on servers that need the prefix.
    constexpr const char* kKeys[] = {"createRole", "enterServer", "levelUp", "goldChanged", "noviceProcess"};
    return (g_serverConfig.isSdkNeedPrefix ? "qm_" : "") + std::string(kKeys[static_cast<size_t>(kind)]);
}

std::string screenSize() {
    // Gives for example "1080X1920", or an empty text while there is no renderer.
    const Renderer* screen = Application::instance().renderer();
    return screen ? std::to_string(screen->width()) + "X" + std::to_string(screen->height()) : "";
}

// Removes leading zeros: "007" becomes "7". Returns "" if the text isn't a number.
std::string normalisedChannel(const std::string& text) {
    // The parameter is an unsigned char because std::isdigit() is undefined for negative values,
    // which the bytes of non-ASCII text can have as char.
    const bool isNumber = !text.empty() && std::ranges::all_of(text, [](unsigned char c) { return std::isdigit(c); });
    return isNumber ? std::to_string(std::atoll(text.c_str())) : "";
}

std::string loginChannelOf(const Json& json) {
    // "channel" takes precedence over "channelId"; without either the channel is "1". On Android
    // the subchannel is appended as text, not added: "12" with the subchannel "003" becomes "123".
    // A subchannel that isn't a number is dropped.
    const std::string main = Record::textOr(json, "channel", Record::textOr(json, "channelId"));
    if (main.empty()) return "1";
    return g_setting.platform == Platform::Android ? main + normalisedChannel(Record::textOr(json, "subchannelId"))
                                                   : main;
}

std::string questionFor(const ShopConfig& product, const std::string& price) {
    // If the product is the card of a level in the member state, the question is about a renewal
    // and returns before any bonus is mentioned.
    for (const int level : VipManager::instance().getMemberState()) {
        if (VipConfig::find(level)->product == product.id)
            return Serialize::format("Vip_renew", price, VipManager::getCardName(level));
    }
    // The bonus is computed when the question is built, so it reflects the purchases known at that
    // time. Without a bonus the brackets are left out too.
    const int64_t bonus = SystemManager::instance().getBonus(product);
    const std::string gift = bonus > 0 ? "（" + Serialize::format("System_RechargeMainUI_bonus", bonus) + "）" : "";
    return Serialize::format("System_pay_product", price, product.name + gift);
}

// On phones, the publisher's page asks before each payment. On desktops, this question replaces it.
void askToPay(int productId) {
    // An unknown id ends here without a dialog. The handler below keeps only the id, since it runs
    // after this function has returned; for product 12 it sends "recharge 12".
    const auto product = ShopConfig::find(productId);
    if (!product) return tellNotOpen("product " + std::to_string(productId));
    const std::string price = Number::formatFloat(product->price, 2);
    g_scene->openDialog<TerrCommonConfirmPanel>(
        {.richText = questionFor(*product, price),
         .okHandler = [productId] { ChatManager::instance().onSendGmRequest("recharge " + std::to_string(productId)); },
         .okBtnTxt = Serialize::format("System_pay_ok", price),
         .title = Serialize::text("System_pay_title")});
}

}  // namespace

std::unique_ptr<SdkPlugin> SdkPlugin::open() { return nullptr; }

SdkManager::SdkManager() {
    // With a null plug-in, setPlugin() returns early, and the listeners below are registered all
    // the same. They also serve events that don't come from a plug-in.
    setPlugin(SdkPlugin::open());
    listen(create_role, [this] { submitPlayerInfo(SDKPlayerInfoKey::kCreateRole); });
    listen(enter_game_server, [this] { submitPlayerInfo(SDKPlayerInfoKey::kEnterServer); });
    // isLogin() becomes true with this event, not already with the publisher's sdk_login_secceed.
    listen(login_login_server, [this] { m_sdkIsLogin = true; });
    listen(player_attr_changed, &SdkManager::onPlayerAttrChangedNotify);
    listen(sdk_login_secceed, &SdkManager::onSdkLoginSecceedNotify);
    listen(sdk_login_failed, [] { g_scene->showTips("login fail!"); });
    // This event carries no flag, so the account is switched with `false`. A plug-in passes its
    // own flag through onSwitchSuccess instead.
    listen(sdk_logout, [this] { onSdkLogoutNotify(false); });
    listen(sdk_payment_secceed, [] { g_scene->showTipByKey("充值成功"); });
    listen(sdk_payment_failed, [] { g_scene->showTipByKey("Login_payFailed"); });
    listenReply(&SdkManager::onApplyBillIDReply);
    listen(&SdkManager::onPushJPushIDToServerReply);
}

void SdkManager::setPlugin(std::unique_ptr<SdkPlugin> plugin) {
    // The previous plug-in is destroyed here, and its destructor has to end its threads.
    // Afterwards none of them can call the old callbacks.
    m_plugin = std::move(plugin);
    if (!m_plugin) return;
    // The results of the plug-in's sign-in and payment are sent as the same events as those of the phone's native
    // bridge (NativeCall.h).
    EventDispatcher& bus = EventDispatcher::instance();
    // The callbacks outlive this function. Capturing `bus` by reference is fine, because it refers
    // to the dispatcher's single instance and not to a local object; `this` is valid because the
    // manager owns the plug-in. A cancelled payment is sent as a failed one, so the player sees
    // the same tip for both.
    m_plugin->setEvents({
        .onAuthSuccess = [&bus](const std::string& json) { bus.dispatcher(sdk_login_secceed, json); },
        .onAuthFailure = [&bus] { bus.dispatcher(sdk_login_failed); },
        .onPaySuccess = [&bus] { bus.dispatcher(sdk_payment_secceed, ""); },
        .onPayFailure = [&bus] { bus.dispatcher(sdk_payment_failed, ""); },
        .onPayCancel = [&bus] { bus.dispatcher(sdk_payment_failed, ""); },
        .onSwitchSuccess = [this](bool loggedOut) { onSdkLogoutNotify(loggedOut); },
        .onKeyboardChange =
            [&bus](int height) {
                // A height of 0 or less counts as a hidden keyboard.
                if (height > 0)
                    bus.dispatcher(ios_keyboard_show, height);
                else
                    bus.dispatcher(ios_keyboard_hide);
            },
    });
}

// ---------------------------------------------------------------- signing in

void SdkManager::login() {
    // The plug-in's auth() returns no result; success or failure arrives later through the events
    // set in setPlugin().
    if (m_plugin)
        m_plugin->auth();
    else if (!g_scene->getDialog<LoginUI>())  // keeps the text that the player has typed
        g_scene->openDialog<LoginUI>();
}
void SdkManager::loginOut() {
    // Without a plug-in this does nothing; in particular, it doesn't switch the account.
    if (m_plugin) m_plugin->logout();
}
void SdkManager::exit() {
    if (m_plugin)
        m_plugin->exit();
    else
        Application::instance().quit();
}
void SdkManager::warm(const std::string& text, std::function<void()> handler) {
    // Without a plug-in the handler is never called, so callers can't rely on it to continue.
    if (m_plugin) m_plugin->warm(text, std::move(handler));
}

void SdkManager::onSdkLoginSecceedNotify(const std::string& signInJson) {
    const Json json = Files::parse(signInJson);
    // Text that doesn't yield a JSON object counts as a failed sign-in. It returns before
    // m_sdkInfo is touched, so the data of an earlier sign-in stays.
    if (!json.is_object()) {
        g_scene->showTips("login fail!");
        return;
    }
    const auto text = [&json](const char* key) { return Record::textOr(json, key); };
    // Replaces the whole record, so no value of a previous account survives. `type` is 1 on
    // Android, 2 on iOS and 0 elsewhere. std::atoi() turns a pfId that is missing or not a number
    // into 0.
    m_sdkInfo = {.sdkuid = text("uid"),
                 .gameId = Record::textOr(json, "gameId", "1"),
                 .loginChannel = loginChannelOf(json),
                 .token = text("token"),
                 .mac = text("mac"),
                 .agent = text("agent"),
                 .serial = text("serial"),
                 .imei = text("imei"),
                 .systemId = text("systemId"),
                 .systemInfo = text("systemInfo"),
                 .screen = screenSize(),
                 .ip = text("ip"),
                 .ver = text("ver"),
                 .city = text("city"),
                 .udid = text("udid"),
                 .useName = text("useName"),
                 .jpushId = text("jpushId"),
                 .type = g_setting.platform == Platform::Android ? 1
                         : g_setting.platform == Platform::Ios   ? 2
                                                                 : 0,
                 .pfId = std::atoi(text("pfId").c_str())};
    LoginManager::instance().onLoginLoginServerRequest(m_sdkInfo);
}

void SdkManager::onSdkLogoutNotify(bool loggedOut) { LoginManager::instance().switchAccount(loggedOut); }

// ---------------------------------------------------------------- reports

Json SdkManager::roleRecord() const {
    // Builds the record shared by reports and payments, with each value as text. `processId` joins
    // two numbers: entry 12 and unit 3 give "1203". `vip` is at least "1", and a power of 0 is
    // sent as "1". Without a chosen server its name and id are empty. `scene` stays empty here;
    // submitPlayerInfo() fills it in.
    const GamePlayer& player = GamePlayer::instance();
    const auto server = LoginManager::instance().getLoginServer();
    const GuideManager::Progress progress = GuideManager::instance().getProgress();
    const int vip = VipManager::instance().getMaxMemberLevel();
    return {{"roleId", std::to_string(player.getPlayerID())},
            {"roleName", player.getRoleName()},
            {"roleLevel", std::to_string(player.getLevel())},
            {"serverName", server ? server->getName() : ""},
            {"serverId", server ? std::to_string(server->getId()) : ""},
            {"processId", std::to_string(progress.entry * 100 + progress.unit)},
            {"balance", std::to_string(player.getGold())},
            {"currency", std::to_string(player.getDiamond())},
            {"vip", std::to_string(std::max(1, vip))},
            {"power", std::to_string(player.getPower() == 0 ? 1 : player.getPower())},
            {"roleTime", std::to_string(player.getRoleCreateTime())},
            {"scene", ""},
            {"userCode", m_sdkInfo.sdkuid},
            {"area", "无帮派"}};
}

void SdkManager::submitPlayerInfo(SDKPlayerInfoKey kind) {
    const GamePlayer& player = GamePlayer::instance();
    // Events can come before the role's data is complete. Such a report is dropped, not kept for
    // later.
    if (player.getPlayerID() <= 0 || player.getRoleName().empty() || player.getRoleCreateTime() <= 0) return;
    if (kind == SDKPlayerInfoKey::kNoviceProcess || (kind == SDKPlayerInfoKey::kEnterServer && player.getLevel() < 0))
        return;
    // Tested before the record is built, since nobody would receive it. On iOS no reports are
    // sent, even with a plug-in.
    if (!m_plugin || g_setting.platform == Platform::Ios) return;
    Json record = roleRecord();
    record["forcePower"] = std::to_string(HeroManager::instance().getStrongestPower());
    // Replaces the empty value from roleRecord(). The plug-in tells the kinds apart by this key
    // and the two flags below; for kEnterServer both flags are false.
    record["scene"] = keyOf(kind);
    m_plugin->setRoleInfo(record.dump(), kind == SDKPlayerInfoKey::kCreateRole, kind == SDKPlayerInfoKey::kLevelUp);
}

void SdkManager::onPlayerAttrChangedNotify(const PlayerAttrChange& change) {
    // Other attributes change without a report, although the record contains some of them, such as
    // gold and diamonds.
    if (change.attrId == PlayerAttr::level) submitPlayerInfo(SDKPlayerInfoKey::kLevelUp);
}

void SdkManager::chatMonitor(const Json& record) {
    if (m_plugin) m_plugin->chatMonitor(record.dump());
}

// ---------------------------------------------------------------- purchases

void SdkManager::onApplyBillIDRequest(int itemId) {
    // Without a plug-in no order is requested from the server; the question and its command take
    // the place of the whole exchange.
    if (!m_plugin) return askToPay(itemId);
    msg::msgc10211 request;
    request.set_item_id(itemId);
    // If the device gives no answer, "0" is used and the id is 0.
    request.set_pf_id(std::atoi(Device::call("getPfId").value_or("0").c_str()));
    Socket::instance().sendAndLock(request);
}

void SdkManager::onApplyBillIDReply(const msg::msgs10211& reply) {
    // An order can only be paid through a plug-in, so without one the reply is ignored.
    if (!m_plugin) return;
    const Json role = roleRecord();
    // `role` is const, and the const operator[] of nlohmann::json requires that the key exists.
    // The four keys read here must therefore stay in roleRecord().
    Json order{{"orderId", reply.order_id()}, {"pid", reply.product_id()},
               {"sign", reply.extra_info()},  {"roleId", role["roleId"]},
               {"name", role["roleName"]},    {"level", role["roleLevel"]},
               {"server", role["serverId"]},  {"itemCount", 1}};
    // The server sends the product id as text. If the table has no such product, the order is
    // still passed on, but without `price` and `subject`. A price of 6 becomes "6.00".
    if (const auto product = ShopConfig::find(std::atoi(reply.product_id().c_str()))) {
        // Always with a decimal point, independent of the system's language.
        order["price"] = fmt::format("{:.2f}", product->price);
        order["subject"] = product->name;
    }
    m_plugin->payBill(order.dump(), role.dump());
}

// ---------------------------------------------------------------- push notifications

void SdkManager::onPushJPushIDToServerRequest() {
    // Desktops have no push service to register with, so nothing is sent.
    if (isDesktop()) return;
    msg::msgc10007 request;
    // The id from the publisher's sign-in wins; the device is asked only if that one is empty. If
    // neither has one, an empty id is sent. So this should run after the sign-in has filled
    // m_sdkInfo.
    request.set_jpush_id(m_sdkInfo.jpushId.empty() ? Device::call("getJPushRegisterID").value_or("")
                                                   : m_sdkInfo.jpushId);
    request.set_role_id(GamePlayer::instance().getPlayerID());
    request.set_platform(g_setting.platform == Platform::Ios ? "ios" : "android");
    Socket::instance().send(request);
}

void SdkManager::onPushJPushIDToServerReply(const msg::msgs10007& reply) {
    // The device is bound to the player's id only after the server has accepted the registration;
    // on an error code nothing happens.
    if (reply.err_code() == 0) Device::call("bindAccount", std::to_string(GamePlayer::instance().getPlayerID()));
}
