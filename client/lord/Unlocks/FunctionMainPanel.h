#pragma once

#include "Dialog.h"
#include "Player/GamePlayer.h"
#include "Unlocks/FunctionNoticeManager.h"

// The way to more power: how the strongest heroes become stronger, and which features open when.
class FunctionMainPanel : public Dialog, public PlayerObserver, public FunctionNoticeObserver {
public:
    struct Args {
        int tab = 1;
        int notice = 0;  // the feature whose reward is asked for: it comes first
        FIELDS(tab, notice);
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
