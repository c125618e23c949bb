#pragma once

#include "Dialog.h"
#include "Player/GamePlayer.h"

// The settings (设置): music, sound effects, redeem code and change of account. It also shows the player's id and
// server.
class SettingPanel : public Dialog {
public:
    SettingPanel() { fileName = "MenuScene/NodeUI/Stting"; }

protected:
    void initNode() override;

private:
    // Prepares the switch for a setting. A tap applies and saves the new value immediately.
    void addSwitch(const std::string& card, const std::string& tick, const std::string& key, void (*apply)(bool));
};

// The dialog in which the player redeems a code (兑换码) for rewards.
class RedeemUI : public Dialog, public PlayerObserver {
public:
    RedeemUI() { fileName = "MenuScene/NodeUI/RedeemCode"; }
    void onCodeSubmit() override { close(); }

protected:
    void initNode() override;
};
