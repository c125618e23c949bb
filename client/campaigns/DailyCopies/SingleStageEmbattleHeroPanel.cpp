/*
 * Edits one line-up of a difficulty. The base panel gets the current heroes and those that the
 * other line-ups use, and each change goes back to the manager.
 */
#include "DailyCopies/SingleStageEmbattleHeroPanel.h"

#include "Campaign/GameStage.h"
#include "DailyCopies/SingleManager.h"
#include "Util/FindIn.h"

REGISTER_DIALOG(SingleStageEmbattleHeroPanel, "SingleDaily.SingleStageEmbattleHeroPanel");

static TowerEmbattleHeroPanel::Args argsOf(const SingleStageEmbattleHeroPanel::Args& place) {
    const GameSingleStage& stage = mustExist(SingleManager::instance().getStage(place.stageId));
    TowerEmbattleHeroPanel::Args args{.initHeros = stage.getTeam(place.teamIndex), .targetStr = stage.getFullName()};
    for (const auto& [number, team] : stage.getAllTeam()) {
        // The heroes of this line-up are left out, or they would count as taken by another one.
        if (number == place.teamIndex) continue;
        for (const auto& [pos, heroId] : team) args.allChoseHero.insert(heroId);
    }
    return args;
}

SingleStageEmbattleHeroPanel::SingleStageEmbattleHeroPanel(Args args)
    : TowerEmbattleHeroPanel(argsOf(args)), m_place(args) {}

void SingleStageEmbattleHeroPanel::onChange() {
    // setTeam() also tells the observers, so the fight panel redraws its rows.
    SingleManager::instance().setTeam(m_place.stageId, m_place.teamIndex, getLineUp());
}
