/*
 * Checks small view animations on a live scene: a panel that slides when its handle is tapped, a
 * running number, a blinking view, and also the shrinking of nodes that are too wide. The fixture
 * supplies the scene, and the tests move time forward with wait() to observe an animation before,
 * during and after its course.
 */
#include "UI/ViewUtil.h"

#include "support/GameTest.h"

TEST_F(GameTest, SidePanelSlidesOutAndBackWithTap) {
    auto& panel = scene().add(create<Node>());
    panel.setPlacement({.left = 700, .bottom = 100});
    auto& handle = panel.add(create<Node>());
    handle.setContentSize({50, 50});
    auto& arrow = handle.add(create<Node>());
    ViewUtil::slideOnTap(handle, panel, {200, 0}, &arrow);
    tap(handle);
    wait(0.15f);
    // After 0.15 s the panel must be under way between 700 and 900; 0.2 s later it must have
    // arrived at 700 + 200.
    EXPECT_GT(panel.getPositionX(), 700);
    EXPECT_LT(panel.getPositionX(), 900);
    wait(0.2f);
    EXPECT_EQ(panel.getPosition(), (Vec{900, 100}));
    EXPECT_EQ(arrow.getRotation(), 180);
    // A tap during the movement reverses the direction.
    tap(handle);
    // Three quick taps aim at 700, 900 and 700 again, so the odd number ends at the start
    // position.
    tap(handle);
    tap(handle);
    wait(0.4f);
    EXPECT_EQ(panel.getPosition(), (Vec{700, 100}));
    EXPECT_EQ(arrow.getRotation(), 0);
}

TEST_F(GameTest, CountingAnimationEndsAtTargetNumber) {
    auto& label = scene().add(create<Label>("0"));
    std::vector<int64_t> seen;
    bool isDone = false;
    ViewUtil::runCountDownAction(
        label, {.startNum = 900, .endNum = 100, .interval = 0.5f},
        [&seen](Label&, int64_t number) { seen.push_back(number); }, [&isDone] { isDone = true; });
    // The start number is shown at once, before any time has passed.
    EXPECT_EQ(label.getString(), "900");
    wait(0.25f);
    // Half of the 0.5 s has passed: 900 - 800 / 2 = 500. The tolerance of 60 allows for the length
    // of the frames.
    EXPECT_NEAR(static_cast<double>(seen.back()), 500, 60);
    EXPECT_FALSE(isDone);
    wait(0.4f);
    EXPECT_EQ(label.getString(), "100");
    EXPECT_TRUE(std::ranges::is_sorted(seen, std::greater()));
    EXPECT_TRUE(isDone);
}

TEST_F(GameTest, NewCountingAnimationReplacesRunningOne) {
    auto& label = scene().add(create<Label>("0"));
    ViewUtil::runCountDownAction(label, {.startNum = 0, .endNum = 100, .interval = 1});
    ViewUtil::runCountDownAction(label, {.startNum = 0, .endNum = 7, .interval = 0.2f});
    wait(0.5f);
    // If the first animation still ran, it would be near 50 after half of its second and overwrite
    // the 7.
    EXPECT_EQ(label.getString(), "7");
}

TEST_F(GameTest, ViewIsOpaqueAfterBlinking) {
    auto& view = scene().add(create<Node>());
    ViewUtil::blinkView(view, true);
    wait(0.3f);
    EXPECT_LT(view.getOpacity(), 255);
    ViewUtil::blinkView(view, false);
    wait(0.3f);
    EXPECT_EQ(view.getOpacity(), 255);
}

TEST_F(GameTest, OnlyWideNodeShrinks) {
    Node name;
    for (const auto& [width, scale] : {std::pair{0.f, 1.f}, {50, 1}, {100, 1}, {200, 0.5f}}) {
        name.setContentSize({width, 20});
        ViewUtil::shrinkToWidth(name, 100);
        EXPECT_EQ(name.getScale(), scale) << width;
    }
}
