#pragma once

#include "Buildings/TerrBuildManager.h"
#include "Dialog.h"

// Rents a build queue (建筑队列) for one day or seven days.
class TerrBuildQueueUnlockPanel : public Dialog, public TerrBuildObserver {
public:
    struct Args {
        int queueId = 2;
    };
    explicit TerrBuildQueueUnlockPanel(Args args) : m_index(args.queueId) {
        fileName = "MenuScene/NodeUI/Building5";
        isQuickExit = true;
    }
    void onBuildQueueBuy() override { close(); }

protected:
    void initNode() override;

private:
    int m_index;
};
