/*
 * Checks arrows and rising numbers by moving time on in small steps and reading positions. One
 * test follows a bare path, the next one an arrow node that waits before it takes such a path. The
 * number tests share an animator that remembers recent launches, so a test must reset it or let
 * time pass to start afresh.
 */
#include "Obj/ArrowNode.h"
#include "Unused/NumberAction.h"
#include "platform/Label.h"
#include "support/GameTest.h"

TEST(Parabolic, ParabolicPathIsHighestHalfway) {
    Parabolic path({.bx = 10, .by = 20, .ex = 310, .ey = 20, .time = 0.5f, .av = 2100});
    path.update(0.25f);
    // Halfway, the path has risen for 0.25 seconds under an acceleration of 2100, so its height is
    // 20 + 2100 * 0.25 * 0.25 / 2 = 85.625.
    EXPECT_EQ(path.getCurPoint(), (Vec{160, 85.625f}));
    EXPECT_FALSE(path.isFinish());
    path.update(0.25f);
    EXPECT_EQ(path.getCurPoint(), (Vec{310, 20}));
    EXPECT_TRUE(path.isFinish());
}

TEST_F(GameTest, ArrowFliesAfterDelayAndDisappears) {
    auto picture = create<Node>();
    int hits = 0;
    auto& arrow = scene().add(create<ArrowNode>(
        ArrowNode::Info{.path = {.bx = 100, .by = 100, .ex = 400, .ey = 100, .time = 0.5f, .av = 2100},
                        .delay = 0.2f,
                        .node = picture}));
    arrow.setEndHandler([&hits] { ++hits; });
    wait(0.19f);
    EXPECT_FALSE(picture->isVisible());
    EXPECT_EQ(arrow.getPosition(), (Vec{100, 100}));
    wait(0.1f);
    EXPECT_TRUE(picture->isVisible());
    // The arrow has flown for 0.29 - 0.2 = 0.09 of its 0.5 seconds and still rises. After the next
    // wait it has flown for 0.39 seconds and is past its peak.
    EXPECT_GT(arrow.getPositionY(), 110);
    EXPECT_LT(arrow.getRotation(), 0) << "the arrow rises, so it points upwards";
    wait(0.3f);
    EXPECT_GT(arrow.getRotation(), 0);
    EXPECT_EQ(hits, 0);
    wait(0.2f);
    EXPECT_EQ(hits, 1);
    EXPECT_EQ(picture->getParent(), nullptr);
}

class NumberActionTest : public GameTest {
protected:
    struct Flight {
        std::shared_ptr<Label> label;
        float start = 0;  // how far above its place the number starts
    };
    Flight launch(NumberAction::Style style) {
        auto label = std::make_shared<Label>("-120");
        label->setPosition(400, 200);
        scene().addChild(label);
        animator.runAction(*label, style);
        return {label, label->getPositionY() - 200};
    }
    void pass(float seconds) {
        // The tolerance keeps a rounding error of the repeated subtraction from causing one more
        // step.
        for (; seconds > 1e-4f; seconds -= 1 / 60.f) {
            animator.update(1 / 60.f);
            frame();
        }
    }
    // Returns how far the number rises above its first position.
    float rise(const Flight& flight) {
        float highest = 0;
        // The loop ends when the label has lost its parent. The pointer in the flight keeps the
        // label alive for this check.
        while (flight.label->getParent()) {
            highest = std::max(highest, flight.label->getPositionY() - 200 - flight.start);
            pass(1 / 60.f);
        }
        return highest;
    }
    NumberAction animator;
};

TEST_F(NumberActionTest, NumbersInQuickSuccessionStartAboveEachOther) {
    using enum NumberAction::Style;
    std::vector<float> starts;
    for (int i = 0; i < 7; ++i) starts.push_back(launch(i % 2 ? kLight : kHeavy).start);
    EXPECT_EQ(starts, (std::vector<float>{0, 10, 20, 30, 0, 0, 10}));
    EXPECT_EQ(launch(kBurst).start, 0);
    // A number makes the following ones start higher for at most 0.4 + 0.7 seconds.
    pass(1.15f);
    EXPECT_EQ(launch(kLight).start, 0);
    pass(0.55f);
    EXPECT_EQ(launch(kLight).start, 10);
}

TEST_F(NumberActionTest, NumberRisesToHeightOfItsStyle) {
    using enum NumberAction::Style;
    const struct {
        NumberAction::Style style;
        float rise;
        int before;  // how many numbers of this kind are already flying
    } cases[] = {{kLight, 53 + 5, 0}, {kLight, 61 + 5, 1}, {kHeavy, 61 + 5, 0}, {kBurst, 81, 0}, {kBurst, 82, 1}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.rise);
        // Forgets the launches of the previous case, which would change the height at which this
        // one starts.
        animator = {};
        for (int i = 0; i < c.before; ++i) launch(c.style);
        EXPECT_NEAR(rise(launch(c.style)), c.rise, 0.6f);
    }
}
