#pragma once

#include "CrossServerBoss/CrossServerBossManager.h"
#include "LegionBoss/BossEmbattlePanel.h"
#include "LineUp/TeamsPanel.h"
#include "WarWeek/WarRulePanel.h"

// The smaller dialogs of the cross-server boss. The main one is CrossServerBossPanel.

// The editor for the teams against the cross-server boss: up to ten teams with six heroes each.
class CrossServerBossArrayPanel : public TeamsPanel {
public:
    struct Args {};
    explicit CrossServerBossArrayPanel(Args = {})
        : TeamsPanel(Setup{.troops = static_cast<int>(CrossServerBossManager::kTeams), .title = "CrossBoss_array"}) {}

protected:
    void initNode() override;
    TroopList getTroopSource() const override;
    std::vector<Hero*> getHeroSource() const override;
    bool canSaveHere() const override { return true; }
    std::string getRefusal() const override { return CrossServerBossManager::getRefusal(getTroops()); }
    void onSave() override { saveTroops(getTroops()); }  // the dialog stays open
    void saveTroops(const TroopList& troops) override;
    void onLeave() override;
    void refresh() override;

private:
    std::pair<int, size_t> m_last;  // the last selected team, and how many heroes it had
};

// Shows the teams before the fight (出战队伍). The player can raise the morale of each team for diamonds.
class CrossServerBossDefensePanel : public Dialog {
public:
    struct Args {
        TroopList cardList;
        FIELDS(cardList);
    };
    explicit CrossServerBossDefensePanel(Args args);

protected:
    void initNode() override;

private:
    void refresh();
    void toggleMorale(size_t team);
    int64_t getPrice() const;  // total price in diamonds for raising the morale
    void fight();

    const TroopList m_teams;
    std::vector<bool> m_isRaised;
};

// The rewards for the places in the ranking (排行奖励).
class CrossServerBossRewardPanel : public WarRulePanel {
public:
    explicit CrossServerBossRewardPanel(Args = {}) {}

protected:
    void initNode() override;
};

// The line-up of a single team against the cross-server boss. No code opens this dialog.
class BossCrossEmbattlePanel : public BossEmbattlePanel {
public:
    using BossEmbattlePanel::BossEmbattlePanel;

protected:
    LineUp getHeroSource() const override { return {}; }
    void initBaseInfo() override;
};
