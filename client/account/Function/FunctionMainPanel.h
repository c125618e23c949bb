#pragma once

#include "Dialog.h"
#include "Function/FunctionNoticeManager.h"
#include "Player/GamePlayer.h"

// The way to more power: how the strongest heroes become stronger, and which features open when.
class FunctionMainPanel : public Dialog, public PlayerObserver, public FunctionNoticeObserver {
public:
    struct Args {
        int tab = 1;
    };
    explicit FunctionMainPanel(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/FunctionMain"; }
    void onPlayerLevelChanged(int) override { refreshNotices(); }
    void onGetFunctionReward(int) override { refreshNotices(); }

protected:
    void initNode() override;

private:
    void refreshNotices();

    const Args m_args;
};
void from_json(const nlohmann::json& json, FunctionMainPanel::Args& args);
