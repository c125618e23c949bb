#pragma once

#include "Buildings/TerrBuildManager.h"
#include "Dialog.h"

// What the territory yielded while the player was away. It closes only by collecting it.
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
