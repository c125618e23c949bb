/*
 * Runs the dialog of one chapter. initNode() creates a BossStageView for each enemy, starts
 * observing the managers and ends with refresh(), which passes the current state to these views
 * and decides which marks and buttons are visible. Later news from the managers leads to refresh()
 * again, and a timer keeps countDown() going in between. The selection is not simply m_chosen:
 * getChosen() works it out anew from m_chosen, m_isTapped and the defeated enemies.
 */
#include "LegionBoss/BossChapterPanel.h"

#include <algorithm>

#include "Home/MenuScene.h"
#include "Item/ItemNodes.h"
#include "Item/ItemRow.h"
#include "LegionBoss/BossStageView.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "Util/NodeUtil.h"
#include "Util/TimeText.h"
#include "platform/Art.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(BossChapterPanel, "Family.BossChapterPanel");

// The dialog is queued for the home scene first, and only then does the scene change.
void returnToBossChapter(int chapterId, int stageId) {
    Scene::addDelayDialog<BossChapterPanel>({.chapterId = chapterId, .stageId = stageId}, "MenuScene");
    switchScene<MenuScene>();
}

// An unknown chapter id becomes 1 here, because getChapter() insists that the chapter exists.
BossChapterPanel::BossChapterPanel(Args args)
    : m_chapterId(legionBosses().getChapter(args.chapterId) ? args.chapterId : 1) {
    fileName = "MenuScene/NodeUI/FamilyBoss";
    // The stage id is turned into a position from 1 to 3. Id 0, or an id from another chapter,
    // finds no stage and leaves the default position 1.
    if (const FamilyBossStage* stage = getChapter().getStage(args.stageId)) m_chosen = stage->getOrderIndex();
}

void BossChapterPanel::initNode() {
    const FamilyBossChapter& chapter = getChapter();
    need<Label>("title").setString(chapter.getConfig().name);
    need<ItemRow>("items").show(chapter.getRewardList());
    need<Art>("fort").setTones(chapter.getTones());
    for (const FamilyBossStage& stage : chapter.getStageList()) {
        const int place = stage.getOrderIndex();
        auto& view = need("boss" + std::to_string(place)).add(create<BossStageView>(m_chapterId, place, [this, place] {
            choose(place);
        }));
        view.setName("");  // without a name, this node isn't part of the paths of its children
        view.setPlacement({});
        // The views are stored in the order of the positions, so index 0 is position 1. refresh()
        // relies on this.
        m_stages.push_back(&view);
    }
    showPrice(need<Button>("challenge"), {kFamilyFunds, chapter.getConfig().funds});
    need("challenge").onTap([this] { askToOpen(); });
    need("rule").onTap([] { g_scene->openDialog("Family.FamilyRulePanel"); });
    need("rank").onTap([this] { g_scene->openDialog("Family.FamilyBossRankPanel", {{"chapterId", m_chapterId}}); });
    need("reward").onTap([] {
        if (!legionBosses().isHaveRank()) return g_scene->showTipByKey("FamilyBoss_noReward");
        g_scene->openDialog("Family.FamilyBossRewardPanel");
    });
    observe(legionBosses());
    observe(FamilyManager::instance());
    // Outside the fight and reward times nothing is requested, and the dialog shows what the
    // manager already holds.
    if (chapter.isActivityTimeOpen() || chapter.isRewardTime()) legionBosses().onGetFamilyBossInfoRequest(m_chapterId);
    setTimer(1, [this] { countDown(); }, "countdown", Timer::kForever);
    refresh();
}

void BossChapterPanel::choose(int orderIndex) {
    m_chosen = orderIndex;
    // From now on the player's choice stands, even if he taps a defeated enemy.
    m_isTapped = true;
    refresh();
}

// Returns the position of the selected enemy. Until the player taps an enemy, defeated ones are skipped if possible.
// The main camp comes last, because it is stronger until the vanguards are defeated.
int BossChapterPanel::getChosen() const {
    // Example: m_chosen is 1 and the main camp is in frenzy until both vanguards fall. Once enemy
    // 1 is defeated, position 2 is skipped as frantic and 3 is returned; once 3 falls too, 2 is
    // returned. If no enemy qualifies, m_chosen stays selected. m_chosen itself isn't changed.
    if (m_isTapped || !getChapter().getStageByIndex(m_chosen).isPassed()) return m_chosen;
    const auto& stages = getChapter().getStageList();
    const auto next = std::ranges::find_if(
        stages, [](const FamilyBossStage& stage) { return !stage.isPassed() && !stage.isInFrantic(); });
    return next == stages.end() ? m_chosen : next->getOrderIndex();
}

void BossChapterPanel::onRefreshBossChapter(int chapterId) {
    // The manager reports changes of other chapters too; they don't affect this dialog.
    if (chapterId == m_chapterId) refresh();
}

void BossChapterPanel::onGetFamilyInfoChange(bool hasFamily) {
    if (!hasFamily) close();
}

void BossChapterPanel::refresh() {
    const FamilyBossChapter& chapter = getChapter();
    for (size_t i = 0; i < m_stages.size(); ++i) m_stages[i]->refresh(static_cast<int>(i) + 1 == getChosen());
    const bool isOpen = chapter.isOpen(), isPaying = chapter.isRewardTime();
    const bool isOver = chapter.getTimeState() == BossTimeState::kStop;
    need("weikaiqi").setVisible(!isOpen && !isPaying);
    // These two marks exclude each other: the first needs a win, the second needs the fight time
    // to be over without one. Neither appears while a member is still fighting.
    need("chenggong").setVisible(!chapter.isFighting() && chapter.isPassed());
    need("inbattle").setVisible(!chapter.isFighting() && isOver && !chapter.isPassed());
    need("reward").setVisible(isPaying || isOpen);
    need<Button>("reward").setKind(legionBosses().haveBossReward() ? Button::Kind::Primary : Button::Kind::Secondary);
    refreshRedDot(need("reward"), legionBosses().haveBossReward());
    // Opening needs a chapter that isn't open yet, no reward time, and a post with the right to
    // open it. "shoudong" takes the place of the button in all other cases.
    const bool canOpen =
        !isOpen && !isPaying && FamilyManager::instance().checkMySelfTitlePower(FamilyPower::kOpenStage);
    need("challenge").setVisible(canOpen);
    need("shoudong").setVisible(!canOpen);
    countDown();
}

void BossChapterPanel::countDown() {
    const FamilyBossChapter& chapter = getChapter();
    // The text is set even while the node is hidden; the time left is 0 outside the fight window.
    need("countdown").setVisible(chapter.isOpen() && chapter.isActivityTimeOpen());
    need<Label>("countdown.time")
        .setString(Serialize::format("FamilyBoss_left", formatTime("H:M:S", chapter.getLeftActivityTime())));
}

void BossChapterPanel::askToOpen() {
    const int funds = getChapter().getConfig().funds;
    openDialog<ConfirmPanel>({
        .text = Serialize::format("FamilyBoss_askToOpen", funds),
        .okHandler =
            [this, funds] {
                // The funds are compared when the player confirms, not when the question appears,
                // because they can change in between. Funds equal to the price are enough.
                if (FamilyManager::instance().getMyFamilyFunds() < funds)
                    return g_scene->showTipByKey("FamilyBoss_lacksFunds");
                legionBosses().onOpenFamilyBossRequest(m_chapterId);
            },
    });
}
