/*
 * Fills the dialog for one stage and decides what its fight button does. Everything that can
 * change while it is open is drawn in refreshSweepButtonUI, which runs at the start and again
 * after the line-up has been saved. The button leads to a reset, an error, the line-up or a fight,
 * and only the last of these reaches GameStageManager::enterStage.
 */
#include "Campaign/StageConfirmPanel.h"

#include "Campaign/EmbattleHeroPanel.h"
#include "Campaign/StageSweepResultPanel.h"
#include "Elements/Rows.h"
#include "Item/ItemNodes.h"
#include "Util/NodeUtil.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(StageConfirmPanel, "Stage.StageConfirmPanel");

StageConfirmPanel::StageConfirmPanel(Args args)
    : StageSweepPanel(args.stageId, args.type), m_from(std::move(args.from)) {
    fileName = "MenuScene/NodeUI/StageChallenge";
}

void StageConfirmPanel::initNode() {
    GameStageManager::instance().setStageType(m_type);  // the line-up and the fight use this campaign
    const GameStage& stage = getStage();
    need<Label>("title").setString(stage.getName());
    need<Fact>("descBG.cost").setValue(std::to_string(stage.getPowerCost()));
    resetScoolItemNode(need<ScrollView>("descBG.itemList"), stage.getDrops());
    need("array").onTap([this] { openLineUp(); });
    need("challenge").onTap([this] { challenge(); });
    initSweepTouchEvent();
    refreshSweepButtonUI();
}

// Extends the base version, which has to run as well for the sweep buttons. Stars, remaining
// challenges and riders are read afresh from GameStageManager on each call.
void StageConfirmPanel::refreshSweepButtonUI() {
    StageSweepPanel::refreshSweepButtonUI();
    const GameStage& stage = getStage();
    for (int star = 1; star <= 3; ++star)
        need("stars.star1" + std::to_string(star)).setOpacity(star <= stage.getStarLv() ? 255 : 0);
    need<Fact>("descBG.times")
        .setValue(std::to_string(stage.getLeftChallengeTimes()) + "/" + std::to_string(stage.getChallengeTimesLimit()));
    // The button for the fight is highlighted unless the player can sweep the stage or has no challenges left.
    const StageSweepState state(stage);
    const bool fights = !state.canSweep && state.leftTries > 0;
    need<Button>("challenge").setKind(fights ? Button::Kind::Primary : Button::Kind::Secondary);
    const LineUp lineUp = GameStageManager::instance().getEmbattleHero();
    refreshRedDot(need("array"), hasBetterOnBench(lineUp));
    // Visits all three places, so a rider whose place has become empty is hidden again.
    for (int pos = 1; pos <= 3; ++pos) {
        auto& rider = need<Art>("rider" + std::to_string(pos));
        const auto hero = lineUp.find(pos);
        rider.setVisible(hero != lineUp.end());
        if (hero != lineUp.end()) rider.setArt({"people/rider-" + std::to_string(hero->second)});
    }
}

void StageConfirmPanel::openLineUp() { openDialog<EmbattleHeroPanel>({.stageId = m_stageId}); }

// The order of the checks decides which obstacle the player hears about first: no challenges left,
// then too little power, then an empty line-up. With 0 challenges and no power, he is asked about
// a reset.
void StageConfirmPanel::challenge() {
    const StageSweepState state(getStage());
    if (state.leftTries <= 0) return askReset();
    if (!state.hasEnoughPower) return g_scene->handleErrorCode("powerLack");
    const LineUp lineUp = GameStageManager::instance().getEmbattleHero();
    // The fight is passed on as a function, so that a line-up with free places can be confirmed
    // first. An empty one never gets this far.
    if (!lineUp.empty())
        return confirmIncompleteLineUp(*this, lineUp,
                                       [this] { GameStageManager::instance().enterStage(m_stageId, m_from); });
    g_scene->showTipByKey("add_embattle_hero");
    openLineUp();
}

// The results are opened from the scene, because this dialog would close them together with itself.
void StageConfirmPanel::onStageSweep(const std::vector<StageSweep>& sweeps) {
    g_scene->openDialog<StageSweepResultPanel>({.stageId = m_stageId, .type = m_type, .sweeps = sweeps});
    close();
}
