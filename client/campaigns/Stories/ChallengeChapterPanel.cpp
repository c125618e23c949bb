/*
 * Shows the stages of one story chapter and lets the player fight or sweep the selected one. The
 * dialog keeps only the index of the selection and reads everything else from
 * ChallengeStageManager at each refresh. Taps on a stage change the index and refresh; the main
 * button acts on the selected stage, unless getRefusal returns a reason against it.
 */
#include "Stories/ChallengeChapterPanel.h"

#include <algorithm>

#include "Campaign/DailyChallenges.h"
#include "Campaign/GameStage.h"
#include "Item/ItemRow.h"
#include "Pictures/ThemePeople.h"
#include "Serialize.h"
#include "Stories/ChallengeBoxPanels.h"
#include "Stories/ChallengeEmbattleHeroPanel.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(ChallengeChapterPanel, "Stage.ChallengeChapterPanel");

const GameChallengeChapter& ChallengeChapterPanel::getChapter() const {
    return mustExist(ChallengeStageManager::instance().getChapter(m_args.chapterId));
}

void ChallengeChapterPanel::initNode() {
    const auto& stages = getChapter().getStages();
    const auto next = std::ranges::find(stages, false, &GameChallengeStage::isPassed);
    // Selects the first stage that isn't passed. If all are passed, find returns the end and min
    // steps back to the last one: of three stages, index 2 is selected both when two are passed
    // and when all are. The chapter must have at least one stage.
    m_selected = static_cast<int>(std::min(next, stages.end() - 1) - stages.begin());
    const std::string hero = faceOfHero(getChapter().getHero()).art;
    for (int i = 0; i < static_cast<int>(stages.size()); ++i) {
        constexpr float kSmall = 0.43f;
        Node& item = need("hero" + std::to_string(i + 1) + ".item");
        item.need<Art>("person").setArt({.name = hero, .scale = kSmall});
        item.onTap([this, i] { select(i); });
    }
    need("jiangli").onTap([this] { openDialog<ChallengeRewardPanel>({.chapterId = m_args.chapterId}); });
    need("addbg").onTap([] { ChallengeStageManager::instance().askMoreChallenges(); });
    refresh();
    observe(ChallengeStageManager::instance());
    // The player's level decides in getRefusal whether a new stage may be fought, so the button
    // must follow its changes.
    observe(GamePlayer::instance());
}

void ChallengeChapterPanel::select(int index) {
    // A locked stage only brings a tip, and the former selection stays.
    if (!getChapter().getStages()[static_cast<size_t>(index)]->isOpen())
        return g_scene->showTipByKey("Stage_storyLock");
    m_selected = index;
    refresh();
}

void ChallengeChapterPanel::refresh() {
    const GameChallengeChapter& chapter = getChapter();
    need<Label>("title").setString(chapter.getTitle());
    need<Label>("jiangli.numberstar").setString(std::to_string(chapter.getTotalStar()));
    const int tries = ChallengeStageManager::instance().getChallengeTimes();
    need<Label>("numbercishu").setRichText(challengesLeftText(tries));
    // More challenges can be asked for only when none are left.
    need("addbg").setVisible(tries <= 0);
    refreshRedDot(need("jiangli"), chapter.isCanReward());
    const auto& stages = chapter.getStages();
    for (size_t i = 0; i < stages.size(); ++i) {
        const GameChallengeStage& stage = *stages[i];
        Node& view = need("hero" + std::to_string(i + 1));
        const bool isSelected = static_cast<int>(i) == m_selected;
        auto& name = view.need<Label>("name");
        name.setString(stage.getName());
        name.setColorId(isSelected ? "A2" : stage.isOpen() ? "A0" : "Gray");
        view.need("item.lock").setVisible(!stage.isOpen());
        view.need("item.xuanzhong").setVisible(isSelected);
        // A stage with two stars lights star1 and star2 and leaves star3 off.
        for (int star = 1; star <= 3; ++star)
            view.need<ThemeBox>("stars.star" + std::to_string(star))
                .setLook(star <= stage.getStarLv() ? Look::StarOn : Look::StarOff);
    }
    auto& drops = need<ItemRow>("scrollView");
    drops.show(getStage().getDrops());
    auto& button = need<Button>("buttonbg2");
    button.setString(Serialize::text(getStage().isPassed() ? "Stage_sweepChallenge" : "Stage_fightChallenge"));
    onTapIf(button, [this] { return getRefusal(); }, [this] { act(); });
}

// Sweeping uses up challenges as well, so their number is checked before anything else. The level
// counts only for stages not yet passed: with a lock level of 30, a player of level 25 can still
// sweep a passed stage but can't fight a new one.
std::string ChallengeChapterPanel::getRefusal() const {
    if (ChallengeStageManager::instance().getChallengeTimes() <= 0) return Serialize::text("Stage_noChallenges");
    const int level = getChapter().getLockLevel();
    return getStage().isPassed() || GamePlayer::instance().getLevel() >= level
               ? ""
               : Serialize::format("Stage_challengeLevel", level);
}

// A passed stage is swept at once by a request. Any other needs a line-up first, so the dialog for
// choosing heroes opens.
void ChallengeChapterPanel::act() {
    const GameChallengeStage& stage = getStage();
    if (stage.isPassed())
        ChallengeStageManager::instance().onStageSweepRequest(stage.getId());
    else
        openDialog<ChallengeEmbattleHeroPanel>({.stageId = stage.getId()});
}
