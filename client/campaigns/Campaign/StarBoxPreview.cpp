/*
 * Fills the general reward panel with the title, state, star limit, rewards and button handler of
 * one star box, and closes it as soon as the manager reports a change to that same box.
 */
#include "Campaign/StarBoxPreview.h"

#include "Serialize.h"
#include "Util/FindIn.h"

REGISTER_DIALOG(StarBoxPreview, "Stage.StarBoxPreview");

static RewardShowPanel::Args contentOf(const StarBoxPreview::Args& box) {
    const int level = box.rewardLv;
    const GameChapter& chapter = mustExist(GameStageManager::instance().getChapter(box.chapterId, box.type));
    // Received is tested before enough stars, so a box that has been taken isn't offered again
    // while its stars still suffice. The handler holds its own copy of box, because it runs after
    // this call has ended.
    return {.title = Serialize::text("Stage_starBox"),
            .state = chapter.isStarRewardReceived(level) ? RewardState::kHasReward
                     : chapter.starIsEnough(level)       ? RewardState::kCanReward
                                                         : RewardState::kNotFinish,
            .text = Serialize::format("Stage_boxCondition", chapter.getRewardStarLimit(level)),
            .rewards = chapter.getRewardDrops(level),
            .handler = [box] { GameStageManager::instance().onReceiveStarRewardRequest(box.chapterId, box.rewardLv); },
            .quality = level + 3};
}

StarBoxPreview::StarBoxPreview(const Args& args) : RewardShowPanel(contentOf(args)), m_box(args) {}

void StarBoxPreview::onStarRewardChanged(int chapterId, int level) {
    // A change to another box, even one of the same chapter, leaves the panel open.
    if (chapterId == m_box.chapterId && level == m_box.rewardLv) close();
}
