/*
 * Checks in which order the turntable panel lists reward boxes and which of them reacts to a tap.
 * A local activity supplies the boxes and records the ids that the panel asks for. It is
 * registered with NewActivityManager before the dialog opens, and later changes reach the panel
 * through an observer call.
 */
#include "NewActivity/ActivityHappyTurnDayPanel.h"
#include "platform/ScrollView.h"
#include "support/GameTest.h"

namespace {
struct Roulette : BoxActivity {
    std::vector<RewardBox> boxes;
    std::vector<int> asked;
    std::vector<RewardBox> getRewardList() const override { return boxes; }
    void onGetTurnBoxRequest(int boxId) override { asked.push_back(boxId); }
};
}  // namespace

TEST_F(GameTest, ReadyBoxesStandFirstAndAloneCanBeTaken) {
    using enum RewardBox::State;
    const auto roulette = std::make_shared<Roulette>();
    roulette->boxes = {{1, kLock, {}, 10}, {2, kClose}, {3, kOpen, {{101, 5}}, 30}, {4, kClose}, {5, kLock}};
    NewActivityManager::instance().addActivity(NewActivityType::kLuckyRoulette, roulette);
    auto& panel = scene().openDialog<ActivityHappyTurnDayPanel>();
    const auto order = [&panel] {
        std::string ids;
        for (const auto& row : panel.m_csNode->need<ScrollView>("scrollView").getItems())
            ids += std::to_string(dynamic_cast<ActivityHappyTurnDayItemView&>(*row).getBox().id);
        return ids;
    };
    EXPECT_EQ(order(), "31524");
    tap(panel, "scrollView.scrollNode0.button");
    tap(panel, "scrollView.scrollNode1.button");
    EXPECT_EQ(roulette->asked, std::vector<int>{3});

    // The new state shows only after the notification. Box 3 then joins the closed boxes behind
    // the locked ones: 1 5, then 2 3 4.
    roulette->boxes[2].state = kClose;
    roulette->notifyObservers(&RewardBoxObserver::onGetTurnBox);
    EXPECT_EQ(order(), "15234");
    EXPECT_TRUE(isShown(panel, "scrollView.scrollNode3.yilingqu"));
    EXPECT_FALSE(isShown(panel, "scrollView.scrollNode3.button"));
}
