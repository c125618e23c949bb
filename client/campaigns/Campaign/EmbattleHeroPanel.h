#pragma once

#include "Campaign/GameStageManager.h"
#include "LineUp/FormationPanel.h"

// The line-up (出战阵容) for the campaign. Changes are saved immediately, unless the stage has no challenges left
// today. The button 出战 starts the fight for the stage.
class EmbattleHeroPanel : public FormationPanel, public GameStageObserver {
public:
    struct Args {
        int stageId = 1;  // a stage of the current campaign, see GameStageManager::getStageType()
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
