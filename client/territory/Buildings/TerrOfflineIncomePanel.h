#pragma once

#include "Buildings/TerrBuildManager.h"
#include "Dialog.h"

// Shows the income of the territory while the player was away (离线收益). The only button collects the income and
// closes the dialog.
class TerrOfflineIncomePanel : public Dialog, public TerrBuildObserver {
public:
    struct Args {
        TerrOfflineIncome income;
        std::function<void()> pickUpHandler;
    };
    explicit TerrOfflineIncomePanel(Args args);
    void onBuyOfflineTimeLimit(int times) override;

protected:
    void initNode() override;

private:
    void refreshTime();
    Args m_args;
};
