/*
 * Fits the formation dialog to fights outside the stages. The target decides the captions, the
 * price and the button's text, while an optional list of heroes limits who can be picked. A pick
 * comes back through setHero(). gotoBattle() hands the line-up to one of the caller's two
 * handlers: after the one-key fill the dialog stays open, otherwise battleHandler's answer decides
 * whether it closes.
 */
#include "LineUp/TerrBattleHeroPanel.h"

#include "LineUp/StageSelectHeroPanel.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "UI/ViewUtil.h"
#include "platform/Label.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(TerrBattleHeroPanel, "Territory.TerrBattleHeroPanel");

void TerrBattleHeroPanel::initBaseInfo() {
    const TerrBattleTarget target = m_args.targetType;
    const bool isRobber = target == TerrBattleTarget::kRobber;
    const char* caption = isRobber                             ? "LineUp_robber"
                          : target == TerrBattleTarget::kTower ? "LineUp_tower"
                                                               : "LineUp_war";
    need("helpbutton").setVisible(false);
    need("march").setVisible(false);
    need<Label>("bg3.name").setString(GamePlayer::instance().getRoleName());
    need<Label>("bg3.tagettext").setString(Serialize::text(caption));
    need<Label>("bg3.taget")
        .setString(target == TerrBattleTarget::kLegionAboss ? Serialize::text("LineUp_legionBoss") : m_args.attacker);
    constexpr float kBesideCaption = 110;
    // Comes after setString(), since the width to fit depends on the text.
    ViewUtil::shrinkToWidth(need("bg3.taget"), kBesideCaption);
    need("bg3.consume").setVisible(isRobber);
    need("bg3.cost").setVisible(isRobber);
    need<Label>("bg3.consume").setString(Serialize::text("LineUp_tries"));
    need<Label>("bg3.cost").setString("1");
    if (target == TerrBattleTarget::kWarfareNpc || target == TerrBattleTarget::kTower)
        need<Button>("Battlebutton").setString(Serialize::text("LineUp_save"));
}

std::vector<int> TerrBattleHeroPanel::getAllHeroList() const {
    // A list that is given but empty still counts: then nobody can be chosen.
    return m_args.heroList ? *m_args.heroList : EmbattleHeroPanel::getAllHeroList();
}

void TerrBattleHeroPanel::openSelectPanel(int pos) {
    StageSelectHeroPanel::Args args{.pick = getAllHeroList(),
                                    .selectHandler = [this, pos](int heroId) { setHero(pos, heroId); }};
    // This includes whoever stands at pos now, so he isn't offered for his own place.
    for (const auto& [place, heroId] : getLineUp()) args.haveSelected.insert(heroId);
    openDialog<StageSelectHeroPanel>(std::move(args));
}

void TerrBattleHeroPanel::gotoBattle(const LineUp& lineUp, bool isOnceKey) {
    if (lineUp.empty()) {
        if (!isOnceKey) g_scene->say("SingleDaily_TowerMain_8");
        return;
    }
    if (isOnceKey) {
        if (m_args.emBattleHandler) m_args.emBattleHandler(lineUp);
        return;
    }
    if (!m_args.battleHandler) return;
    // Holds its own copy of the line-up, because the question below may be answered after this
    // call has returned.
    const auto confirm = [this, lineUp] {
        if (m_args.battleHandler(lineUp)) close();
    };
    // Six go straight to the handler; with five, nothing is handed over until the player agrees.
    if (lineUp.size() >= kLineUpSize) return confirm();
    openDialog<ConfirmPanel>({.text = Serialize::text("Stage_notFull"), .okHandler = confirm});
}
