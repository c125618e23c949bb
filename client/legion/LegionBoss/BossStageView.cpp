/*
 * Draws one enemy of a chapter and starts or shows the fight against him. The view keeps only the
 * chapter id and the position, and getStage() looks up the data at each use. initNode() sets what
 * comes from the tables and creates m_lord; refresh() sets what changes during the fights and
 * therefore must run after it. The owner decides who is selected: a tap on the image calls
 * m_select, and the answer comes back through refresh().
 */
#include "LegionBoss/BossStageView.h"

#include <algorithm>
#include <cmath>

#include "Elements/Marks.h"
#include "Figures/Warlord.h"
#include "LegionBoss/BossEmbattlePanel.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/Text.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroTables.h"

BossStageView::BossStageView(int chapterId, int orderIndex, std::function<void()> select)
    : m_chapterId(chapterId), m_orderIndex(orderIndex), m_select(std::move(select)) {
    fileName = "MenuScene/NodeUI/FamilyBossHero";
}

const FamilyBossStage& BossStageView::getStage() const {
    // The chapter must exist and have an enemy at this position; there is no fallback here.
    return FamilyBossManager::instance().getChapter(m_chapterId)->getStageByIndex(m_orderIndex);
}

void BossStageView::initNode() {
    constexpr float kWider = 1.29f;
    constexpr Vec kFoot{115, 6};
    const LegionStageConfig& row = getStage().getConfig();
    // m_lord only points to the figure, which belongs to the "image" node.
    m_lord = &need("image").add(isMain() ? std::make_shared<Warlord>(152.f, 3) : std::make_shared<Warlord>(120.f, 1));
    m_lord->setPosition(kFoot);
    for (const char* ring : {"base", "chosen"}) need(ring).setScale(isMain() ? kWider : 1);
    const auto hero = findIn(HeroConfig::rows(), row.hero_name, &HeroConfig::name);
    need<TextBadge>("sign.post").setString(row.stage_name);
    need<Label>("sign.name").setString(row.hero_name);
    // A name without a row in HeroConfig keeps the colour from the layout.
    if (hero) need<Label>("sign.name").setColorId("Q" + std::to_string(hero->quality));
    need<Label>("sign.features").setString(row.special_text);
    need<Label>("fallen.surname").setString(Text::splitName(row.hero_name).first);
    need("image").onTap(m_select);
    need("enter").onTap([this] { enter(); });
    need("sign.recommend").onTap([this] {
        g_scene->openDialog("Family.FamilyRecommendHeroPanel", {{"stageId", getStage().getId()}});
    });
}

void BossStageView::refresh(bool isChosen) {
    const FamilyBossStage& stage = getStage();
    const bool isOpen = stage.getChapter().isOpen(), isPassed = stage.isPassed();
    need("base").setVisible(!isChosen);
    need("chosen").setVisible(isChosen);
    m_lord->setVisible(!isPassed);
    need("fallen").setVisible(isPassed);
    // Each row has one soldier for every 9 % of the enemy's full strength that is left.
    constexpr double kFile = 0.09;
    constexpr int kMax = 11;
    // Rounding up keeps at least one soldier until the enemy is defeated. At a ratio of 0.5, 5.56
    // becomes 6; at 0.01 the result is 1. Full strength gives 11.1, rounded up to 12, so kMax cuts
    // it to 11.
    const int files = std::min(kMax, static_cast<int>(std::ceil(stage.getHpRatio() / kFile)));
    m_lord->show(stage.getConfig().hero_name, files, stage.getConfig().image);

    // The percentage is rounded down, so 0.999 shows as 99% and full strength alone shows as 100%.
    // An enemy with 0.5% left shows 0% but still has a soldier behind him.
    const int percent = static_cast<int>(100 * stage.getHpRatio());
    need("sign.troops").setVisible(isOpen);
    need<ProgressBar>("sign.troops.hp").setPercent(static_cast<float>(percent));
    need<Label>("sign.troops.percent").setString(std::to_string(percent) + "%");
    need<Label>("sign.troops.percent").setColorId(isPassed ? "R0" : "A0");
    need("sign.state").setVisible(isMain());
    // A win is tested first, so a defeated enemy never shows the text or colour of the frenzy.
    need<Label>("sign.state")
        .setString(Serialize::text(isPassed              ? "FamilyBoss_passed"
                                   : stage.isInFrantic() ? "family_BossStage_2"
                                                         : "family_BossStage_3"));
    need<Label>("sign.state").setColorId(!isPassed && stage.isInFrantic() ? "New11" : "G2");
    constexpr float kAround = 66, kLine = 23;
    Node& sign = need("sign");
    // The sign grows by a line for the soldiers and a line for the state. An open main camp gets
    // 66 + 23 + 23 = 112, a vanguard in an unopened chapter 66.
    sign.setContentSize({isMain() ? 250.f : 208.f, kAround + (isOpen ? kLine : 0) + (isMain() ? kLine : 0)});
    sign.setPlacement({.top = isMain() ? 8.f : 68.f});

    showFight(stage.isFighting() && !isPassed);
    need("enter").setVisible(isOpen && !isPassed && isChosen);
    // Outside the fight time the button stays visible in an open chapter, but looks disabled. Its
    // text follows the same isFighting() test that enter() uses to choose between watching and
    // fighting.
    need<Button>("enter").setEnabledLook(stage.getChapter().isActivityTimeOpen());
    need<Button>("enter").setString(Serialize::text(stage.isFighting() ? "family_BossStage_4" : "family_BossStage_5"));
}

// Shows that a member is fighting this enemy, with three dots that blink one after another.
void BossStageView::showFight(bool isShown) {
    Node& mark = need("fighting");
    // refresh() runs often, and restarting the actions each time would make the blinking jump.
    // m_isBlinking is checked as well, because the layout may show the mark before the dots have
    // any actions.
    if (mark.isVisible() == isShown && m_isBlinking == isShown) return;
    mark.setVisible(isShown);
    m_isBlinking = isShown;
    constexpr float kFade = 0.1f, kBeat = 0.5f;
    for (int i = 1; i <= 3; ++i) {
        Node& dot = mark.need("dot" + std::to_string(i));
        const auto place = static_cast<float>(i);
        dot.stopAllActions();
        // Dot 1 starts to return after 0.6 s, dot 2 after 1.1 s and dot 3 after 1.6 s. The two
        // delays always add up to 2.5 s, so each cycle lasts 2.7 s and the dots keep their
        // distance.
        if (isShown)
            dot.runAction(repeatForever(
                sequence(fadeOut(kFade), delay(kBeat * place), fadeIn(kFade), delay(kBeat * (5 - place)))));
    }
}

void BossStageView::enter() {
    const FamilyBossStage& stage = getStage();
    // The time is checked again at the tap, since the window can close after the last refresh().
    if (!stage.getChapter().isActivityTimeOpen()) return g_scene->showTipByKey("FamilyBoss_over");
    FamilyBossManager& manager = FamilyBossManager::instance();
    if (stage.isFighting()) return manager.onGetReportDetailInfoRequest(stage);
    // The handler captures the manager and the stage, not this view. The stage is part of the
    // chapter, which must therefore outlive the dialog.
    g_scene->openDialog<BossEmbattlePanel>(
        {.stage = {.name = stage.getConfig().stage_name,
                   .troops = stage.getCurHp(),
                   .heroes = stage.getCanEmbattleHeroList()},
         .battleHandler = [&manager, &stage](const LineUp& lineUp) { manager.onChallengeBossRequest(stage, lineUp); }});
}
