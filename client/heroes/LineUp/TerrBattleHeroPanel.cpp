/*
 * Fits the shared formation dialog to one battle target, using the texts, heroes and callbacks
 * that its Args supply. The base class holds the line-up, and the overrides read it through
 * getLineUp(). A change goes to emBattleHandler and a confirmation to battleHandler; both are
 * optional.
 */
#include "LineUp/TerrBattleHeroPanel.h"

#include "LineUp/StageSelectHeroPanel.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(TerrBattleHeroPanel, "Territory.TerrBattleHeroPanel");

void TerrBattleHeroPanel::initBaseInfo() {
    const TerrBattleTarget target = m_args.targetType;
    const bool isRobber = target == TerrBattleTarget::kRobber;
    const char* caption = isRobber                             ? "LineUp_robber"
                          : target == TerrBattleTarget::kTower ? "LineUp_tower"
                                                               : "LineUp_war";
    need("helpbutton").setVisible(false);
    need<Label>("bg3.tagettext").setString(Serialize::text(caption));
    showTarget(target == TerrBattleTarget::kLegionAboss ? Serialize::text("LineUp_legionBoss") : m_args.attacker,
               GamePlayer::instance().getRoleName());
    need("bg3.consume").setVisible(isRobber);
    need("bg3.cost").setVisible(isRobber);
    need<Label>("bg3.consume").setString(Serialize::text("LineUp_tries"));
    need<Label>("bg3.cost").setString("1");
    // The other two targets keep the text that the button already has.
    if (target == TerrBattleTarget::kWarfareNpc || target == TerrBattleTarget::kTower)
        need<Button>("Battlebutton").setString(Serialize::text("LineUp_save"));
}

std::vector<int> TerrBattleHeroPanel::getAllHeroList() const {
    return m_args.heroList ? *m_args.heroList : FormationPanel::getAllHeroList();
}

void TerrBattleHeroPanel::openSelectPanel(int pos) {
    StageSelectHeroPanel::Args args{.pick = getAllHeroList(),
                                    .selectHandler = [this, pos](int heroId) { setHero(pos, heroId); }};
    // Includes the hero who now stands at `pos`, if there is one, not just those in the other
    // places.
    for (const auto& [place, heroId] : getLineUp()) args.haveSelected.insert(heroId);
    openDialog<StageSelectHeroPanel>(std::move(args));
}

void TerrBattleHeroPanel::onChange() {
    if (m_args.emBattleHandler && !getLineUp().empty()) m_args.emBattleHandler(getLineUp());
}

std::string TerrBattleHeroPanel::getRefusal() const {
    // An empty text means that there is nothing to refuse.
    return getLineUp().empty() ? Serialize::text("SingleDaily_TowerMain_8") : "";
}

void TerrBattleHeroPanel::onConfirm() {
    if (!m_args.battleHandler) return;
    confirmIncompleteLineUp(*this, getLineUp(), [this] {
        // The line-up is read when this callback runs, not when the button is tapped. If the
        // handler returns false, the dialog stays open with the line-up as it is.
        if (m_args.battleHandler(getLineUp())) close();
    });
}
