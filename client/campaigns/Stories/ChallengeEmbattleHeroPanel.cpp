/*
 * Connects the formation dialog to a story stage. The heroes come from the line-up in the manager,
 * onChange sends the edited line-up to the server through it, and onConfirm requests the fight.
 */
#include "Stories/ChallengeEmbattleHeroPanel.h"

#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Stories/ChallengeStageManager.h"

REGISTER_DIALOG(ChallengeEmbattleHeroPanel, "Stage.ChallengeEmbattleHeroPanel");

LineUp ChallengeEmbattleHeroPanel::getHeroSource() const { return ChallengeStageManager::instance().getEmbattleHero(); }

void ChallengeEmbattleHeroPanel::initBaseInfo() {
    const GameChallengeStage* stage = ChallengeStageManager::instance().getStage(m_args.stageId);
    // An id without a stage gives an empty target name, so the dialog still opens.
    showTarget(stage ? stage->getName() : "", GamePlayer::instance().getRoleName());
    for (const char* part : {"helpbutton", "bg3.consume", "bg3.cost"}) need(part).setVisible(false);
}

void ChallengeEmbattleHeroPanel::onChange() { ChallengeStageManager::instance().onEmbattleHerosRequest(getLineUp()); }

std::string ChallengeEmbattleHeroPanel::getRefusal() const {
    // An empty text means that nothing stands against the fight.
    return getLineUp().empty() ? Serialize::text("DailyCopy_noTeam") : "";
}

void ChallengeEmbattleHeroPanel::onConfirm() {
    // The lambda copies the stage id, so it doesn't depend on this dialog when it runs.
    confirmIncompleteLineUp(*this, getLineUp(),
                            [id = m_args.stageId] { ChallengeStageManager::instance().onChallengeStageRequest(id); });
}
