#pragma once

#include "RiverTower/TowerEmbattleHeroPanel.h"

// One of the line-ups for a difficulty of a daily copy. A hero can be in only one of them. Every change is saved
// immediately.
class SingleStageEmbattleHeroPanel : public TowerEmbattleHeroPanel {
public:
    struct Args {
        int stageId = 51, teamIndex = 1;
        FIELDS(stageId, teamIndex);
    };
    explicit SingleStageEmbattleHeroPanel(Args args);

protected:
    void onChange() override;
    std::string getRefusal() const override { return TerrBattleHeroPanel::getRefusal(); }

private:
    const Args m_place;
};
