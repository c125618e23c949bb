/*
 * Gives both result dialogs the same way out: returnToChapter registers the warfare dialog and
 * switches to the menu scene. The nested childArg carries lastchapter, which tells
 * ChallengeMapPanel to open the chapter played last.
 */
#include "Stories/ChallengeResultPanels.h"

#include <nlohmann/json.hpp>

#include "Home/MenuScene.h"
#include "Stories/ChallengeStageManager.h"

REGISTER_DIALOG(ChallengeVictoryPanel, "Stage.ChallengeVictoryPanel");
REGISTER_DIALOG(ChallengeFailedPanel, "Stage.ChallengeFailedPanel");

static void returnToChapter() {
    const nlohmann::json campaign{{"id", ChallengeStageManager::kCampaign}, {"childArg", {{"lastchapter", true}}}};
    Scene::addDelayDialog("Warfare.WarfarePanel", {{"tabIndex", 1}, {"arg", campaign}});
    switchScene<MenuScene>();
}

// Passes on the stars and the drops, but replaces any leave callback in the args.
ChallengeVictoryPanel::ChallengeVictoryPanel(Args args)
    : StageVictoryPanel({.starLv = args.starLv, .dropInfo = std::move(args.dropInfo), .leave = returnToChapter}) {}

ChallengeFailedPanel::ChallengeFailedPanel(Args args)
    : StageFailedPanel({.embattle = std::move(args.embattle), .leave = returnToChapter}) {}
