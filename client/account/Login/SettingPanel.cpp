/*
 * Connects the settings dialog to the saved settings, the audio and the account, and the redeem
 * dialog to GamePlayer. Each switch draws its state from GameSetting and writes it back on a tap.
 * RedeemUI sends the code and closes when its observer callback reports the submission.
 */
#include "Login/SettingPanel.h"

#include "GameSetting.h"
#include "Login/LoginManager.h"
#include "Setting.h"
#include "Util/NodeUtil.h"
#include "Util/Text.h"
#include "platform/Audio.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(SettingPanel, "Player.SettingPanel");
REGISTER_DIALOG(RedeemUI, "Player.RedeemUI");

void SettingPanel::initNode() {
    addSwitch("selectbg", "select1", "isOpenMusic", Audio::setMusicEnabled);
    addSwitch("selectbg2", "select2", "isOpenSound", Audio::setEffectsEnabled);
    // Audit versions hide the way to the redeem dialog together with its text.
    if (isAuditVersion()) hideNodeList(*m_csNode, {"Redeem", "text5"});
    const int64_t id = GamePlayer::instance().getPlayerID();
    need<Label>("usenumber").setString(id > 0 ? std::to_string(id) : "");
    const auto server = LoginManager::instance().getLoginServer();
    need<Label>("area").setString(server ? server->getName() : "");
    need("charge").onTap([] { LoginManager::instance().switchAccount(); });
    need("Redeem").onTap([] { g_scene->openDialog<RedeemUI>(); });
}

void SettingPanel::addSwitch(const std::string& card, const std::string& tick, const std::string& key,
                             void (*apply)(bool)) {
    Node& node = need(card);
    // Keeps a reference to the node, whose own tap handler uses it, but a copy of `tick`, since
    // taps come after addSwitch has returned.
    const auto show = [&node, tick](bool isOn) {
        node.need(tick).setVisible(isOn);
        node.need("on").setVisible(isOn);
        node.need("off").setVisible(!isOn);
        node.need<Label>("caption").setColorId(isOn ? "A0" : "Gray");
    };
    show(GameSetting::instance().getFlag(key));
    node.onTap([show, key, apply] {
        GameSetting& settings = GameSetting::instance();
        // Reads the flag at the time of the tap, so the switch inverts the current value and not
        // the one from opening.
        const bool isOn = !settings.getFlag(key);
        show(isOn);
        apply(isOn);
        settings.set(key, isOn);
        settings.save();
    });
}

void RedeemUI::initNode() {
    const auto submit = [this] {
        const std::string code = need<TextInput>("name").getString();
        // The player may have copied spaces together with the code.
        GamePlayer::instance().onSubmitCodeRequest(std::string(Text::trim(code)));
    };
    need("save").onTap(submit);
    need<TextInput>("name").setReturnHandler(submit);
    // Without this, onCodeSubmit wouldn't be called and the dialog would stay open.
    observe(GamePlayer::instance());
}
