/*
 * Shows the result of a tower fight as a panel for victory or defeat and decides where leaving it
 * leads: to a given dialog in the home scene, or to whatever the base panel does.
 */
#include "SingleDaily/TowerResultPanels.h"

#include "Home/MenuScene.h"

REGISTER_DIALOG(TowerChallengeSucessPanel, "SingleDaily.TowerChallengeSucessPanel");
REGISTER_DIALOG(TowerChallengeFailPanel, "SingleDaily.TowerChallengeFailPanel");

TowerChallengeSucessPanel::TowerChallengeSucessPanel(Args args)
    : StageVictoryPanel({.dropInfo = std::move(args.dropInfo), .isRobber = true}),
      m_touchMask(std::move(args.touchMask)) {}

void TowerChallengeSucessPanel::leave() { m_touchMask ? m_touchMask() : StageVictoryPanel::leave(); }

TowerChallengeFailPanel::TowerChallengeFailPanel(Args args)
    : StageFailedPanel({.isRobber = true}), m_touchMask(std::move(args.touchMask)) {}

void TowerChallengeFailPanel::leave() { m_touchMask ? m_touchMask() : StageFailedPanel::leave(); }

void showTowerResult(bool isWin, RewardList rewards, const std::string& tower, const nlohmann::json& arg) {
    std::function<void()> leave;
    // Without a dialog name, `leave` stays empty and the panels use leave() of their base class.
    if (!tower.empty()) {
        // Copies both values, because the panel calls this long after showTowerResult() has
        // returned.
        leave = [tower, arg] {
            Scene::addDelayDialog(tower, arg);
            switchScene<MenuScene>();
        };
    }
    if (isWin)
        g_scene->openDialog<TowerChallengeSucessPanel>({.dropInfo = std::move(rewards), .touchMask = std::move(leave)});
    else
        g_scene->openDialog<TowerChallengeFailPanel>({.touchMask = std::move(leave)});
}
