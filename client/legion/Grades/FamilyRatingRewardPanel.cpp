/*
 * Lists the season's or the player's personal rewards as rows with a button to take them. One
 * kind, set when the dialog is opened, decides the texts, the boxes and the request. The boxes
 * come from GameRatingData with their state already worked out, and a rating notice leads to
 * onGetTurnBox, which renews the own prestige and then lets the base class do the rest.
 */
#include "Grades/FamilyRatingRewardPanel.h"

#include "UI/HelpTips.h"
#include "platform/Label.h"
#include "shared/legion/RatingTables.h"

REGISTER_DIALOG(FamilyRatingRewardPanel, "FamilyRating.FamilyRatingRewardPanel");

namespace {

using Kind = FamilyRatingRewardType;

// A row with a reward and the grade or prestige that it requires.
class FamilyRatingRewardItemView : public RewardBoxView {
public:
    FamilyRatingRewardItemView(const RewardBox& box, Kind kind) : RewardBoxView(Args{.box = box}), m_kind(kind) {
        fileName = "MenuScene/NodeUI/FamilyRatingRewardList";
    }

protected:
    std::string captionText() const override {
        return Serialize::text(m_kind == Kind::kSeason ? "family_rewardGrade" : "family_RatingReward_5");
    }
    std::string needText() const override {
        // A season box carries the id of its grade row, so find succeeds for boxes made by
        // getSeasonOrPersonalRewards. For personal rewards, times holds the required prestige.
        return m_kind == Kind::kSeason ? LegionRankScoreConfig::find(getBox().id)->name
                                       : std::to_string(getBox().times);
    }
    // The id tells the server which row to give; the state changes when the reply comes.
    void onPickUpBtnClick() override { FamilyRatingManager::instance().onGetRatingRewardRequest(m_kind, getBox().id); }

private:
    const Kind m_kind;
};

}  // namespace

FamilyRatingRewardPanel::FamilyRatingRewardPanel(Args args) : m_kind(args.types) {
    fileName = "MenuScene/NodeUI/FamilyRatingReward";
}

void FamilyRatingRewardPanel::initNode() {
    const bool isOwn = m_kind == Kind::kPersonal;
    need<Label>("title").setString(Serialize::text(isOwn ? "family_RatingReward_4" : "family_RatingReward_3"));
    HelpTips::explainOnTap(need("help"), Serialize::text(isOwn ? "family_RatingReward_2" : "family_RatingReward_1"));
    need("own").setVisible(isOwn);
    RewardBoxesPanel::initNode();
}

void FamilyRatingRewardPanel::onGetTurnBox() {
    const GameRatingData* rating = FamilyRatingManager::instance().getRatingData();
    // Set for both kinds, though the label is visible just for personal rewards.
    need<Label>("own").setString(Serialize::text("family_RatingReward_5") + ":" +
                                 std::to_string(rating ? rating->getPersonScore() : 0));
    RewardBoxesPanel::onGetTurnBox();
}

// The rating manager reports new reward states, the family manager the loss of the legion, which
// closes the panel.
void FamilyRatingRewardPanel::addManager() {
    observe(FamilyManager::instance());
    observe(FamilyRatingManager::instance());
}

std::vector<RewardBox> FamilyRatingRewardPanel::getBoxes() const {
    const GameRatingData* rating = FamilyRatingManager::instance().getRatingData();
    // Without a legion there are no boxes, and the list is empty until the panel closes.
    return rating ? rating->getSeasonOrPersonalRewards(m_kind) : std::vector<RewardBox>();
}

std::shared_ptr<RewardBoxView> FamilyRatingRewardPanel::createItemView(const RewardBox& box) {
    return create<FamilyRatingRewardItemView>(box, m_kind);
}
