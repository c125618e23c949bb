/*
 * Edits the line-up for a campaign stage and starts its fight. A change and the confirm button
 * both send the same request, and both are answered through onEmbattleHeros(). m_fightsAfterSave
 * tells the two apart, so the fight starts only after the line-up has been reported back.
 */
#include "Campaign/EmbattleHeroPanel.h"

#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "platform/Label.h"

REGISTER_DIALOG(EmbattleHeroPanel, "Stage.EmbattleHeroPanel");

// Looks in the campaign that is current at the time of the call. The result can be null, so the
// callers check it.
const GameStage* EmbattleHeroPanel::getStage() const {
    const GameStageManager& campaign = GameStageManager::instance();
    return campaign.getStage(m_args.stageId, campaign.getStageType());
}

void EmbattleHeroPanel::initBaseInfo() {
    const GameStage* stage = getStage();
    showTarget(stage ? stage->getName() : "", GamePlayer::instance().getRoleName());
    need<Label>("bg3.cost").setString(std::to_string(stage ? stage->getPowerCost() : 0));
    need("helpbutton").setVisible(false);
}

std::string EmbattleHeroPanel::getTriesRefusal() const {
    const GameStage* stage = getStage();
    return stage && stage->getLeftChallengeTimes() <= 0 ? Serialize::text("Stage_noTries") : "";
}

// Having no tries left takes precedence over the reasons of the base panel.
std::string EmbattleHeroPanel::getRefusal() const {
    const std::string refusal = getTriesRefusal();
    return refusal.empty() ? FormationPanel::getRefusal() : refusal;
}

void EmbattleHeroPanel::onChange() {
    if (const std::string refusal = getTriesRefusal(); !refusal.empty()) return void(g_scene->showTips(refusal));
    // A change made after a confirmation withdraws the pending fight; otherwise the next answer
    // would still start it.
    m_fightsAfterSave = false;
    GameStageManager::instance().onEmbattleHerosRequest(getLineUp());
}

void EmbattleHeroPanel::onConfirm() {
    confirmIncompleteLineUp(*this, getLineUp(), [this] {
        // Set before the request, so that the flag is in place whenever the answer comes.
        m_fightsAfterSave = true;
        GameStageManager::instance().onEmbattleHerosRequest(getLineUp());
    });
}

void EmbattleHeroPanel::onEmbattleHeros() {
    // Reads and clears the flag in one step, so that one confirmation can't enter the stage twice.
    if (std::exchange(m_fightsAfterSave, false)) GameStageManager::instance().enterStage(m_args.stageId);
}
