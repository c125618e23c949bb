#pragma once

#include "BossHall/PrincipalBossManager.h"
#include "LegionBoss/BossEmbattlePanel.h"
#include "Rewards/RewardBoxesPanel.h"
#include "Standings/WarStandingsPanel.h"

// The dialogs that PrincipalBossPanel opens.

// The dialog in which the player chooses the line-up against a boss. The line-up is empty at first.
class PrincipalBossEmbattlePanel : public BossEmbattlePanel {
public:
    using BossEmbattlePanel::BossEmbattlePanel;

protected:
    LineUp getHeroSource() const override { return {}; }
    void initBaseInfo() override;
};

// The ranking of the damage to a national boss.
class PrincipalBossRankPanel : public WarStandingsPanel, public PrincipalBossObserver {
public:
    struct Args {
        int id = 1;
        FIELDS(id);
    };
    explicit PrincipalBossRankPanel(Args args);
    void onGetBossRankInfo() override { refresh(); }

protected:
    void initNode() override;
    std::vector<WarStanding> getRankData() const override;
    WarStanding getMyRank() const override;

private:
    const Args m_args;
};

// The reward boxes for challenges of national bosses (次数奖励).
class PrincipalRewardPanel : public RewardBoxesPanel, public PrincipalBossObserver {
public:
    struct Args {};
    explicit PrincipalRewardPanel(Args = {}) {}
    void onReceiveWholeBossBox() override { onGetTurnBox(); }
    void onGetSelfWholeBossInfo() override { onGetTurnBox(); }
    void onGetTurnBox() override;

protected:
    void initNode() override;
    void addManager() override { observe(PrincipalBossManager::instance()); }
    std::vector<RewardBox> getBoxes() const override { return PrincipalBossManager::instance().getBoxList(); }
    std::shared_ptr<RewardBoxView> createItemView(const RewardBox& box) override;
};

// The dialog in which the player buys crusade orders (购买讨伐令). The price rises with the number of orders that he
// has bought today.
class ItemBuyPanel : public Dialog {
public:
    struct Args {
        int itemId = 306, costId = 102;
        FIELDS(itemId, costId);
    };
    explicit ItemBuyPanel(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/ItemBuy"; }

protected:
    void initNode() override;

private:
    static int64_t priceOf(int64_t count);
    const Args m_args;
};
