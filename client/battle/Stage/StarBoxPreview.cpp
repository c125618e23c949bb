/*
 * Shows the rewards of one star box and lets the player take them. initNode() reads the chapter
 * from GameStageManager and sets up the nodes once for its current state. A tap only sends the
 * request. The dialog closes later, when the manager, observed since onEnter(), reports a star
 * reward change for this chapter.
 */
#include "Stage/StarBoxPreview.h"

#include "Bag/ItemNodes.h"
#include "Bag/ItemRow.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"

REGISTER_DIALOG(StarBoxPreview, "Stage.StarBoxPreview");

void StarBoxPreview::initNode() {
    constexpr size_t kMostInRow = 4;
    const int level = m_args.rewardLv;
    const GameChapter& chapter = *GameStageManager::instance().getChapter(m_args.chapterId, m_args.type);
    const RewardList drops = chapter.getRewardDrops(level);
    // Exactly one of the two nodes is visible: four drops still fit into the row, five need the
    // scroll view.
    m_csNode->need("itemtipslist").setVisible(drops.size() <= kMostInRow);
    m_csNode->need("scrollView").setVisible(drops.size() > kMostInRow);
    if (drops.size() <= kMostInRow)
        m_csNode->need<ItemRow>("itemtipslist").show(drops);
    else
        resetScoolItemNode(m_csNode->need<ScrollView>("scrollView"), drops);
    const bool isTaken = chapter.isStarRewardReceived(level), isEnough = chapter.starIsEnough(level);
    auto& condition = m_csNode->need<Label>("condition");
    condition.setVisible(!isEnough);
    condition.setString(Serialize::format("Stage_boxCondition", chapter.getRewardStarLimit(level)));
    m_csNode->need("yilingqu").setVisible(isTaken);
    // The button needs enough stars and a box that isn't taken yet, so it never appears together
    // with either the condition or yilingqu.
    m_csNode->need("lingqu").setVisible(isEnough && !isTaken);
    m_csNode->need("lingqu").onTap(
        [this] { GameStageManager::instance().onReceiveStarRewardRequest(m_args.chapterId, m_args.rewardLv); });
}

void StarBoxPreview::onEnter() {
    Dialog::onEnter();
    observe(GameStageManager::instance());
}

// The second value is ignored, so a change to another box of the same chapter closes the dialog
// too.
void StarBoxPreview::onStarRewardChanged(int chapterId, int) {
    if (chapterId == m_args.chapterId) close();
}
