#pragma once

#include "Bag/DepotManager.h"
#include "Treasures/FabaoTabNode.h"

// The tab for refining a treasure (精炼). Each refining adds progress to the bar. When the bar is full, the treasure
// reaches the next degree.
class FabaoCultivateJingLianView : public FabaoTabNode, public FabaoObserver, public DepotObserver {
public:
    explicit FabaoCultivateJingLianView(CultivatePanel& panel)
        : FabaoTabNode(panel, "GameScene/NodeUI/TreasureRefine", "fabao_refine_help", 26) {}
    void onEnter() override;
    void itemUpdate(const RewardList&) override {
        if (isShown()) refresh();
    }
    void onFabaoRefineSuccessful(int64_t uid, int progress) override;

protected:
    void initNode() override;
    Figure setFabao(const Fabao& fabao) override;

private:
    void showProgress(const Fabao& fabao, int full);
    void askToBuy();
    bool checkStones(const RewardItem& stones);
    void refine();
    int64_t m_barUid = 0;
    int m_barDegree = 0;
};
