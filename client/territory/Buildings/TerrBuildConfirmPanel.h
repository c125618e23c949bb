#pragma once

#include "Buildings/TerrBuild.h"
#include "Dialog.h"
#include "Vip/VipManager.h"

// The questions about build queues (建筑队列): finish an upgrade immediately for diamonds, open another queue, or speed
// up an upgrade because all queues are full.
class TerrBuildConfirmPanel : public Dialog, public TerrUpgradeObserver, public VipObserver {
public:
    struct Args {
        TerrAccelerateMode mode = TerrAccelerateMode::kImmFinish;
        int buildId = 0;  // 0: the question isn't about a certain building
        std::function<void(TerrAccelerateSkipMode)> okHandler;
        std::function<void()> cancelHandler;
    };
    explicit TerrBuildConfirmPanel(Args args);
    void onEnter() override;
    void updateTime(int64_t leftTime) override;
    void onGetVipInfo() override;

protected:
    void initNode() override;

private:
    void refreshTime();
    void refreshVip();
    void confirm();

    Args m_args;
    TerrBuild* m_build = nullptr;
    Node* m_panel = nullptr;  // the part of the layout for `mode`
    int64_t m_price = 0;
};
