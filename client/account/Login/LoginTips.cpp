#include "Dialog.h"
#include "platform/Device.h"
#include "platform/Label.h"

// A dialog with a text (提示). A tap outside the dialog closes it. No screen opens this dialog.
class LoginTips : public Dialog {
public:
    struct Args {
        std::string content;
        FIELDS(content);
    };
    explicit LoginTips(Args args);

protected:
    void initNode() override;

private:
    Args m_args;
};

// Shows the name of a guest account (游客账号), with a button that copies the name. No screen opens this dialog.
class TouristAccountTips : public Dialog {
public:
    struct Args {
        std::string username;
        FIELDS(username);
    };
    explicit TouristAccountTips(Args args);

protected:
    void initNode() override;

private:
    Args m_args;
};
REGISTER_DIALOG(LoginTips, "Login.LoginTips");
REGISTER_DIALOG(TouristAccountTips, "Login.TouristAccountTips");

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
