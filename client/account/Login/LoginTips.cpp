#include "Login/LoginTips.h"

#include <nlohmann/json.hpp>

#include "platform/Device.h"
#include "platform/Label.h"

REGISTER_DIALOG(LoginTips, "Login.LoginTips");
REGISTER_DIALOG(TouristAccountTips, "Login.TouristAccountTips");

void from_json(const nlohmann::json& json, LoginTips::Args& args) { args.content = json.value("content", ""); }
void from_json(const nlohmann::json& json, TouristAccountTips::Args& args) {
    args.username = json.value("username", "");
}

LoginTips::LoginTips(Args args) : m_args(std::move(args)) {
    fileName = "LoginScene/NodeUI/Tips";
    isQuickExit = true;
}

void LoginTips::initNode() { need<Label>("tips1").setString(m_args.content); }

TouristAccountTips::TouristAccountTips(Args args) : m_args(std::move(args)) {
    fileName = "LoginScene/NodeUI/TouristAccountTips";
}

void TouristAccountTips::initNode() {
    auto& account = need<Label>("account");
    account.setString(m_args.username);
    const float width = account.getContentSize().width, middle = m_csNode->getContentSize().width / 2;
    need("copy").setPositionX(middle + width / 2 + 40);
    need("fengexian").setScaleX(width / 38);
    need("copy").onTap([name = m_args.username] { Device::setClipboard(name); });
    need("button").onTap([this] { close(); });
}
