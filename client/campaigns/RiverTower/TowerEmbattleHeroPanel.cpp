/*
 * Narrows the general line-up dialog to the heroes the caller allows, and passes the chosen
 * line-up back through the caller's callback.
 */
#include "RiverTower/TowerEmbattleHeroPanel.h"

#include "platform/Widgets.h"

REGISTER_DIALOG(TowerEmbattleHeroPanel, "SingleDaily.TowerEmbattleHeroPanel");

// The base class is initialised before m_args, so it reads `args` while its strings and line-up
// are still there; the move comes last.
TowerEmbattleHeroPanel::TowerEmbattleHeroPanel(Args args)
    : TerrBattleHeroPanel(
          {.targetType = TerrBattleTarget::kTower, .attacker = args.targetStr, .heroSource = args.initHeros}),
      m_args(std::move(args)) {}

void TowerEmbattleHeroPanel::initBaseInfo() {
    TerrBattleHeroPanel::initBaseInfo();
    if (!m_args.okStr.empty()) need<Button>("Battlebutton").setString(m_args.okStr);
}

std::vector<int> TowerEmbattleHeroPanel::getAllHeroList() const {
    std::vector<int> heroes = TerrBattleHeroPanel::getAllHeroList();
    std::erase_if(heroes, [this](int heroId) { return m_args.allChoseHero.contains(heroId); });
    return heroes;
}

void TowerEmbattleHeroPanel::onEmbattleOnceKey() {
    // Heroes in allChoseHero are already left out here, so the tip also appears when the player
    // has heroes but all are barred.
    if (getAllHeroList().empty()) return g_scene->showTipByKey("SingleDaily_noHero");
    TerrBattleHeroPanel::onEmbattleOnceKey();
}

void TowerEmbattleHeroPanel::onConfirm() {
    if (m_args.saveHeroCallBack) m_args.saveHeroCallBack(getLineUp());
    close();
}
