/*
 * Offers boxes for the number of challenges, daily ones in a list and weekly ones as a row of
 * chests. A daily row requests its reward directly, while a weekly chest opens a dialog with its
 * content, which holds the request. Both requests go to the arena's manager, whose notifications
 * bring the panel back to refresh(). The weekly chests are matched to WeeklyRewardConfig by
 * position, so code that fills or reads them has to keep the order of its rows.
 */
#include "PeakArena/PeakContestManager.h"
#include "Rewards/CommonBox.h"
#include "Rewards/RewardBoxesPanel.h"
#include "UI/HelpTips.h"
#include "platform/Label.h"
#include "proto/SuperCompete.pb.h"
#include "shared/contests/PeakContestTables.h"

namespace {

using BoxType = PeakContestChallengeBoxRewardType;
using BoxState = PeakContestChallengeBoxRewardState;

// A row with a daily box.
class PeakContestChallengeBoxItem : public RewardBoxView {
public:
    explicit PeakContestChallengeBoxItem(const RewardBox& box) : RewardBoxView(Args{.box = box}) {
        fileName = "MenuScene/NodeUI/PeakContestChallengeBoxList";
    }

protected:
    std::string captionText() const override { return Serialize::text("PeakReward_day"); }
    std::string needText() const override { return Serialize::format("PeakReward_times", getBox().times); }
    // Sends the box's id together with kDay; weekly boxes use the same request with kWeek.
    void onPickUpBtnClick() override { peakArena().reqReceiveFightReward(BoxType::kDay, getBox().id); }
};

}  // namespace

// The content of a weekly box.
class PeakContestChallengeBoxReward : public RewardShowPanel {
public:
    struct Args {
        int key = 0;
        // The panel passes the quality of the tapped chest, so that the dialog shows the same
        // picture. The default applies if the opener gives only the key.
        int quality = 5;  // quality of the chest's picture
        FIELDS(key);
    };
    explicit PeakContestChallengeBoxReward(Args args) : RewardShowPanel(show(args.key, args.quality)) {}

private:
    // Static, because it makes the argument for the base class's constructor, when this object's
    // own part doesn't exist yet.
    static RewardShowPanel::Args show(int id, int quality) {
        const auto row = WeeklyRewardConfig::find(id);
        // An unknown key gives a dialog with default arguments instead of reading a missing row.
        if (!row) return {};
        // The state is read once, when the dialog is made. States other than kCanReceive and
        // kHasReceive count as not finished.
        const BoxState state = peakArena().getTaskState(id, BoxType::kWeek);
        return {.title = row->name,
                .state = state == BoxState::kCanReceive   ? RewardState::kCanReward
                         : state == BoxState::kHasReceive ? RewardState::kHasReward
                                                          : RewardState::kNotFinish,
                .text = row->tips,
                .rewards = rewardsOf(row->reward),
                .handler = [id] { peakArena().reqReceiveFightReward(BoxType::kWeek, id); },
                .quality = quality};
    }
};
REGISTER_DIALOG(PeakContestChallengeBoxReward, "PeakContest.PeakContestChallengeBoxReward");

// The reward boxes for the number of challenges (挑战宝箱). Lost challenges count, too. The weekly boxes are above the
// list of daily boxes.
class PeakContestChallengeBoxPanel : public RewardBoxesPanel, public PeakContestObserver {
public:
    struct Args {};
    explicit PeakContestChallengeBoxPanel(Args = {}) { fileName = "MenuScene/NodeUI/PeakContestChallengeBox"; }
    void setMyPeakContestData() override { refresh(); }
    void updateBoxRewardState() override { refresh(); }

protected:
    void initNode() override;
    void addManager() override { observe(peakArena()); }
    std::vector<RewardBox> getBoxes() const override;
    std::shared_ptr<RewardBoxView> createItemView(const RewardBox& box) override {
        return create<PeakContestChallengeBoxItem>(box);
    }

private:
    void refresh();
};
REGISTER_DIALOG(PeakContestChallengeBoxPanel, "PeakContest.PeakContestChallengeBoxPanel");

// The goals and the click handler are set once, since they depend only on the table. What changes
// with the player's progress is left to refresh().
void PeakContestChallengeBoxPanel::initNode() {
    HelpTips::explainOnTap(need("help"), Serialize::text("peakContest_Box_2"));
    std::vector<int64_t> goals;
    for (const auto& row : WeeklyRewardConfig::rows()) goals.push_back(row.frequency);
    auto& week = need<CommonBox>("week");
    week.setBoxes(std::move(goals));
    // The chests count from 1 and the rows from 0: index 3 opens rows()[2]. Capturing `week` by
    // reference works because the handler belongs to that same node.
    week.setClickHandler([&week](int index, RewardState) {
        const auto& row = WeeklyRewardConfig::rows()[static_cast<size_t>(index) - 1];
        g_scene->openDialog<PeakContestChallengeBoxReward>({.key = row.id, .quality = week.getQuality(index)});
    });
    refresh();
}

// Brings both kinds of boxes up to date: the weekly chests here, the daily list through the base
// class, which gets its boxes from getBoxes().
void PeakContestChallengeBoxPanel::refresh() {
    const msg::msgs13200& data = peakArena().getMyData();
    need<Label>("today").setString(Serialize::format("peakContest_Box_1", data.day_challenge_times()));
    std::vector<bool> taken;
    for (const auto& row : WeeklyRewardConfig::rows())
        taken.push_back(peakArena().getTaskState(row.id, BoxType::kWeek) == BoxState::kHasReceive);
    // `taken` has one entry for each weekly row, in the order of the goals from initNode(). If the
    // first of three boxes was taken, it is {true, false, false}.
    need<CommonBox>("week").setValue(data.week_challenge_times(), taken);
    onGetTurnBox();
}

// Builds the daily boxes anew from the table. Their state follows from today's number of
// challenges and the ids already taken, which refreshRewardList() receives, whereas the weekly
// ones ask getTaskState().
std::vector<RewardBox> PeakContestChallengeBoxPanel::getBoxes() const {
    std::vector<RewardBox> boxes;
    for (const auto& row : DailyRewardConfig::rows())
        boxes.push_back({.id = row.id, .reward = rewardsOf(row.reward), .times = row.frequency});
    const msg::msgs13200& data = peakArena().getMyData();
    const auto& taken = data.day_reward_record();
    refreshRewardList(boxes, data.day_challenge_times(), {taken.begin(), taken.end()});
    return boxes;
}
