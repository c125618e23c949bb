#pragma once

#include "Dialog.h"
#include "Player/GamePlayer.h"

// Who plays and where; music, sound effects, another account.
class SettingPanel : public Dialog {
public:
    SettingPanel() { fileName = "MenuScene/NodeUI/Stting"; }

protected:
    void initNode() override;

private:
    // A card with its tick, for a preference that takes effect and is saved at once.
    void addSwitch(const std::string& card, const std::string& tick, const std::string& key, void (*apply)(bool));
};

// Takes a code that somebody was given, for rewards.
class RedeemUI : public Dialog, public PlayerObserver {
public:
    RedeemUI() { fileName = "MenuScene/NodeUI/RedeemCode"; }
    void onCodeSubmit() override { close(); }

protected:
    void initNode() override;
};
