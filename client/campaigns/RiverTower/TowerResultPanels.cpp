/*
 * Opens the dialog for a won or lost tower fight and settles where the player goes afterwards.
 * showTowerResult turns the fight's data into the arguments of one of two dialogs, which pass them
 * on to the general victory and defeat dialogs.
 */
#include "RiverTower/TowerResultPanels.h"

#include "Battle/BattleDataManager.h"
#include "Home/MenuScene.h"
#include "Serialize.h"
#include "platform/Label.h"

REGISTER_DIALOG(TowerChallengeSucessPanel, "SingleDaily.TowerChallengeSucessPanel");
REGISTER_DIALOG(TowerChallengeFailPanel, "SingleDaily.TowerChallengeFailPanel");

TowerChallengeSucessPanel::TowerChallengeSucessPanel(Args args)
    : StageVictoryPanel(
          {.dropInfo = std::move(args.dropInfo), .leave = std::move(args.touchMask), .note = std::move(args.note)}) {}

TowerChallengeFailPanel::TowerChallengeFailPanel(Args args)
    : StageFailedPanel({.embattle = std::move(args.embattle), .leave = std::move(args.touchMask)}) {}

// Also shows how many percent of the enemy's soldiers are left.
void TowerChallengeFailPanel::initNode() {
    StageFailedPanel::initNode();
    constexpr float kMiddle = 200, kTop = 58;  // above the suggestions for growing stronger
    const BattleSide& foe = BattleDataManager::instance().getDefenderInfo();
    // Without an initial number there is no percentage, and the division below would fail.
    if (foe.initHp <= 0) return;
    Node& board = need("board");
    auto& left = board.add(std::make_shared<Label>());
    left.setName("foeLeft");
    // Rounds up, so that 0 percent appears only if nobody is left: 1 of 1000 soldiers gives (100 +
    // 999) / 1000 = 1.
    left.setRichText(Serialize::format("SingleDaily_foeLeft", (foe.leftHp * 100 + foe.initHp - 1) / foe.initHp));
    left.setPosition(kMiddle, board.getContentSize().height - kTop);
}

void showTowerResult(TowerFight fight) {
    const bool hasHelped = fight.tower.empty();
    std::function<void()> leave;
    if (!hasHelped) {
        // Copies both values, because the function runs when the player leaves, long after `fight`
        // is gone. The dialog is registered before the change of scene.
        leave = [tower = fight.tower, arg = fight.arg] {
            Scene::addDelayDialog(tower, arg);
            switchScene<MenuScene>();
        };
    }
    // Help for another lord brings a reward only a few times a day.
    if (hasHelped && fight.rewards.empty()) fight.note = Serialize::text("Warfare_noReward");
    if (fight.isWin)
        g_scene->openDialog<TowerChallengeSucessPanel>(
            {.dropInfo = std::move(fight.rewards), .touchMask = std::move(leave), .note = std::move(fight.note)});
    else
        g_scene->openDialog<TowerChallengeFailPanel>(
            {.touchMask = std::move(leave), .embattle = std::move(fight.embattle)});
}
