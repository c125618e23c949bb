/*
 * Plays two dialogs against game time, tapping at the same spot before and after each becomes
 * closable. Between those moments it checks what is visible.
 */
#include "Dialogs/GuideTips.h"
#include "Item/ItemNode.h"
#include "Rewards/Reward.h"
#include "support/GameTest.h"

TEST_F(GameTest, GuideTipIgnoresTapsDirectlyAfterOpening) {
    auto& hint = scene().openDialog<GuideTips>({.stepInfo = {.text = "先点亮主城"}});
    wait(0.3f);
    tapAt({900, 100});
    EXPECT_FALSE(hint.isClosing());
    wait(0.3f);
    tapAt({900, 100});
    EXPECT_TRUE(hint.isClosing());
}

TEST_F(GameTest, RewardDialogClosesOnlyAfterAllItemsAreShown) {
    // The x positions follow -77 + 77 * i, so three cells sit at -77, 0 and 77, centred on 0, with
    // deltaY as their y.
    auto& panel = scene().openDialog<Reward>({.reward = {{101, 5}, {102, 6}, {103, 7}}, .deltaY = 20});
    wait(0.15f);
    const auto& cells = panel.need("reward").getChildren();
    ASSERT_EQ(cells.size(), 3u);
    for (size_t i = 0; i < 3; ++i) EXPECT_EQ(cells[i]->getPosition(), (Vec{-77 + 77 * static_cast<float>(i), 20}));
    EXPECT_GT(cells[0]->getOpacity(), 0);
    EXPECT_EQ(cells[2]->getOpacity(), 0);
    wait(0.35f);
    tapAt({900, 100});
    EXPECT_FALSE(panel.isClosing());
    EXPECT_FALSE(isShown(panel, "continue"));
    wait(0.15f);
    EXPECT_TRUE(isShown(panel, "continue"));
    tapAt({900, 100});
    EXPECT_TRUE(panel.isClosing());
}
