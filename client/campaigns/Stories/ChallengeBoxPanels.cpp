/*
 * Lists reward boxes and asks the server for the one the player takes. The first class holds the
 * common flow; the other two replace the source of the boxes, the texts and the request through
 * virtual methods.
 */
#include "Stories/ChallengeBoxPanels.h"

#include "platform/Label.h"

REGISTER_DIALOG(ChallengeRewardPanel, "Stage.ChallengeRewardPanel");
REGISTER_DIALOG(ChallengeTurnDayPanel, "Stage.ChallengeTurnDayPanel");
REGISTER_DIALOG(ChallengeTimesRewardPanel, "Stage.ChallengeTimesRewardPanel");

void ChallengeRewardPanel::initNode() {
    need<Label>("title").setString(Serialize::text(titleKey()));
    refresh();
}

void ChallengeRewardPanel::refresh() {
    need<Label>("number").setString(starsText());
    onGetTurnBox();
}

std::string ChallengeRewardPanel::starsText() const {
    const GameChallengeChapter* chapter = ChallengeStageManager::instance().getChapter(m_chapterId);
    // A missing chapter gives an empty text. Otherwise the text reads like "12/30".
    return chapter ? std::to_string(chapter->getTotalStar()) + "/" + std::to_string(chapter->getMaxStar()) : "";
}

// The handler calls the virtual take(), so a box in a derived dialog sends that dialog's own
// request.
std::shared_ptr<RewardBoxView> ChallengeRewardPanel::createItemView(const RewardBox& box) {
    return create<RewardBoxView>(RewardBoxView::Args{
        .box = box, .caption = Serialize::text(captionKey()), .take = [this](int id) { take(id); }});
}

std::vector<RewardBox> ChallengeRewardPanel::getBoxes() const {
    const GameChallengeChapter* chapter = ChallengeStageManager::instance().getChapter(m_chapterId);
    return chapter ? chapter->getRewardList() : std::vector<RewardBox>();
}
void ChallengeRewardPanel::take(int box) const {
    ChallengeStageManager::instance().onChapterBoxRequest(m_chapterId, box);
}

std::vector<RewardBox> ChallengeTurnDayPanel::getBoxes() const {
    // The boxes don't belong to one chapter, so the chapter number inherited from the base class
    // plays no part here.
    return ChallengeStageManager::instance().getStarBoxes().boxes;
}
void ChallengeTurnDayPanel::take(int box) const { ChallengeStageManager::instance().onStarBoxRequest(box); }

std::vector<RewardBox> ChallengeTimesRewardPanel::getBoxes() const {
    return ChallengeStageManager::instance().getDailyBoxes().boxes;
}
void ChallengeTimesRewardPanel::take(int box) const { ChallengeStageManager::instance().onDailyBoxRequest(box); }
