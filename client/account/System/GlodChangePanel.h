#pragma once

#include "Dialog.h"
#include "System/SystemManager.h"

// Diamonds for gold, at a price that rises with the day's exchanges.
class GlodChangePanel : public Dialog, public SystemObserver {
public:
    GlodChangePanel() { fileName = "MenuScene/NodeUI/GoldExchangeMain"; }
    void onGetGlodChangeInfo() override { refresh(); }
    void onUseGlodChange(const msg::msgs11314& reply) override;

protected:
    void initNode() override;

private:
    void refresh();
};
