#pragma once

#include "Dialog.h"
#include "Player/GamePlayer.h"
#include "Unlocks/FunctionNoticeManager.h"

// The dialog 战力. Its first tab shows how the strongest heroes can become stronger, its second tab which features are
// open and when the others open.
class FunctionMainPanel : public Dialog, public PlayerObserver, public FunctionNoticeObserver {
public:
    struct Args {
        int tab = 1;
        int notice = 0;  // id of a feature that is listed first if its reward can be taken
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
