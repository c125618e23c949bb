#pragma once

#include "Campaign/GameStageManager.h"
#include "LineUp/FormationPanel.h"

// The campaign's line-up: every change is saved at once, and the battle button begins the fight for a stage.
class EmbattleHeroPanel : public FormationPanel, public GameStageObserver {
public:
    struct Args {
        int stageId = 1;  // of the campaign that the player is in
        FIELDS(stageId);
    };
    explicit EmbattleHeroPanel(Args args) : m_args(args) {}
    void onEmbattleHeros() override;

protected:
    void initListener() override { observe(GameStageManager::instance()); }
    LineUp getHeroSource() const override { return GameStageManager::instance().getEmbattleHero(); }
    void initBaseInfo() override;
    void onChange() override;
    std::string getRefusal() const override;
    void onConfirm() override;

private:
    const GameStage* getStage() const;
    std::string getTriesRefusal() const;

    const Args m_args;
    bool m_fightsAfterSave = false;
};
