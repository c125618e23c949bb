#pragma once

#include "Dialog.h"
#include "Recharge/SystemManager.h"
#include "Vip/VipManager.h"

// The dialog in which the player exchanges diamonds for gold (钱庄强征). The price depends on how often he has already
// done this today; the first exchanges are free.
class GlodChangePanel : public Dialog, public SystemObserver, public VipObserver {
public:
    GlodChangePanel() { fileName = "MenuScene/NodeUI/GoldExchangeMain"; }
    void onGetGlodChangeInfo() override { refresh(); }
    void onUseGlodChange(const msg::msgs11314& reply) override;
    void onVipActivated(int) override { refresh(); }

protected:
    void initNode() override;

private:
    // The result of one exchange.
    struct Result {
        // `factor` is above 1 for a lucky exchange (暴击), which brings more gold.
        int diamonds = 0, gold = 0, factor = 1;
    };
    int getLeftTimes() const;  // exchanges that are left today
    void refresh();
    void exchangeMany();
    void play(const Result& result);
    void showFactor(int factor);
    void showRecords();
    void addRecord(const Result& result);

    const int m_gain = SystemManager::instance().getCurCoinHilt();  // gold from a normal exchange
};
