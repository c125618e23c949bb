#pragma once

#include "CrossServerBoss/CrossServerBossManager.h"
#include "LegionBoss/BossEmbattlePanel.h"
#include "LineUp/TeamsPanel.h"
#include "WarWeek/WarRulePanel.h"

// What the panel of the boss across servers opens.

// Up to ten teams of six.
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
    void onSave() override { saveTroops(getTroops()); }  // it stays open
    void saveTroops(const TroopList& troops) override;
    void refresh() override;

private:
    std::pair<int, size_t> m_last;  // the team that was filled last, and its heroes
};

// The teams once more before they go; the morale of each can be raised.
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
    int64_t getPrice() const;  // of all that is raised
    void fight();

    const TroopList m_teams;
    std::vector<bool> m_isRaised;
};

// What the places in the ranking pay.
class CrossServerBossRewardPanel : public WarRulePanel {
public:
    explicit CrossServerBossRewardPanel(Args = {}) {}

protected:
    void initNode() override;
};

// One team alone against him.
class BossCrossEmbattlePanel : public BossEmbattlePanel {
public:
    using BossEmbattlePanel::BossEmbattlePanel;

protected:
    LineUp getHeroSource() const override { return {}; }
    void initBaseInfo() override;
};
