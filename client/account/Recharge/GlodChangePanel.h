#pragma once

#include "Dialog.h"
#include "Recharge/SystemManager.h"
#include "Vip/VipManager.h"

// Diamonds for gold, at a price that rises with the day's exchanges.
class GlodChangePanel : public Dialog, public SystemObserver, public VipObserver {
public:
    GlodChangePanel() { fileName = "MenuScene/NodeUI/GoldExchangeMain"; }
    void onGetGlodChangeInfo() override { refresh(); }
    void onUseGlodChange(const msg::msgs11314& reply) override;
    void onVipActivated(int) override { refresh(); }

protected:
    void initNode() override;

private:
    // One exchange as the server reports it.
    struct Result {
        int diamonds = 0, gold = 0, factor = 1;  // above 1: a lucky one
    };
    int getLeftTimes() const;  // today
    void refresh();
    void exchangeMany();
    void play(const Result& result);
    void showFactor(int factor);
    void showRecords();
    void addRecord(const Result& result);

    const int m_gain = SystemManager::instance().getCurCoinHilt();  // of one exchange
};
