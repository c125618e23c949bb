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

TowerChallengeFailPanel::TowerChallengeFailPanel(Args args) : StageFailedPanel({.leave = std::move(args.touchMask)}) {}

// It also says how much was missing.
void TowerChallengeFailPanel::initNode() {
    StageFailedPanel::initNode();
    constexpr float kMiddle = 200, kTop = 58;  // over the ways to grow stronger
    const BattleSide& foe = BattleDataManager::instance().getDefenderInfo();
    if (foe.initHp <= 0) return;
    Node& board = need("board");
    auto& left = board.add(std::make_shared<Label>());
    left.setName("foeLeft");
    left.setRichText(Serialize::format("SingleDaily_foeLeft", (foe.leftHp * 100 + foe.initHp - 1) / foe.initHp));
    left.setPosition(kMiddle, board.getContentSize().height - kTop);
}

void showTowerResult(bool isWin, RewardList rewards, const std::string& tower, const nlohmann::json& arg,
                     std::string note) {
    std::function<void()> leave;
    if (!tower.empty()) {
        leave = [tower, arg] {
            Scene::addDelayDialog(tower, arg);
            switchScene<MenuScene>();
        };
    }
    // Help is paid a few times a day.
    if (tower.empty() && rewards.empty()) note = Serialize::text("Warfare_noReward");
    if (isWin)
        g_scene->openDialog<TowerChallengeSucessPanel>(
            {.dropInfo = std::move(rewards), .touchMask = std::move(leave), .note = std::move(note)});
    else
        g_scene->openDialog<TowerChallengeFailPanel>({.touchMask = std::move(leave)});
}
