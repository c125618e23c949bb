/*
 * Fills the dialogs in which the player collects reward boxes for challenge stages. Each panel
 * gets its boxes from ChallengeStageManager and, when one is picked up, sends the matching request
 * back to it. The item views know only a callback with the box id, so one view class is enough for
 * different requests.
 */
#include "Stage/ChallengeBoxPanels.h"

#include "platform/Label.h"

REGISTER_DIALOG(ChallengeRewardPanel, "Stage.ChallengeRewardPanel");
REGISTER_DIALOG(ChallengeTurnDayPanel, "Stage.ChallengeTurnDayPanel");
REGISTER_DIALOG(ChallengeTimesRewardPanel, "Stage.ChallengeTimesRewardPanel");

namespace {

class BoxView : public ActivityHappyTurnDayItemView {
public:
    BoxView(const RewardBox& box, const char* caption, std::function<void(int)> take)
        : ActivityHappyTurnDayItemView(Args{.box = box}), m_caption(caption), m_take(std::move(take)) {}

protected:
    std::string captionText() const override { return Serialize::text(m_caption); }
    // A click on a box that isn't open for collection does nothing.
    void onPickUpBtnClick() override {
        if (isOpening()) m_take(getBox().id);
    }

private:
    // Only the pointer is stored, so the key must outlive the view, as a string literal does.
    const char* m_caption;
    const std::function<void(int)> m_take;
};

}  // namespace

// The title is set once. The star count and the boxes can change, so they are in refresh().
void ChallengeRewardPanel::initNode() {
    need<Label>("title").setString(Serialize::text(titleKey()));
    refresh();
}

void ChallengeRewardPanel::refresh() {
    need<Label>("number").setString(starsText());
    onGetTurnBox();
}

// Gives the reached and possible stars, for example "12/30", or an empty text if the chapter is
// unknown.
std::string ChallengeRewardPanel::starsText() const {
    const GameChallengeChapter* chapter = ChallengeStageManager::instance().getChapter(m_chapterId);
    return chapter ? std::to_string(chapter->getTotalStar()) + "/" + std::to_string(chapter->getMaxStar()) : "";
}

std::shared_ptr<ActivityHappyTurnDayItemView> ChallengeRewardPanel::createItemView(const RewardBox& box) {
    // The callback holds a plain pointer to the panel, so the view must not call it after the
    // panel is gone.
    return create<BoxView>(box, captionKey(), [this](int id) { take(id); });
}

std::vector<RewardBox> ChallengeRewardPanel::getBoxes() const {
    const GameChallengeChapter* chapter = ChallengeStageManager::instance().getChapter(m_chapterId);
    return chapter ? chapter->getRewardList() : std::vector<RewardBox>();
}
void ChallengeRewardPanel::take(int box) const {
    // Chapter boxes need the chapter as well, since the box id alone goes with the requests of the
    // other two panels.
    ChallengeStageManager::instance().onChapterBoxRequest(m_chapterId, box);
}

std::vector<RewardBox> ChallengeTurnDayPanel::getBoxes() const {
    return ChallengeStageManager::instance().getStarBoxes().boxes;
}
void ChallengeTurnDayPanel::take(int box) const { ChallengeStageManager::instance().onStarBoxRequest(box); }

std::vector<RewardBox> ChallengeTimesRewardPanel::getBoxes() const {
    return ChallengeStageManager::instance().getDailyBoxes().boxes;
}
void ChallengeTimesRewardPanel::take(int box) const { ChallengeStageManager::instance().onDailyBoxRequest(box); }
