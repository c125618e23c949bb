#include "Stories/ChallengeEmbattleHeroPanel.h"

#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Stories/ChallengeStageManager.h"
#include "UI/ConfirmPanel.h"
#include "platform/Label.h"

REGISTER_DIALOG(ChallengeEmbattleHeroPanel, "Stage.ChallengeEmbattleHeroPanel");

LineUp ChallengeEmbattleHeroPanel::getHeroSource() const { return ChallengeStageManager::instance().getEmbattleHero(); }

void ChallengeEmbattleHeroPanel::initBaseInfo() {
    const GameChallengeStage* stage = ChallengeStageManager::instance().getStage(m_args.stageId);
    need<Label>("bg3.taget").setString(stage ? stage->getName() : "");
    need<Label>("bg3.name").setString(GamePlayer::instance().getRoleName());
    for (const char* part : {"helpbutton", "bg3.consume", "bg3.cost"}) need(part).setVisible(false);
}

void ChallengeEmbattleHeroPanel::gotoBattle(const LineUp& lineUp, bool isOnceKey) {
    ChallengeStageManager& manager = ChallengeStageManager::instance();
    if (isOnceKey) return manager.onEmbattleHerosRequest(lineUp);
    if (lineUp.empty()) return g_scene->say("DailyCopy_noTeam");
    const auto fight = [id = m_args.stageId] { ChallengeStageManager::instance().onChallengeStageRequest(id); };
    if (lineUp.size() >= kLineUpSize) return fight();
    openDialog<ConfirmPanel>({.text = Serialize::text("Stage_notFull"), .okHandler = fight});
}
